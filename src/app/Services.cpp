#include "app/Services.h"

#include "app/GameRegister.h"
#include "app/TickEngine.h"

namespace Korvath {

namespace {

template <class... Service>
void build() {
    (GameRegister::Get<Service>(), ...);
}

}  // namespace

void buildServices() { build<Common::TickEngine>(); }

}  // namespace Korvath
