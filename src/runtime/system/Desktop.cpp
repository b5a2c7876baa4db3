/*
 * Finds out whether a lock screen, the overview of GNOME Shell or another terminal hides the game.
 * The first two are told by signals on the session's D-Bus, the last is read from a file again and
 * again. connect() has to come first: it notes the game's own terminal and opens the bus. After
 * that listen() is called repeatedly, brings `locked`, `overview` and `shown` up to date, and
 * doesn't wait for the bus.
 */
#include "runtime/system/Desktop.h"

#include <dbus/dbus.h>

#include <cstdlib>
#include <optional>
#include <string_view>
#include <utility>

#include "runtime/scene/World.h"

namespace Runtime {
namespace {

// The lock screens of all desktops send the same signal, each by an interface of its own.
constexpr const char* LOCKING = "type='signal',member='ActiveChanged'";
constexpr const char* CHANGES_OF_SHELL =
    "type='signal',member='PropertiesChanged',path='/org/gnome/Shell',arg0='org.gnome.Shell'";

constexpr std::string_view ASLEEP = "tty63";  // shown while the machine falls asleep and wakes; nobody sits there

using Clock = std::chrono::steady_clock;
// PATIENCE is how long answers() waits for the bus. SETTLING is how long the game may take to
// pause after it was covered before listen() doubts that it is.
constexpr std::chrono::milliseconds PATIENCE{500}, SETTLING{1000};

struct Release {
    void operator()(DBusMessage* message) const { dbus_message_unref(message); }
};
using Message = std::unique_ptr<DBusMessage, Release>;

// An empty result means that the message says nothing about locking. By the ending,
// "org.gnome.ScreenSaver" and "org.freedesktop.ScreenSaver" both fit.
std::optional<bool> readLocked(DBusMessage* message) {
    const char* interface = dbus_message_get_interface(message);
    dbus_bool_t locked = false;
    if (!interface || !std::string_view(interface).ends_with(".ScreenSaver") ||
        !dbus_message_is_signal(message, interface, "ActiveChanged") ||
        !dbus_message_get_args(message, nullptr, DBUS_TYPE_BOOLEAN, &locked, DBUS_TYPE_INVALID))
        return std::nullopt;
    return locked;
}

// One of the properties that changed: a name, then its value in a variant.
std::optional<bool> readOverview(DBusMessageIter& property) {
    DBusMessageIter part, value;
    const char* name = nullptr;
    // The way to the value needs no checks of type, because the caller has compared the whole
    // signature. Only the variant can hold anything.
    dbus_message_iter_recurse(&property, &part);
    dbus_message_iter_get_basic(&part, &name);
    dbus_message_iter_next(&part);
    dbus_message_iter_recurse(&part, &value);
    if (std::string_view(name) != "OverviewActive" || dbus_message_iter_get_arg_type(&value) != DBUS_TYPE_BOOLEAN)
        return std::nullopt;
    dbus_bool_t active = false;
    dbus_message_iter_get_basic(&value, &active);
    return active;
}

std::optional<bool> readOverview(DBusMessage* message) {
    DBusMessageIter part, property;
    if (!dbus_message_is_signal(message, DBUS_INTERFACE_PROPERTIES, "PropertiesChanged") ||
        !dbus_message_has_signature(message, "sa{sv}as") || !dbus_message_iter_init(message, &part))
        return std::nullopt;
    // Past the interface's name, to the list of changed properties. If that is empty, the loop
    // ends before its first round.
    dbus_message_iter_next(&part);
    dbus_message_iter_recurse(&part, &property);
    for (; dbus_message_iter_get_arg_type(&property) != DBUS_TYPE_INVALID; dbus_message_iter_next(&property))
        if (const auto active = readOverview(property)) return active;
    return std::nullopt;
}

}  // namespace

struct Desktop::Bus {
    explicit Bus(DBusConnection* connection) : connection(connection) {
        // Losing the bus mustn't end the game; hearBus() deals with it.
        dbus_connection_set_exit_on_disconnect(connection, false);
        // A bus expects Hello before any other message.
        ask("Hello");
        ask("AddMatch", LOCKING);
        ask("AddMatch", CHANGES_OF_SHELL);
    }
    ~Bus() {
        dbus_connection_close(connection);
        dbus_connection_unref(connection);
    }

