/*
 * Drives the carousel of heroes. HeroesScrollPanel takes a cell from its pool, joins it to the
 * snapping view and reacts to two signals: when the view stops it marks the cell at rest, and when
 * the view is switched on it jumps to the current hero. Each ScrollHeroCell works out its own look
 * from its distance to the middle in every late frame, so scrolling needs no further messages. The
 * cell's listener glides the view to it, while its hero callback passes the hero on to the
 * equipment menu.
 */
#include "gui/equipment/HeroesScrollPanel.h"

#include <algorithm>
#include <cmath>

#include "common/ObjectPool.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "data/UserProfile.h"
#include "gui/Shortcuts.h"
#include "gui/equipment/EquipmentMenu.h"
#include "gui/menu/MainMenu.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Numbers.h"
#include "runtime/scene/Fields.h"
#include "runtime/widgets/SnappingView.h"

namespace Korvath::GUI::Equipment {

using Runtime::mix;

namespace {

constexpr float ASIDE_ALPHA = 0.05f, ASIDE_Y = -8, ASIDE_SCALE = 0.9f;
constexpr float FADED_WIDTHS = 3;

}  // namespace

void ScrollHeroCell::describe(Runtime::Fields& fields) {
    HeroCell::describe(fields);
    fields.ref("graphicElements", graphicElements);
}

// Read once, at creation. onLateFrame divides by it, so the body must have its width by then, and
// a later resize is not followed.
void ScrollHeroCell::onCreated() { width = body->rectangle().width(); }

void ScrollHeroCell::Init(const HeroResource& hero, Runtime::SnappingView& view) {
    scrollView = view;
    SetListener({this, &ScrollHeroCell::ScrollHere});
    SetHero(hero, {this, &ScrollHeroCell::SelectHero}, {});
}

void ScrollHeroCell::ScrollHere() {
    const auto elements = scrollView->elements();
    // The cell finds its place by comparing scene objects, and that index is what the view glides
    // to. A cell that is not among the elements does nothing.
    const auto own = std::ranges::find(elements, &object(), [](const auto* element) { return &element->object(); });
    if (own != elements.end()) scrollView->glide(static_cast<int>(own - elements.begin()));
}

void ScrollHeroCell::SelectHero(const HeroResource& hero) { menu().equipmentMenu->SelectHero(hero); }

// Height and scale reach their limits one width from the middle, paleness after three. For x = 150
// and a width of 100, away is 1.5: alpha is halfway at 0.525, while y is already -8 and the scale
// 0.9.
void ScrollHeroCell::onLateFrame() {
    const auto place = object().localPosition();
    const float away = std::abs(place.x) / width;
    for (const auto& graphic : graphicElements)
        graphic->setAlpha(mix(1, ASIDE_ALPHA, std::min(1.0f, away / FADED_WIDTHS)));
    const float aside = std::min(1.0f, away);
    // Just y is replaced: x belongs to the scrolling, and the next frame measures the distance
    // from it again.
    object().setLocalPosition(place.withY(mix(0, ASIDE_Y, aside)));
    object().setLocalScale(Runtime::Vector3::ONE * mix(1, ASIDE_SCALE, aside));
}

void HeroesScrollPanel::describe(Runtime::Fields& fields) {
    fields.ref("cellsPool", cellsPool);
    fields.ref("scrollView", scrollView);
    fields.ref("cellsContainer", cellsContainer);
}

void HeroesScrollPanel::Init() {
    // Each call of Init adds both handlers and a cell, so it should run once per panel.
    scrollView->onStopped.add({this, &HeroesScrollPanel::OnSelectionChanged});
    scrollView->onSwitchedOn.add({this, &HeroesScrollPanel::ShowCurrentHero});
    const auto heroes = resources().GetHeroes();
    if (heroes.empty()) return;
    Runtime::SceneObject& cell = *cellsPool->GetObject();
    cell.setParent(cellsContainer.get(), Runtime::Keep::Local);
    auto& shown = *cell.get<ScrollHeroCell>();
    shown.Init(*heroes.front(), *scrollView);
    shown.SetBlocked(false);
    cells.emplace_back(shown);
}

void HeroesScrollPanel::OnSelectionChanged() {
    for (const auto& cell : cells) cell->SetSelected(&cell->object() == scrollView->selectedObject());
}

// A hero without a cell leaves the carousel where it is.
void HeroesScrollPanel::ShowCurrentHero() {
    const auto* hero = player().GetHeroResource();
    // Without a current hero in the profile, the hero with id 1 is looked for.
    const int32_t heroId = hero ? hero->id : 1;
    for (size_t i = 0; i < cells.size(); ++i) {
        const bool current = cells[i]->HeroRes()->id == heroId;
        cells[i]->SetSelected(current);
        if (current) scrollView->jump(static_cast<int>(i));
    }
}

}  // namespace Korvath::GUI::Equipment

template struct Runtime::Registered<Korvath::GUI::Equipment::ScrollHeroCell>;
template struct Runtime::Registered<Korvath::GUI::Equipment::HeroesScrollPanel>;
