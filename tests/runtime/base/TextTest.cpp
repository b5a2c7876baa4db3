/*
 * Checks formatting, number texts and UTF-8 handling through tables of inputs and expected texts.
 * Bad patterns and malformed bytes don't raise errors: the former stay in the text as written, the
 * latter become U+FFFD. Parsing a number, in contrast, gives no value unless the whole text fits.
 */
#include "runtime/base/Text.h"

#include <gtest/gtest.h>

#include <cmath>

namespace {

using namespace Runtime;

TEST(TextFormat, FillsPatternsAndNeverFails) {
    // Halves are rounded away from zero by their decimal digits: 2.675 gives 2.68, although the
    // double lies slightly below it. A result that rounds to zero loses its minus. In a pattern of
    // two parts, zero uses the first. Placeholders with an unknown index, name or format stay as
    // they are.
    const std::pair<std::string, std::string> cases[] = {
        {format("{0:0.#}", 2.25f), "2.3"},
        {format("{0:0.#}", 3.0f), "3"},
        {format("{0:0.#}", 0.05f), "0.1"},
        {format("{0:0.#}", -0.04f), "0"},
        {format("{0:0.0000}", 1.5f), "1.5000"},
        {format("{0:f2}", 2.675), "2.68"},
        {format("{0:f2}", 0.994f), "0.99"},
        {format("{0:f0}", 99.5f), "100"},
        {format("{0:X}", 255), "FF"},
        {format("{0:X}", -1), "FFFFFFFF"},
        {format("{0:00}", 7), "07"},
        {format("{1:+0;-#}", "x", 5), "+5"},
        {format("{1:+0;-#}", "x", -5), "-5"},
        {format("{1:+0;-#}", "x", 0), "+0"},
        {format("{0:#,##0.00}", 1234567.891), "1,234,567.89"},
        {format("{0:0%}", 0.25), "25%"},
        {format("{0:g3}", 1234.0f), "1.23e+03"},
        {format("{0} {1}", true, std::string("a")), "True a"},
        {format("{0,4}|{0,-4}|", 12), "  12|12  |"},
        {format("{{amount={0}}}", 3), "{amount=3}"},
        {format("{0} {5} {x} {0:Q9} {", 1), "1 {5} {x} {0:Q9} {"},
    };
    for (const auto& [text, expected] : cases) EXPECT_EQ(text, expected);
}

TEST(TextNumbers, KeepTheSignificantDigits) {
    // A float shows up to seven significant digits, a double up to fifteen. For floats the
    // exponent form begins at 1E+07 and below 0.0001.
    const std::pair<std::string, std::string> cases[] = {
        {toText(0.1f), "0.1"},
        {toText(1.0f / 3), "0.3333333"},
        {toText(1e7f), "1E+07"},
        {toText(1234567.0f), "1234567"},
        {toText(0.0001f), "0.0001"},
        {toText(0.00001f), "1E-05"},
        {toText(-2.5), "-2.5"},
        {toText(1.0 / 3), "0.333333333333333"},
        {toText(1e14), "100000000000000"},
        {toText(-0.0f), "0"},
        {toText(NAN), "NaN"},
    };
    for (const auto& [text, expected] : cases) EXPECT_EQ(text, expected);
    EXPECT_EQ(parseFloat(" +1.5 "), 1.5f);
    EXPECT_EQ(parseFloat("1,5"), std::nullopt);
    EXPECT_EQ(parseFloat("1.5x"), std::nullopt);
    EXPECT_EQ(parseDouble("nan"), std::nullopt);
}

TEST(Text, CountsCharactersNotBytes) {
    // These characters take 1, 2, 3 and 4 bytes in UTF-8, but 1, 1, 1 and 2 units in UTF-16. A cut
    // at 4 units would split the last one, so it's dropped whole.
    const std::string text = "aé漢😀";
    EXPECT_EQ(length(text), 4u);
    EXPECT_EQ(substring(text, 1, 2), "é漢");
    EXPECT_EQ(cutUtf16(text, 4), "aé漢");  // the last character needs two units
    EXPECT_EQ(cutUtf16(text, 5), text);
    EXPECT_EQ(fromCharacters(toCharacters(text)), text);
    // ß has no single capital letter in this mapping and stays.
    EXPECT_EQ(toUpper("straße é"), "STRAßE É");
    EXPECT_TRUE(equalsCaseBlind("ПрИвет", "приВЕТ"));
    EXPECT_EQ(trim("\u00A0\t x y \u3000\n"), "x y");
}

TEST(Text, ReplacesMalformedBytes) {
    // The literal is in two parts because b is a hex digit and would otherwise join the escape
    // before it.
    EXPECT_EQ(validUtf8("a\xFF"
                        "b"),
              "a\uFFFDb");
    // The beginning of a valid character counts as one mistake. In the next two cases no byte can
    // begin a valid sequence with the one after it, so each is replaced on its own.
    EXPECT_EQ(validUtf8("\xE6\xBC"), "\uFFFD");                  // cut short
    EXPECT_EQ(validUtf8("\xC0\xAF"), "\uFFFD\uFFFD");            // overlong
    EXPECT_EQ(validUtf8("\xED\xA0\x80"), "\uFFFD\uFFFD\uFFFD");  // half of a pair
}

TEST(Text, SplitsAndJoins) {
    EXPECT_EQ(split(",a,,b", ','), (std::vector<std::string_view>{"", "a", "", "b"}));
    // Even an empty text has one piece, so the result is never an empty list here.
    EXPECT_EQ(split("", ','), std::vector<std::string_view>{""});
    EXPECT_EQ(join(", ", {"a", "", "b"}), "a, , b");
    EXPECT_EQ(replaceAll("a::b::c", "::", "."), "a.b.c");
}

}  // namespace
