#include "battle/MeshDescriptor.h"

namespace Korvath::Model::Agents {

std::string MeshDescriptor::ToString() const {
    return Runtime::format("id={0} type={1} width={2} height={3} matrix={4}", id, Runtime::nameOf(type), width, height,
                           matrix);
}

}  // namespace Korvath::Model::Agents
