/*
 * Shows one reward of a fortune wheel and plays what follows when the wheel stops on it. Init must
 * come first: it stores the reward and lets SetReward choose the container that the later steps
 * animate. SetSelected punches that container, ShowCheck swaps it for selectedIcon and sets
 * callbackTime, and onFrame calls the handler when that time has come. The tweens are unscaled and
 * the delay is in real time, so a pause of the game doesn't hold them up.
 */
#include "gui/battle/WheelSectionItem.h"

#include <utility>

#include "data/ResourceManager.h"
#include "gui/Shortcuts.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Time.h"
#include "runtime/motion/Tween.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/sound/Audio.h"
#include "runtime/widgets/Graphic.h"
#include "windows/RarityHelper.h"

namespace Korvath::GUI::Event::FortuneWheel {

using Services::FortuneWheelReward, Services::FortuneWheelType;

constexpr float CHECK_TIME = 0.15f;
constexpr float ICON_HEIGHT = 210, ICON_HEIGHT_OVER_COUNT = 235;

void WheelSectionItem::describe(Runtime::Fields& fields) {
    fields.ref("skillContainer", skillContainer);
    fields.ref("itemContainer", itemContainer);
    fields.ref("selectedIcon", selectedIcon);
    fields.ref("skillIcon", skillIcon);
    fields.ref("itemIcon", itemIcon);
    fields.ref("itemCount", itemCount);
}

void WheelSectionItem::Init(Runtime::Action<const Reward&> onStopCallback, Reward rewardItem) {
    callback = std::move(onStopCallback);
    res = std::move(rewardItem);
    // Cancels a call still pending from the previous reward.
    callbackTime = NEVER;
    for (const auto& moved : {skillContainer, itemContainer, selectedIcon}) {
        // The scales are reset after the tweens are killed, as a running punch would change them
        // again.
        Runtime::killTweens(*moved);
        moved->setLocalScale(Runtime::Vector3::ONE);
    }
    selectedIcon->setActive(false);
    SetReward(*res);
}

void WheelSectionItem::SetReward(const Resources::FortuneWheelResource& reward) {
    const bool isAbility = reward.rewardType == FortuneWheelReward::Ability;
    // Abilities and healing carry no number, and the other rewards show theirs on the ADVERTISING
    // wheel alone. Coins there put the icon at 235 with the count visible; on a BOSS wheel the
    // same coins give 210 and no count.
    const bool isCounted = !isAbility && reward.rewardType != FortuneWheelReward::Heal;
    const bool isSecondWheel = reward.type == FortuneWheelType::ADVERTISING;

    rewardContainer = isAbility ? skillContainer : itemContainer;
    skillContainer->setActive(isAbility);
    itemContainer->setActive(!isAbility);
    itemCount->object().setActive(isCounted && isSecondWheel);
    if (isAbility) {
        const auto* ability = resources().GetAbility(reward.value);
        return skillIcon->setPicture(ability ? resources().GetSprite(ability->name) : nullptr);
    }

    auto place = itemContainer->localPosition();
    place.y = isCounted && isSecondWheel ? ICON_HEIGHT_OVER_COUNT : ICON_HEIGHT;
    itemContainer->setLocalPosition(place);
    itemIcon->setPicture(resources().GetSprite(isCounted ? reward.iconKey : "healing"));
    itemCount->setText(std::to_string(reward.value));
    itemCount->setColor(reward.rarityTextColor == ::Korvath::Common::ResourceRarity::COMMON
                            ? Runtime::Color{}
                            : Utils::RarityHelper::GetTextColor(reward.rarityTextColor));
}

void WheelSectionItem::SetSelected() {
    Runtime::punchScale(*rewardContainer, Runtime::Vector3::ONE * 0.15f, CHECK_TIME, {.vibrato = 5, .elasticity = 0.5f})
        .unscaled()
        .onComplete([this] { ShowCheck(); })
        .play();
}

void WheelSectionItem::ShowCheck() {
    rewardContainer->setActive(false);
    selectedIcon->setActive(true);
    selectedIcon->setLocalScale(Runtime::Vector3::ONE * 1.3f);
    PlaySoundOnSelected();
    Runtime::scaleTo(*selectedIcon, Runtime::Vector3::ONE, CHECK_TIME)
        .unscaled()
        .onComplete([this] {
            // The two tweens take 0.15 seconds each, so the handler is due about 0.3 seconds after
            // SetSelected, or 1.3 on a BOSS wheel. Even without a delay it is called from onFrame,
            // not from inside the tween.
            const float delay = res->type == FortuneWheelType::BOSS ? SELECTED_CALLBACK_DELAY : 0;
            callbackTime = Runtime::Time::realTime() + delay;
        })
        .play();
}

void WheelSectionItem::PlaySoundOnSelected() const {
    const bool isCoins =
        res->rewardType == FortuneWheelReward::ExpCoins || res->rewardType == FortuneWheelReward::Coins;
    const bool isCredits = res->rewardType == FortuneWheelReward::Credits;
    Runtime::Audio::play(isCoins ? "CoinsFinal" : isCredits ? "Gems" : "SpinAbilityChoose");
}

void WheelSectionItem::onFrame() {
    // NEVER is -1 and so caught by the first test.
    if (callbackTime <= 0 || Runtime::Time::realTime() < callbackTime) return;
    // Cleared before the call, so that the next frame doesn't call the handler again.
    callbackTime = NEVER;
    callback(res);
}

}  // namespace Korvath::GUI::Event::FortuneWheel

template struct Runtime::Registered<Korvath::GUI::Event::FortuneWheel::WheelSectionItem>;
