/*
 * Chooses a sound by key from a group, falls back to a default, and plays it at an object, at an
 * agent or without a place. The playing methods that take a key share one lookup, and an empty
 * name means silence throughout. Sound maps come from JSON through ParseSounds and are laid over a
 * group's own with MergeSounds.
 */
#include "battle/SoundGroupEx.h"

#include "battle/Agent.h"
#include "data/Cfg.h"
#include "data/Enums.h"
#include "runtime/base/Console.h"
#include "runtime/base/Error.h"
#include "runtime/sound/Audio.h"

namespace Korvath::Model::Common {

namespace Audio = Runtime::Audio;

namespace {

// A key that is present with an empty text counts as missing, so the default is used for it too.
std::string soundOr(const std::string& defaultSound, const ISoundGroup* group, SoundKey key) {
    std::string sound = SoundGroupEx::GetSound(group, key);
    return sound.empty() ? defaultSound : sound;
}

}  // namespace

std::string SoundGroupEx::GetSound(const ISoundGroup* group, SoundKey key) {
    // A null group is allowed and simply has no sounds.
    return group ? group->sounds.valueOr(key, {}) : std::string();
}

bool SoundGroupEx::PlaySound(const ISoundGroup* group, SoundKey key, const SceneObject* node, const Drund::Agent* agent,
                             const std::string& defaultSound) {
    const std::string name = soundOr(defaultSound, group, key);
    if (name.empty()) return false;
    // The object wins over the agent when both are given. The result tells whether the sound
    // really played, so a name alone does not make it true.
    if (node) return Audio::playAt(name, *node).played();
    return (agent ? Audio::playAt(name, Runtime::Vector3(agent->pos)) : Audio::play(name)).played();
}

// The default is taken by value, unlike in PlaySound: a coroutine keeps its own copy, while a
// reference to a caller's temporary could dangle once the routine is resumed later.
Runtime::Routine SoundGroupEx::PlaySoundAndWait(const ISoundGroup* group, SoundKey key, const SceneObject* node,
                                                std::string defaultSound) {
    const std::string name = soundOr(defaultSound, group, key);
    // With nothing to play the routine ends without waiting.
    if (name.empty()) co_return;
    const Audio::Sound sound = node ? Audio::playAt(name, *node) : Audio::play(name);
    co_await Runtime::waitFor(Audio::untilOver(sound));
}

Audio::Sound SoundGroupEx::PlaySoundFollowTransform(const ISoundGroup* group, SoundKey key, const SceneObject* node,
                                                    const std::string& defaultSound) {
    const std::string name = soundOr(defaultSound, group, key);
    // There is nothing to follow without an object, so this gives an empty Sound instead of
    // playing it everywhere, as PlaySound would.
    return node && !name.empty() ? Audio::playFollowing(name, *node) : Audio::Sound();
}

bool SoundGroupEx::PlaySoundByName(Runtime::Vector3 position, const std::string& name) {
    return !name.empty() && Audio::playAt(name, position).played();
}

bool SoundGroupEx::PlaySoundByName(const SceneObject* node, const std::string& name) {
    // A null object means silence here; the sound does not fall back to playing without a place.
    return node && !name.empty() && Audio::playAt(name, *node).played();
}

void SoundGroupEx::StopAllSounds(const SceneObject& node) { Audio::stopAll(node); }

SoundMap SoundGroupEx::ParseSounds(const Runtime::Value& record) {
    SoundMap sounds;
    // A record that is not an object counts as having no sounds and is no error.
    if (!record.isMap()) return sounds;
    for (const auto& [name, value] : record.toMap()) {
        // Case is ignored, so two names in one record can mean the same key.
        const auto key = Runtime::parseEnum<SoundKey>(name, {.caseBlind = true});
        if (!key) {
            Runtime::Console::warning("Invalid sound key " + name +
                                      ", will be skipped. Use one of SoundKey enum values");
            continue;
        }
        // Catches names that differ only in case; without it the later one would silently replace
        // the earlier. Unlike an unknown key, this stops the whole parse.
        if (sounds.contains(*key)) throw Runtime::ArgumentError("The sound \"" + name + "\" is given twice.");
        // A value that is not text is kept as its JSON text, so the map holds strings alone.
        sounds.set(*key, value.isText() ? value.toText() : Runtime::toJson(value));
    }
    return sounds;
}

SoundMap SoundGroupEx::ParseSounds(const Runtime::Value& record, std::string_view key) {
    return ParseSounds(Game::Config::Cfg::GetObject(record, key));
}

void SoundGroupEx::MergeSounds(ISoundGroup& group, const SoundMap& added) {
    // On a shared key the added sound replaces the group's; its other keys stay as they are.
    for (const auto& [key, sound] : added) group.sounds.set(key, sound);
}

}  // namespace Korvath::Model::Common
