#pragma once

#include "runtime/scene/Component.h"

// Widens a panel on screens that are broader than the design.
class ScaleByResolution : public Runtime::Component {
public:
    void onStarted() override;
};
