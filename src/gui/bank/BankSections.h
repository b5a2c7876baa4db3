/*
 * Gives the bank's shelves a shared way to show themselves, fill up with cells from a pool and
 * live with products that can't be shown. Arrange wraps the building of a whole shelf and
 * FillCells the building of each cell. Both go through Try, which catches a Runtime::Error, undoes
 * the piece that failed and passes the reason to Complain, so one bad product costs its own cell
 * and not the shelf.
 */
#pragma once

#include <set>
#include <string>
#include <vector>

#include "data/EnumsNames.h"
#include "gui/bank/BankCells.h"
#include "runtime/scene/SceneObject.h"

namespace Korvath::Utils {
class ObjectPool;
}

namespace Korvath::GUI::Bank {

using Products = std::vector<Product>;

Products ActiveProducts(Resources::Payments::PaymentType type);

// One of the bank's shelves.
class BaseBankSection : public Runtime::Component {
public:
    virtual void Init(const Products&, const CellCallback&) {}
    virtual void Show() { SetVisible(true); }
    virtual void Close() { SetVisible(false); }
    virtual void SetVisible(bool visible);
    virtual void HideCells();

    // Runs `build`, which shows the shelf. One that can't be built is closed; why is told once.
    template <class Build>
    void Arrange(const Build& build) {
        Show();
        Try(object().name(), build, [this] { Close(); });
    }

    void describe(Runtime::Fields& fields) override;

protected:
    // A cell from the pool for each product; one that can't be shown is left out.
    template <class Cell, class Callback>
    void FillCells(const Products& products, const Callback& callback) {
        HideCells();
        for (const Product& product : products) {
            // Taken outside Try so that both lambdas hold the same cell: when its Init throws,
            // this is the one given back, and the loop goes on with the next product.
            Runtime::SceneObject& cell = TakeCell();
            Try(
                NameOf(product), [&] { cell.get<Cell>()->Init(product, callback); }, [&] { GiveBack(cell); });
        }
    }
    template <class Show, class Hide>
    void Try(const std::string& what, const Show& show, const Hide& hide) {
        // Only Runtime::Error is caught; any other exception leaves Try, and then neither hide nor
        // Complain runs.
        try {
            show();
        } catch (const Runtime::Error& error) {
            hide();
            Complain(what, error);
        }
    }

    static const std::string& NameOf(const Product& product);

    Runtime::Ref<Runtime::SceneObject> cellsContainer;
    Runtime::Ref<::Korvath::Utils::ObjectPool> cellsPool;

private:
    Runtime::SceneObject& TakeCell();
    void GiveBack(Runtime::SceneObject& cell);
    void Complain(const std::string& what, const Runtime::Error& error);

    std::set<std::string> complaints;
};

class CrystalsSection : public BaseBankSection {
public:
    void Init(const Products& products, const CellCallback& buyCallback) override;
};

class CoinsSection : public BaseBankSection {
public:
    // An overload of its own and no override, since the callback's type differs: Init called
    // through a BaseBankSection still lands in the base's empty body.
    void Init(const Products& products, const KindCallback& buyCallback);

    void describe(Runtime::Fields& fields) override;

private:
    using BaseBankSection::Init;
    void Describe(const Products& products);

    Runtime::Ref<Runtime::Text> description, discountDescription;
};

class RunesSection : public BaseBankSection {
public:
    void Init(const Products& products, const KindCallback& buyCallback);

private:
    using BaseBankSection::Init;
};

}  // namespace Korvath::GUI::Bank
