/*
 * Places effects from the game's own templates on or between bodies and checks what they do to
 * size, materials, hit points and pixels. Rings and links are compared by their scale, beams and
 * spheres by the damage they deal as time passes. The crowd is photographed twice, with sparks and
 * without, and the difference is counted around each body. The fixtures share the battle's hero,
 * who is the victim of the beams and the source of the spheres.
 */
#include "../battle/Battle.h"
#include "../runtime/system/OwnWindow.h"
#include "battle/effects/Effects.h"
#include "battle/effects/TemporalEffects.h"
#include "game/config/ConfigRepository.h"
#include "game/config/JsonConfigResolver.h"
#include "runtime/base/Random.h"
#include "runtime/drawing/Camera.h"
#include "runtime/drawing/Light.h"
#include "runtime/drawing/Particles.h"
#include "runtime/drawing/Renderer.h"
#include "runtime/physics/Collider.h"
#include "runtime/scene/Layers.h"
#include "runtime/scene/Resources.h"
#include "runtime/system/Window.h"
#include "scene/animation/AbstractAnimationController.h"
#include "scene/hero/CurrentHeroWeaponSelector.h"
#include "scene/makers/CreatureMaker.h"
#include "scene/visuals/CollisionHandlers.h"
#include "scene/visuals/CreatureEffects.h"
#include "scene/visuals/HeroEffects.h"
#include "scene/visuals/LinkEffect.h"

