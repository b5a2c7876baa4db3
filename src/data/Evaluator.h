#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "data/DesignWriter.h"
#include "runtime/base/Bytes.h"

class DataProvider;

namespace Korvath::Resources {

// A design row that counts for the digest.
class ISerializableData {
public:
    virtual ~ISerializableData() = default;
    virtual int16_t GetId() const = 0;
    virtual void Serialize(DesignWriter& writer) const = 0;
};

}  // namespace Korvath::Resources

namespace Korvath::utils {

// A fingerprint of the design data: the same rows give the same one, in whatever order they stand.
class Evaluator {
public:
    const std::array<std::string_view, 5> jsonLocations = {"json/bots", "json/common", "json/environment",
                                                           "json/heroes", "json/worlds"};

    // 32 upper-case hexadecimal digits.
    std::string evaluateHash(DataProvider& dataProvider) const;
    std::array<uint8_t, 16> evaluateHashPair(std::string_view a, std::string_view b) const;

    // Sheets whose rows aren't serialisable add nothing.
    template <class Rows>
    static void serializeData(Runtime::Md5& hash, const Rows& rows) {
        addSheet(hash, serializable(rows));
    }

private:
    using Sheet = std::vector<const Resources::ISerializableData*>;

    template <class Rows>
    static Sheet serializable(const Rows& rows) {
        Sheet found;
        if constexpr (std::is_base_of_v<Resources::ISerializableData, typename Rows::value_type>)
            for (const auto& row : rows) found.push_back(&row);
        return found;
    }
    static void addSheet(Runtime::Md5& hash, Sheet sheet);
};

}  // namespace Korvath::utils
