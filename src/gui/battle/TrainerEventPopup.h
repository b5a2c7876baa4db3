/*
 * Declares the window that offers one ability for a video or credits. Each way of paying has a
 * click handler and a pair of outcome methods, and both successes go through TakeAbility. The
 * inherited Show is made private, so that callers outside must name the ability and the handler.
 */
#pragma once

#include "data/EnumsNames.h"
#include "runtime/base/Names.h"
#include "runtime/base/Signal.h"
#include "windows/GamePausingUIWindow.h"
#include "windows/TweenableWindow.h"

namespace Korvath::GUI::Ability {
class AbilityCell;
}
namespace Korvath::GUI::Premium {
class PremiumSuggest;
}

namespace Korvath::GUI::Event {

// The trainer sells one ability.
class TrainerEventPopup : public Common::SuddenWindow<Common::GamePausingUIWindow> {
public:
    using AbilityType = Model::Abilities::AbilityType;

    void Init() override;
    void Show(AbilityType ability, Runtime::Action<AbilityType> onSelected);
    void Hide() override;  // without a choice, too: then the ability isn't taken
    void RefreshButtons();
    void ToggleBtns(bool enable);

    void OnAbilitySelected(AbilityType type);
    void OnCurrencyBtnClick();
    void OnPurchaseSuccess();
    void OnFailPurchase();
    void OnAdsBtnClick();
    void OnSuccessAdsWatch();
    void OnFailAdsWatch();

    void describe(Runtime::Fields& fields) override;

private:
    using GamePausingUIWindow::Show;
    void TakeAbility();

    Runtime::Ref<Ability::AbilityCell> AbilityCell;
    Runtime::Ref<Runtime::Button> currencyBtn, adsBtn;
    Runtime::Ref<Runtime::Image> adsIcon;
    Runtime::Ref<Runtime::Text> currencyPrice;
    Runtime::Ref<Premium::PremiumSuggest> premiumSuggest;
    Runtime::Action<AbilityType> onSelected;
    // Show clears it and the first choice sets it; while it is set, button clicks and further
    // choices are ignored.
    bool isSelected = false;
};

}  // namespace Korvath::GUI::Event
