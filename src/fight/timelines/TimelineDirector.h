#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/animation/Animator.h"
#include "engine/core/Node.h"
#include "fight/effects/VFXSampler.h"
#include "fight/timelines/TimelineBindings.h"
#include "fight/timelines/TimelineMarkers.h"

namespace fight {

/// What a timeline does at its end: stay there, begin anew, or be over.
enum class TimelineWrapMode { Hold, Loop, None };
ENUM_NAMES(TimelineWrapMode, Hold, Loop, None)

/// A timeline: tracks and markers, and the time at which it is. What it shows follows from that
/// time alone. Its node's name is the timeline's.
class TimelineDirector final : public engine::Component {
public:
    /// Shows a node below its own, whose effects go through their time meanwhile.
    struct ShowTrack {
        std::string Node;  ///< its path
        float From = 0;
        float To = 0;  ///< 0: until the end
        std::uint32_t Seed = 1;
        FIELDS(ShowTrack, Node, From, To, Seed)
    };
    /// Lets somebody play a clip, above all else that he does.
    struct ClipTrack {
        std::string BindingId = "MainActor", Clip;
        float From = 0;
        float To = 0;        ///< 0: until the end
        float ClipTime = 0;  ///< of the clip when it begins
        FIELDS(ClipTrack, BindingId, Clip, From, To, ClipTime)
    };

    float Duration = 0;
    TimelineWrapMode WrapMode = TimelineWrapMode::None;
    std::vector<ShowTrack> Shows;
    std::vector<ClipTrack> Clips;
    std::vector<HitMarker> HitMarkers;
    std::vector<VfxTimelineMarker> VfxMarkers;
    OBJECT_FIELDS(TimelineDirector, Component, Duration, WrapMode, Shows, Clips, HitMarkers,
                  VfxMarkers)

    /// Called for each marker that it comes to, with the seconds since then. Those that it passes
    /// far too late are left out.
    std::function<void(const VfxTimelineMarker&, float)> OnMarker;
    std::function<void()> OnStopped;

    /// Whom the tracks move from now on.
    void SetBindings(const TimelineBindingTable& bindings, engine::Node* character);
    /// From its present time on.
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
    void SetTime(float seconds) { _time = seconds; }
    void SetSpeed(float speed) { _speed = speed; }
    void SetWrapMode(TimelineWrapMode mode) { _wrapMode = mode; }
    TimelineWrapMode CurrentWrapMode() const { return _wrapMode; }
    /// While it is on, only `SetNormalizedTimeAndEvaluate` moves it.
    void SetManualUpdateMode(bool enabled) { _isManual = enabled; }
    void SetNormalizedTimeAndEvaluate(float share);

    void OnCreate() override;

private:
    struct Show {
        engine::Ref<engine::Node> Node;
        std::vector<IVFXSampler*> Samplers;  // they live as long as the node
        float Time = -1;                     // since its begin; negative while it doesn't show
    };
    struct Clip {
        engine::Ref<engine::Animator> Animator;
        engine::Animator::ClipId Id = 0;  // 0 while it doesn't play
    };

    bool Contains(float from, float to) const;
    void Evaluate(const ShowTrack& track, Show& show);
    void Evaluate(const ClipTrack& track, Clip& clip);
    void PassMarkers();

    std::vector<Show> _shows;
    std::vector<Clip> _clips;
    size_t _nextMarker = 0;
    float _time = 0, _speed = 1;
    TimelineWrapMode _wrapMode = TimelineWrapMode::None;
    bool _isPlaying = false, _isManual = false, _isInterrupted = false;
};

}  // namespace fight
