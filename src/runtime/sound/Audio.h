#pragma once

#include <memory>
#include <string_view>

#include "runtime/base/Vectors.h"
#include "runtime/scene/Component.h"
#include "runtime/scene/Routine.h"

// Named sounds and playlists. They go on while the game is paused. A name that doesn't exist isn't played and gives
// one console line; an empty one is silence.
namespace Runtime::Audio {

// One playing of a sound.
class Sound {
public:
    Sound() = default;
    bool played() const { return number != 0; }
    bool playing() const;
    bool heard() const;  // not drowned by others
    void stop() const;

private:
    friend class Player;
    explicit Sound(int number) : number(number) {}
    int number = 0;
};

Sound play(std::string_view name);  // everywhere
Sound playAt(std::string_view name, Vector3 position);
Sound playAt(std::string_view name, const SceneObject& object);  // where it is now; ends with stopAll
Sound playFollowing(std::string_view name, const SceneObject& object);
void stopAll(const SceneObject& object);  // whatever plays at it
std::shared_ptr<Stepper> untilOver(const Sound& sound);

// A controller plays one list of the file "playlists.json", round and round.
void startPlaylist(std::string_view controller, std::string_view playlist);
void stopPlaylist(std::string_view controller);

// The objects that carry these are the switches of the player's settings: while such an object is inactive, nothing
// of its kind is heard. Music starts afresh when it is switched on again.
class EffectsSwitch : public Component {
public:
    void onCreated() override;
    void onEnabled() override;
    void onDisabled() override;
};
class MusicSwitch : public Component {
public:
    void onCreated() override;
    void onEnabled() override;
    void onDisabled() override;
};

}  // namespace Runtime::Audio
