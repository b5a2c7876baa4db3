#pragma once

#include <string_view>

#include "runtime/base/Names.h"
#include "runtime/scene/Component.h"

namespace Korvath::GUI::Equipment {

// What grew: its name, the old value, an arrow and the new value.
class FusedItemFeatureCell : public Runtime::Component {
public:
    void Init(std::string_view feature, std::string_view previous, std::string_view next, bool isNew);

    void describe(Runtime::Fields& fields) override;

    Runtime::Ref<Runtime::Rectangle> body;

private:
    Runtime::Ref<Runtime::Text> featureName, prevValue, nextValue;
    Runtime::Ref<Runtime::Image> arrow;
};

}  // namespace Korvath::GUI::Equipment
