/*
 * Builds check-ins from the profile and the tables, sends them and merges each answer into a game
 * that has gone on meanwhile. The request is kept beside the callbacks, so that `ApplyProfile` can
 * tell what the player changed after it left. Energy is corrected first, then the profile is
 * applied, and only a successful answer clears the runs that were sent. A scheduled initial
 * check-in joins whichever check-in goes out next.
 */
#include "features/controllers/CheckInController.h"

#include <algorithm>
#include <vector>

#include "common/MobileLogger.h"
#include "data/ABTestGroup.h"
#include "data/Progress.h"
#include "data/ServerTimeSynchronization.h"
#include "data/UserProfile.h"
#include "features/ab/ABTestService.h"
#include "features/controllers/InitialCheckIn.h"
#include "features/dao/ChapterRunDao.h"
#include "features/dao/SavePointDao.h"
#include "features/dao/UserProfileDao.h"
#include "features/economy/EnergyAccount.h"
#include "features/economy/FastBattleService.h"
#include "features/equipment/Outfits.h"
#include "features/rewards/BattlePassController.h"
#include "network/MainConnection.h"
#include "network/NetworkMonitor.h"
#include "platform/AttributionBehaviour.h"
#include "protocol/Session.h"
#include "runtime/system/App.h"
#include "runtime/widgets/Localisation.h"

