/*
 * Checks how the game's tables live on disk: their encoding, what happens to damaged or unwritable
 * files, and which parts of the profile, the queue of runs and the settings come back. Each test
 * starts with the folder removed and the settings at their defaults. Most write through one table
 * object and read through a new one or after restart(), so that what counts is the content of the
 * file and not of the memory. The register, the settings and the console's entries belong to the
 * whole program, so they are reset or cleared before they are looked at again.
 */
#include <sys/wait.h>
#include <unistd.h>

#include "../data/GameData.h"
#include "data/ABTestGroup.h"
#include "data/SceneData.h"
#include "features/dao/ChapterRunDao.h"
#include "features/dao/GameSettingsDao.h"
#include "features/dao/SavePointDao.h"
#include "features/dao/UserProfileDao.h"
#include "protocol/Handshake.h"
#include "runtime/base/Json.h"
#include "runtime/base/Random.h"
#include "runtime/base/Time.h"
#include "runtime/system/Device.h"
#include "services/GameSettings.h"

using namespace Korvath::Common;
using namespace Korvath::Dao;
using Generated::Korvath::Messages::Structures::ChapterRun;
using Generated::Korvath::Messages::Structures::HeroStructure;
using Generated::Korvath::Messages::Structures::UserProfileStructure;
using Generated::Korvath::Model::EquipmentItem;
using Korvath::Empty;
using Korvath::GameRegister;
using Korvath::makeShared;
using Korvath::Model::SavePoint;
using Korvath::Model::UserProfile;
using Korvath::Settings::GameSettings;
namespace Files = Runtime::Files;

namespace {

// The player's tables in a fresh folder, with the shipped design data.
class Tables : public GameData {
protected:
    Tables() {
        // Comes before initialize(), so that nothing from an earlier test can be loaded.
        std::filesystem::remove_all(folder);
        initialize();
        GameSettings::reset();
    }
    ~Tables() override { GameSettings::reset(); }

    // The program ends and starts again.
    void restart() {
        // Drops the objects in the register, so references taken from profile() or profiles()
        // before must not be used afterwards. Settings are reset too, and what is there after
        // Load() came from the files.
        GameRegister::reset();
        GameSettings::reset();
        GameRegister::Get<Korvath::Resources::ResourceManager>()->Initialize(data, {});
        profiles().Load();
    }
    static UserProfileDao& profiles() {
        // Makes sure that the profile exists before the table that fills it.
        GameRegister::Get<UserProfile>();
        return *GameRegister::Get<UserProfileDao>();
    }
    static UserProfile& profile() { return *GameRegister::Get<UserProfile>(); }
    void write(const char* name, std::string_view content) const {
        Files::makeFolders(folder);
        Files::replace(folder / name, content);
    }
    // The first two bytes are the mark and not part of the gzip data, so they are cut off before
    // unpacking.
    std::string json(const char* name) const {
        const auto content = Files::readBytes(folder / name);
        return std::string(Runtime::asText(Runtime::gunzip(Runtime::BytesView(content).subspan(2))));
    }

