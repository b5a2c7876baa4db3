#pragma once

#include <string>
#include <vector>

#include "runtime/Component.h"
#include "runtime/Vectors.h"

namespace Runtime {

class DrawList;
class Picture;
struct Material;
struct Mesh;

// What an object looks like. A headless run keeps all of it and draws nothing.
class Renderer : public Component {
public:
    // By name, see Material. Each part of a mesh wears the one at its index, the last where there are fewer.
    const std::vector<std::string>& materials() const { return names; }
    void setMaterials(std::vector<std::string> names);
    void setMaterial(size_t index, std::string name);

    virtual Bounds bounds() const = 0;  // in the world
    virtual void draw(DrawList& list) const = 0;
    void describe(Fields& fields) override;

    bool castsShadow = true;

protected:
    const Material& material(size_t index, const Mesh& mesh) const;

private:
    std::vector<std::string> names;
    mutable std::vector<const Material*> found;
};

// A shape of simple solids, see Mesh.
class MeshRenderer : public Renderer {
public:
    const std::string& mesh() const { return name; }
    void setMesh(std::string name);

    Bounds bounds() const override;
    void draw(DrawList& list) const override;
    void describe(Fields& fields) override;

private:
    const Mesh& shape() const;

    std::string name = "box";
    mutable const Mesh* found = nullptr;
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
    bool glowing = true;

    Bounds bounds() const override;
    void draw(DrawList& list) const override;
    void describe(Fields& fields) override;
};

}  // namespace Runtime
