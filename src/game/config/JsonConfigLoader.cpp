/*
 * Parses JSON text into one map record, testing for a null text before the parser runs.
 */
#include "game/config/JsonConfigLoader.h"

namespace Korvath::Game::Config {

Runtime::Value JsonConfigLoader::LoadRecFromString(const Text& text) const {
    if (text == nullptr) return {};
    Runtime::Value root = Runtime::parseJson(text);
    return root.isMap() ? root : Runtime::Value();
}

}  // namespace Korvath::Game::Config
