#pragma once

#include <optional>

#include "fight/timelines/SwipeController.h"
#include "fight/timelines/TimelineDirector.h"

namespace fight {

/// An instance of a timeline's template that is used for one run after another. It belongs to the
/// template's root node, like the director. `TimelineController` creates it and keeps it in pools.
class TimelinePlayer final : public engine::Component {
public:
    engine::Vector3 RotationOffset;  ///< in degrees; used if the timeline is shown at its target
    /// Whether to mirror the timeline for a mirrored character.
    bool CopyCharacterNegativeScale = false;
    bool Follows = false;              ///< whether the timeline moves with its character
    bool StaysOnFloor = false;         ///< stays on the floor while the character is in the air
    float OriginalCharacterScale = 1;  ///< scale of the character for which the trails were made
    OBJECT_FIELDS(TimelinePlayer, Component, RotationOffset, CopyCharacterNegativeScale, Follows,
                  StaysOnFloor, OriginalCharacterScale)

    static const std::vector<TimelinePlayer*>& All();

    struct Start {
        TimelineInstanceID Run;
        float Time = 0;
        bool Paused = false;
        bool ShowsAtOnce = false;
        std::optional<TimelineWrapMode> WrapMode;
        std::function<void(TimelinePlayer&)> OnStopped;
    };
    void Play(Start start);
    /// Stops after `transitionTime` seconds, or immediately by default. Calls `OnStopped` once for
    /// each run.
    void Stop(float transitionTime = 0);
    /// Lets visible effects end by themselves, for two seconds at most.
    void Interrupt();
    bool IsPlaying() const { return _isPlaying; }
    bool IsLooping() const { return _director->CurrentWrapMode() == TimelineWrapMode::Loop; }
    /// Returns an empty ID while the player is idle.
    TimelineInstanceID Run() const { return _run; }

    bool IsMirrored = false;
    engine::Vector3 GetRotationOffset() const;

    void BindExternalObjects(engine::Node& character, const TimelineBindingTable& bindings);
    engine::Node* Character() const { return _character.Get(); }
    /// Returns null if the template has no director and can't be played.
    TimelineDirector* Director() const { return _director.Get(); }

    void DoUpdate(float seconds);

    void OnCreate() override;
    /// If the node is activated again during a run, the run starts over.
    void OnEnable() override;
    void OnDisable() override;

private:
    void End();

    engine::Ref<TimelineDirector> _director;
    std::vector<SwipeController*> _swipes;  // valid as long as the component's node exists
    engine::Ref<engine::Node> _character;
    TimelineInstanceID _run;
    std::function<void(TimelinePlayer&)> _onStopped;
    float _stopsIn = 0;  // seconds until the player stops; 0 if no stop is scheduled
    bool _isPlaying = false;
};

}  // namespace fight
