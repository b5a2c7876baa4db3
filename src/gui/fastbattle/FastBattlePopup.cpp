/*
 * Sells fast battles for the last finished chapter and plays their loot before booking it. Refresh
 * finds the offers and puts them on the buttons; a tap leads through OnClickButton and Send to
 * OnResponse, which schedules ShowLoot for each battle and Settle at the end. One shared Battle
 * carries price, loot and the lock on the buttons through these delayed steps. Meanwhile asking
 * watches that lock, so that a Refresh in between leaves the buttons off. If a newer profile
 * arrives before Settle, price and loot are not booked a second time.
 */
#include "gui/fastbattle/FastBattlePopup.h"

#include <utility>

#include "common/MobileLogger.h"
#include "common/ObjectPool.h"
#include "common/Wait.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "data/UserProfile.h"
#include "features/controllers/Ask.h"
#include "features/dao/UserProfileDao.h"
#include "features/economy/BankMessage.h"
#include "features/economy/FastBattleService.h"
#include "features/economy/PaymentKeys.h"
#include "features/economy/ProductReceivingService.h"
#include "features/economy/RestoreEnergyService.h"
#include "gui/Shortcuts.h"
#include "gui/economy/IconsHelper.h"
#include "gui/fastbattle/FastBattleCells.h"
#include "gui/fastbattle/FastBattleOffer.h"
#include "gui/menu/MainMenu.h"
#include "gui/menu/TopMenu.h"
#include "platform/StatisticEventsUtils.h"
#include "protocol/Profile.h"
#include "protocol/Rewards.h"
#include "runtime/base/Console.h"
#include "runtime/base/Enum.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Style.h"
#include "runtime/base/Text.h"
#include "runtime/sound/Audio.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/Localisation.h"
#include "runtime/widgets/ScrollArea.h"
#include "runtime/widgets/WidgetTweens.h"
#include "services/GameRegister.h"
#include "windows/Asking.h"
#include "windows/WindowTweenHelper.h"

namespace Korvath::GUI::FastBattle {

using Bank::ProductReceivingService;
using Generated::Korvath::Common::AwardKindEnum, Generated::Korvath::Common::WithdrawKindEnum;
using ::Korvath::Utils::Wait;
using Runtime::Localisation::translate;
using Services::FastBattle::FastBattleService;

static const auto& ServersProfile() { return GameRegister::Get<Dao::UserProfileDao>()->LastSyncStruct(); }

// Price and loot belong to the request: they are booked seconds after its answer.
struct FastBattlePopup::Battle {
    FastBattleOffer offer;
    // The callbacks that share the Battle keep this lock alive; asking merely observes it.
    std::shared_ptr<Common::Asking> buttons;
    // One entry for each battle, with null awards already removed.
    std::vector<Common::Awards> loots;
    // The profile as it stood after the answer. It is compared by pointer, and holding it keeps
    // its address from being taken by a newer one.
    Shared<Generated::Korvath::Messages::Structures::UserProfileStructure> knownProfile;

