/*
 * Opens an SDL window with an OpenGL ES 3 context and turns its events into the world's input. The
 * constructor sets SDL's hints, starts the video driver, creates the window and the context, and
 * then connects the Device to the desktop. PollEvents empties SDL's queue and Present shows the
 * picture. UpdateScreen stores the screen's size and scale, with which events are converted to
 * pixels counted from the bottom left.
 */
#include "engine/desktop/Window.h"

#include <SDL.h>

#include <algorithm>

#include "base/Exception.h"
#include "engine/core/World.h"
#include "engine/desktop/EventTime.h"
#include "engine/desktop/KeyCode.h"
#include "engine/desktop/MouseRelease.h"
#include "engine/desktop/WindowShape.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"
#include "engine/graphics/QualitySettings.h"
#include "engine/sound/AudioMixer.h"

namespace engine {
namespace {

// Copies SDL's message before SDL_Quit can discard it. SDL is shut down here because a Window's
// destructor doesn't run if its constructor throws.
[[noreturn]] void Fail(const std::string& what) {
    const std::string reason = SDL_GetError();
    SDL_Quit();
    throw base::InvalidOperationError(reason.empty() ? what : what + " (" + reason + ")");
}

/// Shrinks the size of a window that would be larger than the screen, and keeps its shape.
void FitOnScreen(int& width, int& height) {
    constexpr int titleBar = 40;
    SDL_Rect screen;
    if (SDL_GetDisplayUsableBounds(0, &screen) != 0) return;
    // The smaller ratio applies to both sides, and the limit of 1 keeps small windows as they are.
    // A window of 2000 x 1000 on a usable area of 1600 x 540 has the ratios 0.8 and 0.5, and
    // becomes 1000 x 500.
    const float scale =
        std::min({1.f, static_cast<float>(screen.w) / static_cast<float>(width),
                  static_cast<float>(screen.h - titleBar) / static_cast<float>(height)});
    width = static_cast<int>(static_cast<float>(width) * scale);
    height = static_cast<int>(static_cast<float>(height) * scale);
}

// Pushes a mouse event and, for the left button, also a finger with index 0, so that code that
// handles fingers reacts to the mouse, too.
void PushMouse(const SDL_Event& event, Input& input, float pixelsPerUnit, double time) {
    // SDL counts y downwards in window units. With 2 pixels per unit and a screen 1200 pixels
    // high, y = 100 becomes 1200 - 200 = 1000.
    const auto position = [pixelsPerUnit](int x, int y) {
        return Vector2{static_cast<float>(x) * pixelsPerUnit,
                       static_cast<float>(Device::Current().ScreenHeight) -
                           static_cast<float>(y) * pixelsPerUnit};
    };
    const auto pushFinger = [&](Vector2 at, TouchPhase phase) {
        input.Push(
            Finger{.Index = 0, .Position = at, .Phase = phase, .Time = time, .IsMouse = true});
    };
    if (event.type == SDL_MOUSEMOTION) {
        const Vector2 at = position(event.motion.x, event.motion.y);
        input.Push(MouseMove{at});
        // A finger can't hover, so it moves only while the button is held.
        if (event.motion.state & SDL_BUTTON_LMASK) pushFinger(at, TouchPhase::Moved);
    } else if (event.type == SDL_MOUSEWHEEL) {
        int x = 0, y = 0;
        // This is SDL's latest pointer position, which may be newer than the wheel event.
        SDL_GetMouseState(&x, &y);
        input.Push(Wheel{position(x, y), {event.wheel.preciseX, event.wheel.preciseY}});
    } else {
        const bool down = event.type == SDL_MOUSEBUTTONDOWN;
        // All buttons besides left and right share the number 2.
        const int button = event.button.button == SDL_BUTTON_LEFT    ? 0
                           : event.button.button == SDL_BUTTON_RIGHT ? 1
                                                                     : 2;
        const Vector2 at = position(event.button.x, event.button.y);
        input.Push(MouseButton{button, down, at});
        if (button == 0) pushFinger(at, down ? TouchPhase::Began : TouchPhase::Ended);
    }
}

void PushTouch(const SDL_Event& event, Touches& touches, double time) {
    const Device& device = Device::Current();
    const SDL_TouchFingerEvent& touch = event.tfinger;
    const TouchPhase phase = event.type == SDL_FINGERDOWN     ? TouchPhase::Began
                             : event.type == SDL_FINGERMOTION ? TouchPhase::Moved
                                                              : TouchPhase::Ended;
    // SDL reports touches as fractions of the window, so they are multiplied by the size in pixels
    // and don't need the scale that mouse events use.
    const Vector2 at = {touch.x * static_cast<float>(device.ScreenWidth),
                        (1 - touch.y) * static_cast<float>(device.ScreenHeight)};
    touches.Push(touch.fingerId, phase, at, time);
}

}  // namespace

Window::Window(const std::string& title, int width, int height, World& world)
    : _world(world), _touches(world.Input) {
    SDL_SetHint(SDL_HINT_APP_NAME, title.c_str());  // for the desktop's volume and energy settings
    SDL_SetHint(SDL_HINT_OPENGL_ES_DRIVER, "1");
    // Otherwise SDL would report touches as mouse events as well, and each would be pushed twice.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    // Keeps SDL from turning SIGINT and SIGTERM into SDL_QUIT.
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    const bool found = SDL_Init(SDL_INIT_VIDEO) == 0;
    const std::string_view driver = found ? SDL_GetCurrentVideoDriver() : "";
    // SDL may also choose a driver that shows nothing, such as its dummy driver. That counts as
    // having no display.
    if (driver != "x11" && driver != "wayland") {
        SDL_ClearError();
        Fail("No display is available");
    }
    // SDL uses these attributes when it creates the window and the context, so they must be set
    // before both.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
    FitOnScreen(width, height);
    _window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width,
                               height,
                               SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!_window) Fail("Failed to open a window");
    LimitShape(_window);
    _context = SDL_GL_CreateContext(_window);
    if (!_context) {
        SDL_DestroyWindow(_window);
        Fail("OpenGL ES 3 isn't available");
    }
    SDL_GL_SetSwapInterval(1);
    // SDL turns text input on by itself on desktops. Here it stays off until AcceptText asks for
    // it.
    SDL_StopTextInput();
    SDL_EventState(SDL_SYSWMEVENT, SDL_ENABLE);  // these messages contain the time of the event
    // Must precede the first mouse or touch event, whose conversion needs the scale and the
    // screen's size.
    UpdateScreen();
    OpenGravitySensor();

