#pragma once

#include <string>

#include "data/Enums.h"
#include "runtime/base/Json.h"
#include "runtime/base/Ordered.h"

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

class SoundGroupEx {
public:
    // Sounds by key from a JSON object; unknown keys are skipped with a warning.
    static SoundMap ParseSounds(const Runtime::Value& record);
    static SoundMap ParseSounds(const Runtime::Value& record, std::string_view key);
    static void MergeSounds(ISoundGroup& group, const SoundMap& added);
};

}  // namespace Korvath::Model::Common
