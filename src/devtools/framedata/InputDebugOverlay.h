#pragma once

#include <array>
#include <deque>

#include "devtools/framedata/ScheduledOverlayElement.h"

namespace fight {
class GameInput;
}

namespace devtools {

/// Shows the touches in a training fight, and the two halves of the screen that act as buttons.
class InputDebugOverlay final : public ScheduledOverlayElement {
public:
    InputDebugOverlay() : ScheduledOverlayElement("input-debug-overlay") {}

private:
    /// A touch position in screen pixels, with y pointing up, and its time.
    struct Sample {
        toolkit::Vector2 Position;
        double Time = 0;
    };
    struct FingerState {
        bool Active = false;
        bool Moving = false;
        bool Completed = false;  ///< recognized as a swipe
        toolkit::Vector2 Position;
        std::deque<Sample> Trail;  // oldest first
    };

    Content Tick() override;
    void FollowFingers(const fight::GameInput* input, double now);
    void AddRegions(Content& content, const fight::GameInput& input) const;
    void AddFingers(Content& content, double now) const;
    toolkit::Vector2 ToLocal(toolkit::Vector2 screen) const;

    std::array<FingerState, 10> _fingers;
    std::deque<Sample> _releases;
};

}  // namespace devtools
