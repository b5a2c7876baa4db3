/*
 * Times the shop in two ways: building it anew through Init, and a plain frame while it stands
 * open. Both begin with OpenBank, which boots the program, gets the tutorials out of the way, goes
 * to the bank screen and hands it a starter offer and three special ones. The menus are found
 * through the registry, so they can be used once the boot scene has made them.
 */
#include <benchmark/benchmark.h>

#include "data/ServerTimeSynchronization.h"
#include "data/UserProfile.h"
#include "gui/bank/BankMenu.h"
#include "gui/menu/GuiInstructorController.h"
#include "gui/menu/MainMenu.h"
#include "protocol/Items.h"
#include "protocol/Shop.h"
#include "runtime/system/Preferences.h"
#include "runtime/system/Probe.h"
#include "services/GameRegister.h"
#include "services/GameSettings.h"
#include "windows/AppMenu.h"

namespace {

using namespace Generated::Korvath::Messages::Structures;
using Korvath::GameRegister;
using Korvath::makeShared;
using Korvath::GUI::Helpers::GuiInstructorController;

// The shop with everything on its shelves; nothing is drawn.
class OpenBank {
public:
    OpenBank() : probe(options()) {
        // This and the two preferences are set before the first frame, so that neither the ping
        // nor a tutorial gets going.
        Korvath::Settings::GameSettings::ServerPingEnabled = false;
        Runtime::Preferences::set(GuiInstructorController::EQUIP_TUTORIAL_PASSED, 1);
        Runtime::Preferences::set(GuiInstructorController::TALENTS_TUTORIAL_PASSED, 1);
        probe.step();
        auto& profile = *GameRegister::Get<Korvath::Model::UserProfile>();
        // The level and the ring come after the first frame and before the longer run, in which
        // the menus can react to them.
        profile.SetLevel(5);
        profile.AddBackpack(
            makeShared<Generated::Korvath::Model::EquipmentItem>(Korvath::Common::CurrencyType::BULL_RING, int16_t{1}));
        probe.run(2);
        // The bank is brought up before it gets its offers, and the run at the end gives it time
        // to lay them out.
        menu().GoToScreen(Korvath::GUI::MainMenu::MainMenuScreenIndex::BANK, true);
        bank().InitStarterOfferResource(offer("qel.bundle.starter.1", "CASH:1.99"));
        const auto offers = makeShared<SpecialOffersStructure>();
        // The latest time the field can hold, so the offers do not expire during the benchmark.
        offers->expireTime = std::numeric_limits<int32_t>::max();
        for (const char* key : {"qel.offer.a.1", "qel.offer.b.1", "qel.offer.c.1"})
            offers->offers.push_back(offer(key, "ADVERTISING:1"));
        bank().InitSpecialOfferSection(offers);
        probe.run(1);
    }
    static Korvath::GUI::MainMenu& menu() { return *GameRegister::Get<Korvath::GUI::AppMenu>()->mainMenu; }
    static Korvath::GUI::Bank::BankMenu& bank() { return *menu().bankMenu; }

    Runtime::Probe probe;

private:
    // Static, because it is called while the object is still being constructed.
    static Runtime::Options options() {
        Runtime::Options options;
        options.assets = KORVATH_ASSETS;
        options.scene = "boot";
        return options;
    }
    // The offers differ just in key and price; their contents are the same, so they should cost
    // about the same to build.
    static Korvath::Shared<OfferStructure> offer(const char* key, const char* price) {
        const auto offer = makeShared<OfferStructure>();
        offer->paymentKey = std::string(key);
        offer->nameKey = std::string("OfferGear");
        // One string lists three contents, parted by semicolons: credits, a weapon with its
        // chances, and energy.
        offer->paymentParams = std::string("CREDITS:300; RANDOM_WEAPON:{chances:[RARE:100]}; ENERGY:20");
        offer->priceString = std::string(price);
        offer->isActive = true;
        return offer;
    }
};

// After each purchase and each sync.
void rebuildTheBank(benchmark::State& state) {
    OpenBank open;
    // The bank is already filled when Init is called, so replacing the old contents is part of the
    // time.
    for (auto _ : state) OpenBank::bank().Init();
}
BENCHMARK(rebuildTheBank)->Unit(benchmark::kMicrosecond);

void watchTheBank(benchmark::State& state) {
    OpenBank open;
    // Nothing is changed between frames, which makes this the standing cost of an open shop.
    for (auto _ : state) open.probe.step();
}
BENCHMARK(watchTheBank)->Unit(benchmark::kMicrosecond);

}  // namespace