namespace {

using namespace Korvath::Game::Scene::Effects;
using Runtime::Vector3;

struct BodyEffects : Battle {
    BodyEffects() : Battle(KORVATH_ASSETS) {}
};

TEST_F(BodyEffects, TheRingShowsTheReachWhateverTheHerosSize) {
    // The effects hang below the hero and inherit his scale, so the ring's local scale has to make
    // up for the 2.
    heroObject.setLocalScale({2, 2, 2});
    SceneObject& made = copy(*Runtime::Resources::objectTemplate("Hero/Effects"), {.parent = &heroObject});
    auto& effects = *made.get<HeroEffects>();
    // Switched on first, so that Reset has something to switch off.
    effects.shields->setActive(true);
    effects.Reset();
    EXPECT_FALSE(effects.shields->active());
    EXPECT_NEAR(distance(effects.attackRadius->localScale(), {0.44f, 0.44f, 1}), 0, 1e-6f);
    effects.SetAttackRadius(2.5f);
    EXPECT_NEAR(effects.attackRadius->localScale().x, 1.19f, 1e-6f);
}

TEST_F(BodyEffects, ALinkReachesToTheOtherEnd) {
    SceneObject& other = Runtime::Scene::create("Other");
    other.setPosition({0, 3, 6});
    auto& link = Runtime::Scene::create("Link").add<LinkEffect>();
    link.other = other;
    frame();
    // Only the distance along the ground counts: 6 in depth gives a scale of 3, half the length,
    // and the height of 3 is left out.
    EXPECT_EQ(link.object().localScale(), (Vector3{3, 1, 1}));
    // Either sign is right, since the link looks the same from both ends.
    EXPECT_NEAR(std::abs((link.object().rotation() * Vector3::RIGHT).z), 1, 1e-5f) << "its length lies along the way";
}

// A beam of the game's own between two ends that stand or walk.
struct Beams : BodyEffects {
    Beams() {
        // Enough to outlast the burns of all cases, so that the loss can be measured each time.
        hero.hp.Reset(100'000);
        addMonster(4, 5);  // as long as one is left, the hero can be hurt
    }
    // The beam is a child of the near end and is told of the far one, so moving either end moves
    // or stretches it.
    SceneObject& link(const char* source) {
        SceneObject& beam = copy(*Runtime::Resources::objectTemplate(source), {.parent = &near});
        beam.get<LinkEffect>()->other = far;
        return beam;
    }
    int32_t lost() const { return hero.hp.maxValue - hero.hp.value; }

    SceneObject &near = Runtime::Scene::create("Near"), &far = Runtime::Scene::create("Far");
};

// In each case the beam first passes the hero at a depth of 2, for at x = 0 it is halfway between
// ends at 0 and 4. The jump then brings that middle to 0, right onto him, whether one end moved or
// both.
TEST_F(Beams, WarnWhomTheyJumpAcross) {
    const struct {
        const char* what;
        Vector3 near, far, nearThen, farThen;
    } cases[] = {
        {"far", {-3, 0, 0}, {3, 0, 4}, {-3, 0, 0}, {3, 0, 0}},
        {"near", {-3, 0, 4}, {3, 0, 0}, {-3, 0, 0}, {3, 0, 0}},
        {"both", {-3, 0, 4}, {3, 0, 0}, {-3, 0, 2}, {3, 0, -2}},
    };
    SceneObject& beam = link("Prefabs/Effects/GhostDamageLink");
    for (const auto& one : cases) {
        near.setPosition(one.near);
        far.setPosition(one.far);
        play(1);
        // Taken anew in each case, as the case before has already cost him hit points.
        const int32_t before = lost();
        near.setPosition(one.nearThen);
        far.setPosition(one.farThen);
        play(0.5f);
        // Half a second after the jump the beam is already drawn across him but does no harm yet;
        // the damage has to come within the next 0.2 s.
        EXPECT_TRUE(beam.below<Runtime::MeshRenderer>()->bounds().contains({0, beam.position().y, 0})) << one.what;
        EXPECT_EQ(lost(), before) << one.what;
        play(0.2f);
        EXPECT_GT(lost(), before) << one.what;
    }
}

TEST_F(Beams, BurnAtOnceWhomTheyWalkInto) {
    near.setPosition({-3, 0, 0});
    far.setPosition({3, 0, 4});
    link("Prefabs/Effects/GhostDamageLink");
    play(1);
    EXPECT_EQ(lost(), 0);
    // The far end goes 0.1 a frame, so the beam's middle nears him by 0.05. Such small steps are
    // no jump and earn no time of warning.
    for (float z = 4; z > 0; z -= 0.1f) {
        far.setPosition({3, 0, z});
        frame();
    }
    EXPECT_GT(lost(), 0);
}

TEST_F(Beams, OfLightningKeepTheirSparks) {
    auto& sparks = *link("Prefabs/Effects/HitShockConnect").get<Runtime::Particles>();
    sparks.play();
    // Both ends are still in one place here, so the link has no length. The next frame stretches
    // it to 5, and the sparks must survive that.
    frame();
    far.setPosition({3, 0, 4});
    frame();
    EXPECT_TRUE(sparks.playing());
}

TEST_F(BodyEffects, AMonsterWearsWhatASkillSays) {
    auto& looks = heroObject.add<CreatureMaterialByEffect>();
    auto& renderer = heroObject.add<Runtime::MeshRenderer>();
    renderer.setMaterials({"red", "blue"});
    looks.renderer = renderer;
    looks.materialByType = {{CreatureEffectType::Incorporeal, "Ghost"}};
    // No material is listed for this type, so the renderer keeps its own.
    looks.ToggleMaterial(CreatureEffectType::Immunity);
    EXPECT_EQ(renderer.materials().front(), "red");
    looks.ToggleMaterial(CreatureEffectType::Incorporeal);
    // The one listed material goes into each slot, so the number of slots stays the same.
    EXPECT_EQ(renderer.materials(), (std::vector<std::string>{"Ghost", "Ghost"}));
}

// Everybody side by side, as the camera of a fight sees them. One look with sparks and one without tell whose are seen.
struct Crowd : BodyEffects {
    static constexpr int COLUMNS = 7, ROWS = 10, APART = 3;

    Crowd() {
        Runtime::windowOpened = true;
        SceneObject& eye = Runtime::Scene::create("Camera");
        eye.setTag("MainCamera");
        eye.setAngles({70, 0, 0});
        eye.setPosition(eye.forward() * -40);
        eye.add<Runtime::Camera>().orthographicSize = 19;
        Runtime::Scene::create("Sun").add<Runtime::Light>();
        // The definitions have to be resolved before the repository is asked for its creatures
        // below.
        Korvath::Game::Config::JsonConfigResolver::ProcessAll();
        enter("Prefabs/Hero/HeroRanged");
        enter("Prefabs/Hero/HeroMelee");
        for (const auto& [id, def] : GameRegister::Get<Korvath::Game::Config::ConfigRepository>()->GetCreatures())
            enter(Korvath::Game::Scene::CreatureMaker::BuildMonsterTemplatePath(*def));
    }

