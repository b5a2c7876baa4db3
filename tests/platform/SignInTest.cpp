#include "../network/GameSession.h"
#include "network/AbstractPlatformDependent.h"
#include "runtime/scene/SceneObject.h"
#include "windows/MessageBox.h"

namespace {

struct SignIn : GameSession {
    static constexpr const char* OK = "Dialogs/MessageBox/Panel/Buttons/Ok";

    ~SignIn() override {
        probe.reset();
        std::filesystem::remove_all(other);
    }
    // An installation in a folder of its own whose player has an account.
    void install(const std::filesystem::path& folder, const char* key = "token-of-the-account") {
        startIn(folder);
        probe->step();
        probe->setSdkAnswer("account.signIn", Runtime::Value::Map{{"email", "player@example.com"}, {"idToken", key}});
    }
    static int platform() { return GameRegister::platformDependent->GetPlatformId(); }
    bool isLinked() {
        return until([] { return platform() == 11; });
    }
    const std::filesystem::path other = data.string() + "-other";
};

TEST_F(SignIn, BringsTheProfileAlong) {
    install(data);
    ASSERT_TRUE(isLinked());
    EXPECT_FALSE(GameRegister::Get<Korvath::GUI::Popup::MessageBox>()->IsShowed()) << "nothing to ask";
    EXPECT_EQ(profile().GetId(), 1);

    install(other);
    ASSERT_TRUE(until([&] { return probe->visible(OK); }));
    EXPECT_EQ(profile().GetId(), 2);
    EXPECT_EQ(platform(), 10);
    probe->run(1);
    probe->back();
    probe->run(1);
    ASSERT_TRUE(probe->tap(OK)) << "only the answer closes it";
    ASSERT_TRUE(isLinked());
    settle();
    EXPECT_EQ(profile().GetId(), 1);
    EXPECT_NE(text("Menu/Tabs/Settings/Content/Panel/Version").find("LINK: player@example.com;"), std::string::npos);
    EXPECT_EQ(publisherCalls(), "user 2, registration, login, user 1, login, ");
    expectSameAsServer("the change");
    EXPECT_EQ(profile().GetId(), 1);
}

TEST_F(SignIn, ARefusalChangesNothing) {
    install(data);
    ASSERT_TRUE(isLinked());
    install(other, "somebody-else's");
    awaitCheckIn();
    probe->run(1);
    settle();
    settle();
    EXPECT_EQ(platform(), 10);
    EXPECT_EQ(profile().GetId(), 2);
}

TEST_F(SignIn, AnErrorInPlaceOfTheAnswerEndsItInSilence) {
    awaitCheckIn();
    settle();
    probe.reset();
    server.tell("received");
    for (const char* answer : {"delay 0", "delay 0", "error 31"}) server.tell(answer);
    install(data);
    std::string received;
    ASSERT_TRUE(until([&] { return (received += server.tell("received") + " ").ends_with("LinkProfileRequest "); }))
        << received;
    settle();
    EXPECT_EQ(platform(), 10);
    EXPECT_EQ(errors(), std::vector<std::string>());
}

}  // namespace
