/*
 * Turns what happens in a run into small JSON events and sends them to the statistics server. The
 * listener methods gather parameters and hand them to FireProfileEventAsync, which adds the
 * device, the profile and the event type and starts a routine. In it Deliver sends the body, and
 * Report tells the network monitor how that went. The service signs itself up with
 * ChapterPassManager when it is built, so that manager must be registered first.
 */
#include "platform/ProfileEventService.h"

#include <algorithm>

#include "battle/Hero.h"
#include "common/NetworkUtils.h"
#include "common/RoutineManager.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "data/SceneData.h"
#include "data/UserProfile.h"
#include "game/run/GameContext.h"
#include "network/KorvHttpClient.h"
#include "network/NetworkMonitor.h"
#include "platform/EventQueue.h"
#include "protocol/Profile.h"
#include "runtime/base/Console.h"
#include "runtime/base/Numbers.h"
#include "runtime/base/Time.h"
#include "runtime/system/App.h"
#include "runtime/system/Device.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"
#include "services/MainServer.h"

namespace Korvath::Services {

namespace Console = Runtime::Console;
using Network::KorvHttpClient;
using Settings::GameSettings;

namespace {

// For the console. With these a player signs in: it shows only their beginning.
std::string shortened(const std::string& body) {
    // Works on a parsed copy, so the body itself keeps the full ids. An id that is absent is
    // passed over.
    Runtime::Value::Map event = Runtime::parseJson(body).toMap();
    for (const char* login : {"deviceId", "LocalUserId"})
        if (const auto* id = event.get(login))
            event.set(login, Quorvane::Common::NetworkUtils::shortLogin(id->toText()));
    return Runtime::toJson(event);
}

void Report(KorvHttpClient& exchange, const std::string& body, int64_t elapsed) {
    // 422 counts as delivered: the server was reached, so the monitor gets no error text, though
    // the console below still lists the event as failed.
    const bool delivered =
        exchange.IsSuccess() || exchange.ResponseStatusCode() == ProfileEventService::SC_STAT_PROCESSING_FAILED;
    GameRegister::Get<Network::NetworkMonitor>()->OnResult(delivered, static_cast<double>(elapsed),
                                                           delivered ? "" : exchange.ErrorText(), false);
    // The rest is for the console, so other builds don't parse the body again.
    if (!Runtime::Application::developmentBuild()) return;
    const std::string event = shortened(body);
    if (exchange.IsSuccess())
        Console::info("SUCCESS in {0} ms: event {1} to {2}", elapsed, event, exchange.Url());
    else
        Console::warning("FAILED in {0} ms: event {1} to {2} because of {3} ({4})", elapsed, event, exchange.Url(),
                         static_cast<int>(exchange.ErrorCode()), exchange.ErrorText());
}

// Takes its texts by value: the routine goes on after its caller has returned, when references to
// the caller's strings would dangle.
Runtime::Routine Deliver(std::string address, std::string body) {
    const auto bytes = Runtime::asBytes(body);
    const std::shared_ptr<KorvHttpClient> exchange = Network::KorvHttpClientFactory::CreateHttpClient(
        address, GameSettings::MainHttpConnectTimeout, GameSettings::MainHttpTimeout, {bytes.begin(), bytes.end()}, {});
    // Points to nothing and is there for its deleter, which runs even for a null pointer. The
    // exchange is thus disposed of on each way out: the normal end, an exception, or a routine
    // destroyed while it waits.
    const std::shared_ptr<void> release(nullptr, [exchange](void*) { exchange->Dispose(); });
    const int64_t began = Runtime::Time::realMillis();
    const auto sending = exchange->Send();
    co_await Runtime::stepped(sending);
    Report(*exchange, body, Runtime::Time::realMillis() - began);
}

}  // namespace

// No current run and a lookup that raises Runtime::Error both give 0, so the event can still go
// out. Other exceptions pass through.
int32_t CurrentChapterNumber() {
    try {
        const auto& run = GameRegister::Get<Model::UserProfile>()->GetSceneData();
        return run ? GameRegister::Get<Resources::ResourceManager>()->GetSceneById(run->sceneId).chapterNumber : 0;
    } catch (const Runtime::Error&) {
        return 0;
    }
}

ProfileEventService::ProfileEventService() : deviceId(Runtime::Device::uniqueId()) {
    GameRegister::Get<Game::Utils::ChapterPassManager>()->AddListener(this);
}

// "stats" becomes "stats/" and "stats/" stays, so the configured URL may end either way.
std::string ProfileEventService::AddSlash(std::string urlPart) {
    return urlPart.ends_with('/') ? urlPart : urlPart + "/";
}

Runtime::RoutineHandle ProfileEventService::FireProfileEventAsync(const std::string& eventType,
                                                                  const Parameters& parameters) {
    // The caller's parameters are set after these three, so one of the same name replaces the
    // fixed value.
    Parameters event{{"deviceId", deviceId},
                     {"profileId", std::to_string(GameRegister::Get<Model::UserProfile>()->GetId())},
                     {"eventType", eventType}};
    // Values go out as text, stage 3 as "3".
    for (const auto& [name, value] : parameters)
        if (!value.isNull()) event.set(name, eventText(value));
    return Utils::RoutineManager::Start(
        Deliver(AddSlash(GameSettings::SERVER_MAIN().StatsUrl) + "record-event/", Runtime::toJson(event)));
}

void ProfileEventService::OnChapterStarted(Model::SceneData&, const Game::Config::IChapterDef&,
                                           const ::Korvath::Scene::ChapterStartParams&) {
    FireProfileEventAsync(ENTER_BATTLE, {{"chapter", CurrentChapterNumber()}});
}

void ProfileEventService::OnChapterResumed(int32_t stage, const Game::Config::IChapterDef&) {
    // The same event type as a fresh start; resumedFrom tells the two apart.
    FireProfileEventAsync(ENTER_BATTLE, {{"chapter", CurrentChapterNumber()}, {"resumedFrom", stage}});
}

void ProfileEventService::OnStageCleared(const Game::Config::IChapterStagesDef& stagesDef, int32_t stage,
                                         const std::string& stageLevelName, float duration) {
    if (!Game::Utils::IsCounted(stagesDef)) return;
    // May be null. The event still goes out then, with hp 0 and the values of a fresh
    // GamePlayStats.
    auto* hero = GameRegister::Get<Game::GameContext>()->playerHero;
    Model::Agents::Utils::GamePlayStats none;
    auto& stats = hero ? hero->stats : none;
    // Sorted as values before they become text, so the list reads 3,7,12 and not 12,3,7. The
    // reference leads to the hero's own stats, so his list is reordered too.
    std::ranges::sort(stats.abilities);
    std::vector<std::string> abilities;
    for (const auto ability : stats.abilities) abilities.push_back(std::to_string(static_cast<int32_t>(ability)));
    const auto& run = GameRegister::Get<Model::UserProfile>()->GetSceneData();
    Parameters parameters{{"hero", run && run->hero ? static_cast<int32_t>(run->hero->id) : 1},
                          {"chapter", CurrentChapterNumber()},
                          {"stage", stage},
                          {"prefabName", stageLevelName},
                          {"hp", hero ? hero->hp.GetValue() : 0},
                          {"hpLost", stats.totalHpLost},
                          {"hpHealed", stats.totalHeal},
                          {"abilities", Runtime::join(",", abilities)},
                          {"totalDamage", stats.totalDamage},
                          {"duration", Runtime::toInt(duration)}};
    // Without attacks there is no average, and no division by zero. 900 damage in 3 attacks gives
    // 300.
    if (stats.attacksCount > 0) parameters.set("avgDamage", stats.totalDamage / stats.attacksCount);
    // Left out at zero, so a missing count means none: 2 crits and no revivals send crits but not
    // revivals.
    const std::pair<const char*, int32_t> onlyIfAny[] = {{"revivals", stats.revivalsCount},
                                                         {"crits", stats.critCount},
                                                         {"headShots", stats.headShotCount},
                                                         {"beenDamaged", stats.beenDamagedCount}};
    for (const auto& [name, count] : onlyIfAny)
        if (count > 0) parameters.set(name, count);
    FireProfileEventAsync(STAGE_CLEARED, parameters);
}

}  // namespace Korvath::Services
