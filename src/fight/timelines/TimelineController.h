#pragma once

#include <map>
#include <memory>

#include "engine/assets/AssetHandle.h"
#include "engine/assets/ReadAsset.h"
#include "engine/core/DataAsset.h"
#include "fight/core/TimelineEvent.h"
#include "fight/timelines/TimelinePlayer.h"
#include "render/pipeline/MxRenderingLayerMask.h"

namespace fight {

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

/// Timelines that several have.
class VfxTimelineEvents final : public engine::DataAsset {
public:
    std::vector<TimelineEvent> Events;
    OBJECT_FIELDS(VfxTimelineEvents, DataAsset, Events)
};

/// Other templates for some of the names that the controller on the same node has.
class TimelineControllerOverrideComponent final : public engine::Component {
public:
    struct EventOverride {
        std::string EventName, PlayerAsset;
        FIELDS(EventOverride, EventName, PlayerAsset)
    };
    std::vector<EventOverride> EventOverrides;
    OBJECT_FIELDS(TimelineControllerOverrideComponent, Component, EventOverrides)
};

/// Plays timelines by the names of their events: one component on each node that shows any. What
/// the `AudioController` beside it has under the same name sounds with them, as one run. All
/// players are made by `Init`; a new run that finds none free takes the place of the oldest. Main
/// thread only.
class TimelineController final : public engine::Component {
public:
    std::vector<TimelineEvent> Events;
    engine::Ref<VfxTimelineEvents> VfxEvents;
    OBJECT_FIELDS(TimelineController, Component, Events, VfxEvents)

    struct PlayOptions {
        float StartTime = 0;
        bool IsMirrored = false;
        std::optional<TimelinePlayerTransformParameters> Transform;
        TimelineBindingTable Bindings;
        bool UpdateImmediately = false;
        bool EvenIfHidden = false;  ///< otherwise it waits until its target shows
        int Tag = 0;                ///< for `StopAll`
        bool IgnoreSpeedModifier = false;
        std::optional<TimelineWrapMode> WrapModeOverride;
        std::function<void(TimelinePlayer&)> OnStarted, OnStopped;
    };

    /// Called for each marker that its character's timelines come to, with the seconds since then.
    std::function<void(const VfxTimelineMarker&, float)> OnMarker;

    /// Whether `Init` has nothing of its own to wait for.
    bool IsLoaded() const;
    /// Makes the players of all its events, and of those that only `baseSet` has. Waits for what
    /// isn't loaded yet.
    void Init(TimelineController* baseSet);
    void DeInit();

    std::int32_t ControllerID() const { return _controllerID; }
    /// Whether there is something to be seen.
    bool HasEvent(std::string_view event) const { return _events.contains(event); }
    bool IsFullyIdle() const { return _activePlayers.empty(); }
    /// The marker by the names of its timeline, which needn't be its event's, and its own; null if
    /// there is none.
    const HitMarker* GetMarker(std::string_view timeline, std::string_view marker) const;

    /// Plays an event for `target`, whose run it becomes; no id for an event that it doesn't have.
    TimelineInstanceID Play(TimelineController& target, std::string_view event,
                            const PlayOptions& options);
    TimelineInstanceID Play(std::string_view event, const PlayOptions& options) {
        return Play(*this, event, options);
    }

    // Of its own runs. By an event's name: of the oldest one.
    void Stop(std::string_view event);
    bool Stop(TimelineInstanceID run);
    /// Lets what is on its way end, for two seconds at most.
    void Interrupt(std::string_view event);
    bool Interrupt(TimelineInstanceID run);
    void StopAll();
    void StopAll(int tag);
    /// Pauses the runs that loop until `UnpauseAll`; the others end.
    void PauseAll();
    void UnpauseAll();
    void SetPlaybackSpeed(float speed);
    void SetActivePlayerTime(std::string_view event, float seconds);
    /// Lets only the caller move the run's time from now on.
    bool SetManualUpdateMode(TimelineInstanceID run, bool enabled);
    bool SetNormalizedTimeAndEvaluate(TimelineInstanceID run, float share);

    /// Its character has joined a side: from now on its effects are drawn with him.
    void OnAddedToTeamSide(render::MxFighterRenderingLayerIndex fighter) {
        InitGraphicsObjectTemplates(fighter);
    }
    /// The same for a character who stands in no fight.
    void InitGraphicsObjectTemplates(render::MxFighterRenderingLayerIndex fighter);
    /// Hits lie over all fighters, all else on its own.
    static render::MxFighterRenderingLayerIndex GetDefaultRenderingLayer(
        std::string_view event, render::MxFighterRenderingLayerIndex fighter);

    /// Whether timelines show anything, for all controllers and for good: a developer's switch.
    static bool GetGlobalDiagnosticParticleSystemRenderersEnabled();
    static void SetGlobalDiagnosticParticleSystemRenderersEnabled(bool enabled);
    /// Appends a line for each run.
    void GetDebugString(std::string& text) const;

    /// Appends the players that rest.
    void CollectPooledPlayerRoots(std::vector<engine::Node*>& roots) const;

    /// Gives the players of ended runs back to their pools.
    void LateUpdateController();

    void OnCreate() override;
    void OnDestroy() override;

private:
    /// An event's players.
    struct RuntimeEvent {
        std::string Name;
        const TimelineDirector* Template = nullptr;
        engine::Ref<engine::Node> Home;                             // of players that are idle
        std::vector<engine::Ref<TimelinePlayer>> Inactive, Active;  // oldest first

        TimelinePlayer* Take();
        void Release(TimelinePlayer& player);
    };
    using RuntimeEvents = std::map<std::string, std::shared_ptr<RuntimeEvent>, std::less<>>;
    /// A part of a run: what is seen, or what is heard with it.
    struct ActivePlayer {
        TimelineInstanceID Run;
        std::shared_ptr<RuntimeEvent> Event;
        engine::Ref<TimelinePlayer> Player;
        int Tag = 0;
        bool IgnoreSpeedModifier = false;
        bool Accompanies = false;  ///< ends with the part that is seen

        /// Whether the run still has its player, which may have been taken for another run.
        bool IsLive() const { return Player && Player->Run() == Run; }
    };
    struct LoadedEvent {
        TimelineEvent Event;
        engine::AssetHandle<engine::NodeAsset> Template;
    };

    void AddEvents(std::vector<LoadedEvent>& events, RuntimeEvents& into);
    bool Play(TimelineController& target, const RuntimeEvents& events, std::string_view event,
              TimelineInstanceID run, const PlayOptions& options);
    void SetDiagnosticParticleSystemRenderersEnabled(bool enabled);
    void Place(TimelinePlayer& player, const TimelineController& target,
               const PlayOptions& options) const;
    /// None where it doesn't run.
    TimelineInstanceID Find(std::string_view event) const;
    /// The part by which the run is judged: the one that is seen, if there is one.
    const TimelinePlayer* LeaderOf(TimelineInstanceID run) const;
    /// Does it to all parts of a run; false where there is none.
    template <class F>
    bool ForEachPart(TimelineInstanceID run, F&& act);

    std::vector<LoadedEvent> _loaded, _loadedSounds;  // in the order in which they count
    RuntimeEvents _events, _sounds;
    std::vector<ActivePlayer> _activePlayers;  // oldest first; of one run, what is seen
    engine::Ref<engine::Node> _moves;          // above all idle players
    std::int32_t _controllerID = 0;
    float _speed = 1;
};

}  // namespace fight
