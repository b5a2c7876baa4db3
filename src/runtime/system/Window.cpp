#include "runtime/system/Window.h"

#include <SDL.h>
#include <SDL_image.h>
#include <epoxy/gl.h>
#include <malloc.h>

#include <algorithm>
#include <csignal>
#include <cstdlib>
#include <cstring>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "runtime/base/Error.h"
#include "runtime/base/Files.h"
#include "runtime/base/Options.h"
#include "runtime/base/Style.h"
#include "runtime/drawing/Camera.h"
#include "runtime/drawing/CanvasPainter.h"
#include "runtime/drawing/Gl.h"
#include "runtime/drawing/Picture.h"
#include "runtime/drawing/Pictures.h"
#include "runtime/drawing/Png.h"
#include "runtime/drawing/Quality.h"
#include "runtime/drawing/ScenePainter.h"
#include "runtime/drawing/Screen.h"
#include "runtime/drawing/Textures.h"
#include "runtime/scene/Resources.h"
#include "runtime/scene/World.h"
#include "runtime/system/App.h"
#include "runtime/system/Desktop.h"
#include "runtime/system/Input.h"
#include "runtime/system/Pace.h"
#include "runtime/widgets/Canvas.h"

namespace Runtime {
namespace {

Window* standing = nullptr;
std::unique_ptr<Window> unseen;  // takes the pictures of a headless run
const OnClear closing([] { unseen.reset(); });

void announceCameras() {
    for (const Camera* camera : Camera::all()) camera->announce();
}
const OnPhase drawing(Phase::Drawing, [] { standing ? standing->drawScene() : announceCameras(); });

// Tried in this order. Left to choose, SDL plays on in a window that nobody sees when there is no display.
// SDL_VIDEODRIVER overrides this.
constexpr const char* SCREEN_DRIVERS = "x11,wayland";

// A variable of the environment has another value while this stands.
class Override {
public:
    Override(const char* name, const char* value) : name(name) {
        if (const char* before = std::getenv(name)) kept = before;
        setenv(name, value, 1);
    }
    ~Override() { kept ? setenv(name, kept->c_str(), 1) : unsetenv(name); }
    Override(const Override&) = delete;
    Override& operator=(const Override&) = delete;

private:
    const char* const name;
    std::optional<std::string> kept;
};

// SDL greets the session's bus as well, and would wait without end for one that hangs.
int startVideo(bool withBus) {
    constexpr const char* BUS = "DBUS_SESSION_BUS_ADDRESS";
    if (withBus || !std::getenv(BUS)) return SDL_InitSubSystem(SDL_INIT_VIDEO);
    const Override none(BUS, "disabled:");
    return SDL_InitSubSystem(SDL_INIT_VIDEO);
}

// Who closes the terminal ends the game as by its window: of the other signal SDL makes such an event.
void endWithTerminal() {
    if (std::signal(SIGHUP, [](int) { std::raise(SIGTERM); }) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);
}

constexpr int LEAST_SIDE = 200;

// Where a window may stand on the monitor: between the desktop's panels, less what its frame takes, which is placed
// with it. That has double size where pixels are small.
SDL_Rect freeRoom() {
    SDL_Rect room{0, 0, 1080, 1920};
    if (std::strcmp(SDL_GetCurrentVideoDriver(), "offscreen") != 0 && SDL_GetDisplayUsableBounds(0, &room) == 0)
        room.h -= std::max(40, room.h / 28);
    return room;
}

// The largest 9:16 window that fits.
std::pair<int, int> fittingSize() {
    const SDL_Rect room = freeRoom();
    const int height = std::min(room.h, room.w * 16 / 9);
    return {height * 9 / 16, height};
}

// What task bars and lists of windows show.
void giveIcon(SDL_Window* window) {
    SDL_Surface* const icon = IMG_Load((Resources::folder() / "Sprites/Icons/appIcon.png").c_str());
    if (icon) SDL_SetWindowIcon(window, icon);
    SDL_FreeSurface(icon);
}

// The picture that the first screen shows too, at the same place.
DisplayList splash(Vector2 size) {
    Quad2D quad;
    quad.across = {size.x, 0};
    quad.up = {0, size.y};
    quad.clip = {0, 0, size.x, size.y};
    quad.color = Style::BACKGROUND_TOP;
    quad.lower = Style::BACKGROUND_BOTTOM;
    if (const Picture* picture = Pictures::find("splash")) {
        quad.kind = Quad2D::Kind::Picture;
        quad.color = {};
        quad.picture = picture;
        quad.part = picture->partFor(size / Canvas::screenScale());
    }
    return {quad};
}

}  // namespace

struct Window::Inside {
    // Opened and closed in this order and its reverse.
    struct Video {
        Video(bool hidden, bool withBus) {
            if (hidden)  // also for whoever has chosen a driver for his windows
                SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
            else
                SDL_SetHint(SDL_HINT_VIDEODRIVER, SCREEN_DRIVERS);
            SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
            SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
            SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
            SDL_SetMainReady();
            if (startVideo(withBus) != 0)
                throw Error("There is no display to open a window on. Start with --headless to run without one.");
            if (!hidden) endWithTerminal();
        }
        ~Video() { SDL_QuitSubSystem(SDL_INIT_VIDEO); }
    };

