/*
 * Checks where damage numbers stand on the screen, how large they are, how they rise, fade and
 * keep apart, and when their container is given up. The fixture builds a scene with a camera, a
 * canvas as overlay and a pool of number objects, and hands overlay and pool to the notifier. The
 * tests then strike a creature or ask the notifier or a FloatingText directly, let time pass, and
 * read the Text widgets below the overlay. Numbers outlive the call that made them, so tests that
 * work in rounds wait 3.1 seconds for an empty overlay.
 */
#include <cmath>
#include <initializer_list>

#include "Battle.h"
#include "battle/damage/DamageInstance.h"
#include "battle/damage/DamageNotifier.h"
#include "common/ObjectPool.h"
#include "runtime/drawing/Camera.h"
#include "runtime/drawing/Screen.h"
#include "runtime/scene/Resources.h"
#include "runtime/widgets/Canvas.h"
#include "runtime/widgets/Graphic.h"
#include "scene/FloatingText.h"
#include "services/GameRegister.h"

namespace {

using Korvath::Damage::DamageNotifier;
using Korvath::Utils::ObjectPool;
using Runtime::Vector3;

struct DamageNumbers : Battle {
    DamageNumbers() : Battle(KORVATH_ASSETS) {
        SceneObject& camera = Runtime::Scene::create("Camera");
        camera.setTag("MainCamera");
        camera.setPosition({0, 10, 0});
        // Pitched by 90 degrees the camera looks straight down, so x and z on the floor become x
        // and y on the screen.
        camera.setAngles({90, 0, 0});
        camera.add<Runtime::Camera>();
        overlay.add<Runtime::Canvas>();
        pool.source = Runtime::Resources::objectTemplate("Gui/DamageNumbers");
        notifier.Init(&overlay, &pool);
    }
    std::vector<Runtime::Text*> shown() const { return overlay.allBelow<Runtime::Text>(); }
    // Compares centres, not outlines, and ignores depth. A gap of (49, 19) counts as covered, one
    // of (50, 0) doesn't.
    static bool covers(const SceneObject& number, Vector3 place) {
        const Vector3 gap = number.position() - place;
        return std::abs(gap.x) < 50 && std::abs(gap.y) < 20;
    }

