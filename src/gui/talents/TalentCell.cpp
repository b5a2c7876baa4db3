/*
 * Draws one talent as a stone and shows its hint on a click. SetLevel gives the cell its menu,
 * type and level, and ShowHint later builds its text from these. A learned talent shows icon, name
 * and level, while level 0 shows the question mark. LevelText is shared with the upgrade window so
 * that both write a level the same way.
 */
#include "gui/talents/TalentCell.h"

#include <cmath>

#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "gui/Shortcuts.h"
#include "gui/talents/TalentsMenu.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Text.h"
#include "runtime/scene/Fields.h"
#include "runtime/sound/Audio.h"
#include "runtime/widgets/Button.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/Localisation.h"
#include "windows/Hint.h"

namespace Korvath::GUI::Talents {

using Runtime::Localisation::translate;

static const Resources::TalentResource* ResourceOf(TalentCell::TalentType type) {
    return resources().GetTalentResource(type);
}

std::string LevelText(::Korvath::Common::TalentType type, int32_t level) {
    const auto* resource = ResourceOf(type);
    // The last level is found by asking for the one after it: with five levels, 4 gives "4" and 5
    // gives "Max", since there is no level 6. A type without a resource gives "Max" as well.
    return resource && resource->HasLevel(level + 1) ? std::to_string(level) : "Max";
}

void TalentCell::describe(Runtime::Fields& fields) {
    // A cell may come without a hint, as in a window that just displays it, so ShowHint and
    // HideHint check for it.
    fields.optional("hint", hint);
    fields.ref("talentBtn", talentBtn);
    fields.ref("icon", icon);
    fields.ref("selectionFrame", selectionFrame);
    fields.ref("questionMark", questionMark);
    fields.ref("nameText", nameText);
    fields.ref("levelText", levelText);
    fields.ref("learned", learned);
    fields.value("talent", type);
}

void TalentCell::SetLevel(TalentsMenu* menu, TalentType talent, int32_t level) {
    curLevel = level;
    parent = menu;
    type = talent;
    levelText->setText(LevelText(type, level));
    const bool isLearned = level > 0;
    levelText->object().setActive(isLearned);
    nameText->object().setActive(isLearned);
    icon->object().setActive(isLearned);
    learned->setActive(isLearned);
    questionMark->object().setActive(level == 0);
    ShowSelectionFrame(false);
    talentBtn->setHandler({this, &TalentCell::ShowHint});
}

void TalentCell::ShowHint() {
    if (!hint) return;
    // The menu closes the hints of all its cells first, so two are not open side by side.
    if (parent) parent->HideAllHints();
    std::string title = "?", text = translate("Locked");
    if (const auto* resource = ResourceOf(type)) {
        // NaN stands for a level without a value; the question mark and the locked text then stay.
        // It equals nothing, not even itself, hence isnan.
        if (const float value = resource->GetCurLevelParam(curLevel); !std::isnan(value)) {
            title = translate(resource->nameKey);
            text = Runtime::replaceAll(translate(resource->descriptionKey, value), "{split}", " ");
        }
        Runtime::Audio::play("Click");
    }
    hint->ShowHint(title, text);
}

void TalentCell::HideHint() {
    if (hint) hint->HideHint();
}

void TalentCell::ShowSelectionFrame(bool value) { selectionFrame->object().setActive(value); }

}  // namespace Korvath::GUI::Talents

template struct Runtime::Registered<Korvath::GUI::Talents::TalentCell>;
