#pragma once

#include "gui/bank/BankSections.h"
#include "gui/bank/ChestCells.h"
#include "runtime/widgets/Pointer.h"

namespace Korvath::GUI::Bank {

// Clicks that fall on its screener mean nothing.
class ChestSection : public BaseBankSection, public Runtime::ClickShield {
public:
    void Init(const Products& chests, const CellCallback& buyBunch, const KindCallback& buyChest);
    void RefreshAdsInfo();
    void UpdateEverySecond();
    void KeepShut(float seconds);  // a finger still moves the list there

    // Opens a chest with one of the keys that were just bought. If that fails the keys are shown.
    void OpenEpicChestByKey(const Awards& keys);
    void OpenGoldChestByKey(const Awards& keys);

    void describe(Runtime::Fields& fields) override;
    void onFrame() override;

private:
    using BaseBankSection::Init;
    void OpenByKey(ChestCellBehaviour& chest, WithdrawKindEnum key, const Awards& keys);
    static void ShowKeys(const Awards& keys);

    Runtime::Ref<ChestCellBehaviour> goldChest, epicChest;
    Runtime::Ref<ChestsBunchCellBehaviour> chestsBunch;
    Runtime::Ref<FreeChestCellBehaviour> freeChest;
    Runtime::Ref<Runtime::SceneObject> screener;  // in front of all chests
    float openAt = 0;
    bool isInited = false;
};

}  // namespace Korvath::GUI::Bank
