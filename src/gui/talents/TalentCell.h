/*
 * Declares the stone that stands for one talent, used by the talents tab and by the upgrade
 * window. The tab sets it through SetLevel, while the window picks it by GetType and animates its
 * parts directly.
 */
#pragma once

#include <cstdint>

#include "protocol/Enums.h"
#include "runtime/base/Names.h"
#include "runtime/scene/Component.h"

namespace Korvath::GUI::Common {
class Hint;
}

namespace Korvath::GUI::Talents {

class TalentUpgradeWindow;
class TalentsMenu;

// A stone of the slab: dark until its talent is learned.
class TalentCell : public Runtime::Component {
public:
    using TalentType = ::Korvath::Common::TalentType;

    void SetLevel(TalentsMenu* parent, TalentType type, int32_t level);
    void ShowHint();
    void HideHint();
    void ShowSelectionFrame(bool value);
    int32_t GetLevel() const { return curLevel; }
    TalentType GetType() const { return type; }

    void describe(Runtime::Fields& fields) override;

private:
    // ShowCell there sets the level text and fades the icon and question mark itself.
    friend class TalentUpgradeWindow;

    Runtime::Ref<Common::Hint> hint;
    Runtime::Ref<Runtime::Button> talentBtn;
    Runtime::Ref<Runtime::Image> icon, selectionFrame, questionMark;
    Runtime::Ref<Runtime::Text> nameText, levelText;
    Runtime::Ref<Runtime::SceneObject> learned;  // the lit stone
    // Also read from the scene, so GetType can answer before SetLevel was called.
    TalentType type{};
    int32_t curLevel = 0;
    // Stays null until SetLevel; ShowHint checks for that.
    Runtime::Ref<TalentsMenu> parent;
};

// "Max" for the last one.
std::string LevelText(::Korvath::Common::TalentType type, int32_t level);

}  // namespace Korvath::GUI::Talents
