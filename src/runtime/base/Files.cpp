/*
 * Reads and writes whole files with POSIX calls and turns their failures into FileError. replace()
 * fills a file ending in ".new" and renames it over the old one, so the path names one complete
 * content or the other. With `keep`, the old file first gets a second name ending in ".before",
 * and the new one is synced to disk in the background. readKept() turns to ".before" when the file
 * can't be read or parsed. Settling counts, under a lock, the syncs still under way for each path.
 */
#include "runtime/base/Files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <map>
#include <mutex>
#include <system_error>

#include "runtime/base/Console.h"
#include "runtime/base/Error.h"
#include "runtime/base/Threads.h"

namespace Runtime::Files {

namespace {

[[noreturn]] void fail(std::string_view action, const std::filesystem::path& path, int reason) {
    throw FileError("Can't " + std::string(action) + " " + path.string() + ": " +
                    std::generic_category().message(reason) + ".");
}

class OpenFile {
public:
    OpenFile(std::string_view action, const std::filesystem::path& path, int flags, mode_t mode = 0)
        : action(action), path(path), file(open(path.c_str(), flags | O_CLOEXEC, mode)) {
        // When this throws, the destructor doesn't run, and there is no descriptor to close.
        if (file < 0) fail(action, path, errno);
    }
    ~OpenFile() { ::close(file); }
    OpenFile(const OpenFile&) = delete;
    OpenFile& operator=(const OpenFile&) = delete;

    template <class Content>
    Content read() {
        Content content;
        struct stat status {};
        // A file of 10 bytes gets a buffer of 11: the first read takes 10, the second has one byte
        // free and returns 0. A buffer of 10 would have to grow just to learn of the end.
        if (fstat(file, &status) == 0) content.resize(static_cast<size_t>(status.st_size) + 1);  // room to meet the end
        size_t size = 0;
        for (;;) {
            // Reached by files that grow meanwhile or report size 0, as those in /proc do: 1 byte
            // becomes 4098, then 12292. There must be free room before a read, because asking for
            // 0 bytes also returns 0 and would pass for the end.
            if (size == content.size()) content.resize(2 * size + 4096);
            const ssize_t got = ::read(file, content.data() + size, content.size() - size);
            if (got == 0) break;
            if (got > 0)
                size += static_cast<size_t>(got);
            else if (errno != EINTR)
                fail(action, path, errno);
        }
        content.resize(size);
        return content;
    }

    void write(BytesView content) {
        // One call may take only a part, so the rest is offered again; a call interrupted by a
        // signal is repeated.
        while (!content.empty()) {
            const ssize_t put = ::write(file, content.data(), content.size());
            if (put >= 0)
                content = content.subspan(static_cast<size_t>(put));
            else if (errno != EINTR)
                fail(action, path, errno);
        }
    }

    // Nothing of it waits in memory any more. Some file systems know no such thing.
    void settle() {
        if (fsync(file) != 0 && errno != EINVAL) fail(action, path, errno);
    }

private:
    // Both refer to the caller's arguments, which must outlive this object.
    std::string_view action;
    const std::filesystem::path& path;
    int file;
};

std::filesystem::path beside(const std::filesystem::path& path, const char* ending) { return path.string() + ending; }
std::filesystem::path before(const std::filesystem::path& path) { return beside(path, ".before"); }

// Gives a file a second name, whatever bore that before.
void link(const std::filesystem::path& path, const std::filesystem::path& name) {
    ::unlink(name.c_str());
    // Both names now stand for the same data. replace() puts a new file under the first name and
    // doesn't write into the old one, so the second name keeps the old content.
    if (::link(path.c_str(), name.c_str()) == 0) return;
    std::error_code ignored;  // this file system has one name for each file
    std::filesystem::copy_file(path, name, ignored);
}

// Settling a file takes longer than a frame has, so it happens behind the game's back.
class Settling {
public:
    static Settling& all() {
        static auto& all = *new Settling;  // work may end behind everything else
        return all;
    }

    void begin(const std::filesystem::path& path) {
        const std::lock_guard held(lock);
        // A count, because the same path may be replaced again before its first sync is done; it
        // leaves the map when the count is back at 0.
        ++waiting[path];
        // The path is captured by value, since the work may run after the caller's reference is
        // gone.
        background([this, path] {
            bool opened = false;
            try {
                OpenFile file("keep", path, O_RDONLY);
                opened = true;
                file.settle();
            } catch (const FileError& problem) {
                if (opened) Console::error(problem.what());  // else it was deleted meanwhile
            }
            // Comes after a FileError too, or has() would go on reporting the path as waiting.
            end(path);
        });
    }
    bool has(const std::filesystem::path& path) {
        const std::lock_guard held(lock);
        return waiting.contains(path);
    }

private:
    void end(const std::filesystem::path& path) {
        const std::lock_guard held(lock);
        if (--waiting[path] == 0) waiting.erase(path);
    }

