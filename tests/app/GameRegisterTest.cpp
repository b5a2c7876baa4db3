/*
 * Checks how the register makes, replaces and finds services by type, and how TickEngine drives
 * what is added to it. Small local types stand for the cases: a plain service, a derived one, one
 * whose constructor throws and two that need each other. Where a test wants a silent console, it
 * first clears the lines that came before.
 */
#include "services/GameRegister.h"

#include "../common/PlayTest.h"
#include "app/TickEngine.h"
#include "runtime/base/Console.h"
#include "runtime/scene/Scene.h"

namespace {

namespace Console = Runtime::Console;
using Korvath::GameRegister;

struct Service {
    virtual ~Service() = default;
    int value = 7;
};
struct Special : Service {};
struct Broken {
    Broken() { throw Runtime::FormatError("no data"); }
};
// Its constructor is defined after Right, because each of the two asks for the other type.
struct Left {
    Left();
};
struct Right {
    Right() { GameRegister::Get<Left>(); }
};
Left::Left() { GameRegister::Get<Right>(); }

class Registry : public PlayTest {};

TEST_F(Registry, MakesOneServiceForEachExactType) {
    GameRegister::AddFactory<Special>([] { return std::make_unique<Special>(); });
    Special* special = GameRegister::Get<Special>();
    EXPECT_EQ(GameRegister::Get<Special>(), special);
    // Asking for the base must not find the derived service, though a Special is a Service.
    EXPECT_NE(GameRegister::Get<Service>(), special);
    EXPECT_EQ(lines("Special singleton instance created.."), 1);
}

TEST_F(Registry, TakesWhatIsSetInPlaceOfTheOld) {
    GameRegister::Get<Service>();
    Service own;
    // Making the first service leaves a line, which would spoil the check for silence below.
    Console::clearEntries();
    GameRegister::Set(&own);
    EXPECT_EQ(GameRegister::Get<Service>(), &own);
    EXPECT_TRUE(Console::entries().empty());
}

TEST_F(Registry, KeepsAMissingService) {
    // Shared with the factory, which would otherwise count into a variable that is gone after this
    // test.
    const auto calls = std::make_shared<int>();  // the factory stays
    struct Absent {};
    GameRegister::AddFactory<Absent>([calls] { return ++*calls, std::unique_ptr<Absent>(); });
    EXPECT_EQ(GameRegister::Get<Absent>(), nullptr);
    EXPECT_EQ(GameRegister::Get<Absent>(), nullptr);
    // A factory's null is remembered as the answer, so the second Get doesn't ask again.
    EXPECT_EQ(*calls, 1);
}

TEST_F(Registry, NamesAServiceThatCannotBeMade) {
    EXPECT_THROW(GameRegister::Get<Broken>(), Runtime::FormatError);
    EXPECT_EQ(lines("Broken can't be made: no data"), 1);
    EXPECT_EQ(GameRegister::Find<Broken>(), nullptr);
    // A failure isn't remembered as a null is: the next Get tries again and throws once more.
    EXPECT_THROW(GameRegister::Get<Broken>(), Runtime::FormatError);
    // The register must notice the circle; otherwise the two constructors would call each other
    // until the stack runs out.
    EXPECT_THROW(GameRegister::Get<Left>(), Runtime::InvalidOperationError);  // needs Right, which needs Left
}

TEST_F(Registry, FindsAllServicesBuiltWhenItBeginsAgain) {
    Runtime::Scene::create("first").add<GameRegister>();
    const auto* platform = GameRegister::platformDependent;
    ASSERT_TRUE(platform);
    Console::clearEntries();
    const auto* second = &Runtime::Scene::create("second").add<GameRegister>();
    EXPECT_EQ(GameRegister::platformDependent, platform);
    // The newest register takes over as Self, while the platform service of the first one stays.
    EXPECT_EQ(GameRegister::Self(), second);
    EXPECT_TRUE(Console::entries().empty());
}

struct Counter : Korvath::Common::ITickable {
    void Tick(float delta) override {
        // Counts before it throws, so a failing tick is still seen.
        time += delta;
        ++ticks;
        if (fails) throw Runtime::InvalidOperationError("tick");
    }
    float time = 0;
    int ticks = 0;
    bool fails = false;
};

TEST_F(Registry, TicksEveryServiceThoughOneFails) {
    Counter first, failing, last;
    failing.fails = true;
    auto& engine = *GameRegister::Get<Korvath::Common::TickEngine>();
    probe->step(0.1f);
    // The null must be passed over. Adding last twice gives it two ticks a step, 4 after the two
    // steps below.
    for (Counter* counter : {&first, &failing, static_cast<Counter*>(nullptr), &last, &last}) engine.Add(counter);
    probe->step(0.1f);
    probe->step(0.1f);
    EXPECT_EQ(first.ticks, 2);
    EXPECT_FLOAT_EQ(first.time, 0.2f);
    EXPECT_EQ(failing.ticks, 2);
    EXPECT_EQ(last.ticks, 4);
}

TEST_F(Registry, TicksOnTheTickerOfTheScene) {
    Runtime::SceneObject& ticker = Runtime::Scene::create("Ticker");
    // Its constructor alone must put a TickBehaviour on the object; the second engine finds that
    // one and adds none.
    const Korvath::Common::TickEngine addsWhatIsMissing;
    auto* behaviour = ticker.get<Korvath::Common::TickBehaviour>();
    ASSERT_TRUE(behaviour);
    const Korvath::Common::TickEngine usesIt;
    EXPECT_EQ(ticker.components().size(), 1u);
}

}  // namespace
