/*
 * Lays out short texts and reads back their letters, lines and pen positions, then asks Font for
 * kerning and readable colours. Widths are given as multiples of a measured word, so that the
 * cases don't hang on the font's exact metrics. Letters are compared as one string, in which
 * spaces and line breaks don't appear.
 */
#include "runtime/drawing/TextLayout.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "runtime/base/Style.h"
#include "runtime/base/Text.h"
#include "runtime/drawing/Font.h"

using namespace Runtime;

namespace {

std::string shown(const TextLayout& layout) {
    std::u32string letters;
    for (const auto& letter : layout.letters) letters += letter.character;
    return fromCharacters(letters);
}

}  // namespace

TEST(TextLayout, TakesItsOwnMarksAndShowsAllOthers) {
    struct Case {
        const char* text;
        const char* letters;
    };
    // A colour of six or eight hex digits is taken as a mark, five digits or a name are shown as
    // text. So are a negative size and a closing mark that nothing opened.
    const Case cases[] = {
        {"a<b>b</b>c", "abc"},
        {"<color=#38D9F0FF><b>rare</b></color> item", "rareitem"},
        {"<color=#ff0000>x</color>", "x"},
        {"<size=50>big</size>", "big"},
        {"<i>x</i>", "<i>x</i>"},
        {"<color=red>x", "<color=red>x"},
        {"<color=#12345>x", "<color=#12345>x"},
        {"<size=-4>x", "<size=-4>x"},
        {"</b>x", "</b>x"},
        {"2 < 3 > 1", "2<3>1"},
        {"a<", "a<"},
        {"<<b>x", "<x"},
    };
    for (const Case& each : cases) EXPECT_EQ(shown(layOut(each.text, {})), each.letters) << each.text;
}

TEST(TextLayout, MarksChangeOnlyWhatTheyEnclose) {
    // The marks overlap: the colour ends inside the bold part, so c has both and d is only bold.
    // The colour's last two digits are its alpha, hex 80 = 128 of 255.
    const auto letters = layOut("a<color=#FF000080>b<b>c</color>d</b><size=50>e</size>f", {}).letters;
    ASSERT_EQ(letters.size(), 6u);
    EXPECT_FALSE(letters[0].color);
    EXPECT_NEAR(letters[1].color->a, 128 / 255.0f, 1e-6f);
    EXPECT_TRUE(letters[2].bold && letters[2].color);
    EXPECT_TRUE(letters[3].bold && !letters[3].color);
    EXPECT_EQ(letters[4].size, 50);
    // After the closing mark the size is back at the default of 36.
    EXPECT_EQ(letters[5].size, 36);
    EXPECT_FALSE(letters[5].bold);
}

TEST(TextLayout, BreaksLinesAtSpacesAndWhereTheTextSays) {
    const float word = layOut("word", {}).size.x;
    struct Case {
        const char* text;
        float width;
        int lines;
    };
    // A break at the very end opens one more line, so the fourth case has 4, and an empty text
    // still has 1. A trailing space needs no room, \r\n is a single break, and a width of 1 puts
    // each letter on its own line.
    const Case cases[] = {
        {"word word word", word * 1.5f, 3},
        {"word word word", word * 10, 1},
        {"word\nword", word * 10, 2},
        {"word\n\nword\n", word * 10, 4},
        {"wordword", word * 1.2f, 2},
        {"word ", word, 1},
        {"a\r\nb", word, 2},
        {"", word, 1},
        {"word", 1, 4},
    };
    for (const Case& each : cases) {
        const TextLayout layout = layOut(each.text, {.width = each.width});
        EXPECT_EQ(layout.lines, each.lines) << each.text;
        // Where not even a word fits, a single letter may be wider than the line, so the width
        // isn't checked.
        EXPECT_TRUE(each.width < word || layout.size.x <= each.width + 0.1f) << each.text;
    }
    EXPECT_EQ(layOut("word word word", {}).lines, 1);
    // The second word is about two words wide and has to be split at 1.2; in the next check the
    // break falls on the space.
    EXPECT_TRUE(layOut("word wordword", {.width = word * 1.2f}).cutsWord);
    EXPECT_FALSE(layOut("word word", {.width = word * 1.2f}).cutsWord);
}

TEST(TextLayout, WhatHasNoRoomEndsInDots) {
    const float word = layOut("word", {}).size.x;
    struct Case {
        const char* text;
        float width;
        int mostLines;
        const char* letters;
    };
    // At 1.6 words a line holds one word. Two lines lose the third word and end in dots, while
    // three lines hold all and get none. The dots need room too, so letters give way to them:
    // "wo…", or nothing but the dots.
    const Case cases[] = {
        {"word word word", word * 1.6f, 2, "wordword…"},
        {"word word word", word * 1.6f, 3, "wordwordword"},
        {"word\nword", word * 2, 1, "word…"},
        {"wordword", word, 1, "wo…"},
        {"word", 1, 1, "…"},
    };
    for (const Case& each : cases) {
        const TextLayout layout = layOut(each.text, {.width = each.width, .mostLines = each.mostLines});
        EXPECT_EQ(shown(layout), each.letters) << each.text;
        EXPECT_LE(layout.lines, each.mostLines) << each.text;
    }
}

TEST(TextLayout, TabsLeadToTheNextStop) {
    // Aligned left, the last letter's pen isn't shifted by the length of its line.
    const auto at = [](const char* text) { return layOut(text, {.across = Align::Left}).letters.back().pen.x; };
    EXPECT_GT(at("\tx"), 0);
    // A narrow letter before the tab doesn't move the stop, and the second stop is twice as far as
    // the first.
    EXPECT_FLOAT_EQ(at("i\tx"), at("\tx"));
    EXPECT_FLOAT_EQ(at("\t\tx"), 2 * at("\tx"));
}

TEST(Letters, KeepTheDistanceOfTheirPair) {
    struct Case {
        const char32_t* pair;
        int way;  // -1 = closer than others, 1 = further apart
    };
    const Case cases[] = {
        {U"To", -1}, {U"Yä", -1}, {U".“", -1}, {U"fĩ", 1}, {U"o\u031B", 0}, {U"\u0332o", 0},
    };
    for (const Case& each : cases) {
        for (const bool bold : {false, true}) {
            const float kerning = Font::kerning(each.pair[0], each.pair[1], bold);
            // The difference of the two comparisons is the sign of the kerning: -1, 0 or 1.
            EXPECT_EQ((kerning > 0) - (kerning < 0), each.way) << fromCharacters(each.pair) << (bold ? " bold" : "");
        }
    }
}

TEST(Letters, OfFullColoursArePalerAndAllOthersStay) {
    for (const Color full : {Color{0, 1, 0}, Color{1, 0, 0}, Color{0.7f, 0.2f, 0.87f, 0.5f}}) {
        const Color shown = Font::readable(full);
        // Even the weakest channel has to be raised above 0.4, as red and blue are for pure green,
        // while alpha stays.
        EXPECT_GT(std::min({shown.r, shown.g, shown.b}), 0.4f);
        EXPECT_EQ(shown.a, full.a);
    }
    for (const Color quiet : {Style::TEXT, Style::TEXT_MUTED, Style::TEXT_DARK, Style::INK})
        EXPECT_EQ(Font::readable(quiet), quiet);
}
