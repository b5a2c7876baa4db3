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

struct Table {
    std::vector<Language> languages;
    std::map<std::string, std::vector<std::string>, std::less<>> terms;
    std::set<std::string, std::less<>> missing;  // told once
    size_t current = 0;
};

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

size_t indexOf(const Table& table, std::string_view language) {
    const auto found = std::find_if(table.languages.begin(), table.languages.end(),
                                    [&](const Language& known) { return known.name == language; });
    return static_cast<size_t>(found - table.languages.begin());
}

// By the environment, as a column of the table calls it.
std::string languageOfSystem() {
    constexpr std::pair<std::string_view, std::string_view> NAMES[] = {
        {"cs", "Czech"},      {"da", "Danish"},    {"de", "German"},     {"el", "Greek"},      {"es", "Spanish"},
        {"fi", "Finnish"},    {"fr", "French"},    {"hu", "Hungarian"},  {"id", "Indonesian"}, {"it", "Italian"},
        {"ja", "Japanese"},   {"ko", "Korean"},    {"nb", "Norwegian"},  {"nl", "Dutch"},      {"pl", "Polish"},
        {"pt", "Portuguese"}, {"ro", "Romanian"},  {"ru", "Russian"},    {"sv", "Swedish"},    {"th", "Thai"},
        {"tr", "Turkish"},    {"uk", "Ukrainian"}, {"vi", "Vietnamese"}, {"zh", "Chinese"}};
    for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        const char* value = std::getenv(variable);
        if (!value || !*value) continue;
        const std::string_view code = std::string_view(value).substr(0, 2);
        const auto* found =
            std::find_if(std::begin(NAMES), std::end(NAMES), [&](const auto& n) { return n.first == code; });
        return found == std::end(NAMES) ? "English" : std::string(found->second);
    }
    return "English";
}

std::optional<Table> loaded;
const OnClear forget([] { loaded.reset(); });

Table& table() {
    if (loaded) return *loaded;
    const auto text = Resources::text("terms");
    if (!text) Console::error("terms.tsv is missing from the assets: texts show their terms.");
    loaded = read(text.value_or(""));
    const size_t ofDevice = indexOf(*loaded, languageOfSystem());
    if (ofDevice < loaded->languages.size()) loaded->current = ofDevice;
    return *loaded;
}

}  // namespace

std::string translate(std::string_view term) {
    const auto found = table().terms.find(term);
    if (found == table().terms.end()) {
        if (!term.empty() && table().missing.emplace(term).second)
            Console::info("There is no text for the term \"" + std::string(term) + "\".");
        return std::string(term);
    }
    const auto& texts = found->second;
    // A text that isn't translated yet shows in the table's first language.
    if (table().current < texts.size() && !texts[table().current].empty()) return texts[table().current];
    return texts.empty() ? std::string(term) : texts.front();
}

bool has(std::string_view term) { return table().terms.contains(term); }

std::vector<std::string> languages() {
    std::vector<std::string> names;
    for (const Language& language : table().languages) names.push_back(language.name);
    return names;
}

bool hasLanguage(std::string_view language) { return indexOf(table(), language) < table().languages.size(); }

const std::string& language() {
    static const std::string none = "English";
    const Table& known = table();
    return known.languages.empty() ? none : known.languages[known.current].name;
}

void setLanguage(std::string_view language) {
    const size_t index = indexOf(table(), language);
    if (index == table().languages.size())
        return Console::warning("There is no language \"" + std::string(language) + "\".");
    table().current = index;
}

std::string languageCode() { return table().languages.empty() ? "en" : table().languages[table().current].code; }

}  // namespace Runtime::Localisation
