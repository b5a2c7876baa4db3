#pragma once

#include "GameSession.h"

inline namespace AfterTutorial {  // another fixture bears the same name

// A player who knows the tutorial already, on the map, with a game server of his own.
class MenuSession : public GameSession {
protected:
    MenuSession() {
        EXPECT_TRUE(checkedIn());
        GameSession::give("EXPERIENCE:60");
        start();
        EXPECT_TRUE(checkedIn());
        probe->run(0.5f);
        if (visible("Dialogs/MessageBox")) tap("Dialogs/MessageBox/Panel/Buttons/Cancel");  // the tutorial isn't over
    }

    bool tap(const std::string& path) {
        const bool hit = probe->tap(path);
        probe->run(0.6f);
        return hit;
    }
    // Whatever came is on the screen first.
    void give(const std::string& awards) {
        GameSession::give(awards);
        closeRewards();
    }
    void closeRewards() {
        ASSERT_TRUE(until([&] { return probe->visible("Dialogs/Rewards/Panel/TapToClose"); }));
        EXPECT_TRUE(until([&] {
            probe->tap("Dialogs/Rewards/Panel/TapToClose");
            return !probe->visible("Dialogs/Rewards");
        }));
        probe->run(2);
    }
    bool visible(const std::string& path) { return probe->visible(path); }
    void picture(const std::string& name) {  // for who wants to see what a test does
        if (const char* folder = getenv("KORVATH_PICTURES"))
            probe->perform("screenshot " + std::string(folder) + "/" + name + ".png");
    }
};

}  // namespace AfterTutorial
