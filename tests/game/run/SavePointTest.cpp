#include "../../gui/battle/StageTest.h"
#include "data/Run.h"
#include "features/run/SavePointService.h"

namespace {

using Korvath::Model::SavePoint;

struct SavePoints : StageTest {
    Korvath::Services::SavePointService& service = the<Korvath::Services::SavePointService>();
};

// As a damaged file gives them.
TEST_F(SavePoints, ThatLackAListAreDiscarded) {
    const std::pair<const char*, void (*)(SavePoint&)> GAPS[] = {
        {"abilities", [](SavePoint& saved) { saved.abilities = nullptr; }},
        {"equipment to come", [](SavePoint& saved) { saved.generatedEquipmentDrop = nullptr; }},
        {"scrolls to come", [](SavePoint& saved) { saved.generatedScrollDrop = nullptr; }},
    };
    int failed = 0;
    for (const auto& [name, lose] : GAPS) {
        SCOPED_TRACE(name);
        service.Persist(true);
        EXPECT_TRUE(service.RestoreScene());
        lose(*service.GetSavePoint());
        EXPECT_FALSE(service.RestoreScene());
        EXPECT_TRUE(service.IsEmpty());
        EXPECT_EQ(lines("SavePointService.RestoreScene failed"), ++failed);
    }
}

TEST_F(SavePoints, AChapterThatIsGoneLeavesTheNextRunAlone) {
    const auto next = service.GetSceneData();
    const auto gone = std::make_shared<Korvath::Model::SceneData>(*next);
    gone->sceneId = 99;
    service.OnResumeSuccess(gone);
    EXPECT_TRUE(service.IsEmpty());

    profile().SetSceneData(next);
    service.Init();
    next->coins += 100;
    probe->run(2.5f);
    EXPECT_EQ(service.GetSavePoint()->coins, next->coins - 100) << "they count once the stage is won";
}

}  // namespace
