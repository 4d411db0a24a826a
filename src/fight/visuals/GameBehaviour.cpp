/*
 * Ties the teams, fighters and map of a fight together and decides when the match can be shown.
 * `OnCreate` finds the managers on its own node, subscribes to both team slots and publishes the
 * object as `instance`, on which the static lookups rely. When both teams are there,
 * `OnTeamsChanged` starts `ReadyUp`, which prepares them, tells the subscribers and then sets
 * `_isReady`.
 */
#include "fight/visuals/GameBehaviour.h"

#include "fight/timelines/TimelineController.h"
#include "fight/visuals/VisualEntityManager.h"
#include "fight/visuals/VisualFighter.h"
#include "fight/visuals/VisualMap.h"
#include "fight/visuals/VisualTeam.h"
#include "fight/visuals/VisualTeamManager.h"

namespace fight {
namespace {

engine::Ref<GameBehaviour> instance;

// Accepts null, so the lookups below can pass on a missing team without checking it.
VisualFighter* MainOf(const VisualTeam* team) { return team ? team->GetMainEntity() : nullptr; }

}  // namespace

GameBehaviour* GameBehaviour::Instance() { return instance.Get(); }

void GameBehaviour::OnCreate() {
    _visualTeamManager = SceneNode().GetComponent<VisualTeamManager>();
    _visualEntityManager = SceneNode().GetComponent<VisualEntityManager>();
    _globalHitTimelinesLib = SceneNode().GetComponent<TimelineController>();
    if (VisualTeamManager* const teams = TeamManager()) {
        for (const auto* side : {&teams->LeftTeamAsObservable(), &teams->RightTeamAsObservable()}) {
            Subs.Add(side->Subscribe([this] { OnTeamsChanged(); }));
        }
    }
    instance = this;
}

void GameBehaviour::Dispose() {
    SceneBehaviourWithSubscriptions::Dispose();
    // Another instance may have taken over by now, and it must stay registered.
    if (instance == this) instance = nullptr;
}

void GameBehaviour::OnTeamsChanged() {
    const bool areThere = GetLeftTeam() && GetRightTeam();
    // Only a switch between "both there" and "not both there" matters. The first team to arrive
    // changes nothing, the second one starts the preparation, and the loss of either one revokes
    // it.
    if (std::exchange(_areTeamsThere, areThere) == areThere) return;
    _isReady = false;
    // Stops a `ReadyUp` that is still waiting, which would otherwise go on with a team that is
    // gone.
    StopAllRoutines();
    if (areThere) StartRoutine(ReadyUp());
}

engine::Routine GameBehaviour::ReadyUp() {
    // The routine pauses once before it touches the teams. It uses them without null checks
    // afterwards, relying on `OnTeamsChanged` to stop it if one disappears.
    co_yield nullptr;
    for (VisualTeam* const team : {GetLeftTeam(), GetRightTeam()}) {
        team->OnMatchStart();
        for (VisualEntityBase* const entity : team->Entities()) {
            if (auto* const fighter = dynamic_cast<VisualFighter*>(entity)) fighter->OnMatchStart();
        }
    }
    // Subscribers run while `IsReady` is still false, but after the teams and fighters have had
    // their `OnMatchStart`.
    _readyingUp.OnNext({});
    _isReady = true;
}

VisualTeam* GameBehaviour::GetLeftTeam() {
    return instance && instance->TeamManager() ? instance->TeamManager()->LeftTeam() : nullptr;
}

VisualTeam* GameBehaviour::GetRightTeam() {
    return instance && instance->TeamManager() ? instance->TeamManager()->RightTeam() : nullptr;
}

std::uint32_t GameBehaviour::GetLeftTeamId() {
    const VisualTeam* const team = GetLeftTeam();
    // The fallbacks of the two sides differ, 0 here and 1 on the right, so the IDs stay distinct
    // when both teams are missing.
    return team ? team->ID() : 0;
}

std::uint32_t GameBehaviour::GetRightTeamId() {
    const VisualTeam* const team = GetRightTeam();
    return team ? team->ID() : 1;
}

VisualTeam* GameBehaviour::GetTeam(EntityRef team) {
    return instance && instance->EntityManager()
               ? instance->EntityManager()->GetVisualEntity<VisualTeam>(team)
               : nullptr;
}

VisualFighter* GameBehaviour::GetFighter(EntityRef entity) {
    return instance && instance->EntityManager()
               ? instance->EntityManager()->GetVisualEntity<VisualFighter>(entity)
               : nullptr;
}

VisualFighter* GameBehaviour::GetLeftTeamMainFighter() { return MainOf(GetLeftTeam()); }
VisualFighter* GameBehaviour::GetRightTeamMainFighter() { return MainOf(GetRightTeam()); }
VisualFighter* GameBehaviour::GetMainFighterForTeam(EntityRef team) {
    return MainOf(GetTeam(team));
}

VisualFighter* GameBehaviour::GetTeammate(const VisualFighter& fighter) {
    const VisualTeam* const team = GetTeam(fighter.TeamEntityRef());
    if (!team) return nullptr;
    // A team's entities needn't be fighters, so others are skipped. The first fighter that isn't
    // the given one is returned.
    for (VisualEntityBase* const entity : team->Entities()) {
        auto* const other = dynamic_cast<VisualFighter*>(entity);
        if (other && other != &fighter) return other;
    }
    return nullptr;
}

VisualFighter* GameBehaviour::GetOpponent(EntityRef entity) {
    const VisualFighter* const fighter = GetFighter(entity);
    const VisualTeam *const left = GetLeftTeam(), *const right = GetRightTeam();
    if (!left || !right) return nullptr;
    // Only a fighter of the right team gets the left team's main fighter. Anything else, including
    // an entity that isn't a known fighter, gets the right team's.
    return MainOf(fighter && fighter->TeamEntityRef() == right->EntityRef() ? left : right);
}

VisualMap* GameBehaviour::GetCurrentMap() {
    return instance && instance->EntityManager()
               ? instance->EntityManager()->GetSingletonVisualEntity<VisualMap>()
               : nullptr;
}

const simulation::MapCustomData* GameBehaviour::GetCurrentMapData() {
    const VisualMap* const map = GetCurrentMap();
    return map ? map->MapData() : nullptr;
}

}  // namespace fight
