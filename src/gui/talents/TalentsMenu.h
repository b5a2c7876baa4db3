#pragma once

#include <array>
#include <cstdint>
#include <memory>

#include "data/ProgressNames.h"
#include "gui/menu/MainMenuTab.h"
#include "protocol/Enums.h"
#include "runtime/base/Names.h"
#include "runtime/widgets/Pointer.h"

namespace Korvath::GUI::Talents {

class TalentCell;

// The tab with the hero's talents. Coins buy a level of one that the server chooses.
class TalentsMenu : public Main::MainMenuTab, public Runtime::ClickHandler {
public:
    using TalentType = ::Korvath::Common::TalentType;

    void ReInit();  // from the profile; while a talent is drawn it waits for the end
    void InitTalent(TalentType type, TalentCell& cell);
    bool IsTalentsReadyForUpgrade() const;
    void OnUpgradeBtnClicked();
    void StartGeneration(const Resources::TalentLevelResource& resource);
    void ShowRandomGeneration(TalentType chosenType);
    void HideAllHints();

    void describe(Runtime::Fields& fields) override;
    void onPointerClick(Runtime::Pointer&) override { HideAllHints(); }

    Runtime::Signal<> OnTalentUpgrade;  // when an upgrade starts
    Runtime::Ref<Runtime::Button> upgradeBtn;

private:
    using ErrorEnum = Generated::Korvath::Messages::ErrorEnum;

    void ShowNextUpgrade();
    void Buy(const Resources::TalentLevelResource& next);  // with the coins that he lacks, if need be
    void OnBought(ErrorEnum error, int32_t talent, int32_t level, int32_t price);
    void OnChosen(TalentCell& cell);
    void Unblock();
    TalentCell* Find(int32_t talent) const;

    std::array<Runtime::Ref<TalentCell>, Runtime::valuesOf<TalentType>().size()> cells;  // in the order of TALENTS
    Runtime::Ref<Runtime::Text> upgradedText, priceText, reachLevelText;
    Runtime::Ref<Runtime::Button> cancelHintBtn;
    Runtime::Ref<Runtime::SceneObject> buttonPanel;
    std::shared_ptr<void> drawing;  // keeps the menu shut from the request until the chosen talent is shown
    bool outdated = false;
};

}  // namespace Korvath::GUI::Talents
