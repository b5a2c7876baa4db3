/*
 * Drops coins and loot through the pickup maker and follows them until the run has them. The
 * fixture starts each test with an empty floor and no experience, and its helpers read back the
 * values and name labels found below the level root. From there pickups are consumed at once, fly
 * to the hero after a win, or go along to the next stage.
 */
#include "../../gui/battle/StageTest.h"
#include "data/HeroParams.h"
#include "game/run/PickupBehaviour.h"
#include "game/run/PickupMaker.h"
#include "game/run/SceneObjects.h"
#include "protocol/Items.h"
#include "runtime/base/Time.h"
#include "runtime/drawing/Renderer.h"
#include "runtime/physics/Collider.h"
#include "scene/makers/SceneObjectMaker.h"

using Generated::Korvath::Model::BonusItem;
using Generated::Korvath::Model::EquipmentItem;
using Generated::Korvath::Model::ScrollItem;
using Korvath::makeShared;
using Korvath::Common::BonusType;
using Korvath::Common::CurrencyType;
using Korvath::Game::Behaviours::PickupBehaviour;

namespace {

struct Pickups : StageTest {
    Pickups() {
        // The fight stands still, or it would bring pickups of its own.
        context.gameMaster->ChangeStatus(Korvath::Game::GameStatus::Inactive);
        // The order matters: consuming adds to the experience, so that is zeroed only afterwards.
        // With a bonus factor of 1 the tests can compare the experience with the plain sum of the
        // coins.
        probe->run(2);
        maker.ConsumeAll();
        run().experience = 0;
        context.playerHero->heroParams->xpBonus = 1;
    }
    static std::vector<int32_t> lying() {
        std::vector<int32_t> values;
        for (const auto* pickup : the<Korvath::Scene::SceneObjects>().levelRoot->allBelow<PickupBehaviour>())
            values.push_back(pickup->value);
        // Sorted from high to low, so that the order in which the coins were made doesn't matter
        // to a comparison.
        std::ranges::sort(values, std::greater());
        return values;
    }

    // What stands below the items that lie on the floor.
    static std::vector<Runtime::WorldText*> names() {
        return the<Korvath::Scene::SceneObjects>().levelRoot->allBelow<Runtime::WorldText>();
    }
    static std::string lootWithName(const std::string& name) {
        for (const auto* label : names())
            if (label->text.starts_with(name)) return label->text;
        return {};
    }

    Korvath::Game::Scene::PickupMaker& maker = *context.maker->pickupMaker();
};

TEST_F(Pickups, CoinsAddUpToWhatTheMonsterHeld) {
    using Values = std::vector<int32_t>;
    // The second number caps how many coins fall. 23 in at most 10 coins gives 2 each with 3 left
    // over, so three coins hold 3 and seven hold 2. A total of 0 drops nothing, and 40 becomes
    // twenty coins of 2 although 50 would be allowed.
    const struct {
        int32_t total, most;
        Values coins;
    } CASES[] = {
        {0, 10, {}},
        {7, 10, {1, 1, 1, 1, 1, 1, 1}},
        {23, 10, {3, 3, 3, 2, 2, 2, 2, 2, 2, 2}},
        {40, 50, Values(20, 2)},
    };
    float experience = 0;
    for (const auto& drop : CASES) {
        maker.CreateCoins({}, drop.total, drop.most);
        EXPECT_EQ(lying(), drop.coins) << drop.total;
        maker.ConsumeAll();
        EXPECT_EQ(lying(), Values());
        // The expected sum grows within the comparison, as the run keeps its experience from case
        // to case: 0, 7, 30, 70.
        EXPECT_EQ(run().experience, experience += static_cast<float>(drop.total));
    }
}

TEST_F(Pickups, WaitForTheWinAndThenFlyToTheHero) {
    maker.CreateCoins(context.playerObject->position() + Runtime::Vector3{1, 0, 1}, 30, 10);
    maker.CreateLoot(context.playerObject->position(), makeShared<ScrollItem>(CurrencyType::RING_SCROLL, 2));
    maker.CreateLoot(context.playerObject->position(), makeShared<EquipmentItem>(CurrencyType::SPEAR_RARE, int16_t{1}));
    maker.CreateLoot(context.playerObject->position(), makeShared<BonusItem>(BonusType::EQUIP_REROLL_RUNE, 1));
    probe->run(4);
    // Ten coins of 3 and three pieces of loot. After four seconds beside the hero none of them has
    // been taken, because the stage isn't won.
    EXPECT_EQ(lying().size(), 13u);
    EXPECT_EQ(lootWithName(say("{SpearName}")), say("{SpearName} ({rare})"));
    EXPECT_EQ(run().experience, 0);
    maker.CollectAll();
    probe->run(1.5f);  // who can't reach him is taken after a second
    EXPECT_EQ(lying().size(), 0u);
    EXPECT_EQ(run().experience, 30);
    // One scroll item with an amount of 2 arrives as two entries.
    EXPECT_EQ(run().scrolls.size(), 2u);
    EXPECT_EQ(run().items.size(), 1u);
    EXPECT_EQ(run().bonuses.size(), 1u);
}

TEST_F(Pickups, ThatStillLieThereGoThroughTheDoorWithTheHero) {
    maker.CreateCoins({}, 30, 10);
    maker.CreateLoot({}, makeShared<ScrollItem>(CurrencyType::RING_SCROLL, 2));
    enterNextStage();
    EXPECT_GE(run().experience, 30) << "what was still in the air may bring him some more";
    EXPECT_EQ(run().scrolls.size(), 2u);
}

TEST_F(Pickups, NamesFadeAfterAWhileAndComeWithEachFindAnew) {
    const auto drop = [&] { maker.CreateLoot({}, makeShared<BonusItem>(BonusType::EQUIP_REROLL_RUNE, 1)); };
    // Counts only labels at full opacity; one that has begun to fade no longer matches 1.
    const auto shown = [] { return std::ranges::count(names(), 1.0f, [](const auto* name) { return name->color.a; }); };
    // The second pass runs after everything was consumed, so that it meets labels that have been
    // used before.
    for (const char* find : {"new", "from the pool"}) {
        drop();
        probe->run(3);
        EXPECT_EQ(shown(), 1) << find;
        Runtime::Time::setScale(0);
        probe->run(5);
        Runtime::Time::setScale(1);
        EXPECT_EQ(shown(), 1) << "a pause doesn't count";
        drop();
        // By now the first label has had five unpaused seconds and has faded, while the second has
        // had two. Both still exist, hence one shown out of two.
        probe->run(2);
        EXPECT_EQ(shown(), 1) << find;
        EXPECT_EQ(names().size(), 2u);
        maker.ConsumeAll();
    }
}

TEST_F(Pickups, NamesStayWithinTheRoomWhereverTheThingLies) {
    const Runtime::Bounds room = the<Korvath::Scene::SceneObjects>().walkArea->bounds();
    // One item lies on each side edge of the walkable area, where a centred label would stick out.
    // The small tolerance below absorbs rounding.
    for (const float side : {room.min().x, room.max().x})
        maker.CreateLoot({side, 0, -10}, makeShared<EquipmentItem>(CurrencyType::SPEAR_RARE, int16_t{1}));
    probe->run(2);
    ASSERT_EQ(names().size(), 2u);
    for (const auto* name : names()) {
        EXPECT_GE(name->bounds().min().x, room.min().x - 0.01f);
        EXPECT_LE(name->bounds().max().x, room.max().x + 0.01f);
    }
}

}  // namespace
