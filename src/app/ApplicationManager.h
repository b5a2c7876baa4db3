#pragma once

#include "runtime/base/Names.h"
#include "runtime/scene/Component.h"

namespace Korvath {

namespace Common {
class TickEngine;
}
namespace Utils {
class ObjectPool;
class SpritesStore;
}  // namespace Utils
namespace Services {
class PostInitializeService;
}
namespace GUI {
class LoadingScreen;
class MainMenu;
}  // namespace GUI
namespace GUI::Intro {
class IntroBehaviour;
}
namespace GUI::Common {
class BuyItemPopup;
class LevelUpPopup;
}  // namespace GUI::Common
namespace GUI::Main {
class CoinsPurchaseBox;
}
namespace GUI::Popup {
class MessageBoxBehaviour;
class PopupMessageBehaviour;
}  // namespace GUI::Popup

// Brings the game up, step by step, and begins the session. The steps and their order stand in the source file.
class ApplicationManager : public Runtime::Component {
public:
    // True once the session has begun.
    bool IsInitialized() const { return initialized; }
    // Steps of the start-up.
    void InitResourceManager();
    void InitConfigs();

    void describe(Runtime::Fields& fields) override;
    void onCreated() override;
    void onEnabled() override;
    void onStarted() override;
    void onFrame() override;
    void onAppPaused(bool paused) override;

private:
    struct Step {
        const char* name;
        void (*run)(ApplicationManager& app);
    };
    static const Step START_UP[];

    void InitDialogs();
    void InitProfileFollowers();
    void DoStart();

    Runtime::Ref<Utils::SpritesStore> spritesStore;
    Runtime::Ref<GUI::Popup::MessageBoxBehaviour> msgBox;
    Runtime::Ref<Runtime::SceneObject> loadingPopup;
    Runtime::Ref<GUI::Popup::PopupMessageBehaviour> messages;
    Runtime::Ref<GUI::Intro::IntroBehaviour> intro;
    Runtime::Ref<GUI::LoadingScreen> loadingScreen;
    Runtime::Ref<Runtime::Light> menuCharacterLight;
    Runtime::Ref<Utils::ObjectPool> damageContainersPool;
    Runtime::Ref<GUI::MainMenu> mainMenu;
    Runtime::Ref<Runtime::Joystick> joystick;
    Runtime::Ref<GUI::Common::LevelUpPopup> lvlUpPopup;
    Runtime::Ref<GUI::Common::BuyItemPopup> buyItemPopup;
    Runtime::Ref<GUI::Main::CoinsPurchaseBox> coinsPurchaseBox;

    Common::TickEngine* tickEngine = nullptr;
    Services::PostInitializeService* postInitializeService = nullptr;
    bool initialized = false;
};

}  // namespace Korvath
