/*
 * Finds, reads and parses what lies in the assets folder. A lookup runs its relative path through
 * inside(), tries the allowed endings in order and reads the first file that exists; json() parses
 * such a text, and objectTemplate() and fillAsset() build on that. Templates are cached by path,
 * while texts and JSON are read from the disk on each call. Absent files come back as empty values
 * rather than exceptions.
 */
#include "runtime/scene/Resources.h"

#include <algorithm>
#include <map>
#include <memory>

#include "runtime/base/Console.h"
#include "runtime/base/Error.h"
#include "runtime/base/Files.h"
#include "runtime/base/Json.h"
#include "runtime/base/Options.h"
#include "runtime/base/Text.h"
#include "runtime/scene/BlueprintReader.h"
#include "runtime/scene/FieldTypes.h"
#include "runtime/scene/Template.h"
#include "runtime/scene/World.h"

namespace Runtime {

namespace {

namespace fs = std::filesystem;

constexpr std::string_view TEXT_ENDINGS[] = {".json", ".txt", ".tsv", ".xml", ".csv"};

// What was read once stays for the whole run. Missing ones are remembered too.
std::map<std::string, std::unique_ptr<const Template>, std::less<>> templates;
const OnClear forget([] { templates.clear(); });

// Where a path of the assets folder lies on the disk; empty for one that leads out of it.
fs::path inside(std::string_view path) {
    const fs::path relative(path);
    // Compares whole parts of the path: "a..b" passes, while "sub/../x" is refused although it
    // would stay inside.
    const bool leadsOut = relative.is_absolute() || std::find(relative.begin(), relative.end(), "..") != relative.end();
    if (!leadsOut) return Resources::folder() / relative;
    Console::error("The path \"" + std::string(path) + "\" leads out of the assets folder.");
    return {};
}

std::optional<std::string> readFirst(std::string_view path, std::span<const std::string_view> endings) {
    const fs::path file = Resources::file(path, endings);
    return file.empty() ? std::nullopt : std::optional(Files::readText(file));
}

}  // namespace

fs::path Resources::folder() {
    // The option is asked on each call, whereas the fallback, an "assets" folder beside the
    // running program, is worked out once. On Linux, /proc/self/exe links to that program.
    if (const fs::path& chosen = Options::current().assets; !chosen.empty()) return chosen;
    static const fs::path beside = fs::read_symlink("/proc/self/exe").parent_path() / "assets";
    return beside;
}

fs::path Resources::file(std::string_view path, std::span<const std::string_view> endings) {
    const fs::path place = inside(path);
    if (place.empty()) return {};
    for (const std::string_view ending : endings) {
        fs::path file = place;
        // Appends to the name as it is. With replace_extension(), "map.1" would become "map.json"
        // instead of "map.1.json".
        file += ending;
        if (Files::exists(file)) return file;
    }
    return {};
}

std::vector<fs::path> Resources::files(std::string_view folder, std::span<const std::string_view> endings) {
    std::vector<fs::path> files;
    const fs::path place = inside(folder);
    // Given an error code, a folder that can't be opened yields an empty walk instead of an
    // exception.
    std::error_code missing;
    if (!place.empty())
        for (const auto& entry : fs::recursive_directory_iterator(place, missing))
            if (entry.is_regular_file() &&
                std::find(endings.begin(), endings.end(), entry.path().extension()) != endings.end())
                files.push_back(entry.path());
    std::sort(files.begin(), files.end());
    return files;
}

std::string Resources::pathOf(const fs::path& file) {
    // The way back from file(): "ui/main.json" below the assets folder gives "ui/main".
    return file.lexically_relative(folder()).replace_extension().generic_string();
}

std::optional<std::string> Resources::text(std::string_view path) { return readFirst(path, TEXT_ENDINGS); }

std::optional<Value> Resources::json(std::string_view path) {
    constexpr std::string_view JSON[] = {".json"};
    const auto text = readFirst(path, JSON);
    if (!text) return std::nullopt;
    try {
        return parseJson(*text);
    } catch (const FormatError& error) {
        Console::error(std::string(path) + ".json: " + error.message());
        return std::nullopt;
    }
}

std::vector<std::pair<std::string, std::string>> Resources::texts(std::string_view folder) {
    std::vector<std::pair<std::string, std::string>> texts;
    for (const fs::path& file : files(folder, TEXT_ENDINGS))
        texts.emplace_back(file.stem().string(), Files::readText(file));
    return texts;
}

const Template* Resources::objectTemplate(std::string_view path) {
    const auto known = templates.find(path);
    if (known != templates.end()) return known->second.get();
    auto written = json(path);
    const bool isTemplate = written && (written->get("name") || written->get("use"));
    // A null pointer is stored for a missing file or one with neither key, so later calls neither
    // read the disk nor repeat an error. The pointer handed out lasts until the templates are
    // cleared.
    return templates
        .emplace(path, isTemplate ? std::make_unique<Template>(std::string(path), std::move(*written)) : nullptr)
        .first->second.get();
}

bool Resources::fillAsset(std::string_view path, void* record, void (*describe)(void* record, Fields& fields)) {
    const auto written = json(path);
    // Without a readable file the record stays as it was.
    if (written) readRecord(std::string(path), *written, record, describe);
    return written.has_value();
}

}  // namespace Runtime
