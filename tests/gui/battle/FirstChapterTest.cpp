#include "../../common/ChapterPlayer.h"
#include "../../common/PlayTest.h"
#include "data/SceneData.h"
#include "data/UserProfile.h"
#include "runtime/base/Time.h"
#include "services/GameRegister.h"

namespace {

struct FirstChapter : PlayTest {
    FirstChapter() : PlayTest("boot", KORVATH_ASSETS) {}
};

TEST_F(FirstChapter, IsPlayedFromTheSplashToTheResults) { ASSERT_TRUE(ChapterPlayer(*probe).playToResults()); }

}  // namespace
