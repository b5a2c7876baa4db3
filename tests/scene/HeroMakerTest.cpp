/*
 * Dresses figures in armour and weapons and carries a hero from one game to the next. The dressing
 * cases call the equipment code on a copied figure and count the meshes that hang below it. The
 * stage cases need more: sheets are loaded, resources initialised and skills defined before a
 * maker can build a hero on the player's body. From then on each game follows one path, in which
 * the hero is initialised, frames are played and the body is reset before the game goes away.
 */
#include "scene/hero/HeroMaker.h"

#include "../battle/Battle.h"
#include "battle/hero/IHeroSkill.h"
#include "data/DataProvider.h"
#include "data/ResourceManager.h"
#include "data/SceneData.h"
#include "data/UserProfile.h"
#include "game/config/ConfigRepository.h"
#include "protocol/Profile.h"
#include "runtime/base/Files.h"
#include "runtime/drawing/MeshCombiner.h"
#include "runtime/drawing/SkinnedMesh.h"
#include "runtime/motion/Animator.h"
#include "runtime/physics/Navigation.h"
#include "runtime/scene/Resources.h"
#include "scene/animation/HeroWeaponKeeper.h"
#include "scene/controls/EnemyScanner.h"
#include "scene/hero/HeroMeshCombiner.h"
#include "scene/hero/KorvathMeshCombiner.h"
#include "services/GameRegister.h"

namespace {

using Drund::Skills::SkillDef;
using Korvath::GameRegister;
using Korvath::Baking::KorvathMeshCombiner;
using Korvath::Game::Scene::HeroMaker;
using Korvath::Model::Skills::Heroic::Features::WeaponFeatureDef;
using Strings = std::vector<std::string>;

struct Dressing : Battle {
    Dressing() : Battle(KORVATH_ASSETS) {}

