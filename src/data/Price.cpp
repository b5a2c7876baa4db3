/*
 * Reads prices from design text and writes them back. The text is split from the outside in: a set
 * at ";" into alternatives, a price at "&" into components, and a component at ":" into kind and
 * amount. Blanks around kinds and amounts are trimmed, so the " & " that ToString writes can be
 * read again.
 */
#include "data/Price.h"

#include "common/Compatibility.h"
#include "data/DesignText.h"
#include "runtime/base/Error.h"
#include "runtime/base/Text.h"

namespace Korvath::Model::Price {
namespace {

using Quorvane::Common::Compatibility::name;

// The index is checked while still signed, so a negative one is caught before the cast would make
// it huge.
template <class T>
const T& itemAt(const std::vector<T>& items, int32_t index) {
    if (index < 0 || index >= static_cast<int32_t>(items.size()))
        throw Runtime::IndexRangeError("There is no price number " + std::to_string(index) + ".");
    return items[static_cast<size_t>(index)];
}

template <class T>
std::string joined(const std::vector<T>& items, std::string_view separator) {
    std::vector<std::string> texts;
    for (const T& item : items) texts.push_back(item.ToString());
    return Runtime::join(separator, texts);
}

}  // namespace

// The whole text is passed along so that an error can quote it. "COINS:1000" gives the kind COINS
// and the amount 1000.
PriceComponent& PriceComponent::ParseText(std::string_view text) {
    const auto parts = Runtime::split(text, ':');
    priceKind = Resources::readName<WithdrawKindEnum>(Runtime::trim(parts[0]), text);
    if (parts.size() < 2)
        throw Runtime::IndexRangeError(Resources::unreadable("a price", "a kind, a colon and an amount", text));
    amount = Resources::readWhole(Runtime::trim(parts[1]), text);
    return *this;
}

std::string PriceComponent::ToString() const { return name(priceKind) + ":" + Runtime::toText(amount); }

// Components go in one at a time, so those before a faulty part stay when an error is raised.
Price& Price::ParseText(std::string_view text) {
    for (const std::string_view part : Runtime::split(text, '&')) AddComponent(PriceComponent().ParseText(part));
    return *this;
}

// A kind that is already there raises an error instead of being summed: "COINS:5&COINS:3" is
// refused.
void Price::AddComponent(const PriceComponent& component) {
    for (const PriceComponent& present : components)
        if (present.priceKind == component.priceKind)
            throw Runtime::ArgumentError("Price component '" + name(component.priceKind) + "' is not unique");
    components.push_back(component);
}

const PriceComponent& Price::Item(int32_t index) const { return itemAt(components, index); }
std::string Price::ToString() const { return joined(components, " & "); }

// Parses into a local list first, so an error leaves the earlier alternatives as they were.
PriceSet& PriceSet::ParseText(std::string_view text) {
    std::vector<Price> parsed;
    for (const std::string_view part : Runtime::split(text, ';')) parsed.push_back(Price().ParseText(part));
    alternatives = std::move(parsed);
    return *this;
}

// Null means that no prices were ever set, which differs from a set that is empty.
const std::vector<Price>& PriceSet::Given() const {
    if (alternatives == nullptr) throw Runtime::NullReferenceError("The price set has no prices yet.");
    return alternatives;
}

const Price& PriceSet::Item(int32_t index) const { return itemAt(Given(), index); }
std::string PriceSet::ToString() const { return joined(alternatives, ";"); }

}  // namespace Korvath::Model::Price
