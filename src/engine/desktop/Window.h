#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <utility>
#include <vector>

struct SDL_Window;

namespace engine {

class World;

/// The program's window on the desktop, with the OpenGL ES context that belongs to it. It feeds the
/// world's input and the device record, and tells the world of focus and of being closed. Main
/// thread; one at a time.
class Window {
public:
    /// Throws `InvalidOperationError` where there is no display or no OpenGL ES 3.
    Window(const std::string& title, int width, int height, World& world);
    Window(const Window&) = delete;
    ~Window();

    /// Takes what has happened since the last call.
    void PollEvents();
    /// Shows the frame.
    void Present();
    /// True when the size of its picture has changed since the last call.
    bool TakeResized() { return std::exchange(_resized, false); }

private:
    void UpdateScreen();
    void OpenGravitySensor();
    int FingerIndex(std::int64_t id, bool lifted);

    World& _world;
    SDL_Window* _window = nullptr;
    void* _context = nullptr;
    void* _sensor = nullptr;
    float _scale = 1;  // pixels per unit of the window system
    bool _resized = false;
    bool _waitsForScreen = true;
    std::vector<std::optional<std::int64_t>> _fingerIds;  // the system's, by index
};

}  // namespace engine
