/*
 * Plays named sounds and playlists, and keeps account of them by the clock rather than by the
 * device, so that waiting for a sound takes as long without one. The free functions and the switch
 * components go through one Player. It looks a name up in the cached entries of "sounds.json",
 * decides whether the sound gets a place among those heard, and hands a file to the Mixer. Once a
 * frame, in Phase::Sounds, advance() drops what is over, moves what follows an object and goes on
 * to the next song. When everything ends, voices, playlists and entries are dropped.
 */
#include "runtime/sound/Audio.h"

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <optional>
#include <random>
#include <string>
#include <unordered_map>
#include <vector>

#include "runtime/base/Console.h"
#include "runtime/base/Error.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Json.h"
#include "runtime/base/Recording.h"
#include "runtime/base/Time.h"
#include "runtime/drawing/Camera.h"
#include "runtime/drawing/Screen.h"
#include "runtime/scene/Resources.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/scene/World.h"
#include "runtime/sound/Mixer.h"

namespace Runtime::Audio {
namespace {

constexpr float AT_ONCE = 0.05f;  // a dozen equal sounds together would only be noise, so one is heard for all
constexpr int OF_EACH = 3;        // so many of a name are heard together
constexpr float SOFTER = 2.5f;    // decibels by which one may differ from the next

// Shares of the Mixer's full volume, which is 128 steps: so 60 and 42 of them.
constexpr float MUSIC = 60 / 128.0f, MUSIC_BEHIND = 42 / 128.0f;  // while something loud is heard
// LOUD is in LUFS. The music stays behind for LOUD_SECONDS from the start of such a sound, however
// long it lasts. GLIDE is how fast the music's volume follows, per second.
constexpr float LOUD = -17, LOUD_SECONDS = 0.35f, GLIDE = 14;

// What "sounds.json" tells of a sound or song, which was written together with it.
struct Recorded {
    std::vector<std::filesystem::path> takes;
    float seconds = 0;
    float loudness = 0;  // LUFS
    // Before time 0, so that a sound played in the first moment isn't taken for a repetition.
    float heardAt = -1;
    size_t lastTake = 0;
};

// Names that don't exist are kept too, as an empty optional, so their warning comes once. Voices
// hold pointers to the entries, which an unordered_map leaves in place when it grows.
std::unordered_map<std::string, std::optional<Recorded>> known;
const OnClear forget([] { known.clear(); });

// Chance of its own, so that a seed gives the same run with and without sound.
std::minstd_rand chance;

const std::filesystem::path& nextTake(Recorded& sound) {
    const size_t count = sound.takes.size();
    // With three takes and number 1 played last, the sum is 2 or 3, which gives take 2 or 0. As
    // lastTake begins at 0, the very first playing doesn't use the first of several takes either.
    if (count > 1) sound.lastTake = (sound.lastTake + 1 + chance() % (count - 1)) % count;  // never the last one
    return sound.takes[sound.lastTake];
}

std::optional<Recorded> read(const std::string& name) {
    const auto index = Resources::json("sounds/sounds");
    const Value* told = index ? index->get(name) : nullptr;
    if (!told) return {};
    Recorded sound;
    sound.seconds = static_cast<float>(told->get("seconds")->toReal());
    sound.loudness = static_cast<float>(told->get("loudness")->toReal());
    const auto folder = Resources::folder() / "sounds";
    // The first take is "name.wav", the second "name~2.wav".
    for (int take = 1; take <= told->get("takes")->toWhole(); ++take)
        sound.takes.push_back(folder / (name + (take == 1 ? "" : "~" + std::to_string(take)) + ".wav"));
    // A song has a single file, which replaces the whole list of takes.
    if (const auto song = folder / (name + ".ogg"); std::filesystem::exists(song)) sound.takes = {song};
    return sound;
}

Recorded* find(std::string_view name) {
    const auto [place, fresh] = known.try_emplace(std::string(name));
    if (fresh) {
        place->second = read(place->first);
        if (!place->second) Console::warning("There is no sound \"" + place->first + "\".");
    }
    return place->second ? &*place->second : nullptr;
}

}  // namespace

// What is heard now, with and without a device.
class Player {
public:
    static Player& instance() {
        static Player player;
        return player;
    }

