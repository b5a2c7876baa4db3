/*
 * Looks up texts by term in a tab-separated table with one column for each language. The table is
 * read at the first call that needs it, which also picks the system's language if there is a
 * column for it. Later calls share that table and its current column, until clearing drops both.
 */
#include "runtime/widgets/Localisation.h"

#include <algorithm>
#include <cstdlib>
#include <map>
#include <optional>
#include <set>

#include "runtime/base/Console.h"
#include "runtime/base/Text.h"
#include "runtime/scene/Resources.h"
#include "runtime/scene/World.h"

namespace Runtime::Localisation {

namespace {

struct Language {
    std::string name;
    std::string code;
};

// The texts of a term stand in the same order as the languages, so current indexes both. A row may
// have fewer texts than there are languages.
struct Table {
    std::vector<Language> languages;
    std::map<std::string, std::vector<std::string>, std::less<>> terms;
    std::set<std::string, std::less<>> missing;  // told once
    size_t current = 0;
};

// Line ends and tabs separate the table's cells, so inside a text they are written as a backslash
// with a letter.
std::string unescape(std::string_view cell) { return replaceAll(replaceAll(cell, "\\n", "\n"), "\\t", "\t"); }

// First row "term", then "English:en" and so on; one row a term.
Table read(std::string_view text) {
    Table table;
    for (std::string_view line : split(text, '\n')) {
        if (line.ends_with('\r')) line.remove_suffix(1);
        if (line.empty()) continue;
        const auto cells = split(line, '\t');
        if (table.languages.empty()) {
            for (size_t i = 1; i < cells.size(); ++i) {
                const auto parts = split(cells[i], ':');
                // "French:fr" gives the name "French" and the code "fr"; without a colon the code
                // is "en".
                table.languages.push_back(
                    {std::string(parts.front()), std::string(parts.size() > 1 ? parts[1] : "en")});
            }
            continue;
        }
        auto& texts = table.terms[std::string(cells.front())];
        for (size_t i = 1; i < cells.size(); ++i) texts.push_back(unescape(cells[i]));
    }
    return table;
}

// Gives the number of languages if none matches, so callers have to compare before they use it as
// an index.
size_t indexOf(const Table& table, std::string_view language, std::string Language::*column = &Language::name) {
    return static_cast<size_t>(std::ranges::find(table.languages, language, column) - table.languages.begin());
}

// "fr" where the environment says "fr_FR.UTF-8".
std::string_view codeOfSystem() {
    // The first variable that is set and not empty decides, in the usual order of precedence for
    // locales.
    for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"})
        if (const char* value = std::getenv(variable); value && *value)
            return std::string_view(value).substr(0, std::string_view(value).find_first_of("_.@"));
    return {};
}

std::optional<Table> loaded;
// A language chosen by setLanguage is forgotten along with the table.
const OnClear forget([] { loaded.reset(); });

Table& table() {
    if (loaded) return *loaded;
    const auto text = Resources::text("terms");
    if (!text) Console::error("terms.tsv is missing from the assets: texts show their terms.");
    // A missing file leaves an empty table that counts as loaded, so the error isn't told again at
    // each lookup.
    loaded = read(text.value_or(""));
    const size_t ofDevice = indexOf(*loaded, codeOfSystem(), &Language::code);
    // With no match, current stays 0, the table's first language.
    if (ofDevice < loaded->languages.size()) loaded->current = ofDevice;
    return *loaded;
}

}  // namespace

std::string translate(std::string_view term) {
    const auto found = table().terms.find(term);
    if (found == table().terms.end()) {
        // emplace succeeds only the first time, so a term that is asked for in each frame is told
        // once.
        if (!term.empty() && table().missing.emplace(term).second)
            Console::info("There is no text for the term \"" + std::string(term) + "\".");
        return std::string(term);
    }
    const auto& texts = found->second;
    // A text that isn't translated yet shows in the table's first language.
    if (table().current < texts.size() && !texts[table().current].empty()) return texts[table().current];
    // A row that has only its term shows the term.
    return texts.empty() ? std::string(term) : texts.front();
}

std::string translate(std::string_view term, TextArgument count) {
    // A term without a text goes through this as well, so a "{count}" in the term itself is filled
    // in.
    return replaceAll(translate(term), "{count}", formatList("{0}", {count}));
}

bool has(std::string_view term) { return table().terms.contains(term); }

std::vector<std::string> languages() {
    std::vector<std::string> names;
    for (const Language& language : table().languages) names.push_back(language.name);
    return names;
}

bool hasLanguage(std::string_view language) { return indexOf(table(), language) < table().languages.size(); }

const std::string& language() {
    // Static, because a reference to it is returned. The other reference points into the table and
    // ends when that is cleared.
    static const std::string none = "English";
    const Table& known = table();
    return known.languages.empty() ? none : known.languages[known.current].name;
}

void setLanguage(std::string_view language) {
    const size_t index = indexOf(table(), language);
    if (index == table().languages.size())
        return Console::warning("There is no language \"" + std::string(language) + "\".");
    // Only later lookups use the new column. Texts handed out before are copies and have to be
    // translated again.
    table().current = index;
}

std::string languageCode() { return table().languages.empty() ? "en" : table().languages[table().current].code; }

}  // namespace Runtime::Localisation
