#include "runtime/system/Device.h"

#include <SDL.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <sys/utsname.h>

#include <algorithm>
#include <cstdlib>

#include "runtime/base/Bytes.h"
#include "runtime/base/Console.h"
#include "runtime/base/Error.h"
#include "runtime/base/Files.h"
#include "runtime/base/Options.h"
#include "runtime/base/Recording.h"
#include "runtime/base/Text.h"
#include "runtime/base/Threads.h"
#include "runtime/base/Time.h"

namespace Runtime::Device {

namespace {

constexpr int64_t REACHABLE_FOR_MILLIS = 1000;

std::string serverAddress;

// The value of the first line "KEY<separator>value"; empty when there is none.
std::string valueIn(const char* file, std::string_view key, char separator) {
    if (!Files::exists(file)) return {};
    const std::string text = Files::readText(file);
    for (const std::string_view line : split(text, '\n')) {
        const size_t mark = line.find(separator);
        if (mark == line.npos || trim(line.substr(0, mark)) != key) continue;
        std::string_view value = trim(line.substr(mark + 1));
        if (value.size() > 1 && value.front() == '"' && value.back() == '"') value = value.substr(1, value.size() - 2);
        return std::string(value);
    }
    return {};
}

std::string_view hostOf(std::string_view address) {
    const size_t scheme = address.find("://");
    if (scheme != address.npos) address.remove_prefix(scheme + 3);
    const size_t end = address.starts_with('[') ? address.find(']') + 1 : address.find_first_of(":/");
    return address.substr(0, end);
}

bool onThisMachine(std::string_view address) {
    const std::string_view host = hostOf(address);
    return host == "localhost" || host == "[::1]" || host.starts_with("127.");
}

bool hasNetwork() {
    ifaddrs* first = nullptr;
    if (getifaddrs(&first) != 0) return false;
    constexpr unsigned RUNNING = IFF_UP | IFF_RUNNING;
    bool found = false;
    for (const ifaddrs* entry = first; entry; entry = entry->ifa_next) {
        const int family = entry->ifa_addr ? entry->ifa_addr->sa_family : AF_UNSPEC;
        found |= (family == AF_INET || family == AF_INET6) && (entry->ifa_flags & RUNNING) == RUNNING &&
                 !(entry->ifa_flags & IFF_LOOPBACK);
    }
    freeifaddrs(first);
    return found;
}

std::string readId(const std::filesystem::path& file) {
    std::string id;
    Files::readKept(file, [&](BytesView content) {
        id = trim(asText(content));
        if (id.empty() || !std::all_of(id.begin(), id.end(), [](char c) { return c > ' ' && c <= '~'; }))
            throw FormatError("expected letters and digits.");
    });
    return id;
}

// Made once; "n/a" when the data folder can't keep it.
std::string kept(const char* name) {
    const auto file = dataFolder() / name;
    try {
        if (Files::isKept(file)) return readId(file);
    } catch (const FormatError& error) {
        Console::error(file.string() + " is damaged and made anew: " + error.message());
    } catch (const FileError& error) {
        Console::error(error.message());
        return "n/a";
    }
    try {
        const std::string made = randomGuid();
        Files::makeFolders(dataFolder());
        // Twice, so that there is one before it too: the player's account hangs on it.
        for (int i = 0; i < 2; ++i) Files::replace(file, made, {.ownerOnly = true, .keep = true});
        return made;
    } catch (const FileError& error) {
        Console::error(error.message());
        return "n/a";
    }
}

}  // namespace

std::filesystem::path userFolder(const char* variable, const char* inHome) {
    if (const char* chosen = std::getenv(variable); chosen && *chosen) return chosen;
    const char* home = std::getenv("HOME");
    return std::filesystem::path(home && *home ? home : "/tmp") / inHome;
}

std::filesystem::path dataFolder() {
    const Options& options = Options::current();
    if (!options.data.empty()) return options.data;
    const auto players = userFolder("XDG_DATA_HOME", ".local/share") / "korvath";
    return options.scene == Options().scene ? players : players / "trials";
}

std::string uniqueId() { return kept("device-id"); }
std::string key() { return kept("device-key"); }

std::string model() {
    const char* file = "/sys/devices/virtual/dmi/id/product_name";
    const std::string name(Files::exists(file) ? trim(Files::readText(file)) : "");
    return name.empty() ? "PC" : name;
}

std::string system() {
    const std::string name = valueIn("/etc/os-release", "PRETTY_NAME", '=');
    utsname kernel{};
    if (!name.empty() || uname(&kernel) != 0) return name.empty() ? "Linux" : name;
    return std::string(kernel.sysname) + " " + kernel.release;
}

std::string processor() {
    const std::string name = valueIn("/proc/cpuinfo", "model name", ':');
    return name.empty() ? "Unknown" : name;
}

std::string layerVersion() { return "1.0.0"; }

void setServerAddress(std::string address) { serverAddress = std::move(address); }

bool networkReachable() {
    static int64_t asked = -REACHABLE_FOR_MILLIS;
    static bool answer = false;
    if (onThisMachine(serverAddress)) return true;
    const int64_t now = Time::realMillis();
    if (now - asked >= REACHABLE_FOR_MILLIS || now < asked) {
        asked = now;
        answer = hasNetwork();
    }
    return answer;
}

void openLink(const std::string& address) {
    constexpr std::string_view ALLOWED[] = {"http://", "https://", "market://"};
    if (std::none_of(std::begin(ALLOWED), std::end(ALLOWED), [&](auto start) { return address.starts_with(start); }))
        return Console::error("Only web and market addresses can be opened.");
    Recording::add("links", address);
    if (Options::current().headless) return;
    if (SDL_OpenURL(address.c_str()) != 0) Console::warning("The system could not open " + address + ".");
}

void requestAdvertisingId(std::function<void(const std::string&, bool, const std::string&)> answer) {
    post([answer = std::move(answer)] { answer("", false, "not supported"); });
}

}  // namespace Runtime::Device
