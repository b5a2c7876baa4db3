#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <variant>

#include "runtime/base/Vectors.h"

namespace Runtime {
class Picture;
}

// Drawing on request, for effects that the layer doesn't know by itself. Headless all of it keeps its values and
// draws nothing.
namespace Runtime::Shading {

// A picture that is drawn into. It goes with its last holder; shaders that still name it then do without.
struct Sheet {
    const int width, height;
};
std::shared_ptr<Sheet> makeSheet(int width, int height);

using Setting = std::variant<std::monostate, float, Vector3, Color, Matrix4, std::weak_ptr<Sheet>, const Picture*>;

// What all shaders read. A name's number is the same for the whole run.
int property(std::string_view name);
void set(int property, Setting value);
const Setting& value(int property);
void setSwitch(std::string_view name, bool on);
bool isOn(std::string_view name);

// A shader for passes over a whole sheet, with settings of its own.
class Material {
public:
    explicit Material(std::string shader) : shader(std::move(shader)) {}
    void set(int property, Setting value) { settings[property] = std::move(value); }
    const Setting& value(int property) const;  // its own, else the common one

    const std::string shader;

private:
    std::map<int, Setting> settings;
};
void pass(const std::shared_ptr<Sheet>& from, const std::shared_ptr<Sheet>& to, const Material& material, int number);

// The solids of some layers as `view` shows them, all wearing one shader.
void drawSolids(const std::shared_ptr<Sheet>& to, const Matrix4& view, uint32_t layers, std::string_view shader);

// Components on a camera's object that want to know before it looks.
class BeforeView {
public:
    virtual ~BeforeView() = default;
    virtual void onBeforeView() = 0;
};

// Carries it out while a window draws.
class Card {
public:
    virtual ~Card() = default;
    virtual void pass(const std::shared_ptr<Sheet>& from, const std::shared_ptr<Sheet>& to, const Material& material,
                      int number) = 0;
    virtual void drawSolids(const std::shared_ptr<Sheet>& to, const Matrix4& view, uint32_t layers,
                            std::string_view shader) = 0;
};
void setCard(Card* card);  // null when the window is done

}  // namespace Runtime::Shading
