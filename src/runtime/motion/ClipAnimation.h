#pragma once

#include <memory>
#include <string>

#include "runtime/motion/Pose.h"
#include "runtime/scene/Component.h"

namespace Runtime {

// Plays one clip on its object: an entrance, or a decoration that goes round and round.
class ClipAnimation : public Component {
public:
    std::string clip;
    bool playsWhenEnabled = true;
    bool unscaled = false;  // also while the game is paused

    void play();   // from its beginning, or on after a pause
    void pause();  // stays as it is
    void stop();   // and goes back to how it was before
    bool playing() const;

    void describe(Fields& fields) override;
    void onEnabled() override;
    void onDisabled() override;

private:
    friend void playClips();
    void advance();

    std::unique_ptr<Pose> pose;
    ClipRun run;
    bool moving = false;
};

}  // namespace Runtime
