#pragma once

#include <functional>
#include <string>
#include <vector>

#include "fight/timelines/EffectClips.h"
#include "fight/timelines/TimelineMarkers.h"

namespace fight {

/// What a timeline does when it reaches its end: hold the last moment, start over, or stop.
enum class TimelineWrapMode { Hold, Loop, None };
ENUM_NAMES(TimelineWrapMode, Hold, Loop, None)

/// A timeline: its clips, its markers and its current time. What it shows depends only on that
/// time. The name of the timeline is that of its node.
class TimelineDirector final : public engine::Component {
public:
    float Duration = 0;
    TimelineWrapMode WrapMode = TimelineWrapMode::None;
    std::vector<ShowTrack> Shows;
    std::vector<ClipTrack> Clips;
    std::vector<std::unique_ptr<TimelineClip>> Tracks;  ///< clips of any other kind
    std::vector<HitMarker> HitMarkers;
    std::vector<VfxTimelineMarker> VfxMarkers;
    OBJECT_FIELDS(TimelineDirector, Component, Duration, WrapMode, Shows, Clips, Tracks, HitMarkers,
                  VfxMarkers)

    /// Called for each marker that the timeline reaches, with the time since the marker in seconds.
    /// Markers that are reached far too late are skipped.
    std::function<void(const VfxTimelineMarker&, float)> OnMarker;
    std::function<void()> OnStopped;

    /// Sets the nodes that the tracks control from now on.
    void SetBindings(const TimelineBindingTable& bindings, engine::Node* character);
    /// Plays the timeline from its current time.
    void Play();
    /// Stops the timeline and removes everything that it shows.
    void Stop();
    /// Starts no more clips and releases the actors, but lets visible effects play to their end.
    void Interrupt() { _isInterrupted = true; }
    bool IsPlaying() const { return _isPlaying; }
    /// Immediately shows the current time.
    void Evaluate();
    void Advance(float seconds);

    float Time() const { return _time; }
    void SetTime(float seconds) { _time = _evaluated = seconds; }
    void SetSpeed(float speed) { _speed = speed; }
    void SetWrapMode(TimelineWrapMode mode) { _wrapMode = mode; }
    TimelineWrapMode CurrentWrapMode() const { return _wrapMode; }
    /// While enabled, only `SetNormalizedTimeAndEvaluate` changes the time.
    void SetManualUpdateMode(bool enabled) { _isManual = enabled; }
    void SetNormalizedTimeAndEvaluate(float share);

    void OnCreate() override;

private:
    /// The clips of one kind with the same target.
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
    float _evaluated = 0;  // the time that is currently shown
    TimelineWrapMode _wrapMode = TimelineWrapMode::None;
    bool _isPlaying = false, _isManual = false, _isInterrupted = false;
};

}  // namespace fight
