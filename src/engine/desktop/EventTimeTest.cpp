/*
 * Gives AgeOf X11 messages stamped relative to the steady clock, and checks which of them get an
 * age and whether it lies within bounds.
 */
#include "engine/desktop/EventTime.h"

#include <gtest/gtest.h>

#include <chrono>

#include <SDL_syswm.h>
#undef None

namespace engine {
namespace {

TEST(EventTime, ReportsTheAgeOfPointerEvents) {
    const auto clock = [] {
        return std::chrono::duration_cast<std::chrono::milliseconds>(
                   std::chrono::steady_clock::now().time_since_epoch())
            .count();
    };
    const auto now = clock();
    const struct {
        int Type;
        long long At;
        bool IsKnown;
    } cases[] = {{MotionNotify, now - 200, true},
                 {ButtonRelease, now - 200, true},
                 {MotionNotify, now + 3'600'000, false},  // another machine's clock
                 {MotionNotify, now - 3'600'000, false},
                 {Expose, now - 200, false}};
    for (const auto& [type, at, isKnown] : cases) {
        SDL_SysWMmsg message{};
        message.subsystem = SDL_SYSWM_X11;
        message.msg.x11.event.type = type;
        // Sets the time through both members of the union, as AgeOf reads one or the other
        // depending on the type.
        message.msg.x11.event.xbutton.time = message.msg.x11.event.xmotion.time =
            static_cast<std::uint32_t>(at);
        const auto age = AgeOf(message);
        ASSERT_EQ(age.has_value(), isKnown) << type << " at " << at - now;
        if (!age) continue;
        EXPECT_GE(*age, 0.2);
        // Time passes between reading `now` and the call, so the age can exceed 200 ms, but not
        // what the clock shows afterwards.
        EXPECT_LE(*age, static_cast<double>(clock() - at) / 1000);
    }
}

}  // namespace
}  // namespace engine
