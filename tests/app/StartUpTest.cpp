#include <gtest/gtest.h>

#include "../common/PlayTest.h"
#include "app/ApplicationManager.h"
#include "app/GameRegister.h"
#include "runtime/Scene.h"

namespace {

class StartUp : public PlayTest {
protected:
    StartUp() {
        probe.reset();
        Runtime::Options options;
        options.data = data;
        options.assets = KORVATH_ASSETS;
        probe = std::make_unique<Runtime::Probe>(options);
        probe->step();
    }
};

TEST_F(StartUp, BringsTheGameUp) {
    ASSERT_TRUE(Korvath::GameRegister::Self());
    EXPECT_TRUE(Runtime::Scene::one<Korvath::ApplicationManager>()->IsInitialized());
    for (const auto& entry : probe->console()) {
        EXPECT_LT(entry.kind, Runtime::Console::Kind::Error) << entry.message;
    }
}

TEST_F(StartUp, OutlivesAChangeOfScene) {
    const auto loading = Runtime::Scene::load("MainMenu");
    EXPECT_TRUE(probe->runUntil([&] { return loading.done(); }));
    EXPECT_TRUE(Korvath::GameRegister::Self());
    EXPECT_TRUE(Runtime::Scene::find("Ticker"));
}

}  // namespace
