#pragma once

#include <functional>
#include <string>
#include <vector>

#include "data/JsonConfigLoader.h"

namespace Korvath::Game::Config {

class ConfigRepository;

// Fills the repository at start. The first bad record ends the load; the game goes on with what was read before it.
class JsonConfigResolver {
public:
    static constexpr const char* ConfigPath = "Configs/";

    static void ProcessAll();
    static void ProcessAll(ConfigRepository& repository);

private:
    using Records = std::vector<JsonConfigLoader::Record>;

    static void MetricJob(const std::string& name, const std::function<void()>& job);
    static void ProcessWeapons(const Records& records, ConfigRepository& repository);
    static void ProcessCreatures(const Records& records, ConfigRepository& repository);
    static void ProcessActiveSkills(const Records& records, ConfigRepository& repository);
};

}  // namespace Korvath::Game::Config