    Inside(int width, int height, bool hidden);
    ~Inside();
    bool open(int width, int height);

    Vector2 toPixels(float x, float y) const { return {x * scale, static_cast<float>(rows) - y * scale}; }
    int finger(SDL_FingerID id, bool gone);
    void take(const SDL_Event& event);
    void takeChange(uint8_t kind);
    void measure();
    void noticeAbsence();
    bool outOfSight() const;  // minimised, or on another desktop
    void draw(const DisplayList& widgets);
    std::vector<uint8_t> pixels() const;

    Desktop desktop;
    std::optional<Video> video;
    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;
    int columns = 0, rows = 0;
    float scale = 1;  // pixels per unit of the window system
    std::vector<SDL_FingerID> fingers;
    int swapInterval = -1;
    std::optional<Pace> pace;
    DisplayList widgets;     // as they were drawn last
    bool uncovered = false;  // it may have lost what it showed
    bool drawn = false;      // since something was shown
    std::unique_ptr<CanvasPainter> canvas;
    std::unique_ptr<ScenePainter> scene;
};

Window::Inside::Inside(int width, int height, bool hidden) {
    const bool withBus = !hidden && desktop.connect();
    video.emplace(hidden, withBus);
    // Drawing by processor takes and frees large pieces of memory in each frame: the system shouldn't get them back.
    mallopt(M_MMAP_THRESHOLD, 32 << 20);
    mallopt(M_TRIM_THRESHOLD, 1 << 30);
    if (width <= 0 || height <= 0) std::tie(width, height) = fittingSize();
    if (!open(width, height)) {
        // Then the processor draws. The driver asks for this when it meets the display.
        const Override byProcessor("LIBGL_ALWAYS_SOFTWARE", "1");
        video.reset();
        video.emplace(hidden, withBus);
        if (!open(width, height))
            throw Error("No window with OpenGL 3.1 can be opened (" + std::string(SDL_GetError()) +
                        "). Start with --headless to run without one.");
    }
    giveIcon(window);
    // Photographs may be smaller. A window that is shown already would move down by its frame.
    if (!hidden) SDL_SetWindowMinimumSize(window, LEAST_SIDE, LEAST_SIDE);
    SDL_ShowWindow(window);
    measure();
    SDL_StopTextInput();
    Textures::begin();
    try {
        canvas = std::make_unique<CanvasPainter>();
        scene = std::make_unique<ScenePainter>(*canvas);
        pace.emplace(!hidden && Gl::byProcessor(), ScenePainter::MOST_EASE);
    } catch (...) {
        scene.reset();
        canvas.reset();
        Textures::end();
        SDL_GL_DeleteContext(context);
        SDL_DestroyWindow(window);
        throw;
    }
}

// Still hidden. False, with nothing left of it, when the driver can't draw the game.
bool Window::Inside::open(int width, int height) {
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);  // the scene has its own; a processor draws faster into a window without
    const SDL_Rect room = freeRoom();
    window = SDL_CreateWindow("Korvath", room.x + (room.w - width) / 2, room.y + (room.h - height) / 2, width, height,
                              SDL_WINDOW_OPENGL | SDL_WINDOW_ALLOW_HIGHDPI | SDL_WINDOW_RESIZABLE | SDL_WINDOW_HIDDEN);
    if (!window) return false;
    for (const int minor : {3, 1}) {
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, minor);
        context = SDL_GL_CreateContext(window);
        if (context && Gl::suffices()) return true;
        SDL_GL_DeleteContext(context);
    }
    SDL_DestroyWindow(window);
    return false;
}

