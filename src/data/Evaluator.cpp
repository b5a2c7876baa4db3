/*
 * Computes an MD5 digest over the serialised design rows, with sheets in name order and rows in id
 * order. It gathers pointers to the provider's rows first, so those must stay in place until the
 * digest is done.
 */
#include "data/Evaluator.h"

#include <algorithm>
#include <map>

#include "data/DataProvider.h"

namespace Korvath::utils {

std::string Evaluator::evaluateHash(DataProvider& dataProvider) const {
    std::map<std::string_view, Sheet> sheets;
    dataProvider.eachSheet([&](std::string_view name, const auto& rows) { sheets[name] = serializable(rows); });
    Runtime::Md5 hash;
    for (const auto& [name, sheet] : sheets) addSheet(hash, sheet);
    return Runtime::toHex(hash.finish());
}

std::array<uint8_t, 16> Evaluator::evaluateHashPair(std::string_view a, std::string_view b) const {
    Runtime::Md5 hash;
    hash.add(Runtime::asBytes(a));
    hash.add(Runtime::asBytes(b));
    return hash.finish();
}

void Evaluator::addSheet(Runtime::Md5& hash, Sheet sheet) {
    // Rows sharing an id keep their given order, so that order counts.
    std::stable_sort(sheet.begin(), sheet.end(), [](const auto* a, const auto* b) { return a->GetId() < b->GetId(); });
    Resources::DesignWriter writer;
    for (const auto* row : sheet) row->Serialize(writer);
    hash.add(writer.bytes());
}

}  // namespace Korvath::utils
