/*
 * Switches its own object on and off and draws a bar from a progress value. Show also has the
 * message box drop a dialog that is closing after an answer.
 */
#include "windows/LoadingScreen.h"

#include <algorithm>

#include "common/GraphicsHelper.h"
#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/Rectangle.h"
#include "services/GameRegister.h"
#include "windows/MessageBox.h"

namespace Korvath::GUI {

void LoadingScreen::describe(Runtime::Fields& fields) {
    fields.ref("progressbar", progressbar);
    fields.value("defaultProgressWidth", defaultProgressWidth);
}

void LoadingScreen::Show() {
    object().setActive(true);
    GameRegister::Get<Popup::MessageBox>()->DropAnswered();
}

void LoadingScreen::Hide() { object().setActive(false); }

bool LoadingScreen::IsShowed() const { return object().active(); }

void LoadingScreen::Progress(float progress) {
    // The bar runs 0.05 behind and is empty up to there: 0.5 gives a fill of 0.45 and, with the
    // default 798, a width of 359.1.
    const float fill = std::max(0.0f, progress - 0.05f);
    progressbar->setFill(fill);
    Quorvane::Utils::GraphicsHelper::SetSizeDeltaX(progressbar->rectangle(),
                                                   fill * static_cast<float>(defaultProgressWidth));
}

}  // namespace Korvath::GUI

template struct Runtime::Registered<Korvath::GUI::LoadingScreen>;
