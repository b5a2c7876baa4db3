/*
 * Writes numbers, percentages and prices in the way of the game's language. A translated term goes
 * first, and a default steps in where there is none.
 */
#include "windows/CashPrice.h"

#include "runtime/base/Text.h"
#include "runtime/widgets/Localisation.h"
#include "windows/PaymentHelper.h"

namespace Korvath::GUI::Utils {

std::string WithDecimalMark(std::string_view number) {
    constexpr const char* TERM = "DecimalMark";
    using namespace Runtime::Localisation;
    // Replaces every point, so the number must not contain points that group its digits.
    return Runtime::replaceAll(number, ".", has(TERM) ? translate(TERM) : Runtime::deviceDecimalMark());
}

std::string WithPercentSign(std::string_view number) {
    constexpr const char* TERM = "Percent";
    using namespace Runtime::Localisation;
    return Runtime::format(has(TERM) ? translate(TERM) : "{0}%", number);
}

std::string CashPrice(const Runtime::Decimal& price) {
    // A known culture formats the whole price; the line below is the fallback.
    if (PaymentHelper::CurrentCulture) return PaymentHelper::GetPriceFormattedByCurrentCulture(price);
    return WithDecimalMark(Runtime::format("{0:f2}", price.toDouble())) + " $";
}

}  // namespace Korvath::GUI::Utils
