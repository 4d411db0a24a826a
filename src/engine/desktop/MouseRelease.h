#pragma once

struct SDL_Window;

namespace engine {

/// Makes SDL report that the left mouse button has been released, if it is still held. SDL never
/// learns about a release that another window receives.
void ReleaseMouse(SDL_Window* window);

}  // namespace engine
