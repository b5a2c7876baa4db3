/*
 * Asks the player to confirm a product with a cash price, showing its translated name and the
 * price in a message box. Agreeing runs the callback; declining runs nothing, so the caller hears
 * only of success.
 */
#include "gui/bank/Store.h"

#include "data/Products.h"
#include "runtime/base/Text.h"
#include "runtime/widgets/Localisation.h"
#include "services/GameRegister.h"
#include "windows/CashPrice.h"
#include "windows/MessageBox.h"

namespace Korvath::GUI::Bank {

using Runtime::Localisation::translate;

void PayWithMoney(const Product& product, Runtime::Action<> onPaid) {
    GameRegister::Get<Popup::MessageBox>()->ShowOkCancel(
        translate(product->nameKey), Runtime::format(translate("NoStore"), Utils::CashPrice(product->cashPrice)),
        [onPaid = std::move(onPaid)](bool agreed) {
            if (agreed) onPaid();
        },
        translate("Get"));
}

}  // namespace Korvath::GUI::Bank
