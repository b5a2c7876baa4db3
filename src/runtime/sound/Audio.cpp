#include "runtime/sound/Audio.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <optional>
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

constexpr float UNKNOWN_LENGTH = 0.5f;
constexpr float AT_ONCE = 0.04f;  // a dozen equal sounds together would only be noise, so one is heard for all

const Registered<Component(), EffectsSwitch> registeredEffects;
const Registered<Component(), MusicSwitch> registeredMusic;

struct Recorded {
    std::filesystem::path file;
    float seconds = UNKNOWN_LENGTH;
    float heardAt = -1;
};

// The length stands in the head of a WAV file: bytes a second at 28, the size of its samples at 40.
float lengthOf(const std::filesystem::path& file) {
    char head[44]{};
    std::ifstream(file, std::ios::binary).read(head, sizeof head);
    uint32_t rate = 0, size = 0;
    std::memcpy(&rate, head + 28, sizeof rate);
    std::memcpy(&size, head + 40, sizeof size);
    return rate == 0 ? UNKNOWN_LENGTH : static_cast<float>(size) / static_cast<float>(rate);
}

std::unordered_map<std::string, std::optional<Recorded>> known;
const OnClear forget([] { known.clear(); });

Recorded* find(std::string_view name) {
    const auto [place, fresh] = known.try_emplace(std::string(name));
    if (fresh) {
        const std::filesystem::path file = Resources::folder() / "sounds" / (place->first + ".wav");
        if (std::filesystem::exists(file))
            place->second = Recorded{file, lengthOf(file)};
        else
            Console::warning("There is no sound \"" + place->first + "\".");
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
        Recorded* sound = find(name);
        if (!sound) return {};
        Recording::add("sounds", std::string(name));
        const float now = Time::realTime();
        const bool heard = now - sound->heardAt >= AT_ONCE;
        if (heard) sound->heardAt = now;
        voices.push_back({++last, heard ? Mixer::play(sound->file) : -1, now + sound->seconds, place});
        put(voices.back());
        return Sound(last);
    }

    bool playing(int number) const {
        return std::any_of(voices.begin(), voices.end(), [&](const Voice& voice) { return voice.number == number; });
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
        const bool heard = !playlists.empty() && playlists.back().controller == controller;
        drop(controller);
        if (heard) restartMusic();
    }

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
        for (Voice& voice : voices)
            if (voice.place.follows) put(voice);
        if (musicOff == 0 && !playlists.empty() && playlists.back().end <= now) next(playlists.back());
    }
    void clear() {
        end([](const Voice&) { return true; });
        playlists.clear();
        Mixer::stopMusic();
        effectsOff = musicOff = 0;
    }

private:
    struct Voice {
        int number;
        int channel;
        float end;
        Place place;
    };
    struct Playlist {
        std::string controller;
        std::vector<std::string> songs;
        size_t place = 0;
        float end = 0;
    };

    template <class Which>
    void end(Which which) {
        std::erase_if(voices, [&](const Voice& voice) {
            if (!which(voice)) return false;
            Mixer::stop(voice.channel);
            return true;
        });
    }

    static void put(Voice& voice) {
        if (voice.place.follows && voice.place.object) voice.place.position = voice.place.object->position();
        const Camera* ear = voice.channel >= 0 ? Camera::main() : nullptr;
        if (!ear || !voice.place.position) return;
        const Vector3 seen = ear->toScreen(*voice.place.position);
        const Vector2 aside{seen.x / static_cast<float>(Screen::width()) * 2 - 1,
                            seen.y / static_cast<float>(Screen::height()) * 2 - 1};
        Mixer::place(voice.channel, std::clamp(aside.x, -1.0f, 1.0f), std::min(aside.length() / 2, 1.0f));
    }

    static std::vector<std::string> songs(std::string_view playlist) {
        std::vector<std::string> names;
        const auto lists = Resources::json("playlists");
        const Value* list = lists ? lists->get(playlist) : nullptr;
        if (!list) Console::warning("There is no playlist \"" + std::string(playlist) + "\".");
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
        Mixer::stopMusic();
        if (musicOff > 0 || playlists.empty()) return;
        playlists.back().place = 0;
        next(playlists.back());
    }

    static void next(Playlist& list) {
        if (list.songs.empty()) return;
        const Recorded* song = find(list.songs[list.place++ % list.songs.size()]);
        const bool alone = list.songs.size() == 1;  // then it goes round without a gap
        list.end = alone ? INFINITY : Time::realTime() + (song ? song->seconds : UNKNOWN_LENGTH);
        if (!song) return;
        Recording::add("music", song->file.stem().string());
        Mixer::playMusic(song->file, alone);
    }

    std::vector<Voice> voices;
    std::vector<Playlist> playlists;  // the newest is heard
    int last = 0;
    int effectsOff = 0, musicOff = 0;
};

namespace {

const OnPhase sounds(Phase::Sounds, [] { Player::instance().advance(); });
const OnClear silence([] { Player::instance().clear(); });

struct UntilOver : Stepper {
    explicit UntilOver(const Sound& sound) : sound(sound) {}
    bool step() override { return sound.playing(); }
    Sound sound;
};

}  // namespace

bool Sound::playing() const { return Player::instance().playing(number); }
void Sound::stop() const { Player::instance().stop(number); }

Sound play(std::string_view name) { return Player::instance().play(name, {}); }
Sound playAt(std::string_view name, Vector3 position) {
    return Player::instance().play(name, {position, nullptr, false});
}
Sound playAt(std::string_view name, const SceneObject& object) {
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

void EffectsSwitch::onEnabled() { Player::instance().switchEffects(true); }
void EffectsSwitch::onDisabled() { Player::instance().switchEffects(false); }
void MusicSwitch::onEnabled() { Player::instance().switchMusic(true); }
void MusicSwitch::onDisabled() { Player::instance().switchMusic(false); }

}  // namespace Runtime::Audio
