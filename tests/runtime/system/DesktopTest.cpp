/*
 * Checks when Desktop considers the game's windows covered: by a lock screen, by the overview or
 * by another terminal. The test plays the session bus itself on a local socket and writes the name
 * of the terminal in front to a temporary file. Desktop has to connect before greet() can accept
 * it, and only then can signals be said. They take effect when the game listens, which may need
 * several rounds. World's pause flag takes part too, because ending the pause counts as a sign
 * that somebody is there.
 */
#include "runtime/system/Desktop.h"

#include <dbus/dbus.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include <cstddef>
#include <filesystem>
#include <fstream>
#include <memory>
#include <string>
#include <string_view>
#include <thread>
#include <utility>

#include "OwnWindow.h"
#include "runtime/scene/World.h"
#include "runtime/system/Window.h"

namespace Runtime {
namespace {

using Message = std::unique_ptr<DBusMessage, decltype(&dbus_message_unref)>;

// The interface tells which lock screen speaks. The flag is a dbus_bool_t because libdbus reads
// one through the pointer, and a bool would be too small.
Message locked(const char* interface, dbus_bool_t is) {
    Message message(dbus_message_new_signal("/ScreenSaver", interface, "ActiveChanged"), &dbus_message_unref);
    dbus_message_append_args(message.get(), DBUS_TYPE_BOOLEAN, &is, DBUS_TYPE_INVALID);
    return message;
}

// Builds the three arguments of the standard signal by hand: the owner's name, a dictionary of
// changed values and a list of invalidated names. Containers must be closed from the inside out.
Message changed(const char* property, dbus_bool_t to) {
    Message message(dbus_message_new_signal("/org/gnome/Shell", DBUS_INTERFACE_PROPERTIES, "PropertiesChanged"),
                    &dbus_message_unref);
    const char* owner = "org.gnome.Shell";
    DBusMessageIter all, changes, change, value;
    dbus_message_iter_init_append(message.get(), &all);
    dbus_message_iter_append_basic(&all, DBUS_TYPE_STRING, &owner);
    dbus_message_iter_open_container(&all, DBUS_TYPE_ARRAY, "{sv}", &changes);
    dbus_message_iter_open_container(&changes, DBUS_TYPE_DICT_ENTRY, nullptr, &change);
    dbus_message_iter_append_basic(&change, DBUS_TYPE_STRING, &property);
    dbus_message_iter_open_container(&change, DBUS_TYPE_VARIANT, "b", &value);
    dbus_message_iter_append_basic(&value, DBUS_TYPE_BOOLEAN, &to);
    dbus_message_iter_close_container(&change, &value);
    dbus_message_iter_close_container(&changes, &change);
    dbus_message_iter_close_container(&all, &changes);
    // The list of invalidated names is empty but must be there, or the signature would be
    // incomplete.
    dbus_message_iter_open_container(&all, DBUS_TYPE_ARRAY, "s", &changes);
    dbus_message_iter_close_container(&all, &changes);
    return message;
}

// The desktop's bus, which says what the test wants and hears nothing.
class SessionBus {
protected:
    SessionBus() {
        sockaddr_un address{.sun_family = AF_UNIX};
        name.copy(address.sun_path + 1, name.size());  // behind a zero, which keeps it out of all folders
        // Every byte within the length belongs to such a name, so the whole sun_path would add
        // zeros and nobody would find the socket.
        const auto length = static_cast<socklen_t>(offsetof(sockaddr_un, sun_path) + 1 + name.size());
        EXPECT_EQ(bind(listener, reinterpret_cast<sockaddr*>(&address), length), 0);
        // Listening from the start lets a client connect before greet() accepts it.
        EXPECT_EQ(listen(listener, 1), 0);
        setenv("DBUS_SESSION_BUS_ADDRESS", ("unix:abstract=" + name).c_str(), 1);
    }
    ~SessionBus() {
        unsetenv("DBUS_SESSION_BUS_ADDRESS");
        close(listener);
        end();
    }

    void greet() {
        // Waits until somebody has connected, so the game must have tried first.
        connection = accept(listener, nullptr, nullptr);
        // Both answers are sent ahead without reading the questions: OK accepts the login, and
        // ERROR declines the passing of file descriptors.
        write("OK 0123456789abcdef0123456789abcdef\r\nERROR\r\n");
    }
    void say(const Message& message) const {
        char* bytes = nullptr;
        int length = 0;
        // A message needs a serial other than zero. Usually the connection assigns it, but here
        // the bytes are written without one.
        dbus_message_set_serial(message.get(), 1);
        ASSERT_TRUE(dbus_message_marshal(message.get(), &bytes, &length));
        write({bytes, static_cast<size_t>(length)});
        dbus_free(bytes);
    }
    void end() {
        // Forgets the descriptor as it closes it, so the destructor can call this again after a
        // test has.
        if (connection >= 0) close(std::exchange(connection, -1));
    }

private:
    void write(std::string_view bytes) const {
        // Without MSG_NOSIGNAL a closed connection would end the whole test program instead of
        // failing one check.
        EXPECT_EQ(send(connection, bytes.data(), bytes.size(), MSG_NOSIGNAL), static_cast<ssize_t>(bytes.size()));
    }

