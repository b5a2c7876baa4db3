#include "app/Services.h"

#include "app/GameRegister.h"
#include "app/TickEngine.h"
#include "data/CurrencyRegister.h"
#include "data/ResourceManager.h"
#include "data/ServerTimeSynchronization.h"
#include "data/UserProfile.h"

namespace Korvath {

namespace {

template <class... Service>
void build() {
    (GameRegister::Get<Service>(), ...);
}

}  // namespace

void buildServices() {
    build<Model::ServerTimeSynchronization, Model::CurrencyRegister, Common::TickEngine, Resources::ResourceManager,
          Model::UserProfile>();
}

}  // namespace Korvath
