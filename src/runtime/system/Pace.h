#pragma once

#include <chrono>

namespace Runtime {

// Keeps to the frame rate, and spares a machine that draws by processor: where frames take long, pictures get simpler.
class Pace {
public:
    Pace(bool byProcessor, int mostEase);

    void begin();  // of drawing
    void end();    // it is shown
    int ease() const { return level; }
    void touch();                                           // somebody is there who looks closely
    std::chrono::milliseconds patience(bool veiled) const;  // with a calm scene, perhaps behind a dialog
    bool unwatched() const;                                 // and the last drawing was a moment ago
    void rest(int frameRate);                               // until the next frame is due

private:
    using Clock = std::chrono::steady_clock;

    const bool byProcessor;
    const int most;
    int level;
    int lateFrames = 0, quickFrames = 0;
    Clock::time_point begun, due = Clock::now(), touched = due;
};

}  // namespace Runtime
