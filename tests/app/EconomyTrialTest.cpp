#include "../network/GameSession.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/widgets/Button.h"

namespace {

struct EconomyTrials : GameSession {};

// Everything that can be asked of the server for the player's things, one after the other.
TEST_F(EconomyTrials, NoNumberJumpsWhateverIsBoughtOrTaken) {
    start("../../tests/assets/scenes/economy.json");
    ASSERT_TRUE(checkedIn());
    give("COINS:20000; CREDITS:1500; EXPERIENCE:900; GOLD_CHEST_KEY:1");
    expectSameAsServer("a rich letter");
    const auto& buttons = *probe->object("Economy/Buttons");
    ASSERT_FALSE(buttons.children().empty());
    for (const auto& button : buttons.children()) {
        server.tell("ahead 20000");
        server.tell(R"(letter {"awardsString":"COINS:10"})");
        const auto before = shown();
        button->get<Runtime::Button>()->press();
        for (int requests = 0; requests < 2; ++requests) settle();  // some need another one first
        EXPECT_EQ(before == shown(), button->name() == "Milestone") << button->name();
        expectSameAsServer(button->name());
    }
}

}  // namespace
