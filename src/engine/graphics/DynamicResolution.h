#pragma once

#include <map>

namespace engine {

/// Lowers the resolution of the cameras' picture while the device can't reach the frame rate. Each
/// frame rate has its own resolution, so that slow fights don't affect the menus. Main thread only.
class DynamicResolution {
public:
    /// Returns the scale for the next frame. Call this after each frame that cameras have drawn.
    /// `seconds` is how long that took, without waiting for the next frame.
    float Step(double seconds, int frameRate);

private:
    static constexpr int LowestLevel = 2;
    struct Pace {
        int Level = 0;             // 0 is the full resolution
        int Frames = 0, Late = 0;  // in the current round
        int Rounds = 0;            // since the level has changed
        /// The number of rounds before each level is tried again: 0 until it was too slow, and
        /// doubled each time it still is.
        int Waits[LowestLevel] = {};
    };
    std::map<int, Pace> _paces;  // by frame rate
    int _lastLevel = 0;
};

}  // namespace engine