    Device& device = Device::Current();
    device.OpenUrl = [](const std::string& url) {
        if (SDL_OpenURL(url.c_str()) != 0) Log::Error("No program can open " + url);
    };
    device.GetClipboard = [] {
        // The caller owns SDL's text, so it is copied and then released with SDL_free.
        char* text = SDL_GetClipboardText();
        std::string copy = text ? text : "";
        SDL_free(text);
        return copy;
    };
    device.SetClipboard = [](const std::string& text) { SDL_SetClipboardText(text.c_str()); };
    // Only stores the wish. PollEvents applies it, because it also depends on whether the window
    // is minimized.
    device.KeepAwake = [this](bool on) { _keepsAwake = on; };
    device.AcceptText = [](bool on) { on ? SDL_StartTextInput() : SDL_StopTextInput(); };
}

Window::~Window() {
    // The function set by the constructor captures this window, so it must be replaced before the
    // window is gone. The Device's other functions capture nothing and can stay.
    Device::Current().KeepAwake = [](bool) {};
    if (_sensor) SDL_SensorClose(static_cast<SDL_Sensor*>(_sensor));
    SDL_GL_DeleteContext(_context);
    SDL_DestroyWindow(_window);
    SDL_Quit();
}

void Window::OpenGravitySensor() {
    // The sensor is optional. Without it, no sensor events arrive and PollEvents leaves the
    // gravity unchanged.
    if (SDL_InitSubSystem(SDL_INIT_SENSOR) != 0) return;
    // Takes the first accelerometer that can be opened. If opening one fails, the sensor stays
    // null and the search goes on.
    for (int i = 0; i < SDL_NumSensors() && !_sensor; ++i) {
        if (SDL_SensorGetDeviceType(i) == SDL_SENSOR_ACCEL) _sensor = SDL_SensorOpen(i);
    }
}

void Window::UpdateScreen() {
    int width = 0, height = 0, units = 0;
    SDL_GL_GetDrawableSize(_window, &width, &height);
    SDL_GetWindowSize(_window, &units, nullptr);
    // Pixels per window unit: 2560 pixels across 1280 units give 2. If the width is unknown, 1
    // avoids a division by zero.
    _scale = units > 0 ? static_cast<float>(width) / static_cast<float>(units) : 1;
    Device& device = Device::Current();
    device.ScreenWidth = width;
    device.ScreenHeight = height;
    device.SafeArea = {0, 0, static_cast<float>(width), static_cast<float>(height)};
    constexpr float ordinaryDpi = 96;  // for virtual screens, which don't have a physical size
    // The index is negative if SDL can't tell the display. The first one is used then.
    const int display = std::max(0, SDL_GetWindowDisplayIndex(_window));
    if (SDL_GetDisplayDPI(display, &device.Dpi, nullptr, nullptr) != 0) device.Dpi = ordinaryDpi;
    _resized = true;
}

