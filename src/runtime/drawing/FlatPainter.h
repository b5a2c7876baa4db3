#pragma once

#include <vector>

#include "runtime/drawing/Gl.h"
#include "runtime/drawing/Picture.h"
#include "runtime/drawing/SceneList.h"

namespace Runtime {

class CanvasPainter;
struct View;

// Draws sprites, ribbons, standing pictures and words of a scene into the present target.
class FlatPainter {
public:
    explicit FlatPainter(CanvasPainter& letters);

    void draw(const SceneList& list, const View& view);
    void drawWords(const SceneList& list, const View& view);  // but for those on the floor, over everything

private:
    // Spanned by two edges, turned to the camera already.
    struct Instance {
        Vector3 corner, across, up;
        Box2 part;
        SceneList::Bytes4 from, to;  // along `across`; colours times alpha
    };
    struct Placed {
        Instance instance;
        unsigned texture;
        float depth;
    };

    void addSprites(const SceneList& list, const View& view);
    void addRibbons(const SceneList& list, const View& view);
    void addCards(const SceneList& list, const View& view);
    void addWords(const SceneList& list, const View& view, bool onFloor);
    void addLine(const SceneList::Words& words, const View& view);
    void add(const View& view, Vector3 middle, const Instance& instance, unsigned texture);
    void drawPlaced(const View& view);

    CanvasPainter& letters;
    Gl::Program look;
    Gl::Shape quad;
    Picture edge;  // of ribbons, soft on both sides
    std::vector<Placed> placed;
    std::vector<Instance> instances;
};

}  // namespace Runtime
