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
    struct Pace {
        int Level = 0;
        int Frames = 0, Late = 0, Hard = 0;  // in the current round
        int EasyRounds = 0;                  // in a row
        int Rounds = 0;                      // since the resolution has changed
        int Patience = 30;                   // number of rounds before a higher one is tried
    };
    std::map<int, Pace> _paces;  // by frame rate
    int _lastLevel = 0;
};

}  // namespace engine
