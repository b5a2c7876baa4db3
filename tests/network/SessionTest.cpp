#include "../common/PlayTest.h"
#include "LocalServer.h"
#include "app/DebugUtils.h"
#include "app/GameRegister.h"
#include "app/GameSettings.h"
#include "data/UserProfile.h"
#include "features/dao/ChapterRunDao.h"
#include "features/dao/UserProfileDao.h"
#include "network/MainConnection.h"
#include "platform/PostInitializeService.h"
#include "protocol/Session.h"
#include "runtime/Preferences.h"

using Korvath::GameRegister;
using Korvath::Settings::GameSettings;

namespace {

// The whole program with a game server of its own.
class Session : public testing::Test {
protected:
    Session() {
        setenv("KORVATH_SERVER", server.address().c_str(), 1);
        start();
    }
    ~Session() override {
        probe.reset();
        unsetenv("KORVATH_SERVER");
        std::filesystem::remove_all(data);
    }

    void start() {
        probe.reset();
        Runtime::Options options;
        options.data = data;
        options.assets = KORVATH_ASSETS;
        probe = std::make_unique<Runtime::Probe>(options);
    }
    bool checkedIn() {
        return probe->runUntil([] {
            const auto* service = GameRegister::Find<Korvath::Services::PostInitializeService>();
            return service && service->InitialSyncSucceeded;
        });
    }
    std::vector<std::string> errors() const {
        std::vector<std::string> messages;
        for (const auto& entry : probe->console())
            if (entry.kind >= Runtime::Console::Kind::Error) messages.push_back(entry.message);
        return messages;
    }

    const std::filesystem::path data =
        std::filesystem::temp_directory_path() / ("korvath-session-" + std::to_string(getpid()));
    LocalServer server{data};
    std::unique_ptr<Runtime::Probe> probe;
};

TEST_F(Session, SignsInAndKeepsWhatTheServerSays) {
    server.tell("handshake {\"oneGameExp\":321,\"uncompressedThresholdInBytes\":64}");
    ASSERT_TRUE(checkedIn());
    EXPECT_EQ(errors(), std::vector<std::string>());
    const auto& profile = *GameRegister::Get<Korvath::Model::UserProfile>();
    EXPECT_EQ(profile.GetId(), 1);
    EXPECT_EQ(GameSettings::OneGameExp, 321);
    const std::string token = Runtime::Preferences::text("auth.user.token");
    EXPECT_FALSE(token.empty());

    start();
    probe->step();
    EXPECT_EQ(GameRegister::Get<Korvath::Model::UserProfile>()->GetId(), 1) << "before the server has answered";
    EXPECT_EQ(GameSettings::OneGameExp, 321);
    EXPECT_EQ(Runtime::Preferences::text("auth.user.token"), token);
    ASSERT_TRUE(checkedIn());
    EXPECT_EQ(errors(), std::vector<std::string>());
    EXPECT_EQ(GameRegister::Get<Korvath::Model::UserProfile>()->GetId(), 1);
}

TEST_F(Session, SendsBugReportsWithTheirFacts) {
    ASSERT_TRUE(checkedIn());
    Korvath::Utils::DebugUtils::reportBug("LoadSceneFailure", "Failed to enter scene Chapter1", true);
    const auto sent = [this] {
        const auto entries = probe->console();
        return std::ranges::any_of(entries, [](const auto& entry) {
            const std::string& line = entry.message;
            return line.find("SENT {\"COMMAND\": \"BugReport\"") != line.npos && line.find("UserId: 1") != line.npos &&
                   line.find("Scene: Main menu") != line.npos &&
                   line.find("Failed to enter scene Chapter1") != line.npos;
        });
    };
    EXPECT_TRUE(probe->runUntil(sent, 5));
    probe->run(1);
    EXPECT_EQ(errors(), std::vector<std::string>());
}

}  // namespace
