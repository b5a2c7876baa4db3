/*
 * Turns a text with marks into placed letters. read strips the marks and gives each character its
 * look, measure adds the widths, and Lines breaks, places and aligns. If the permitted lines can't
 * hold everything, layOut shortens the characters, adds "…" and runs Lines afresh until all that
 * is left fits.
 */
#include "runtime/drawing/TextLayout.h"

#include <algorithm>
#include <cmath>

#include "runtime/base/Style.h"
#include "runtime/base/Text.h"
#include "runtime/drawing/Font.h"

namespace Runtime {
namespace {

constexpr int TAB_SPACES = 4;

struct Look {
    bool bold;
    float size;
    std::optional<Color> color;
};

struct Character {
    char32_t code;
    Look look;
    float advance = 0;  // with the kerning to the letter behind it
};

// Follows the marks of a text; each closing mark ends the last opening one of its kind.
class Marks {
public:
    // The plain look lies at the bottom and is never closed, so look always has an entry to
    // return.
    explicit Marks(Look plain) { looks.push_back({"", plain}); }

    const Look& look() const { return looks.back().look; }

    // Takes one mark without its angle brackets. False for what is none.
    bool take(std::string_view mark) {
        if (mark.starts_with("/")) return close(mark.substr(1));
        Look next = look();
        if (mark == "b") {
            next.bold = true;
            return open("b", next);
        }
        // A refused mark isn't lost: read then shows it as ordinary text. That goes for a colour
        // without "#" as well as for a size that is no number or not above 0.
        if (mark.starts_with("color=")) {
            next.color = mark.substr(6).starts_with('#') ? Style::find(mark.substr(6)) : std::nullopt;
            return next.color && open("color", next);
        }
        if (mark.starts_with("size=")) {
            const auto size = parseFloat(mark.substr(5));
            next.size = size.value_or(0);
            return next.size > 0 && open("size", next);
        }
        return false;
    }

private:
    struct Open {
        std::string_view name;
        Look look;
    };

    bool open(std::string_view name, const Look& look) {
        looks.push_back({name, look});
        return true;
    }

    // In "<b><color=#…>x</b>y</color>" the closing b takes out the lower entry. The colour above
    // it had copied the bold look, so that is set back while its colour stays. The search runs
    // from the top, so no later entry is of the same kind.
    bool close(std::string_view name) {
        for (size_t i = looks.size() - 1; i > 0; --i) {
            if (looks[i].name != name) continue;
            const Look before = looks[i - 1].look;
            for (size_t j = i + 1; j < looks.size(); ++j) {  // marks that overlap keep what they set
                if (name == "b") looks[j].look.bold = before.bold;
                if (name == "color") looks[j].look.color = before.color;
                if (name == "size") looks[j].look.size = before.size;
            }
            looks.erase(looks.begin() + static_cast<std::ptrdiff_t>(i));
            return true;
        }
        return false;
    }

    std::vector<Open> looks;
};

std::vector<Character> read(std::string_view text, const TextStyle& style) {
    std::vector<Character> characters;
    characters.reserve(text.size());
    Marks marks({style.bold, style.size, std::nullopt});
    while (!text.empty()) {
        const size_t end = text[0] == '<' ? text.find('>') : std::string_view::npos;
        if (end != std::string_view::npos && marks.take(text.substr(1, end - 1))) {
            text.remove_prefix(end + 1);
            continue;
        }
        // Searching from 1 steps over a "<" that opened no mark. It becomes text, and each round
        // uses up at least one byte.
        const size_t next = std::min(text.find('<', 1), text.size());
        for (const char32_t code : toCharacters(text.substr(0, next)))
            if (code != '\r') characters.push_back({code, marks.look()});
        text.remove_prefix(next);
    }
    return characters;
}

bool isSpace(char32_t code) { return code == ' ' || code == '\t'; }

// Widths come from the font per unit of size and are scaled last. Line breaks and tabs stay at 0:
// a tab's width depends on where it stands, which only Lines knows.
void measure(std::vector<Character>& characters) {
    for (size_t i = 0; i < characters.size(); ++i) {
        Character& each = characters[i];
        if (each.code == '\n' || each.code == '\t') continue;
        each.advance = Font::advance(each.code, each.look.bold);
        const Character* next = i + 1 < characters.size() ? &characters[i + 1] : nullptr;
        if (next && next->look.bold == each.look.bold && next->code > ' ' && each.code > ' ')
            each.advance += Font::kerning(each.code, next->code, each.look.bold);
        each.advance *= each.look.size;
    }
}

// The constructor does all the work. It keeps references to the characters and the style, so both
// must outlive it, and changed characters need a new Lines.
class Lines {
public:
    Lines(const std::vector<Character>& characters, const TextStyle& style) : characters(characters), style(style) {
        size_t begin = 0;
        while (true) {
            shown = endOfLine(begin);
            put(begin, shown);
            // put has counted the line already, so lines is at least 1 here and a mostLines of 0
            // never stops the loop.
            if (shown >= characters.size() || result.lines == style.mostLines) break;
            // Only one line break is skipped, so that empty lines stay; after a break at a space,
            // all spaces that follow go.
            begin = characters[shown].code == '\n' ? shown + 1 : skipSpaces(shown);
        }
        align();
    }

