#include "data/Evaluator.h"

#include <functional>

#include "data/DataProvider.h"
#include "runtime/base/Ordered.h"

namespace Korvath::utils {

std::string Evaluator::evaluateHash(DataProvider& dataProvider) const {
    using Sheet = std::pair<std::string, std::function<void(Runtime::Md5&)>>;
    std::vector<Sheet> sheets;
    dataProvider.eachSheet([&](std::string_view name, const auto& rows) {
        sheets.emplace_back(name, [&rows](Runtime::Md5& hash) { serializeData(hash, rows); });
    });
    std::sort(sheets.begin(), sheets.end(), [](const Sheet& a, const Sheet& b) { return a.first < b.first; });
    Runtime::Md5 hash;
    for (const Sheet& sheet : sheets) sheet.second(hash);
    return Runtime::toHex(hash.finish());
}

std::array<uint8_t, 16> Evaluator::evaluateHashPair(std::string_view a, std::string_view b) const {
    Runtime::Md5 hash;
    hash.add(Runtime::asBytes(a));
    hash.add(Runtime::asBytes(b));
    return hash.finish();
}

}  // namespace Korvath::utils
