/*
 * Takes the account found by the platform's sign-in through two requests: the first asks which
 * profile the account has, the second links one. An account without a profile gets the current one
 * at once; otherwise a message box comes first, and its action links the account's own profile.
 * The credentials and the received profile are kept in members between the answers, and only a
 * successful link stores anything. If the linked profile is another one, the game is moved over to
 * it before the credentials are saved.
 */
#include "app/SignInController.h"

#include "app/PostInitializeService.h"
#include "common/MobileLogger.h"
#include "data/SceneData.h"
#include "data/UserProfile.h"
#include "features/dao/UserProfileDao.h"
#include "features/rewards/BattlePassController.h"
#include "gui/battle/SceneMenu.h"
#include "gui/menu/GuiInstructorController.h"
#include "gui/menu/MainMenu.h"
#include "gui/menu/MapMenu.h"
#include "network/MainConnection.h"
#include "protocol/Profile.h"
#include "protocol/Session.h"
#include "runtime/base/Guard.h"
#include "runtime/base/Text.h"
#include "runtime/system/Preferences.h"
#include "runtime/widgets/Localisation.h"
#include "services/GameRegister.h"
#include "windows/AppMenu.h"
#include "windows/MessageBox.h"

namespace Korvath::Depend {

using Generated::Korvath::Messages::Client::GetProfileRequest;
using Generated::Korvath::Messages::Client::LinkProfileRequest;

namespace {

template <class Request>
Shared<Request> RequestOf(const PlatformCredentials& account) {
    auto request = makeShared<Request>();
    request->platformId = account.platformId;
    request->platformUserId = account.login;
    request->platformToken = account.authKey;
    return request;
}

// An error in place of the answer leaves everything as it was, and nobody needs to know.
template <class Response>
void AskQuietly(const Shared<Network::BasicCommand>& request, std::function<void(const Response&)> onAnswer) {
    // The callback is copied into the closure because the answer comes after this function has
    // returned. An answer of another type gives null in the cast and is dropped.
    const auto take = [onAnswer](const Shared<Network::BasicCommand>& command) {
        if (const auto response = command.as<Response>()) onAnswer(*response);
    };
    GameRegister::Get<Network::MainConnection>()->SendMessage(request, take, {});
}

}  // namespace

void SignInController::OnCredentialsChanged(const PlatformCredentials& found) {
    // Kept because Link needs them once the profile has been answered, and LinkProfileResponse
    // saves them after that.
    signInCredentials = found;
    // Cleared so that a profile from an earlier sign-in can't be taken for this account's when the
    // link is answered.
    newProfile = nullptr;
    const auto request = RequestOf<GetProfileRequest>(found);
    request->sentFromBackground = true;
    AskQuietly<GetProfileResponse>(request, [this](const auto& response) { OnProfile(response); });
    Quorvane::Logging::MobileLogger::logWarning("Should change current credentials to " + found.ToString(), true);
}

void SignInController::OnProfile(const GetProfileResponse& response) {
    if (!response.IsOk()) return;
    newProfile = response.profileStructure;
    // Null means that the account has no profile yet. Nothing can be overwritten then, so the
    // player isn't asked.
    if (!newProfile) return Link(GameRegister::Get<Model::UserProfile>()->GetId());
    using Runtime::Localisation::translate;
    auto& box = *GameRegister::Get<GUI::Popup::MessageBox>();
    // The id is captured by value, since another sign-in may replace newProfile while the box is
    // open.
    box.Show(translate("AccountAlreadyExists"),
             Runtime::format(translate("AccountAlreadyExistsDescription"), newProfile->level),
             [this, id = newProfile->id] { Link(id); });
    box.DisableCloseByBackground();
    box.DisableCloseByBackKey();
}

void SignInController::Link(int32_t profileId) {
    const auto request = RequestOf<LinkProfileRequest>(signInCredentials);
    request->linkProfileId = profileId;
    AskQuietly<LinkResponse>(request, [this](const auto& response) { LinkProfileResponse(response); });
}

// What the change of the profile sends waits for this answer's end, and so goes out in the new name.
void SignInController::LinkProfileResponse(const LinkResponse& response) {
    if (!response.IsOk() || response.token.empty()) return;
    // If the account already has the current profile, say 42 on both sides, only the credentials
    // and the token change. The same goes for an account that had none.
    if (newProfile && newProfile->id != GameRegister::Get<Model::UserProfile>()->GetId())
        Runtime::guarded([this] { HandleLinkedProfileChange(); });
    // The credentials and the token are stored before the last two calls: RefreshSettingsMenu
    // shows the platform's login, and the authenticator is set up anew for the new account.
    GameRegister::platformDependent->SaveCredentials(signInCredentials);
    Runtime::Preferences::set("auth.user.token", std::string_view(response.token));
    Runtime::Preferences::save();
    GameRegister::Get<Network::MainConnection>()->InitializeAuthenticator();
    GameRegister::Get<Services::PostInitializeService>()->RefreshSettingsMenu();
}

void SignInController::HandleLinkedProfileChange() {
    // Taken before OnSync, which brings in the other profile; whether a run must be left depends
    // on the state before that.
    const auto run = GameRegister::Get<Model::UserProfile>()->GetSceneData();
    GameRegister::Get<Dao::UserProfileDao>()->OnSync(newProfile, true);
    GameRegister::Get<Services::PostInitializeService>()->OnProfileSyncedWithServer(true, true);
    const bool playing = run && !run->AtMainMenu();
    // The chapter is restored once on either path: during a run it is handed to QuitToMainMenu as
    // its callback, and in the main menu it is called directly at the end.
    if (playing) GameRegister::Get<GUI::AppMenu>()->sceneMenu()->QuitToMainMenu(RestoreChapter);
    GameRegister::Get<GUI::Helpers::GuiInstructorController>()->FinishTutorial();
    GameRegister::Get<Network::Controllers::BattlePassController>()->RefreshBattlePassInfo();
    if (!playing) RestoreChapter();
}

void SignInController::RestoreChapter() {
    GameRegister::Get<GUI::AppMenu>()->mainMenu->mapMenu->RestoreChapterOnReinstall(true);
}

}  // namespace Korvath::Depend
