/*
 * Shows a text, an arrow or a shirt on a bubble whose sprite is looked up by name. The setters for
 * counts and messages write the text first; they and those for the icons then go through Show,
 * which sets content, sprite, visibility and movement together. A count of 0 or less hides the
 * whole label.
 */
#include "windows/NotificationLabel.h"

#include "data/ResourceManager.h"
#include "runtime/base/Factory.h"
#include "runtime/motion/ClipAnimation.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/widgets/Graphic.h"
#include "services/GameRegister.h"

namespace Korvath::GUI::Common {

void NotificationLabel::describe(Runtime::Fields& fields) {
    fields.ref("labelText", labelText);
    fields.ref("bubble", bubble);
    fields.ref("upUrrowIcon", upUrrowIcon);
    fields.ref("shirtIcon", shirtIcon);
    fields.ref("cycledAnim", cycledAnim);
}

void NotificationLabel::Show(Shown what, std::string_view bubbleSprite, bool visible, bool moves) {
    labelText->object().setActive(what == Shown::Text);
    upUrrowIcon->object().setActive(what == Shown::Arrow);
    shirtIcon->object().setActive(what == Shown::Shirt);
    bubble->setPictureAndSize(GameRegister::Get<Resources::ResourceManager>()->GetSprite(bubbleSprite));
    // This comes before SetActive, because the animation looks at it when the object is switched
    // on.
    cycledAnim->playsWhenEnabled = moves;
    SetActive(visible);
    // A label that was already active isn't enabled anew, so the animation has to be started or
    // stopped here as well.
    if (moves)
        cycledAnim->play();
    else
        cycledAnim->stop();
}

void NotificationLabel::SetCountOnRedBubble(int32_t value) {
    labelText->setText(std::to_string(value));
    Show(Shown::Text, RED_BUBBLE_NAME, value > 0, true);
}

void NotificationLabel::SetCountOnGreenBubble(int32_t value) {
    labelText->setText(std::to_string(value));
    Show(Shown::Text, GREEN_BUBBLE_NAME, value > 0, false);
}

void NotificationLabel::SetMessageOnBubble(std::string_view message, std::string_view bubbleSprite) {
    labelText->setText(message);
    Show(Shown::Text, bubbleSprite, true, true);
}

void NotificationLabel::ShowUpArrowOnGreenBubble(bool value) { Show(Shown::Arrow, GREEN_BUBBLE_NAME, value, false); }

void NotificationLabel::ShowShirtOnRedBubble(bool value) { Show(Shown::Shirt, RED_BUBBLE_NAME, value, true); }

void NotificationLabel::SetActive(bool value) { object().setActive(value); }

}  // namespace Korvath::GUI::Common

template struct Runtime::Registered<Korvath::GUI::Common::NotificationLabel>;
