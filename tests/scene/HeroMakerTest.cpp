#include "scene/hero/HeroMaker.h"

#include "../battle/Battle.h"
#include "battle/hero/IHeroSkill.h"
#include "data/DataProvider.h"
#include "data/ResourceManager.h"
#include "data/SceneData.h"
#include "data/UserProfile.h"
#include "protocol/Profile.h"
#include "runtime/base/Files.h"
#include "runtime/drawing/SkinnedMesh.h"
#include "runtime/physics/Navigation.h"
#include "runtime/scene/Resources.h"
#include "scene/animation/HeroWeaponKeeper.h"
#include "scene/controls/EnemyScanner.h"
#include "scene/hero/KorvathMeshCombiner.h"
#include "services/GameRegister.h"

namespace {

using Korvath::GameRegister;
using Korvath::Baking::KorvathMeshCombiner;
using Korvath::Game::Scene::HeroMaker;
using Strings = std::vector<std::string>;

struct Dressing : Battle {
    Dressing() : Battle(KORVATH_ASSETS) {}

    SceneObject& figure = copy(*Runtime::Resources::objectTemplate("Hero/Figure"));
    KorvathMeshCombiner& body = *figure.get<KorvathMeshCombiner>();
    const Client::Animation::HeroWeaponKeeper& weapons = *figure.get<Client::Animation::HeroWeaponKeeper>();
};

TEST_F(Dressing, FindsItsPartsByTheirSet) {
    body.Prepare();
    EXPECT_EQ(body.PartPaths(12, false),
              (Strings{"Hero/Korvath/Body/Prefabs/body", "Hero/Korvath/Armor12/Prefabs/armor_12_body",
                       "Hero/Korvath/Armor12/Prefabs/armor_12_pants", "Hero/Korvath/Armor12/Prefabs/armor_12_hair"}));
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
            EXPECT_EQ(figure.allBelow<Runtime::SkinnedMesh>().size(), menu ? 4u : 5u) << set;
        }
        HeroMaker::ApplyEquipment(figure, -1, "", nullptr, menu);
        EXPECT_EQ(weapons.selected, 0) << "the bare hand";
        for (const auto* part : figure.allBelow<Runtime::SkinnedMesh>()) part->object().destroy();
    }
    EXPECT_EQ(lines("doesn't exist"), 0);
}

TEST_F(Dressing, GoesOnWithoutABody) {
    figure.child("Model")->child("Armature")->setName("Bones");
    HeroMaker::ApplyEquipment(figure, 1, "AXE", nullptr, false);
    EXPECT_EQ(weapons.selectedWeapon->name(), "Axe");
}

// The run's hero goes from one stage to the next.
struct Stages : Battle {
    Stages() : Battle(KORVATH_ASSETS) {
        DataProvider::SetInstance(&data);
        data.eachSheet([this]<class T>(std::string_view name, std::deque<T>&) {
            data.LoadXml<T>(Runtime::Files::readText(DataProvider::GetConfigFilePath(KORVATH_ASSETS, name)));
        });
        GameRegister::Get<Korvath::Resources::ResourceManager>()->Initialize(data, {});
        run.hero = Korvath::makeShared<Generated::Korvath::Messages::Structures::HeroStructure>();
        run.hero->id = 1;
        run.hero->equipment.resize(6);
    }
    ~Stages() override { DataProvider::SetInstance(nullptr); }

    DataProvider data;
    Korvath::Model::SceneData& run = *GameRegister::Get<Korvath::Model::UserProfile>()->GetSceneData();
    SceneObject& player = copy(*Runtime::Resources::objectTemplate("Prefabs/Hero/HeroRanged"));
};

TEST_F(Stages, HandOnHitPointsAndTheLastChance) {
    Drund::KorvathGame first, second;
    const auto& view = *player.get<HeroView>();
    HeroMaker maker(first);
    maker.InitPlayer(player, 2, -1);
    ASSERT_TRUE(view.GetHero());
    EXPECT_EQ(first.mainPlayer, view.GetHero());
    EXPECT_EQ(player.position(), (Runtime::Vector3{2, 0, -1}));
    EXPECT_TRUE(view.GetHero()->hp.IsFull());
    frame();
    view.GetHero()->hp.ChangeTo(37, false);
    view.GetHero()->lastChanceUsed = true;
    maker.ResetPlayerObject(&player);
    EXPECT_FALSE(view.GetHero());
    EXPECT_FALSE(player.get<Korvath::Controls::Scan::EnemyScanner>());
    EXPECT_FALSE(player.get<Runtime::Walker>()->enabled());
    frame();

    HeroMaker(second).InitPlayer(player, 0, 0);
    EXPECT_EQ(view.GetHero()->hp.value, 37);
    EXPECT_TRUE(view.GetHero()->lastChanceUsed);
    frame();
    HeroMaker(second).ResetPlayerObject(&player);
}

}  // namespace
