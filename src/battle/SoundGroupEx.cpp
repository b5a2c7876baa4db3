#include "battle/SoundGroupEx.h"

#include "runtime/base/Console.h"
#include "runtime/base/Error.h"

namespace Korvath::Model::Common {

SoundMap SoundGroupEx::ParseSounds(const Runtime::Value& record) {
    SoundMap sounds;
    if (!record.isMap()) return sounds;
    for (const auto& [name, value] : record.toMap()) {
        const auto key = Runtime::parseEnum<SoundKey>(name, {.caseBlind = true});
        if (!key) {
            Runtime::Console::warning("Invalid sound key " + name +
                                      ", will be skipped. Use one of SoundKey enum values");
            continue;
        }
        if (sounds.contains(*key)) throw Runtime::ArgumentError("The sound \"" + name + "\" is given twice.");
        sounds.set(*key, value.isText() ? value.toText() : Runtime::toJson(value));
    }
    return sounds;
}

SoundMap SoundGroupEx::ParseSounds(const Runtime::Value& record, std::string_view key) {
    const Runtime::Value* sounds = record.get(key);
    return sounds ? ParseSounds(*sounds) : SoundMap();
}

void SoundGroupEx::MergeSounds(ISoundGroup& group, const SoundMap& added) {
    for (const auto& [key, sound] : added) group.sounds.set(key, sound);
}

}  // namespace Korvath::Model::Common