Window::Inside::~Inside() {
    scene.reset();
    canvas.reset();
    Textures::end();
    SDL_GL_DeleteContext(context);
    SDL_DestroyWindow(window);
}

void Window::Inside::measure() {
    int width = 0;
    SDL_GetWindowSize(window, &width, nullptr);
    SDL_GL_GetDrawableSize(window, &columns, &rows);
    scale = static_cast<float>(columns) / static_cast<float>(width);
}

// Another window in front counts like a hidden one, and so does a desktop that covers all of them: nobody plays.
void Window::Inside::noticeAbsence() {
    const uint32_t state = SDL_GetWindowFlags(window);
    const bool gone = (state & SDL_WINDOW_MINIMIZED) || !(state & SDL_WINDOW_INPUT_FOCUS) || desktop.coversWindows();
    gone ? leave() : World::pauseApp(false);
}

bool Window::Inside::outOfSight() const {
    return SDL_GetWindowFlags(window) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN);
}

// Fingers count from 0 and keep their number while they are down.
int Window::Inside::finger(SDL_FingerID id, bool gone) {
    constexpr SDL_FingerID FREE = -1;
    auto found = std::find(fingers.begin(), fingers.end(), id);
    if (found == fingers.end()) found = std::find(fingers.begin(), fingers.end(), FREE);
    if (found == fingers.end()) found = fingers.insert(found, FREE);
    *found = gone ? FREE : id;
    return static_cast<int>(found - fingers.begin());
}

void Window::Inside::take(const SDL_Event& event) {
    constexpr int MOUSE = -1;
    const auto touched = [&] {
        return Vector2{event.tfinger.x * static_cast<float>(columns), (1 - event.tfinger.y) * static_cast<float>(rows)};
    };
    switch (event.type) {
        case SDL_QUIT:
            Application::quit();
            break;
        case SDL_KEYDOWN:
        case SDL_KEYUP:
            if (!event.key.repeat)
                Input::Feed::key(SDL_GetScancodeName(event.key.keysym.scancode), event.type == SDL_KEYDOWN);
            break;
        case SDL_MOUSEMOTION:
            Input::Feed::pointerMove(MOUSE,
                                     toPixels(static_cast<float>(event.motion.x), static_cast<float>(event.motion.y)));
            break;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP: {
            if (event.button.button != SDL_BUTTON_LEFT) break;
            const Vector2 at = toPixels(static_cast<float>(event.button.x), static_cast<float>(event.button.y));
            event.type == SDL_MOUSEBUTTONDOWN ? Input::Feed::pointerDown(MOUSE, at) : Input::Feed::pointerUp(MOUSE, at);
            break;
        }
        case SDL_MOUSEWHEEL:
            Input::Feed::wheel({event.wheel.preciseX, event.wheel.preciseY});
            break;
        case SDL_FINGERDOWN:
            Input::Feed::pointerDown(finger(event.tfinger.fingerId, false), touched());
            break;
        case SDL_FINGERMOTION:
            Input::Feed::pointerMove(finger(event.tfinger.fingerId, false), touched());
            break;
        case SDL_FINGERUP:
            Input::Feed::pointerUp(finger(event.tfinger.fingerId, true), touched());
            break;
        case SDL_WINDOWEVENT:
            takeChange(event.window.event);
            break;
        default:
            break;
    }
}

void Window::Inside::takeChange(uint8_t kind) {
    switch (kind) {
        case SDL_WINDOWEVENT_SHOWN:  // perhaps behind others
        case SDL_WINDOWEVENT_MINIMIZED:
        case SDL_WINDOWEVENT_RESTORED:
        case SDL_WINDOWEVENT_FOCUS_LOST:
        case SDL_WINDOWEVENT_FOCUS_GAINED:
            noticeAbsence();
            break;
        case SDL_WINDOWEVENT_SIZE_CHANGED:
            measure();
            uncovered = true;
            Screen::resize(columns, rows);
            break;
        case SDL_WINDOWEVENT_EXPOSED:
            uncovered = true;
            break;
        default:
            break;
    }
}