    // The process number keeps test programs that run at the same time apart.
    const std::string name = "korvath-bus-" + std::to_string(getpid());
    const int listener = socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0);
    int connection = -1;
};

class Desktops : protected SessionBus, public testing::Test {
protected:
    Desktops() { show("tty7"); }
    // The pause belongs to the shared World and would otherwise reach the next test.
    ~Desktops() override {
        std::filesystem::remove(terminal);
        World::pauseApp(false);
    }

    void show(const char* name) const { std::ofstream(terminal) << name << '\n'; }
    // After some rounds: the game has to greet the bus first.
    bool cover() {
        // Passes each change on to World as a pause, which Desktop's later answers depend on.
        for (int i = 0; i < 10; ++i)
            if (desktop.listen()) World::pauseApp(desktop.coversWindows());
        return desktop.coversWindows();
    }
    bool coverAfter(const Message& message) {
        say(message);
        return cover();
    }

    const std::string terminal = std::filesystem::temp_directory_path() / ("korvath-tty-" + std::to_string(getpid()));
    Desktop desktop;
};

TEST_F(Desktops, CoverAllWindowsWithTheirLockScreenOrAnOverview) {
    EXPECT_FALSE(desktop.connect(terminal.c_str())) << "the bus hasn't answered yet";
    greet();
    for (const char* locker : {"org.gnome.ScreenSaver", "org.freedesktop.ScreenSaver"}) {
        EXPECT_TRUE(coverAfter(locked(locker, true))) << locker;
        EXPECT_FALSE(coverAfter(locked(locker, false))) << locker;
    }
    // The same signal from a stranger, or another property of the shell, must change nothing.
    EXPECT_FALSE(coverAfter(locked("org.example.Lamp", true)));
    EXPECT_FALSE(coverAfter(changed("Another", true)));
    EXPECT_TRUE(coverAfter(changed("OverviewActive", true)));
    EXPECT_TRUE(coverAfter(locked("org.gnome.ScreenSaver", true)));
    // Lock screen and overview are remembered separately, so the end of one doesn't uncover the
    // other.
    EXPECT_TRUE(coverAfter(changed("OverviewActive", false))) << "the screen is still locked";
    end();
    EXPECT_FALSE(cover()) << "nobody would tell when it is unlocked";
}

TEST_F(Desktops, CoverAllWindowsWithAnotherTerminal) {
    desktop.connect(terminal.c_str());
    greet();
    EXPECT_FALSE(cover());
    show("tty8");
    // Any terminal but the one seen at the start covers the windows, except tty63 below.
    EXPECT_TRUE(cover());
    end();
    EXPECT_TRUE(cover()) << "the bus knows nothing of it";
    show("tty7");
    EXPECT_FALSE(cover());
    show("tty63");
    EXPECT_FALSE(cover()) << "the machine only falls asleep";
}

TEST_F(Desktops, CoverNoWindowInWhichSomebodyPressesSomething) {
    desktop.connect(terminal.c_str());
    greet();
    ASSERT_TRUE(coverAfter(locked("org.gnome.ScreenSaver", true)));
    show("tty8");
    while (desktop.listen()) std::this_thread::yield();  // until no key repeats any more
    // Stands for a key pressed in the window, which outweighs both the lock screen and the other
    // terminal until a new signal comes.
    World::pauseApp(false);
    EXPECT_FALSE(cover()) << "the lock screen has died";
    EXPECT_TRUE(coverAfter(locked("org.gnome.ScreenSaver", true)));
    EXPECT_TRUE(World::appPaused()) << "behind the next one";

    show("tty7");
    while (desktop.listen()) std::this_thread::yield();
    // The switch and the end of the pause both fall between two calls of listen(), and the key
    // press must still win.
    show("tty8");
    World::pauseApp(false);
    EXPECT_FALSE(cover()) << "he came back and pressed in one long frame";
}

// The order of the bases matters: the bus must have set its address before OwnWindow opens the
// window that connects to it.
class WindowsOnDesktops : protected SessionBus, public OwnWindow {};

TEST_F(WindowsOnDesktops, AreLeftWhenTheyAreCovered) {
    greet();
    say(locked("org.gnome.ScreenSaver", true));
    EXPECT_FALSE(World::appPaused());
    // The signal waits in the socket until the window pumps, and the greeting takes some rounds
    // before it.
    for (int i = 0; i < 10; ++i) Window::current()->pump();
    EXPECT_TRUE(World::appPaused());
}

}  // namespace
}  // namespace Runtime
