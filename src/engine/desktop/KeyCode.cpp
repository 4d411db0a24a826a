/*
 * Finds a key's code by trying the table, the function keys, the plain characters and finally the
 * key's place, in this order.
 */
#include "engine/desktop/KeyCode.h"

#include <SDL.h>

#include <utility>

namespace engine {

int CodeOf(const SDL_Keysym& key) {
    static constexpr std::pair<SDL_Keycode, int> Codes[] = {
        {SDLK_KP_ENTER, 271}, {SDLK_UP, 273},       {SDLK_DOWN, 274},   {SDLK_RIGHT, 275},
        {SDLK_LEFT, 276},     {SDLK_INSERT, 277},   {SDLK_HOME, 278},   {SDLK_END, 279},
        {SDLK_PAGEUP, 280},   {SDLK_PAGEDOWN, 281}, {SDLK_RSHIFT, 303}, {SDLK_LSHIFT, 304},
        {SDLK_RCTRL, 305},    {SDLK_LCTRL, 306},    {SDLK_RALT, 307},   {SDLK_LALT, 308},
        {SDLK_AC_BACK, 27}};
    for (const auto& [sdl, code] : Codes) {
        if (key.sym == sdl) return code;
    }
    // F2 gives 282 + 1 = 283.
    if (key.sym >= SDLK_F1 && key.sym <= SDLK_F12) return 282 + (key.sym - SDLK_F1);
    if (key.sym < 256) return key.sym;
    // The Russian letter 0x43E on the J key gets here: J is 9 places after A, which gives 'j'.
    const int letter = key.scancode - SDL_SCANCODE_A;
    return letter >= 0 && letter < 26 ? 'a' + letter : 0;
}

}  // namespace engine
