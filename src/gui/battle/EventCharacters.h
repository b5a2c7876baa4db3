#pragma once

#include "game/run/EventInteraction.h"

// Who opens which popup when the hero meets him.
namespace Korvath::Game::Scene::Interactions {

class AngelInteraction : public EventInteraction {
public:
    void OnInteraction() override;
};
class FortuneWheelInteraction : public EventInteraction {
public:
    void OnInteraction() override;
};
class MerchantInteraction : public EventInteraction {
public:
    void OnInteraction() override;
};
class TrainerInteraction : public EventInteraction {
public:
    void OnInteraction() override;
};

}  // namespace Korvath::Game::Scene::Interactions
