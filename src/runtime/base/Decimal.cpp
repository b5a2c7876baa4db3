/*
 * Exact decimal arithmetic on a 64-bit digit count and a scale, the number of digits behind the
 * point. Addition, multiplication and comparison work in 128 bits, where scaled operands and
 * products fit. Sums and products pass through fitted, which rounds them back into 64 bits or
 * throws; parse does so only when the number doesn't fit as written, and returns nothing if its
 * whole part is too large.
 */
#include "runtime/base/Decimal.h"


#include "runtime/base/Error.h"
#include "runtime/base/Text.h"

namespace Runtime {

namespace {

using Wide = __int128;
constexpr int32_t MOST_DIGITS = 18;  // behind the point

constexpr Wide power(int32_t exponent) {
    Wide result = 1;
    for (; exponent > 0; --exponent) result *= 10;
    return result;
}

constexpr Wide magnitude(Wide value) { return value < 0 ? -value : value; }

// One more than are ever kept, for rounding.
constexpr size_t MOST_READ = 20;

// Accepts a sign and up to 20 digits, nothing else. A second decimal point, left in by parse, is
// refused here too.
std::optional<Wide> parseWide(std::string_view text) {
    const bool negative = text.starts_with('-');
    if (negative || text.starts_with('+')) text.remove_prefix(1);
    if (text.empty() || text.size() > MOST_READ || text.find_first_not_of("0123456789") != text.npos)
        return std::nullopt;
    Wide value = 0;
    for (const char digit : text) value = value * 10 + (digit - '0');
    return negative ? -value : value;
}

// Halves go to the even neighbour.
constexpr Wide divideRounded(Wide value, Wide by) {
    // The remainder is doubled and compared with the divisor, which avoids fractions: 25 by 10
    // gives 2, 35 by 10 gives 4 and -35 by 10 gives -4.
    const Wide whole = value / by, twice = 2 * magnitude(value % by);
    const bool away = twice > by || (twice == by && whole % 2 != 0);
    return away ? whole + (value < 0 ? -1 : 1) : whole;
}

}  // namespace

Decimal Decimal::fitted(Wide digits, int32_t scale) {
    // At most 18 digits stay behind the point. More are dropped while the quotient is INT64_MAX or
    // above, which leaves room for rounding up by one.
    int32_t dropped = std::max(scale - MOST_DIGITS, 0);
    while (magnitude(digits) / power(dropped) >= INT64_MAX) ++dropped;
    // Only digits behind the point may go; dropping one before it would change the number's size.
    if (dropped > scale) throw InvalidOperationError("A decimal number became too large.");
    Decimal result;
    result.digits = static_cast<int64_t>(divideRounded(digits, power(dropped)));
    result.scale = scale - dropped;
    return result;
}

std::optional<Decimal> Decimal::parse(std::string_view text) {
    text = trim(text);
    int32_t exponent = 0;
    if (const size_t mark = text.find_first_of("eE"); mark != std::string_view::npos) {
        const auto written = parseWhole<int32_t>(text.substr(mark + 1));
        // This bound keeps the scaling below within 128 bits: 20 digits times 10^18 stay under
        // 10^38.
        if (!written || *written < -MOST_DIGITS || *written > MOST_DIGITS) return std::nullopt;
        exponent = *written;
        text = text.substr(0, mark);
    }
    const size_t point = text.find('.');
    std::string plain(text);
    if (point != std::string_view::npos) plain.erase(point, 1);
    const size_t behindPoint = plain.size() - std::min(point, plain.size());
    // Characters past the 20th are cut only from behind the point. A longer whole part stays and
    // makes parseWide refuse the text.
    const size_t unread = std::min(behindPoint, plain.size() - std::min(plain.size(), MOST_READ));
    plain.resize(plain.size() - unread);
    const auto digits = parseWide(plain);
    if (!digits) return std::nullopt;

    // The exponent moves the point. "1.5e3" has the digits 15 and the scale 1 - 3 = -2, so the
    // value becomes 1500 with scale 0; "1.5e-3" keeps 15 with scale 4.
    const int32_t scale = static_cast<int32_t>(behindPoint - unread) - exponent;
    const Wide value = *digits * power(std::max(-scale, 0));
    Decimal result;
    if (magnitude(value) > INT64_MAX || scale > MOST_DIGITS) {
        // Tested beforehand so that a whole part that is too large gives no result instead of the
        // exception from fitted.
        if (magnitude(value) / power(std::max(scale, 0)) >= INT64_MAX) return std::nullopt;
        return fitted(value, std::max(scale, 0));
    }
    result.digits = static_cast<int64_t>(value);
    result.scale = std::max(scale, 0);
    return result;
}

std::string Decimal::text() const {
    std::string text = std::to_string(digits);
    if (scale == 0) return text;
    // At least one digit has to stand before the point. -5 with scale 2 needs four characters:
    // "-5" becomes "-005", then "-0.05".
    const size_t sign = digits < 0, fewest = static_cast<size_t>(scale) + 1 + sign;
    if (text.size() < fewest) text.insert(sign, fewest - text.size(), '0');
    return text.insert(text.size() - static_cast<size_t>(scale), ".");
}

double Decimal::toDouble() const { return static_cast<double>(digits) / static_cast<double>(power(scale)); }

std::strong_ordering Decimal::operator<=>(const Decimal& other) const {
    // Both sides are brought to the larger scale, so 5.0 and 5 compare as 50 and 50.
    const int32_t common = std::max(scale, other.scale);
    const Wide a = digits * power(common - scale), b = other.digits * power(common - other.scale);
    return a < b ? std::strong_ordering::less : a > b ? std::strong_ordering::greater : std::strong_ordering::equal;
}

Decimal Decimal::operator+(const Decimal& other) const {
    const int32_t common = std::max(scale, other.scale);
    return fitted(digits * power(common - scale) + other.digits * power(common - other.scale), common);
}
Decimal Decimal::operator*(const Decimal& other) const {
    // Widened before multiplying, as the product of two 64-bit numbers needs up to 128. The scales
    // add up: 1.50 * 2.5 is 150 * 25 = 3750 with scale 3, or 3.750.
    return fitted(Wide{digits} * other.digits, scale + other.scale);
}

}  // namespace Runtime
