#pragma once

#include <string>
#include <utility>

#include "engine/desktop/Touches.h"

struct SDL_Window;

namespace engine {

class World;

/// The program's window on the desktop, with its OpenGL ES context. It passes input to the world,
/// tells the world when it gains or loses focus or is closed, and keeps `Device` up to date. Main
/// thread only; there can be only one window.
class Window {
public:
    /// Throws `InvalidOperationError` if there is no display or no OpenGL ES 3.
    Window(const std::string& title, int width, int height, World& world);
    Window(const Window&) = delete;
    ~Window();

    /// Handles all events since the last call.
    void PollEvents();
    /// Shows the rendered frame.
    void Present();
    bool IsMinimized() const;
    /// Returns whether the size of the picture has changed since the last call.
    bool TakeResized() { return std::exchange(_resized, false); }

private:
    void UpdateScreen();
    void OpenGravitySensor();

    World& _world;
    SDL_Window* _window = nullptr;
    void* _context = nullptr;
    void* _sensor = nullptr;
    float _scale = 1;  // pixels per unit of the window system
    bool _resized = false;
    bool _waitsForScreen = true;
    bool _isControlHeld = false;
    bool _keepsAwake = false;
    Touches _touches;
};

}  // namespace engine
