#include "engine/graphics/DynamicResolution.h"

#include <iterator>

namespace engine {

float DynamicResolution::Step(double seconds, int frameRate) {
    constexpr float scales[] = {1, 0.75f, 0.5f};
    constexpr int framesPerRound = 30;
    // A new frame rate begins with the resolution of the previous one.
    Pace& pace = _paces.try_emplace(frameRate, Pace{.Level = _lastLevel}).first->second;
    const double load = seconds * frameRate;
    // A sharp picture is worth a slightly lower frame rate.
    if (load > 1.3) ++pace.Late;
    // A higher resolution takes at most as much longer as it has more pixels.
    const double growth = pace.Level > 0 ? scales[pace.Level - 1] / scales[pace.Level] : 1;
    if (load * growth * growth > 0.8) ++pace.Hard;
    if (++pace.Frames == framesPerRound) {
        ++pace.Rounds;
        // Ignore single slow frames, which have other causes.
        constexpr int few = framesPerRound / 10;
        pace.EasyRounds = pace.Hard < few ? pace.EasyRounds + 1 : 0;
        // Frames may take equally long at any resolution, for example if the driver forces vertical
        // sync. So try a higher one from time to time, and less often if it was too slow.
        const bool tries = pace.Rounds >= pace.Patience && pace.Late < few;
        if (pace.Late > framesPerRound * 2 / 3 && pace.Level + 1 < std::ssize(scales)) {
            pace.Patience = pace.Rounds <= 5 ? pace.Patience * 2 : Pace().Patience;
            ++pace.Level;
            pace.Rounds = pace.EasyRounds = 0;
        } else if (pace.Level > 0 && (pace.EasyRounds == 10 || tries)) {
            --pace.Level;
            pace.Rounds = pace.EasyRounds = 0;
        }
        pace.Frames = pace.Late = pace.Hard = 0;
    }
    _lastLevel = pace.Level;
    return scales[pace.Level];
}

}  // namespace engine
