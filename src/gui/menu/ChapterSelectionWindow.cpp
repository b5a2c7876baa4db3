/*
 * Fills a carousel with a card for each chapter, ordered by number, and a last one that has no
 * chapter. Init builds the cards once; Show brings their locks up to date with the profile and
 * jumps to one of them. Scrolling shrinks the header away and blocks OnSelectClick until
 * OnSelectionChange fills the header for the card now selected. Meanwhile each card sets its own
 * scale, height and fading in every late frame from its distance to the middle.
 */
#include "gui/menu/ChapterSelectionWindow.h"

#include <algorithm>
#include <cmath>

#include "common/ObjectPool.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "data/UserProfile.h"
#include "gui/Shortcuts.h"
#include "gui/menu/ChapterIslands.h"
#include "gui/menu/MainMenu.h"
#include "gui/menu/MapMenu.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Numbers.h"
#include "runtime/base/Text.h"
#include "runtime/motion/Tween.h"
#include "runtime/scene/Fields.h"
#include "runtime/sound/Audio.h"
#include "runtime/widgets/Canvas.h"
#include "runtime/widgets/Localisation.h"
#include "runtime/widgets/SnappingView.h"
#include "windows/WindowTweenHelper.h"

namespace Korvath::GUI::ChapterSelection {

using Resources::SceneResource;
using Runtime::format;
using Runtime::Vector3;
using Runtime::Localisation::translate;

namespace {

constexpr float HALF_CARD = 330;
// At a distance of ASIDE from the middle a card has its full shift, its smallest scale and no
// visible words; farther out nothing changes.
constexpr float ASIDE = 640, ASIDE_Y = 110, ASIDE_SCALE = 0.7f;
constexpr float HEADER_TIME = 0.2f;

}  // namespace

void ChapterZoneCellParams::describe(Runtime::Fields& fields) {
    fields.value("chapterNumber", chapterNumber);
    fields.value("glowColor", glowColor);
    fields.value("glowScale", glowScale);
    fields.value("glowPosition", glowPosition);
    fields.value("glowAlphaMin", glowAlphaMin);
    fields.value("glowAlphaMax", glowAlphaMax);
}

void ChapterZoneCell::describe(Runtime::Fields& fields) {
    CommonCell::describe(fields);
    fields.record("zonesParams", zonesParams);
    fields.value("glowAlphaMax", glowAlphaMax);  // of chapters without params
    fields.ref("Shade", Shade);
    fields.ref("Glow", Glow);
    fields.ref("Lock", Lock);
    fields.ref("chapterDescription", chapterDescription);
    fields.ref("chapterProgress", chapterProgress);
    fields.ref("voidZone", voidZone);
    fields.ref("words", words);
}

int32_t ChapterZoneCell::ChapterNumber() const { return res ? res->chapterNumber : -1; }
bool ChapterZoneCell::Locked() const { return Lock->enabled(); }

void ChapterZoneCell::Init(const SceneResource* chapter) {
    res = chapter;
    voidZone->setActive(!res);
    Icon->setEnabled(res);
    if (!res) {
        // SetLock skips a card without a chapter, so this lock stays for good and keeps the select
        // button hidden on it.
        Lock->setEnabled(true);
        return Shade->setEnabled(false);
    }
    const auto* picture = ChapterIslands::PictureOf(res->chapterNumber);
    Shade->setPicture(picture);
    Icon->setPicture(picture);
    SetGlow();
    UpdateLocalization();
}

void ChapterZoneCell::SetGlow() {
    const auto params = std::ranges::find(zonesParams, res->chapterNumber, &ChapterZoneCellParams::chapterNumber);
    // A chapter without params keeps the colour, place and alphas that the card already has.
    if (params == zonesParams.end()) return;
    Glow->setColor(params->glowColor);
    Glow->object().setLocalScale(params->glowScale);
    Glow->object().setLocalPosition(params->glowPosition);
    glowAlphaMin = params->glowAlphaMin;
    glowAlphaMax = params->glowAlphaMax;
}

// The next chapter opens when all stages of the current one are done.
void ChapterZoneCell::SetLock(int32_t maxChapter, int32_t maxProgress) {
    if (!res) return;
    const auto* current = resources().GetChapterSceneByNumber(maxChapter);
    const bool finished = current && maxProgress >= current->stages;
    // If the player is in chapter 2 and it has 20 stages, progress 20 opens chapter 3 and leaves 4
    // locked, while 19 keeps 3 locked as well. A current chapter that isn't found counts as
    // unfinished.
    const bool locked = res->chapterNumber > maxChapter + (finished ? 1 : 0);
    Lock->setEnabled(locked);
    Shade->setEnabled(locked);
}

void ChapterZoneCell::UpdateLocalization() {
    if (!res) {
        chapterDescription->setText(translate("NextChaptersDescription"));
        return chapterProgress->setText(translate("NextChaptersTitle"));
    }
    chapterDescription->setText(translate("ChapterDescription" + std::to_string(res->chapterNumber)));
    chapterProgress->setText(format("{0}: {1}", translate("StagesInChapter"), res->stages));
}

void ChapterZoneCell::onLateFrame() {
    const Vector3 place = object().localPosition();
    // 0 in the middle, 1 from ASIDE outwards. At x = 320 it is 0.5, which gives the words half
    // their alpha, a shift of 55 and a scale of 0.85.
    const float aside = std::min(1.0f, std::abs(place.x) / ASIDE);
    const float halfView = Runtime::rectangle(*object().parent()).width() / 2;
    // Only cards at least partly in view ask for their island. In a parent 1080 wide those are the
    // ones nearer than 540 + 330 = 870.
    if (std::abs(place.x) < halfView + HALF_CARD) ChapterIslands::LookAt(ChapterNumber());
    Glow->setAlpha(Runtime::mix(glowAlphaMax, glowAlphaMin, aside));
    words->setAlpha(1 - aside);
    // The height is set from aside alone and not added to the old one, so it can't pile up from
    // frame to frame.
    object().setLocalPosition(place.withY(Runtime::mix(0, ASIDE_Y, aside)));
    object().setLocalScale(Vector3::ONE * Runtime::mix(1, ASIDE_SCALE, aside));
}

void ChapterSelectionWindow::describe(Runtime::Fields& fields) {
    TweenableWindow::describe(fields);
    fields.ref("chapterCellsPool", chapterCellsPool);
    fields.ref("scrollView", scrollView);
    fields.ref("chaptersContainer", chaptersContainer);
    fields.ref("chapterName", chapterName);
    fields.ref("chapterRequirements", chapterRequirements);
    fields.ref("selectBtn", selectBtn);
    fields.ref("header", header);
    fields.call("Hide", &ChapterSelectionWindow::Hide);
    fields.call("OnSelectClick", &ChapterSelectionWindow::OnSelectClick);
}

void ChapterSelectionWindow::Init() {
    scrollView->onSelected.add({this, &ChapterSelectionWindow::OnSelectionChange});
    scrollView->onScrolling.add({this, &ChapterSelectionWindow::OnScrolling});
    auto scenes = resources().GetScenes();
    std::erase_if(scenes, [](const auto* scene) { return scene->chapterNumber <= 0; });
    // Show turns a chapter's number into an index by taking 1 off, so the cards have to be in
    // order and the numbers have to run from 1 without gaps.
    std::ranges::stable_sort(scenes, {}, &SceneResource::chapterNumber);
    for (const auto* scene : scenes) SpawnCell(scene);
    SpawnCell(nullptr);
    scrollView->setUp();
}

void ChapterSelectionWindow::SpawnCell(const SceneResource* chapter) {
    Runtime::SceneObject& cell = *chapterCellsPool->GetObject();
    cell.setParent(chaptersContainer.get(), Runtime::Keep::Local);
    // Selected looks cards up by the view's index, so this list must keep the order in which they
    // enter the container.
    chapterCells.emplace_back(cell.get<ChapterZoneCell>())->Init(chapter);
}

const ChapterZoneCell& ChapterSelectionWindow::Selected() const {
    return *chapterCells[static_cast<size_t>(scrollView->selectedIndex())];
}

void ChapterSelectionWindow::Show(int32_t further) {
    Utils::WindowTweenHelper::ReOpen(*this, {this, [] { menu().SetEnableTabRender(false, false); }});
    const auto& profile = player();
    for (const auto& cell : chapterCells) {
        // The locks are renewed before the jump, as OnSelectionChange reads them to choose between
        // the button and the requirement.
        cell->SetLock(profile.GetCurrentChapter(), profile.GetChapterProgress());
        cell->UpdateLocalization();
    }
    const int32_t shown = menu().mapMenu->SelectedChapter().chapterNumber + further;
    // With 12 chapters there are 13 cards. From chapter 12, one further is 13 and so index 12, the
    // card without a chapter; anything beyond stops there too.
    scrollView->jump(std::clamp(shown, 1, static_cast<int32_t>(chapterCells.size())) - 1);
}

void ChapterSelectionWindow::Hide() {
    menu().SetEnableTabRender(true, false);
    Utils::WindowTweenHelper::Hide(*this, {}, "Click");
}

// While it moves nobody can tell which chapter is meant.
void ChapterSelectionWindow::OnSelectClick() {
    if (scrolling) return;
    Runtime::Audio::play("Click");
    // A card without a chapter gives −1, which closes the window and leaves the choice as it was.
    if (const int32_t chapter = Selected().ChapterNumber(); chapter > 0) {
        menu().mapMenu->SelectChapter(chapter);
        menu().mapMenu->UpdateMenu();
    }
    Hide();
    menu().IgnoreTouches();  // a second tap would begin a run
}

void ChapterSelectionWindow::OnScrolling() {
    // Only the first call of a movement starts the shrinking; the later ones would start it over.
    if (scrolling) return;
    scrolling = true;
    Runtime::scaleTo(header->object(), {}, HEADER_TIME).ease(Runtime::Ease::InBounce).play();
}

void ChapterSelectionWindow::OnSelectionChange(Runtime::SceneObject*) {
    const ChapterZoneCell& cell = Selected();
    const int32_t number = cell.ChapterNumber();
    // On the card without a chapter the old name stays in place, unseen, because the header isn't
    // scaled up again.
    if (number > 0) chapterName->setText(format("{0}. ", number) + translate("ChapterName" + std::to_string(number)));
    // The requirement names the chapter before: card 4 asks for chapter 3. Chapter 1 has none
    // before it, so the next line hides the text there.
    chapterRequirements->setText(format(translate("ChapterRequirement"), number - 1));
    chapterRequirements->setEnabled(cell.Locked() && number > 1);
    selectBtn->object().setActive(!cell.Locked());
    scrolling = false;
    // The shrinking may still be running and would work against the growth below. Setting the
    // scale to zero lets the header grow from nothing after a jump as well.
    Runtime::killTweens(header->object());
    header->object().setLocalScale({});
    if (number < 1) return;
    Runtime::scaleTo(header->object(), Vector3::ONE, HEADER_TIME).ease(Runtime::Ease::OutBounce).play();
}

}  // namespace Korvath::GUI::ChapterSelection

template struct Runtime::Registered<Korvath::GUI::ChapterSelection::ChapterZoneCell>;
template struct Runtime::Registered<Korvath::GUI::ChapterSelection::ChapterSelectionWindow>;
