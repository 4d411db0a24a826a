#include "engine/graphics/DynamicResolution.h"

namespace engine {

float DynamicResolution::Step(double seconds, int frameRate) {
    constexpr float scales[] = {1, 0.75f, 0.5f};
    constexpr int framesPerRound = 30, shortestWait = 10;
    // A new frame rate begins with the resolution of the previous one.
    Pace& pace = _paces.try_emplace(frameRate, Pace{.Level = _lastLevel}).first->second;
    // A sharp picture is worth a slightly lower frame rate.
    if (seconds * frameRate > 1.3) ++pace.Late;
    if (++pace.Frames == framesPerRound) {
        ++pace.Rounds;
        // Ignore single slow frames, which have other causes.
        const bool isSlow = pace.Late > framesPerRound * 2 / 3;
        const bool isFast = pace.Late < framesPerRound / 10;
        if (isSlow && pace.Level < LowestLevel) {
            int& wait = pace.Waits[pace.Level++];
            wait = pace.Rounds < wait ? wait * 2 : shortestWait;
            pace.Rounds = 0;
        } else if (isFast && pace.Level > 0 && pace.Rounds >= pace.Waits[pace.Level - 1]) {
            // Only an attempt shows whether the device is fast enough. If frames wait for the
            // display, for example, they take equally long at any resolution.
            --pace.Level;
            pace.Rounds = 0;
        }
        pace.Frames = pace.Late = 0;
    }
    _lastLevel = pace.Level;
    return scales[pace.Level];
}

}  // namespace engine
