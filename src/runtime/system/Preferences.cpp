/*
 * Keeps small settings in one map in memory and mirrors it to a JSON file in the data folder. The
 * first access to a value reads the file; later reads and writes work on the map, while a flag
 * remembers whether it differs from what was written. save() writes the whole map at once, and
 * does nothing while the flag is down.
 */
#include "runtime/system/Preferences.h"

#include <optional>

#include "runtime/base/Console.h"
#include "runtime/base/Error.h"
#include "runtime/base/Files.h"
#include "runtime/base/Json.h"
#include "runtime/scene/World.h"
#include "runtime/system/Device.h"

namespace Runtime::Preferences {

namespace {

std::filesystem::path file() { return Device::dataFolder() / "preferences.json"; }

Value::Map load() {
    Value::Map read;
    if (!Files::isKept(file())) return read;
    try {
        // The map is assigned after parsing has succeeded, so damaged content leaves it empty and
        // the program goes on with defaults.
        Files::readKept(file(), [&](BytesView content) { read = parseJson(asText(content)).toMap(); });
    } catch (const Error& error) {
        std::error_code ignored;
        std::filesystem::rename(file(), file().string() + ".damaged", ignored);  // it can still be looked at
        Console::error(file().string() + " is damaged and starts anew: " + error.message());
    }
    return read;
}

std::optional<Value::Map> kept;
bool changed = false;

Value::Map& values() {
    if (!kept) kept = load();
    return *kept;
}

void change(std::string_view key, Value value) {
    values().set(std::string(key), std::move(value));
    changed = true;
}

// Drops unsaved changes too; the next access reads the file again.
const OnClear forget([] {
    kept.reset();
    changed = false;
});

}  // namespace

int32_t whole(std::string_view key, int32_t otherwise) {
    const Value* value = values().get(std::string(key));
    return value && value->isWhole() ? static_cast<int32_t>(value->toWhole()) : otherwise;
}

std::string text(std::string_view key, std::string_view otherwise) {
    const Value* value = values().get(std::string(key));
    return value && value->isText() ? value->toText() : std::string(otherwise);
}

void set(std::string_view key, int32_t value) { change(key, value); }
void set(std::string_view key, std::string_view value) { change(key, std::string(value)); }

bool has(std::string_view key) { return values().contains(std::string(key)); }

// The |= keeps an earlier unsaved change marked when this key wasn't there to erase.
void remove(std::string_view key) { changed |= values().erase(std::string(key)); }

void save() {
    if (!changed) return;
    try {
        Files::makeFolders(Device::dataFolder());
        Files::replace(file(), toJson(values(), true), {.ownerOnly = true, .keep = true});
        changed = false;
    } catch (const FileError& error) {
        Console::error(error.message());
    }
}

}  // namespace Runtime::Preferences
