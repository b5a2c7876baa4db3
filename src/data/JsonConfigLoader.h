#pragma once

#include <string>
#include <vector>

#include "protocol/Values.h"
#include "runtime/base/Json.h"

namespace Korvath::Game::Config {

// Reads JSON records of the game's configuration.
class JsonConfigLoader {
public:
    struct Collection {
        std::string file;
        Runtime::Value::List items;
    };
    struct Record {
        std::string file;
        Runtime::Value value;  // a map
    };

    // A path with a "." names one file, any other a folder. Files with "-" or "_terrain" in their names are left out.
    std::vector<Record> Load(const std::string& path) const;
    std::vector<Collection> LoadCollection(const std::string& path) const;

    Runtime::Value::List DeserializeJson(std::string_view text) const;  // a single object is a list of one
    Runtime::Value::List LoadCollectionFromString(const Text& text) const;  // nothing for a missing text
    // The object that the text holds; null for a missing text or any other root.
    Runtime::Value LoadRecFromString(const Text& text) const;
};

}  // namespace Korvath::Game::Config
