#pragma once

#include <filesystem>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "runtime/base/Vectors.h"

namespace Runtime {

class Fields;
class SceneObject;
class Template;  // a parsed template file; owned by the resources for the whole run
class Value;

namespace Resources {
bool fillAsset(std::string_view path, void* record, void (*describe)(void* record, Fields& fields));
}

// What lies in the assets folder. Paths are relative to it, "/" between parts, without extension; absolute paths
// and ".." are refused. Missing things are a normal answer.
namespace Resources {

std::filesystem::path folder();
// The file itself, with the first of the endings that there is; empty without one.
std::filesystem::path file(std::string_view path, std::span<const std::string_view> endings);
// Those of a folder and all below it, sorted by path. A missing folder has none.
std::vector<std::filesystem::path> files(std::string_view folder, std::span<const std::string_view> endings);
std::string pathOf(const std::filesystem::path& file);
std::optional<std::string> text(std::string_view path);
std::optional<Value> json(std::string_view path);  // none for malformed JSON too, after one console error
std::vector<std::pair<std::string, std::string>> texts(std::string_view folder);  // name and text, sorted by path
const Template* objectTemplate(std::string_view path);  // also none when the file is no template

// The fields of one described record: a struct with describe(Fields&). Nothing when there is no such file.
template <class T>
std::optional<T> asset(std::string_view path) {
    T record{};
    const auto describe = [](void* fresh, Fields& fields) { static_cast<T*>(fresh)->describe(fields); };
    return fillAsset(path, &record, describe) ? std::optional<T>(std::move(record)) : std::nullopt;
}

}  // namespace Resources

struct CopyPlace {
    SceneObject* parent = nullptr;
    std::optional<Vector3> position;  // then without rotation
};

// A new object from the description: the template's own place and name, inner references pointing into the copy.
SceneObject& copy(const Template& source, CopyPlace where = {});
const std::string& templateName(const Template& source);

}  // namespace Runtime