    SceneObject& overlay = Runtime::Scene::create("Overlay");
    ObjectPool& pool = Runtime::Scene::create("Numbers").add<ObjectPool>();
    DamageNotifier& notifier = *Korvath::GameRegister::Get<DamageNotifier>();
    AiCreature& monster = addMonster(2, 3);
};

TEST_F(DamageNumbers, RiseOverWhoWasHitAndFade) {
    hit(monster, 12);
    hit(monster, 12);
    const auto numbers = shown();
    ASSERT_EQ(numbers.size(), 2u);
    EXPECT_EQ(numbers[0]->text(), "-12");
    const Vector3 first = numbers[0]->object().position(), second = numbers[1]->object().position();
    EXPECT_NE(first, second);
    const float tenth = static_cast<float>(Runtime::Screen::height()) / 10;
    // The number belongs a tenth of the screen's height above the point where the monster stands.
    const Vector3 wanted = Runtime::Camera::main()->toScreen({2, 0, 3}) + Vector3{0, tenth, 0};
    // How far chance may shift a number either way: on a screen 1920 high, 0.5 × 1920 / 19.2 = 50.
    // One more is allowed below for rounding.
    const float jitter = 0.5f * static_cast<float>(Runtime::Screen::height()) / 19.2f;
    EXPECT_NEAR(first.x, wanted.x, jitter + 1);
    EXPECT_NEAR(first.y, wanted.y, jitter + 1);

    // After 1.5 seconds the widgets found above must still exist, since they are read again; after
    // 3.1 seconds in total they must be gone.
    play(1.5f);
    EXPECT_GT(numbers[0]->object().position().y, first.y);
    EXPECT_LT(numbers[0]->alpha(), 0.3f);
    play(1.6f);
    EXPECT_TRUE(shown().empty());
}

TEST_F(DamageNumbers, CanBeReadWhereHitsLandTogether) {
    constexpr int ROUNDS = 30;
    int covered = 0;
    for (int round = 0; round < ROUNDS; ++round) {
        for (int i = 0; i < 3; ++i) hit(monster, 12);
        // Three hits without a frame between them give three pairs a round, 90 in the whole test,
        // of which four at most may cover each other.
        const auto numbers = shown();
        for (size_t i = 0; i < numbers.size(); ++i)
            for (size_t k = 0; k < i; ++k) covered += covers(numbers[i]->object(), numbers[k]->object().position());
        play(3.1f);
    }
    EXPECT_LT(covered, 5) << "as many as rounds if each fell where it liked";
}

TEST_F(DamageNumbers, NeverRunIntoEachOther) {
    const Korvath::Game::Behaviours::Helpers::FloatingText text(monster.behaviour->object());
    // The box is centred on the number's position. Its height is that of the digits rather than of
    // the line, so lines may come closer than their font size.
    const auto edges = [](const Runtime::Text& number) {
        constexpr float DIGITS = 0.7f;  // of the letters' height
        const Vector3 place = number.object().position();
        const Runtime::Vector2 size{number.textSize().x, number.fontSize() * DIGITS};
        return Runtime::Box2{place.x - size.x / 2, place.y - size.y / 2, size.x, size.y};
    };
    for (int round = 0; round < 30; ++round) {
        // Short and long numbers in turn; those above 2000 are critical and so larger. They follow
        // within half a second, so that older ones are still rising when the next appears.
        for (const int32_t value : {4065, 58, 123456, 558, 2489}) {
            text.ShowDamageNumber({.value = value, .isCrit = value > 2000});
            play(0.1f);
            const auto numbers = shown();
            for (size_t i = 0; i < numbers.size(); ++i)
                for (size_t k = 0; k < i; ++k) {
                    // The area is 0 as soon as the common box lacks width or height, so boxes that
                    // merely touch pass.
                    const Runtime::Box2 common = Runtime::overlap(edges(*numbers[i]), edges(*numbers[k]));
                    EXPECT_EQ(common.width * common.height, 0) << numbers[k]->text() << numbers[i]->text();
                }
        }
        play(3.1f);
    }
}

TEST_F(DamageNumbers, MakeRoomBelowTheBarsAtTheUpperEdge) {
    const SceneObject& high = addMonster(0, 4.5).behaviour->object();
    for (int i = 0; i < 12; ++i) notifier.Show(high, "-1234");
    constexpr float BARS = 185, RISE = 65;
    // A number still rises after it is placed, so room for that is kept free besides the bars: 250
    // in total, which leaves 1670 on a screen 1920 high.
    const float highest = static_cast<float>(Runtime::Screen::height()) - BARS - RISE;
    for (const auto* number : shown()) EXPECT_LT(number->object().position().y, highest);
}

TEST_F(DamageNumbers, LeaveTheHeroSeenAndWhatIsLeftOfHimReadable) {
    constexpr int ROUNDS = 100;
    SceneObject& health = Runtime::Scene::create("Number");
    health.add<Runtime::Text>();
    health.setParent(&heroObject);
    health.setPosition(heroObject.position() + Vector3{0, 0, 1.92f});  // in the middle of where they appear
    // The list is built before the first round, so both monsters already stand there while the
    // hero is the target.
    for (Creature* target : std::initializer_list<Creature*>{&hero, &addMonster(0, 0), &addMonster(0, -1.9)}) {
        int covered = 0;
        for (int round = 0; round < ROUNDS; ++round) {
            hit(*target, 1);
            // Looks once at the moment of the hit and once 0.3 seconds later, because a number
            // that starts clear of him could still rise over him.
            for (const float later : {0.0f, 0.3f}) {
                play(later);
                for (const SceneObject* part : {&health, &heroObject})
                    covered += covers(shown().front()->object(), Runtime::Camera::main()->toScreen(part->position()));
            }
            play(3.1f);
        }
        EXPECT_EQ(covered, 0) << "a third of them if they fell where they liked";
    }
}

TEST_F(DamageNumbers, StandWhereTheyBelongAlsoInAnotherWindow) {
    Runtime::Screen::resize(1600, 900);
    notifier.Show(monster.behaviour->object(), "here");
    // A tenth of the new height is 90. The shift by chance is at most 0.5 × 900 / 19.2 = 23.4
    // here, which the 25 below just allow.
    const Vector3 wanted = Runtime::Camera::main()->toScreen({2, 0, 3}) + Vector3{0, 90, 0};
    const Vector3 place = shown().front()->object().position();
    EXPECT_NEAR(place.x, wanted.x, 25);
    EXPECT_NEAR(place.y, wanted.y, 25);
}

TEST_F(DamageNumbers, AreWholeAlsoBesideTheEdge) {
    for (const float x : {-5.4f, 5.4f}) hit(addMonster(x, 0), 12345);
    ASSERT_EQ(shown().size(), 2u);
    for (const auto* number : shown()) {
        const float half = number->textSize().x / 2, place = number->object().position().x;
        EXPECT_GE(place - half, 0);
        EXPECT_LE(place + half, static_cast<float>(Runtime::Screen::width()));
    }
}

TEST_F(DamageNumbers, AreAsLargeAsTheHitMatters) {
    using Korvath::Model::Damage::DamageElement;
    const Korvath::Game::Behaviours::Helpers::FloatingText text(monster.behaviour->object());
    struct Case {
        DamageElement element;
        bool isCrit;
        float height;
    };
    for (const auto& [element, isCrit, height] :
         {Case{DamageElement::Physical, false, 50}, Case{DamageElement::Physical, true, 70},
          Case{DamageElement::Poison, false, 40}, Case{DamageElement::Fire, false, 40}}) {
        text.ShowDamageNumber({.element = element, .value = 12, .isCrit = isCrit});
        // No frame passes between the cases, so the earlier numbers are still there and the newest
        // is taken from the back.
        EXPECT_EQ(shown().back()->fontSize(), height);
    }
}

TEST_F(DamageNumbers, GiveTheirContainerBackAfterAWhile) {
    notifier.Show(monster.behaviour->object(), "one");
    for (int i = 0; i < 200; ++i) frame();
    // Showing something starts the wait anew: the container goes with the 240th frame after this
    // call, not with the 40th, which would be the 240th after the first.
    notifier.Show(monster.behaviour->object(), "two");
    for (int i = 0; i < 239; ++i) frame();
    EXPECT_EQ(overlay.children().size(), 1u);
    frame();
    EXPECT_TRUE(overlay.children().empty());
    notifier.Show(monster.behaviour->object(), "three");
    EXPECT_EQ(shown().size(), 1u);

    // Without an overlay there is nothing to read afterwards; the call must simply return.
    notifier.Init(nullptr, &pool);
    notifier.Show(monster.behaviour->object(), "four");
}

}  // namespace
