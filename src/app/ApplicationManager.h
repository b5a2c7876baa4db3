#pragma once

#include "runtime/Component.h"

namespace Korvath {

namespace Common {
class TickEngine;
}

// Brings the game up, step by step, and begins the session. The steps and their order stand in the source file.
class ApplicationManager : public Runtime::Component {
public:
    // True once the session has begun.
    bool IsInitialized() const { return initialized; }

    void onCreated() override;
    void onEnabled() override;
    void onStarted() override;
    void onAppPaused(bool paused) override;

private:
    struct Step {
        const char* name;
        void (*run)(ApplicationManager& app);
    };
    static const Step START_UP[];

    void DoStart();

    Common::TickEngine* tickEngine = nullptr;
    bool initialized = false;
};

}  // namespace Korvath
