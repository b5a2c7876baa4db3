/*
 * Checks that an island's picture is drawn although it was first asked for while the window was
 * hidden. Every frame asks for island 1 again, ten times hidden and ten times shown, and then a
 * pixel of the window is judged.
 */
#include "gui/menu/ChapterIslands.h"

#include "../../runtime/system/OwnWindow.h"
#include "runtime/drawing/Picture.h"
#include "runtime/scene/Resources.h"
#include "runtime/scene/Scene.h"
#include "runtime/system/Probe.h"
#include "runtime/system/Window.h"
#include "runtime/widgets/Canvas.h"
#include "runtime/widgets/Graphic.h"

namespace {

using Korvath::GUI::ChapterSelection::ChapterIslands;
using Runtime::OwnWindow;

TEST_F(OwnWindow, ShowsAnIslandThatWasFirstLookedAtWhileItWasHidden) {
    const auto& islands = Runtime::copy(*Runtime::Resources::objectTemplate("Gui/Menu/Islands"));
    Runtime::SceneObject& frame = Runtime::Scene::create("Frame");
    frame.add<Runtime::Canvas>();
    frame.add<Runtime::Image>().setPicture(ChapterIslands::PictureOf(1));
    const auto look = [&] {
        app->frame(Runtime::Probe::FRAME);
        ChapterIslands::LookAt(1);
    };
    hide();
    for (int i = 0; i < 10; ++i) look();
    show();
    Runtime::Color grass;
    for (int i = 0; i < 10; ++i) {
        look();
        grass = Runtime::Window::photograph().at({90, 160});
    }
    // Grass has clearly more green than blue, by over a fifth. An empty picture of equal parts
    // would fail.
    EXPECT_GT(grass.g, grass.b * 1.2f);
    EXPECT_FALSE(islands.child("1")->active()) << "once drawn, it stays";
}

}  // namespace
