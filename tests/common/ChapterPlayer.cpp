/*
 * Plays fights as a person would, seeing the game through its objects and acting only by taps and
 * the joystick. At every glance it first answers open windows; if there are none, it wishes for a
 * direction: to the lit door, away from danger, or towards a creature to strike. Dangers are
 * circles with a motion, and their summed depth at a place tells how bad it is to stand there. The
 * hero stands still wherever he can strike unharmed. Between glances only a walk to a goal is
 * corrected, so the path is kept while the decision stays.
 */
#include "ChapterPlayer.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>
#include <vector>

#include "battle/AiCreature.h"
#include "battle/Hero.h"
#include "battle/KorvathGame.h"
#include "battle/Missile.h"
#include "battle/skills/WeaponSkill.h"
#include "game/run/GameContext.h"
#include "game/run/SceneObjects.h"
#include "runtime/physics/Navigation.h"
#include "runtime/scene/Scene.h"
#include "runtime/scene/SceneObject.h"
#include "scene/hazards/DamageZones.h"
#include "scene/hazards/IDamageZone.h"
#include "scene/missiles/MissileBehaviour.h"
#include "services/GameRegister.h"

using Korvath::GameRegister;
using Korvath::Game::GameContext;
using Korvath::Game::Behaviours::Obstacles::DelayedDamageZone;
using Korvath::Game::Behaviours::Obstacles::IDamageZone;
using Runtime::Vector2;
using Runtime::Vector3;

namespace {

constexpr float ZONE = 1.5f;                  // how far from the middle of burning ground one is safe
constexpr float CHASER = 2.2f, TOWER = 0.8f;  // how much room it leaves a creature
constexpr float STRIKING = 0.5f;              // and how much less than a weapon reaches, or nothing would be hit
constexpr float NEAR = 0.3f;                  // where it has arrived
constexpr float PATIENT = 15;                 // who hasn't struck for so long does it, whatever threatens him,
constexpr float BRAVE = 5;                    // and goes on with it: one blow in fifteen seconds fells no boss
constexpr float FUTILE = 5;                   // a post that hasn't helped for so long isn't kept

// A circle to keep out of. The reach runs from its middle and for a creature holds its body and
// the room left to it; alive tells creatures, which can be targets, from missiles and burning
// ground.
struct Danger {
    Vector3 place, way;  // and where it goes in a second
    float reach;
    bool alive = false;
    float radius = 0;
};

// Without a weapon the reach is 0.
float weaponReach(const GameContext& context) {
    const auto& weapon = context.playerHero->weapon;
    return weapon ? weapon->Range() : 0;
}

// Passes over what sleeps, with all below it.
void addThrown(std::vector<Danger>& dangers, const Runtime::Members<Runtime::SceneObject>& objects) {
    for (const auto* object : objects) {
        if (!object->active()) continue;
        const auto* view = object->get<Client::Engine::MissileBehaviour>();
        const auto* missile = view ? view->missile : nullptr;
        // The hero's own missiles are no danger to him.
        if (missile && !missile->ownerIsHero)
            dangers.push_back({object->position(), Vector3(missile->direction), 0.9f});
        // A delayed zone knows its radius, but never counts for less than ZONE: a radius of 1
        // gives 1.5, one of 2 stays 2.
        const auto* blast = object->get<DelayedDamageZone>();
        if (object->get<IDamageZone>())
            dangers.push_back({object->position(), {}, std::max(ZONE, blast ? blast->radius : 0)});
        addThrown(dangers, object->children());
    }
}

std::vector<Danger> lookAround(const GameContext& context) {
    std::vector<Danger> dangers;
    // Room left to a creature must end inside the weapon's reach, or he would back away from
    // whatever he could hit. A range of 2 leaves min(2.2, 1.5) = 1.5, a range of 5 the full 2.2.
    const float chaser = std::min(CHASER, weaponReach(context) - STRIKING);
    for (const auto* creature : context.currentGame->GetCreatures())
        if (creature->active && !creature->hidden)
            dangers.push_back({Vector3(creature->pos), Vector3(creature->direction),
                               creature->radius + (creature->IsImmobile() ? std::min(TOWER, chaser) : chaser), true,
                               creature->radius});
    addThrown(dangers, Runtime::Scene::roots());
    return dangers;
}

// How near the dangers come to a place within half a second.
float threat(const std::vector<Danger>& dangers, Vector3 place) {
    // Sums how deep the place lies in each circle: 1.5 from the middle of a reach of 2 adds 0.5.
    // Zero means outside all of them at the four moments looked at. Height is left out.
    float sum = 0;
    for (const Danger& danger : dangers) {
        float nearest = 1e9f;
        for (const float time : {0.0f, 0.15f, 0.3f, 0.5f}) {
            const Vector3 gap = danger.place + danger.way * time - place;
            nearest = std::min(nearest, std::hypot(gap.x, gap.z));
        }
        if (nearest < danger.reach) sum += danger.reach - nearest;
    }
    return sum;
}

// Null when no creature is among the dangers.
const Danger* nearestCreature(const std::vector<Danger>& dangers, Vector3 here) {
    const Danger* nearest = nullptr;
    for (const Danger& danger : dangers)
        if (danger.alive && (!nearest || distance(danger.place, here) < distance(nearest->place, here)))
            nearest = &danger;
    return nearest;
}

// The nearest place from which a straight way leads to somebody, out of his reach; his own where there is none.
Vector3 openTo(const Danger& target, Vector3 here, float weaponReach) {
    Vector3 best = target.place;
    float least = 1e9f;
    // Tries rings from just outside the creature's reach up to where the weapon still touches its
    // body, with 16 places on each, 22.5 degrees apart.
    for (float gap = target.reach + 0.1f; gap < weaponReach + target.radius; gap += 0.5f)
        for (int i = 0; i < 16; ++i) {
            const float angle = static_cast<float>(i) * std::numbers::pi_v<float> / 8;
            const Vector3 place = target.place + Vector3{std::cos(angle), 0, std::sin(angle)} * gap;
            // The distance is compared first, so a ray is cast only for places that would be
            // better than the best so far.
            if (distance(place, here) >= least || Runtime::Navigation::cast(target.place, place).blocked) continue;
            least = distance(place, here);
            best = place;
        }
    return best;
}

Vector2 wayTo(Vector3 here, Vector3 goal) {
    // A goal off the walkable ground is moved to the nearest spot within 2 of it; where there is
    // none it stays as it is.
    const auto path = Runtime::Navigation::path(here, Runtime::Navigation::nearest(goal, 2).value_or(goal));
    const auto ahead = [&](Vector3 corner) { return distance(corner, here) > 0.05f; };  // not where it stands already
    const auto corner = std::ranges::find_if(path.corners, ahead);
    // With no corner ahead he heads straight for the goal. Only the direction on the ground
    // counts, at length 1.
    const Vector3 next = corner != path.corners.end() ? *corner : goal;
    const Vector3 way = Vector3{next.x - here.x, 0, next.z - here.z}.normalized();
    return {way.x, way.z};
}

}  // namespace

