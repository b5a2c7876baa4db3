/*
 * Keeps a damaging beam between the owner and the other monsters on the stage. Each update first
 * links those who are free and then returns the beams of the dead. The map of links is both the
 * list of beams and the record of who was handled, and skills of the same id look into each
 * other's maps so that a pair gets one beam.
 */
#include <algorithm>

#include "battle/AiCreature.h"
#include "battle/KorvathGame.h"
#include "battle/skills/PeriodicSkill.h"
#include "common/GraphicsHelper.h"
#include "common/ObjectPool.h"
#include "data/Enums.h"
#include "game/run/GameContext.h"
#include "runtime/base/Ordered.h"
#include "runtime/drawing/Particles.h"
#include "runtime/scene/SceneObject.h"
#include "scene/AiCreatureBehaviour.h"
#include "scene/Vfx.h"
#include "scene/hazards/IDamageZone.h"
#include "scene/visuals/LinkEffect.h"

namespace Korvath::Model::Skills {

using Game::Scene::Effects::LinkEffect;
using Runtime::SceneObject;

// Joins its owner to every other monster by a beam that hurts. Two who both have it share one.
class DamageLinkSkill : public PeriodicSkill {
public:
    using PeriodicSkill::PeriodicSkill;

    // The base update is not called and no run has to be active: linking goes on as long as
    // updates come. An entry is stored even if no beam could be had, so that creature isn't tried
    // again.
    void Update(float /*dTime*/) override {
        for (const AiCreature* creature : Stage().currentGame->creatures)
            if (IsFree(*creature)) links[creature] = MakeLink(creature->behaviour->object());
        Unlink();
    }

    void Halt() override {
        PeriodicSkill::Halt();
        // Halting alone removes no beam; Unlink() returns them for the dead, so a living owner
        // keeps its links.
        Unlink();
    }

private:
    static constexpr float BeamHeight = 1;

    // Not linked yet, neither from here nor from there. Who still waits behind a portal is linked once he steps out.
    bool IsFree(const AiCreature& creature) const {
        if (&creature == &owner || !creature.active || links.contains(&creature)) return false;
        if (!creature.behaviour || !creature.behaviour->object().active()) return false;
        const auto same = creature.GetSkillsById(def.id);
        const auto* other = same.empty() ? nullptr : dynamic_cast<const DamageLinkSkill*>(same.front());
        // If A is updated first and links B, then B finds its own object at the end of A's beam
        // and leaves A out.
        return !other || !other->IsLinkedTo(owner.behaviour->object());
    }

    bool IsLinkedTo(const SceneObject& object) const {
        return std::ranges::any_of(links, [&](const auto& link) {
            const SceneObject* beam = link.second.get();
            return beam && beam->get<LinkEffect>()->other == &object;
        });
    }

    Utils::Borrowed MakeLink(SceneObject& other) const {
        SceneObject* beam = Game::Scene::Vfx::GetFromPool("GhostDamageLink", owner.behaviour->object());
        if (!beam) return {};
        beam->get<LinkEffect>()->Join(other);
        // Sound and particles are optional on the prefab, but the LinkEffect above is required.
        if (auto* zone = beam->get<DamageZone>())
            zone->SetSound(Common::SoundGroupEx::GetSound(&def, SoundKey::Attack));
        if (auto* particles = beam->below<Runtime::Particles>()) particles->play();
        Quorvane::Utils::GraphicsHelper::SetLocalPositionY(beam, BeamHeight);
        return Utils::Borrowed(beam);
    }

    // Whoever was linked once isn't linked again.
    void Unlink() {
        // A dead owner gives up all beams, a dead partner just its own. The entries stay as a
        // record, so the creatures they point to must outlive this skill.
        for (auto& [creature, beam] : links)
            if (owner.hp.value <= 0 || creature->hp.value <= 0) beam.Return();
    }

    Runtime::OrderedMap<const AiCreature*, Utils::Borrowed> links;
};

}  // namespace Korvath::Model::Skills

template struct Korvath::Model::NamedClass<Korvath::Model::Skills::DamageLinkSkill>;
