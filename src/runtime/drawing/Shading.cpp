/*
 * Holds the values and switches that shaders share, and hands drawing requests to the card that is
 * set at the moment; without one they are dropped. property() turns a name into a number, which
 * leads to a value in the common settings or in a material's own, and the material's come first.
 */
#include "runtime/drawing/Shading.h"

#include <algorithm>
#include <set>
#include <vector>

#include "runtime/scene/World.h"

namespace Runtime::Shading {
namespace {

Card* present = nullptr;

struct Common {
    std::vector<std::string> names;
    std::map<int, Setting> settings;
    std::set<std::string, std::less<>> switches;
};
// Made at first use, as static initialisers such as ShadowPainter's ask for a property before
// main() begins.
Common& common() {
    static Common common;
    return common;
}
// The names stay: their numbers are kept in statics elsewhere and would point to other names if
// the list began anew.
const OnClear forget([] {
    common().settings.clear();
    common().switches.clear();
});

const Setting& find(const std::map<int, Setting>& settings, int property) {
    static const Setting nothing;
    const auto found = settings.find(property);
    return found == settings.end() ? nothing : found->second;
}

}  // namespace

std::shared_ptr<Sheet> makeSheet(int width, int height) { return std::make_shared<Sheet>(Sheet{width, height}); }

int property(std::string_view name) {
    auto& names = common().names;
    // Numbers are places in this list, 0 for the first name and 1 for the next new one, so it may
    // grow but not be reordered.
    const auto known = std::find(names.begin(), names.end(), name);
    if (known != names.end()) return static_cast<int>(known - names.begin());
    names.emplace_back(name);
    return static_cast<int>(names.size()) - 1;
}

void set(int property, Setting value) { common().settings[property] = std::move(value); }
const Setting& value(int property) { return find(common().settings, property); }

void setSwitch(std::string_view name, bool on) {
    if (on)
        common().switches.emplace(name);
    else if (const auto found = common().switches.find(name); found != common().switches.end())
        common().switches.erase(found);
}
bool isOn(std::string_view name) { return common().switches.contains(name); }

const Setting& Material::value(int property) const {
    const Setting& own = find(settings, property);
    // Index 0 is the empty setting: a material that holds one falls back on the common value as if
    // it held none.
    return own.index() ? own : Shading::value(property);
}

void pass(const std::shared_ptr<Sheet>& from, const std::shared_ptr<Sheet>& to, const Material& material, int number) {
    if (present) present->pass(from, to, material, number);
}

void drawSolids(const std::shared_ptr<Sheet>& to, const Matrix4& view, uint32_t layers, std::string_view shader) {
    if (present) present->drawSolids(to, view, layers, shader);
}

void setCard(Card* card) { present = card; }

}  // namespace Runtime::Shading
