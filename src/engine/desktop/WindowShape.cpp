/*
 * Gives a window a minimum size and, on X11, hints for the range of its aspect ratio.
 */
#include "engine/desktop/WindowShape.h"

#include <SDL_syswm.h>
#include <X11/Xutil.h>

namespace engine {

void LimitShape(SDL_Window* window) {
    SDL_SetWindowMinimumSize(window, 640, 360);
    SDL_SysWMinfo system;
    SDL_VERSION(&system.version);
    if (!SDL_GetWindowWMInfo(window, &system) || system.subsystem != SDL_SYSWM_X11) return;
    const auto& x11 = system.info.x11;
    XSizeHints hints{};
    long known = 0;
    // Start from the hints that are already set, because setting them replaces the whole property.
    XGetWMNormalHints(x11.display, x11.window, &hints, &known);
    hints.flags |= PAspect;
    hints.min_aspect = {4, 3};
    hints.max_aspect = {20, 9};
    XSetWMNormalHints(x11.display, x11.window, &hints);
}

}  // namespace engine