    // Declared first, because the two references below are looked up on it.
    SceneObject& figure = copy(*Runtime::Resources::objectTemplate("Hero/Figure"));
    KorvathMeshCombiner& body = *figure.get<KorvathMeshCombiner>();
    const Client::Animation::HeroWeaponKeeper& weapons = *figure.get<Client::Animation::HeroWeaponKeeper>();
};

TEST_F(Dressing, FindsItsPartsByTheirSet) {
    body.Prepare();
    // The shared body comes first and then the three parts of the set. Without a body template
    // just those three are left, as the last check shows.
    EXPECT_EQ(body.PartPaths(12, false),
              (Strings{"Hero/Korvath/Body/Prefabs/body", "Hero/Korvath/Armor12/Prefabs/armor_12_body",
                       "Hero/Korvath/Armor12/Prefabs/armor_12_pants", "Hero/Korvath/Armor12/Prefabs/armor_12_hair"}));
    // Set -1 is spelled "default" in the paths, and menus have parts of their own with a suffix.
    EXPECT_EQ(body.PartPaths(-1, true)[1], "Hero/Korvath/Armordefault/Prefabs/armor_default_body_menu");
    body.hasBodyTemplate = false;
    EXPECT_EQ(body.PartPaths(1, false).size(), 3u);
}

// Every set that an item names exists, in the fight and in menus.
TEST_F(Dressing, PutsOnWhateverIsWorn) {
    for (const bool menu : {false, true}) {
        for (const int16_t set : {-1, 1, 11, 26, 43}) {
            HeroMaker::ApplyEquipment(figure, set, "BROAD_SWORD", nullptr, menu);
            EXPECT_EQ(weapons.selectedWeapon->name(), "BroadSword");
            // The count stays the same from set to set, which shows that the former parts are
            // removed before new ones are put on.
            EXPECT_EQ(figure.allBelow<Runtime::SkinnedMesh>().size(), menu ? 4u : 5u) << set;
        }
        // An empty weapon name is allowed and selects entry 0.
        HeroMaker::ApplyEquipment(figure, -1, "", nullptr, menu);
        EXPECT_EQ(weapons.selected, 0) << "the bare hand";
        // Cleared by hand, so that the round for menus starts from an undressed figure.
        for (const auto* part : figure.allBelow<Runtime::SkinnedMesh>()) part->object().destroy();
    }
    // A part that could not be found would have been logged, so this covers the paths of all the
    // sets above.
    EXPECT_EQ(lines("doesn't exist"), 0);
}

TEST_F(Dressing, GoesOnWithoutABody) {
    // The bones are looked up by name, so renaming their root leaves the armour nothing to hang
    // on. The weapon must be chosen nevertheless.
    figure.child("Model")->child("Armature")->setName("Bones");
    HeroMaker::ApplyEquipment(figure, 1, "AXE", nullptr, false);
    EXPECT_EQ(weapons.selectedWeapon->name(), "Axe");
}

// The developers' own figure, of which the test assets have a body and a weapon.
TEST_F(Battle, ATestFigureIsPutTogetherFromItsEquipment) {
    SceneObject& figure = Runtime::Scene::create("Figure");
    SceneObject* above = &figure;
    // Each bone becomes the child of the one before, giving Root, Spine and Rifle in a chain.
    for (const char* name : {"Root", "Spine", "Rifle"}) {
        SceneObject& bone = Runtime::Scene::create(name);
        bone.setParent(above);
        above = &bone;
    }
    SceneObject& root = *figure.child("Root");
    root.add<Runtime::MeshCombiner>();
    auto& animator = root.add<Runtime::Animator>();
    figure.add<HeroMeshCombiner>();
    frame();
    EXPECT_TRUE(root.child("Skin_skinned"));
    // The second Rifle is the weapon itself, hung below the bone of the same name.
    EXPECT_TRUE(root.child("Spine")->child("Rifle")->child("Rifle"));
    // A piece that is lacking is logged and skipped, and the rest is still put together.
    EXPECT_EQ(lines("Resource 'Hero/equip/male/base/meshes/base_helmet1' doesn't exist!"), 1);
    EXPECT_EQ(animator.value("Layer10"), 1);

    TestWeaponSwitcher switcher(animator, TestWeaponSwitcher::Melee2h);
    switcher.SwitchTo(TestWeaponSwitcher::Unarmed);
    // Switching takes the weight from the old state's layer and gives it to the new one's.
    EXPECT_EQ(animator.value("Layer8"), 0);
    EXPECT_EQ(animator.value("Layer6"), 1);
    // An unknown state is logged and must leave the current one as it was.
    switcher.TurnOn(5);
    EXPECT_EQ(switcher.currentState, TestWeaponSwitcher::Unarmed);
    EXPECT_EQ(lines("Unknown weapon animation state: 5"), 1);
}

// The run's hero goes from one stage to the next.
struct Stages : Battle {
    Stages() : Battle(KORVATH_ASSETS) {
        // Only the address is handed over, so the destructor has to take it back before the member
        // is gone.
        DataProvider::SetInstance(&data);
        // The type of each sheet's rows is deduced from the deque that is passed in, and the same
        // type then tells the loader how to read the file.
        data.eachSheet([this]<class T>(std::string_view name, std::deque<T>&) {
            data.LoadXml<T>(Runtime::Files::readText(DataProvider::GetConfigFilePath(KORVATH_ASSETS, name)));
        });
        GameRegister::Get<Korvath::Resources::ResourceManager>()->Initialize(data, {});
        define(8300, "HeroWeaponSkill");
        define(8110, "HeroMeleeSkill");
        define(8901, "HeroLeapSkill");
        run.hero = Korvath::makeShared<Generated::Korvath::Messages::Structures::HeroStructure>();
        run.hero->id = 1;
        // The list needs its slots beforehand, as slot 0 is later written by index to hold the
        // weapon.
        run.hero->equipment.resize(6);
    }
    ~Stages() override { DataProvider::SetInstance(nullptr); }

