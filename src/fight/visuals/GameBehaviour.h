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

/// Stands in an arena's scene and names the simulation's map of it, by its path.
class MapData : public engine::Component {
public:
    std::string Asset;
    OBJECT_FIELDS(MapData, Component, Asset)
};

/// The root of a fight's scene, where everything in the fight finds everything else. It lives as
/// long as the scene, and tells what happens: what that means for the rest of the game is known to
/// those who listen.
///
/// The static look-ups answer null when there is no fight, or nobody like that in it.
class GameBehaviour final : public engine::SceneBehaviourWithSubscriptions {
public:
    engine::Ref<StickyAttachmentSettings> StickyAttachments;
    OBJECT_FIELDS(GameBehaviour, Component, StickyAttachments)

    static GameBehaviour* Instance();

    VisualTeamManager* TeamManager() const { return _visualTeamManager.Get(); }
    VisualEntityManager* EntityManager() const { return _visualEntityManager.Get(); }
    /// The timelines that all fighters have.
    TimelineController* GlobalHitTimelinesLib() const { return _globalHitTimelinesLib.Get(); }

    /// Who is drawn over whom.
    fight::RenderingPriorityManager& RenderingPriority() { return _renderingPriority; }

    /// Whether both teams are shown and have begun to follow the match.
    bool IsReady() const { return _isReady; }
    /// Just before that becomes true: the time to tell the interface of the teams.
    const base::Observable<base::Unit>& ReadyingUp() const { return _readyingUp; }

    static VisualTeam* GetLeftTeam();
    static VisualTeam* GetRightTeam();
    static std::uint32_t GetLeftTeamId();   ///< 0 without a team
    static std::uint32_t GetRightTeamId();  ///< 1 without a team
    static VisualTeam* GetTeam(EntityRef team);
    static VisualFighter* GetFighter(EntityRef entity);
    /// The left team's fighter who is on the field.
    static VisualFighter* GetLeftTeamMainFighter();
    static VisualFighter* GetRightTeamMainFighter();
    static VisualFighter* GetMainFighterForTeam(EntityRef team);
    static VisualFighter* GetTeammate(const VisualFighter& fighter);
    /// The one on the field on the other side.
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
