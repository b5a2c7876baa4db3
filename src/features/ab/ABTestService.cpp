/*
 * Puts the player into a group of one test, or into Idle, and tells the tests when that group
 * changes. Init readies the table rows, pairs enabled test components with them, draws a group if
 * the profile has none and then sends AppInit. OnSync later compares the profile's group with
 * enrollGroup, the one last known here, and sends TestChanged on a difference. abTests owns the
 * tests while abTestDict holds plain pointers to them, so the two are filled and cleared together.
 */
#include "features/ab/ABTestService.h"

#include <algorithm>
#include <cmath>

#include "common/MobileLogger.h"
#include "common/NetworkUtils.h"
#include "data/DataProvider.h"
#include "data/DesignText.h"
#include "data/Progress.h"
#include "data/UserProfile.h"
#include "features/dao/UserProfileDao.h"
#include "network/AbstractPlatformDependent.h"
#include "runtime/base/Console.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Time.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/system/App.h"
#include "runtime/widgets/Localisation.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"

namespace Korvath::Services::AB {

using Quorvane::Common::NetworkUtils::versionFromString;
using Quorvane::Logging::MobileLogger;
using Resources::ABTestGroup;
using Resources::ABTestResource;
using Settings::GameSettings;

namespace {

constexpr const char* SEPARATORS = ";,";

void logDevelopment(const std::string& line) {
    if (Runtime::Application::developmentBuild()) Runtime::Console::info(line);
}

// "…+0300", "…-03", "…Z". A date without a time ends like that too.
bool namesZone(std::string_view text) {
    if (text.ends_with('Z') || text.ends_with('z')) return text.size() > 1;
    // In "17:00" the last non-digit is a colon, so no zone is named; in "17:00+0300" it is the
    // plus sign with digits behind it.
    const size_t sign = text.find_last_not_of("0123456789");
    return sign != text.npos && sign > 0 && sign + 1 < text.size() && (text[sign] == '+' || text[sign] == '-');
}

Runtime::Date ParseServerTime(std::string_view text) {
    const std::string bare(Runtime::trim(text));
    const std::string whole = namesZone(bare) ? bare : bare + GameSettings::AB_UTC_OFFSET;
    // Converted to local time because Valid compares the end date with APP_START_TIME, which is
    // local.
    if (const auto date = Runtime::Date::parse(whole)) return date->toLocal();
    const Runtime::FormatError error("expected a date such as 2024-03-05 17:00.");
    MobileLogger::logError(Runtime::format("Date string '{0}' parse error {1}", whole, Runtime::errorText(error)));
    // A second attempt without the added offset. Only if that fails too does the error reach
    // Prepare, which switches the row off.
    if (const auto date = Runtime::Date::parse(bare)) return date->toLocal();
    throw error;
}

void PrepareTexts(ABTestResource& row) {
    row.groups = Resources::splitList(row.groupInfo, SEPARATORS);
    if (!row.langFilter.empty()) row.langs = Resources::splitList(row.langFilter, SEPARATORS);
    if (!row.platformFilter.empty())
        for (const std::string& platform : Resources::splitList(row.platformFilter, SEPARATORS))
            row.platforms.push_back(Resources::readWhole(Runtime::trim(platform), "the platforms of " + row.name));
    // Valid doesn't look at the start, but a start date that can't be read still costs the row its
    // test.
    row.startDateTime = ParseServerTime(row.startDate);
    row.endDateTime = ParseServerTime(row.endDate);
}

// A row that can't be read costs its test, not the game.
void Prepare(ABTestResource& row) {
    try {
        PrepareTexts(row);
    } catch (const Runtime::Error& error) {
        row.enabled = false;
        Runtime::Console::error("The test " + row.name + " is left out: " + error.message());
    }
}

bool fitsVersion(const ABTestResource& row) {
    return row.sinceVersion.empty() ||
           versionFromString(GameSettings::PROTOCOL_VERSION) >= versionFromString(row.sinceVersion);
}

bool fitsPlatform(const ABTestResource& row) {
    return row.platforms.empty() ||
           std::ranges::find(row.platforms, GameRegister::platformDependent->GetTruePlatformId()) !=
               row.platforms.end();
}

bool fitsLanguage(const ABTestResource& row) {
    const std::string language = Runtime::Localisation::language();
    const std::string code = Runtime::Localisation::languageCode();
    return row.langs.empty() || std::ranges::any_of(row.langs, [&](const std::string& entry) {
               return Runtime::equalsCaseBlind(entry, language) || Runtime::equalsCaseBlind(entry, code);
           });
}

// Compares the contents, so two separate objects for one group count as the same. Two nulls are
// equal; a null and a group aren't.
bool same(const ABTest::Group& a, const ABTest::Group& b) { return a && b ? *a == *b : !a && !b; }
std::string textOf(const ABTest::Group& group) { return group ? group->ToString() : ""; }

Model::UserProfile& profile() { return *GameRegister::Get<Model::UserProfile>(); }

void SetGroup(ABTest::Group group) {
    profile().abGroup = std::move(group);
    // Saved at once, so that the next start can find the group and EnrollToTest needn't draw
    // again.
    GameRegister::Get<Dao::UserProfileDao>()->Persist();
}

}  // namespace

// Measured against the start of the run, so a test that ends while the game is open stays valid
// until Init runs again. An end equal to the start counts as over.
bool ABTest::Valid() const { return resource && resource->enabled && resource->endDateTime > APP_START_TIME; }

void ABTestService::Init() {
    GameRegister::Set(this);
    // Has to come before InitTests, where Valid compares the end dates with it.
    ABTest::APP_START_TIME = Runtime::Time::localNow();
    abTestDict.clear();
    abTests.clear();
    // A disabled service stays registered with no tests, and the profile's group isn't touched.
    if (!activeAndEnabled()) return;
    InitTests();
    EnrollToTest();
    Broadcast(ABEvent::AppInit, nullptr);
}

void ABTestService::InitTests() {
    // A reference, since the tests keep pointers to these rows: the rows mustn't be moved or
    // rebuilt while the tests live.
    auto& rows = DataProvider::Instance()->ABTestResources;
    for (ABTestResource& row : rows) Prepare(row);
    for (const ABTestComponent* component : object().allBelow<ABTestComponent>()) {
        if (!component->enabled()) continue;
        auto test = component->GetTest();
        const auto row = std::ranges::find(rows, test->Name(), &ABTestResource::name);
        if (row == rows.end()) {
            Runtime::Console::error("Test resource '" + test->Name() + "' not exists");
            continue;
        }
        test->resource = &*row;
        if (!test->Valid()) continue;
        // The plain pointer is taken before the move below, which leaves test null.
        abTestDict[test->Name()] = test.get();
        abTests.push_back(std::move(test));
    }
}

void ABTestService::EnrollToTest() {
    enrollGroup = profile().abGroup;
    // A stored Idle group counts too, so a player once left out isn't drawn again at a later
    // start.
    if (enrollGroup) return;
    Group drawn = ABTestGroup::Idle;
    if (const ABTest* test = GetRandomTest()) {
        const auto& groups = test->resource->groups;
        const int32_t index = random.whole(static_cast<int32_t>(groups.size()));
        drawn = std::make_shared<const ABTestGroup>(test->resource->name, groups.at(static_cast<size_t>(index)));
    }
    logDevelopment("ABTestService.EnrollToTest: '" + drawn->ToString() + "' group selected");
    enrollGroup = drawn;
    SetGroup(drawn);
}

const ABTest* ABTestService::GetRandomTest() {
    std::vector<const ABTest*> qualified;
    for (const auto& test : abTests) {
        const ABTestResource& row = *test->resource;
        if (row.IsClient() && !row.groups.empty() && fitsVersion(row) && fitsPlatform(row) && fitsLanguage(row))
            qualified.push_back(test.get());
    }
    if (qualified.empty()) return nullptr;
    // One test is picked first and its own enrollRatio then decides; a player who misses isn't
    // offered another. With two tests at 0.5, each gets about a quarter of the players and half
    // stay Idle.
    const int32_t index = qualified.size() == 1 ? 0 : random.whole(static_cast<int32_t>(qualified.size()));
    const ABTest* test = qualified[static_cast<size_t>(index)];
    const double chance = random.unit();
    logDevelopment(Runtime::format("[ab.{0}] chance {1} vs {2}", test->Name(), std::trunc(chance * 1000) / 1000,
                                   test->resource->enrollRatio));
    return chance < static_cast<double>(test->resource->enrollRatio) ? test : nullptr;
}

void ABTestService::Broadcast(ABEvent event, const Group& left) {
    // The tests all hear the event, not only the player's own, so the one being left and the one
    // being joined can both react.
    for (const auto& test : abTests) test->HandleEvent(event, left);
}

void ABTestService::OnSync() {
    if (!activeAndEnabled()) return;
    if (!profile().abGroup) {
        MobileLogger::logWarning("ABTestService.OnSync: group is null, changed to Idle", true);
        SetGroup(ABTestGroup::Idle);
    } else if (!Exists(profile().abGroup)) {
        // Only a warning: the unknown group stays in the profile and still counts as a change
        // below.
        MobileLogger::logWarning("ABTestService.OnSync: group '" + textOf(profile().abGroup) + "' is unknown to me",
                                 true);
    }
    const Group now = profile().abGroup;
    if (same(now, enrollGroup)) return logDevelopment("ABTestService.OnSync: is same group '" + textOf(now) + "'");
    // enrollGroup is updated before the tests are told, so a later OnSync with the same group
    // sends nothing.
    const Group left = std::exchange(enrollGroup, now);
    logDevelopment("ABTestService.OnSync: group change '" + textOf(left) + "' -> '" + textOf(now) + "'");
    Broadcast(ABEvent::TestChanged, left);
}

ABTest* ABTestService::GetABTest(const std::string& name) const {
    const auto found = abTestDict.find(name);
    return found == abTestDict.end() ? nullptr : found->second;
}

bool ABTestService::Exists(const Group& group) const {
    // Null doesn't exist, and Idle exists without a test. Another group needs a test that passed
    // Valid in InitTests and lists it.
    if (!group || group->IsIdle()) return group != nullptr;
    const ABTest* test = GetABTest(group->testName);
    return test && test->resource->IndexOfGroup(group->name) >= 0;
}

}  // namespace Korvath::Services::AB

// Nothing else here names this instantiation, so without the line this file wouldn't build
// Registered for the service.
template struct Runtime::Registered<Korvath::Services::AB::ABTestService>;
