/*
 * Keeps players on disk, one numbered JSON file each, along with a shared accounts.json that maps
 * accounts and tokens to their ids. The constructor reads the accounts once; Link and NewToken
 * change the maps in memory and write them out at once. Create, Load and Save work on the numbered
 * files, and a Player in between is a plain copy that lasts only if Save is called. Ids start at
 * 1, which leaves 0 to mean nobody.
 */
#include "gameserver/Players.h"

#include <algorithm>

#include "data/UserProfile.h"
#include "features/dao/UserProfileDao.h"
#include "gameserver/Clock.h"
#include "protocol/Json.h"
#include "runtime/base/Bytes.h"
#include "runtime/base/Files.h"
#include "services/GameRegister.h"

namespace GameServer {

namespace Files = Runtime::Files;
using Quorvane::Serialization::JsonStyle;
using Runtime::Value;

namespace {

std::string accountName(const std::string& platform, const std::string& login) { return platform + " " + login; }

}  // namespace

void ChooseHero(UserProfileStructure& profile, int32_t heroId) {
    if (std::ranges::any_of(profile.heroes, [heroId](const auto& hero) { return hero && hero->id == heroId; }))
        profile.currentHeroId = static_cast<int16_t>(heroId);
}

Players::Players(std::filesystem::path place) : folder(std::move(place)) {
    Files::makeFolders(folder);
    const auto file = folder / "accounts.json";
    if (!Files::isKept(file)) return;
    try {
        Files::readKept(file, [this](Runtime::BytesView content) {
            const Value kept = Runtime::parseJson(Runtime::asText(content));
            // Both maps are looked up before either member is set, so a file without tokens leaves
            // accounts empty too, as WithoutAccount needs.
            auto known = kept.toMap().at("accounts").toMap();
            tokens = kept.toMap().at("tokens").toMap();
            accounts = std::move(known);
        });
    } catch (const Runtime::Error& error) {
        // WithoutAccount can still find a single player. With several, nothing tells who is who,
        // so starting fails.
        if (Ids().size() == 1) return;  // he is known without them
        throw Runtime::FileError("The players' accounts in " + file.string() + " are damaged: " + error.message());
    }
}

int32_t Players::ByToken(const std::string& token) const {
    const Value* id = tokens.get(token);
    return id ? static_cast<int32_t>(id->toWhole()) : 0;
}

int32_t Players::ByAccount(const std::string& platform, const std::string& login, const std::string& key) const {
    const Value* account = accounts.get(accountName(platform, login));
    // A wrong key gives the same 0 as an unknown account; IsTaken tells the two apart.
    if (!account || account->toMap().at("key").toText() != key) return 0;
    return static_cast<int32_t>(account->toMap().at("id").toWhole());
}

int32_t Players::WithoutAccount() const {
    const auto ids = accounts.empty() ? Ids() : std::vector<int32_t>();
    return ids.size() == 1 ? ids.front() : 0;
}

bool Players::IsTaken(const std::string& platform, const std::string& login) const {
    return accounts.contains(accountName(platform, login));
}

void Players::Link(int32_t id, const std::string& platform, const std::string& login, const std::string& key) {
    // Replaces whatever stood under this name without asking.
    accounts.set(accountName(platform, login), Value::Map{{"id", id}, {"key", key}});
    SaveAccounts();
}

std::string Players::NewToken(int32_t id) {
    std::string token = Runtime::randomGuid();
    // Earlier tokens of the same player stay valid.
    tokens.set(token, id);
    SaveAccounts();
    return token;
}

// The client's own first profile, so that both begin alike.
Player Players::Create() {
    // With files 1 to 3 there, the new player becomes 4.
    const int32_t id = static_cast<int32_t>(Ids().size()) + 1;
    Korvath::GameRegister::Get<Korvath::Model::UserProfile>();
    Player player;
    player.profile = Korvath::GameRegister::Get<Korvath::Dao::UserProfileDao>()->ConvertToStructure();
    player.profile->id = id;
    player.profile->regDate = Now();
    // Not written by Save, so a loaded player is no longer new.
    player.isNew = true;
    Save(player);
    return player;
}

Player Players::Load(int32_t id) const {
    Player player;
    Files::readKept(FileOf(id), [&](Runtime::BytesView content) {
        const Value kept = Runtime::parseJson(Runtime::asText(content));
        // The profile is kept as a text of JSON inside the JSON, so it is parsed a second time.
        player.profile = Quorvane::Serialization::fromJson<UserProfileStructure>(kept.toMap().at("profile").toText());
        player.notes = kept.toMap().at("notes").toMap();
    });
    return player;
}

void Players::Save(const Player& player) const {
    // Profile and notes go out in one file, so they can't drift apart.
    const Value::Map kept{{"profile", player.profile->toJson(JsonStyle::Table)}, {"notes", player.notes}};
    Files::replace(FileOf(player.profile->id), Runtime::toJson(kept), {.keep = true});
}

std::vector<int32_t> Players::Ids() const {
    std::vector<int32_t> ids;
    // Counts up to the first missing file. With 1, 2 and 4 there, it finds only 1 and 2, and
    // Create would hand out 3.
    while (Files::isKept(FileOf(static_cast<int32_t>(ids.size()) + 1)))
        ids.push_back(static_cast<int32_t>(ids.size()) + 1);
    return ids;
}

std::filesystem::path Players::FileOf(int32_t id) const { return folder / (std::to_string(id) + ".json"); }

void Players::SaveAccounts() const {
    Files::replace(folder / "accounts.json", Runtime::toJson(Value::Map{{"accounts", accounts}, {"tokens", tokens}}),
                   {.ownerOnly = true, .keep = true});
}

}  // namespace GameServer
