/*
 * Checks the JSON reader and writer, mostly by comparing whole texts. Reading and writing again
 * must give back the same text, including the order of keys and the difference between 3 and 3.0.
 * Errors are compared by their full message, which gives a place but quotes nothing from the
 * input.
 */
#include "runtime/base/Json.h"

#include <gtest/gtest.h>

#include "runtime/base/Error.h"

namespace {

using namespace Runtime;

TEST(Json, KeepsKindsAndOrder) {
    const std::string text = R"({"z":1,"a":[true,null,-2.5,3.0,"é\n\u0001"],"m":{},"l":[],"big":9223372036854775807})";
    const Value value = parseJson(text);
    EXPECT_EQ(toJson(value), text);
    EXPECT_TRUE(value.get("z")->isWhole());
    EXPECT_FALSE(value.get("a")->toList()[3].isWhole());
    EXPECT_EQ(value.get("big")->toWhole(), INT64_MAX);
    EXPECT_EQ(value.get("none"), nullptr);
    // When a key is repeated, its last value wins.
    EXPECT_EQ(parseJson(R"({"a":1,"b":2,"a":3})"), parseJson(R"({"a":3,"b":2})"));
    // Too large for a signed 64-bit integer, so it's read as a real.
    EXPECT_DOUBLE_EQ(parseJson("18446744073709551615").toReal(), 18446744073709551615.0);
    EXPECT_THROW(value.toBool(), InvalidCastError);
}

TEST(Json, WritesRealsInTheirOwnPrecision) {
    std::string text;
    JsonWriter json(text);
    json.beginList();
    // A float is written with the digits a float needs; widened to double first, it would come out
    // as 0.10000000149011612.
    json.value(0.1f);
    json.value(0.1);
    json.value(100000.0f);
    json.value(1e20);
    json.value(-0.000015f);
    // JSON has no infinity, so null takes its place.
    json.value(1.0 / 0.0);
    json.endList();
    EXPECT_EQ(text, "[0.1,0.1,100000.0,1e+20,-0.000015,null]");
}

TEST(Json, StaysReadableWhateverATextHolds) {
    // C3 begins a two-byte character that never ends; it's replaced, as the output must be valid
    // UTF-8.
    const std::string text = toJson(Value("cut \xC3"));
    EXPECT_EQ(text, "\"cut \uFFFD\"");
    EXPECT_EQ(parseJson(text).toText(), "cut \uFFFD");
}

TEST(Json, Indents) {
    EXPECT_EQ(toJson(parseJson(R"({"a":[1,{}],"b":[]})"), true), "{\n  \"a\": [\n    1,\n    {}\n  ],\n  \"b\": []\n}");
}

TEST(Json, TellsThePlaceOfAMistakeButNotTheText) {
    // Columns count characters from 1, not bytes: é is one column, which puts the x in column 14.
    // An early end is reported one past the last character. The many open brackets fail by their
    // depth, before their missing ends matter.
    const std::pair<std::string, std::string> cases[] = {
        {"{\"token\":\n  \"é secret\" x}", "Malformed JSON at line 2, column 14."},
        {"", "Malformed JSON at line 1, column 1."},
        {"[1,2", "Malformed JSON at line 1, column 5."},
        {"[1] 2", "Malformed JSON at line 1, column 5."},
        {"\"\xFF\"", "Malformed JSON at line 1, column 2."},
        {std::string(100'000, '['), "JSON nested deeper than 500 levels."},
    };
    for (const auto& [text, message] : cases) {
        try {
            parseJson(text);
            ADD_FAILURE() << message;
        } catch (const FormatError& error) {
            EXPECT_EQ(error.message(), message);
        }
    }
}

}  // namespace
