#pragma once

#include <array>
#include <functional>
#include <optional>
#include <vector>

#include "base/DisposableCollection.h"
#include "engine/core/Input.h"

namespace fight {

struct TouchInstance {
    int TouchID = 0;  ///< the finger's index
    engine::Vector2 StartPosition, CurrentPosition;
    double LastProcessedTime = 0;
    bool HasMoved = false;   ///< since the last sampling
    bool IsLifted = false;   ///< it is seen once more, and then forgotten
    bool Completed = false;  ///< it was a swipe and is nothing else any more
};

/// The fingers on the screen, and where each was in the last moments. One that comes and goes
/// between two samplings is still seen by the next one.
class TouchDetector {
public:
    explicit TouchDetector(const engine::Input& input);
    TouchDetector(const TouchDetector&) = delete;

    /// Asked of each finger as it goes down: one that isn't meant for the fight is never seen.
    std::function<bool(const TouchInstance&)> IsOverUI;

    /// The fingers on the screen, in the order in which they went down.
    const std::vector<TouchInstance>& ActiveTouches() const { return _activeTouches; }
    void CompleteTouch(size_t index) { _activeTouches.at(index).Completed = true; }
    /// How far the finger came in the last 1/60 s before its latest event. None while that can't be
    /// told yet.
    std::optional<engine::Vector2> GetWindowDisplacement(const TouchInstance& touch) const;

    /// A line for each finger, for developers.
    std::string GetDebugString() const;

    /// Everybody has seen the fingers as they are.
    void EndSampling();
    /// Those that are down aren't seen again before they have been lifted.
    void Forget() { _activeTouches.clear(); }

private:
    static constexpr int kMaxFingers = 10;
    static constexpr int kSamplesPerFinger = 16;

    struct TouchSample {
        engine::Vector2 Position;
        double Time = 0;
    };
    struct Ring {
        std::array<TouchSample, kSamplesPerFinger> Samples;
        int Head = 0;  // where the next one goes
        int Count = 0;

        const TouchSample& FromNewest(int index) const {
            return Samples[(Head - 1 - index + 2 * kSamplesPerFinger) % kSamplesPerFinger];
        }
    };
    void OnDown(const engine::Finger& finger);
    void OnMove(const engine::Finger& finger);
    void OnUp(const engine::Finger& finger);
    TouchInstance* Find(int finger);
    void Push(const engine::Finger& finger);

    std::vector<TouchInstance> _activeTouches;
    std::array<Ring, kMaxFingers> _rings;
    base::DisposableCollection _subs;
};

}  // namespace fight