    // It waits for no answer: a bus that hangs would hold up the game.
    void ask(const char* method, const char* argument = nullptr) {
        const Message message(
            dbus_message_new_method_call(DBUS_SERVICE_DBUS, DBUS_PATH_DBUS, DBUS_INTERFACE_DBUS, method));
        if (argument) dbus_message_append_args(message.get(), DBUS_TYPE_STRING, &argument, DBUS_TYPE_INVALID);
        // This only queues the message and takes a reference of its own, so ours can go at the end
        // of the function.
        dbus_connection_send(connection, message.get(), nullptr);
    }

    // One that does takes a few milliseconds.
    bool answers() const {
        const auto start = Clock::now();
        // A round waits 50 ms at most. Nothing is taken from the queue, so hearBus() still finds
        // what arrived.
        while (dbus_connection_get_dispatch_status(connection) != DBUS_DISPATCH_DATA_REMAINS)
            if (Clock::now() - start > PATIENCE || !dbus_connection_read_write(connection, 50)) return false;
        return true;
    }

    DBusConnection* const connection;
};

Desktop::Desktop() = default;
Desktop::~Desktop() = default;

bool Desktop::connect(const char* shownTerminal) {
    terminal.open(shownTerminal);
    lookAtTerminal();
    // Whatever is shown at this moment counts as the game's own terminal.
    own = shown;
    const char* address = std::getenv("DBUS_SESSION_BUS_ADDRESS");
    // A private connection, because Bus closes it, which libdbus doesn't allow for a shared one.
    DBusConnection* connection = address ? dbus_connection_open_private(address, nullptr) : nullptr;
    if (!connection) return false;
    bus = std::make_unique<Bus>(connection);
    // The bus is kept even if it doesn't answer in time, so signals that come later are still
    // heard.
    return bus->answers();
}

bool Desktop::listen() {
    const auto now = Clock::now();
    // The state before this round, with which the new one is compared at the end.
    bool covered = coversWindows();
    lookAtTerminal();
    // Whoever pressed something sees the window, whatever was told: a lock screen that dies doesn't tell.
    if (covered && !World::appPaused() && now - coveredAt >= SETTLING) {
        // The terminal now in view becomes the game's own. The bus is heard only after this, so a
        // fresh signal still counts.
        covered = locked = overview = false;
        own = shown;
    }
    hearBus();
    if (!covered) coveredAt = now;
    // True on a change, and for the first second of being covered. If a signal comes at 0 ms,
    // calls at 0 and 500 ms give true, and one at 1000 ms gives false unless something has
    // changed.
    return coversWindows() != covered || (covered && now - coveredAt < SETTLING);
}

void Desktop::hearBus() {
    if (!bus) return;
    // The 0 means no waiting. If the connection has just broken, what arrived before is still read
    // below.
    const bool stands = dbus_connection_read_write(bus->connection, 0);
    while (const Message message{dbus_connection_pop_message(bus->connection)}) {
        // Messages about something else leave the value as it was; of several that fit, the latest
        // counts.
        locked = readLocked(message.get()).value_or(locked);
        overview = readOverview(message.get()).value_or(overview);
    }
    if (stands) return;
    bus.reset();  // nobody would tell when they go
    locked = overview = false;
}

void Desktop::lookAtTerminal() {
    std::string name;
    terminal.clear();  // it may have failed once
    // If the file can't be read, or names ASLEEP, the terminal seen before stays.
    if (std::getline(terminal.seekg(0), name) && name != ASLEEP) shown = name;
}

}  // namespace Runtime
