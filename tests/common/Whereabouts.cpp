/*
 * Builds a plain text report of a stage for somebody who wants to know why it doesn't end. It
 * reads the game's context for the level, its waves, the hero and the active creatures, then lists
 * the open windows. It only reads, so it can be called at any moment of a run or outside of one.
 */
#include "Whereabouts.h"

#include <sstream>

#include "battle/AiCreature.h"
#include "battle/CreatureDef.h"
#include "battle/Hero.h"
#include "battle/KorvathGame.h"
#include "battle/levels/WaveSpawner.h"
#include "game/config/JsonChapterDef.h"
#include "game/run/GameContext.h"
#include "game/run/LocalLevelRunner.h"
#include "runtime/physics/Navigation.h"
#include "runtime/scene/SceneObject.h"
#include "scene/AiCreatureBehaviour.h"
#include "scene/GameMaster.h"
#include "services/GameRegister.h"

using Korvath::GameRegister;
using Korvath::Game::GameContext;

namespace {

// Continues a line that the caller has begun with a name, and ends it. Reach is judged by a
// complete path from the hero's position; being off the ground means no walkable point within 0.5.
void tellCreature(std::ostream& out, const Drund::Agents::Creature& creature, Runtime::Vector3 hero) {
    const auto place = Runtime::Vector3(creature.pos);
    out << " at " << place.x << ' ' << place.z << ", health " << creature.hp.ToString();
    if (creature.immune()) out << ", immune";
    if (creature.hidden) out << ", hidden";
    if (creature.frozen) out << ", frozen";
    if (creature.stunned) out << ", stunned";
    if (!creature.behaviour)
        out << ", without a view";
    else if (!creature.behaviour->object().active())
        out << ", waiting";
    if (!Runtime::Navigation::nearest(place, 0.5f)) out << ", off the ground";
    if (!Runtime::Navigation::path(hero, place).complete) out << ", out of reach";
    out << '\n';
}

void tellStage(std::ostream& out, const GameContext& context) {
    // The cast gives null for a level of another type, or for none; both are told as the tutorial.
    const auto* level = dynamic_cast<const Korvath::Game::Config::Chapter::Json::JsonChapterStageLevel*>(
        context.levelRunner->currentChapterStageLevel());
    out << (level ? level->name : "the tutorial") << ", status " << static_cast<int>(context.gameMaster->status());
    if (const auto* waves = context.gameMaster->GetWaveSpawner())
        out << ", wave " << waves->CurWave() << " of " << waves->WavesCount();
    // This is the position of the hero's scene object, while his line shows the one from the
    // game's model. If no path joins the two, he himself is reported as out of reach.
    const auto hero = context.playerObject->position();
    out << "\nhero";
    tellCreature(out, *context.playerHero, hero);
    for (const auto* creature : context.currentGame->GetCreatures()) {
        if (!creature->active) continue;
        out << creature->def->templateName;
        tellCreature(out, *creature, hero);
    }
}

}  // namespace

std::string whereabouts(const Runtime::Probe& probe) {
    std::ostringstream out;
    const auto& context = *GameRegister::Get<GameContext>();
    // The stage's report dereferences both, so it is left out while either is missing. The windows
    // are listed regardless.
    if (context.playerHero && context.playerObject) tellStage(out, context);
    for (const char* root : {"Screens", "Dialogs", "Menu"})
        if (const auto* windows = probe.object(root))
            for (const auto* window : windows->children())
                if (window->active()) out << root << '/' << window->name() << " is open\n";
    return out.str();
}
