/*
 * Writes a price in the manner of one culture from a fixed table. Format first makes plain digits
 * with a point, then puts in the culture's marks, and adds symbol and sign last. For de-DE, 1234.5
 * becomes "1.234,50 €".
 */
#include "windows/PriceCulture.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "runtime/base/Text.h"

namespace Korvath::GUI::Utils {

using enum PriceCulture::Place;

std::span<const PriceCulture> PriceCulture::All() {
    // Static storage keeps the returned span valid after the call. Rows without a last number take
    // the default of two decimals.
    static constexpr auto ALL = std::to_array<PriceCulture>({
        {"cs-CZ", "Kč", BehindApart, ",", " "},  {"da-DK", "kr.", BehindApart, ",", "."},
        {"de-AT", "€", BeforeApart, ",", " "},   {"de-CH", "CHF", BeforeApart, ".", "’"},
        {"de-DE", "€", BehindApart, ",", "."},   {"en-GB", "£", Before, ".", ","},
        {"en-IE", "€", Before, ".", ","},        {"en-IN", "₹", Before, ".", ","},
        {"en-US", "$", Before, ".", ","},        {"en-ZA", "R", Before, ",", " "},
        {"fr-CA", "$", BehindApart, ",", " "},   {"he-IL", "₪", BehindApart, ".", ","},
        {"hu-HU", "Ft", BehindApart, ",", " "},  {"id-ID", "Rp", Before, ",", ".", 0},
        {"ja-JP", "¥", Before, ".", ",", 0},     {"ko-KR", "₩", Before, ".", ",", 0},
        {"nb-NO", "kr", BeforeApart, ",", " "},  {"pl-PL", "zł", BehindApart, ",", " "},
        {"pt-BR", "R$", BeforeApart, ",", "."},  {"ro-RO", "RON", BehindApart, ",", "."},
        {"ru-RU", "₽", BehindApart, ",", " "}, {"sv-SE", "kr", BehindApart, ",", " "},
        {"th-TH", "฿", Before, ".", ","},        {"tr-TR", "₺", Before, ",", "."},
        {"uk-UA", "₴", BehindApart, ",", " "},   {"vi-VN", "₫", BehindApart, ",", ".", 0},
        {"zh-CN", "¥", Before, ".", ","},        {"zh-TW", "NT$", Before, ".", ","},
    });
    return ALL;
}

std::string PriceCulture::Format(const Runtime::Decimal& price) const {
    const double amount = price.toDouble();
    std::string number = Runtime::format(decimals == 0 ? "{0:0}" : "{0:0.00}", std::abs(amount));
    // Length of the whole part; without a point it is the entire text.
    const size_t whole = std::min(number.find('.'), number.size());
    if (whole < number.size()) number.replace(whole, 1, decimalMark);
    // Works from right to left, so an insertion never shifts the places still to come. With
    // 1234567 marks go in at 4 and then 1; 123 gets none.
    for (size_t at = whole; at > 3; at -= 3) number.insert(at - 3, groupMark);

    const std::string blank = place == BeforeApart || place == BehindApart ? " " : "";
    const bool before = place == Before || place == BeforeApart;
    const std::string text = before ? std::string(symbol) + blank + number : number + blank + std::string(symbol);
    // The digits come from the absolute amount, so the minus can stand before the symbol, as in
    // "-$5.00".
    return amount < 0 ? "-" + text : text;
}

}  // namespace Korvath::GUI::Utils