    struct Place {
        std::optional<Vector3> position;
        Ref<const SceneObject> object;
        bool follows = false;
    };

    Sound play(std::string_view name, const Place& place) {
        if (name.empty() || effectsOff > 0) return {};
        Recorded* sound = Audio::find(name);
        if (!sound) return {};
        Recording::add("sounds", std::string(name));
        const float now = Time::realTime();
        // A sound that isn't heard gets a voice all the same, with a number and an end.
        // findsRoom() is asked last because it may silence another voice, which mustn't happen for
        // a mere repetition. Only a heard sound moves heardAt: of equal ones at 0, 0.03 and 0.06 s
        // the second is left out, and the third is measured from the first.
        Voice voice{++last, -1,    now + sound->seconds,
                    place,  sound, now - sound->heardAt >= AT_ONCE && findsRoom(*sound)};
        if (voice.heard) {
            sound->heardAt = now;
            if (sound->loudness >= LOUD) loudUntil = now + LOUD_SECONDS;
            // From 0 to 2.475 decibels, which is a factor between 1 and about 0.75.
            const float softer = SOFTER * static_cast<float>(chance() % 100) / 100;
            voice.channel = Mixer::play(nextTake(*sound), std::pow(10.0f, -softer / 20));
        }
        // Only now, as put() needs the channel to place the sound.
        put(voice);
        voices.push_back(voice);
        return Sound(last);
    }

    bool playing(int number) const { return find(number) != nullptr; }
    // Tells whether the sound has a place among the voices. Without a device that is decided in
    // the same way, so it can be true there as well.
    bool heard(int number) const {
        const Voice* voice = find(number);
        return voice && voice->heard;
    }
    void stop(int number) {
        end([&](const Voice& voice) { return voice.number == number; });
    }
    void stopAt(const SceneObject& object) {
        end([&](const Voice& voice) { return voice.place.object == &object; });
    }

    void startPlaylist(std::string_view controller, std::string_view playlist) {
        Recording::add("playlists", Value::List{std::string(controller), std::string(playlist)});
        drop(controller);
        playlists.push_back({std::string(controller), songs(playlist)});
        restartMusic();
    }
    void stopPlaylist(std::string_view controller) {
        // Asked before drop(), which may change who is last. If another controller's list is
        // playing, the music goes on undisturbed.
        const bool heard = !playlists.empty() && playlists.back().controller == controller;
        drop(controller);
        if (heard) restartMusic();
    }

    // Counts the switches that are off, so one of several is enough for silence. A switch adds 1
    // when it is created and takes it back when it is enabled. The voices ended here are gone at
    // once, so playing() turns false before their time is up.
    void switchEffects(bool on) {
        effectsOff += on ? -1 : 1;
        effectsOff = std::max(effectsOff, 0);
        if (effectsOff > 0) end([](const Voice&) { return true; });
    }
    void switchMusic(bool on) {
        musicOff = std::max(musicOff + (on ? -1 : 1), 0);
        restartMusic();
    }

