#pragma once

namespace engine {

/// Timing of the current frame, in seconds. Updated by the `Clock` entry of the frame loop.
struct Clock {
    double realtime = 0;  ///< since the program started
    float time = 0;       ///< scaled time since the program started
    float delta = 0;      ///< scaled time since the previous frame
    float unscaledTime = 0;
    float unscaledDelta = 0;
    float smoothDelta = 0;     ///< `delta`, smoothed over several frames
    float maxDelta = 1 / 3.f;  ///< limit for `delta` (before scaling) after a slow frame
    float timeScale = 1;       ///< 0 pauses the game, while frames continue
    int frame = 0;
    float fixedDelta = 0;  ///< if above 0, every frame counts as this long, whatever the real time
};

}  // namespace engine
