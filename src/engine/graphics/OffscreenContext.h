#pragma once

namespace engine {

/// An OpenGL ES context that needs neither a window nor a display server. It is current on the main
/// thread as long as this object lives.
class OffscreenContext {
public:
    /// Throws `InvalidOperationError` if the system doesn't support this.
    OffscreenContext();
    OffscreenContext(const OffscreenContext&) = delete;
    ~OffscreenContext();

private:
    void* _context = nullptr;
};

}  // namespace engine
