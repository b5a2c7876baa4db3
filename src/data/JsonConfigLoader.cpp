/*
 * Turns JSON configuration from the resources into records that remember which file they came
 * from. LoadCollection finds and parses the files, and Load flattens the result into one list and
 * insists that each item is a map. The functions that take a text skip the file lookup and share
 * the same parser.
 */
#include "data/JsonConfigLoader.h"

#include "runtime/base/Error.h"
#include "runtime/base/Files.h"
#include "runtime/scene/Resources.h"

namespace Korvath::Game::Config {

using Runtime::Value;

namespace {

// Applies to the files found in a folder; a file named by its path is loaded whatever its name.
bool isLeftOut(std::string_view name) {
    return name.find('-') != std::string_view::npos || name.find("_terrain") != std::string_view::npos;
}

}  // namespace

std::vector<JsonConfigLoader::Record> JsonConfigLoader::Load(const std::string& path) const {
    std::vector<Record> records;
    for (Collection& collection : LoadCollection(path))
        for (Value& item : collection.items) {
            if (!item.isMap())
                throw Runtime::InvalidCastError(collection.file + " holds " + std::string(item.kindName()) +
                                                " where a record was expected.");
            // The file name is copied because several records share it, while the value can be
            // moved out of the temporary collection.
            records.push_back({collection.file, std::move(item)});
        }
    return records;
}

std::vector<JsonConfigLoader::Collection> JsonConfigLoader::LoadCollection(const std::string& path) const {
    std::vector<std::pair<std::string, std::string>> files;
    // The resource is looked up without its ending, cut at the first point: "configs/heroes.json"
    // becomes "configs/heroes". A point in a folder name would therefore end the path early.
    if (const size_t point = path.find('.'); point != std::string::npos) {
        auto text = Runtime::Resources::text(path.substr(0, point));
        if (!text) throw Runtime::AssertionError("Config " + path + " not found");
        files.emplace_back(path, std::move(*text));
    } else {
        constexpr std::string_view ENDING[] = {".json"};
        const auto found = Runtime::Resources::files(path, ENDING);
        // An empty folder is an error, but one whose files are all left out gives an empty list.
        if (found.empty()) throw Runtime::AssertionError("Configs in directory " + path + " not found");
        for (const auto& file : found)
            if (!isLeftOut(file.stem().string()))
                files.emplace_back(Runtime::Resources::pathOf(file) + ".json", Runtime::Files::readText(file));
    }

    std::vector<Collection> collections;
    for (const auto& [name, text] : files) {
        try {
            collections.push_back({name, DeserializeJson(text)});
        } catch (const std::exception&) {
            // Keeps the parser's error as the cause and adds the name of the file, which the
            // parser doesn't know.
            throw Runtime::FormatError(name + " can't be read: ", std::current_exception());
        }
    }
    return collections;
}

// Wraps any root that is not a list, even a number or a text; it is Load that rejects items that
// aren't maps.
Value::List JsonConfigLoader::DeserializeJson(std::string_view text) const {
    Value root = Runtime::parseJson(text);
    if (root.isList()) return std::move(root.toList());
    Value::List single;
    single.push_back(std::move(root));
    return single;
}

Value::List JsonConfigLoader::LoadCollectionFromString(const Text& text) const {
    return text == nullptr ? Value::List() : DeserializeJson(text);
}

Value JsonConfigLoader::LoadRecFromString(const Text& text) const {
    if (text == nullptr) return {};
    Value root = Runtime::parseJson(text);
    return root.isMap() ? root : Value();
}

}  // namespace Korvath::Game::Config
