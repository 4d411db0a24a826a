#pragma once

namespace engine {

/// An OpenGL ES context without window or display server, current on the main thread for as long as
/// this lives.
class OffscreenContext {
public:
    /// Throws `InvalidOperationError` where the system has none.
    OffscreenContext();
    OffscreenContext(const OffscreenContext&) = delete;
    ~OffscreenContext();

private:
    void* _context = nullptr;
};

}  // namespace engine
