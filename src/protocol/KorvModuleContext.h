#pragma once

#include "protocol/BinarySerializer.h"

namespace generated {

// Teaches a serializer the game's protocol.
class KorvModuleContext : public Quorvane::Serialization::ModuleContext {
public:
    static KorvModuleContext INSTANCE;

    void init(Quorvane::Serialization::ApplicationContext& context) override;
};

}  // namespace generated
