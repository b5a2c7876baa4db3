/*
 * Two views of a hero are declared here: a panel that takes the hero's resource along with attack,
 * health and speed worked out beforehand, and a tweened window that holds such a panel next to a
 * description text.
 */
#pragma once

#include <cstdint>
#include <string_view>

#include "data/ProgressNames.h"
#include "windows/TweenableWindow.h"

namespace Korvath::GUI::Equipment {

// Who the hero is and what he is worth.
class HeroInfoPanel : public Runtime::Component {
public:
    // Attack and health come as numbers, speed as text that is ready to show.
    void SetHero(const Resources::HeroResource& hero, int32_t attackValue, int32_t healthValue,
                 std::string_view speedText);

    void describe(Runtime::Fields& fields) override;

private:
    Runtime::Ref<Runtime::Text> heroName, attack, speed, health;
    Runtime::Ref<Runtime::Image> attackTypeIcon;
};

class HeroInfoPopup : public Common::TweenableWindow<> {
public:
    void Show(const Resources::HeroResource& hero);
    void Hide();

    void describe(Runtime::Fields& fields) override;

private:
    Runtime::Ref<HeroInfoPanel> heroInfoPanel;
    Runtime::Ref<Runtime::Text> description;
};

}  // namespace Korvath::GUI::Equipment
