/*
 * Holds an exclusive flock on a file named "lock" in the folder and tries again every 20 ms until
 * `patience` runs out.
 */
#include "runtime/base/FolderLock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <chrono>
#include <thread>

#include "runtime/base/Error.h"

namespace Runtime {

FolderLock::FolderLock(const std::filesystem::path& folder, int patience)
    : file(open((folder / "lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600)) {
    using namespace std::chrono;
    const auto end = steady_clock::now() + milliseconds(patience);
    // Where files can't be locked, nobody is kept out.
    while (flock(file, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) {
        if (steady_clock::now() >= end) {
            // The destructor doesn't run for a constructor that throws.
            close(file);
            throw InvalidOperationError("A game is already running with the saved games in " + folder.string() +
                                        ". To start a second one, use --data with another folder.");
        }
        std::this_thread::sleep_for(milliseconds(20));
    }
}

// Closing the descriptor gives up the lock; the file itself stays in the folder.
FolderLock::~FolderLock() { close(file); }

}  // namespace Runtime
