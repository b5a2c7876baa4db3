#pragma once

#include <gtest/gtest.h>

#include <deque>
#include <memory>
#include <vector>

#include "app/GameRegister.h"
#include "data/DataProvider.h"
#include "data/ResourceManager.h"
#include "data/UserProfile.h"
#include "runtime/Console.h"
#include "runtime/Files.h"
#include "runtime/Picture.h"
#include "runtime/Text.h"

// The shipped design data, indexed as the game does it at start, and a fresh profile.
class GameData : public testing::Test {
protected:
    GameData() {
        Korvath::GameRegister::reset();
        DataProvider::SetInstance(&data);
        data.eachSheet([this]<class T>(std::string_view name, std::deque<T>&) {
            data.LoadXml<T>(Runtime::Files::readText(DataProvider::GetConfigFilePath(KORVATH_ASSETS, name)));
        });
        const std::string icons = Runtime::Files::readText(KORVATH_ASSETS "/design/icons.tsv");
        for (const std::string_view line : Runtime::split(icons, '\n'))
            if (!line.empty() && line[0] != '#')
                pictures.push_back(std::make_unique<Runtime::Picture>(std::string(Runtime::split(line, '\t')[0]), 1, 1,
                                                                      std::vector<uint8_t>(4)));
    }
    ~GameData() override {
        Korvath::GameRegister::reset();
        DataProvider::SetInstance(nullptr);
        Runtime::Console::keepEntries(false);
    }

    void initialize() {
        std::vector<const Runtime::Picture*> sprites;
        for (const auto& picture : pictures) sprites.push_back(picture.get());
        manager.Initialize(data, sprites);
        Runtime::Console::clearEntries();
        Runtime::Console::keepEntries(true);
    }

    static std::vector<std::string> problems() {
        std::vector<std::string> messages;
        for (const auto& entry : Runtime::Console::entries())
            if (entry.kind != Runtime::Console::Kind::Info) messages.push_back(entry.message);
        return messages;
    }

    DataProvider data;
    std::vector<std::unique_ptr<Runtime::Picture>> pictures;
    Korvath::Resources::ResourceManager& manager = *Korvath::GameRegister::Get<Korvath::Resources::ResourceManager>();
};
