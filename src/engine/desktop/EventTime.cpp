/*
 * Tells how old a pointer event is by subtracting its X11 timestamp from the steady clock. Gives
 * no age where the two can't be compared.
 */
#include "engine/desktop/EventTime.h"

#include <SDL_syswm.h>

#include <chrono>
#include <cstdint>

namespace engine {

std::optional<double> AgeOf(const SDL_SysWMmsg& message) {
    if (message.subsystem != SDL_SYSWM_X11) return {};
    const XEvent& event = message.msg.x11.event;
    Time then = 0;
    switch (event.type) {
        case ButtonPress:
        case ButtonRelease:
            then = event.xbutton.time;
            break;
        case MotionNotify:
            then = event.xmotion.time;
            break;
        default:
            return {};
    }
    // Both clocks count milliseconds since the machine started, in 32 bits.
    const auto now = std::chrono::duration_cast<std::chrono::milliseconds>(
        std::chrono::steady_clock::now().time_since_epoch());
    // Unsigned subtraction survives the wraparound of the counters: now = 5 and then = 4294967291
    // give 10 ms.
    const auto age = static_cast<std::int32_t>(static_cast<std::uint32_t>(now.count()) -
                                               static_cast<std::uint32_t>(then));
    // An event up to 10 ms in the future counts as new.
    if (age < -10 || age > 10'000) return {};
    return std::max(age, 0) / 1000.0;
}

}  // namespace engine
