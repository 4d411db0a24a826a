#pragma once

#include <memory>
#include <span>
#include <string>

#include "base/Fields.h"
#include "fight/timelines/TimelineBindings.h"

namespace fight {

/// The participants in a run of a timeline.
struct TimelineRun {
    engine::Node* Owner = nullptr;  ///< the timeline's own node
    TimelineBindingTable Bindings;
    engine::Ref<engine::Node> Character;  ///< the character for whom the timeline plays
};

class TimelineClip;
class TimelineMixer;

/// Describes a kind of clip.
struct TimelineClipKind {
    std::string_view Name;
    float UsualLength;  ///< default length in seconds
    std::unique_ptr<TimelineClip> (*Make)();
};

/// Something that a timeline does for a period of time. Each kind of clip is a class with a row in
/// `TimelineClips.cpp`. A clip looks up its targets only when it plays, since they may not exist
/// before.
class TimelineClip {
public:
    virtual ~TimelineClip() = default;

    float From = 0;
    /// 0 for the default length of its kind, or for the end of the timeline if the kind has none
    float To = 0;
    /// The target of the clip, see `TimelineBindingTable`. Empty for the character.
    std::string BindingId;
    /// Path of a data flow. The clip plays only while the character's value of it isn't 0.
    std::string Condition;
    FIELDS(TimelineClip, From, To, BindingId, Condition)

    virtual const base::TypeInfo& Class() const = 0;
    /// Registers the kinds of clips that content can use.
    static void SetKinds(std::span<const TimelineClipKind> all);
    // These return null for an unknown kind.
    static const TimelineClipKind* FindKind(std::string_view name);
    static std::unique_ptr<TimelineClip> Make(std::string_view className);

    bool IsPlaying() const { return _isPlaying; }
    float Time() const { return _time; }  ///< since the clip began
    float Length() const { return _length; }
    float Share() const;  ///< 0 to 1
    /// Less than 1 while the clip overlaps with another one of the same kind and target.
    float Weight() const { return _weight; }

    /// Creates an object that combines the clips of this kind with the same target. Returns null if
    /// each clip acts on its own.
    virtual std::unique_ptr<TimelineMixer> CreateTrackMixer() const { return nullptr; }

protected:
    const TimelineRun& Run() const { return *_run; }
    template <class T>
    T* FindBound() const {
        return Run().Bindings.FindComponent<T>(BindingId, Run().Character.Get());
    }

    /// Called once after the clip has been loaded, before anything plays.
    virtual void OnCreate() {}
    /// Called when the timeline starts or starts over.
    virtual void OnGraphStart() {}
    virtual void OnBehaviourPlay() {}
    /// Called in each frame while the clip plays.
    virtual void ProcessFrame() {}
    virtual void OnBehaviourPause() {}
    /// Called when the timeline has ended. Nothing of the clip may remain visible.
    virtual void OnGraphStop() {}
    /// Returns whether the clip plays to its end even if the timeline is interrupted.
    virtual bool OutlastsInterrupt() const { return false; }

private:
    friend class TimelineDirector;

    bool MeetsCondition();

    const TimelineRun* _run = nullptr;
    float _time = 0, _length = 0, _weight = 1;
    float _end = 0;                     // in the timeline's time
    float _blendIn = 0, _blendOut = 0;  // seconds
    bool _isPlaying = false;
};

/// Combines the effects of several clips on the same target.
class TimelineMixer {
public:
    virtual ~TimelineMixer() = default;
    /// Called in each frame with the clips that are playing, in the order of the timeline. There
    /// may be none.
    virtual void ProcessFrame(std::span<TimelineClip* const> playing) = 0;
};

}  // namespace fight