bool ChapterPlayer::seesResults(const Runtime::Probe& probe) {
    return probe.visible("Screens/Results/Popup/Panel/Foot/TapToClose") ||
           probe.visible("Screens/Results/Popup/Panel/Foot/NoThanks");
}

bool ChapterPlayer::playToResults(float limit) {
    return play([this] { return seesResults(probe); }, limit);
}

bool ChapterPlayer::play(const std::function<bool()>& over, float limit) {
    for (float time = 0; time < limit; time += GLANCE) {
        // Lets go of the stick before leaving, so the hero doesn't run on after the answer.
        if (over()) return steer({}), true;
        // Forgotten at each glance and set again by walk. Otherwise a dodge or a window would be
        // overridden by the goal of the glance before.
        goal.reset();
        if (!answerWindows()) steer(wish());
        probe.run(STEP);
        // The rest of the glance goes in small steps. Half a step of slack keeps rounding in the
        // float sum from adding one more. A dodge sets no goal, so its direction is simply held.
        for (float walked = STEP; walked < GLANCE - STEP / 2; walked += STEP) {
            if (goal) steer(walk(*goal));
            probe.run(STEP);
        }
    }
    return false;
}

bool ChapterPlayer::answerWindows() {
    constexpr const char* REVIVE = "Screens/Revive/Panel/Buttons/Revive";
    // The first visible button wins, so their order is a preference: Watch is looked for before
    // Revive, and the angel's second offer before the first.
    constexpr const char* ANSWERS[] = {"Screens/Revive/Panel/Buttons/Watch",  // a life that costs nothing
                                       "Dialogs/MessageBox/Panel/Buttons/Ok",
                                       "Dialogs/ReducedBank/Close",
                                       "Dialogs/LevelUp/Panel/Buttons/Ok",
                                       "Dialogs/LevelUp/Panel/TapToClose",
                                       "Screens/Angel/Panel/Second",
                                       "Screens/Angel/Panel/First",
                                       "Screens/Trainer/Panel/Close",
                                       "Screens/Merchant/Panel/Close",
                                       "Screens/FortuneWheel/Panel/Free/Buttons/Start",
                                       "Screens/FortuneWheel/Panel/Back",
                                       "Menu/EnergyBox/Panel/Close",  // his energy comes a moment after the map
                                       "Menu/Tabs/Map/Content/Play",
                                       "Dialogs/Consent/Panel/Answers/Accept"};
    for (const char* button : ANSWERS)
        if (probe.visible(button)) return steer({}), probe.tap(button);
    if (!probe.visible(REVIVE)) {
        // Cleared once the window is gone, so that the next fall is asked about anew.
        refused = false;
    } else {
        steer({});  // a life that can't be had is asked for once
        // The first time it taps Revive and remembers that. If the window is still there at a
        // later glance, the life wasn't given and it closes the window.
        return probe.tap(std::exchange(refused, true) ? "Screens/Revive/Panel/Close" : REVIVE);
    }
    if (const auto* roulette = probe.object("Screens/Roulette"); !roulette || !roulette->active()) return false;
    steer({});
    // Tries the cells in turn until a tap is taken. Whatever comes of it, the window counts as
    // answered and nobody steers beneath it.
    for (char cell = '1'; cell <= '9'; ++cell)
        if (probe.tap(std::string("Screens/Roulette/Panel/Strip/Cells/") + cell)) break;
    return true;
}

