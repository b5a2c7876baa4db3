/*
 * Turns the text columns of shop products and special offers into typed fields: product type,
 * label, payment type and cash price. Create copies the raw columns into a new product and then
 * derives the rest, while an offer first fills its absent columns with defaults and then passes
 * through the same derivation. priceString stays the source of the other prices: the list sorted
 * by priority is built from it on first request and has to be dropped when the text changes.
 */
#include "data/Products.h"

#include <algorithm>

#include "data/DesignText.h"
#include "protocol/Shop.h"
#include "runtime/base/Text.h"

using namespace Korvath::Common;
using Korvath::GUI::Bank::PriceByPriority;

namespace Korvath::Resources::Payments {

namespace {

bool isBlank(std::string_view text) { return Runtime::trim(text).empty(); }

// What follows the first colon, up to the next one.
std::string_view behindColon(std::string_view text) {
    // "CASH:4.99" splits into "CASH" and "4.99"; with fewer than two pieces there is no amount to
    // return. The result is a view, so the caller's text must outlive it.
    const auto pieces = Runtime::split(text, ':');
    if (pieces.size() < 2) throwUnreadable("a price or parameter", "a colon and an amount", text);
    return pieces[1];
}

// The end of "KIND : -12" in `text` when it begins at `from`; npos when something else stands there.
size_t endOfPrice(std::string_view text, size_t from, std::string_view kind) {
    // find_first_not_of gives npos when nothing but such letters remains. Clamping to the size
    // keeps the position valid for substr, which throws beyond the end.
    const auto skip = [&](size_t at, std::string_view letters) {
        return std::min(text.find_first_not_of(letters, at), text.size());
    };
    constexpr std::string_view BLANKS = " \t\r\n\f\v";
    size_t at = skip(from + kind.size(), BLANKS);
    if (text.substr(at, 1) != ":") return text.npos;
    at = skip(at + 1, BLANKS);
    if (text.substr(at, 1) == "-") ++at;
    // For "COINS : -12" read from 0, the minus stands at 8, the digits start at 9 and the result
    // is 11. A sign without digits leaves end equal to at and counts as no price.
    const size_t end = skip(at, "0123456789");
    return end > at ? end : text.npos;
}

}  // namespace

// paymentKey and code are not copied, so the caller has to set them, as IndexProducts does.
Shared<PaymentResource> PaymentResource::Create(const PaymentResource& resource) {
    auto product = makeShared<PaymentResource>();
    product->id = resource.id;
    product->iconName = resource.iconName;
    product->nameKey = resource.nameKey;
    product->descriptionKey = resource.descriptionKey;
    product->paymentTypeKey = resource.paymentTypeKey;
    product->namePayment = resource.namePayment;
    product->codePayment = resource.codePayment;
    product->paymentParams = resource.paymentParams;
    product->productType = resource.productType;
    product->productLabel = resource.productLabel;
    product->priceString = resource.priceString;
    product->isActive = resource.isActive;
    product->InitProductsByParams();
    return product;
}

// "CASH:4.99" becomes 4.99 in both defaultPrice and cashPrice, and "4,99 $" as text where the
// device's decimal mark is a comma. Unknown payment types and labels fall back to UNDEFINED and
// None.
void PaymentResource::InitProductsByParams() {
    const auto shelf = isBlank(productType)
                           ? BankProductType::NONE
                           : readName<BankProductType>(productType, Runtime::format("product {0}, productType", id));
    Text price = priceString;
    Runtime::Decimal cash;
    Text cashText;
    if (!price.empty()) {
        // The stars go first because "*CASH:4.99" would otherwise fail the prefix test below.
        price = Runtime::replaceAll(price, "*", "");
        if (price.starts_with("CASH:")) {
            cash = ExtractDecimalValue(price);
            cashText = Runtime::replaceAll(cash.text(), ".", Runtime::deviceDecimalMark()) + " $";
        }
    }
    // Nothing has changed so far: a bad text leaves the product as it was.
    bankProductType = shelf;
    priceString = std::move(price);
    defaultPrice = cashPrice = cash;
    cashPriceString = std::move(cashText);
    paymentType = Runtime::parseEnum<PaymentType>(paymentTypeKey).value_or(PaymentType::UNDEFINED);
    label = Runtime::parseEnum<BankProductLabel>(productLabel).value_or(BankProductLabel::None);
}

bool PaymentResource::IsForSelling() const { return !isBlank(productType); }

// The list is completed in a local vector, so a price text that throws leaves the cache unset and
// the next call tries again. Equal priorities keep the order ExtractPriceString gave them.
const std::vector<PriceByPriority>& PaymentResource::GetSortedPricesByPriority() const {
    if (!sortedPricesByPriority) {
        std::vector<PriceByPriority> prices;
        for (const auto& [kind, amount] : ExtractPriceString(priceString)) prices.emplace_back(kind, amount);
        std::ranges::stable_sort(prices, {}, &PriceByPriority::PriorityType);
        sortedPricesByPriority = std::move(prices);
    }
    return *sortedPricesByPriority;
}

// Rewrites the amounts of one kind and copies the text between them unchanged: with COINS and 7,
// "COINS : 5;GEMS:3" becomes "COINS:7;GEMS:3".
void PaymentResource::UpdatePriceByKind(::Generated::Korvath::Common::WithdrawKindEnum priceKind, int32_t newValue) {
    const std::string_view kind = Runtime::nameOf(priceKind);
    // An empty name would match at each position, so it has to be turned away before the search.
    if (kind.empty() || priceString.find(kind) == Text::npos) return;
    std::string changed;
    size_t copied = 0;
    for (size_t at = priceString.find(kind); at != Text::npos; at = priceString.find(kind, at + 1)) {
        const size_t end = endOfPrice(priceString, at, kind);
        if (end == Text::npos) continue;
        changed += priceString.substr(copied, at - copied) + Runtime::format("{0}:{1}", kind, newValue);
        copied = end;
    }
    priceString = changed + priceString.substr(copied);
    ResetSortedPricesByPriority();
}

// "COINS:5; GEMS:3" gives COINS "5" and GEMS "3"; the amounts stay text. A kind named twice
// throws, since one would silently replace the other.
Runtime::OrderedMap<std::string, std::string> PaymentResource::ExtractPriceString(std::string_view text) {
    Runtime::OrderedMap<std::string, std::string> prices;
    for (const std::string& piece : splitList(Runtime::replaceAll(text, " ", ""), ";")) {
        const std::string kind(Runtime::split(piece, ':')[0]);
        if (prices.contains(kind))
            throw Runtime::ArgumentError("The price \"" + std::string(text) + "\" names " + kind + " twice.");
        prices.set(kind, std::string(behindColon(piece)));
    }
    return prices;
}

int32_t PaymentResource::ExtractIntValue(std::string_view text) { return readWhole(behindColon(text), text); }

Runtime::Decimal PaymentResource::ExtractDecimalValue(std::string_view text) {
    const std::string_view amount = Runtime::trim(behindColon(text));
    if (const auto value = Runtime::Decimal::parse(amount)) return *value;
    throwUnreadable(text, "a decimal number", amount);
}

SpecialOfferResource::SpecialOfferResource(
    const ::Generated::Korvath::Messages::Structures::OfferStructure& structure) {
    // The order matters: InitProductsByParams reads the price, type and label texts that Init
    // sets.
    Init(structure);
    InitProductsByParams();
}

void SpecialOfferResource::Init(const ::Generated::Korvath::Messages::Structures::OfferStructure& structure) {
    id = structure.id;
    nameKey = structure.nameKey;
    paymentKey = structure.paymentKey;
    paymentParams = structure.paymentParams;
    priceString = structure.priceString;
    isActive = structure.isActive;
    value = structure.value;
    InitDefaultParams();
}

// Splits the key at its last dot: "com.shop.gold" gives namePayment "com.shop" and codePayment
// "gold". A key without a dot ends up in codePayment alone.
void SpecialOfferResource::InitDefaultParams() {
    if (paymentKey == nullptr) throw Runtime::NullReferenceError(Runtime::format("Offer {0} has no payment key.", id));
    paymentType = PaymentType::SPECIAL_OFFER;
    // The text is needed as well as the enum, because InitProductsByParams derives paymentType
    // from it again.
    paymentTypeKey = std::string(Runtime::nameOf(paymentType));
    iconName = Empty{};
    descriptionKey = productType = productLabel = "NONE";
    std::string key = paymentKey;
    std::erase_if(key, [](char letter) { return letter == ' ' || letter == '\r' || letter == '\n'; });
    std::vector<std::string> pieces = splitList(key, ".");
    codePayment = pieces.empty() ? std::string() : pieces.back();
    if (!pieces.empty()) pieces.pop_back();
    namePayment = Runtime::join(".", pieces);
}

}  // namespace Korvath::Resources::Payments
