/*
 * Hands the hero's meeting with an event character on to EventsController, which opens the popup
 * that belongs to it.
 */
#include "gui/battle/EventCharacters.h"

#include "gui/battle/EventsController.h"
#include "runtime/base/Factory.h"
#include "services/GameRegister.h"

namespace Korvath::Game::Scene::Interactions {

using Player::EventsController;

// Each character passes itself along, because the controller keeps it while the popup is open and
// disposes of it in FinishEvent.
void AngelInteraction::OnInteraction() { GameRegister::Get<EventsController>()->StartAngelEvent(*this); }
void FortuneWheelInteraction::OnInteraction() { GameRegister::Get<EventsController>()->StartFortuneWheelEvent(*this); }
void MerchantInteraction::OnInteraction() { GameRegister::Get<EventsController>()->StartMerchantEvent(*this); }
void TrainerInteraction::OnInteraction() { GameRegister::Get<EventsController>()->StartTrainerEvent(*this); }

}  // namespace Korvath::Game::Scene::Interactions

// An explicit instantiation has to stand in a namespace that encloses its template, hence down
// here.
template struct Runtime::Registered<Korvath::Game::Scene::Interactions::AngelInteraction>;
template struct Runtime::Registered<Korvath::Game::Scene::Interactions::FortuneWheelInteraction>;
template struct Runtime::Registered<Korvath::Game::Scene::Interactions::MerchantInteraction>;
template struct Runtime::Registered<Korvath::Game::Scene::Interactions::TrainerInteraction>;
