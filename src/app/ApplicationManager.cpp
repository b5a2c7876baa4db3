#include "app/ApplicationManager.h"

#include "app/DebugUtils.h"
#include "app/GameRegister.h"
#include "app/GameSettings.h"
#include "app/TickEngine.h"
#include "app/UserSettings.h"
#include "common/MobileLogger.h"
#include "data/DataProvider.h"
#include "runtime/App.h"
#include "runtime/Console.h"
#include "runtime/Factory.h"
#include "runtime/Fields.h"
#include "runtime/World.h"

namespace Korvath {

static const Runtime::Registered<Runtime::Component(), ApplicationManager> registered;

// After the last scene object is gone; the log file last, since all the others may write to it.
static const Runtime::OnClear endOfRun([] {
    GameRegister::reset();
    Settings::GameSettings::reset();
    Utils::DebugUtils::reset();
    Quorvane::Logging::MobileLogger::close();
});

struct ApplicationManager::Step {
    const char* name;
    void (ApplicationManager::*run)();
};

// Later steps rely on earlier ones: see docs/start-up.md before you move one.
const ApplicationManager::Step ApplicationManager::START_UP[] = {
    {"run in background", &ApplicationManager::RunInBackground},
    {"login", &ApplicationManager::SetLogin},
    {"bug reports", &ApplicationManager::InitBugReports},
    {"design data", &ApplicationManager::LoadDesignData},
    {"ticks", &ApplicationManager::InitTicks},
    {"cinematic mode", &ApplicationManager::LeaveCinematicMode},
};

void ApplicationManager::describe(Runtime::Fields&) {}

void ApplicationManager::onEnabled() {
    for (const Step& step : START_UP) {
        try {
            (this->*step.run)();
        } catch (const std::exception& error) {
            Runtime::Console::exception(error);
            Runtime::Console::error(std::string("The game can't start: its step \"") + step.name + "\" failed.");
            Runtime::Application::quit(1);
            setEnabled(false);
            return;
        }
    }
}

void ApplicationManager::RunInBackground() { Runtime::Application::setRunInBackground(true); }

void ApplicationManager::SetLogin() { Settings::GameSettings::login = Settings::UserSettings::GetPlatformID(); }

void ApplicationManager::InitBugReports() { Utils::DebugUtils::Initialize(Runtime::Application::inEditor()); }

void ApplicationManager::LoadDesignData() { DataProvider::Instance()->LoadDataFromFiles(); }

void ApplicationManager::InitTicks() { tickEngine = GameRegister::Get<Common::TickEngine>(); }

void ApplicationManager::LeaveCinematicMode() { Settings::GameSettings::isCinematicMode = false; }

void ApplicationManager::onStarted() { DoStart(); }

void ApplicationManager::DoStart() { InitializeBeforeConnecting(); }

void ApplicationManager::InitializeBeforeConnecting() { initialized = true; }

void ApplicationManager::onFrame() {}

}  // namespace Korvath
