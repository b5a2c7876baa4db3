/*
 * Checks which sounds are played and heard, when songs begin, and how the music's volume follows a
 * pause. AudioTest counts the songs through the "music" entries of Recording, while MusicOfAWindow
 * runs a real window and asks SDL_mixer for the volume. Both let frames pass between the steps,
 * since sounds end and volumes fade over time.
 */
#include "runtime/sound/Audio.h"

#include <SDL_mixer.h>

#include "../system/OwnWindow.h"
#include "../widgets/WidgetTest.h"
#include "runtime/base/Recording.h"
#include "runtime/base/Time.h"
#include "runtime/scene/World.h"

using namespace Runtime;

namespace {

struct AudioTest : WidgetTest {
    static size_t songsStarted() { return Recording::entries("music").size(); }

    SceneObject& speaker = Scene::create("Speaker");
};

// On a sound device that nobody hears.
struct MusicOfAWindow : OwnWindow {
    // OwnWindow is constructed before this line runs, so the sound device must not be opened until
    // later, or the driver named here comes too late.
    MusicOfAWindow() { setenv("SDL_AUDIODRIVER", "dummy", 1); }
    ~MusicOfAWindow() override { unsetenv("SDL_AUDIODRIVER"); }

    int volumeAfter(int frames) {
        for (int i = 0; i < frames; ++i) app->frame(Probe::FRAME);
        // With -1 SDL_mixer returns the volume without changing it.
        return Mix_VolumeMusic(-1);
    }
};

}  // namespace

TEST_F(AudioTest, ASoundLastsInRealTimeUntilItOrItsObjectIsSilenced) {
    // Stops the game's time, so the fuse can only end by real time.
    Time::setScale(0);
    const auto fuse = Audio::play("Fuse"), steps = Audio::playFollowing("Coins", speaker);
    EXPECT_TRUE(fuse.played());
    probe.run(0.2f);
    EXPECT_TRUE(fuse.playing());
    EXPECT_TRUE(steps.playing());
    // Silences only what follows the speaker: the fuse was played without an object.
    Audio::stopAll(speaker);
    EXPECT_FALSE(steps.playing());
    EXPECT_TRUE(fuse.playing());
    probe.run(3);
    EXPECT_FALSE(fuse.playing());
}

TEST_F(AudioTest, SwitchedOffEffectsAreSilentAndMusicBeginsAgain) {
    SceneObject &effects = Scene::create("Effects"), &music = Scene::create("Music");
    effects.add<Audio::EffectsSwitch>();
    music.add<Audio::MusicSwitch>();
    Audio::startPlaylist("MainThemeController", "MainTheme");
    const auto fuse = Audio::play("Fuse");
    effects.setActive(false);
    EXPECT_FALSE(fuse.playing());
    // While effects are off, a sound isn't merely muted: it is never played, and switching them on
    // doesn't bring it back.
    EXPECT_FALSE(Audio::play("Click").played());
    effects.setActive(true);
    EXPECT_TRUE(Audio::play("Click").played());

    EXPECT_EQ(songsStarted(), 1u);
    music.setActive(false);
    // No song starts during all this time. Switching on begins one anew, which makes two.
    probe.run(120, 0.1f);
    EXPECT_EQ(songsStarted(), 1u);
    music.setActive(true);
    EXPECT_EQ(songsStarted(), 2u);
}

TEST_F(AudioTest, TheNewestPlaylistIsHeardAndLeavesTheRoomToTheOneBefore) {
    Audio::startPlaylist("MainThemeController", "MainTheme");
    Audio::startPlaylist("AmbientController", "Ruins");
    Audio::stopPlaylist("MainThemeController");
    // Stopping the older list doesn't disturb the newer one, so no song starts.
    EXPECT_EQ(songsStarted(), 2u) << "the other one went on";
    Audio::startPlaylist("MainThemeController", "MainTheme");
    Audio::stopPlaylist("MainThemeController");
    // The theme was the third start. When it stops, Ruins begins again as the fourth, at index 3.
    ASSERT_EQ(songsStarted(), 4u);
    EXPECT_EQ(Recording::entries("music")[3].toText(), "Ruins");
}

TEST_F(AudioTest, InAFullFightTheHerosPainIsHeardAndEqualSoundsMakeWay) {
    const auto first = Audio::play("MonsterHit"), atOnce = Audio::play("MonsterHit");
    EXPECT_TRUE(first.heard());
    EXPECT_FALSE(atOnce.heard()) << "counts as one with the first";
    EXPECT_TRUE(atOnce.playing());
    // With these three, four equal sounds have been heard apart, so the oldest has to give way.
    for (int i = 0; i < 3; ++i) {
        probe.run(0.06f, 0.02f);
        EXPECT_TRUE(Audio::play("MonsterHit").heard());
    }
    EXPECT_FALSE(first.heard()) << "three of a kind are enough";

    // 24 sounds in quick succession compete for a place, and the hero's must still get one.
    for (const char* noise : {"Explosion", "GiantDeath", "Lightning", "Summon", "Ghost", "Growl", "Heal", "Shield"})
        for (int i = 0; i < 3; ++i) {
            Audio::play(noise);
            probe.run(0.05f, 0.025f);
        }
    EXPECT_TRUE(Audio::play("HeroHurt").heard());
}

TEST_F(MusicOfAWindow, IsSilentWhileThePlayerIsAway) {
    World::pauseApp(true);
    volumeAfter(60);
    Audio::startPlaylist("MainThemeController", "MainTheme");
    // Music that starts during the pause has nothing to fade from, so the very first frame is
    // silent.
    EXPECT_EQ(volumeAfter(1), 0) << "it begins without him";
    World::pauseApp(false);
    const int loud = volumeAfter(60);
    EXPECT_GT(loud, 0);
    World::pauseApp(true);
    // Compared with the volume measured before, so the test doesn't depend on how loud the music
    // is set.
    EXPECT_GT(volumeAfter(1), loud / 2) << "it fades";
    EXPECT_EQ(volumeAfter(60), 0);
}
