/*
 * Keeps one record for each enemy and, on a repeating tick, makes the cheapest one the selection
 * and puts a circle under it. Init fills the list and starts the tick. Scan then searches, hands a
 * new winner to Select, and drops a selection whose object is gone or no longer counts as a
 * target. Cost is the squared distance, with a surcharge for a target that is neither in reach nor
 * in sight. A record's active flag takes it out of the search at once, but it is erased only by a
 * scan that finds nothing.
 */
#include "scene/controls/EnemyScanner.h"

#include <algorithm>
#include <limits>

#include "battle/Hero.h"
#include "battle/skills/WeaponSkill.h"
#include "runtime/base/Console.h"
#include "runtime/base/Factory.h"
#include "runtime/physics/Collider.h"
#include "runtime/physics/Physics.h"
#include "runtime/scene/Resources.h"
#include "runtime/scene/Routine.h"
#include "runtime/scene/Scene.h"
#include "scene/HeroBehaviour.h"

namespace Korvath::Controls::Scan {

using Runtime::SceneObject;
using Runtime::Vector3;

ScanRecord::ScanRecord(SceneObject& object) : target(object) {
    // The target is already set here, so this reads the object's present place and keeps it for
    // when the object is gone.
    staticInteractionPoint = GetInteractionPoint();
    if (const auto* capsule = object.get<Runtime::CapsuleCollider>()) radius = capsule->radius;
    bhvr = object.get<::Client::Engine::CreatureBehaviour>();
}

Vector3 ScanRecord::GetInteractionPoint() const {
    if (!target) return staticInteractionPoint;
    const Vector3 place = target->position();
    return place.withY(0);
}

void AbstractScanner::Init() {
    RegisterAllScanTargets();
    repeatEvery(*this, ScanInterval, [this] { Scan(); });
}

// RemoveSelection comes first because it takes the circle off its target; only then is the circle
// itself destroyed.
void AbstractScanner::onDestroyed() {
    RemoveSelection();
    if (selection) selection->destroy();
}

void AbstractScanner::AddScanTarget(::Client::Engine::AgentBehaviour& target) {
    if (!IsInScan(target.object())) scanTargets.push_back(std::make_shared<ScanRecord>(target.object()));
}

bool AbstractScanner::IsInScan(const SceneObject& object) const {
    return std::any_of(scanTargets.begin(), scanTargets.end(), [&](const Record& r) { return r->target == &object; });
}

void AbstractScanner::RemoveScanTarget(const SceneObject& object) {
    const auto last = std::find_if(scanTargets.rbegin(), scanTargets.rend(),
                                   [&](const Record& record) { return record->target == &object; });
    // A reverse iterator's base lies one element behind it, so stepping on once before base()
    // gives the very element that was found.
    if (last != scanTargets.rend()) scanTargets.erase(std::next(last).base());
}

void AbstractScanner::DisableScanTarget(const SceneObject& object) {
    for (const Record& record : scanTargets) {
        if (record->target != &object) continue;
        // The record is only flagged, so the list keeps its shape and its iterators stay valid.
        // ClearInactive erases it later.
        record->active = false;
        return;
    }
}

bool AbstractScanner::HasSelected() const { return selected && selected->target; }

const ScanRecord* AbstractScanner::GetSelected() const { return HasSelected() ? selected.get() : nullptr; }

void AbstractScanner::SetActive(bool value) {
    if (!value) RemoveSelection();
    active = value;
}

void AbstractScanner::Scan() {
    // A lock only stops the search for another target. The checks below still run, so a locked
    // target that no longer qualifies is let go.
    if (active && !targetLocked) SelectNearestScanTarget();
    tickCounter = 0;
    if (!selected) return;
    if (selected->target && IsScanTarget(*selected->target)) {
        if (selection) selection->setActive(ScanValidCheck(*selected));  // a ghost can't be struck
        return;
    }
    // ScanValidCheck may let through a creature that IsScanTarget refuses. Such a one is selected
    // and dropped within the same scan, and this flag keeps the next scan from choosing it again.
    selected->active = false;
    RemoveSelection();
}

void AbstractScanner::SelectNearestScanTarget() {
    const auto valid = [this](const ScanRecord& record) { return ScanValidCheck(record); };
    const Record best = GetNearestScanTarget(GetSqrMaxDistance(), false, valid, true);
    if (!best)
        ClearInactive();
    else if (best != selected)
        Select(best);
}

void AbstractScanner::ClearInactive() {
    std::erase_if(scanTargets, [](const Record& record) { return !record->active || !record->target; });
}

// Goes once through the list and lowers the bound with each better record, so of two equal costs
// the earlier one wins. With a limit of 900, a visible target 18 units away costs 324 and beats a
// hidden one 10 units away, which costs 100 + 225 = 325. A hidden target beyond about 26 units
// never gets in, as 900 - 225 = 675.
AbstractScanner::Record AbstractScanner::GetNearestScanTarget(float maxSqrDistance, bool considerViewField,
                                                              const Check& validCheck, bool useGroups) const {
    const Runtime::Physics::Sight sight;
    Record best;
    float bound = maxSqrDistance;
    for (const Record& record : scanTargets) {
        if (useGroups && record != selected && tickCounter != 0) continue;
        if (!record->active || !record->target || !record->target->active()) continue;
        const Vector3 way = record->GetInteractionPoint() - object().position();
        float cost = way.lengthSquared();
        if (cost >= bound) continue;  // out of sight it would cost even more
        // Reach is asked first, since it spares the ray.
        if (!IsInReach(*record) && !IsInSight(*record, way, sight)) cost += HiddenCost;
        if (cost >= bound || (considerViewField && !IsInViewField(way))) continue;
        if (validCheck && !validCheck(*record)) continue;
        best = record;
        bound = cost;
    }
    return best;
}

// The nearest thing on the way must be the target itself. No ray meets the body that it begins in.
bool AbstractScanner::IsInSight(const ScanRecord& record, Vector3 way, const Runtime::Physics::Sight& sight) const {
    constexpr Vector3 EYES{0, 0.5f, 0};
    const Vector3 from = object().position() + EYES;
    const auto body = record.bhvr ? record.bhvr->collider : nullptr;
    if (body && body->bounds().contains(from)) return true;
    // The way starts at the scanner's feet, so the ray runs parallel to it at eye height. It has
    // no end, but only the first hit counts.
    const auto hit = sight.ray(from, way, std::numeric_limits<float>::infinity());
    return hit && hit->object == record.target;
}

bool AbstractScanner::IsInViewField(Vector3 way) const {
    // Nearer than 2 units, the facing doesn't matter. Beyond that the target must lie in the half
    // of the plane before the first child, and without a child nothing is in view.
    if (way.lengthSquared() < SqrAutotargetDistance) return true;
    const auto children = object().children();
    return !children.empty() && dot(children.front()->forward(), way) > 0;
}

void AbstractScanner::ShowSelectionCircle(const Runtime::Template& source, Vector3 offset, float radiusModifier) {
    constexpr Vector3 ABOVE_GROUND{0, 0.05f, 0};
    if (!selection) {
        selection = Runtime::copy(source);
        selection->setName(SelectionCircleName);
    }
    // The default radius of 0.3 with a modifier of 0.1 gives a width of 0.8. The local values are
    // set after the parent, as they are measured from it.
    const float width = 2 * (selected->radius + radiusModifier);
    selection->setParent(selected->target.get());
    selection->setLocalScale({width, width, 1});
    selection->setLocalPosition(offset + ABOVE_GROUND);
    selection->setActive(true);
}

void AbstractScanner::HideSelectionCircle() {
    if (!selection) return;
    // The circle is kept and used again for the next target.
    selection->setParent(nullptr);
    selection->setActive(false);
}

void EnemyScanner::Init() {
    AbstractScanner::Init();
    selectionTemplate = Runtime::Resources::objectTemplate(SelectionTemplate);
    heroView = object().get<::Client::Engine::HeroBehaviour>();
    const auto* view = object().get<::Client::Engine::AgentBehaviour>();
    if (!view || !dynamic_cast<Drund::Agents::Hero*>(view->agent))
        Runtime::Console::error("Couldn't retrieve Hero from AgentBehaviour!");
}

void EnemyScanner::RegisterAllScanTargets() {
    // The new records differ from the selected one even for the same object, so the next search
    // that finds a target selects it anew.
    scanTargets.clear();
    for (SceneObject* enemy : Runtime::Scene::allTagged(EnemyTag))
        scanTargets.push_back(std::make_shared<ScanRecord>(*enemy));
}

bool EnemyScanner::IsScanTarget(const SceneObject& object) const {
    if (object.tag() != EnemyTag) return false;
    const auto* view = object.get<::Client::Engine::CreatureBehaviour>();
    return view && view->creature && view->creature->active;
}

bool EnemyScanner::ScanValidCheck(const ScanRecord& record) const {
    // A record whose object had no CreatureBehaviour when it was made can't be selected.
    return record.bhvr && record.bhvr->creature && !record.bhvr->creature->hidden;
}

// Blows pass stones, throws and leaps don't.
bool EnemyScanner::IsInReach(const ScanRecord& record) const {
    const bool strikes = heroView && heroView->weapon && heroView->isMeleeWeapon && !heroView->IsMoving() &&
                         !heroView->IsPassiveSkillActive();
    return strikes && record.bhvr && record.bhvr->creature && heroView->weapon->Reaches(*record.bhvr->creature);
}

void EnemyScanner::Select(const Record& record) {
    // This must come before the assignment, because it empties selected; ShowSelectionCircle then
    // reads the new one. For the same reason the argument must not be selected itself.
    RemoveSelection();
    selected = record;
    if (selectionTemplate) ShowSelectionCircle(*selectionTemplate, {}, RadiusModifier);
}

void EnemyScanner::RemoveSelection() {
    HideSelectionCircle();
    selected.reset();
}

}  // namespace Korvath::Controls::Scan

template struct Runtime::Registered<Korvath::Controls::Scan::EnemyScanner>;
template struct Runtime::Registered<Korvath::Controls::Scan::InteractionSelection>;
