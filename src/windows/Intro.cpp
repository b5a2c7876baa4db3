/*
 * Shows a splash whose bar fills by time, not by real progress. IntroBehaviour does the work in
 * the scene; Intro passes Show and Hide on to it and does nothing until Init has supplied one.
 */
#include "windows/Intro.h"

#include "runtime/base/Factory.h"
#include "runtime/drawing/Picture.h"
#include "runtime/scene/Fields.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/WidgetTweens.h"

namespace Korvath::GUI::Intro {

constexpr float FILL_TIME = 90;  // longer than any start takes

void IntroBehaviour::describe(Runtime::Fields& fields) {
    fields.ref("introScreen", introScreen);
    fields.ref("progressbar", progressbar);
}

void IntroBehaviour::Show() {
    object().setActive(true);
    progressbar->setFill(0);
    Runtime::fillTo(*progressbar, 1, FILL_TIME).ease(Runtime::Ease::Linear).play();
}

void IntroBehaviour::Hide() {
    // Must come before the bar is set to full, or a running tween could overwrite that value.
    Runtime::killTweens(*progressbar);
    progressbar->setFill(1);
    object().setActive(false);
    // Comes after the object is off, so that it no longer draws the picture.
    if (const auto* picture = introScreen->picture()) picture->dropPixels();
}

void Intro::Init(IntroBehaviour& intro) { this->intro = intro; }

void Intro::Show() {
    if (intro) intro->Show();
}

void Intro::Hide() {
    if (intro) intro->Hide();
}

}  // namespace Korvath::GUI::Intro

template struct Runtime::Registered<Korvath::GUI::Intro::IntroBehaviour>;
