#pragma once

#include <vector>

#include "protocol/Record.h"

// One command of every kind, with something in each field that its binary form can hold.
std::vector<Quorvane::Shared<Quorvane::Serialization::BasicCommand>> sampleCommands();
