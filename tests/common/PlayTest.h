#pragma once

#include "GameTest.h"

// The program without a server; without the game's own scene and assets unless asked for.
class PlayTest : public GameTest {
protected:
    explicit PlayTest(const std::string& scene = {}, const std::string& assets = KORVATH_TEST_ASSETS)
        : GameTest(assets) {
        start(scene);
    }
};
