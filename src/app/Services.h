#pragma once

namespace Korvath {

// Makes the services that every run starts with, in their fixed order.
void buildServices();

}  // namespace Korvath
