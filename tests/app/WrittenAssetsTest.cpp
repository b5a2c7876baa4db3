/*
 * Reads the hand-written JSON and the table of texts below an assets folder and gathers the
 * complaints that reach the console. mistakesIn parses the files first and notes which templates
 * they use, then reads the scenes and the templates that no file uses, and compares the
 * translations last. The tests run it over the real assets and over a small folder with planted
 * mistakes, where the order of the messages counts too. Options are shared by the whole program,
 * so they are set before reading and put back after.
 */
#include <gtest/gtest.h>

#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <set>

#include "runtime/base/Console.h"
#include "runtime/base/Files.h"
#include "runtime/base/Json.h"
#include "runtime/base/Options.h"
#include "runtime/base/Text.h"
#include "runtime/base/Vectors.h"
#include "runtime/drawing/Material.h"
#include "runtime/scene/Blueprint.h"
#include "runtime/scene/BlueprintReader.h"
#include "runtime/scene/Resources.h"
#include "runtime/widgets/Localisation.h"

// What people write by hand, read as the game does: each scene, each template and the texts.
namespace {

using namespace Runtime;

// Whatever lies elsewhere below a folder of the assets is a scene or a template.
constexpr std::string_view RECORDS[] = {"Configs", "Meshes", "Server", "animators", "clips", "sounds"};

// Without a slash, find gives npos and substr returns the whole path, so a file at the top equals
// its own folder and is left out. "Gui/Well" passes, "Configs/Well" doesn't.
bool describesObjects(std::string_view path) {
    const std::string_view folder = path.substr(0, path.find('/'));
    return folder != path && std::ranges::find(RECORDS, folder) == std::end(RECORDS);
}

// Calls look(text) for each text that stands under this key, however deep.
template <class Look>
void each(std::string_view key, const Value& written, const Look& look) {
    if (written.isList())
        for (const Value& item : written.toList()) each(key, item, look);
    if (!written.isMap()) return;
    // A value under the key that is no text is searched like any other. Bare texts in a list there
    // are not told, since they no longer stand directly under a key.
    for (const auto& [name, value] : written.toMap())
        if (name == key && value.isText())
            look(value.toText());
        else
            each(key, value, look);
}

// The names keep their braces and their repetitions, and are sorted so that a translation may
// change their order: "{count} left, {0}" and "{0}, noch {count}" both give "{0}", "{count}".
std::vector<std::string> placeholders(std::string_view text) {
    std::vector<std::string> names;
    for (size_t open = 0; (open = text.find('{', open)) != text.npos; ++open)
        names.emplace_back(text.substr(open, text.find('}', open) - open + 1));
    std::ranges::sort(names);
    return names;
}

void compareTranslations() {
    const std::string table = Resources::text("terms").value();
    for (const std::string_view row : split(table, '\n')) {
        const auto cells = split(row, '\t');
        // Cell 0 is the term and cell 1 the text that the others are measured by, so translations
        // begin at 2. An empty cell is passed over.
        for (size_t i = 2; i < cells.size(); ++i)
            if (!cells[i].empty() && placeholders(cells[i]) != placeholders(cells[1]))
                Console::error("terms: {0}: \"{1}\" must leave open what \"{2}\" does.", cells[0], cells[i], cells[1]);
    }
}

std::string mistakesIn(const std::filesystem::path& assets) {
    Options::current().assets = assets;
    std::map<std::string, Value> files;
    std::set<std::string> used;  // they are read where they are used: some need links from there
    constexpr std::string_view JSON[] = {".json"};
    for (const auto& file : Resources::files("", JSON)) {
        const std::string path = Resources::pathOf(file);
        auto written = Resources::json(path);
        // A malformed file yields no value here; its message is in the console by then, as the
        // last test expects of scenes/Road.json.
        if (!written || !describesObjects(path)) continue;
        each("use", *written, [&](const std::string& other) { used.insert(other); });
        each("term", *written, [&](const std::string& term) {
            if (!Localisation::has(term)) Console::error("{0}: There is no text for \"{1}\".", path, term);
        });
        // Reading waits for the second loop, because a template may be used by a file that comes
        // later in the first.
        files.emplace(path, std::move(*written));
    }
    for (const auto& [path, written] : files)
        if (written.get("objects"))
            readScene(path, written);
        else if (!used.contains(path))
            readTemplate(path, written);
    compareTranslations();
    std::string told;
    // Gathered last, when each step above has had its say; what is mere information doesn't count
    // as a mistake.
    for (const auto& entry : Console::entries())
        if (entry.kind != Console::Kind::Info) told += entry.message + "\n";
    Options::current() = {};
    return told;
}

}  // namespace

TEST(WrittenAssets, HoldNoMistake) { EXPECT_EQ(mistakesIn(KORVATH_ASSETS), ""); }

// Water is flat and stops feet: without its rim it looks like a slab to walk on.
TEST(WrittenAssets, SetPondsOffFromTheirRims) {
    Options::current().assets = KORVATH_ASSETS;
    for (int chapter = 1; chapter <= 10; ++chapter) {
        const std::string place = "Chapter" + toText(chapter);
        const Color water = Material::find(place + "Water").color, rim = Material::find(place + "Block").color;
        // This is the distance between the two colours: 0.2 apart in each of the three channels
        // gives about 0.35 and passes, 0.17 gives about 0.29 and fails.
        EXPECT_GT(std::hypot(water.r - rim.r, water.g - rim.g, water.b - rim.b), 0.3f) << place;
    }
    Options::current() = {};
}

TEST(WrittenAssets, TellWhereAMistakeStands) {
    // The process number keeps test runs at the same time out of each other's folder.
    const auto folder = std::filesystem::temp_directory_path() / ("korvath-written-" + std::to_string(getpid()));
    const auto write = [&](const std::string& name, std::string_view text) {
        Files::makeFolders((folder / name).parent_path());
        Files::replace(folder / name, text);
    };
    // "Left" only changes the order of its placeholders and must raise no complaint; "verloren"
    // drops {count} and must.
    write("terms.tsv",
          "term\tEnglish:en\tGerman:de\n"
          "Left\t{count} left, {0}\t{0}, noch {count}\n"
          "Lost\t{count} lost\tverloren\n");
    // The misspelt keys are meant: one in an object, one in its rect and one in a part, to see
    // that each is told with its place.
    write("Gui/Well.json", R"({"name":"Well","chidlren":[],"children":[{"name":"Price","rect":{"sise":[1,1]},
        "parts":[{"type":"Runtime.Label","term":"Left"},{"type":"Runtime.Button","onClik":[]}]}]})");
    write("scenes/Camp.json", R"({"objects":[{"use":"Gui/Well","set":{"Price#Runtime.Label":{"term":"Right"}}}]})");
    write("scenes/Road.json", "{\"objects\":[\n{\"name\":\"Camera\"}\n{\"name\":\"Sun\"}]}");
    // Missing texts and malformed files come from the first loop. Gui/Well has its turn while
    // Camp, which uses it, is read, and isn't read again by itself; the terms come last.
    EXPECT_EQ(mistakesIn(folder), R"(scenes/Camp: There is no text for "Right".
scenes/Road.json: Malformed JSON at line 3, column 1.
Gui/Well: Well: chidlren: An object has no such entry.
Gui/Well: Well/Price: Runtime.Rectangle.sise: There is no such field.
Gui/Well: Well/Price: Runtime.Button.onClik: There is no such field.
terms: Lost: "verloren" must leave open what "{count} lost" does.
)");
    std::filesystem::remove_all(folder);
}
