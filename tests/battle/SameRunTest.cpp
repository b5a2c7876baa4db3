/*
 * Fights one battle twice from the same seed and compares the resulting states as text, with the
 * hit points and places of the creatures.
 */
#include "Stage.h"
#include "game/config/ConfigRepository.h"
#include "game/config/JsonConfigResolver.h"
#include "runtime/base/Random.h"
#include "services/GameRegister.h"

namespace {

// Fifty monsters of the first chapter against a hero who only stands there.
class Crowd : public Stage {
public:
    Crowd() {
        Korvath::Game::Config::JsonConfigResolver::ProcessAll();
        // Seeded before the monsters are made, so that random draws while making them repeat too.
        Runtime::Random::seed(11);
        hero.hp.Reset(100000000);
        const auto& repo = *Korvath::GameRegister::Get<Korvath::Game::Config::ConfigRepository>();
        const char* const kinds[]{"Ramling", "SeedSpitter", "Nibbler", "Tusker", "Bumble", "MotherHare"};
        // Rows of nine, x from -4 to 4, the first at -0.5.
        for (int i = 0; i < 50; ++i)
            maker.CreateMonster(*repo.GetCreatureDef(kinds[i % std::size(kinds)]), i % 9 - 4, i / 9 - 0.5);
    }

    std::string after(float seconds) {
        play(seconds);
        std::string state = hero.hp.ToString();
        for (const AiCreature* monster : game.GetCreatures())
            state += "\n" + monster->GetName() + " " + monster->hp.ToString() + " " + monster->pos.ToString();
        return state;
    }

    // Lets the fixture be created as a plain object, so one test can hold two battles in turn.
    void TestBody() override {}
};

}  // namespace

TEST(SameRunTest, TheSameSeedAndStepsGiveTheSameBattle) {
    constexpr float SECONDS = 6;
    // The temporary battle is gone at the end of this statement, before the second one is set up.
    const std::string first = Crowd().after(SECONDS);
    EXPECT_FALSE(first.starts_with("100000000/")) << "nobody fought";
    EXPECT_EQ(first, Crowd().after(SECONDS));
}
