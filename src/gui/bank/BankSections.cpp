/*
 * Picks the products on sale and supplies the shelves that show them. A section takes cells from
 * its pool, puts them under its container and gives them back to the pool; the crystal, coin and
 * rune sections differ mainly in the cell type and callback they pass to FillCells. The coin
 * section also describes the prices of the chapter and how they grow in the next.
 */
#include "gui/bank/BankSections.h"

#include "common/ObjectPool.h"
#include "data/Products.h"
#include "data/ResourceManager.h"
#include "data/UserProfile.h"
#include "gui/Shortcuts.h"
#include "runtime/base/Console.h"
#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/Localisation.h"
#include "windows/PaymentHelper.h"

namespace Korvath::GUI::Bank {

using Runtime::Localisation::translate;

// Keeps the order of the resource table, which matters because CoinsSection::Describe reads the
// last product. Without a match the list is empty.
Products ActiveProducts(Resources::Payments::PaymentType type) {
    Products products;
    for (const auto& [key, product] : resources().GetPaymentResources())
        if (product->isActive && product->paymentType == type) products.push_back(product);
    return products;
}

void BaseBankSection::describe(Runtime::Fields& fields) {
    fields.optional("cellsContainer", cellsContainer);
    fields.optional("cellsPool", cellsPool);
}

void BaseBankSection::SetVisible(bool visible) { object().setActive(visible); }

void BaseBankSection::HideCells() {
    // The pool is optional, so a section without one has nothing to hide. TakeCell and GiveBack do
    // need it.
    if (cellsPool) cellsPool->ReturnAll();
}

Runtime::SceneObject& BaseBankSection::TakeCell() {
    Runtime::SceneObject& cell = *cellsPool->GetObject();
    cell.setParent(cellsContainer.get(), Runtime::Keep::Local);
    return cell;
}

void BaseBankSection::GiveBack(Runtime::SceneObject& cell) { cellsPool->ReturnObject(&cell); }

const std::string& BaseBankSection::NameOf(const Product& product) { return product->paymentKey; }

void BaseBankSection::Complain(const std::string& what, const Runtime::Error& error) {
    // The set holds name and message joined, so the same complaint is logged once, however often
    // the shelves are refilled.
    if (!complaints.insert(what + error.what()).second) return;
    Runtime::Console::error("The bank can't show {0}: {1}", what, error.what());
}

void CrystalsSection::Init(const Products& products, const CellCallback& callback) {
    FillCells<CrystalCellBehaviour>(products, callback);
}

void CoinsSection::describe(Runtime::Fields& fields) {
    BaseBankSection::describe(fields);
    fields.ref("description", description);
    fields.ref("discountDescription", discountDescription);
}

void CoinsSection::Init(const Products& products, const KindCallback& callback) {
    FillCells<CoinCellBehaviour>(products, callback);
    Describe(products);
}

void CoinsSection::Describe(const Products& products) {
    const int32_t chapter = player().GetCurrentChapter();
    description->setText(Runtime::format(translate("ChapterPrices"), chapter));
    Runtime::SceneObject& discount = *discountDescription->object().parent();
    // A chapter with no scene after it is the last: in chapter 3 this looks for chapter 4.
    const bool isLast = !resources().GetChapterSceneByNumber(chapter + 1);
    // The check for an empty list also guards the calls to back() below.
    discount.setActive(!isLast && !products.empty());
    if (!discount.activeSelf()) return;
    const auto showGrowth = [&] {
        // Turned into a percentage: a growth of 0.25 is shown as 25.
        const float growth = Utils::PaymentHelper::GetGrow(products.back()->paymentParams, chapter + 1) * 100;
        discountDescription->setText(Runtime::format(translate("NextChapterDiscount"), growth));
    };
    // The last argument hides the discount, so that a product whose growth can't be read costs
    // only this line and not the shelf.
    Try(NameOf(products.back()), showGrowth, [&] { discount.setActive(false); });
}

void RunesSection::Init(const Products& products, const KindCallback& callback) {
    FillCells<CoinCellBehaviour>(products, callback);
}

}  // namespace Korvath::GUI::Bank

template struct Runtime::Registered<Korvath::GUI::Bank::CrystalsSection>;
template struct Runtime::Registered<Korvath::GUI::Bank::CoinsSection>;
template struct Runtime::Registered<Korvath::GUI::Bank::RunesSection>;
