/*
 * Declares a component that shows a count, a message or an icon on a coloured bubble. The content
 * setters replace one another, since they share one bubble image and one animation.
 */
#pragma once

#include <cstdint>
#include <string_view>

#include "runtime/base/Names.h"
#include "runtime/scene/Component.h"

namespace Korvath::GUI::Common {

// The bubble at a button: how much waits there, or that something can be done. A red one moves.
class NotificationLabel : public Runtime::Component {
public:
    // The two bubble names are the keys by which Show gets its sprite.
    static constexpr std::string_view RED_LABEL_NAME = "redLabel", RED_BUBBLE_NAME = "redBubble",
                                      GREEN_BUBBLE_NAME = "greenBubble";

    void SetCountOnRedBubble(int32_t value);
    void SetCountOnGreenBubble(int32_t value);
    // A message is visible even when it is empty, and it moves on green as well, where a count
    // rests.
    void SetMessageOnRedBubble(std::string_view message) { SetMessageOnBubble(message, RED_BUBBLE_NAME); }
    void SetMessageOnGreenBubble(std::string_view message) { SetMessageOnBubble(message, GREEN_BUBBLE_NAME); }
    void ShowUpArrowOnGreenBubble(bool value);
    void ShowShirtOnRedBubble(bool value);
    // Switches the object alone; content and sprite stay as the last setter left them.
    void SetActive(bool value);

    void describe(Runtime::Fields& fields) override;

private:
    enum class Shown { Text, Arrow, Shirt };

    void SetMessageOnBubble(std::string_view message, std::string_view bubbleSprite);
    void Show(Shown what, std::string_view bubbleSprite, bool visible, bool moves);

    Runtime::Ref<Runtime::Text> labelText;
    Runtime::Ref<Runtime::Image> bubble;
    Runtime::Ref<Runtime::Image> upUrrowIcon;
    Runtime::Ref<Runtime::Image> shirtIcon;
    Runtime::Ref<Runtime::ClipAnimation> cycledAnim;
};

}  // namespace Korvath::GUI::Common
