#pragma once

#include <optional>

#include "fight/timelines/SwipeController.h"
#include "fight/timelines/TimelineDirector.h"

namespace fight {

/// One copy of a timeline's template, with its runs one after the other. It stands on the
/// template's root, beside the director; `TimelineController` makes it and keeps it in pools.
class TimelinePlayer final : public engine::Component {
public:
    engine::Vector3 RotationOffset;  ///< in degrees, when it stands where its target is
    /// What moves with a mirrored character is mirrored too.
    bool CopyCharacterNegativeScale = false;
    bool Follows = false;              ///< goes wherever its character goes
    bool StaysOnFloor = false;         ///< below one who is in the air
    float OriginalCharacterScale = 1;  ///< for which its swipes were made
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
    /// Stops after so many seconds, or at once. Tells `OnStopped`, once for each run.
    void Stop(float transitionTime = 0);
    /// Lets what shows end, for two seconds at most.
    void Interrupt();
    bool IsPlaying() const { return _isPlaying; }
    bool IsLooping() const { return _director->CurrentWrapMode() == TimelineWrapMode::Loop; }
    /// None while it is idle.
    TimelineInstanceID Run() const { return _run; }

    bool IsMirrored = false;
    engine::Vector3 GetRotationOffset() const;

    void BindExternalObjects(engine::Node& character, const TimelineBindingTable& bindings);
    engine::Node* Character() const { return _character.Get(); }
    /// Null where it can't play.
    TimelineDirector* Director() const { return _director.Get(); }

    void DoUpdate(float seconds);

    void OnCreate() override;
    /// A run begins anew when its node is active again.
    void OnEnable() override;
    void OnDisable() override;

private:
    void End();

    engine::Ref<TimelineDirector> _director;
    std::vector<SwipeController*> _swipes;  // they live as long as its node
    engine::Ref<engine::Node> _character;
    TimelineInstanceID _run;
    std::function<void(TimelinePlayer&)> _onStopped;
    float _stopsIn = 0;  // seconds; 0 unless it is about to stop
    bool _isPlaying = false;
};

}  // namespace fight
