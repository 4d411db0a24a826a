/*
 * Turns the engine's finger events into a list of touches and keeps a ring of the latest 16 timed
 * positions for each of the fingers 0 to 9. Going down starts a touch with an empty ring; a move
 * adds a sample and may raise FastestMove, the longest move within 1/60 s. Lifting only marks the
 * touch, so that gestures can still see it until EndSampling drops it and resets the others for
 * the next frame.
 */
#include "fight/input/TouchDetector.h"

#include <algorithm>

#include "base/CompositeFormat.h"

namespace fight {

using engine::Finger, engine::Vector2;

TouchDetector::TouchDetector(const engine::Input& input) {
    _activeTouches.reserve(4);
    _subs.Add(input.FingerDown().Subscribe([this](const Finger& finger) { OnDown(finger); }));
    _subs.Add(input.FingerMove().Subscribe([this](const Finger& finger) { OnMove(finger); }));
    _subs.Add(input.FingerUp().Subscribe([this](const Finger& finger) { OnUp(finger); }));
}

TouchInstance* TouchDetector::Find(int finger) {
    // Lifted touches stay in the list until EndSampling, so the same finger can go down again
    // within a frame and get a second entry.
    const auto touch =
        std::find_if(_activeTouches.begin(), _activeTouches.end(),
                     [&](const auto& t) { return t.TouchID == finger && !t.IsLifted; });
    return touch == _activeTouches.end() ? nullptr : &*touch;
}

void TouchDetector::Push(const Finger& finger) {
    if (finger.Index < 0 || finger.Index >= kMaxFingers) return;
    Ring& ring = _rings[finger.Index];
    ring.Samples[ring.Head] = {finger.Position, finger.Time};
    ring.Head = (ring.Head + 1) % kSamplesPerFinger;
    ring.Count = std::min(ring.Count + 1, kSamplesPerFinger);
}

void TouchDetector::OnDown(const Finger& finger) {
    if (Find(finger.Index)) return;
    const TouchInstance touch{.TouchID = finger.Index,
                              .StartPosition = finger.Position,
                              .CurrentPosition = finger.Position,
                              .LastProcessedTime = finger.Time};
    // Without an entry, Find returns null for this finger's later moves and its lifting, so the
    // whole touch is ignored.
    if (IsOverUI && IsOverUI(touch)) return;
    _activeTouches.push_back(touch);
    // Drop the samples of an earlier touch with this index, or the first moves would be measured
    // from where that one ended.
    if (finger.Index >= 0 && finger.Index < kMaxFingers) _rings[finger.Index] = {};
    Push(finger);
}

void TouchDetector::OnMove(const Finger& finger) {
    TouchInstance* const touch = Find(finger.Index);
    if (!touch) return;
    touch->CurrentPosition = finger.Position;
    touch->LastProcessedTime = finger.Time;
    touch->HasMoved = true;
    Push(finger);
    // On slow devices, a frame covers a large part of a swipe, and its last events may be slow.
    const Vector2 move = GetWindowDisplacement(*touch).value_or(Vector2{});
    if (move.SqrLength() > touch->FastestMove.SqrLength()) touch->FastestMove = move;
}

void TouchDetector::OnUp(const Finger& finger) {
    if (TouchInstance* const touch = Find(finger.Index)) touch->IsLifted = true;
}

void TouchDetector::EndSampling() {
    std::erase_if(_activeTouches, [](const TouchInstance& touch) { return touch.IsLifted; });
    for (TouchInstance& touch : _activeTouches) {
        touch.HasMoved = false;
        touch.FastestMove = {};
    }
}

std::optional<Vector2> TouchDetector::GetWindowDisplacement(const TouchInstance& touch) const {
    constexpr double kVelocityWindow = 1.0 / 60, kMaxVelocityWindow = 1.0 / 30;
    if (touch.TouchID < 0 || touch.TouchID >= kMaxFingers) return std::nullopt;
    const Ring& ring = _rings[touch.TouchID];
    const Vector2 now = touch.CurrentPosition;
    const double start = touch.LastProcessedTime - kVelocityWindow;
    // Look for the latest sample at or before the start of the window, newest first.
    for (int k = 0; k < ring.Count; ++k) {
        const TouchSample& before = ring.FromNewest(k);
        if (before.Time > start) continue;
        if (k == 0) return now - before.Position;
        // A resting finger sends no samples, so assume that it started to move shortly before the
        // next one.
        const TouchSample& after = ring.FromNewest(k - 1);
        // Here before.Time <= start < after.Time, so share lies from 0 to below 1. For samples 0.5
        // s and 30 pixels apart, the later being the current one, span is 1/30 s, share is 0.5 and
        // the result is 15 pixels.
        const double span = std::min(after.Time - before.Time, kMaxVelocityWindow);
        const double share = span > 0 ? (start - (after.Time - span)) / span : 0;
        return now - engine::Lerp(before.Position, after.Position, static_cast<float>(share));
    }
    // Many samples in a short time: use the average speed over all of them.
    if (ring.Count < kSamplesPerFinger) return std::nullopt;
    const TouchSample& oldest = ring.FromNewest(kSamplesPerFinger - 1);
    const double span = touch.LastProcessedTime - oldest.Time;
    if (span <= 0) return std::nullopt;
    // If 16 samples span 0.008 s and 20 pixels, this gives 20 * (1/60) / 0.008, or about 42
    // pixels.
    return (now - oldest.Position) * static_cast<float>(kVelocityWindow / span);
}

std::string TouchDetector::GetDebugString() const {
    std::string text = "TOUCH COUNT: " + std::to_string(_activeTouches.size()) + "\n";
    for (const TouchInstance& touch : _activeTouches) {
        const char* const phase = touch.IsLifted   ? "Ended"
                                  : touch.HasMoved ? "Moved"
                                                   : "Stationary";
        const bool hasRing = touch.TouchID >= 0 && touch.TouchID < kMaxFingers;
        const Ring ring = hasRing ? _rings[touch.TouchID] : Ring();
        // The rate counts the intervals between samples: 16 samples over 0.125 s give 15 / 0.125 =
        // 120 Hz.
        const double span =
            ring.Count > 1 ? ring.FromNewest(0).Time - ring.FromNewest(ring.Count - 1).Time : 0;
        text +=
            base::CompositeFormat("{0} {1:0.00} {2} {3} {4} samples @ {5:0.0}Hz\n", touch.TouchID,
                                  touch.LastProcessedTime, phase, touch.Completed, ring.Count,
                                  span > 0 ? (ring.Count - 1) / span : 0);
    }
    return text;
}

}  // namespace fight
