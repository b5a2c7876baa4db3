#pragma once

#include "battle/ClassesByName.h"

namespace Korvath::Model::Skills::Heroic::Features {

// What a weapon of EPIC grade or better does besides.
class IWeaponFeature {
public:
    using ByName = FeatureByName;

    virtual ~IWeaponFeature() = default;
    virtual void Start() = 0;
    virtual void Stop() = 0;
    virtual void Update(float dTime) = 0;
};

}  // namespace Korvath::Model::Skills::Heroic::Features
