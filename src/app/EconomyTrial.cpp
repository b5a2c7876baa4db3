/*
 * Builds a panel of buttons for trying out the economy, one for each entry of REQUESTS, and shows
 * the player's balance beneath the same component. A press calls the entry's function, which asks
 * a controller from the GameRegister and returns; some answers come back as award windows or short
 * messages. The balance doesn't wait for any of them, since it is read from the profile on each
 * frame.
 */
#include "app/EconomyTrial.h"

#include "data/ResourceManager.h"
#include "data/UserProfile.h"
#include "features/economy/EnergyController.h"
#include "features/economy/ProductFamilies.h"
#include "features/economy/SpendMoneyController.h"
#include "features/rewards/InboxController.h"
#include "features/rewards/ReceiveAwards.h"
#include "features/rewards/StageRewardController.h"
#include "features/rewards/TimeRewardController.h"
#include "gui/framework/PopupMessage.h"
#include "protocol/Shop.h"
#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/Resources.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Graphic.h"
#include "services/GameRegister.h"

namespace Korvath {

using namespace Network::Controllers;
using Common::BonusType;
using Generated::Korvath::Common::WithdrawKindEnum;
using Generated::Korvath::Messages::ErrorEnum;

// Nothing reads this variable: constructing it is what registers the component.
static const Runtime::Registered<Runtime::Component(), EconomyTrial> registered;

namespace {

Model::UserProfile& profile() { return *GameRegister::Get<Model::UserProfile>(); }

void tell(const std::string& message) {
    using GUI::Popup::MessageColor;
    GameRegister::Get<GUI::Popup::PopupMessage>()->Show(message, MessageColor::Green);
}
// Shows the name of the enum value. It goes through the overload above, so errors appear in green
// too.
void tell(ErrorEnum error) { tell(std::string(Runtime::nameOf(error))); }

// On success the awards of the response are shown, on failure the name of the error.
void buy(const char* key, WithdrawKindEnum kind) {
    GameRegister::Get<SpendMoneyController>()->Buy(
        kind, key, [](const auto& response, const auto&) { Rewards::ShowAwards(response->awards); },
        [](ErrorEnum error) { tell(error); }, true, false);
}

void takeMilestone() {
    auto& controller = *GameRegister::Get<StageRewardController>();
    const auto* milestone = controller.GetAvailableReward();
    // A null milestone means there is none to take, so a message is shown and no request is sent.
    if (!milestone) return tell("No milestone waits");
    controller.TakeReward(*milestone, {}, false);
}

// Works in two stages: the reward is taken only in the callback of GetTimeReward. By then this
// function may have returned, so bonus is captured by value, while controller refers to the
// registered service.
void takeIdleReward(WithdrawKindEnum bonus) {
    auto& controller = *GameRegister::Get<TimeRewardController>();
    controller.GetTimeReward([&controller, bonus] { controller.TakeReward(bonus, {}); });
}

// A plain function pointer, so an entry can be a free function or a lambda without captures.
struct Request {
    const char* name;
    void (*send)();
};

using enum WithdrawKindEnum;
// The buttons are created in this order; a new line here is all that a new button needs.
constexpr Request REQUESTS[] = {
    {"100 coins", [] { GameRegister::Get<SpendMoneyController>()->BuyCoins(100, {}); }},
    {"Energy", [] { GameRegister::Get<EnergyController>()->BuyEnergyByCredits({}); }},
    {"Crystals, video", [] { GameRegister::Get<SpendMoneyController>()->BuyTenCreditsByAds({}, {}); }},
    {"Rating", [] { buy("rate.app.reward.1", FREE); }},
    {"Talent", [] { GameRegister::Get<SpendMoneyController>()->BuyTalent([](ErrorEnum e, int32_t) { tell(e); }); }},
    {"Milestone", takeMilestone},
    {"Idle reward", [] { takeIdleReward(NONE); }},
    {"Idle reward, video", [] { takeIdleReward(ADVERTISING); }},
    {"Letters", [] { GameRegister::Get<InboxController>()->CollectReward(InboxController::ALL_LETTERS); }},
};

}  // namespace

void EconomyTrial::describe(Runtime::Fields& fields) {
    fields.ref("buttons", buttons);
    fields.ref("balance", balance);
}

void EconomyTrial::onStarted() {
    const auto* look = Runtime::Resources::objectTemplate("Gui/PlainButton");
    for (const Request& request : REQUESTS) {
        Runtime::SceneObject& button = Runtime::copy(*look, {buttons.get()});
        std::string name = request.name;
        // The object's name loses its spaces and commas while the label keeps them: "Idle reward,
        // video" becomes "Idlerewardvideo", still distinct from "Idlereward".
        std::erase_if(name, [](char c) { return c == ' ' || c == ','; });
        button.setName(name);
        // The template must have a child called "Label" with a Text, and a Button on its root.
        button.child("Label")->get<Runtime::Text>()->setText(request.name);
        button.get<Runtime::Button>()->addHandler(request.send);
    }
}

void EconomyTrial::onFrame() {
    // Without a register there is no profile to ask, so the label keeps its last text.
    if (!GameRegister::Self()) return;
    const auto& player = profile();
    balance->setText(Runtime::format("{0} coins, {1} crystals, {2} energy, {3} runes, {4} items", player.GetCoins(),
                                     player.GetCredits(), player.GetEnergy(),
                                     player.GetBonusCount(BonusType::EQUIP_REROLL_RUNE), player.GetBackpack().size()));
}

}  // namespace Korvath
