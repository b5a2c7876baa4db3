/*
 * Fills the bank's shelves, the special offers and the chest window with prepared data and checks
 * what they show. Products are looked up by key and changed in place, and offers are made by hand;
 * the bank sees a change after Init(), Refresh() or one of its calls for a single section. Profile
 * data such as the time of the next free chest is read, changed and set back before the bank is
 * refreshed. Labels that count down need probe->run() to move on.
 */
#include "../equipment/WardrobeTest.h"
#include "data/Products.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "data/ServerTimeSynchronization.h"
#include "features/economy/ProductFamilies.h"
#include "gui/bank/BankMenu.h"
#include "gui/bank/OffersPopup.h"
#include "gui/bank/OpenChestWindow.h"
#include "gui/bank/SimpleBankMenu.h"
#include "protocol/Awards.h"
#include "protocol/Shop.h"
#include "runtime/widgets/Localisation.h"

namespace {

using namespace Generated::Korvath::Messages::Structures;
using Korvath::makeShared;
using Korvath::Shared;
using Korvath::GUI::Bank::FindProduct;
using Korvath::GUI::Bank::Product;

// What the bank shows, without a server.
struct Shelves : WardrobeTest {
    static inline const std::string LIST = "Menu/Tabs/Bank/Content/List/Shelves/";

