/*
 * Writes a map piece's fields as one line of text, with the type passed through elementText before
 * it is formatted.
 */
#include "battle/MeshDescriptor.h"

#include "protocol/BinarySerializeUtils.h"

namespace Korvath::Model::Agents {

std::string MeshDescriptor::ToString() const {
    using Quorvane::Serialization::BinarySerializeUtils::elementText;
    return Runtime::format("id={0} type={1} width={2} height={3} matrix={4}", id, elementText(type), width, height,
                           matrix);
}

}  // namespace Korvath::Model::Agents
