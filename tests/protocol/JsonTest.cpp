/*
 * Checks how records and tables are written as JSON and read back. The plain style writes every
 * stored member; the table style drops zeros and missing lists but adds computed values. Reading
 * accepts members in any order, skips unknown ones and reports broken text as FormatError. Many
 * tests rest on the difference between a missing list and an empty one, which both styles keep.
 */
#include "protocol/Json.h"

#include <gtest/gtest.h>

#include <limits>

#include "protocol/Handshake.h"
#include "protocol/Profile.h"
#include "protocol/Session.h"

namespace {

using namespace Generated;
using Generated::Korvath::Messages::Structures::ChapterRun;
using Generated::Korvath::Messages::Structures::HeroStructure;
using Generated::Korvath::Messages::Structures::UserProfileStructure;
using Generated::Korvath::Model::EquipmentItem;
using ::Korvath::Common::CurrencyType;
using Quorvane::Serialization::fromJson;
using Quorvane::Serialization::JsonStyle;

TEST(RecordJson, AMessageWritesEveryMember) {
    EquipmentItem item(CurrencyType::AXE, 0);
    EXPECT_EQ(item.toJson(), R"({"currency":8000,"level":0,"props":null,"rollCount":0})");
    item.props = Empty{};
    // The level of 0 is dropped, yet the empty list stays, because only a missing one counts as
    // unset.
    EXPECT_EQ(item.toJson(JsonStyle::Table), R"({"currency":8000,"props":[]})");
    EXPECT_EQ(EquipmentItem().toJson(JsonStyle::Table), "{}");
}

TEST(RecordJson, WhatWasEmptiedIsStillThere) {
    EquipmentItem item;
    // Adding an element makes the missing list exist, and neither removing it nor copying the list
    // makes it missing again.
    item.props.push_back({});
    item.props.pop_back();
    item.props = List<Slot<Generated::Korvath::Model::ItemProperty>>(item.props);
    EXPECT_EQ(item.toJson(JsonStyle::Table), R"({"props":[]})");
    // Only assigning a missing list brings that state back.
    item.props = EquipmentItem().props;
    EXPECT_EQ(item.toJson(JsonStyle::Table), "{}");
}

TEST(RecordJson, ComputedValuesStandInTablesAlone) {
    ChapterRun run;
    run.stages = {1, 2};
    run.coins = {120};
    EXPECT_EQ(run.toJson(JsonStyle::Table), R"({"stages":[1,2],"coins":[120],"Progress":2,"TotalCoins":120})");
    EXPECT_EQ(run.toJson().find("Progress"), std::string::npos);
    // The counts are not the sizes of the lists: 7 drops count as 2 and 3 scrolls as 1.
    run.drops.resize(7);
    run.scrolls.resize(3);
    EXPECT_TRUE(run.toJson(JsonStyle::Table).ends_with(R"("TotalCoins":120,"DropsCount":2,"ScrollsCount":1})"));
    // The computed members in the text do no harm on reading; TotalCoins() works from the coins
    // again.
    const auto read = fromJson<ChapterRun>(run.toJson(JsonStyle::Table));
    EXPECT_EQ(read->TotalCoins(), 120);
}

TEST(RecordJson, ARunWithoutCoinsCostsNoTable) {
    ChapterRun run;
    run.stages = {1, 2};
    EXPECT_THROW(run.TotalCoins(), Runtime::NullReferenceError);
    // The table leaves out a computed value whose getter throws for lack of data, and keeps the
    // others.
    EXPECT_EQ(run.toJson(JsonStyle::Table), R"({"stages":[1,2],"Progress":2})");
}

TEST(RecordJson, ReadsMembersInAnyOrderAndSpacing) {
    // The unknown member holds nested brackets and a text with a brace and an escaped quote.
    // Whoever skips it must not take these for the end of the value.
    const auto item = fromJson<EquipmentItem>(
        " { \"news\" : [ {\"a\":[1,{}],\"b\":\"}\\\"\"}, null ] , \"rollCount\" : 2 , \"level\":7,\n"
        "\"props\" : [ {\"value\":-5,\"id\":3}, null ], \"currency\":8001 } ");
    EXPECT_EQ(item->currency, CurrencyType::AXE_GREAT);
    EXPECT_EQ(item->level, 7);
    EXPECT_EQ(item->rollCount, 2);
    ASSERT_EQ(item->props.size(), 2u);
    EXPECT_EQ(item->props[0]->value, -5);
    EXPECT_EQ(item->props[1], nullptr);
}

TEST(RecordJson, NullKeepsWhatConstructionGave) {
    // A null leaves the member as constructed, so heroes stays missing, while [] and "" make
    // backpack and abGroup exist.
    const auto profile = fromJson<UserProfileStructure>(R"({"level":null,"heroes":null,"backpack":[],"abGroup":""})");
    EXPECT_EQ(profile->heroes, nullptr);
    EXPECT_NE(profile->backpack, nullptr);
    EXPECT_NE(profile->abGroup, nullptr);
    EXPECT_EQ(fromJson<UserProfileStructure>("null"), nullptr);
}

TEST(RecordJson, CarriesForeignPiecesThrough) {
    const std::string foreign = R"([{"kind":"x","until":[1,2]},null])";
    // The foreign value has to come back character for character, as the search below is for its
    // exact text.
    const auto profile = fromJson<UserProfileStructure>("{\"subscriptions\":" + foreign + "}");
    EXPECT_NE(profile->toJson().find("\"subscriptions\":" + foreign), std::string::npos);
}

TEST(RecordJson, TextsAndNumbersSurvive) {
    Generated::Korvath::Messages::Server::HandshakeNotification handshake;
    // Quotes, backslash, control characters and letters of several bytes each need their own
    // treatment when written.
    handshake.netIncomeCoeff = "\"0.7\"\\\n\t\x01 é €";
    // Must be written as 0.1, without the further digits that the float has when widened to a
    // double.
    handshake.interstitialStagesCoeff = 0.1f;
    // JSON has no number for infinity, so it travels as the text "-Infinity". The keys become
    // texts and keep their order, 5 before 1.
    handshake.currencyCategoryFactors = {{5, 0.5f}, {1, -std::numeric_limits<float>::infinity()}};
    handshake.advertisingPerDayCountRestrictions = {{"chest.\"gold\"", 3}};
    const std::string json = handshake.toJson();
    EXPECT_NE(json.find(R"("interstitialStagesCoeff":0.1,)"), std::string::npos);
    EXPECT_NE(json.find(R"({"5":0.5,"1":"-Infinity"})"), std::string::npos);
    const auto read = fromJson<Generated::Korvath::Messages::Server::HandshakeNotification>(json);
    EXPECT_EQ(read->toJson(), json);
    EXPECT_EQ(read->netIncomeCoeff, handshake.netIncomeCoeff);
    EXPECT_EQ(
        fromJson<Generated::Korvath::Messages::Structures::PlayerPrefsRecord>(R"({"lang":"\u00e9\ud83d\ude00\ud800x"})")
            ->lang,
        "é😀\uFFFDx");
}

TEST(RecordJson, ErrorsTellPlaceAndFieldButNotTheText) {
    // Even values of unknown members are checked, as in tru, 01 and [}. The 40000 is too large for
    // level, and must be refused whether or not another member follows.
    for (const char* json :
         {"", "{", "{\"level\":", "{\"level\":\"hidden\"}", "{\"level\":40000}", "{\"level\":40000,\"rollCount\":2}",
          "{\"level\":1.5}", "{\"level\":1,}", "{\"props\":[1]}", "{\"level\":1}x", "{\"a\":[}", "{\"a\":tru}",
          "{\"a\":01}", "{\"\\x\":1}", "[1]", "{\"a\" 1}"}) {
        try {
            fromJson<EquipmentItem>(json);
            ADD_FAILURE() << json;
        } catch (const Runtime::FormatError& error) {
            // An error message may reach logs, so it must not repeat values from the input.
            EXPECT_EQ(error.message().find("hidden"), std::string::npos);
        }
    }
    // A million open brackets must end in a FormatError, not in a stack overflow from recursion.
    EXPECT_THROW(fromJson<EquipmentItem>("{\"a\":" + std::string(1'000'000, '[')), Runtime::FormatError);
}

TEST(RecordJson, ReadsNoFurtherThanItsText) {
    const std::string_view whole = "{\"locked\":";
    const std::vector<char> json(whole.begin(), whole.end());  // nothing stands behind it, not even a zero
    // The text ends where a value is due, so the reader has to check for the end before it looks
    // at the next character.
    EXPECT_THROW(fromJson<HeroStructure>({json.data(), json.size()}), Runtime::FormatError);
}

TEST(TableJson, HoldsHeaderAndRows) {
    using namespace Quorvane::Serialization;
    std::vector<Shared<EquipmentItem>> rows = {makeShared<EquipmentItem>(CurrencyType::AXE, 2),
                                               makeShared<EquipmentItem>()};
    const std::string json = tableJson(EquipmentItem(), rows);
    // A row of unset members is written as {} and not left out, so rows keep their positions.
    EXPECT_EQ(json, R"({"header":{},"body":[{"currency":8000,"level":2},{}]})");
    EquipmentItem header;
    std::vector<Shared<EquipmentItem>> read;
    // tableJson() finishes its text before readTableJson() starts, so header can be source and
    // target at once.
    readTableJson(tableJson(header, rows, true), header, read);
    ASSERT_EQ(read.size(), 2u);
    EXPECT_TRUE(read[0]->Equals(*rows[0]));
    EXPECT_THROW(readTableJson("{\"header\":{}}", header, read), Runtime::FormatError);
    // Unlike a single record, for which null reads as a null pointer, a table must be there.
    EXPECT_THROW(readTableJson("null", header, read), Runtime::FormatError);
}

}  // namespace
