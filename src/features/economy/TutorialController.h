#pragma once

#include <string>

#include "features/controllers/AbstractController.h"
#include "game/run/ChapterPassManager.h"

namespace Korvath::Network::Controllers {

// Whether the player has been through the tutorial, and what the server's statistics learn of it.
class TutorialController : public AbstractController, public Game::Utils::IChapterPassListener {
public:
    TutorialController();

    bool IsTutorialSessionComplete() const;
    static std::string UserIdForPref();

    // Follows runs until the first one without a tutorial.
    void OnStageCleared(const Game::Config::IChapterStagesDef& stagesDef, int32_t stage,
                        const std::string& stageLevelName, float duration) override;
};

}  // namespace Korvath::Network::Controllers
