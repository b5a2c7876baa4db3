/*
 * Pins down what goes into the MD5 digests of the design data: a changed value shows, the order of
 * rows doesn't, and a blank row leaves no trace.
 */
#include "data/Evaluator.h"

#include <gtest/gtest.h>

#include "data/DataProvider.h"

using Korvath::utils::Evaluator;

namespace {

struct Row : Korvath::Resources::ISerializableData {
    Row(int16_t id, int32_t value) : id(id), value(value) {}
    int16_t GetId() const override { return id; }
    void Serialize(Korvath::Resources::DesignWriter& writer) const override { writer.write(value); }
    int16_t id;
    int32_t value;
};

std::string digest(const std::vector<Row>& rows) {
    Runtime::Md5 hash;
    Evaluator::serializeData(hash, rows);
    return Runtime::toHex(hash.finish());
}

}  // namespace

TEST(Evaluator, TellsChangedRowsButNotTheirOrder) {
    EXPECT_EQ(digest({{1, 10}, {2, 20}}), digest({{2, 20}, {1, 10}}));
    EXPECT_NE(digest({{1, 10}, {2, 20}}), digest({{1, 10}, {2, 21}}));
}

// The expected text is the MD5 of zero bytes, so the blank armour row adds nothing to the hash. A
// pair is joined without a separator, hence "ab" with "c" equals "a" with "bc".
TEST(Evaluator, IsTheDigestOfNothingForSheetsWithoutSerialisableRows) {
    DataProvider data;
    data.ArmorResources.emplace_back();
    EXPECT_EQ(Evaluator().evaluateHash(data), "D41D8CD98F00B204E9800998ECF8427E");
    EXPECT_EQ(Evaluator().evaluateHashPair("ab", "c"), Evaluator().evaluateHashPair("a", "bc"));
}
