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

    void describe(Runtime::Fields& fields) override;
    void onEnabled() override;
    void onStarted() override;
    void onFrame() override;

private:
    struct Step;
    static const Step START_UP[];

    void RunInBackground();
    void SetLogin();
    void InitBugReports();
    void LoadDesignData();
    void InitTicks();
    void LeaveCinematicMode();

    void DoStart();
    void InitializeBeforeConnecting();

    Common::TickEngine* tickEngine = nullptr;
    bool initialized = false;
};

}  // namespace Korvath
