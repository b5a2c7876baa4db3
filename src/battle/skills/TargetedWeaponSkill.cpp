/*
 * Keeps the place that a run attacks and draws the lines that announce it. Start and, with a
 * following aim, OnUpdate store the target's position in targetPos; RedrawAim then has
 * DrawAimToTarget call DrawAim. The aim objects are reused from frame to frame through linesDrawn,
 * and surplus ones go back to their pool. An attack or Halt clears them all.
 */
#include "battle/skills/TargetedWeaponSkill.h"

#include <algorithm>

#include "battle/Creature.h"
#include "common/ObjectPool.h"
#include "runtime/drawing/Renderer.h"
#include "runtime/physics/Physics.h"
#include "runtime/scene/Layers.h"
#include "scene/CreatureBehaviour.h"
#include "scene/Vfx.h"

namespace Korvath::Model::Skills {

using Runtime::Vector3;

namespace {

constexpr float AIM_HEIGHT = 0.2f;
constexpr float AIM_LENGTH = 100;

uint32_t layerBit(std::string_view name) {
    const auto layer = Runtime::Layers::named(name);
    // An unknown layer name gives 0, which adds nothing to the mask.
    return layer ? Runtime::Layers::bit(*layer) : 0;
}

}  // namespace

const CustomParams<TargetedWeaponSkill> TargetedWeaponSkill::PARAMS{
    WeaponSkill::PARAMS,
    {{"bounces", &TargetedWeaponSkill::bounces},
     {"obstacleCollisionDamageFactor", &TargetedWeaponSkill::obstacleCollisionDamageFactor},
     {"pierce", &TargetedWeaponSkill::pierce},
     {"drawAim", &TargetedWeaponSkill::drawAim}}};

TargetedWeaponSkill::TargetedWeaponSkill(const SkillDef& def, Creature& owner) : WeaponSkill(def, owner) {
    // Read in the body, after the fields got their defaults, so that a parameter overrides its
    // default.
    PARAMS.Read(def.customParams, *this);
}

void TargetedWeaponSkill::Start() {
    WeaponSkill::Start();
    targetPos.reset();
    UpdateAim();
    // A very short run attacks within WeaponSkill::Start and may already be over here.
    if (drawAim && active) RedrawAim();
}

void TargetedWeaponSkill::OnUpdate() {
    if (!active || HasAttacked()) return;
    if (def.aimFollowsTarget) UpdateAim();
    // Somebody may push the owner, also against a block, where no line is left, and away again.
    const bool isAnnounced = def.aimFollowsTarget || nextAttackIndex == 0 || !aimObjects.empty();
    // A fixed aim is drawn until the first attack disposes of it, and isn't brought back for later
    // stamps.
    if (drawAim && isAnnounced) RedrawAim();
}

void TargetedWeaponSkill::UpdateAim() {
    // Without a target the last known place stays.
    if (owner.target) targetPos = owner.target->pos;
}

void TargetedWeaponSkill::Halt() {
    DisposeAim();
    WeaponSkill::Halt();
    targetPos.reset();
}

TargetedWeaponSkill::DVector3 TargetedWeaponSkill::GetTargetPosition() const {
    // A given aimDir wins over any target and moves along with the owner: (3, 0, 0) from (1, 0, 2)
    // gives (4, 0, 2).
    if (aimDir) return owner.pos + *aimDir;
    return targetPos ? *targetPos : TargetOrOwnPosition();
}

const std::optional<TargetedWeaponSkill::DVector3>& TargetedWeaponSkill::AttackedPosition() {
    if (!targetPos) UpdateAim();
    return targetPos;
}

// An aim is drawn anew each frame, with the same lines.
void TargetedWeaponSkill::RedrawAim() {
    linesDrawn = 0;
    if (AttackedPosition()) DrawAimToTarget();
    // With three lines last frame and two now, the third is returned.
    DisposeAim(linesDrawn);
}

bool TargetedWeaponSkill::PassesBlocks() const { return def.missileDef && def.missileDef->ignoresWalls; }

// Needs a known targetPos; RedrawAim makes sure of it through AttackedPosition.
void TargetedWeaponSkill::DrawAimToTarget() { DrawAim(Vector3(*targetPos - owner.pos)); }

void TargetedWeaponSkill::DrawAim(Vector3 direction, Vector3 muzzle) {
    const uint32_t layers = layerBit("borders") | (PassesBlocks() ? 0 : layerBit("walls"));
    const Runtime::Physics::Sight sight(layers);
    const Vector3 from = Vector3(owner.pos).withY(AIM_HEIGHT) + muzzle;
    direction = direction.normalized();
    auto hit = sight.ray(from, direction, AIM_LENGTH);
    if (!hit || !owner.behaviour) return;
    if (sight.ray(hit->point, -direction, hit->distance)) return;  // from inside a wall no missile flies
    if (linesDrawn == aimObjects.size()) {
        auto* aim = Game::Scene::Vfx::GetFromPool("LaserAim", {}, owner.behaviour->object().parent(), 0);
        if (!aim) return;
        aimObjects.emplace_back(aim);
    }
    auto& points = aimObjects[linesDrawn++]->below<Runtime::Line>()->points;
    // A muzzle 1.5 ahead is taken back by 1.5, level with the owner; one behind gives a negative
    // product, so the line starts at the muzzle itself.
    points = {from - direction * std::max(dot(muzzle, direction), 0.0f), hit->point};
    // Two bounces give at most four points. A leg that hits nothing within AIM_LENGTH ends the
    // line at the last hit.
    for (int32_t left = bounces; left > 0; --left) {
        direction = Runtime::reflect(direction, hit->normal);
        hit = sight.ray(hit->point, direction, AIM_LENGTH);
        if (!hit) return;
        points.push_back(hit->point);
    }
}

void TargetedWeaponSkill::DisposeAim(size_t kept) {
    for (; aimObjects.size() > kept; aimObjects.pop_back())
        if (const auto& aim = aimObjects.back()) aim->get<Utils::PooledObject>()->Return();
}

}  // namespace Korvath::Model::Skills
