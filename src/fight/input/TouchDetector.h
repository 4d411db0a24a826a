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
    bool HasMoved = false;  ///< since the last sampling
    /// The longest distance that the finger covered within 1/60 s since the last sampling. Zero if
    /// there were too few samples to tell.
    engine::Vector2 FastestMove;
    bool IsLifted = false;   ///< reported once more, then forgotten
    bool Completed = false;  ///< the finger made a swipe and has no further effect
};

/// Tracks the fingers on the screen and their latest positions. A finger that comes and goes
/// between two frames is still reported in the next one.
class TouchDetector {
public:
    explicit TouchDetector(const engine::Input& input);
    TouchDetector(const TouchDetector&) = delete;

    /// Called for each finger that goes down. If it returns true, the fight ignores the finger.
    std::function<bool(const TouchInstance&)> IsOverUI;

    /// Returns the fingers on the screen, in the order in which they went down.
    const std::vector<TouchInstance>& ActiveTouches() const { return _activeTouches; }
    void CompleteTouch(size_t index) { _activeTouches.at(index).Completed = true; }

    /// Returns a line for each finger, for developers.
    std::string GetDebugString() const;

    /// Called once all gestures have been evaluated in a frame.
    void EndSampling();
    /// Ignores the current fingers until they are lifted.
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
        int Head = 0;  // index of the next sample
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
    /// Returns how far the finger moved in the last 1/60 s before its latest event, or no value if
    /// there are too few samples to tell.
    std::optional<engine::Vector2> GetWindowDisplacement(const TouchInstance& touch) const;

    std::vector<TouchInstance> _activeTouches;
    std::array<Ring, kMaxFingers> _rings;
    base::DisposableCollection _subs;
};

}  // namespace fight
