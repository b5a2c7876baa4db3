/*
 * Fills a notice, sizes its plate to the text and fades either the whole or just the plate.
 */
#include "windows/Toast.h"

#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"
#include "runtime/widgets/Canvas.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/Rectangle.h"
#include "runtime/widgets/WidgetTweens.h"
#include "windows/MessageColor.h"

namespace Korvath::GUI::Popup {

constexpr Runtime::Vector2 MARGIN{72, 16};

void Toast::describe(Runtime::Fields& fields) {
    fields.ref("text", text);
    fields.ref("plate", plate);
    fields.ref("whole", whole);
}

void Toast::Set(std::string_view msg, const MessageColor& color) {
    text->setText(msg);
    text->setColor(color.color);
    // Measured after setText, as the size follows the new text: one of 200 by 40 gets a plate of
    // 272 by 56.
    plate->rectangle().setSize(text->textSize() + MARGIN);
    Runtime::killTweens(*plate);  // it may have come back while it faded
    Runtime::killTweens(*whole);
    plate->setAlpha(1);
    whole->setAlpha(1);
}

bool Toast::Says(std::string_view msg) const { return text->text() == msg; }

int Toast::LineCount() const { return text->lineCount(); }

// Doesn't start the tween: the caller adds what it needs and plays it, as Vanish does.
Runtime::Tween Toast::FadeOut(float seconds) { return Runtime::fadeTo(*whole, 0, seconds); }

void Toast::Vanish() {
    // Ends a slower fade that may be running, so the two don't pull at the same alpha.
    Runtime::killTweens(*whole);
    FadeOut(0.15f).unscaled().play();
}

void Toast::DropPlate() { Runtime::fadeTo(*plate, 0, 0.3f).unscaled().play(); }

}  // namespace Korvath::GUI::Popup

template struct Runtime::Registered<Korvath::GUI::Popup::Toast>;
