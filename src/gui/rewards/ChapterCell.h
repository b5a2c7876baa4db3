#pragma once

#include "common/CommonCell.h"
#include "data/ProgressNames.h"
#include "runtime/base/Names.h"

namespace Korvath::GUI::ChapterReward {

// The card of a milestone. In the middle of the carousel it is the largest and the brightest.
class ChapterCell : public ::Korvath::Common::CommonCell {
public:
    using StageRewardResource = Resources::StageRewardResource;

    void Init(const StageRewardResource& res, bool isAvailableReward);
    void OnTakenReward(const StageRewardResource& takenReward);
    const StageRewardResource& GetResource() const { return *resource; }

    void describe(Runtime::Fields& fields) override;
    void onCreated() override;
    void onLateFrame() override;

private:
    Runtime::Ref<Runtime::Text> Stage;
    Runtime::Ref<Runtime::Image> Glow, Shade;
    Runtime::Ref<Runtime::Particles> Effect;  // while it can be taken
    const StageRewardResource* resource = nullptr;
    Runtime::Color light;  // round the card in the middle
};

}  // namespace Korvath::GUI::ChapterReward