    void advance() {
        const float now = Time::realTime();
        std::erase_if(voices, [&](const Voice& voice) { return voice.end <= now; });
        // Sounds that don't follow an object were placed once, in play(), and stay there even if
        // the camera moves.
        for (Voice& voice : voices)
            if (voice.place.follows) put(voice);
        if (musicOff == 0 && !playlists.empty() && playlists.back().end <= now) next(playlists.back());
        const float wanted = World::appPaused() ? 0 : now < loudUntil ? MUSIC_BEHIND : MUSIC;
        // At 60 frames a second this goes 14 / 60, about 23 %, of the remaining way in a frame.
        // The limit of 1 keeps a long frame from overshooting.
        musicVolume += (wanted - musicVolume) * std::min(Time::unscaledDelta() * GLIDE, 1.0f);
        Mixer::advance(musicVolume);
    }
    // The entries in `known` may be gone before this runs, so nothing here may look through
    // voice.sound. `last` goes on counting: a Sound kept from before then finds no voice.
    void clear() {
        end([](const Voice&) { return true; });
        playlists.clear();
        Mixer::stopMusic();
        effectsOff = musicOff = 0;
        loudUntil = 0;
    }

private:
    // The channel is −1 when there is nothing to stop or to place: the sound wasn't heard, was
    // silenced, or there is no device. The end is in real time.
    struct Voice {
        int number;
        int channel;
        float end;
        Place place;
        const Recorded* sound;
        bool heard;
    };
    struct Playlist {
        std::string controller;
        std::vector<std::string> songs;
        // The song that comes next. It counts on, and next() wraps it round the list.
        size_t place = 0;
        float end = 0;
    };

    const Voice* find(int number) const {
        const auto found = std::ranges::find(voices, number, &Voice::number);
        return found == voices.end() ? nullptr : &*found;
    }

    // The oldest of its name makes way for it, or the quietest of all; unless it is the quietest itself.
    bool findsRoom(const Recorded& sound) {
        Voice *oldest = nullptr, *quietest = nullptr;
        int equal = 0, all = 0;
        // Voices stand in order of their start, so the first equal one is the oldest, and among
        // equally quiet ones the oldest is chosen. The new sound isn't in the list yet.
        for (Voice& voice : voices) {
            if (!voice.heard) continue;
            ++all;
            if (!quietest || voice.sound->loudness < quietest->sound->loudness) quietest = &voice;
            if (voice.sound != &sound) continue;
            ++equal;
            if (!oldest) oldest = &voice;
        }
        // A fourth equal sound silences the first, even while other voices are free.
        if (equal >= OF_EACH) return silence(*oldest), true;
        if (all < Mixer::VOICES) return true;
        // Greater is louder: if 24 are heard and the quietest has −20, a sound of −25 isn't heard,
        // while one of −20 or −18 takes its place.
        if (quietest->sound->loudness > sound.loudness) return false;
        return silence(*quietest), true;
    }
    // It still counts as playing: whoever waits for its end does so.
    static void silence(Voice& voice) {
        Mixer::stop(voice.channel);
        // Otherwise a later stop of this voice would hit whatever plays on the channel by then.
        voice.channel = -1;
        voice.heard = false;
    }

    template <class Which>
    void end(Which which) {
        std::erase_if(voices, [&](const Voice& voice) {
            if (!which(voice)) return false;
            Mixer::stop(voice.channel);
            return true;
        });
    }

    static void put(Voice& voice) {
        // Without an object the last known position stays.
        if (voice.place.follows && voice.place.object) voice.place.position = voice.place.object->position();
        const Camera* ear = voice.channel >= 0 ? Camera::main() : nullptr;
        if (!ear || !voice.place.position) return;
        const Vector3 seen = ear->toScreen(*voice.place.position);
        // From pixels to −1…1 across the screen: x = 600 of 800 gives 0.5, halfway to the right.
        const Vector2 aside{seen.x / static_cast<float>(Screen::width()) * 2 - 1,
                            seen.y / static_cast<float>(Screen::height()) * 2 - 1};
        // Distance is counted on the screen: 0 in its centre, 0.5 at the middle of an edge, 1 from
        // twice that far.
        Mixer::place(voice.channel, std::clamp(aside.x, -1.0f, 1.0f), std::min(aside.length() / 2, 1.0f));
    }

    static std::vector<std::string> songs(std::string_view playlist) {
        std::vector<std::string> names;
        const auto lists = Resources::json("playlists");
        const Value* list = lists ? lists->get(playlist) : nullptr;
        if (!list) Console::warning("There is no playlist \"" + std::string(playlist) + "\".");
        // Names read before a faulty entry stay in the list.
        try {
            if (list)
                for (const Value& name : list->toList()) names.push_back(name.toText());
        } catch (const Error& error) {
            Console::error("playlists.json: " + error.message());
        }
        return names;
    }

