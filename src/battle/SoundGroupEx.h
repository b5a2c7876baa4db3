#pragma once

#include <string>
#include <string_view>

#include "data/EnumsNames.h"
#include "runtime/base/Json.h"
#include "runtime/base/Names.h"
#include "runtime/base/Ordered.h"
#include "runtime/base/Vectors.h"

namespace Drund {
class Agent;
}

namespace Korvath::Model::Common {

using SoundMap = Runtime::OrderedMap<SoundKey, std::string>;

// Whoever carries a sound for each of its doings: heroes, creatures, skills.
class ISoundGroup {
public:
    virtual ~ISoundGroup() = default;

    const SoundMap& Sounds() const { return sounds; }
    void SetSounds(SoundMap value) { sounds = std::move(value); }

    SoundMap sounds;
};

// Plays them: at an object, else at an agent, else everywhere. Whoever has no sound of a kind plays the default one, or
// nothing.
class SoundGroupEx {
public:
    using SceneObject = Runtime::SceneObject;

    static std::string GetSound(const ISoundGroup* group, SoundKey key);  // empty if there is none
    static bool PlaySound(const ISoundGroup* group, SoundKey key, const SceneObject* node,
                          const Drund::Agent* agent = nullptr, const std::string& defaultSound = {});
    static Runtime::Routine PlaySoundAndWait(const ISoundGroup* group, SoundKey key, const SceneObject* node,
                                             std::string defaultSound = {});
    static Runtime::Audio::Sound PlaySoundFollowTransform(const ISoundGroup* group, SoundKey key,
                                                          const SceneObject* node,
                                                          const std::string& defaultSound = {});
    static bool PlaySoundByName(Runtime::Vector3 position, const std::string& name);
    static bool PlaySoundByName(const SceneObject* node, const std::string& name);
    static void StopAllSounds(const SceneObject& node);

    // Sounds by key from a JSON object; unknown keys are skipped with a warning.
    static SoundMap ParseSounds(const Runtime::Value& record);
    static SoundMap ParseSounds(const Runtime::Value& record, std::string_view key);
    static void MergeSounds(ISoundGroup& group, const SoundMap& added);
};

}  // namespace Korvath::Model::Common
