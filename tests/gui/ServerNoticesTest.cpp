#include <gtest/gtest.h>

#include <cstdlib>

#include "../common/PlayTest.h"
#include "../network/LocalServer.h"
#include "network/MainConnection.h"
#include "platform/PostInitializeService.h"
#include "protocol/Session.h"
#include "runtime/scene/SceneObject.h"
#include "services/GameRegister.h"

namespace {

// What the player sees of the server's moods.
class ServerNotices : public testing::Test {
protected:
    ServerNotices() {
        setenv("KORVATH_SERVER", server.address().c_str(), 1);
        probe = std::make_unique<Runtime::Probe>(Runtime::Options{.data = data, .assets = KORVATH_ASSETS});
        answerConsent();
        const auto* service = Korvath::GameRegister::Get<Korvath::Services::PostInitializeService>();
        EXPECT_TRUE(probe->runUntil([&] { return service->InitialSyncSucceeded; }, PATIENCE));
    }
    ~ServerNotices() override {
        probe.reset();
        unsetenv("KORVATH_SERVER");
        std::filesystem::remove_all(data);
    }

    static constexpr float PATIENCE = 600;  // seconds that the busiest machine may need

    void askServer(const std::string& mood) {
        server.tell(mood);
        Korvath::GameRegister::Get<Korvath::Network::MainConnection>()->SendMessage(
            Quorvane::makeShared<Generated::Korvath::Messages::Client::PlayerPrefsRequest>());
    }
    bool comes(const std::string& path) {
        return probe->runUntil([&] { return probe->object(path) && probe->visible(path); }, PATIENCE);
    }

    const std::filesystem::path data =
        std::filesystem::temp_directory_path() / ("korvath-notices-" + std::to_string(getpid()));
    LocalServer server{data};
    std::unique_ptr<Runtime::Probe> probe;
};

TEST_F(ServerNotices, TheSpinnerTurnsWhileAnAnswerIsLate) {
    askServer("hold");
    EXPECT_TRUE(comes("Dialogs/Spinner/Wheel"));
    server.tell("release");
    EXPECT_TRUE(probe->runUntil([&] { return !probe->object("Dialogs/Spinner")->active(); }, PATIENCE));
}

TEST_F(ServerNotices, AToastTellsOfAFailedRequest) {
    askServer("status 500");
    ASSERT_TRUE(probe->runUntil([&] { return probe->object("Dialogs/Toasts/Toast"); }, PATIENCE));
    EXPECT_EQ(probe->read("Dialogs/Toasts/Toast/Plate/Text", "Runtime.Text.text").toText(),
              "The server can't be reached");
}

TEST_F(ServerNotices, AnOutdatedGameLeadsToTheStoreAgainAndAgain) {
    askServer("outdated 16842767");
    for (size_t links = 1; links <= 2; ++links) {
        ASSERT_TRUE(comes("Dialogs/MessageBox/Panel/Buttons/Ok"));
        EXPECT_TRUE(probe->tap("Dialogs/MessageBox/Dim"));
        EXPECT_TRUE(probe->tap("Dialogs/MessageBox/Panel/Buttons/Ok")) << "a tap beside it must not close it";
        EXPECT_EQ(probe->record("links").toList().size(), links);
        probe->run(0.5f);
    }
}

}  // namespace
