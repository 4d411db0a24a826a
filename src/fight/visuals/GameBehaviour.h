#pragma once

#include "base/Observable.h"
#include "engine/core/SceneBehaviourWithSubscriptions.h"
#include "fight/core/Frames.h"
#include "fight/figures/StickyAttachmentSettings.h"
#include "fight/visuals/RenderingPriorityManager.h"

namespace simulation {
class MapCustomData;
}

namespace fight {

class TimelineController;
class VisualEntityManager;
class VisualFighter;
class VisualMap;
class VisualTeam;
class VisualTeamManager;

/// Contains the path of the simulation's map for an arena. Belongs to the arena's scene.
class MapData : public engine::Component {
public:
    std::string Asset;
    OBJECT_FIELDS(MapData, Component, Asset)
};

/// The root of a fight's scene, through which the parts of a fight find each other. It lives as
/// long as the scene. It announces what happens in the fight, and subscribers decide what that
/// means for the rest of the game.
///
/// The static functions return null if there is no fight or no such object in it.
class GameBehaviour final : public engine::SceneBehaviourWithSubscriptions {
public:
    engine::Ref<StickyAttachmentSettings> StickyAttachments;
    OBJECT_FIELDS(GameBehaviour, Component, StickyAttachments)

    static GameBehaviour* Instance();

    VisualTeamManager* TeamManager() const { return _visualTeamManager.Get(); }
    VisualEntityManager* EntityManager() const { return _visualEntityManager.Get(); }
    /// Returns the controller of the timelines that all fighters share.
    TimelineController* GlobalHitTimelinesLib() const { return _globalHitTimelinesLib.Get(); }

    /// Returns the manager of the order in which fighters are drawn.
    fight::RenderingPriorityManager& RenderingPriority() { return _renderingPriority; }

    /// Returns true once both teams are shown and follow the match.
    bool IsReady() const { return _isReady; }
    /// Raised just before `IsReady` becomes true, which is the time to pass the teams to the HUD.
    const base::Observable<base::Unit>& ReadyingUp() const { return _readyingUp; }

    static VisualTeam* GetLeftTeam();
    static VisualTeam* GetRightTeam();
    static std::uint32_t GetLeftTeamId();   ///< 0 without a team
    static std::uint32_t GetRightTeamId();  ///< 1 without a team
    static VisualTeam* GetTeam(EntityRef team);
    static VisualFighter* GetFighter(EntityRef entity);
    /// Returns the fighter on the field of the left team.
    static VisualFighter* GetLeftTeamMainFighter();
    static VisualFighter* GetRightTeamMainFighter();
    static VisualFighter* GetMainFighterForTeam(EntityRef team);
    static VisualFighter* GetTeammate(const VisualFighter& fighter);
    /// Returns the fighter on the field of the opposing team.
    static VisualFighter* GetOpponent(EntityRef entity);
    static VisualMap* GetCurrentMap();
    static const simulation::MapCustomData* GetCurrentMapData();

    void OnCreate() override;
    void Dispose() override;

private:
    void OnTeamsChanged();
    engine::Routine ReadyUp();

    fight::RenderingPriorityManager _renderingPriority;
    engine::Ref<VisualTeamManager> _visualTeamManager;
    engine::Ref<VisualEntityManager> _visualEntityManager;
    engine::Ref<TimelineController> _globalHitTimelinesLib;
    base::Subject<base::Unit> _readyingUp;
    bool _areTeamsThere = false;
    bool _isReady = false;
};

}  // namespace fight
