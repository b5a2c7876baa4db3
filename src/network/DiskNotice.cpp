/*
 * Tells the player when the game's data folders no longer take a file. ShowIfFull and Suspect just
 * set the time due; Tick shows the notice when that time has come, nothing covers the screen and a
 * fresh trial write still fails. ShowIfFull tries the folders at once, while Suspect leaves that
 * to Tick.
 */
#include "network/DiskNotice.h"

#include <algorithm>
#include <optional>

#include "data/SceneData.h"
#include "data/UserProfile.h"
#include "runtime/base/Error.h"
#include "runtime/base/Files.h"
#include "runtime/base/Text.h"
#include "runtime/base/Time.h"
#include "runtime/scene/Scene.h"
#include "runtime/system/Device.h"
#include "runtime/widgets/Localisation.h"
#include "services/GameRegister.h"
#include "windows/LoadingScreen.h"
#include "windows/MessageBox.h"
#include "windows/PopupMessage.h"

namespace Korvath::Network {

namespace Files = Runtime::Files;
using GUI::Popup::MessageBox;
using Runtime::Localisation::translate;

namespace {

// Seconds. Soon is late enough for who has tapped Play to be behind the loading screen.
constexpr float SOON = 1, LINE_TIME = 5, REMINDER_INTERVAL = 60;
constexpr size_t USUAL_FILE = 64 * 1024;  // more than a player's tables take

// Any FileError from making the folder or writing 65,536 bytes counts as full, whatever its cause.
bool TakesFiles(const std::filesystem::path& folder) {
    const auto trial = folder / "disk-trial";
    try {
        Files::makeFolders(folder);
        Files::replace(trial, std::string(USUAL_FILE, ' '));
    } catch (const Runtime::FileError&) {
        return false;
    }
    std::error_code ignored;
    // With the error code a failed removal doesn't throw, and the next trial replaces the file.
    std::filesystem::remove(trial, ignored);
    return true;
}

std::optional<std::filesystem::path> FullFolder() {
    const auto own = Runtime::Device::dataFolder(), tables = own / "korv-db", ofServer = own / "server";
    for (const auto& folder : {own, tables})
        if (!TakesFiles(folder)) return folder;
    // Tried only if it exists, because TakesFiles would create it.
    if (Files::exists(ofServer) && !TakesFiles(ofServer)) return ofServer;
    return std::nullopt;
}

// A fight goes on meanwhile, so it gets a line in place of a dialog.
void Show(const std::string& text) {
    if (GameRegister::Get<Model::UserProfile>()->GetSceneData()->AtMainMenu())
        GameRegister::Get<MessageBox>()->Show(translate("Attention"), text);
    else
        GameRegister::Get<GUI::Popup::PopupMessage>()->ShowStaticTextAtBottom(text, GUI::Popup::MessageColor::Red,
                                                                              LINE_TIME, GUI::Popup::Ends::ByItself);
}

}  // namespace

bool DiskNotice::ShowIfFull() {
    if (!FullFolder()) return false;
    // The earlier time wins: at 20 s, a notice due at 70 moves to 21, so the reminder interval
    // doesn't hold it back.
    due = std::min(due, Runtime::Time::realTime() + SOON);
    return true;
}

void DiskNotice::Suspect() {
    // After a notice at 20 s, a suspicion at 30 waits until 80, and one at 90 until 91. A time
    // already set stays.
    if (due == NEVER) due = std::max(Runtime::Time::realTime() + SOON, nextReminder);
}

void DiskNotice::Tick(float) {
    const float now = Runtime::Time::realTime();
    // due is kept while a box is open, so the notice is put off and not lost.
    if (now < due || GameRegister::Get<MessageBox>()->IsShowed()) return;
    if (const auto* loading = Runtime::Scene::one<GUI::LoadingScreen>(); loading && loading->IsShowed()) return;
    // Cleared before the trial, so a folder that has room again ends the matter without a notice.
    due = NEVER;
    const auto folder = FullFolder();
    if (!folder) return;
    nextReminder = now + REMINDER_INTERVAL;
    Show(Runtime::format(translate("DiskFull"), folder->string()));
}

}  // namespace Korvath::Network
