#pragma once

#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "runtime/base/Bytes.h"
#include "runtime/base/Date.h"

// Files on disk. What fails raises FileError, whose message names the file and the reason.
namespace Runtime::Files {

std::string readText(const std::filesystem::path& path);
Bytes readBytes(const std::filesystem::path& path);
bool exists(const std::filesystem::path& path);
void makeFolders(const std::filesystem::path& path);
void write(const std::filesystem::path& path, std::string_view content);  // into what is there, be it a device
void append(const std::filesystem::path& path, std::string_view text);
std::optional<Date> modified(const std::filesystem::path& path);  // local; nothing when there is no such file

struct Replacing {
    bool ownerOnly = false;  // mode 0600, for files that hold tokens
    // For what a player would miss: outlasts power cuts a moment later, and keeps the file before it for readKept().
    bool keep = false;
};

// Writes a temporary file beside the old one and renames it over it: readers see the old content or the new.
void replace(const std::filesystem::path& path, BytesView content, Replacing how = {});
void replace(const std::filesystem::path& path, std::string_view content, Replacing how = {});

// Whether the file, or the one before it, is there.
bool isKept(const std::filesystem::path& path);
// Hands the content to `parse`. Where that fails, `onDamage` learns why and the file before it takes its place; when
// that fails too, its error is the caller's.
void readKept(const std::filesystem::path& path, const std::function<void(BytesView content)>& parse,
              const std::function<void(const std::exception& problem)>& onDamage = {});
void dropBefore(const std::filesystem::path& path);  // the file before this one must not take its place any more

}  // namespace Runtime::Files
