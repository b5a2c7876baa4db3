/*
 * Turns the player's A/B group into values in GameSettings. Each test has a table of its groups;
 * on an event the base class decides whether a row has to be applied, and the test's own Apply
 * finds it and writes it. At app start a valid test sets its values in any case. On other events
 * it acts only when the group has changed and the old or the new one belongs to it.
 */
#include "features/ab/SettingsTests.h"

#include <algorithm>

#include "data/UserProfile.h"
#include "runtime/base/Console.h"
#include "runtime/base/Factory.h"
#include "runtime/system/App.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"

namespace Korvath::Services::AB::Modifiers {

using Resources::ABTestGroup;
using Settings::GameSettings;

namespace {

struct PrivacyPremiumSettings {
    const char* group;
    bool startWithPrivacyAndPremium;
};
constexpr PrivacyPremiumSettings PRIVACY_PREMIUM[] = {{"SHOW", true}, {ABTest::DEFAULT_GROUP, false}};

struct HeroSettings {
    const char* group;
    bool selectionEnabled;  // for the log alone
    int32_t initialHeroId;
};
// The default row and NONE both start with hero 1, as HERO1 does, so these three differ only in
// what is logged.
constexpr HeroSettings HEROES[] = {
    {"HERO1", true, 1}, {"HERO2", true, 2}, {"NONE", false, 1}, {ABTest::DEFAULT_GROUP, true, 1}};

// Finds a row by name, whatever the case of its letters, or gives nullptr. The result points into
// the table itself, which is static, so it needs no copy.
template <class Settings, size_t count>
const Settings* GetData(const Settings (&groups)[count], std::string_view name) {
    const auto* found = std::ranges::find_if(
        groups, [&](const Settings& settings) { return Runtime::equalsCaseBlind(settings.group, name); });
    return found == std::end(groups) ? nullptr : found;
}

}  // namespace

void AbstractSettingsTest::log(const std::string& message) const {
    if (Runtime::Application::developmentBuild()) Runtime::Console::info("[ab." + Name() + "] " + message);
}

void AbstractSettingsTest::HandleEvent(ABEvent event, const Group& left) {
    if (!Valid()) return;
    Group target = GameRegister::Get<Model::UserProfile>()->abGroup;
    // A group of another test counts as idle here, so that its name isn't looked up in this test's
    // table.
    if (ABTestGroup::isPresent(target) && !target->IsTestName(Name())) {
        log("enrolled in [" + target->testName + "]");
        target = ABTestGroup::Idle;
    }
    event == ABEvent::AppInit ? Update(target) : Modify(left, target);
}

void AbstractSettingsTest::Update(const Group& target) const {
    if (!ABTestGroup::isPresent(target)) return SetDefaultSettings();
    if (Apply(target->name)) return log("set " + target->name);
    // A group that the table doesn't know still gets defined values, those of the default row.
    log("no settings found for " + target->name);
    SetDefaultSettings();
}

void AbstractSettingsTest::SetDefaultSettings() const {
    if (Apply(DEFAULT_GROUP)) log("set default");
}

// Missing groups become the idle one first, because both are dereferenced below. Going from HERO1
// to HERO2 applies HERO2 directly; going from HERO2 to a group outside this test brings back the
// default, hero 1.
void AbstractSettingsTest::Modify(const Group& left, const Group& target) const {
    const Group from = left ? left : ABTestGroup::Idle;
    const Group to = target ? target : ABTestGroup::Idle;
    if (*from == *to) return;
    if (to->IsTestName(Name())) return Update(to);
    if (!from->IsTestName(Name())) return;
    SetDefaultSettings();
    log("reset " + from->name);
}

bool FirstLaunchPrivacyPremium::Apply(std::string_view group) const {
    const auto* settings = GetData(PRIVACY_PREMIUM, group);
    if (!settings) return false;
    GameSettings::ShowPrivacyAndPremiumOnStart = settings->startWithPrivacyAndPremium;
    log(Runtime::format("settings updated startWithPrivacyAndPremium: {0}", settings->startWithPrivacyAndPremium));
    return true;
}

bool InitialHeroSelection::Apply(std::string_view group) const {
    const auto* settings = GetData(HEROES, group);
    if (!settings) return false;
    GameSettings::InitialHeroId = settings->initialHeroId;
    log(Runtime::format("settings updated {\"selectionEnabled\":{0}, \"initialHeroId\":{1}}",
                        settings->selectionEnabled, settings->initialHeroId));
    return true;
}

}  // namespace Korvath::Services::AB::Modifiers

template struct Runtime::Registered<Korvath::Services::AB::Modifiers::FirstLaunchPrivacyPremiumComponent>;
template struct Runtime::Registered<Korvath::Services::AB::Modifiers::InitialHeroSelectionComponent>;
