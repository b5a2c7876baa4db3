/*
 * Declares the window for choosing a hero, with the fixed table of heroes it offers and the
 * equipment each one wears in the preview.
 */
#pragma once

#include <array>
#include <cstdint>
#include <string_view>
#include <vector>

#include "data/ProgressNames.h"
#include "windows/TweenableWindow.h"

namespace Korvath::GUI::Equipment {

class HeroCell;
class HeroEquipmentMenuView;

// What a hero wears while he is looked at.
struct HeroMenuViewParams {
    int32_t heroId;
    int32_t setId;
    std::string_view weaponName;
};

// The window in which the player chooses between his heroes.
class HeroSelectionMenu : public Common::TweenableWindow<> {
public:
    using HeroResource = Resources::HeroResource;

    // Entry i goes to cell i, so the order here is the order of the cells. The preview looks
    // entries up by heroId.
    static constexpr std::array HEROES{HeroMenuViewParams{1, 1, "AXE"}, HeroMenuViewParams{2, 1, "BROAD_SWORD"}};

    void Show(Runtime::Action<> onHide = {});
    void SelectHero(const HeroResource& hero);
    void OnSubmitClick();
    void OnCloseClick();
    void Hide();

    void describe(Runtime::Fields& fields) override;

private:
    void UpdatePreview();

    Runtime::Ref<Runtime::SceneObject> renderCameraRoot;
    std::vector<Runtime::Ref<HeroEquipmentMenuView>> heroViews;
    Runtime::Ref<Runtime::Text> attackType;
    Runtime::Ref<Runtime::Image> attackTypeIcon;
    std::vector<Runtime::Ref<HeroCell>> cells;
    // Not owned. It is null until the first SelectHero, which Show makes, and OnSubmitClick relies
    // on it being set.
    const HeroResource* selectedHero = nullptr;
    Runtime::Action<> onHide;
};

}  // namespace Korvath::GUI::Equipment
