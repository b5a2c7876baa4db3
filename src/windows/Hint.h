/*
 * Declares a component that shows a name and its description until HideHint switches its object
 * off.
 */
#pragma once

#include <string_view>

#include "runtime/base/Names.h"
#include "runtime/scene/Component.h"

namespace Korvath::GUI::Common {

// A name and what it means.
class Hint : public Runtime::Component {
public:
    void ShowHint(std::string_view name, std::string_view desc);
    // The texts keep their words until the next ShowHint.
    void HideHint();

    void describe(Runtime::Fields& fields) override;

private:
    Runtime::Ref<Runtime::Text> title;
    Runtime::Ref<Runtime::Text> desc;
};

}  // namespace Korvath::GUI::Common