    TextLayout result;
    size_t shown = 0;  // characters that found room

private:
    float advance(size_t index, float x) const {
        const Character& each = characters[index];
        if (each.code != '\t') return each.advance;
        const float stop = Font::advance(' ', each.look.bold) * each.look.size * TAB_SPACES;
        // Goes on to the next multiple of stop: with stops every 40, a tab at 50 is 30 wide and
        // ends at 80.
        return stop - std::fmod(x, stop);
    }

    // The first character that isn't on this line any more: a line break, or where it gets too long.
    size_t endOfLine(size_t begin) {
        float x = 0;
        size_t lastBreak = begin;
        for (size_t i = begin; i < characters.size(); ++i) {
            if (characters[i].code == '\n') return i;
            x += advance(i, x);
            // Spaces may stick out beyond the width; put leaves them out at the end of a line.
            if (isSpace(characters[i].code)) {
                lastBreak = i;
                continue;
            }
            // The first character stays even if it is too wide, or the loop over the lines would
            // never move on.
            if (!style.width || x <= *style.width + 0.01f || i == begin) continue;
            // With room for five equal characters, "abc def" gets too long at "e" and breaks at
            // the space before "d".
            if (lastBreak > begin) return lastBreak;
            result.cutsWord = true;
            return i;
        }
        return characters.size();
    }

    size_t skipSpaces(size_t index) const {
        while (index < characters.size() && isSpace(characters[index].code)) ++index;
        return index;
    }

    void put(size_t begin, size_t end) {
        size_t last = end;
        while (last > begin && isSpace(characters[last - 1].code)) --last;
        // An empty line has no letters to measure and takes the height of the style's size.
        float tallest = begin < end ? 0 : style.size;
        for (size_t i = begin; i < end; ++i) tallest = std::max(tallest, characters[i].look.size);
        float x = 0;
        const float baseline = result.size.y + tallest * Font::ASCENT;
        for (size_t i = begin; i < last; ++i) {
            const Character& each = characters[i];
            if (!isSpace(each.code))
                result.letters.push_back({each.code, each.look.bold, each.look.size, {x, baseline}, each.look.color});
            x += advance(i, x);
        }
        ends.push_back({result.letters.size(), x});
        result.size = {std::max(result.size.x, x), result.size.y + tallest * Font::LINE};
        ++result.lines;
    }

    // Runs after the last line, because the widest one must be known: at 100, a centred line of 60
    // moves by 20.
    void align() {
        const float share = style.across == Align::Left ? 0 : style.across == Align::Center ? 0.5f : 1;
        size_t letter = 0;
        for (const auto& [end, width] : ends)
            for (; letter < end; ++letter) result.letters[letter].pen.x += (result.size.x - width) * share;
    }

    struct End {
        size_t letter;
        float width;
    };

    const std::vector<Character>& characters;
    const TextStyle& style;
    std::vector<End> ends;
};

}  // namespace

TextLayout layOut(std::string_view text, const TextStyle& style) {
    std::vector<Character> characters = read(text, style);
    measure(characters);
    std::optional<Lines> lines(std::in_place, characters, style);
    // If 7 of 10 characters found room, 7 and the dots are tried, then 6 and the dots, and so on.
    // The dots look like the last character kept. At worst they stand alone, which fits since a
    // line takes its first character at any width.
    for (size_t kept = lines->shown; lines->shown < characters.size(); --kept) {
        Character dots = characters[kept > 0 ? kept - 1 : 0];
        dots.code = U'…';
        dots.advance = Font::advance(dots.code, dots.look.bold) * dots.look.size;
        characters.resize(kept);
        characters.push_back(dots);
        lines.emplace(characters, style);
    }
    return std::move(lines->result);
}

}  // namespace Runtime
