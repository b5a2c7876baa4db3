/*
 * Declares the cell for one hero, which keeps that hero, the action to run on selection and two
 * flags, of which the blocked one wins when a selection is asked for.
 */
#pragma once

#include <string_view>

#include "common/CommonCell.h"
#include "data/ProgressNames.h"

namespace Korvath::GUI::Equipment {

// A hero to choose: portrait, name and how he fights.
class HeroCell : public Korvath::Common::CommonCell {
public:
    using HeroResource = Resources::HeroResource;

    void SetHero(const HeroResource& hero, Runtime::Action<const HeroResource&> selectHero,
                 std::string_view portraitSuffix);
    void SetBlocked(bool blocked);
    void SetSelected(bool selected);  // who is selected is told so
    const HeroResource* HeroRes() const { return heroRes; }
    bool IsSelected() const { return isSelected; }

    void describe(Runtime::Fields& fields) override;

protected:
    Runtime::Ref<Runtime::Image> body;

private:
    Runtime::Ref<Runtime::Image> typeIcon, lockIcon, selectedIcon, defaultFrame, selectedFrame;
    // Not owned, so the hero given to SetHero must outlive its use here. Null before that call.
    const HeroResource* heroRes = nullptr;
    Runtime::Action<const HeroResource&> selectHero;
    bool isBlocked = false;
    bool isSelected = false;
};

}  // namespace Korvath::GUI::Equipment
