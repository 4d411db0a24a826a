#pragma once

namespace engine {

/// The time of the current frame, in seconds. The clock entry of the frame loop advances it.
struct Clock {
    double realtime = 0;  ///< since the program started
    float time = 0;       ///< since then, scaled
    float delta = 0;      ///< since the frame before, scaled
    float unscaledTime = 0;
    float unscaledDelta = 0;
    float smoothDelta = 0;     ///< `delta` averaged over some frames
    float maxDelta = 1 / 3.f;  ///< the longest `delta`, however long the frame took
    float timeScale = 1;       ///< 0 pauses the game; frames go on
    int frame = 0;
    float fixedDelta = 0;  ///< when above 0, every frame takes this long, whatever the real time
};

}  // namespace engine
