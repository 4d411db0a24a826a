#pragma once

#include <functional>
#include <optional>

#include "engine/core/Component.h"
#include "engine/core/Math.h"
#include "fight/timelines/TimelineBindings.h"

namespace fight {

class TimelinePlayer;

/// What a timeline does at its end.
enum class TimelineWrapMode { Hold, Loop, None };

/// Where a timeline is shown. Without it: where its target is.
struct TimelinePlayerTransformParameters {
    engine::Ref<engine::Node> Parent;  ///< whose position it has when it begins
    std::optional<engine::Vector3> ParentPositionOffsetOverride;
    engine::Vector3 PositionOffset;
    engine::Vector3 RotationOffset;                     ///< in degrees
    engine::Ref<engine::Node> OffsetRelativeTransform;  ///< the space of these offsets
    std::optional<engine::Vector3> LocalScaleOverride;
    bool Attach = false;  ///< goes with `OffsetRelativeTransform`
};

/// Plays timelines by the names of their events: one component on each node that shows any. Main
/// thread only.
class TimelineController : public engine::Component {
public:
    struct PlayOptions {
        float StartTime = 0;
        bool IsMirrored = false;
        std::optional<TimelinePlayerTransformParameters> Transform;
        TimelineBindingTable Bindings;
        bool UpdateImmediately = false;
        int Tag = 0;  ///< for `StopAll`
        bool IgnoreSpeedModifier = false;
        std::optional<TimelineWrapMode> WrapModeOverride;
        std::function<void(TimelinePlayer&)> OnStarted, OnStopped;
    };

    /// Makes the players of all its events, and of those that only `baseSet` has.
    virtual void Init(TimelineController* baseSet) = 0;
    virtual void DeInit() = 0;

    /// For `target`, whose run it becomes; no id for an event that it doesn't have.
    virtual TimelineInstanceID Play(TimelineController& target, std::string_view event,
                                    const PlayOptions& options) = 0;
    TimelineInstanceID Play(std::string_view event, const PlayOptions& options) {
        return Play(*this, event, options);
    }

    // Of its own runs.
    virtual void Stop(std::string_view event) = 0;
    virtual bool Stop(TimelineInstanceID run) = 0;
    /// Lets what is on its way end, for two seconds at most.
    virtual bool Interrupt(TimelineInstanceID run) = 0;
    virtual void StopAll() = 0;
    virtual void StopAll(int tag) = 0;
    virtual void PauseAll() = 0;
    virtual void UnpauseAll() = 0;
    virtual void SetPlaybackSpeed(float speed) = 0;
    virtual void SetActivePlayerTime(std::string_view event, float seconds) = 0;
};

}  // namespace fight