    // Each skill gets the same missile and weapon feature, so whether a hero ends up with a
    // feature depends on his equipment and not on gaps in these definitions.
    static void define(int32_t id, const std::string& type) {
        SkillDef def;
        def.id = id;
        def.name = type;
        def.skillType = "Korvath.Model.Skills.Heroic." + type;
        def.customParams = Runtime::Value::Map{{"baseSpeed", 1.0}, {"chargeTime", 1.0}};
        def.missileDef = std::make_shared<Korvath::Model::Skills::MissileDef>();
        def.weaponFeatureDef = std::make_shared<WeaponFeatureDef>(WeaponFeatureDef{
            .controllClass = "Korvath.Model.Skills.Heroic.Features.CritChanceFeature", .values = {1, 2, 3}});
        GameRegister::Get<Korvath::Game::Config::ConfigRepository>()->AddSkillDef(
            std::make_shared<const SkillDef>(std::move(def)));
    }

    DataProvider data;
    Korvath::Model::SceneData& run = *GameRegister::Get<Korvath::Model::UserProfile>()->GetSceneData();
    SceneObject& player = copy(*Runtime::Resources::objectTemplate("Prefabs/Hero/HeroRanged"));
};

TEST_F(Stages, HandOnHitPointsAndTheLastChance) {
    Drund::KorvathGame first, second;
    const auto& view = *player.get<HeroView>();
    HeroMaker maker(first);
    // The two numbers are x and z; the height stays 0.
    maker.InitPlayer(player, 2, -1);
    ASSERT_TRUE(view.GetHero());
    EXPECT_EQ(first.mainPlayer, view.GetHero());
    EXPECT_EQ(player.position(), (Runtime::Vector3{2, 0, -1}));
    EXPECT_TRUE(view.GetHero()->hp.IsFull());
    frame();
    // Values that a new hero would not have, so finding them again proves that they were handed
    // on.
    view.GetHero()->hp.ChangeTo(37, false);
    view.GetHero()->lastChanceUsed = true;
    // Takes the hero and his scanner off the body and stops the walker, but keeps the body itself
    // for the next game.
    maker.ResetPlayerObject(&player);
    EXPECT_FALSE(view.GetHero());
    EXPECT_FALSE(player.get<Korvath::Controls::Scan::EnemyScanner>());
    EXPECT_FALSE(player.get<Runtime::Walker>()->enabled());
    frame();

    // Maker and game are both new here, so the 37 and the used chance can't come from either; they
    // have to outlive the first game elsewhere.
    HeroMaker(second).InitPlayer(player, 0, 0);
    EXPECT_EQ(view.GetHero()->hp.value, 37);
    EXPECT_TRUE(view.GetHero()->lastChanceUsed);
    frame();
    HeroMaker(second).ResetPlayerObject(&player);
}

TEST_F(Stages, ArmTheHeroWithWhatHeWears) {
    using Korvath::Common::CurrencyType;
    struct Row {
        int32_t hero;
        CurrencyType weapon;
        bool feature, leaps;
    };
    // Of the three spears just the epic one brings a weapon feature. The second hero has one
    // passive skill, the first has none.
    for (const Row& row :
         {Row{1, CurrencyType::SPEAR, false, false}, Row{1, CurrencyType::SPEAR_RARE, false, false},
          Row{1, CurrencyType::SPEAR_EPIC, true, false}, Row{2, CurrencyType::BROAD_SWORD, false, true}}) {
        run.hero->id = row.hero;
        run.hero->equipment[0] = Korvath::makeShared<Generated::Korvath::Model::EquipmentItem>(row.weapon, int16_t{1});
        Drund::KorvathGame game;
        HeroMaker maker(game);
        maker.InitPlayer(player, 0, 0);
        const Hero& made = *player.get<HeroView>()->GetHero();
        EXPECT_TRUE(made.weapon);
        EXPECT_EQ(made.weaponFeature != nullptr, row.feature);
        EXPECT_EQ(made.passiveSkills.size(), row.leaps ? 1u : 0u);
        frame();
        // The game is local to this round while the body is used again, so the hero must be taken
        // off it before the game ends.
        maker.ResetPlayerObject(&player);
        frame();
    }
}

}  // namespace
