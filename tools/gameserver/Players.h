#pragma once

#include <filesystem>
#include <string>

#include "protocol/ChapterRuns.h"
#include "protocol/Json.h"
#include "protocol/Profile.h"
#include "runtime/base/Json.h"

namespace GameServer {

using Generated::Korvath::Messages::Structures::ChapterRun;
using Generated::Korvath::Messages::Structures::UserProfileStructure;
using Quorvane::Shared;

// What the server knows of a player besides the profile.
struct Player {
    Shared<UserProfileStructure> profile;
    Runtime::Value::Map notes;  // "lang", "runs" that were counted, "history" of stages by chapter
    bool isNew = false;
};

// The one whom a request names: what is drawn from here on suits him. An id that the player doesn't have changes
// nothing.
void ChooseHero(UserProfileStructure& profile, int32_t heroId);

// Records among the notes; none when there is none of that name.
template <class T>
Shared<T> Noted(const Player& player, const std::string& name) {
    const Runtime::Value* text = player.notes.get(name);
    return text ? Quorvane::Serialization::fromJson<T>(text->toText()) : nullptr;
}
inline int32_t NotedNumber(const Player& player, const std::string& name, int32_t otherwise = 0) {
    const Runtime::Value* number = player.notes.get(name);
    return number ? static_cast<int32_t>(number->toWhole()) : otherwise;
}
inline void Note(Player& player, const std::string& name, const Quorvane::Serialization::Record& record) {
    player.notes.set(name, record.toJson());
}

// The players, one file each, and who may speak for them. All of it lies in one folder.
class Players {
public:
    explicit Players(std::filesystem::path folder);

    // The id of the player with this token or account; 0 for nobody.
    int32_t ByToken(const std::string& token) const;
    // Another key than the first one is refused.
    int32_t ByAccount(const std::string& platform, const std::string& login, const std::string& key) const;
    // The only player, when the accounts are lost; else 0.
    int32_t WithoutAccount() const;
    bool IsTaken(const std::string& platform, const std::string& login) const;
    void Link(int32_t id, const std::string& platform, const std::string& login, const std::string& key);
    std::string NewToken(int32_t id);

    Player Create();
    Player Load(int32_t id) const;
    void Save(const Player& player) const;
    std::vector<int32_t> Ids() const;

private:
    std::filesystem::path FileOf(int32_t id) const;
    void SaveAccounts() const;

    std::filesystem::path folder;
    Runtime::Value::Map accounts;  // "platform login": {"id", "key"}
    Runtime::Value::Map tokens;    // token: id
};

}  // namespace GameServer
