/*
 * Tells the GameRegister how to make the services. While static objects are initialised, the
 * constant at the end stores the build function and four factories; no service is made at that
 * point. When buildServices runs later, it chooses the platform if there is none and then asks the
 * register for each listed service in turn. Services outside the list, such as SavePointService,
 * wait for their first use.
 */
#include "app/StatisticEventService.h"
#include "app/TickEngine.h"
#include "data/CurrencyRegister.h"
#include "data/ResourceManager.h"
#include "data/ServerTimeSynchronization.h"
#include "data/UserProfile.h"
#include "features/ab/ABTestService.h"
#include "features/dao/ChapterRunDao.h"
#include "features/dao/SavePointDao.h"
#include "features/dao/UserProfileDao.h"
#include "features/economy/ProductReceivingService.h"
#include "features/equipment/FuseEquipmentController.h"
#include "features/run/Boosters.h"
#include "features/run/SavePointService.h"
#include "game/run/GameContext.h"
#include "game/run/SceneObjects.h"
#include "network/MainConnection.h"
#include "platform/AndroidPlatform.h"
#include "scene/controls/TargetMarker.h"
#include "services/GameRegister.h"
#include "windows/AppMenu.h"
#include "windows/DisplayWindowManager.h"
#include "windows/Intro.h"
#include "windows/LoadingPopup.h"
#include "windows/MessageBox.h"
#include "windows/PopupMessage.h"

namespace Korvath {

namespace {

// A fold over the comma operator evaluates from left to right, so the order of the template
// arguments is the order in which the services are requested.
template <class... Service>
void build() {
    (GameRegister::Get<Service>(), ...);
}

// The register shares ownership of the platform, while platformDependent is a plain pointer that
// owns nothing and is valid only as long as the object lives.
void SelectPlatformDependent() {
    const auto platform = std::make_shared<Depend::AndroidPlatform>();
    GameRegister::Set(platform);
    GameRegister::platformDependent = platform.get();
}

// In their fixed order.
void buildServices() {
    // A platform that was set beforehand is kept. This comes first so that the services built
    // below already find one.
    if (!GameRegister::platformDependent) SelectPlatformDependent();
    // The order is part of the behaviour: UserProfileDao, for one, stands before UserProfile,
    // whose factory calls it.
    build<Model::ServerTimeSynchronization,               //
          Model::CurrencyRegister,                        //
          GUI::Intro::Intro,                              //
          GUI::Popup::PopupMessage,                       //
          Common::TickEngine,                             //
          GUI::Popup::MessageBox,                         //
          GUI::Popup::LoadingPopup,                       //
          Resources::ResourceManager,                     //
          Dao::ChapterRunDao,                             //
          Dao::UserProfileDao,                            //
          Dao::SavePointDao,                              //
          Model::UserProfile,                             //
          Network::MainConnection,                        //
          GUI::AppMenu,                                   //
          GUI::Common::DisplayWindowManager,              //
          Scene::SceneObjects,                            //
          Game::GameContext,                              //
          Network::Controllers::FuseEquipmentController,  //
          GUI::Bank::ProductReceivingService,             //
          Services::Boosters::BoosterService,             //
          Controls::Scan::TargetMarker,                   //
          Services::StatisticEventService>();
}

// The value itself means nothing; its initialiser does the registering, which works only if this
// object file is linked into the program.
const bool registered = [] {
    GameRegister::buildServices = buildServices;
    // These take more than a constructor.
    GameRegister::AddFactory<Model::UserProfile>(
        [] { return GameRegister::Get<Dao::UserProfileDao>()->CreateProfile(); });
    GameRegister::AddFactory<Network::MainConnection>(Network::MainConnectionFactory::createConnection);
    // OnAppInit runs before the service is handed out, so whoever asks for it first already gets
    // an initialised one.
    GameRegister::AddFactory<Services::SavePointService>([] {
        auto service = std::make_shared<Services::SavePointService>();
        service->OnAppInit();
        return service;
    });
    // Get on this service ends in an exception as long as this factory is in force, so callers
    // look it up with Find or in the scene and test for null.
    GameRegister::AddFactory<Services::AB::ABTestService>([]() -> std::shared_ptr<Services::AB::ABTestService> {
        throw Runtime::ArgumentError("ABTestService is not registered");
    });
    return true;
}();

}  // namespace

}  // namespace Korvath
