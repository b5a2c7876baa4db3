#pragma once

#include "gui/bank/BankSections.h"
#include "gui/bank/ChestCells.h"

namespace Korvath::GUI::Bank {

class ChestSection : public BaseBankSection {
public:
    void Init(const Products& chests, const CellCallback& buyBunch, const KindCallback& buyChest);
    void RefreshAdsInfo();
    void UpdateEverySecond();
    void HoldPriceBack(const Product& chest);

    // Opens a chest with one of the keys that were just bought. If that fails the keys are shown.
    void OpenEpicChestByKey(const Awards& keys);
    void OpenGoldChestByKey(const Awards& keys);

    void describe(Runtime::Fields& fields) override;

private:
    using BaseBankSection::Init;
    void OpenByKey(ChestCellBehaviour& chest, WithdrawKindEnum key, const Awards& keys);
    static void ShowKeys(const Awards& keys);

    Runtime::Ref<ChestCellBehaviour> goldChest, epicChest;
    Runtime::Ref<ChestsBunchCellBehaviour> chestsBunch;
    Runtime::Ref<FreeChestCellBehaviour> freeChest;
    bool isInited = false;
};

}  // namespace Korvath::GUI::Bank
