/*
 * Copies the server's settings from a handshake into the game settings, stores them and then tells
 * the listeners. The order matters: the old boost flag is read before it is overwritten, and the
 * signal comes last, so listeners find the new values in place.
 */
#include "features/controllers/HandshakeController.h"

#include "features/SettingsTable.h"
#include "features/dao/GameSettingsDao.h"
#include "network/MainConnection.h"
#include "runtime/base/Console.h"
#include "runtime/system/App.h"

namespace Korvath::Network::Controllers {

using Generated::Korvath::Messages::Server::HandshakeNotification;
using Settings::GameSettings;

void HandshakeController::Init() {
    mainConnection->AddListener<HandshakeNotification>({this, &HandshakeController::HandleNotification});
}

void HandshakeController::HandleNotification(const Shared<BasicCommand>& command) {
    const auto handshake = command.as<HandshakeNotification>();
    if (!handshake) return;
    const bool lootWasBoosted = GameSettings::ChapterLootBoosted;
    // Each setting is paired with a member of the handshake, and its unit converts the received
    // value before it is assigned.
    eachServerSetting([&](auto& setting, auto, auto member, auto unit) { setting = unit.taken((*handshake).*member); });
    GameSettings::SetNetIncomeCoeffAsString(handshake->netIncomeCoeff);
    takeOneGameExp(handshake->oneGameExp);
    GameSettings::LastSessionHandshake = handshake;

    const auto log = [this](std::string_view what, const auto& value) {
        Runtime::Console::info("{0} HandleNotification : {1}={2}", Runtime::typeNameOf(*this), what, value);
    };
    log("dayFirstShowPremium", handshake->dayFirstShowPremium);
    log("registrationDate", handshake->registrationDate);
    log("newOffersList", handshake->newOffersList);
    log("gameStartBoosted", handshake->gameStartBoosted);

    Get<Dao::GameSettingsDao>()->StoreGameSettings();
    // The second argument is true only if the boost flag flipped: false to true or true to false,
    // but not true to true.
    OnConfigurationReceived.raise(*handshake, GameSettings::ChapterLootBoosted != lootWasBoosted);
    if (Runtime::Application::developmentBuild())
        Runtime::Console::info("HANDSHAKE COMPLETED: " + handshake->ToString());
}

}  // namespace Korvath::Network::Controllers
