/*
 * Finds pictures by path or bare name and opens each file at most once until the OnClear hook
 * forgets them. find sends "live/" names to Picture::live, answers from the cache where it can,
 * and turns a bare name into a path through an index of all files. Fields of scene files are read
 * through find as well, with the placeholder for what is missing.
 */
#include "runtime/drawing/Pictures.h"

#include <map>
#include <memory>

#include "runtime/base/Console.h"
#include "runtime/base/Error.h"
#include "runtime/base/Json.h"
#include "runtime/drawing/Picture.h"
#include "runtime/scene/FieldTypes.h"
#include "runtime/scene/Resources.h"
#include "runtime/scene/World.h"

namespace Runtime {
namespace {

constexpr std::string_view ENDINGS[] = {".png"};

// Missing ones are remembered too.
struct Known {
    // A null entry means that opening was tried and failed, which saves another search and another
    // error line.
    std::map<std::string, std::unique_ptr<const Picture>, std::less<>> pictures;
    std::map<std::string, std::string, std::less<>> paths;  // by name alone
};

Known known;
// This destroys the pictures, so pointers that find took from the cache end here; live ones and
// the placeholder are kept elsewhere.
const OnClear forgetPictures([] { known = {}; });

std::unique_ptr<const Picture> opened(std::string_view path) {
    // A missing file gives null without a word; only a file that can't be read as a picture is
    // reported here.
    const std::filesystem::path file = Resources::file(path, ENDINGS);
    if (file.empty()) return nullptr;
    try {
        return Picture::open(file.stem().string(), file);
    } catch (const Error& error) {
        Console::error(error.message());
        return nullptr;
    }
}

// The first picture of this name, whatever folder it lies in.
std::string pathOf(std::string_view name) {
    // The index is made at the first bare name. try_emplace keeps the entry that is there, so the
    // first file of a name wins.
    if (known.paths.empty())
        for (const auto& file : Resources::files("", ENDINGS))
            known.paths.try_emplace(file.stem().string(), Resources::pathOf(file));
    const auto found = known.paths.find(name);
    return found == known.paths.end() ? std::string(name) : found->second;
}

}  // namespace

const Picture* Pictures::find(std::string_view path) {
    constexpr std::string_view LIVE = "live/";  // what a camera draws
    if (path.starts_with(LIVE)) return &Picture::live(path.substr(LIVE.size()));
    const auto present = known.pictures.find(path);
    if (present != known.pictures.end()) return present->second.get();
    if (path.find('/') == std::string_view::npos)
        if (const std::string whole = pathOf(path); whole != path) return find(whole);
    return known.pictures.emplace(path, opened(path)).first->second.get();
}

std::vector<std::pair<std::string, const Picture*>> Pictures::in(std::string_view folder) {
    std::vector<std::pair<std::string, const Picture*>> pictures;
    for (const auto& file : Resources::files(folder, ENDINGS))
        if (const Picture* found = find(Resources::pathOf(file))) pictures.emplace_back(file.stem().string(), found);
    return pictures;
}

bool readField(const Value& written, const Picture*& value) {
    // False means the value was no text and leaves the field as it was. An unknown name still
    // counts as read.
    if (!written.isText()) return false;
    const std::string& name = written.toText();
    value = Pictures::find(name);
    if (value) return true;
    Console::warning("There is no picture \"" + name + "\".");
    value = &Picture::placeholder();
    return true;
}

void showField(JsonWriter& out, const Picture* value) {
    if (value)
        out.value(std::string_view(value->name()));
    else
        out.null();
}

}  // namespace Runtime
