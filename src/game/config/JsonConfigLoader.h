#pragma once

#include "protocol/Values.h"
#include "runtime/base/Json.h"

namespace Korvath::Game::Config {

// Reads JSON records of the game's configuration.
class JsonConfigLoader {
public:
    // The object that the text holds; null for a missing text or any other root.
    Runtime::Value LoadRecFromString(const Text& text) const;
};

}  // namespace Korvath::Game::Config