void Window::Inside::draw(const DisplayList& list) {
    scene->setEase(pace->ease());
    if (CanvasPainter::hidden(list, columns, rows) > 0) {
        scene->drawPictures();
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
        glViewport(0, 0, columns, rows);
    } else {
        scene->draw(columns, rows);
    }
    canvas->draw(list, columns, rows);
    widgets = list;
    drawn = true;
}

std::vector<uint8_t> Window::Inside::pixels() const {
    const auto stride = static_cast<size_t>(columns) * 4;
    std::vector<uint8_t> read(stride * static_cast<size_t>(rows));
    glBindFramebuffer(GL_READ_FRAMEBUFFER, 0);
    glReadPixels(0, 0, columns, rows, GL_RGBA, GL_UNSIGNED_BYTE, read.data());
    std::vector<uint8_t> upright(read.size());
    for (size_t y = 0; y < static_cast<size_t>(rows); ++y)
        std::copy_n(read.data() + (static_cast<size_t>(rows) - 1 - y) * stride, stride, upright.data() + y * stride);
    for (size_t alpha = 3; alpha < upright.size(); alpha += 4) upright[alpha] = 255;
    return upright;
}

Window::Window(int width, int height) : inside(std::make_unique<Inside>(width, height, false)) {
    standing = this;
    Screen::resize(inside->columns, inside->rows);
}
Window::Window(Hidden, int width, int height) : inside(std::make_unique<Inside>(width, height, true)) {}
Window::~Window() {
    if (standing == this) standing = nullptr;
}

Window* Window::current() { return standing; }

void Window::showFailure(const std::string& message) {
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, "Korvath", message.c_str(), nullptr);
}
int Window::width() const { return inside->columns; }
int Window::height() const { return inside->rows; }

void Window::pump() {
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        inside->pace->touch();
        inside->take(event);
    }
    if (inside->desktop.listen()) inside->noticeAbsence();
}

void Window::leave() {
    SDL_ResetKeyboard();  // for SDL a key that is let go elsewhere stays held, and its next press is none
    Input::Feed::releaseAll();
    World::pauseApp(true);
}

void Window::drawScene() {
    if (inside->outOfSight()) {
        inside->uncovered = true;  // whoever brings it back sees all of it at once
        return announceCameras();
    }
    inside->scene->look();
    const DisplayList& widgets = paintCanvases();
    inside->scene->setPatience(inside->pace->patience(CanvasPainter::veiled(widgets, width(), height())));
    const bool same =
        inside->scene->rests() && (widgets == inside->widgets || (ScenePainter::calm() && inside->pace->unwatched()));
    if (same && !std::exchange(inside->uncovered, false)) return announceCameras();
    inside->pace->begin();
    inside->draw(widgets);
}

void Window::drawSplash() {
    inside->drawn = true;
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glViewport(0, 0, inside->columns, inside->rows);
    inside->canvas->draw(splash({static_cast<float>(inside->columns), static_cast<float>(inside->rows)}),
                         inside->columns, inside->rows);
}

void Window::present() {
    const Quality& quality = Quality::current();
    if (quality.verticalSync != inside->swapInterval) {
        inside->swapInterval = quality.verticalSync;
        SDL_GL_SetSwapInterval(quality.verticalSync);
    }
    if (std::exchange(inside->drawn, false)) {  // else it still shows the same
        SDL_GL_SwapWindow(inside->window);
        inside->pace->end();
    }
    inside->pace->rest(quality.targetFrameRate);
}

Snapshot Window::photograph() {
    Window* shown = standing;
    if (!shown) {
        if (!unseen) unseen.reset(new Window(Hidden{}, Screen::width(), Screen::height()));
        shown = unseen.get();
    }
    shown->inside->scene->look();
    shown->inside->draw(paintCanvases());
    return {shown->width(), shown->height(), shown->inside->pixels()};
}

void Window::photograph(const std::filesystem::path& file) {
    const Snapshot taken = photograph();
    Files::write(file, toPng(taken.width, taken.height, taken.pixels));
}

Color Snapshot::at(Vector2 point) const {
    const auto x = static_cast<size_t>(point.x), y = static_cast<size_t>(height) - 1 - static_cast<size_t>(point.y);
    const uint8_t* pixel = pixels.data() + (y * static_cast<size_t>(width) + x) * 4;
    const auto part = [&](int index) { return static_cast<float>(pixel[index]) / 255; };
    return {part(0), part(1), part(2), part(3)};
}

}  // namespace Runtime
