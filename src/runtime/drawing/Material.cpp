/*
 * Finds materials by name in a table that is filled at the first request. Palette colours go in
 * first and the rows of the text after them, so a row replaces a colour of the same name. Other
 * names are read as a colour with shares, or else become a placeholder, and both are stored for
 * the next request.
 */
#include "runtime/drawing/Material.h"

#include <map>

#include "runtime/base/Console.h"
#include "runtime/base/Error.h"
#include "runtime/base/Style.h"
#include "runtime/base/Text.h"
#include "runtime/scene/Resources.h"
#include "runtime/scene/World.h"

namespace Runtime {
namespace {

using Materials = std::map<std::string, Material, std::less<>>;

Materials& materials() {
    static Materials all;
    return all;
}
// An empty table makes the next find() read everything again. References handed out before are
// then no longer valid.
const OnClear forgetMaterials([] { materials().clear(); });

Material readRow(std::string_view line) {
    const auto cells = split(line, '\t');
    const auto color = cells.size() > 1 ? Style::find(cells[1]) : std::nullopt;
    if (cells.size() != 6 || !color)
        throw FormatError("a row has six cells, the second a colour of the palette or #RRGGBB");
    // Only the count of cells and the colour are strict: an unreadable number counts as 0, an
    // unknown ground as none.
    const auto share = [&](size_t cell) { return parseFloat(cells[cell]).value_or(0); };
    return {std::string(cells[0]),
            *color,
            share(2),
            share(3),
            share(4),
            parseEnum<Material::Ground>(cells[5]).value_or(Material::Ground::None)};
}

// "#6FD37A", or with more about it: "#E9E6E4 glow 1". Matt like a creature's skin unless it says otherwise.
std::optional<Material> fromColor(std::string_view text) {
    const auto words = split(text, ' ');
    const auto color = text.starts_with('#') ? Style::find(words[0]) : std::nullopt;
    // A colour and its pairs make an odd count of words: "#E9E6E4 glow 1" has three, while
    // "#E9E6E4 glow" has two and is refused.
    if (!color || words.size() % 2 == 0) return std::nullopt;
    Material material{.name = std::string(text), .color = *color, .shine = 0.1f, .rim = 0.45f};
    for (size_t i = 1; i < words.size(); i += 2) {
        float* const share = words[i] == "shine"  ? &material.shine
                             : words[i] == "rim"  ? &material.rim
                             : words[i] == "glow" ? &material.glow
                                                  : nullptr;
        const auto value = parseFloat(words[i + 1]);
        if (!share || !value) return std::nullopt;
        *share = *value;
    }
    return material;
}

Materials readAll() {
    Materials all;
    for (const Style::Named& plain : Style::PALETTE)
        all[std::string(plain.name)] = {.name = std::string(plain.name), .color = plain.color};
    const std::string text = Resources::text("materials").value_or("");
    bool titled = false;
    for (const std::string_view line : split(text, '\n')) {
        if (line.empty() || line[0] == '#') continue;
        // The first line that is neither empty nor a remark holds the column titles.
        if (!std::exchange(titled, true)) continue;
        try {
            Material material = readRow(line);
            all[material.name] = material;
        } catch (const FormatError& error) {
            // A bad row is left out and the rest are still read.
            Console::error("materials.tsv, \"" + std::string(line) + "\": " + error.message() + ".");
        }
    }
    return all;
}

}  // namespace

// The map never moves its entries, so the reference outlasts later additions, until the table is
// cleared.
const Material& Material::find(std::string_view name) {
    Materials& all = materials();
    if (all.empty()) all = readAll();
    const auto found = all.find(name);
    if (found != all.end()) return found->second;
    if (auto plain = fromColor(name)) return all[std::string(name)] = *std::move(plain);
    Console::error("There is no material \"" + std::string(name) + "\".");
    return all[std::string(name)] = {.name = std::string(name), .color = Style::rgb(0xC95CE0), .glow = 0.6f};
}

}  // namespace Runtime