    // A profile that came meanwhile has paid and has the loot.
    bool IsBooked() const { return knownProfile != ServersProfile(); }
    int32_t Coins() const;
};

// Adds up coins over all battles: 30 coins, 2 scrolls and 20 coins give 50.
int32_t FastBattlePopup::Battle::Coins() const {
    int32_t coins = 0;
    for (const auto& loot : loots)
        for (const auto& award : loot)
            if (award->awardKind == AwardKindEnum::COINS) coins += award->count;
    return coins;
}

// The player's last one.
static int32_t FinishedChapter() {
    const int32_t current = player().GetCurrentChapter();
    const auto* chapter = resources().GetChapterSceneByNumber(current);
    // In chapter 4 with ten stages, progress 10 gives 4 and progress 7 gives 3. An unknown chapter
    // also falls back to the one before it, and an unfinished chapter 1 gives 0.
    return chapter && player().GetChapterProgress() >= chapter->stages ? current : current - 1;
}

void FastBattlePopup::describe(Runtime::Fields& fields) {
    TweenableWindow::describe(fields);
    fields.ref("chapterNameText", chapterNameText);
    fields.ref("descriptionText", descriptionText);
    fields.ref("FastBattleButtonX10", FastBattleButtonX10);
    fields.ref("FastBattleButtonX1", FastBattleButtonX1);
    fields.ref("cellsContainer", cellsContainer);
    fields.ref("cellsPool", cellsPool);
    fields.ref("scrollRect", scrollRect);
    fields.call("Hide", &FastBattlePopup::Hide);
}

void FastBattlePopup::onCreated() {
    // The number of battles on offer depends on energy, so restored energy needs new offers.
    // Subscribing at creation and not in Show keeps reopening from adding more handlers.
    GameRegister::Get<Services::RestoreEnergyService>()->OnRestoreEnergy.add({this, [this](int64_t) { Refresh(); }});
}

void FastBattlePopup::Show() {
    if (!FastBattleService::IsFastBattleAllowed(player())) return;
    Utils::WindowTweenHelper::ReOpen(*this);
    Refresh();
    ClearRows();
    descriptionText->object().setActive(true);
}

// ClearRows is passed on as a callback instead of being called here, so the rows stay until the
// helper runs it.
void FastBattlePopup::Hide() { Utils::WindowTweenHelper::Hide(*this, {this, &FastBattlePopup::ClearRows}); }

void FastBattlePopup::Refresh() {
    // Checked again here because the energy signal calls this without going through Show.
    if (!FastBattleService::IsFastBattleAllowed(player())) return;
    chapterNumForFastBattle = FinishedChapter();
    const std::string number = std::to_string(chapterNumForFastBattle);
    chapterNameText->setText(translate("Chapter", number) + ": " + translate("ChapterName" + number));
    const auto offers = FindOffers();
    // Both conditions count: there must be offers, and no earlier purchase may still hold the
    // lock. The texts below are renewed even while the buttons are off.
    for (const auto& button : {FastBattleButtonX1, FastBattleButtonX10})
        button->button->setInteractable(offers && asking.expired());
    if (!offers) return;
    ShowOffer(*FastBattleButtonX1, offers->one);
    ShowOffer(*FastBattleButtonX10, offers->many);
}

std::optional<FastBattleOffers> FastBattlePopup::FindOffers() {
    const auto* params = GameRegister::Get<FastBattleService>()->GetFastBattleByChapter(chapterNumForFastBattle);
    const auto offers =
        params ? FastBattleOffers::Of(params->priceSet, player().GetEnergy(),
                                      Bank::GetMoneyFromProfile(player(), WithdrawKindEnum::FAST_BATTLE_TOKEN))
               : std::nullopt;
    // Reports a chapter once in a row: the first failure for chapter 5 stores 5 and logs, the next
    // gets 5 back and stays silent. The exchange runs only when there are no offers.
    if (!offers && std::exchange(unpricedChapter, chapterNumForFastBattle) != chapterNumForFastBattle)
        Runtime::Console::error("Chapter {0} can't be swept: its fast battle has no price in energy.",
                                chapterNumForFastBattle);
    return offers;
}

void FastBattlePopup::ShowOffer(FastBattleButton& button, const FastBattleOffer& offer) {
    // The kind is carried from one enum to the other by its name. The parsed result is
    // dereferenced unchecked, so each kind that can be offered needs a value of the same name in
    // AwardKindEnum.
    const auto* icon = resources().GetSprite(
        Utils::AwardHelper::GetAwardIconKey(*Runtime::parseEnum<AwardKindEnum>(Runtime::nameOf(offer.kind))));
    // The offer is captured by value, since the one passed in belongs to a local of Refresh that
    // is gone by the time of the tap.
    button.Init(Runtime::format(translate("FastBattleButtonTitle"), offer.battles),
                Runtime::format("x{0}", offer.amount), icon, Runtime::format("x{0}", offer.energy),
                {this, [this, offer] { OnClickButton(offer); }});
    button.button->object().get<Runtime::Image>()->look =
        Runtime::Style::look(offer.kind == WithdrawKindEnum::CREDITS ? "positive" : "primary");
}

// Money is checked at the tap, whatever the button showed, because an offer may exceed what the
// player owns. If energy is missing the popup stays open behind the offer to buy; for any other
// kind it hides.
void FastBattlePopup::OnClickButton(const FastBattleOffer& offer) {
    const auto missing = Bank::GetMissingMoneyTypeInProfile(player(), offer.AsPrice());
    if (missing == WithdrawKindEnum::NONE) return Send(offer);
    menu().OfferToBuy(missing);
    if (missing != WithdrawKindEnum::ENERGY) Hide();
    Refresh();
}

void FastBattlePopup::Send(const FastBattleOffer& offer) {
    ClearRows();
    const auto request = makeShared<Generated::Korvath::Messages::Client::FastBattleRequest>();
    request->heroId = player().GetCurrentHeroId();
    request->amount = offer.battles;
    request->chapterNumber = chapterNumForFastBattle;
    request->withdrawKind = offer.kind;

    const auto battle = std::make_shared<Battle>();
    battle->offer = offer;
    // The background's button is switched off together with the two offers.
    battle->buttons = Common::SwitchOff(
        {FastBattleButtonX1->button, FastBattleButtonX10->button, bg->object().get<Runtime::Button>()});
    // From here on Refresh sees a lock that has not expired and keeps both buttons off.
    asking = battle->buttons;
    // The captured Battle holds the lock for as long as the request keeps its callback.
    Network::Controllers::Ask<FastBattleResponse>(
        request, [this, battle](const auto& response) { OnResponse(*response, battle); }, BankMessage::onError);
}

void FastBattlePopup::OnResponse(const FastBattleResponse& response, const std::shared_ptr<Battle>& battle) {
    // Comes before the check for errors, so that a refusal can bring a new profile too. It must
    // also precede the snapshot in knownProfile, or the answer's own profile would pass for a
    // later one and the booking would be skipped.
    if (response.userProfile) GameRegister::Get<Dao::UserProfileDao>()->OnSync(response.userProfile, true);
    if (!response.IsOk())
        return BankMessage::ShowError(response.ErrEnum(), {}, [&](const std::string& shown) {
            Quorvane::Logging::MobileLogger::logError(
                "=0= OnFastBattleResponse error: " + shown + ", " + response.errMessage, true);
        });

    // Stays set until Settle has taken over the loot.
    GameRegister::Get<FastBattleService>()->isLootOnItsWay = true;
    battle->knownProfile = ServersProfile();
    // Stores a copy of each battle's awards and strips the nulls from that copy, as Coins and the
    // reward row dereference every award.
    for (const auto& loot : response.loots)
        if (loot) std::erase(battle->loots.emplace_back(loot->loot), nullptr);
    descriptionText->object().setActive(false);
    // Row i appears after i delays, the first without any. For three battles the rows come at 0, 1
    // and 2 delays, the coins fly at 3, and Settle follows one TWEEN_DURATION later.
    for (size_t i = 0; i < battle->loots.size(); ++i)
        Wait::ForSeconds(static_cast<float>(i) * REWARD_ITEM_SHOW_DELAY,
                         {this, [this, battle, i] { ShowLoot(battle->loots[i]); }});
    const float shown = static_cast<float>(battle->loots.size()) * REWARD_ITEM_SHOW_DELAY;
    const auto sendCoinsHome = [battle] {
        // Handed over as a function and not as a number, so that the amount can drop to 0 once a
        // newer profile already contains the coins.
        const auto notBookedYet = [battle] { return battle->IsBooked() ? 0 : battle->Coins(); };
        if (menu().IsShowed()) menu().topMenu->TweenCoinsFromCenter({}, notBookedYet);
        Runtime::Audio::play("CoinsFinal");
    };
    Wait::ForSeconds(shown, {this, sendCoinsHome});
    Wait::ForSeconds(shown + Main::TopMenu::TWEEN_DURATION, {this, [this, battle] { Settle(*battle); }});
}

void FastBattlePopup::ShowLoot(const Common::Awards& loot) {
    // A closed popup skips the row and its sound; Settle still books the loot, as it works from
    // the Battle and not from the rows.
    if (!object().active()) return;
    Runtime::Audio::play("Coins");
    Runtime::SceneObject& row = *cellsPool->GetObject();
    const Runtime::Ref<FastBattleRewardItem> item = row.get<FastBattleRewardItem>();
    // The counter is raised first, so the first row after ClearRows is battle 1.
    item->Init(++fastBattleCounter, loot);
    item->FadeIn(FADE_IN_TIME);
    row.setParent(cellsContainer.get(), Runtime::Keep::Local);
    // Remembered because each row has a pool of its own, which ClearRows must empty.
    rewardItems.push_back(item);
    Runtime::scrollTo(*scrollRect, {0, 0}, TWEEN_SCROLL_TIME).play();
}

// Ends a purchase: it books price and loot unless a newer profile has done so, reports both to the
// statistics in either case, and opens the buttons after a pause.
void FastBattlePopup::Settle(const Battle& battle) {
    auto& economy = *GameRegister::Get<ProductReceivingService>();
    const auto price = battle.offer.AsPrice();
    List<Shared<Generated::Korvath::Messages::Structures::GenericAwardStructure>> awards = Empty{};
    for (const auto& loot : battle.loots) awards.insert(awards.end(), loot.begin(), loot.end());

    GameRegister::Get<FastBattleService>()->isLootOnItsWay = false;
    // Asked once, before anything is booked, so that price and awards are treated alike even if
    // the profile changes in between.
    const bool isBooked = battle.IsBooked();
    if (!isBooked) economy.SubtractPrice(price);
    ::Korvath::Utils::StatisticEventsUtils::TrySendSpendVirtualCurrencyEvent(
        Runtime::format("{0}.{1}", Bank::FAST_BATTLE, battle.offer.battles), price);
    // InitProfile runs even when all is booked, but then with an empty list, so nothing is added
    // twice.
    economy.InitProfile(isBooked ? decltype(awards)(Empty{}) : awards, nullptr, nullptr, true, true);
    menu().topMenu->UpdateAllParameters(true, true);  // a purchase meanwhile has ended the flight of the coins
    ::Korvath::Utils::StatisticEventsUtils::TrySendEarnVirtualCurrencyEvent(awards);
    // The lock still holds, so the new prices appear while the buttons stay off until
    // NEW_PRICE_TIME has passed.
    Refresh();
    // Takes its own share of the lock, which keeps it alive through the pause even when the Battle
    // is gone.
    const auto openButtons = [this, buttons = battle.buttons] {
        buttons->Settle();
        // Must come before Refresh: this callback still holds the lock, so asking would not count
        // as expired and the buttons would stay off.
        asking.reset();
        Refresh();
    };
    Wait::ForSeconds(NEW_PRICE_TIME, {this, openButtons});
}

void FastBattlePopup::ClearRows() {
    // The list is emptied and each row gives back its cells before the rows themselves return to
    // their pool. A row that no longer exists is skipped.
    for (const auto& row : std::exchange(rewardItems, {}))
        if (row) row->HideCells();
    cellsPool->ReturnAll();
    fastBattleCounter = 0;
}

}  // namespace Korvath::GUI::FastBattle

template struct Runtime::Registered<Korvath::GUI::FastBattle::FastBattlePopup>;
