/*
 * Writes a translated term on the floor, one line of text below the other, centred on the object's
 * position. The term is translated anew on each call, so bounds and drawing follow the language
 * without any stored state.
 */
#include "runtime/widgets/FloorLabel.h"

#include <algorithm>

#include "runtime/base/Factory.h"
#include "runtime/base/Text.h"
#include "runtime/drawing/DrawList.h"
#include "runtime/drawing/Font.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/widgets/Localisation.h"

namespace Runtime {

std::vector<std::string> FloorLabel::lines() const {
    const std::string text = Localisation::translate(term);
    const auto parts = split(text, '\n');
    return {parts.begin(), parts.end()};
}

Bounds FloorLabel::bounds() const {
    Bounds all{object().position(), {}};
    for (const std::string& line : lines()) {
        // The widest line gives the width, the number of lines the depth; the height stays 0.
        all.size.x = std::max(all.size.x, size * Font::width(toCharacters(line), true));
        all.size.z += size * Font::LINE;
    }
    return all;
}

void FloorLabel::draw(DrawList& list) const {
    const Bounds all = bounds();
    // Starts at the middle of the first line: with three lines the offsets are one line, none and
    // minus one line.
    Vector3 place = all.center + Vector3{0, 0, (all.size.z - size * Font::LINE) / 2};
    for (const std::string& line : lines()) {
        list.floorText(place, size, line, color);
        place.z -= size * Font::LINE;
    }
}

void FloorLabel::describe(Fields& fields) {
    Renderer::describe(fields);
    fields.value("term", term);
    fields.value("size", size);
    fields.value("color", color);
}

}  // namespace Runtime

template struct Runtime::Registered<Runtime::FloorLabel>;