    std::mutex lock;
    std::map<std::filesystem::path, int> waiting;
};

}  // namespace

std::string readText(const std::filesystem::path& path) { return OpenFile("read", path, O_RDONLY).read<std::string>(); }
Bytes readBytes(const std::filesystem::path& path) { return OpenFile("read", path, O_RDONLY).read<Bytes>(); }

bool exists(const std::filesystem::path& path) {
    std::error_code ignored;
    // With an error_code this returns false instead of throwing when the path can't be looked at.
    return std::filesystem::exists(path, ignored);
}

void makeFolders(const std::filesystem::path& path) {
    std::error_code problem;
    std::filesystem::create_directories(path, problem);
    if (problem) fail("make the folder", path, problem.value());
}

void write(const std::filesystem::path& path, std::string_view content) {
    // Empties the file and fills it in place, so a reader may meet a part of it; replace() is for
    // where that matters.
    OpenFile("write", path, O_WRONLY | O_CREAT | O_TRUNC, 0666).write(asBytes(content));
}

void append(const std::filesystem::path& path, std::string_view text) {
    // O_APPEND makes the system put each write at the current end, even when others append too.
    OpenFile("write", path, O_WRONLY | O_CREAT | O_APPEND, 0666).write(asBytes(text));
}

std::optional<Date> modified(const std::filesystem::path& path) {
    struct stat status {};
    if (stat(path.c_str(), &status) != 0) return std::nullopt;
    // A tick is 100 nanoseconds, and the remainder is cut off: 250 ns give 2.
    const int64_t ticks = status.st_mtim.tv_sec * Date::TICKS_PER_SECOND + status.st_mtim.tv_nsec / 100;
    return Date(Date::UNIX_EPOCH_TICKS + ticks, Date::Kind::Utc).toLocal();
}

void replace(const std::filesystem::path& path, BytesView content, Replacing how) {
    // In the same folder and thus on the same file system, without which rename() fails.
    const std::filesystem::path fresh = beside(path, ".new");
    ::unlink(fresh.c_str());  // left behind by a run that was cut off
    try {
        // O_EXCL insists on a new file, so that the mode given here counts; an existing file would
        // keep its own.
        OpenFile file("write", fresh, O_WRONLY | O_CREAT | O_EXCL, how.ownerOnly ? 0600 : 0666);
        file.write(content);
        if (how.keep && Files::exists(path)) {
            // The old file is about to be the one to fall back on, so it has to be on disk itself;
            // if its background sync isn't done, the caller waits for it here.
            if (Settling::all().has(path)) OpenFile("keep", path, O_RDONLY).settle();
            // Has to come before the rename, after which the path names the new content.
            link(path, before(path));
        }
        if (::rename(fresh.c_str(), path.c_str()) != 0) fail("replace", path, errno);
        if (how.keep) Settling::all().begin(path);
    } catch (const FileError&) {
        ::unlink(fresh.c_str());
        throw;
    }
}
void replace(const std::filesystem::path& path, std::string_view content, Replacing how) {
    replace(path, asBytes(content), how);
}

bool isKept(const std::filesystem::path& path) { return Files::exists(path) || Files::exists(before(path)); }

void readKept(const std::filesystem::path& path, const std::function<void(BytesView content)>& parse,
              const std::function<void(const std::exception& problem)>& onDamage) {
    try {
        parse(readBytes(path));
    } catch (const std::exception& problem) {
        if (!Files::exists(before(path))) throw;
        // Parsed before anything is renamed: if this throws as well, both files stay where they
        // are.
        parse(readBytes(before(path)));
        std::error_code ignored;
        // The error is ignored because the file may be missing altogether, which also leads here.
        std::filesystem::rename(path, beside(path, ".damaged"), ignored);  // it can still be looked at
        link(before(path), path);
        Console::error(path.string() + " is damaged, so the file before it counts: " + problem.what());
        if (onDamage) onDamage(problem);
    }
}

void dropBefore(const std::filesystem::path& path) { ::unlink(before(path).c_str()); }

}  // namespace Runtime::Files
