/*
 * Declares a cell that shows one tier's award for one grade; Init must come before a click, since
 * the click handlers use the stored tier and grade.
 */
#pragma once

#include <cstdint>
#include <string_view>

#include "protocol/Enums.h"
#include "runtime/base/Names.h"
#include "runtime/scene/Component.h"

namespace Korvath::GUI {
class CommonRewardCell;
}

namespace Korvath::GUI::BattlePass {

// What a tier holds for one grade of the pass.
class BattlePassRewardCell : public Runtime::Component {
public:
    using BattlePassGrade = Generated::Korvath::Battlepass::Model::BattlePassGrade;

    void Init(int32_t tierIx, BattlePassGrade grade, std::string_view awardText);
    void Hide();

    void describe(Runtime::Fields& fields) override;

private:
    void ShowAward(std::string_view awardText);
    void OnLockedClick();
    void OnTakeClick();

    Runtime::Ref<CommonRewardCell> commonRewardCell;
    Runtime::Ref<Runtime::SceneObject> locked, received, glow;
    Runtime::Ref<Runtime::Button> button;
    // Counts from 0, as BattlePassTierItem passes its index.
    int32_t tierIx = 0;
    BattlePassGrade grade{};
};

}  // namespace Korvath::GUI::BattlePass
