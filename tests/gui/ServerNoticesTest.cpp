/*
 * Puts the test server into a mood, sends it a request and checks what the player sees: a spinner,
 * toasts or a message box. Messages are sent straight through the connection, so no menu has to be
 * open.
 */
#include "../network/GameSession.h"
#include "features/controllers/ProfileRenewal.h"
#include "network/MainConnection.h"
#include "protocol/Session.h"
#include "runtime/scene/SceneObject.h"
#include "windows/Toast.h"

namespace {

// What the player sees of the server's moods.
struct ServerNotices : GameSession {
    ServerNotices() { awaitCheckIn(); }

    // The mood has to be set before the message goes out, or the answer could still be a normal
    // one.
    void askServer(const std::string& mood) {
        server.tell(mood);
        GameRegister::Get<Korvath::Network::MainConnection>()->SendMessage(
            Quorvane::makeShared<Generated::Korvath::Messages::Client::PlayerPrefsRequest>());
    }
    bool comes(const std::string& path) {
        return until([&] { return probe->object(path) && probe->visible(path); });
    }
};

TEST_F(ServerNotices, TheSpinnerTurnsWhileAnAnswerIsLate) {
    askServer("hold");
    EXPECT_TRUE(comes("Dialogs/Spinner/Wheel"));
    server.tell("release");
    EXPECT_TRUE(until([&] { return !shown("Dialogs/Spinner"); }));
}

TEST_F(ServerNotices, AToastTellsOfEachFailedRequest) {
    // Three requests fail, but the renewal started with false fails silently, so two toasts
    // remain.
    const auto failsThrice = [&] { return lines("HTTP FAILED") == 3; };
    askServer("status 500");
    server.tell("status 500");
    GameRegister::Get<Korvath::Network::Controllers::ProfileRenewal>()->Start({}, false);
    askServer("status 500");
    ASSERT_TRUE(atOnce(failsThrice));
    probe->run(2.5f);
    const auto toasts = probe->object("Dialogs/Toasts")->allBelow<Korvath::GUI::Popup::Toast>();
    EXPECT_EQ(std::ranges::count_if(toasts, [](const auto* toast) { return toast->Says(say("{NetworkError}")); }), 2)
        << "none for the profile that was asked for behind the first one";
}

TEST_F(ServerNotices, AnOutdatedGameLeadsToTheStoreAgainAndAgain) {
    askServer("outdated 16842767");
    // Neither the dim nor the back key opens a link or closes the box. The button adds one link,
    // and the box comes back: one link after the first round, two after the second.
    for (size_t links = 1; links <= 2; ++links) {
        ASSERT_TRUE(comes("Dialogs/MessageBox/Panel/Buttons/Ok"));
        EXPECT_TRUE(probe->tap("Dialogs/MessageBox/Dim"));
        probe->back();
        probe->run(0.5f);
        EXPECT_TRUE(probe->tap("Dialogs/MessageBox/Panel/Buttons/Ok")) << "only this button closes it";
        EXPECT_EQ(probe->record("links").toList().size(), links);
        probe->run(0.5f);
    }
}

}  // namespace
