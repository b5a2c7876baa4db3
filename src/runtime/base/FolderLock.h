#pragma once

#include <filesystem>

namespace Runtime {

// Keeps other programs out of a folder while it lives.
class FolderLock {
public:
    // A program that is just ending gets that many milliseconds. InvalidOperationError when another one goes on.
    explicit FolderLock(const std::filesystem::path& folder, int patience = 3000);
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;

private:
    int file;
};

}  // namespace Runtime
