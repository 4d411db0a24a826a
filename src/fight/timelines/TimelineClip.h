#pragma once

#include <memory>
#include <span>
#include <string>

#include "base/Fields.h"
#include "fight/timelines/TimelineBindings.h"

namespace fight {

/// Who plays in one run of a timeline.
struct TimelineRun {
    engine::Node* Owner = nullptr;  ///< the timeline's own node
    TimelineBindingTable Bindings;
    engine::Ref<engine::Node> Character;  ///< whom it is played for
};

class TimelineClip;
class TimelineMixer;

/// A kind of clip.
struct TimelineClipKind {
    std::string_view Name;
    float UsualLength;  ///< seconds
    std::unique_ptr<TimelineClip> (*Make)();
};

/// What a timeline does for a while. Each kind is a class with a row in `TimelineClips.cpp`. It is
/// asked for its clips' actors when they play: before, nobody may be there yet.
class TimelineClip {
public:
    virtual ~TimelineClip() = default;

    float From = 0;
    float To = 0;  ///< 0: its kind's usual length, or until the end where it has none
    /// Whom it is about, see `TimelineBindingTable`; empty for the character.
    std::string BindingId;
    /// A data flow of the simulation, by its path: it only plays while the character's isn't 0.
    std::string Condition;
    FIELDS(TimelineClip, From, To, BindingId, Condition)

    virtual const base::TypeInfo& Class() const = 0;
    /// Makes all kinds known to content.
    static void SetKinds(std::span<const TimelineClipKind> all);
    // Null for an unknown kind.
    static const TimelineClipKind* FindKind(std::string_view name);
    static std::unique_ptr<TimelineClip> Make(std::string_view className);

    bool IsPlaying() const { return _isPlaying; }
    float Time() const { return _time; }  ///< since its begin
    float Length() const { return _length; }
    float Share() const;  ///< 0 to 1
    /// Less than 1 while it overlaps with another one of its kind that is about the same.
    float Weight() const { return _weight; }

    /// What joins the clips of one kind that are about the same; null where each acts alone.
    virtual std::unique_ptr<TimelineMixer> CreateTrackMixer() const { return nullptr; }

protected:
    const TimelineRun& Run() const { return *_run; }
    template <class T>
    T* FindBound() const {
        return Run().Bindings.FindComponent<T>(BindingId, Run().Character.Get());
    }

    /// Called once the clip is there, before anything plays.
    virtual void OnCreate() {}
    /// The timeline begins, or begins anew.
    virtual void OnGraphStart() {}
    virtual void OnBehaviourPlay() {}
    /// Called in each frame while the clip plays.
    virtual void ProcessFrame() {}
    virtual void OnBehaviourPause() {}
    /// The timeline is over, and nothing of it is left.
    virtual void OnGraphStop() {}
    /// Whether the clip of an interrupted timeline is shown to its end.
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

/// Joins what several clips want of one actor.
class TimelineMixer {
public:
    virtual ~TimelineMixer() = default;
    /// In each frame, with those that play, in the order of the timeline; there may be none.
    virtual void ProcessFrame(std::span<TimelineClip* const> playing) = 0;
};

}  // namespace fight
