#pragma once

#include <string>
#include <vector>

#include "runtime/base/Vectors.h"
#include "runtime/motion/Fading.h"
#include "runtime/scene/Component.h"

namespace Runtime {

class DrawList;
class Picture;
class Tween;
struct Material;
struct Mesh;

// What an object looks like. A headless run keeps all of it and draws nothing.
class Renderer : public Component, public Fading {
public:
    // By name, see Material. A part of a mesh wears the one at its index: one that was set, else the mesh's own, else
    // the last.
    const std::vector<std::string>& materials() const;
    void setMaterials(std::vector<std::string> names);
    void setMaterial(size_t index, std::string name);

    virtual Bounds bounds() const = 0;  // in the world
    virtual void draw(DrawList& list) const = 0;
    void describe(Fields& fields) override;

    // Of its solids; tweens and clips move them.
    Color tint{1, 1, 1, 0};  // over their own colours, as strongly as its alpha
    float opacity = 1;
    float ahead = 0;  // units towards the eye in which nothing hides it, such as the body that sparks burst in
    bool castsShadow = true;
    bool outlined = true;  // dark, around the whole of it; never around what glows

    float alpha() const override { return opacity; }
    void setAlpha(float alpha) override { opacity = alpha; }
    float tintShare() const override { return tint.a; }
    void setTintShare(float share) override { tint.a = share; }

protected:
    virtual const Mesh* shape() const { return nullptr; }
    const Material& material(int index) const;
    mutable std::vector<const Material*> found;  // those that it wears, once it was drawn

private:
    std::vector<std::string> worn;
};

Tween tintTo(Renderer& renderer, Color tint, float seconds);

// A shape of simple solids, see Mesh.
class MeshRenderer : public Renderer {
public:
    const std::string& mesh() const { return name; }
    void setMesh(std::string mesh);

    Bounds bounds() const override;
    void draw(DrawList& list) const override;
    void describe(Fields& fields) override;

protected:
    const Mesh* shape() const override;

private:
    std::string name = "box";
};

// A picture that stands in the world; its longer side is `size` units.
class PictureRenderer : public Renderer {
public:
    const Picture* picture = nullptr;
    float size = 1;
    Color color;
    bool facesCamera = false;

    Bounds bounds() const override;
    void draw(DrawList& list) const override;
    void describe(Fields& fields) override;
};

// A line of text around the object's place, always facing the camera.
class WorldText : public Renderer {
public:
    std::string text;
    float size = 0.5f;
    Color color;

    Bounds bounds() const override;
    void draw(DrawList& list) const override;
    void describe(Fields& fields) override;
};

// A ribbon through ordered world points.
class Line : public Renderer {
public:
    std::vector<Vector3> points;
    float width = 0.1f;
    Color color;     // at its start …
    Color endColor;  // … and at its end
    bool glowing = false;
    Color core{1, 1, 1, 0};  // along its middle, fading as it does; without alpha there is none

    Bounds bounds() const override;
    void draw(DrawList& list) const override;
    void describe(Fields& fields) override;
};

}  // namespace Runtime