    void drop(std::string_view controller) {
        std::erase_if(playlists, [&](const Playlist& list) { return list.controller == controller; });
    }

    // The newest playlist, from its beginning.
    void restartMusic() {
        // Also when music is off, since switchMusic() silences it in this way.
        Mixer::stopMusic();
        if (musicOff > 0 || playlists.empty()) return;
        playlists.back().place = 0;
        next(playlists.back());
    }

    static void next(Playlist& list) {
        if (list.songs.empty()) return;
        const Recorded* song = Audio::find(list.songs[list.place++ % list.songs.size()]);
        const bool alone = list.songs.size() == 1;  // then it goes round without a gap
        // An unknown song is passed over after one second, so that a list of such names doesn't
        // run through in consecutive frames. If it is the only one, it isn't tried again, as the
        // end is never reached.
        list.end = alone ? INFINITY : Time::realTime() + (song ? song->seconds : 1);
        if (!song) return;
        Recording::add("music", song->takes[0].stem().string());
        Mixer::playMusic(song->takes[0], alone);
    }

    std::vector<Voice> voices;
    std::vector<Playlist> playlists;  // the newest is heard
    int last = 0;
    int effectsOff = 0, musicOff = 0;
    float loudUntil = 0, musicVolume = MUSIC;
};

namespace {

// Movers and Tweens have run by then, so a following sound hears where they have put its object in
// this frame.
const OnPhase sounds(Phase::Sounds, [] { Player::instance().advance(); });
const OnClear silence([] { Player::instance().clear(); });

struct UntilOver : Stepper {
    explicit UntilOver(const Sound& sound) : sound(sound) {}
    // A Sound that wasn't played has number 0. No voice has that, as `last` is raised before it is
    // first used, so the wait is over at once.
    bool step() override { return sound.playing(); }
    Sound sound;
};

}  // namespace

bool Sound::playing() const { return Player::instance().playing(number); }
bool Sound::heard() const { return Player::instance().heard(number); }
void Sound::stop() const { Player::instance().stop(number); }

Sound play(std::string_view name) { return Player::instance().play(name, {}); }
Sound playAt(std::string_view name, Vector3 position) {
    return Player::instance().play(name, {position, nullptr, false});
}
Sound playAt(std::string_view name, const SceneObject& object) {
    // The object is kept for stopAll(), though the sound doesn't move with it.
    return Player::instance().play(name, {object.position(), &object, false});
}
Sound playFollowing(std::string_view name, const SceneObject& object) {
    return Player::instance().play(name, {object.position(), &object, true});
}
void stopAll(const SceneObject& object) { Player::instance().stopAt(object); }
std::shared_ptr<Stepper> untilOver(const Sound& sound) { return std::make_shared<UntilOver>(sound); }

void startPlaylist(std::string_view controller, std::string_view playlist) {
    Player::instance().startPlaylist(controller, playlist);
}
void stopPlaylist(std::string_view controller) { Player::instance().stopPlaylist(controller); }

// Off until they are enabled: whoever is switched off before that isn't told.
void EffectsSwitch::onCreated() { Player::instance().switchEffects(false); }
void MusicSwitch::onCreated() { Player::instance().switchMusic(false); }

void EffectsSwitch::onEnabled() { Player::instance().switchEffects(true); }
void EffectsSwitch::onDisabled() { Player::instance().switchEffects(false); }
void MusicSwitch::onEnabled() { Player::instance().switchMusic(true); }
void MusicSwitch::onDisabled() { Player::instance().switchMusic(false); }

}  // namespace Runtime::Audio

template struct Runtime::Registered<Runtime::Audio::EffectsSwitch>;
template struct Runtime::Registered<Runtime::Audio::MusicSwitch>;
