/*
 * Presents a talent that has just gone up a level. Show reads the level from the profile, which
 * must therefore hold the new one already, and takes the old one as one less. Prepare puts the
 * parts at their starting places and builds the sequence, ShowCell and ShowFeature fill in the
 * stone and the text, and the sequence plays from the callback given to ReOpen. Hide has the
 * talents tab drawn anew before the window closes.
 */
#include "gui/talents/TalentUpgradeWindow.h"

#include <cmath>

#include "common/GraphicsHelper.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "data/UserProfile.h"
#include "gui/Shortcuts.h"
#include "gui/equipment/FusedItemFeatureCell.h"
#include "gui/menu/MainMenu.h"
#include "gui/talents/TalentCell.h"
#include "gui/talents/TalentsMenu.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Text.h"
#include "runtime/widgets/Localisation.h"
#include "windows/WindowTweenHelper.h"

namespace Korvath::GUI::Talents {

namespace GraphicsHelper = Quorvane::Utils::GraphicsHelper;
using Runtime::Ease;
using Runtime::Vector3;
using Runtime::Localisation::translate;

namespace {

// The index of the axis for moveLocalAxis, with x as 0.
constexpr int Y = 1;
constexpr float CHANGE_DELAY = 0.3f, FADE_TIME = 0.2f;

}  // namespace

void TalentUpgradeWindow::describe(Runtime::Fields& fields) {
    TweenableWindow::describe(fields);
    fields.ref("featureContainer", featureContainer);
    fields.ref("talentsContainer", talentsContainer);
    fields.ref("talentName", talentName);
    fields.ref("newFeature", newFeature);
    fields.ref("closeText", closeText);
    fields.ref("upgradedFeature", upgradedFeature);
    fields.ref("talentCells", talentCells);
    fields.ref("closeCollider", closeCollider);
    fields.call("Hide", &TalentUpgradeWindow::Hide);
}

void TalentUpgradeWindow::Show(TalentType type) {
    const int32_t level = player().GetTalentLevelByType(type);
    Prepare();
    ShowCell(type, level);
    ShowFeature(type, level);
    Utils::WindowTweenHelper::ReOpen(*this, {this, [this] { tweenSequence.play(); }}, "");
}

void TalentUpgradeWindow::Prepare() {
    Runtime::SceneObject &stone = talentsContainer->object(), &feature = featureContainer->object();
    closeText->object().setLocalScale({});
    feature.setLocalScale({});
    stone.setLocalScale(Vector3::ONE * 2);
    stone.setLocalPosition({});
    // Stays off until the sequence completes, so a tap on it cannot close the window halfway
    // through.
    closeCollider->setActive(false);

    // A sequence left from an earlier Show would go on moving the same objects against the new
    // one.
    tweenSequence.kill();
    tweenSequence = {};
    // The steps run one after another, except that the joined scaling shares the time of the move:
    // 0.5 + 0.3 + 0.5 + 0.3 gives 1.6 seconds until the collider is switched on.
    tweenSequence.wait(0.5f)
        .append(Runtime::moveLocalAxis(stone, Y, 300, 0.3f).ease(Ease::OutBack))
        .join(Runtime::scaleTo(stone, Vector3::ONE * 1.4f, 0.3f))
        .append(
            Utils::WindowTweenHelper::AppearSound(Runtime::scaleTo(feature, Vector3::ONE, 0.5f).ease(Ease::OutBounce)))
        .append(Runtime::scaleTo(closeText->object(), Vector3::ONE, 0.3f).ease(Ease::OutBounce))
        .onComplete([this] { closeCollider->setActive(true); });
}

void TalentUpgradeWindow::ShowCell(TalentType type, int32_t level) {
    for (const auto& cell : talentCells) {
        cell->object().setActive(cell->GetType() == type);
        if (cell->GetType() != type) continue;
        const bool isNew = level == 1;
        // The stone first shows the old level and then changes: at level 3 it reads "2", and after
        // CHANGE_DELAY the punch brings in the text for 3. At level 1 there is no old level to
        // show, so the text starts empty.
        cell->levelText->setText(isNew ? "" : std::to_string(level - 1));
        GraphicsHelper::SetTextPunch(cell->levelText, LevelText(type, level), CHANGE_DELAY);
        cell->icon->setAlpha(isNew ? 0 : 1);
        cell->questionMark->setAlpha(0);
        // Just a first level turns the question mark into the icon. On later ones the icon is
        // visible from the start.
        if (!isNew) continue;
        GraphicsHelper::TweenAlpha(cell->icon, 0, 1, FADE_TIME, CHANGE_DELAY);
        GraphicsHelper::TweenAlpha(cell->questionMark, 1, 0, FADE_TIME, CHANGE_DELAY);
    }
}

void TalentUpgradeWindow::ShowFeature(TalentType type, int32_t level) {
    const auto* resource = resources().GetTalentResource(type);
    if (!resource) return;
    talentName->setText(translate(resource->nameKey));
    const float next = resource->GetCurLevelParam(level), previous = resource->GetCurLevelParam(level - 1);
    const std::string text = translate(resource->descriptionKey);
    // A comparison of old and new needs a number in the description and a value for the previous
    // level. If either is missing, the talent is presented as a new feature.
    const bool grew = text.find("{count}") != text.npos && !std::isnan(previous);
    upgradedFeature->object().setActive(grew);
    newFeature->object().setActive(!grew);
    // The comparison uses the description up to "{split}", with the two values beside it; without
    // that mark, substr takes the whole text. The other branch puts the value into the full
    // description and turns the mark into a space.
    if (grew)
        upgradedFeature->Init(text.substr(0, text.find("{split}")), Runtime::toText(previous), Runtime::toText(next),
                              false);
    else
        newFeature->setText(Runtime::replaceAll(translate(resource->descriptionKey, next), "{split}", " "));
}

void TalentUpgradeWindow::Hide() {
    menu().talentsMenu->ReInit();
    Utils::WindowTweenHelper::Hide(*this);
}

}  // namespace Korvath::GUI::Talents

template struct Runtime::Registered<Korvath::GUI::Talents::TalentUpgradeWindow>;