    void enter(const std::string& name) {
        const auto* source = Runtime::Resources::objectTemplate(name);
        if (!source) return;  // a pet
        const int place = static_cast<int>(company.size());
        SceneObject& body = copy(*source);
        // Places fill row by row around the middle: number 8 is in column 1 and row 1, so it
        // stands at x = (1 - 3) * 3 = -6 and z = (1 - 5) * 3 = -12. A name without a template
        // takes up no place, as the number is that of the bodies already there.
        body.setPosition(Vector3(place % COLUMNS - COLUMNS / 2, 0, place / COLUMNS - ROWS / 2) * APART);
        auto& view = *body.get<Client::Engine::CreatureBehaviour>();
        // Behaviour and animation are switched off so that bodies hold still and sparks are what
        // differs between the pictures.
        view.setEnabled(false);
        if (auto* mover = body.get<Client::Animation::AbstractAnimationController>()) mover->setEnabled(false);
        company.push_back(&view);
    }

    std::vector<Client::Engine::CreatureBehaviour*> company;
};

TEST_F(Crowd, SparksAreSeenOnWhoeverIsHit) {
    constexpr int AROUND = 70, ENOUGH = 250;  // pixels: 50 are one unit
    // With nobody there the loops below would pass without checking anything.
    ASSERT_GT(company.size(), 60u);
    Runtime::Random::seed(1);  // once in some hundred times chance lets too few fly beside somebody small
    for (auto* view : company) view->effectOnHit->play();
    frame(0.05f);
    const auto with = Runtime::Window::photograph();
    // No frame is played between the pictures, so nothing but the sparks can have changed.
    for (auto* view : company) view->effectOnHit->setEnabled(false);
    const auto without = Runtime::Window::photograph();
    for (auto* view : company) {
        const Vector3 middle = Runtime::Camera::main()->toScreen(view->object().position());
        int seen = 0;
        // The square is 140 pixels wide, just under the 150 between neighbours in a row, so
        // squares beside each other do not overlap. More than 250 of its 19600 pixels must differ,
        // each by over 0.2 summed over the three colours.
        for (int x = -AROUND; x < AROUND; ++x)
            for (int y = -AROUND; y < AROUND; ++y) {
                const Runtime::Vector2 pixel{middle.x + static_cast<float>(x), middle.y + static_cast<float>(y)};
                const Runtime::Color a = with.at(pixel), b = without.at(pixel);
                seen += std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b) > 0.2f;
            }
        EXPECT_GT(seen, ENOUGH) << view->object().name();
    }
}

// The spheres of the hero's own template, as abilities set them up.
struct Spheres : BodyEffects {
    // Leaves the effect and the chain damage to the caller. The damage has a source because it is
    // dealt in the hero's name.
    template <class T>
    T& put(const char* source, double x) {
        SceneObject& ball = copy(*Runtime::Resources::objectTemplate(source));
        ball.setPosition({static_cast<float>(x), 0.5f, 0});
        T& handler = *ball.get<T>();
        handler.baseDamage = 100;
        handler.source = &hero;
        return handler;
    }
    AiCreature& monster = addMonster(3, 0);
};

TEST_F(Spheres, HitAndBurnWhomTheyTouch) {
    auto& fire = put<EffectOnCollision>("Hero/FireSphere", 3);
    fire.damageElement = Korvath::Model::Damage::DamageElement::Fire;
    fire.effect = std::make_shared<Korvath::Model::Effects::BurnEffect>(10);
    // The sphere is put where the monster stands, so they touch without either having to move.
    play(0.1f);
    EXPECT_LT(monster.hp.value, monster.hp.maxValue);
    EXPECT_TRUE(monster.effects->HasEffect("Burn"));
}

TEST_F(Spheres, HitWithoutAnEffectAndSaySo) {
    // No effect is set here; the damage must be dealt all the same, and the lack logged once.
    put<EffectOnCollision>("Hero/IceSphere", 3);
    play(0.1f);
    EXPECT_LT(monster.hp.value, monster.hp.maxValue);
    EXPECT_EQ(lines("Effect is not set on EffectOnCollision before activation!"), 1);
}

TEST_F(Spheres, SparkOverToNeighbours) {
    // The neighbour is 3 away from the one who is hit, while the other is more than 8 away and
    // must stay unhurt.
    auto& neighbour = addMonster(3, 3);
    auto& away = addMonster(-4, -5);
    put<ShockOnCollision>("Hero/EnergySphere", 3).chainDamage = 50;
    play(0.1f);
    EXPECT_LT(monster.hp.value, monster.hp.maxValue);
    EXPECT_LT(neighbour.hp.value, neighbour.hp.maxValue);
    EXPECT_TRUE(away.hp.IsFull());
}

}  // namespace
