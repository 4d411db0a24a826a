/*
 * Sends the window an artificial X11 release of the left button. Does nothing if SDL already
 * considers the button released or doesn't use X11.
 */
#include "engine/desktop/MouseRelease.h"

#include <SDL.h>
#include <SDL_syswm.h>

namespace engine {

void ReleaseMouse(SDL_Window* window) {
    if ((SDL_GetMouseState(nullptr, nullptr) & SDL_BUTTON_LMASK) == 0) return;
    SDL_SysWMinfo system;
    // SDL_GetWindowWMInfo fails unless the caller fills in the version.
    SDL_VERSION(&system.version);
    if (!SDL_GetWindowWMInfo(window, &system) || system.subsystem != SDL_SYSWM_X11) return;
    const auto& x11 = system.info.x11;
    XEvent event{};
    event.xbutton.type = ButtonRelease;
    event.xbutton.window = x11.window;
    event.xbutton.button = Button1;
    event.xbutton.same_screen = True;
    XSendEvent(x11.display, x11.window, False, NoEventMask, &event);
}

}  // namespace engine
