/*
 * Switches a scene off in each late frame in which one of its covers fills the screen, and on
 * otherwise. A cover must be active and fill the screen by itself; two halves don't count.
 */
#include "windows/CoveredScene.h"

#include <algorithm>

#include "runtime/base/Factory.h"
#include "runtime/drawing/Screen.h"
#include "runtime/scene/Fields.h"
#include "runtime/widgets/Rectangle.h"

namespace Korvath::GUI::Common {

void CoveredScene::describe(Runtime::Fields& fields) {
    fields.ref("scene", scene);
    fields.ref("covers", covers);
}

void CoveredScene::onLateFrame() { scene->setActive(!IsCovered()); }

bool CoveredScene::IsCovered() const {
    // On a screen 1920 wide, a cover from 0.5 to 1919.5 still counts.
    constexpr float EDGE = 1;  // positions aren't whole pixels
    return std::ranges::any_of(covers, [](const auto& cover) {
        const auto place = cover->pixels();
        return cover->object().active() && place.x < EDGE && place.y < EDGE &&
               place.x + place.width > static_cast<float>(Runtime::Screen::width()) - EDGE &&
               place.y + place.height > static_cast<float>(Runtime::Screen::height()) - EDGE;
    });
}

}  // namespace Korvath::GUI::Common

template struct Runtime::Registered<Korvath::GUI::Common::CoveredScene>;
