#include "runtime/scene/Resources.h"

#include <algorithm>
#include <map>

#include "runtime/base/Console.h"
#include "runtime/base/Error.h"
#include "runtime/base/Files.h"
#include "runtime/base/Json.h"
#include "runtime/base/Text.h"
#include "runtime/drawing/Picture.h"
#include "runtime/scene/BlueprintReader.h"
#include "runtime/scene/FieldTypes.h"
#include "runtime/scene/Template.h"
#include "runtime/scene/World.h"
#include "runtime/system/App.h"

namespace Runtime {

namespace {

namespace fs = std::filesystem;

constexpr std::string_view TEXT_ENDINGS[] = {".json", ".txt", ".tsv", ".xml", ".csv"};
constexpr std::string_view PICTURE_ENDING = ".png";

// What was read once stays for the whole run. Missing things are remembered too.
struct Cache {
    std::map<std::string, std::unique_ptr<const Template>, std::less<>> templates;
    std::map<std::string, std::unique_ptr<const Picture>, std::less<>> pictures;
    std::map<std::string, std::string, std::less<>> picturePaths;  // by name alone
    bool picturesListed = false;
};

Cache& cache() {
    static Cache cache;
    return cache;
}
const OnClear forget([] { cache() = {}; });

// Where a path of the assets folder lies on the disk; empty for one that leads out of it.
fs::path inside(std::string_view path) {
    const fs::path relative(path);
    const bool leadsOut = relative.is_absolute() || std::find(relative.begin(), relative.end(), "..") != relative.end();
    if (!leadsOut) return Resources::folder() / relative;
    Console::error("The path \"" + std::string(path) + "\" leads out of the assets folder.");
    return {};
}

bool isText(const fs::path& file) {
    return std::find(std::begin(TEXT_ENDINGS), std::end(TEXT_ENDINGS), file.extension()) != std::end(TEXT_ENDINGS);
}

std::optional<std::string> readFirst(std::string_view path, std::span<const std::string_view> endings) {
    const fs::path place = inside(path);
    if (place.empty()) return std::nullopt;
    for (const std::string_view ending : endings) {
        fs::path file = place;
        file += ending;
        if (Files::exists(file)) return Files::readText(file);
    }
    return std::nullopt;
}

// The files of a folder, sorted by path. A missing folder has none.
template <class Test>
std::vector<fs::path> filesIn(std::string_view folder, Test wanted) {
    std::vector<fs::path> files;
    const fs::path place = inside(folder);
    std::error_code missing;
    if (!place.empty())
        for (const auto& entry : fs::recursive_directory_iterator(place, missing))
            if (entry.is_regular_file() && wanted(entry.path())) files.push_back(entry.path());
    std::sort(files.begin(), files.end());
    return files;
}

std::string pathOf(const fs::path& file) {
    return file.lexically_relative(Resources::folder()).replace_extension().generic_string();
}

void listPictures() {
    if (std::exchange(cache().picturesListed, true)) return;
    for (const fs::path& file : filesIn("", [](const fs::path& f) { return f.extension() == PICTURE_ENDING; }))
        cache().picturePaths.try_emplace(file.stem().string(), pathOf(file));
}

std::unique_ptr<const Picture> openPicture(std::string_view path) {
    fs::path file = inside(path);
    if (file.empty()) return nullptr;
    file += PICTURE_ENDING;
    if (!Files::exists(file)) return nullptr;
    try {
        return Picture::open(file.stem().string(), file);
    } catch (const Error& error) {
        Console::error(error.message());
        return nullptr;
    }
}

}  // namespace

fs::path Resources::folder() {
    if (const fs::path& chosen = Application::options().assets; !chosen.empty()) return chosen;
    static const fs::path beside = fs::read_symlink("/proc/self/exe").parent_path() / "assets";
    return beside;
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
    for (const fs::path& file : filesIn(folder, isText))
        texts.emplace_back(file.stem().string(), Files::readText(file));
    return texts;
}

const Picture* Resources::picture(std::string_view path) {
    constexpr std::string_view LIVE = "live/";  // what a camera draws
    if (path.starts_with(LIVE)) return &Picture::live(path.substr(LIVE.size()));
    auto& pictures = cache().pictures;
    const auto known = pictures.find(path);
    if (known != pictures.end()) return known->second.get();
    if (path.find('/') == std::string_view::npos) {
        listPictures();
        const auto found = cache().picturePaths.find(path);
        if (found != cache().picturePaths.end() && found->second != path) return picture(found->second);
    }
    return pictures.emplace(path, openPicture(path)).first->second.get();
}

std::vector<std::pair<std::string, const Picture*>> Resources::pictures(std::string_view folder) {
    std::vector<std::pair<std::string, const Picture*>> pictures;
    for (const fs::path& file : filesIn(folder, [](const fs::path& f) { return f.extension() == PICTURE_ENDING; }))
        if (const Picture* found = picture(pathOf(file))) pictures.emplace_back(file.stem().string(), found);
    return pictures;
}

const Template* Resources::objectTemplate(std::string_view path) {
    auto& templates = cache().templates;
    const auto known = templates.find(path);
    if (known != templates.end()) return known->second.get();
    auto written = json(path);
    const bool isTemplate = written && (written->get("name") || written->get("use"));
    return templates
        .emplace(path, isTemplate ? std::make_unique<Template>(std::string(path), std::move(*written)) : nullptr)
        .first->second.get();
}

bool Resources::fillAsset(std::string_view path, void* record, void (*describe)(void* record, Fields& fields)) {
    const auto written = json(path);
    if (written) readRecord(std::string(path), *written, record, describe);
    return written.has_value();
}

bool readField(const Value& written, const Picture*& value) {
    if (!written.isText()) return false;
    const std::string& name = written.toText();
    value = Resources::picture(name);
    if (value) return true;
    Console::warning("There is no picture \"" + name + "\".");
    value = &Picture::placeholder();
    return true;
}

void showField(JsonWriter& out, const Picture* value) {
    if (value)
        out.value(std::string_view(value->name()));
    else
        out.null();
}

}  // namespace Runtime
