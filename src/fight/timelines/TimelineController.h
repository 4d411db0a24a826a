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

/// Where to show a timeline. By default, it is shown at its target.
struct TimelinePlayerTransformParameters {
    engine::Ref<engine::Node> Parent;  ///< the node at whose position the timeline starts
    std::optional<engine::Vector3> ParentPositionOffsetOverride;
    engine::Vector3 PositionOffset;
    engine::Vector3 RotationOffset;                     ///< in degrees
    engine::Ref<engine::Node> OffsetRelativeTransform;  ///< the space of these offsets
    std::optional<engine::Vector3> LocalScaleOverride;
    bool Attach = false;  ///< whether the timeline moves with `OffsetRelativeTransform`
};

/// A list of timelines that several controllers share.
class VfxTimelineEvents final : public engine::DataAsset {
public:
    std::vector<TimelineEvent> Events;
    OBJECT_FIELDS(VfxTimelineEvents, DataAsset, Events)
};

/// Replaces the templates of some events of the controller on the same node.
class TimelineControllerOverrideComponent final : public engine::Component {
public:
    struct EventOverride {
        std::string EventName, PlayerAsset;
        FIELDS(EventOverride, EventName, PlayerAsset)
    };
    std::vector<EventOverride> EventOverrides;
    OBJECT_FIELDS(TimelineControllerOverrideComponent, Component, EventOverrides)
};

/// Plays timelines by the names of their events. Each node that shows timelines has one such
/// component. If the `AudioController` on the same node has an event of the same name, its sounds
/// play along as part of the same run. `Init` creates all players; if none is free, a new run takes
/// over the player of the oldest one. Main thread only.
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
        bool EvenIfHidden = false;  ///< otherwise the run waits until its target is visible
        int Tag = 0;                ///< for `StopAll`
        bool IgnoreSpeedModifier = false;
        std::optional<TimelineWrapMode> WrapModeOverride;
        std::function<void(TimelinePlayer&)> OnStarted, OnStopped;
    };

    /// Called for each marker that a timeline of this character reaches, with the time since the
    /// marker in seconds.
    std::function<void(const VfxTimelineMarker&, float)> OnMarker;

    /// Returns whether all templates of this controller are loaded, so that `Init` doesn't have to
    /// wait for them.
    bool IsLoaded() const;
    /// Creates the players of all its events, and of those that only `baseSet` has. Waits for
    /// templates that aren't loaded yet.
    void Init(TimelineController* baseSet);
    void DeInit();

    std::int32_t ControllerID() const { return _controllerID; }
    /// Returns whether the event has a visible timeline.
    bool HasEvent(std::string_view event) const { return _events.contains(event); }
    bool IsFullyIdle() const { return _activePlayers.empty(); }
    /// Returns a marker by its name and the name of its timeline, which can differ from that of the
    /// event. Returns null if there is no such marker.
    const HitMarker* GetMarker(std::string_view timeline, std::string_view marker) const;

    /// Plays an event for `target`, whose controller owns the run from then on. Returns an empty ID
    /// if there is no such event.
    TimelineInstanceID Play(TimelineController& target, std::string_view event,
                            const PlayOptions& options);
    TimelineInstanceID Play(std::string_view event, const PlayOptions& options) {
        return Play(*this, event, options);
    }

    // These act on the controller's own runs. An event's name selects its oldest run.
    void Stop(std::string_view event);
    bool Stop(TimelineInstanceID run);
    /// Lets visible effects end by themselves, for two seconds at most.
    void Interrupt(std::string_view event);
    bool Interrupt(TimelineInstanceID run);
    void StopAll();
    void StopAll(int tag);
    /// Pauses looping runs until `UnpauseAll` and stops all others.
    void PauseAll();
    void UnpauseAll();
    void SetPlaybackSpeed(float speed);
    /// Holds the event's oldest run at a time until the next call of `SetPlaybackSpeed`.
    void SetActivePlayerTime(std::string_view event, float seconds);
    /// While enabled, only `SetNormalizedTimeAndEvaluate` changes the time of the run.
    bool SetManualUpdateMode(TimelineInstanceID run, bool enabled);
    bool SetNormalizedTimeAndEvaluate(TimelineInstanceID run, float share);

    /// Called when the character has joined a side. From then on, his effects are drawn on his
    /// rendering layer.
    void OnAddedToTeamSide(render::MxFighterRenderingLayerIndex fighter) {
        InitGraphicsObjectTemplates(fighter);
    }
    /// Does the same for a character outside of fights.
    void InitGraphicsObjectTemplates(render::MxFighterRenderingLayerIndex fighter);
    /// Returns the rendering layer of an event. Hits are drawn in front of all fighters, everything
    /// else on the fighter's own layer.
    static render::MxFighterRenderingLayerIndex GetDefaultRenderingLayer(
        std::string_view event, render::MxFighterRenderingLayerIndex fighter);

    /// A developer setting that hides the effects of all controllers. It is saved permanently.
    static bool GetGlobalDiagnosticParticleSystemRenderersEnabled();
    static void SetGlobalDiagnosticParticleSystemRenderersEnabled(bool enabled);
    /// Appends a line for each run.
    void GetDebugString(std::string& text) const;

    /// Appends the root nodes of all idle players.
    void CollectPooledPlayerRoots(std::vector<engine::Node*>& roots) const;

    /// Returns the players of ended runs to their pools.
    void LateUpdateController();

    void OnCreate() override;
    void OnDestroy() override;

private:
    /// The players of an event.
    struct RuntimeEvent {
        std::string Name;
        const TimelineDirector* Template = nullptr;
        engine::Ref<engine::Node> Home;                             // parent of the idle players
        std::vector<engine::Ref<TimelinePlayer>> Inactive, Active;  // oldest first

        TimelinePlayer* Take();
        void Release(TimelinePlayer& player);
    };
    using RuntimeEvents = std::map<std::string, std::shared_ptr<RuntimeEvent>, std::less<>>;
    /// One part of a run: its visible timeline or the sounds that accompany it.
    struct ActivePlayer {
        TimelineInstanceID Run;
        std::shared_ptr<RuntimeEvent> Event;
        engine::Ref<TimelinePlayer> Player;
        int Tag = 0;
        bool IgnoreSpeedModifier = false;
        bool IsSound = false;
        bool Accompanies = false;  ///< a sound that ends together with the visible part

        /// Returns whether the run still has its player, which another run may have taken over.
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
    /// Returns an empty ID if the event isn't playing.
    TimelineInstanceID Find(std::string_view event) const;
    /// Returns the player of the run's visible part or, if there is none, of its sounds.
    const TimelinePlayer* LeaderOf(TimelineInstanceID run) const;
    /// Calls `act` for all parts of a run. Returns false if there are none.
    template <class F>
    bool ForEachPart(TimelineInstanceID run, F&& act);

    std::vector<LoadedEvent> _loaded, _loadedSounds;  // if names are repeated, the first one counts
    RuntimeEvents _events, _sounds;
    // Oldest first. The visible part of a run comes before its sounds.
    std::vector<ActivePlayer> _activePlayers;
    engine::Ref<engine::Node> _moves;  // parent of all players that aren't attached elsewhere
    std::int32_t _controllerID = 0;
    float _speed = 1;
};

}  // namespace fight