    Shelves() {
        profile().AddBackpack(item(Korvath::Common::CurrencyType::BULL_RING, 1));  // chests are for those who own gear
        menu().GoToScreen(Korvath::GUI::MainMenu::MainMenuScreenIndex::BANK, true);
        probe->run(0.1f);
    }
    static Korvath::GUI::Bank::BankMenu& bank() { return *menu().bankMenu; }
    size_t goods(const std::string& shelf) const { return probe->object(LIST + shelf + "/Cells")->children().size(); }
    // The product keeps a sorted list made from its price string, so this has to be reset after
    // the string has changed, or the old prices would still count.
    static void price(const char* key, const char* text) {
        FindProduct(key)->priceString = std::string(text);
        FindProduct(key)->ResetSortedPricesByPriority();
    }
    // Makes an active offer from strings as the server would send them. The key serves as the name
    // too, and a test may pass gifts that can't be read.
    static Shared<OfferStructure> offer(const char* key, const char* gives, const char* price) {
        const auto offer = makeShared<OfferStructure>();
        offer->paymentKey = std::string(key);
        offer->nameKey = std::string(key);
        offer->paymentParams = std::string(gives);
        offer->priceString = std::string(price);
        offer->isActive = true;
        return offer;
    }
};

// Spoils five products in different ways and expects each to vanish alone, while the shelves keep
// their other goods.
TEST_F(Shelves, GoWithoutWhatCantBeShown) {
    const size_t coins = goods("Coins"), crystals = goods("Crystals"), runes = goods("Runes");
    EXPECT_TRUE(shown(LIST + "Chests/Epic"));
    // An amount that is no number spoils the price here, and a missing amount spoils the gifts of
    // the next ones. Both hit the coins, which is why that shelf loses two.
    price("coins.growing.2", "CREDITS:many");
    // The epic chest is left with a video as its sole price and is then not shown at all.
    price("chest.epic.1", "ADVERTISING:1");
    FindProduct("coins.growing.3")->paymentParams = std::string("COINS");
    FindProduct("qel.credits.3")->paymentParams = std::string("CREDITS");
    FindProduct("reroll.runes.5")->paymentParams = std::string("");
    // The bank is filled four times, yet each bad product may be logged once, as the count at the
    // end checks.
    for (int i = 0; i < 4; ++i) bank().Init();
    probe->step();
    EXPECT_EQ(goods("Coins"), coins - 2);
    EXPECT_TRUE(shown(LIST + "Coins"));
    EXPECT_GT(probe->object(LIST + "Coins/Cells/Coins")->localPosition().x, -519) << "each stands on its shelf";
    EXPECT_EQ(goods("Crystals"), crystals - 1);
    EXPECT_EQ(goods("Runes"), runes - 1);
    EXPECT_FALSE(shown(LIST + "Chests/Epic"));
    EXPECT_TRUE(shown(LIST + "Chests/Gold"));
    for (const char* key : {"coins.growing.2", "coins.growing.3", "chest.epic.1", "qel.credits.3", "reroll.runes.5"})
        EXPECT_EQ(lines(std::string("The bank can't show ") + key + ":"), 1) << key;
}

TEST_F(Shelves, PromiseMoreCoinsWhileAChapterFollows) {
    // The chapter of the last scene is the last there is. One before it the promise of more coins
    // shows; at the last one nothing follows, so it goes.
    const int32_t last = the<Korvath::Resources::ResourceManager>().GetScenes().back()->chapterNumber;
    for (const auto& [chapter, promise] : {std::pair(last - 1, true), std::pair(last, false)}) {
        profile().SetCurrentChapter(chapter);
        bank().Init();
        EXPECT_EQ(shown(LIST + "Coins/Foot/Soon"), promise) << chapter;
    }
}

// Sends the shelf a good offer, none, one with a foreign key and one that can't be read. The shelf
// follows the first and the last of them; the two between change nothing.
TEST_F(Shelves, ABadStarterOfferClosesItsShelfAlone) {
    const size_t crystals = goods("Crystals");
    bank().InitStarterOfferResource(offer("qel.bundle.starter.2", "CREDITS:5; ENERGY:2", ""));
    EXPECT_TRUE(shown(LIST + "Starter"));
    EXPECT_EQ(text(LIST + "Starter/Title"), say("{OthersStarterPackTitle|2}"));
    // The contents are written from the gifts in their order, CREDITS:5 becoming the crystals'
    // name with X5.
    EXPECT_EQ(text(LIST + "Starter/Contents"), say("{Contains} <b>{CREDITS} X5, {ENERGY} X2</b>"));
    EXPECT_EQ(text(LIST + "Starter/Sale/Text"), "4x");
    bank().InitStarterOfferResource(nullptr);
    bank().InitStarterOfferResource(offer("qel.bundle.moon", "CREDITS:5", ""));
    EXPECT_TRUE(shown(LIST + "Starter")) << "the one before stays";
    // The key fits but the amount is missing, so the shelf closes instead of keeping the older
    // offer.
    bank().InitStarterOfferResource(offer("qel.bundle.starter.2", "CREDITS", ""));
    EXPECT_FALSE(shown(LIST + "Starter"));
    // The other shelves have to be just as they were, crystals included, though the bad offer held
    // credits.
    EXPECT_EQ(goods("Crystals"), crystals);
    for (const char* other : {"Chests", "Crystals", "Coins", "Runes"}) EXPECT_TRUE(shown(LIST + other)) << other;
}

TEST_F(Shelves, SpecialOffersCountDownAndGo) {
    const auto offers = makeShared<SpecialOffersStructure>();
    const auto now = Korvath::GameRegister::Get<Korvath::Model::ServerTimeSynchronization>()->GetCurrentServerTime();
    // With 90 seconds left the label starts in minutes, changes to seconds and then runs out, all
    // within two looks.
    offers->expireTime = static_cast<int32_t>(now) + 90;
    offers->offers = {offer("qel.offer.a.1", "COINS:5; ENERGY:1; CREDITS:1; LIFE:1", "ADVERTISING:1"), nullptr,
                      offer("qel.offer.b.1", "COINS:5", "CASH:1.50"), offer("qel.offer.c.1", "COINS", "ADVERTISING:1"),
                      offer("qel.offer.d.1", "COINS:5", "CREDITS:1")};
    // The list may hold a null and gifts without an amount. Two of the five entries are reported,
    // and this has to be done before the list goes to the bank and the popup.
    Korvath::GUI::Offers::DropUnreadable(offers);
    EXPECT_EQ(lines("can't be shown"), 2);
    bank().InitSpecialOfferSection(offers);
    const std::string shelf = LIST + "Specials";
    EXPECT_EQ(probe->object(shelf)->get<Runtime::Rectangle>()->size(), (Runtime::Vector2{1065, 685}));
    // 90 seconds hold one whole minute, so the label says 01.
    EXPECT_EQ(text(shelf + "/Time"), say("{OfferLabelTitle}: 01 {MinutesShort}"));

    menu().offersPopup->InitByNotify(offers);
    // The bank is in front, so the map may be hidden with everything on it; then the button can't
    // be seen, and that is accepted.
    EXPECT_TRUE(shown("Menu/Tabs/Map/Content/Sides/Right/Offers") || !shown("Menu/Tabs/Map/Content"));
    probe->run(62);  // both look each minute
    // The look after 60 of the 90 seconds finds about 30 left, so the number begins with a 3.
    // Searching backwards from position 0 matches at the very start or not at all.
    EXPECT_EQ(text(shelf + "/Time").rfind(say("{OfferLabelTitle}: 3"), 0), 0u) << text(shelf + "/Time");
    probe->run(60);
    EXPECT_FALSE(shown(shelf));
    // Asks for the button's own state, as a hidden map would make it invisible anyway.
    EXPECT_FALSE(probe->object("Menu/Tabs/Map/Content/Sides/Right/Offers")->activeSelf());
}

// Opens chests of three families with different awards and ways to pay, and checks title, rarity,
// description, the count to a sure award and the price of the next one.
TEST_F(Shelves, AnOpenedChestTellsWhatItHeldAndWhatTheNextOneCosts) {
    using Generated::Korvath::Common::AwardKindEnum;
    using Generated::Korvath::Common::WithdrawKindEnum;
    // Each family gets 7 chests left until the sure award, a number that is then looked for in the
    // text as >7<.
    Korvath::List<Korvath::Slot<Korvath::Model::UserProfile::EpicStatus>> sure = Quorvane::Empty{};
    for (const char* family : {"chest.gold", "chest.epic", "chest.free"}) {
        sure.emplace_back(Korvath::Model::UserProfile::EpicStatus());
        sure.back()->namePayment = std::string(family);
        sure.back()->countsLeft = 7;
    }
    profile().SetGuaranteedEpicAwardStatus(sure);
    // Two keys, so the next epic chest is priced 2 / 1: two held, one needed.
    profile().AddBonus(Korvath::Common::BonusType::EPIC_CHEST_KEY, 2);

    // A switched-off label counts as empty, whatever text it still holds from the case before. The
    // same window is used for all cases, so old texts do remain.
    const auto part = [&](const char* name) {
        const auto* label = probe->object(std::string("Menu/ChestWindow/") + name);
        return label->activeSelf() ? label->get<Runtime::Text>()->text() : "";
    };
    // The last two fields are the price of the next chest and the usual price beside it, empty
    // where there is no reduction. Whoever paid with credits gets the next one cheaper, 54 instead
    // of 60 or 25 instead of 30; after a gold key it costs the full 60.
    const struct {
        const char* chest;
        WithdrawKindEnum paid;
        AwardKindEnum kind;
        CurrencyType item;
        std::string title, rarity;
        bool described, sure;
        std::string price, usual;
    } CASES[] = {
        {"chest.gold.1", WithdrawKindEnum::CREDITS, AwardKindEnum::COINS, {}, "{COINS}", "", false, false, "54", "60"},
        {"chest.gold.1", WithdrawKindEnum::GOLD_CHEST_KEY, AwardKindEnum::EQUIPMENT, CurrencyType::KNIFE_GREAT,
         "{KnifeName}", "{great}", true, true, "60", ""},
        {"chest.epic.1", WithdrawKindEnum::EPIC_CHEST_KEY, AwardKindEnum::EQUIPMENT, CurrencyType::KNIFE_EPIC,
         "{KnifeName}", "{epic}", true, false, "2 / 1", ""},
        {"chest.epic.1", WithdrawKindEnum::NONE, AwardKindEnum::EQUIPMENT, CurrencyType::KNIFE_ANCIENT, "{KnifeName}",
         "{ancient}", true, true, "150", ""},
        {"chest.free.1", WithdrawKindEnum::CREDITS, AwardKindEnum::SCROLL, CurrencyType::WEAPON_SCROLL,
         "{WeaponScrollName}", "", true, false, "25", "30"},
    };
    for (const auto& wanted : CASES) {
        // Names the chest and the award in a failure, since all cases share the same assertions.
        SCOPED_TRACE(std::string(wanted.chest) + " with " + wanted.title);
        GenericAwardStructure award;
        award.awardKind = wanted.kind;
        award.itemId = static_cast<int32_t>(wanted.item);
        award.count = 1;
        menu().openChestWindow->InitChest(FindProduct(wanted.chest), wanted.paid, award, {});
        EXPECT_EQ(part("Texts/Title"), say(wanted.title));
        EXPECT_EQ(part("Texts/Rarity"), say(wanted.rarity));
        EXPECT_EQ(part("Texts/Foot/Description") != "", wanted.described);
        EXPECT_EQ(part("Texts/Foot/Sure").find(">7<") != std::string::npos, wanted.sure);
        EXPECT_EQ(part("Next/Get/Price"), wanted.price);
        // The usual price has a parent of its own that is switched off, while the text below it
        // may still be active itself. So the parent is asked first.
        EXPECT_EQ(probe->object("Menu/ChestWindow/Next/Before")->activeSelf() ? part("Next/Before/Text") : "",
                  wanted.usual);
    }
}

// Though he holds a key, which the button doesn't take.
TEST_F(Shelves, WhoLacksCrystalsForTheNextChestIsHelped) {
    profile().SetCredits(0);
    profile().AddBonus(Korvath::Common::BonusType::GOLD_CHEST_KEY, 1);
    GenericAwardStructure award;
    award.awardKind = Generated::Korvath::Common::AwardKindEnum::COINS;
    award.count = 1;
    int bought = 0;
    using Generated::Korvath::Common::WithdrawKindEnum;
    // The callback stands for the purchase and counts how often it is asked for.
    menu().openChestWindow->InitChest(FindProduct("chest.gold.1"), WithdrawKindEnum::CREDITS, award,
                                      [&](const Product&, Runtime::Vector2, WithdrawKindEnum) { ++bought; });
    menu().openChestWindow->Show({}, {});
    tap("Menu/ChestWindow/Next/Get");
    // Without credits the small bank opens on top, the callback isn't called, and the chest window
    // stays below with the award still to be read.
    EXPECT_TRUE(shown("Dialogs/ReducedBank"));
    EXPECT_TRUE(shown("Menu/ChestWindow/Texts")) << "what he has got stays";
    EXPECT_EQ(bought, 0);
}

TEST_F(Shelves, TheTimeUntilAFreeChestTakesTwoLines) {
    constexpr int32_t WEEK = 7 * 24 * 3600;
    const auto now = the<Korvath::Model::ServerTimeSynchronization>().GetCurrentServerTime();
    auto due = profile().GetAdvertisingPurchases();
    // The time is kept by payment name, not by product key. A week ahead gives a long wait to
    // write out.
    due.set(FindProduct("chest.epic.1")->namePayment, static_cast<int32_t>(now) + WEEK);
    profile().SetAdvertisingPurchases(due);
    // Words differ in length, so each language is tried: a long one could wrap into a third line.
    // The label is written anew by Refresh(), after the language has changed.
    for (const std::string& language : Runtime::Localisation::languages()) {
        Runtime::Localisation::setLanguage(language);
        bank().Refresh();
        const auto& time = *probe->object(LIST + "Chests/Epic/Video/Time")->get<Runtime::Text>();
        EXPECT_TRUE(time.object().active());
        EXPECT_EQ(time.lineCount(), 2) << time.text();
    }
}

TEST_F(Shelves, TheLastMinuteUntilAChestIsFreeCountsDown) {
    const auto& clock = the<Korvath::Model::ServerTimeSynchronization>();
    // 50 seconds is less than a minute, so the label has to show seconds and go on by itself,
    // without another Refresh().
    const auto then = static_cast<int32_t>(clock.GetCurrentServerTime()) + 50;
    auto due = profile().GetAdvertisingPurchases();
    for (const char* chest : {"chest.gold.1", "chest.epic.1", "chest.free.1"})
        due.set(FindProduct(chest)->namePayment, then);
    profile().SetAdvertisingPurchases(due);
    bank().Refresh();
    probe->run(20);
    for (const std::string chest : {"Gold", "Epic", "Free"}) {
        const std::string time = text(LIST + "Chests/" + chest + "/Video/Time");
        // The number stands on the second line, behind the line break; stoi reads its digits and
        // stops at the unit.
        const int left = std::stoi(time.substr(time.find('\n') + 1));
        // About 30 are left after 20 seconds. One second of play is allowed, as the label and the
        // clock needn't change in the same moment.
        EXPECT_NEAR(left, then - clock.GetCurrentServerTime(), 1) << chest;
    }
}

TEST_F(Shelves, TheNamesOfTenItemsLieOnTheirPlates) {
    const std::string plate = "Menu/ChestWindow/Items/1/Plate";
    expectRoomForAllItemNames(plate, plate + "/Name");
}

// The cool-down is over a second before the next video can be had.
TEST_F(Shelves, AChestThatComesFreeIsLookedAtOnceASecond) {
    const auto now = Korvath::GameRegister::Get<Korvath::Model::ServerTimeSynchronization>()->GetCurrentServerTime();
    auto due = profile().GetAdvertisingPurchases();
    due.set(FindProduct("chest.free.1")->namePayment, static_cast<int32_t>(now));
    profile().SetAdvertisingPurchases(due);
    const std::string video = LIST + "Chests/Free/Video/";
    // Refreshed several times within the same moment, the chest still shows the time and not yet
    // the button.
    for (int i = 0; i < 5; ++i) bank().Refresh();
    EXPECT_TRUE(shown(video + "Time"));
    EXPECT_FALSE(shown(video + "Button"));
    // Leaves room for more than one look a second apart, after which the button has taken the
    // place of the time.
    probe->run(2.5f);
    EXPECT_FALSE(shown(video + "Time"));
    EXPECT_TRUE(shown(video + "Button"));

    // A price in credits alone takes the video away, so neither the time nor the button may stay
    // behind.
    price("chest.free.1", "CREDITS:30");
    bank().Refresh();
    EXPECT_FALSE(shown(video + "Time")) << "no video ever";
    EXPECT_FALSE(shown(video + "Button"));
    // Lets the looks of the next seconds go by with a chest that no longer has a video.
    probe->run(3);
}

}  // namespace