    const std::filesystem::path folder = Runtime::Device::dataFolder() / "korv-db";
};

TEST_F(Tables, AFreshOneIsAGzippedDocumentBehindItsMark) {
    SavePointDao table;
    EXPECT_EQ(table.RowCount(), 0);
    const auto content = Files::readBytes(folder / "savepoint.db");
    // The mark is 1, 0 for gzip and 0, 0 for plain text, as the next tests write it.
    EXPECT_EQ(content.at(0), 1);
    EXPECT_EQ(content.at(1), 0);
    const auto document = Runtime::parseJson(json("savepoint.db"));
    EXPECT_EQ(document, Runtime::parseJson(R"({"header":{},"body":[]})"));
}

TEST_F(Tables, ReadPlainTextAndPassOverWhatTheyDontKnow) {
    using namespace std::string_literals;
    // The suffix s keeps the zero bytes; as a plain C string the text would end at the first one.
    // There is an unknown key at each level: in the header, beside the body and within a row.
    write("savepoint.db", "\0\0{\"header\":{\"x\":1},\"new\":[],\"body\":[{\"sceneId\":7,\"later\":{\"a\":[1]}}]}"s);
    SavePointDao table;
    ASSERT_EQ(table.RowCount(), 1);
    EXPECT_EQ(table[0]->sceneId, 7);
}

TEST_F(Tables, BeginAnewWhenTheirFileIsDamaged) {
    using namespace std::string_literals;
    const std::pair<const char*, std::string> files[] = {
        {"empty", ""},
        {"one byte", "\1"},
        {"unknown encoding", "\2\0{}"s},
        {"damaged gzip", "\1\0garbage"s},
        {"no JSON", "\0\0{\"header\":"s},
        {"no rows", "\0\0{\"header\":{}}"s},
        {"null", "\0\0null"s},
    };
    for (const auto& [what, content] : files) {
        write("savepoint.db", content);
        // Entries of the previous case would otherwise satisfy the search for the error.
        Runtime::Console::clearEntries();
        SavePointDao table;
        EXPECT_EQ(table.RowCount(), 0) << what;
        EXPECT_TRUE(std::ranges::count(problems(), "Error loading table savepoint.db:")) << what;
        SavePointDao again;
        Runtime::Console::clearEntries();
        EXPECT_EQ(again.RowCount(), 0) << what;
        EXPECT_TRUE(problems().empty()) << what << ": the next start finds a readable file";
    }
}

TEST_F(Tables, AreReadFromTheFileBeforeADamagedOne) {
    SavePointDao table;
    // The first round writes a file and the second makes it the previous one, so both hold a row.
    // Without the wipe the second would hold two, which are read as none.
    for (int i = 0; i < 2; ++i) {
        table.Wipe(false);
        table.Append(makeShared<SavePoint>());
        table.Persist();
    }
    write("savepoint.db", "");
    EXPECT_EQ(SavePointDao().RowCount(), 1);
    EXPECT_TRUE(std::ranges::count(problems(), "Error loading table savepoint.db:"));
}

TEST_F(Tables, KeepTheirRowsWhenTheyCantBeWritten) {
    SavePointDao table;
    table.Append(makeShared<SavePoint>());
    std::filesystem::remove_all(folder);
    // A plain file under the folder's name makes each attempt to write into the folder fail. The
    // row must stay in memory, so that the second Persist() can still store it.
    Files::replace(folder, "in the way");
    table.Persist();
    EXPECT_FALSE(problems().empty());
    std::filesystem::remove(folder);
    table.Persist();
    EXPECT_EQ(SavePointDao().RowCount(), 1);
}

TEST_F(Tables, HoldOneSavePointOrNone) {
    SavePointDao table;
    table.Append(makeShared<SavePoint>());
    table.Append(makeShared<SavePoint>());
    table.Persist();
    // Two save points contradict each other, and neither is taken.
    EXPECT_EQ(SavePointDao().RowCount(), 0);
}

TEST_F(Tables, AFirstStartStoresAFreshProfileTwice) {
    profiles().Load();
    ASSERT_EQ(profiles().RowCount(), 2);
    // Row 1 is the player's own state, the one that later changes to the profile are stored in.
    const UserProfileStructure& stored = *profiles()[1];
    EXPECT_EQ(stored.energy, 35);
    EXPECT_EQ(stored.credits, 100);
    EXPECT_EQ(stored.coins, 100);
    EXPECT_EQ(stored.level, 1);
    EXPECT_EQ(stored.currentChapter, 1);
    ASSERT_EQ(stored.heroes.size(), 2u);
    for (const auto& hero : stored.heroes) EXPECT_TRUE(hero->GetEquipmentItem(EquipmentType::WEAPON));
    EXPECT_TRUE(stored.adsAndOffersStructure->advertisingPurchases.contains("chest.epic.1"));
}

TEST_F(Tables, TheProfileOutlastsTheProgram) {
    profiles().Load();
    profile().SetCoins(777);
    // Below zero on purpose: a negative value must come back as it was.
    profile().SetEnergy(-3);
    profile().SetTalent(TalentType::HEALTH, 4);
    profile().AddBackpack(makeShared<EquipmentItem>(CurrencyType::BULL_RING, int16_t{3}));
    profile().abGroup = std::make_shared<const Korvath::Resources::ABTestGroup>("test", "group");
    profile().subscriptions = {Korvath::RawJson{R"({"id":"premium"})"}};
    profiles().Persist();
    // Loading and storing again must give the same text, which also covers the fields that aren't
    // compared one by one.
    const auto before = json("profile.db");
    restart();
    EXPECT_EQ(profile().GetCoins(), 777);
    EXPECT_EQ(profile().GetEnergy(), -3);
    profiles().Persist();
    EXPECT_TRUE(json("profile.db") == before);
    profiles().Wipe(true);
    EXPECT_TRUE(profile().subscriptions.empty()) << "who begins anew has none";
}

TEST_F(Tables, AProfileRecordMayLackEverything) {
    const auto record = makeShared<UserProfileStructure>();
    // Beyond the highest level, so it is cut down to 44.
    record->level = 300;
    record->equipment = {makeShared<EquipmentItem>(CurrencyType::SPEAR, int16_t{2})};
    // With false the energy of the record is left aside, so the 35 of the fresh profile stay
    // although the record has none.
    profiles().RestoreFromStructure(*record, false);
    EXPECT_EQ(profile().GetLevel(), 44);
    EXPECT_EQ(profile().GetEnergy(), 35) << "stays when it isn't restored";
    EXPECT_EQ(profile().GetCurrentHeroId(), 1);
    EXPECT_EQ(profile().GetWeapon()->level, 2) << "old profiles have the first hero's equipment alone";
    EXPECT_EQ(profile().HeroesCount(), 2);

    // Once there are heroes, the record's own equipment no longer counts: hero 1 has none here, so
    // the spear from before is gone. The empty entries are passed over without a message.
    record->heroes = {nullptr, makeShared<HeroStructure>()};
    record->heroes[1]->id = 1;
    record->backpack = {nullptr};
    record->talents = {std::nullopt};
    profiles().RestoreFromStructure(*record, false);
    EXPECT_FALSE(profile().GetWeapon());
    EXPECT_TRUE(problems().empty());
}

TEST_F(Tables, EquipmentThatNobodyKnowsMovesToTheBackpack) {
    profiles().Load();
    Runtime::Console::clearEntries();
    const auto record = makeShared<UserProfileStructure>();
    const auto hero = makeShared<HeroStructure>();
    hero->id = 1;
    // The first place is the weapon's. The type has no entry in the design data, so the item can't
    // be worn, but it is kept and not thrown away.
    hero->equipment = {makeShared<EquipmentItem>(static_cast<CurrencyType>(8999), int16_t{5})};
    record->heroes = {hero};
    profiles().RestoreFromStructure(*record, true);
    EXPECT_FALSE(profile().GetWeapon());
    ASSERT_EQ(profile().GetBackpack().size(), 1u);
    EXPECT_EQ(problems().back(), "Stripped unknown equipment 8999 lev.5");
}

TEST_F(Tables, AServersProfileKeepsTheEnergyOfARunInProgress) {
    profiles().Load();
    profile().SetEnergy(7);
    // A copy, so that changing it doesn't touch the stored row.
    const auto sent = makeShared<UserProfileStructure>(*profiles()[0]);
    sent->energy = 20;
    sent->coins = 5000;
    // With false the coins are taken over at once but the energy is not: the profile keeps 7 while
    // the server's 20 are remembered apart. Both must survive the restart. With true the 20 hold
    // for the player as well.
    profiles().OnSync(sent, false);
    EXPECT_EQ(profile().GetCoins(), 5000);
    EXPECT_EQ(profiles().LastSyncStruct()->energy, 20);
    restart();
    EXPECT_EQ(profile().GetEnergy(), 7);
    EXPECT_EQ(profiles().LastSyncStruct()->energy, 20);
    profiles().OnSync(sent, true);
    EXPECT_EQ(profile().GetEnergy(), 20);
}

TEST_F(Tables, OnlyRunsThatTheServerGotLeaveTheQueue) {
    ChapterRunDao& runs = *GameRegister::Get<ChapterRunDao>();
    for (const int16_t chapter : {1, 2}) {
        runs.Append(makeShared<ChapterRun>());
        runs.Body().back()->chapter = chapter;
    }
    // A copy of the two runs that were sent. The third is appended afterwards and must not leave
    // the queue with them.
    const auto sent = runs.Body();
    runs.Append(makeShared<ChapterRun>());
    // Set back by five seconds, so that a clock that began anew can be told from one that went on.
    const auto began = runs.Header().TimeBase = runs.Header().TimeBase.addMillis(-5000);
    runs.OnSync(sent);
    EXPECT_EQ(ChapterRunDao().RowCount(), 1) << "the run that ended meanwhile";
    EXPECT_EQ(runs.Header().TimeBase, began);

    profile().SetSceneData(std::make_shared<Korvath::Model::SceneData>(int16_t{12}));
    // Given as a copy, as OnSync() takes rows out of the very list that would be passed.
    runs.OnSync(std::vector(runs.Body()));
    EXPECT_EQ(runs.RowCount(), 0);
    EXPECT_EQ(runs.Header().TimeBase, began) << "a run in progress keeps its clock";
    profile().SetSceneData(std::make_shared<Korvath::Model::SceneData>(Korvath::Model::SceneData::MAIN_MENU_SCENE_ID));
    GameRegister::Get<SavePointDao>()->Append(makeShared<SavePoint>());
    runs.OnSync({});
    EXPECT_EQ(runs.Header().TimeBase, began) << "so does one that can be resumed";
    // Now there is neither a run in progress nor one to resume, and the queue is empty, so the
    // clock may begin anew.
    GameRegister::Get<SavePointDao>()->Wipe(true);
    runs.OnSync({});
    EXPECT_GT(runs.Header().TimeBase, began);
}

TEST_F(Tables, TimePointsSurviveAChangeOfTheZone) {
    Runtime::Time::simulate(Runtime::Time::utcMillis());  // it stands still: a busy machine may take long
    ChapterRunDao& runs = *GameRegister::Get<ChapterRunDao>();
    EXPECT_EQ(runs.TimePointNow(), 0);
    // 90.9 seconds ago, which counts as 90 whole ones.
    runs.Header().TimeBase = runs.Header().TimeBase.addMillis(-90'900);
    runs.Persist();
    setenv("TZ", "Asia/Tokyo", 1);
    // The C library takes over a changed TZ with this call. A time stored as local time would now
    // be off by hours.
    tzset();
    ChapterRunDao later;
    EXPECT_EQ(later.TimePointNow(), 90);
    // The environment belongs to the whole process, so later tests would run in the other zone.
    unsetenv("TZ");
    tzset();
}

TEST_F(Tables, TheServersSettingsHoldAtTheNextStart) {
    GameSettings::MainHttpTimeout = 5000;
    GameSettings::NetworkMonitorInterval = 0;
    GameSettings::OneGameExp = 250;
    GameSettings::ConnectionReportUrl = "http://127.0.0.1/report";
    GameSettings::SetNetIncomeCoeffAsString("0.7");
    const auto handshake = makeShared<Generated::Korvath::Messages::Server::HandshakeNotification>();
    handshake->serverTime = 17;
    handshake->subsNotify = "Notice";
    GameSettings::LastSessionHandshake = handshake;
    GameSettingsDao().StoreGameSettings();

    // Without this the values would still be in memory and the test would pass with an empty file.
    GameSettings::reset();
    GameSettingsDao().RestoreGameSettings();
    EXPECT_EQ(GameSettings::MainHttpTimeout, 5000);
    EXPECT_EQ(GameSettings::NetworkMonitorInterval, 15) << "a 0 isn't stored";
    EXPECT_EQ(GameSettings::OneGameExp, 250);
    EXPECT_EQ(GameSettings::ConnectionReportUrl, "http://127.0.0.1/report");
    EXPECT_EQ(GameSettings::NetIncomeCoeffAsString(), "0.7");
    ASSERT_TRUE(GameSettings::LastSessionHandshake);
    // The restored handshake is another object, so the contents are compared and not the pointers.
    EXPECT_EQ(GameSettings::LastSessionHandshake->toJson(), handshake->toJson());
}

TEST_F(Tables, SettingsOfAnotherVersionAreDropped) {
    GameSettings::OneGameExp = 250;
    GameSettingsDao table;
    table.StoreGameSettings();
    // The row is otherwise valid, so the version alone decides. The setting falls back to 100 and
    // the row is removed from the file.
    table[0]->appVersion = "1.0.0.1";
    table.Persist();
    GameSettings::reset();
    GameSettingsDao().RestoreGameSettings();
    EXPECT_EQ(GameSettings::OneGameExp, 100);
    EXPECT_EQ(GameSettingsDao().RowCount(), 0);
}

TEST_F(Tables, AStoredHandshakeThatCantBeReadCostsNothingElse) {
    GameSettings::OneGameExp = 250;
    GameSettingsDao table;
    table.StoreGameSettings();
    // A list where a number belongs: the text is valid JSON but no handshake. The row's other
    // settings must still be restored, with a single message about this one.
    table[0]->lastSessionHandshake = "{\"serverTime\":[]}";
    table.Persist();
    GameSettings::reset();
    GameSettingsDao().RestoreGameSettings();
    EXPECT_EQ(GameSettings::OneGameExp, 250);
    EXPECT_FALSE(GameSettings::LastSessionHandshake);
    ASSERT_EQ(problems().size(), 1u);
    EXPECT_TRUE(problems()[0].starts_with("Failed to deserialize last session handshake"));
}

// A player who closes the game, or a system that does, at any moment: the last or the last but one state is there.
TEST_F(Tables, SurviveAKillAtAnyMoment) {
    profiles().Load();
    // A large backpack makes each write take longer, so more of the kills fall into the middle of
    // one.
    for (int i = 0; i < 100; ++i)
        profile().AddBackpack(makeShared<EquipmentItem>(CurrencyType::BULL_RING, static_cast<int16_t>(i)));
    profiles().Persist();
    int32_t lowest = profile().GetCoins();
    int kills = 0;
    for (; kills < 200; ++kills) {
        int written[2];
        ASSERT_EQ(pipe(written), 0);
        // The child works on its own copy of the profile. The parent's stays as it was, so the
        // count has to be carried on through lowest.
        const pid_t writer = fork();
        if (writer == 0) {
            for (int32_t coins = lowest + 1;; ++coins) {
                profile().SetCoins(coins);
                // Stored first and reported second, so each number in the pipe is already on disk.
                // A kill between the two leaves the file one ahead of the report.
                profiles().Persist();
                // The colons are needed, as the fixture's own write() hides the system's. _exit()
                // ends the child without running the parent's tests or cleanup a second time.
                if (::write(written[1], &coins, sizeof coins) < 0) _exit(0);
            }
        }
        // While the parent holds this end open, the loop below would wait for more data and never
        // see the end of the pipe.
        close(written[1]);
        usleep(static_cast<useconds_t>(2000 + Runtime::Random::whole(0, 4000)));
        kill(writer, SIGKILL);
        // The writer must be gone before its files are read.
        waitpid(writer, nullptr, 0);
        // Stays at lowest if the child was killed before its first report; otherwise the loop
        // leaves the last number that was reported.
        int32_t last = lowest;
        while (read(written[0], &last, sizeof last) == sizeof last) {
        }
        close(written[0]);

        Runtime::Console::clearEntries();
        // Reads the file apart from the register, whose table still has the parent's rows in
        // memory.
        DaoTable<UserProfileHeader, UserProfileStructure> stored("profile.db", &GZipEncoder::INSTANCE);
        ASSERT_EQ(stored.Load(), 2) << "after kill " << kills;
        ASSERT_TRUE(problems().empty());
        const int32_t found = stored[1]->coins;
        // If 101 and 102 were reported, the file may hold 102, or 103 if that was stored but not
        // yet reported.
        ASSERT_TRUE(found == last || found == last + 1) << found << " instead of " << last;
        ASSERT_EQ(stored[1]->backpack.size(), 100u);
        // The next writer starts above what is on disk, so its numbers can't be mistaken for older
        // ones.
        lowest = std::max(lowest, found);
    }
}

}  // namespace
