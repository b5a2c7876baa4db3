/*
 * Writes a price as text: in the current culture's format if one is set, otherwise with two
 * decimals, the translated decimal mark and a dollar sign.
 */
#include "gui/framework/CashPrice.h"

#include "gui/framework/PaymentHelper.h"
#include "runtime/base/Text.h"
#include "runtime/widgets/Localisation.h"

namespace Korvath::GUI::Utils {

std::string CashPrice(const Runtime::Decimal& price) {
    if (PaymentHelper::CurrentCulture) return PaymentHelper::GetPriceFormattedByCurrentCulture(price);
    const std::string amount = Runtime::format("{0:f2}", price.toDouble());
    return Runtime::replaceAll(amount, ".", Runtime::Localisation::translate("DecimalMark")) + " $";
}

}  // namespace Korvath::GUI::Utils
