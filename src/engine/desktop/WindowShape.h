#pragma once

struct SDL_Window;

namespace engine {

/// Keeps the player from dragging the window into shapes that no phone has, as far as the window
/// system lets a program do that.
void LimitShape(SDL_Window* window);

}  // namespace engine