bool Window::IsMinimized() const {
    return (SDL_GetWindowFlags(_window) & SDL_WINDOW_MINIMIZED) != 0;
}

void Window::Present() {
    const bool waits = QualitySettings::Current().VerticalSync;
    // Stores the new setting while comparing it with the previous one, so the swap interval is set
    // only when it changes.
    if (std::exchange(_waitsForScreen, waits) != waits) SDL_GL_SetSwapInterval(waits ? 1 : 0);
    SDL_GL_SwapWindow(_window);
}

void Window::PollEvents() {
    const double now = _world.Clock.realtime;
    double time = now;  // of the current mouse event
    // SDL doesn't tell when a finger has moved. Assume that its events were distributed evenly over
    // the time since the last frame, so that slow devices recognize swipes, too.
    SDL_PumpEvents();
    // Counts the waiting finger events without removing them. SDL_FINGERUP lies between these two
    // types, so it is included.
    const int touches = SDL_PeepEvents(nullptr, 0, SDL_PEEKEVENT, SDL_FINGERDOWN, SDL_FINGERMOTION);
    int touchesLeft = touches;
    // With 4 touches and a frame of 0.04 s, the events get the times now - 0.03, now - 0.02, now -
    // 0.01 and now. SDL_PollEvent may fetch more events than were counted; the counter stops at 0,
    // so these get the current time.
    const auto timeOfNextTouch = [&] {
        if (touchesLeft > 0) --touchesLeft;
        return touches > 0 ? now - _world.Clock.unscaledDelta * touchesLeft / touches : now;
    };
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        switch (event.type) {
            case SDL_SYSWMEVENT:  // comes before the event that results from it
                // An event of unknown age counts as happening now.
                time = now - AgeOf(*event.syswm.msg).value_or(0);
                break;
            case SDL_QUIT:
                _world.Quit();
                break;
            case SDL_WINDOWEVENT:
                if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) UpdateScreen();
                if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) _world.SetFocus(true);
                if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) {
                    // The mouse's release comes back as an event of its own, while the touches are
                    // canceled directly.
                    ReleaseMouse(_window);
                    _touches.Cancel(now);
                    _world.SetFocus(false);
                }
                break;
            case SDL_MOUSEMOTION:
            case SDL_MOUSEBUTTONDOWN:
            case SDL_MOUSEBUTTONUP:
            case SDL_MOUSEWHEEL:
                PushMouse(event, _world.Input, _scale, time);
                break;
            case SDL_FINGERDOWN:
            case SDL_FINGERMOTION:
            case SDL_FINGERUP:
                PushTouch(event, _touches, timeOfNextTouch());
                break;
            case SDL_KEYDOWN:
            case SDL_KEYUP:
                // Remembered for SDL_TEXTINPUT, whose events don't contain the modifier keys.
                _isControlHeld = (event.key.keysym.mod & KMOD_CTRL) != 0;
                _world.Input.Push(Key{.Code = CodeOf(event.key.keysym),
                                      .Down = event.type == SDL_KEYDOWN,
                                      .Repeat = event.key.repeat != 0,
                                      .Shift = (event.key.keysym.mod & KMOD_SHIFT) != 0,
                                      .Control = _isControlHeld});
                break;
            case SDL_TEXTINPUT:
                // On keyboards without Latin letters, shortcuts such as Ctrl+V also type a letter.
                if (!_isControlHeld) _world.Input.Push(Text{event.text.text});
                break;
            case SDL_SENSORUPDATE:
                // Converts m/s² to multiples of standard gravity. At rest, an accelerometer
                // reports the push against gravity, hence the negative factor. For z, the two
                // minus signs cancel out: a device lying on its back measures about (0, 0, 9.8)
                // and gets (0, 0, 1).
                _world.Input.Gravity =
                    Vector3{event.sensor.data[0], event.sensor.data[1], -event.sensor.data[2]} *
                    (-1 / SDL_STANDARD_GRAVITY);
                break;
            default:
                break;
        }
    }
    // While the window is minimized, sounds are silent but end at their usual time, and the screen
    // may turn off.
    const bool isMinimized = IsMinimized();
    AudioMixer::Current().SetVolume(isMinimized ? 0 : 1);
    _keepsAwake && !isMinimized ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
}

}  // namespace engine
