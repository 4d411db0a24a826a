#pragma once

struct SDL_Window;

namespace engine {

/// Prevents the player from dragging the window into a shape that no phone has, as far as the
/// window system supports that.
void LimitShape(SDL_Window* window);

}  // namespace engine
