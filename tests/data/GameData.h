/*
 * Fixtures that load the design data from the asset files and undo the global state afterwards.
 * The constructor publishes data as the provider and fills its sheets, initialize() then indexes
 * them, and tests work through manager. The service register and the provider instance are global,
 * so both are reset at the end of a fixture's life.
 */
#pragma once

#include <gtest/gtest.h>

#include <deque>
#include <vector>

#include "data/DataProvider.h"
#include "data/ResourceManager.h"
#include "data/UserProfile.h"
#include "protocol/Profile.h"
#include "runtime/base/Console.h"
#include "runtime/base/Files.h"
#include "runtime/base/Text.h"
#include "services/GameRegister.h"

// The shipped design data, indexed as the game does it at start, and a fresh profile.
class GameData : public testing::Test {
protected:
    GameData() {
        DataProvider::SetInstance(&data);
        data.eachSheet([this]<class T>(std::string_view name, std::deque<T>&) {
            data.LoadXml<T>(Runtime::Files::readText(DataProvider::GetConfigFilePath(KORVATH_ASSETS, name)));
        });
    }
    // The provider instance points at the member data, so it has to be withdrawn before that
    // member is destroyed.
    ~GameData() override {
        Korvath::GameRegister::reset();
        DataProvider::SetInstance(nullptr);
    }

    // What indexing itself logs is thrown away, so problems() tells just what came later.
    void initialize() {
        manager.Initialize(data, {});
        Runtime::Console::clearEntries();
    }

    static std::vector<std::string> problems() {
        std::vector<std::string> messages;
        for (const auto& entry : Runtime::Console::entries())
            if (entry.kind != Runtime::Console::Kind::Info) messages.push_back(entry.message);
        return messages;
    }

    // Members are initialised in the order they are declared, so this empties the register before
    // manager is fetched from it. Moved below manager, it would reset the register that the
    // reference was taken from.
    struct FreshServices {
        FreshServices() { Korvath::GameRegister::reset(); }
    } fresh;
    DataProvider data;
    Korvath::Resources::ResourceManager& manager = *Korvath::GameRegister::Get<Korvath::Resources::ResourceManager>();
};

// The same with a hero who wears nothing yet.
class HeroData : public GameData {
protected:
    HeroData() {
        initialize();
        profile.SetResourceManager(&manager);
        hero->id = 1;
        hero->equipment.resize(6);
        profile.SetHeroById(1, hero);
        profile.SetCurrentHero(1);
    }

    Korvath::Model::UserProfile profile;
    Korvath::Shared<Generated::Korvath::Messages::Structures::HeroStructure> hero =
        Korvath::makeShared<Generated::Korvath::Messages::Structures::HeroStructure>();
};
