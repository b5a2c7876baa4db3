#pragma once

#include "runtime/base/Vectors.h"
#include "runtime/scene/Component.h"

namespace Runtime {

// Sunlight along the forward axis of its object. The first active, enabled light whose shadow is on casts the shadow.
class Light : public Component {
public:
    Color color{1, 0.9f, 0.74f, 1};
    float intensity = 1;
    bool shadow = true;

    Vector3 direction() const;
    void describe(Fields& fields) override;
};

}  // namespace Runtime
