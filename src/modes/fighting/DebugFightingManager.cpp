/*
 * Forwards two kinds of debug requests to the service client, and resolves a mission's encounter
 * by driving the mission and fighting managers. Debug_AutoResolvedEncounter first waits for the
 * map and checks the node, then picks one of two paths. ResolveFight starts a fight and ends it at
 * once with the requested result, while ResolvePlain moves to the node, starts its encounter and
 * resolves it through the MissionManager. Either path stops early and returns the redirection if
 * the move led elsewhere. Failed checks surface as exceptions from the awaited task.
 */
#include "modes/fighting/DebugFightingManager.h"

#include <algorithm>

#include "base/Operators.h"
#include "heroes/roster/CharactersManager.h"
#include "missions/assets/missions/common/mission_map.pb.h"
#include "missions/services/missions/game/v1/mission.pb.h"
#include "missions/state/MissionManager.h"
#include "modes/fighting/FightResolveFromSetup.h"
#include "modes/fighting/FightingManager.h"
#include "platform/assets/Any.h"
#include "platform/core/Root.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"
#include "trov/services/fighting/common/v1/fighting.pb.h"
#include "trov/services/fighting/diagnostic/fighting.pb.h"

namespace modes {

using namespace trov::services::fighting::diagnostic;
using missions::MissionManager;
using missions::services::missions::common::v1::RESOLVE_STATE_FAILED;
using missions::services::missions::common::v1::RESOLVE_STATE_SUCCESS;
using missions::services::missions::game::v1::EncounterOpResponse;

namespace {

DebugAutoResolveEncounterResponse Resolved(bool success) {
    DebugAutoResolveEncounterResponse response;
    response.set_resolve_state(success ? RESOLVE_STATE_SUCCESS : RESOLVE_STATE_FAILED);
    return response;
}

/// Returns nothing if the player has reached the requested node.
std::optional<DebugAutoResolveEncounterResponse> RedirectionIn(const EncounterOpResponse& reply) {
    using missions::services::missions::game::v1::MoveRedirected;
    // The reply carries a redirection as packed data. If unpacking gives nothing, the caller
    // carries on with the encounter.
    const auto redirected =
        zek::assets::proto2any::common::TryUnpack<MoveRedirected>(reply.move_executor_data());
    if (!redirected) return std::nullopt;
    DebugAutoResolveEncounterResponse response;
    response.mutable_move_redirected()->set_mission_id(redirected->mission_i_d());
    response.mutable_move_redirected()->set_node_id(redirected->to());
    return response;
}

}  // namespace

DebugFightingManager::DebugFightingManager(platform::Root& root)
    : Manager(root, "debugfighting"), _client{root.CallInvoker()} {}

base::Task<trov::services::fighting::common::v1::FightSetup> DebugFightingManager::Debug_StartFight(
    StartRequest request) {
    co_return co_await _client.DebugStartFight(std::move(request));
}

base::Task<DebugResolveFightResponse> DebugFightingManager::Debug_ResolveFight(
    ResolveRequest request, platform::CallOptions options) {
    co_return co_await _client.DebugResolveFight(std::move(request), options);
}

base::Task<DebugAutoResolveEncounterResponse> DebugFightingManager::Debug_AutoResolvedEncounter(
    AutoResolveRequest request) {
    const auto hold = Hold();
    const auto mission =
        Root().MustGetManagerOfType<MissionManager>().GetMission(request.mission_id());
    // The map is part of the mission's asset. Stop waiting after a while, because the asset may not
    // exist.
    const auto nothing = base::Timer(std::chrono::seconds(10)).Select([](auto) {
        return missions::MissionAssetPtr();
    });
    // The first value ends the wait: a loaded asset, or the timer's null after ten seconds.
    // WhereNotNull filters only the asset stream, so the timer's null still gets through. The
    // value itself is dropped, because the map is read from the mission afterwards.
    co_await base::FirstAsync(base::Merge(mission->AssetObservable().WhereNotNull(), nothing),
                              Root().Closing());
    const auto map = mission->Map();
    // This also covers the timeout, after which the map can still be null.
    if (!map) throw base::ArgumentError("Mission " + request.mission_id() + " not found");
    const auto node = map->GetNode(request.node_id());
    if (!node) {
        throw base::ArgumentError("Node " + request.node_id() + " not found in mission " +
                                  request.mission_id());
    }
    if (!node->Encounter()) {
        throw base::ArgumentError("Node " + request.node_id() + " in mission " +
                                  request.mission_id() + " has no encounter");
    }
    const auto& fighting = Root().MustGetManagerOfType<FightingManager>();
    // Checked before either path is entered, so a refused request has not moved the player or
    // started anything.
    if (fighting.ActiveFight()) {
        throw base::InvalidOperationError("Another fight is being played");
    }
    if (fighting.IsFightEncounter(*node)) co_return co_await ResolveFight(std::move(request));
    // The request is still intact here, because the branch above moves it only when it also
    // returns. The encounter's ID is passed by value, so the coroutine owns its copy while it is
    // suspended.
    co_return co_await ResolvePlain(std::move(request), node->IsHere(), node->Encounter()->i_d());
}

base::Task<DebugAutoResolveEncounterResponse> DebugFightingManager::ResolveFight(
    AutoResolveRequest request) {
    const auto hold = Hold();
    auto& fighting = Root().MustGetManagerOfType<FightingManager>();
    const auto& roster = Root().MustGetManagerOfType<heroes::CharactersManager>();
    FightingManager::CharacterList team;
    // IDs that the roster doesn't know are skipped without using up a place. If the first of three
    // IDs is unknown, the second and third form the team. The team may also stay empty, and is
    // passed on like that.
    for (const std::string& id : fighting.GetMissionCharacterIDs(
             Root().MustGetManagerOfType<MissionManager>().GetMission(request.mission_id()))) {
        auto hero = roster.TryGetCharacter(id);
        // A team has at most two heroes.
        if (hero && team.size() < 2) team.push_back(std::move(hero));
    }
    const auto [setup, reply] =
        co_await fighting.MoveToAndStartFight(request.mission_id(), request.node_id(), team);
    // The redirection is looked for before the setup is checked. In the other order, a redirected
    // move that brought no setup would be reported as a failed start.
    if (reply) {
        if (auto redirection = RedirectionIn(*reply)) co_return *std::move(redirection);
    }
    if (!setup) throw base::InvalidOperationError("Failed to start fight");
    // The result data comes from the setup alone and is the same for a win and a loss; only the
    // state passed beside it differs.
    const auto end = co_await fighting.EndActiveFight(
        request.success() ? FightResultState::Win : FightResultState::Loss,
        FightResolveFromSetup(*setup));
    if (!end) throw base::InvalidOperationError("Failed to resolve fight");
    // Reached only after the end of the fight has been reported, since a missing end throws above.
    co_await fighting.FinalizeFight("", "");
    co_return Resolved(request.success());
}

base::Task<DebugAutoResolveEncounterResponse> DebugFightingManager::ResolvePlain(
    AutoResolveRequest request, bool isHere, std::string encounterID) {
    const auto hold = Hold();
    auto& missions = Root().MustGetManagerOfType<MissionManager>();
    // If the player already stands on the node, there is no move and so no redirection to return.
    if (!isHere) {
        const auto moved = co_await missions.MoveToNode(request.mission_id(), request.node_id());
        if (auto redirection = RedirectionIn(moved)) co_return *std::move(redirection);
    }
    const auto started = co_await missions.StartEncounter(request.mission_id(), encounterID);
    const auto& done = started.mission_state().completed_nodes();
    // Starting the encounter can already complete the node. Then there is nothing left to resolve,
    // and the response is a success even if the request asked for a failure.
    if (std::ranges::find(done, request.node_id()) != done.end()) co_return Resolved(true);
    // Built before the call, so that the state sent to the mission and the state returned to the
    // caller are the same.
    const auto resolved = Resolved(request.success());
    co_await missions.ResolveEncounter(request.mission_id(), encounterID, resolved.resolve_state());
    co_return resolved;
}

}  // namespace modes