namespace Korvath::Network::Controllers {

using Generated::Korvath::Messages::Client::CheckInRequest;
using Generated::Korvath::Messages::Client::PlayerPrefsRequest;
using Generated::Korvath::Messages::Server::ErrorResponse;
using Generated::Korvath::Messages::Structures::HeroEquipment;
using Generated::Korvath::Messages::Structures::HeroStructure;
using Generated::Korvath::Messages::Structures::PlayerPrefsRecord;
using Generated::Korvath::Messages::Structures::SimpleProfileStructure;
using Generated::Korvath::Messages::Structures::UserProfileStructure;
using Generated::Korvath::Model::EquipmentItem;
using Quorvane::Logging::MobileLogger;

namespace {

constexpr int32_t FIRST_HERO = 1;

using Slots = List<Shared<EquipmentItem>>;

// The server may leave out empty slots at the end.
bool sameItems(const Slots& a, const Slots& b) {
    // The shorter list has to be `a`, or `rest` would point past the end of `b`. [sword] equals
    // [sword, null, null], since the surplus holds only nulls, but not [null, sword], as slots are
    // compared by position.
    if (a.size() > b.size()) return sameItems(b, a);
    const auto rest = b.begin() + static_cast<std::ptrdiff_t>(a.size());
    return std::equal(a.begin(), a.end(), b.begin(),
                      [](const auto& x, const auto& y) { return x && y ? x->Equals(*y) : x == y; }) &&
           std::all_of(rest, b.end(), [](const auto& item) { return !item; });
}

bool sameOutfit(const Shared<HeroEquipment>& a, const Shared<HeroEquipment>& b) {
    return a->id == b->id && sameItems(a->equipment, b->equipment);
}

std::vector<int32_t> sortedIds(const std::vector<Shared<HeroStructure>>& heroes) {
    std::vector<int32_t> ids;
    for (const auto& hero : heroes) ids.push_back(hero ? hero->id : 0);
    std::ranges::sort(ids);
    return ids;
}

}  // namespace

void CheckInController::Init() {
    networkMonitor = Get<NetworkMonitor>();
    Runtime::Application::onEnd().add({this, &CheckInController::StoreEndedRuns});
}

void CheckInController::SendRequest(bool handshake, SuccessCallback onSuccess, ErrorCallback onError,
                                    NetworkErrorCallback networkErrorCallback, bool sentFromBackground) {
    // An initial check-in that waits for its repeat rides on this request: `Join` wraps the three
    // callbacks in place and the handshake is forced. This has to come before `BuildRequest`,
    // which takes over the flag.
    if (initialCheckIn && initialCheckIn->Scheduled()) {
        initialCheckIn->Join(onSuccess, onError, networkErrorCallback);
        handshake = true;
    }
    const auto request = BuildRequest(handshake, sentFromBackground);
    // `told` is read before the message goes out, so it belongs to the energy in this request.
    // `OnAnswer` gets it before `CatchUpEnergy` asks for the later change.
    mainConnection->SendMessage(
        request,
        [this, request, told = Get<EnergyAccount>()->OwnChange(), onSuccess,
         onError](const Shared<BasicCommand>& response) {
            if (const auto answer = response.as<CheckInResponse>(); answer && answer->userProfile) {
                Get<EnergyAccount>()->OnAnswer(told);
                CatchUpEnergy(*request, *answer->userProfile);
            }
            HandleResponse(response, *request, onSuccess, onError);
        },
        ResponseMatcher<CheckInResponse, ErrorResponse>(request), std::move(networkErrorCallback));
}

// The answer knows nothing of the energy that was spent, or came back, while it was on its way.
void CheckInController::CatchUpEnergy(const CheckInRequest& sent, UserProfileStructure& answered) const {
    // With a later change of -5, an answered energy of 20 becomes 15. The time is replaced only if
    // the local one has moved since the request was built; otherwise the server's stands.
    answered.energy += Get<EnergyAccount>()->LaterChange();
    const auto updateTime = static_cast<int32_t>(profile->GetLastEnergyUpdateTime());
    if (updateTime != sent.energyUpdateTime) answered.energyUpdateTime = updateTime;
}

// If the disk was full when a run ended, its save point is still there and would let it count again. It goes as soon as
// there is room, but not before the run itself is safe.
void CheckInController::StoreEndedRuns() {
    if (Get<Dao::ChapterRunDao>()->Store() && Get<Dao::UserProfileDao>()->Store()) Get<Dao::SavePointDao>()->Store();
}

Shared<CheckInRequest> CheckInController::BuildRequest(bool handshake, bool sentFromBackground) {
    StoreEndedRuns();
    auto* runs = Get<Dao::ChapterRunDao>();
    const auto request = makeShared<CheckInRequest>();
    request->handshake = handshake;
    // A copy of the last synced profile, not of the present one; the present energy, outfits and
    // hero travel in the fields below.
    request->profile = makeShared<SimpleProfileStructure>(*Get<Dao::UserProfileDao>()->LastSyncStruct());
    request->runs = runs->Body();
    request->energy = static_cast<int16_t>(profile->GetEnergy());
    request->timePoint = runs->TimePointNow();
    request->energyUpdateTime = static_cast<int32_t>(profile->GetLastEnergyUpdateTime());
    request->prefs = Prefs();
    request->abGroup = Resources::ABTestGroup::SerializeToString(profile->abGroup);
    request->equipmentByHeroes = HeroStructure::AsHeroEquipmentStructs(profile->GetHeroes());
    const auto firstHero = profile->GetHeroStructure(FIRST_HERO);
    // A missing list differs from an empty one: an empty list is cloned as it is, while a missing
    // list or hero is replaced by the empty equipment. The deep clone keeps later dressing out of
    // the request.
    const bool dressed = firstHero && !(firstHero->equipment == nullptr);
    request->equipment =
        dressed ? EquipmentItem::DeepClone(firstHero->equipment) : Dao::UserProfileDao::NewEmptyEquipment();
    request->sentFromBackground = sentFromBackground;
    request->currentHeroId = ChosenHero();
    request->appsFlyerId = Services::AttributionBehaviour::AttributionId;
    return request;
}

int32_t CheckInController::ChosenHero() const {
    const auto* chosen = profile->GetHeroResource();  // also one that he doesn't own yet
    return chosen ? chosen->id : profile->GetCurrentHeroId();
}

Shared<PlayerPrefsRecord> CheckInController::Prefs() {
    const auto prefs = makeShared<PlayerPrefsRecord>();
    prefs->lang = Runtime::Localisation::language();
    return prefs;
}

void CheckInController::HandleResponse(const Shared<BasicCommand>& command, const CheckInRequest& sent,
                                       const SuccessCallback& onSuccess, const ErrorCallback& onError) {
    const auto response = command.as<CheckInResponse>();
    if (response) {
        // The server's profile counts even where the request failed.
        if (response->userProfile) ApplyProfile(response->userProfile, sent);
        // A refused check-in doesn't get in here, so its runs stay in the table for the next one.
        if (response->IsOk()) {
            Get<Dao::ChapterRunDao>()->OnSync(sent.runs);
            Get<Model::ServerTimeSynchronization>()->Init(response->serverTime);
            Get<BattlePassController>()->InitBattlePass(response->battlePass);
            onSuccess(response);
            return;
        }
    }
    // Reached by a check-in response that isn't ok and by an error response. Anything else is
    // dropped without calling either callback.
    const auto failed = command.as<AbstractResponse>();
    if (!failed || (!response && !command.as<ErrorResponse>())) return;
    logError(*failed);
    onError(failed);
}

void CheckInController::ApplyProfile(const Shared<UserProfileStructure>& answered, const CheckInRequest& sent) {
    // The choice and the outfits are read before `OnSync` takes over the server's profile, because
    // the answer describes the moment of sending. If hero 1 was sent and the player has since
    // chosen 2, `sameHeroes` is false and 2 is put back below.
    const int32_t hero = ChosenHero();
    const auto outfits = HeroStructure::AsHeroEquipmentStructs(profile->GetHeroes());
    const bool sameHeroes =
        hero == sent.currentHeroId && std::ranges::equal(outfits, sent.equipmentByHeroes, sameOutfit);
    // A saved run goes on with the energy that was spent on it.
    const bool syncEnergy = Get<Dao::SavePointDao>()->RowCount() == 0;
    Get<EnergyAccount>()->OnSync(*answered, syncEnergy);
    Get<Dao::UserProfileDao>()->OnSync(answered, false);  // the player has his energy by now
    if (!sameHeroes) {  // the player has chosen or dressed one while the answer was on its way
        // Has to follow `OnSync`, or the sync could undo it. `Persist` then saves the restored
        // choice, and the next check-in tells the server.
        Rewards::Dress(profile->GetHeroes(), profile->GetBackpack(), outfits);
        profile->SetCurrentHero(hero);
        Get<Dao::UserProfileDao>()->Persist();
    }
    if (auto* tests = GameRegister::Find<Services::AB::ABTestService>()) tests->OnSync();
}

void CheckInController::BackgroundSyncProgress(SuccessCallback onSuccess) {
    SendRequest(
        false,
        [this, onSuccess](const Shared<CheckInResponse>& response) {
            // This request may be carrying the initial check-in, and the member is still set while
            // the callback runs. The signal is left out then; `onSuccess` is called either way.
            if (!initialCheckIn) {
                MobileLogger::log("Successfully synced progress", true);
                OnProfileSynced.raise(false, false);
            }
            onSuccess(response);
        },
        {}, {}, true);
}

void CheckInController::SyncIfNeedAndThen(Runtime::Action<> onSuccess, NetworkErrorCallback onError,
                                          bool changingEquipmentMatters, bool switchingHeroMatters) {
    // With nothing new, `onSuccess` runs inside this call and no request is made; otherwise it
    // waits for the answer. A refusal is turned into its error code, so callers handle it like a
    // network error.
    if (!ShouldSync(changingEquipmentMatters, switchingHeroMatters)) return onSuccess();
    SendRequest(
        false, [onSuccess](const Shared<CheckInResponse>&) { onSuccess(); },
        [onError](const Shared<AbstractResponse>& response) {
            onError(response ? response->ErrEnum() : ErrorEnum::ERROR);
        },
        onError, false);
}

bool CheckInController::ShouldSync(bool changingEquipmentMatters, bool switchingHeroMatters) {
    if (Get<Dao::ChapterRunDao>()->RowCount() > 0) return true;
    if (Get<Services::FastBattle::FastBattleService>()->isLootOnItsWay) return true;  // or it would count twice
    if (changingEquipmentMatters && HasEquipmentChanged()) return true;
    return switchingHeroMatters &&
           Get<Dao::UserProfileDao>()->LastSyncStruct()->currentHeroId != profile->GetCurrentHeroId();
}

bool CheckInController::HasEquipmentChanged() {
    const auto& heroes = Get<Dao::UserProfileDao>()->LastSyncStruct()->heroes;
    // An empty last sync counts as changed. The ids are compared first because the check below
    // looks up each synced hero in the profile by id and dereferences what it finds.
    if (heroes.empty() || sortedIds(heroes) != sortedIds(profile->GetHeroes())) return true;
    return !std::ranges::all_of(heroes, [this](const auto& hero) {
        return sameItems(hero->equipment, profile->GetHeroStructure(hero->id)->equipment);
    });
}

void CheckInController::SendInitialCheckIn(SuccessCallback callback) {
    // A second call while one is pending is dropped along with its callback. The member is set
    // before sending, since the callbacks need a shared owner and other check-ins look here for
    // one to join.
    if (initialCheckIn) return MobileLogger::logWarning("Repeated call of DoInitialCheckIn", true);
    initialCheckIn = std::make_shared<InitialCheckIn>(*this, std::move(callback));
    initialCheckIn->SendRequest();
}

void CheckInController::OnPlayerPrefsChange() {
    const auto request = makeShared<PlayerPrefsRequest>();
    request->prefs = Prefs();
    mainConnection->SendMessage(request);
}

}  // namespace Korvath::Network::Controllers
