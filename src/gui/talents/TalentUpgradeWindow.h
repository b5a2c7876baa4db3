/*
 * Declares the window that celebrates a talent's new level. It has its own set of stones, of which
 * the one with the given type is shown.
 */
#pragma once

#include <vector>

#include "protocol/Enums.h"
#include "runtime/motion/Tween.h"
#include "windows/TweenableWindow.h"

namespace Korvath::GUI::Equipment {
class FusedItemFeatureCell;
}

namespace Korvath::GUI::Talents {

class TalentCell;

// What grew: the chosen stone comes forward and tells its new level.
class TalentUpgradeWindow : public Common::TweenableWindow<> {
public:
    using TalentType = ::Korvath::Common::TalentType;

    void Show(TalentType type);
    void Hide();

    void describe(Runtime::Fields& fields) override;

private:
    void ShowCell(TalentType type, int32_t level);
    void ShowFeature(TalentType type, int32_t level);
    // Comes before the window opens, as it resets what the last showing moved.
    void Prepare();

    Runtime::Ref<Runtime::Rectangle> featureContainer, talentsContainer;
    Runtime::Ref<Runtime::Text> talentName, newFeature, closeText;
    Runtime::Ref<Equipment::FusedItemFeatureCell> upgradedFeature;
    std::vector<Runtime::Ref<TalentCell>> talentCells;
    // Closing by touch is possible while this is active.
    Runtime::Ref<Runtime::SceneObject> closeCollider;
    // Kept as a member so that the next Prepare can stop it.
    Runtime::Series tweenSequence;
};

}  // namespace Korvath::GUI::Talents
