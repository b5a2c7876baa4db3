#pragma once

#include <string>
#include <vector>

#include "runtime/drawing/Renderer.h"

namespace Runtime {

// The translation of a term, written on the floor around the object's place: whoever walks there covers it.
class FloorLabel : public Renderer {
public:
    Bounds bounds() const override;
    void draw(DrawList& list) const override;
    void describe(Fields& fields) override;

private:
    std::vector<std::string> lines() const;

    std::string term;
    float size = 0.4f;
    Color color;
};

}  // namespace Runtime
