#pragma once

#include <string_view>

#include "runtime/base/Names.h"
#include "runtime/base/Vectors.h"
#include "runtime/scene/Component.h"

namespace Korvath::GUI::Popup {

enum class Ends;
struct MessageColor;

// One short notice: a text on a plate that is as large as the text needs.
class Toast : public Runtime::Component {
public:
    Ends ends{};

    void Set(std::string_view msg, const MessageColor& color);
    bool Says(std::string_view msg) const;
    int LineCount() const;
    Runtime::Tween FadeOut(float seconds);
    void DropPlate();  // makes way for the next one: it comes so close that plates would cover texts
    void Vanish();

    void describe(Runtime::Fields& fields) override;

private:
    Runtime::Ref<Runtime::Text> text;
    Runtime::Ref<Runtime::Image> plate;
    Runtime::Ref<Runtime::CanvasGroup> whole;
};

}  // namespace Korvath::GUI::Popup
