#pragma once

#include "runtime/base/Names.h"
#include "runtime/widgets/RecyclingList.h"

namespace Korvath::GUI::BattlePass {

class BattlePassRewardCell;

// A tier of the season, as a stretch of the road.
class BattlePassTierItem : public Runtime::Component, public Runtime::ListRow {
public:
    void reload(int index) override;
    void hide() override;

    void describe(Runtime::Fields& fields) override;

private:
    Runtime::Ref<Runtime::SceneObject> passed;     // finished tiers …
    Runtime::Ref<Runtime::SceneObject> selector;   // … and the last of them
    Runtime::Ref<Runtime::SceneObject> darkImage;  // unfinished ones …
    Runtime::Ref<Runtime::SceneObject> distant;    // … beyond the next
    Runtime::Ref<Runtime::Text> tierNumberText;
    Runtime::Ref<BattlePassRewardCell> baseRewardCell, silverRewardCell, goldRewardCell;
};

}  // namespace Korvath::GUI::BattlePass
