#pragma once

#include <cstdint>
#include <string_view>

#include "runtime/base/Names.h"
#include "runtime/scene/Component.h"

namespace Korvath::GUI::Bank {

// The bank's way to premium, for players who can have it.
class PremiumSubscriptionBehaviour : public Runtime::Component {
public:
    void Init();

    void describe(Runtime::Fields& fields) override;

private:
    Runtime::Ref<Runtime::Text> Description;
    Runtime::Ref<Runtime::Button> Button;
};

// A line about it.
class PremiumSectionInfoItem : public Runtime::Component {
public:
    void Init(int32_t number, std::string_view text);

    void describe(Runtime::Fields& fields) override;

private:
    Runtime::Ref<Runtime::Text> descriptionText;
};

}  // namespace Korvath::GUI::Bank
