#pragma once

#include <functional>
#include <string>
#include <vector>

#include "fight/timelines/EffectClips.h"
#include "fight/timelines/TimelineMarkers.h"

namespace fight {

/// What a timeline does at its end: stay there, begin anew, or be over.
enum class TimelineWrapMode { Hold, Loop, None };
ENUM_NAMES(TimelineWrapMode, Hold, Loop, None)

/// A timeline: clips and markers, and the time at which it is. What it shows follows from that
/// time alone. Its node's name is the timeline's.
class TimelineDirector final : public engine::Component {
public:
    float Duration = 0;
    TimelineWrapMode WrapMode = TimelineWrapMode::None;
    std::vector<ShowTrack> Shows;
    std::vector<ClipTrack> Clips;
    std::vector<std::unique_ptr<TimelineClip>> Tracks;  ///< of all kinds
    std::vector<HitMarker> HitMarkers;
    std::vector<VfxTimelineMarker> VfxMarkers;
    OBJECT_FIELDS(TimelineDirector, Component, Duration, WrapMode, Shows, Clips, Tracks, HitMarkers,
                  VfxMarkers)

    /// Called for each marker that it comes to, with the seconds since then. Those that it passes
    /// far too late are left out.
    std::function<void(const VfxTimelineMarker&, float)> OnMarker;
    std::function<void()> OnStopped;

    /// Whom the tracks move from now on.
    void SetBindings(const TimelineBindingTable& bindings, engine::Node* character);
    /// Plays the timeline from its present time on.
    void Play();
    /// Takes away all that it shows.
    void Stop();
    /// Nothing new begins from now on, nobody is moved any more; what shows goes on to its end.
    void Interrupt() { _isInterrupted = true; }
    bool IsPlaying() const { return _isPlaying; }
    /// Shows its present time now.
    void Evaluate();
    void Advance(float seconds);

    float Time() const { return _time; }
    void SetTime(float seconds) { _time = _evaluated = seconds; }
    void SetSpeed(float speed) { _speed = speed; }
    void SetWrapMode(TimelineWrapMode mode) { _wrapMode = mode; }
    TimelineWrapMode CurrentWrapMode() const { return _wrapMode; }
    /// While it is on, only `SetNormalizedTimeAndEvaluate` moves it.
    void SetManualUpdateMode(bool enabled) { _isManual = enabled; }
    void SetNormalizedTimeAndEvaluate(float share);

    void OnCreate() override;

private:
    /// Of one kind, about the same.
    struct Mixed {
        std::unique_ptr<TimelineMixer> Mixer;
        std::vector<TimelineClip*> Clips, Playing;
    };

    void Add(TimelineClip& clip);
    void Blend();
    void Evaluate(TimelineClip& clip);
    static void End(TimelineClip& clip);
    /// Called before the first frame, and when the timeline loops.
    void Begin();
    void PassMarkers();

    TimelineRun _run;
    std::vector<TimelineClip*> _clips;
    std::vector<Mixed> _mixed;
    size_t _nextMarker = 0;
    float _time = 0, _speed = 1;
    float _evaluated = 0;  // the time that shows
    TimelineWrapMode _wrapMode = TimelineWrapMode::None;
    bool _isPlaying = false, _isManual = false, _isInterrupted = false;
};

}  // namespace fight