Vector2 ChapterPlayer::wish() {
    const auto& context = *GameRegister::Get<GameContext>();
    // While a stage changes there may be no hero, or one who isn't active; then the stick is let
    // go.
    if (!context.playerHero || !context.playerHero->active) return {};
    const Vector3 here = context.playerObject->position();
    const auto* light = probe.object("Battle/Stage/Door/Glow");
    return light && light->activeSelf() ? walk(light->position()) : fight(here);
}

// A way once chosen is followed closely: through a narrow gap one glance would lead past it, and the next one back.
Vector2 ChapterPlayer::walk(Vector3 to) {
    // Kept for play, which steers towards it again at each small step.
    goal = to;
    const auto& hero = GameRegister::Get<GameContext>()->playerObject;
    return hero ? wayTo(hero->position(), to) : Vector2();
}

Vector2 ChapterPlayer::fight(Vector3 here) {
    const auto& context = *GameRegister::Get<GameContext>();
    const auto dangers = lookAround(context);
    const auto& weapon = context.playerHero->weapon;
    // Seconds since the weapon last struck. An attack sets it to 0, all else adds a glance.
    waiting = weapon && weapon->IsActive() && weapon->HasAttacked() ? 0 : waiting + GLANCE;
    // Past 15 seconds brave is set to 5 at each glance until a blow lands. From then on it runs
    // down, so he fights on for about five seconds more.
    brave = waiting > PATIENT ? BRAVE : brave - GLANCE;
    // While he is brave no danger counts, which leads to the attack below instead of the dodge.
    const float now = brave > 0 ? 0 : threat(dangers, here);
    if (const Danger* target = nearestCreature(dangers, here); now <= 0 && target) {
        const bool inSight = !Runtime::Navigation::cast(here, target->place).blocked;
        // Counts how long something has stood between him and the target; a free line sets it
        // back.
        idle = inSight ? 0 : idle + GLANCE;
        const bool far = distance(target->place, here) > weaponReach(context) + target->radius;
        if (far) return walk(target->place);
        // A post has served once the target is in sight or he has reached it.
        if (inSight || (post && distance(*post, here) < NEAR)) post.reset();
        if (idle > 2) {  // it keeps to one place, or it would turn back half-way to another
            // Chosen when there is none, and again each time idle passes a multiple of 5 seconds,
            // as the creature may have moved on.
            if (!post || std::fmod(idle, FUTILE) < GLANCE) post = openTo(*target, here, weaponReach(context));
            return walk(*post);
        }
    }
    // Nothing threatens him and the target is in reach, or there is none: he stands.
    if (now <= 0) return {};
    // Stays zero if none of the 16 ways is better than his place, and then he doesn't move.
    Vector2 best;
    float least = now;
    for (int i = 0; i < 16; ++i) {
        const float angle = static_cast<float>(i) * std::numbers::pi_v<float> / 8;
        const Vector3 way{std::cos(angle), 0, std::sin(angle)};
        const auto walk = Runtime::Navigation::cast(here, here + way * 1.5f);
        // A way cut short by a wall costs extra: stopped after 0.5 it adds (1.5 - 0.5) * 0.5 =
        // 0.5, so he isn't drawn into corners.
        const float there = threat(dangers, walk.end) + (1.5f - walk.distance) * 0.5f;
        if (there < least) least = there, best = {way.x, way.z};
    }
    return best;
}

void ChapterPlayer::steer(Vector2 way) {
    const auto* stick = probe.object("Screens/Fight/Stick");
    if (!stick || !stick->active()) {  // the results have none
        // Without a stick no "Ended" can be sent, so the touch is forgotten and the next one
        // starts with "Began".
        holding = false;
        return;
    }
    const bool moves = way.length() > 0;
    // A touch has to run Began, Moved, Ended. The first direction begins it, later ones move it, a
    // zero ends it, and a zero with nothing held sends nothing.
    if (moves || holding) probe.joystick(way, !moves ? "Ended" : holding ? "Moved" : "Began");
    holding = moves;
}
