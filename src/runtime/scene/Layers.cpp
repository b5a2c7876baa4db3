/*
 * Turns layers.json into a table of 32 layer names and touch masks, and answers lookups by name or
 * number from it. The first lookup that needs the table loads it and keeps it until a clear drops
 * it; the next one then reads the file again. A file that is absent or malformed yields an empty
 * table, in which no layer has a name or touches another.
 */
#include "runtime/scene/Layers.h"

#include <array>
#include <string>

#include "runtime/base/Console.h"
#include "runtime/base/Error.h"
#include "runtime/base/Json.h"
#include "runtime/scene/Resources.h"
#include "runtime/scene/World.h"

namespace Runtime::Layers {
namespace {

struct Table {
    std::array<std::string, COUNT> names;
    std::array<uint32_t, COUNT> touches{};

    int number(std::string_view name) const {
        for (int i = 0; i < COUNT; ++i)
            if (names[static_cast<size_t>(i)] == name) return i;
        throw KeyNotFoundError("No layer \"" + std::string(name) + "\" is named under \"numbers\".");
    }
};

Table read(const Value& file) {
    Table table;
    for (const auto& [name, number] : file.toMap().at("numbers").toMap()) {
        const int64_t layer = number.toWhole();
        if (layer < 0 || layer >= COUNT) throw FormatError("The number of \"" + name + "\" must lie between 0 and 31.");
        table.names[static_cast<size_t>(layer)] = name;
    }
    for (const auto& [name, others] : file.toMap().at("touching").toMap())
        for (const Value& other : others.toList()) {
            const int a = table.number(name), b = table.number(other.toText());
            // Both sides get the bit, so the file may name a pair just once: layer 0 touching
            // layer 3 sets bit 3 (8) in touches[0] and bit 0 (1) in touches[3].
            table.touches[static_cast<size_t>(a)] |= bit(b);
            table.touches[static_cast<size_t>(b)] |= bit(a);
        }
    return table;
}

Table load() {
    try {
        if (const auto file = Resources::json("layers")) return read(*file);
        Console::error("The assets have no layers.json that can be read: nothing touches anything.");
    } catch (const Error& problem) {
        Console::error("layers.json: " + problem.message());
    }
    return {};
}

std::optional<Table> loaded;
const OnClear forget([] { loaded.reset(); });

const Table& table() {
    if (!loaded) loaded = load();
    return *loaded;
}

}  // namespace

std::optional<int> named(std::string_view name) {
    for (int i = 0; i < COUNT; ++i)
        if (!name.empty() && table().names[static_cast<size_t>(i)] == name) return i;
    return std::nullopt;
}

std::string_view nameOf(int layer) {
    if (layer < 0 || layer >= COUNT) return {};
    return table().names[static_cast<size_t>(layer)];
}

uint32_t touchedBy(int layer) { return layer < 0 || layer >= COUNT ? 0 : table().touches[static_cast<size_t>(layer)]; }

}  // namespace Runtime::Layers
