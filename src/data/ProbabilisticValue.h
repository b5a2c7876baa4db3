/*
 * Holds a weighted choice that is read from text or a list of entries and then rolled with Dice.
 * Weights are relative and need not add up to 1, because a roll is scaled by their sum, which is
 * computed once on construction. Filter and Clone make new values through the same constructor, so
 * the sum always fits the entries. What does change is the random generator that each value keeps
 * for itself.
 */
#pragma once

#include <cmath>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "common/Compatibility.h"
#include "runtime/base/Error.h"
#include "runtime/base/Random.h"
#include "runtime/base/Text.h"

namespace Korvath::Resources::Loot {

// Splits "key:weight, key:weight" into its parts, blanks removed.
std::vector<std::vector<std::string>> splitWeightedText(std::string_view config);
float readWeight(const std::vector<std::string>& parts);

// A weighted choice. Its entries never change; whatever adjusts the chances makes a new value, which is why one can be
// shared by all who roll it.
template <class T>
class ProbabilisticValue {
public:
    using Entry = std::pair<T, float>;
    using Pointer = std::shared_ptr<const ProbabilisticValue>;

    // The parameter hides the member and has been moved from, so the sum must be taken over
    // this->values.
    explicit ProbabilisticValue(std::vector<Entry> values) : values(std::move(values)) {
        varietySum = CalcVarietySum(this->values);
    }

    // "key:weight, …"; the reader gives one key, or several that share the weight evenly.
    template <class Read>
    ProbabilisticValue(std::string_view config, Read read) : ProbabilisticValue(parse(config, read)) {}

    const std::vector<Entry>& Values() const { return values; }
    double VarietySum() const { return varietySum; }

    // Walks the running sum until it passes the drawn number. With weights 1 and 3 the sum is 4; a
    // draw of 0.5 gives 2, which is past the first entry's 1 but below 4, so the second is chosen.
    // An entry of weight 0 adds nothing and is passed over.
    T Dice() const {
        const double drawn = rng.unit() * varietySum;
        float sum = 0;
        for (const auto& [key, weight] : values) {
            sum += weight;
            if (drawn < static_cast<double>(sum)) return key;
        }
        // Reached when there are no entries, or when the sum is 0; the result is then a default
        // key.
        return T();
    }

    // The kept keys keep their relative chances. When none is left, an error or, if suppressed, the value itself.
    template <class Predicate>
    static Pointer Filter(const Pointer& value, Predicate predicate, bool suppressErrorLeavingUnchanged) {
        // Weights are copied unchanged and the new value sums them afresh: dropping the last of 1,
        // 3 and 4 leaves chances of 1/4 and 3/4.
        std::vector<Entry> kept;
        for (const Entry& entry : value->values)
            if (predicate(entry.first)) kept.push_back(entry);
        if (!kept.empty()) return std::make_shared<const ProbabilisticValue>(std::move(kept));
        // Hands back the same shared object, not a copy.
        if (suppressErrorLeavingUnchanged) return value;
        throw Runtime::ArgumentError("Invalid Probabilistic value filter! no items match");
    }

    // The copy has the same entries but a generator of its own.
    Pointer Clone() const { return std::make_shared<const ProbabilisticValue>(values); }

    std::string ToString() const {
        std::string text = "ProbabilisticValue{values='";
        for (const auto& [key, weight] : values) {
            // Comparing addresses finds the first entry, even if a later one has an equal key;
            // this needs the loop to bind by reference.
            if (&key != &values.front().first) text += ',';
            text += Runtime::format("{0}:{1:g3}", keyText(key), weight);
        }
        return text + Runtime::format("', varietySum={0:g4}", varietySum) + '}';
    }

    static double CalcVarietySum(const std::vector<Entry>& values) {
        double sum = 0;
        for (const Entry& entry : values) sum += entry.second;
        return sum;
    }

    // Also true for null and for weights that add up to almost nothing, as such a value has
    // nothing to roll. Callers can ask before dereferencing the pointer.
    static bool IsEmpty(const Pointer& value) {
        return !value || value->values.empty() || std::abs(value->varietySum) < 1e-7;
    }

private:
    static std::string keyText(const T& key) {
        if constexpr (std::is_enum_v<T>)
            return std::string(Quorvane::Common::Compatibility::name(key));
        else
            return Runtime::toText(key);
    }

    // The type that the reader returns decides at compile time between one key and a list of keys.
    template <class Read>
    static std::vector<Entry> parse(std::string_view config, Read& read) {
        std::vector<Entry> entries;
        for (const auto& parts : splitWeightedText(config)) {
            const auto keys = read(parts[0]);
            if constexpr (std::is_convertible_v<decltype(keys), T>) {
                entries.emplace_back(keys, readWeight(parts));
            } else if (!keys.empty()) {
                // Splitting keeps the total weight of the item: three keys with a weight of 6 get
                // 2 each. An empty list is skipped before this, so there is no division by zero.
                const float share = readWeight(parts) / static_cast<float>(keys.size());
                for (const T& key : keys) entries.emplace_back(key, share);
            }
        }
        return entries;
    }

    std::vector<Entry> values;
    double varietySum = 0;
    // Mutable because Dice is const and is called through pointers to const, yet each draw
    // advances the generator.
    mutable Runtime::Random::Generator rng;
};

}  // namespace Korvath::Resources::Loot
