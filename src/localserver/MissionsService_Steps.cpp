/*
 * Carries out a player's requests in a mission, from moving to a node to claiming the rewards at
 * the end. HandleStep looks up the game, whose state is a reference to the saved one, lets the
 * step change it in place and answers with a copy. Usually a move leads to an encounter, starting
 * it leaves a record, and resolving it uses up that record and may lead to Win. Win or a move to
 * an exit can End the mission, which stays active until Complete pays out and leaves it. Steps
 * that change progress finish with Survey, because the next move is checked against the nodes it
 * marked as choosable.
 */
#include <set>
#include <span>

#include "base/Text.h"
#include "localserver/AssetsService.h"
#include "localserver/BattlepassesService.h"
#include "localserver/BrokerageService.h"
#include "localserver/LeaderboardsService.h"
#include "localserver/LevelRewardsService.h"
#include "localserver/MissionBuffs.h"
#include "localserver/MissionMessages.h"
#include "localserver/MissionsService.h"
#include "localserver/ObjectivesService.h"
#include "localserver/Server.h"
#include "missions/assets/missions/common/attachments/events/events.pb.h"
#include "missions/assets/missions/common/mission_map.pb.h"
#include "missions/assets/missions/common/objectives/objectives.pb.h"
#include "missions/services/missions/game/v1/events.pb.h"
#include "missions/services/missions/game/v1/mission.methods.h"
#include "zek/services/brokerage/common/brokerage.pb.h"

/// The steps by which a player plays a mission.
namespace localserver {

using namespace missions::assets::missions::client::encounters;
using namespace missions::assets::missions::common;
using namespace missions::services::missions::game::v1;
using missions::services::missions::common::v1::RESOLVE_STATE_SUCCESS;
using Rewards = zek::assets::brokerage::common::BrokerageListAsset;

/// Adds rewards to `all`. Quantities of the same item are added up.
static void Collect(const Rewards& more, Rewards& all) {
    // Entries with extras or a quantity curve are never merged, since a sum of quantities couldn't
    // represent them. They are appended as separate entries.
    for (const auto& entry : more.entries()) {
        const auto isLike = [&](const auto& each) {
            return each.type() == entry.type() && each.i_d() == entry.i_d() &&
                   each.extras().empty() && entry.extras().empty() && !each.has_quantity_curve() &&
                   !entry.has_quantity_curve();
        };
        const auto same = std::ranges::find_if(*all.mutable_entries(), isLike);
        const auto count = base::ParseNumber<int64_t>(entry.quantity());
        // None both if there is no such entry and if its quantity isn't a number; in either case
        // the new entry is appended. Otherwise "3" and "2" become one entry with "5".
        const auto before = same == all.mutable_entries()->end()
                                ? std::nullopt
                                : base::ParseNumber<int64_t>(same->quantity());
        if (count && before) {
            same->set_quantity(std::to_string(*before + *count));
        } else {
            *all.add_entries() = entry;
        }
    }
}

/// Adds a handler that calls `step(Game&, const Request&, Answer&)` and puts the mission's new
/// state into the answer.
template <class Request, class Answer, class Step>
void MissionsService::HandleStep(Server& server, const UnaryMethod<Request, Answer>& method,
                                 Step step) {
    // The handler outlives this call, so it holds its own copy of `step`.
    server.Handle(method, [this, step](const Request& request, Player& player) {
        Answer answer;
        Game game = Play(player, request.mission_i_d());
        step(game, request, answer);
        Of(player);  // ends the mission if it has expired during a lost fight
        *answer.mutable_mission_state() = game.State;
        return answer;
    });
}

void MissionsService::HandleSteps(Server& server) {
    HandleStep(
        server, MissionServiceMethods::MoveToNode,
        [this](Game& game, const auto& request, Reply& reply) { Move(game, request.to(), reply); });
    HandleStep(
        server, MissionServiceMethods::MoveToAndStartEncounter,
        [this](Game& game, const auto& request, Reply& reply) {
            // A player who already stands on the node, for example after losing there, starts the
            // encounter without moving. If the move is redirected to another mission, no encounter
            // starts, and the reply only tells the client about the redirection.
            if (game.State.current_node() == request.to() || Move(game, request.to(), reply)) {
                StartEncounter(game, EncounterAt(game, request.to()),
                               request.encounter_start_data(), reply);
            }
        });
    HandleStep(server, MissionServiceMethods::StartEncounter,
               [this](Game& game, const auto& request, Reply& reply) {
                   StartEncounter(game, EncounterAt(game, request.encounter_i_d()),
                                  request.encounter_start_data(), reply);
               });
    HandleStep(
        server, MissionServiceMethods::ResolveEncounter,
        [this](Game& game, const auto& request, Reply& reply) { Resolve(game, request, reply); });
    HandleStep(server, MissionServiceMethods::CompleteMission,
               [this](Game& game, const auto& request, auto& reply) {
                   Complete(game, request.claim_rewards(), reply);
               });
}

const Encounter& MissionsService::EncounterAt(const Game& game,
                                              const std::string& nodeOrEncounterID) const {
    // Some requests name the node and others the encounter, so both IDs are accepted. The result
    // refers into the mission's definition, not the state, so it stays valid while steps change
    // the state.
    for (const Encounter& encounter : game.Mission->encounters()) {
        if (encounter.i_d() == nodeOrEncounterID || encounter.node_i_d() == nodeOrEncounterID) {
            return encounter;
        }
    }
    throw BadRequest("there is no encounter at " + nodeOrEncounterID);
}

bool MissionsService::Move(Game& game, const std::string& to, Reply& reply) {
    MissionState& state = game.State;
    // The choosable nodes come from the last `Survey`. A change to gates or paths has no effect on
    // moves until it has run again.
    if (!Has(state.choosable_nodes(), to)) {
        throw OutOfSync(state.mission_i_d(), "no path leads to " + to);
    }
    // Redirects map a node to the mission that interrupts the way there. Once that mission is
    // completed, `Complete` adds a free way such as "mission/a/n4", and the same move then goes
    // through.
    const auto elsewhere = game.Script->redirects().find(to);
    if (elsewhere != game.Script->redirects().end() &&
        !Has(Of(game.Player).free_ways(), state.mission_i_d() + "/" + to)) {
        // The player stays at the current node with the turn unchanged, and has to make this move
        // again after the other mission.
        Ambush(game, elsewhere->second);
        MoveRedirected redirected;
        redirected.set_mission_i_d(elsewhere->second);
        redirected.set_from(state.current_node());
        redirected.set_to(to);
        *reply.mutable_move_executor_data() = PackAny(redirected);
        return false;
    }

    // Must run before the current node changes, because it looks for edges that start there.
    // Parallel edges between the two nodes are all completed if they are choosable.
    const auto complete = [&](const auto& edges) {
        for (const auto& edge : edges) {
            if (edge.src() == state.current_node() && edge.dst() == to &&
                Has(state.choosable_edges(), edge.i_d())) {
                AddOnce(*state.mutable_completed_edges(), edge.i_d());
            }
        }
    };
    complete(game.Mission->mission_map().edges());
    // Paths that were added during the mission exist only in the state's adjustments, not in the
    // mission's own map.
    for (const auto& change : state.map_adjustments()) {
        if (change.has_add_edge()) complete(std::span(&change.add_edge().edge(), 1));
    }
    state.set_current_node(to);
    state.set_current_turn(state.current_turn() + 1);

    const auto isAt = [&to](const auto& record) { return record.node_i_d() == to; };
    // Reaching an exit wins the mission. `End` has to run before the reply is filled, since it
    // creates the `resolved` message.
    if (std::ranges::any_of(game.Mission->exit_nodes(), isAt)) {
        state.set_exit_node(to);
        End(game);
        *reply.mutable_mission_resolved() = state.resolved();
    }
    // A node without an encounter is done on arrival. One with an encounter is completed by `Win`,
    // and must not be marked here, or `StartEncounter` would refuse to start it.
    if (std::ranges::none_of(game.Mission->encounters(), isAt)) {
        AddOnce(*state.mutable_completed_nodes(), to);
    }
    Survey(game);
    return true;
}

void MissionsService::StartEncounter(Game& game, const Encounter& encounter, const Any& startData,
                                     Reply& reply) {
    MissionState& state = game.State;
    // The encounter must be at the player's node and not won yet. After a loss the node is still
    // open, so the player can try again.
    if (encounter.node_i_d() != state.current_node() ||
        Has(state.completed_nodes(), state.current_node())) {
        throw OutOfSync(state.mission_i_d(), "this encounter can't be started: " + encounter.i_d());
    }
    reply.set_encounter_i_d(encounter.i_d());
    // These encounters have nothing to play, so starting them wins them at once. They leave no
    // start record and need no request to resolve them.
    if (encounter.encounter_type() == "missions:success") {
        CountForObjectives(game, encounter, false);
        return Win(game, encounter, {}, reply);
    }

    // A client may start the same encounter again after a crash. Keep only one record of it.
    auto& datas = *state.mutable_encounter_start_datas();
    const auto earlier = std::ranges::find(datas, encounter.i_d(),
                                           [](const auto& data) { return data.encounter_i_d(); });
    auto& started = earlier == datas.end() ? *datas.Add() : *earlier;
    // A reused record may still have data from the earlier start.
    started.Clear();
    started.set_encounter_i_d(encounter.i_d());
    // What the player can pick or choose is defined by the mission's script. It goes into both the
    // record and the reply.
    const auto pick = game.Script->picks().find(encounter.i_d());
    const auto choice = game.Script->choices().find(encounter.i_d());
    if (pick != game.Script->picks().end()) {
        *started.mutable_executor_data() = PackAny(pick->second);
    } else if (choice != game.Script->choices().end()) {
        *started.mutable_executor_data() = PackAny(choice->second);
    }
    if (started.has_executor_data()) {
        *reply.mutable_start_executor_data() = started.executor_data();
    }
    // Does nothing if the encounter isn't a fight. Otherwise it puts the fight's setup into the
    // reply.
    StartFight(game, encounter, startData, reply);
}

void MissionsService::Resolve(Game& game, const ResolveEncounterRequest& request, Reply& reply) {
    MissionState& state = game.State;
    const Encounter& encounter = EncounterAt(game, request.encounter_i_d());
    auto& datas = *state.mutable_encounter_start_datas();
    // Each start allows one resolution. As the record is erased, sending the same request twice
    // fails the second time instead of giving the awards again.
    const auto started = std::ranges::find(datas, encounter.i_d(),
                                           [](const auto& data) { return data.encounter_i_d(); });
    if (started == datas.end()) {
        throw OutOfSync(state.mission_i_d(),
                        "this encounter hasn't been started: " + encounter.i_d());
    }
    datas.erase(started);
    reply.set_encounter_i_d(encounter.i_d());
    // Comes before the branch for losses, because heroes and opponents also keep their health
    // after a lost fight.
    ResolveFight(game, encounter, request, reply);
    const bool isWon = request.resolve_state() == RESOLVE_STATE_SUCCESS;
    const bool isFight = encounter.encounter_type() == "fighting:fight";
    if (isFight) {
        _leaderboards.Count(game.Player, "fights-played");
        if (isWon) _leaderboards.Count(game.Player, "fights-won");
    }
    // A loss gives only the immediate failure awards. The node isn't completed and no gates open.
    if (!isWon) {
        *reply.mutable_exchange_result() =
            _brokerage.Give(game.Player, encounter.failure_awards().immediate());
        return Survey(game);
    }

    // Keeps the player's selection in the mission's state, where it remains after the start record
    // is gone.
    const auto keep = [&](const google::protobuf::Message& resolved) {
        auto& data = *state.add_encounter_resolve_datas();
        data.set_encounter_i_d(encounter.i_d());
        *data.mutable_executor_data() = PackAny(resolved);
    };
    Entries received;
    const auto pick = game.Script->picks().find(encounter.i_d());
    if (pick != game.Script->picks().end()) {
        auto resolved =
            Parse<PickNofMEncounterResolveData>(request.encounter_resolve_data().value());
        const auto& indices = resolved.selected_indices();
        // The set reveals duplicates and has the highest index last. With 2 picks out of 4
        // entries, indices 1 and 3 are accepted; 1 and 1 fail because only one is different, and 0
        // and 4 fail because the last index is 3.
        const std::set<uint32_t> different(indices.begin(), indices.end());
        const auto& offered = pick->second.choices().entries();
        if (different.size() != pick->second.num_choices() ||
            indices.size() != static_cast<int>(different.size()) ||
            *different.rbegin() >= static_cast<uint32_t>(offered.size())) {
            throw BadRequest("this selection isn't allowed");
        }
        // The awards come from the script's entries. Whatever the client sent as `received` is
        // overwritten with them.
        for (const uint32_t index : indices) {
            *received.add_entries() = offered[static_cast<int>(index)];
        }
        *resolved.mutable_received() = received;
        keep(resolved);
    }
    // A choice is checked and recorded, but unlike a pick it adds nothing to the awards here.
    const auto choice = game.Script->choices().find(encounter.i_d());
    if (choice != game.Script->choices().end()) {
        const auto resolved =
            Parse<MultipleChoiceEncounterResolveData>(request.encounter_resolve_data().value());
        if (std::ranges::none_of(choice->second.choices(), [&](const auto& each) {
                return each.i_d() == resolved.selected();
            })) {
            throw BadRequest("this choice isn't available: " + resolved.selected());
        }
        keep(resolved);
    }
    CountForObjectives(game, encounter, isFight);
    Win(game, encounter, std::move(received), reply);
}

// An empty mission or encounter ID in the objective matches any. For example, an objective for
// this mission without an encounter ID counts each of its encounters, but if it requires a win,
// only the fights.
void MissionsService::CountForObjectives(const Game& game, const Encounter& encounter,
                                         bool isFight) {
    _objectives.Count(game.Player, "missions:encounter", [&](const Any& data) {
        const auto goal = UnpackAny<objectives::EncounterCompleteObjective>(data);
        return goal && (isFight || !goal->require_win()) &&
               (goal->mission_i_d().empty() || goal->mission_i_d() == game.State.mission_i_d()) &&
               (goal->encounter_i_d().empty() || goal->encounter_i_d() == encounter.i_d());
    });
}

// `awards` comes in with what the player picked or another feature adds, and grows by what is
// given immediately. Deferred awards are only collected in the state until the mission is
// completed.
void MissionsService::Win(Game& game, const Encounter& encounter, Entries awards, Reply& reply) {
    MissionState& state = game.State;
    // Calculated before this win changes the state, from which the active buffs are taken.
    const EncounterAwards success = MissionBuffs::SuccessAwards(*game.Mission, encounter, state);
    AddOnce(*state.mutable_completed_nodes(), encounter.node_i_d());
    Entries deferred = success.deferred();
    awards.MergeFrom(success.immediate());
    // First-time awards that are given immediately are recorded right away, so that playing the
    // mission again doesn't give them twice.
    auto& received = *state.mutable_first_time_immediate_claimed_encounter_i_ds();
    if (!success.first_time_immediate().entries().empty() && !Has(received, encounter.i_d())) {
        AddOnce(received, encounter.i_d());
        awards.MergeFrom(success.first_time_immediate());
    }
    // These only count as claimed at the end of the mission, because a player who abandons it
    // doesn't receive them.
    if (!Has(state.first_time_deferred_claimed_encounter_i_ds(), encounter.i_d())) {
        deferred.MergeFrom(success.first_time_deferred());
    }
    // The state accumulates the deferred awards of the whole mission, while the reply has just
    // those of this encounter.
    if (!deferred.entries().empty()) {
        Collect(deferred, *state.mutable_accumulated_deferred_rewards());
    }
    *reply.mutable_immediate_awards() = awards;
    *reply.mutable_deferred_awards() = deferred;
    // Added after the awards were copied into the reply, so the XP appears only in the exchange
    // result there.
    constexpr int32_t xpOfEncounter = 25;
    awards.MergeFrom(_levels.Earn(game.Player, xpOfEncounter));
    // Chests give no XP for the season. The player receives the contents of most of them at the end
    // of the mission, so the XP would look like everything that was in the chest.
    if (encounter.encounter_type() != "missions:success") {
        awards.MergeFrom(_seasons.Earn(xpOfEncounter));
    }
    *reply.mutable_exchange_result() = _brokerage.Give(game.Player, awards);
    // Only changes what the client is told, as the awards have already been given.
    LeaderboardsService::RemoveMilestones(*reply.mutable_exchange_result());

    // An attachment without a state gets one on first use. Events of other kinds than these two
    // don't set anything in it.
    for (const AttachmentEvent& event : encounter.events().on_success()) {
        auto& attachment = (*state.mutable_attachment_state_map())[event.attachment_i_d()];
        const auto& data = event.event_data().type_data().data();
        using namespace attachments::events;
        if (const auto visibility = UnpackAny<VisibilityData>(data)) {
            attachment.set_visible(visibility->visible());
        } else if (const auto move = UnpackAny<MoveToAnchorData>(data)) {
            attachment.set_anchor_i_d(move->target_anchor_i_d());
        }
    }
    // Gates have to open before the survey below, or the new ways wouldn't be choosable yet.
    OpenWays(game, encounter.i_d());
    // Don't make the player move to an exit where nothing happens.
    if (Has(game.Mission->nodes_connected_to_exits(), encounter.node_i_d())) {
        // `End` copies the accumulated rewards, so this encounter's deferred awards must have been
        // collected by now.
        End(game);
        *reply.mutable_mission_resolved() = state.resolved();
    }
    Survey(game);
}

// Encounters that the script doesn't mention change nothing.
void MissionsService::OpenWays(Game& game, const std::string& encounterID) {
    const auto turn = game.Script->won().find(encounterID);
    if (turn == game.Script->won().end()) return;
    for (auto& gate : *game.State.mutable_gate_states()) {
        if (!Has(turn->second.opened_gates(), gate.gate_i_d())) continue;
        gate.set_opened(true);
        // The conditions are set along with the gate so that the client doesn't see an open gate
        // with unmet conditions.
        for (auto& condition : *gate.mutable_conditions()) condition.set_satisfied(true);
    }
    // Appends to the adjustments of earlier wins. `Move` searches them for added edges.
    game.State.mutable_map_adjustments()->MergeFrom(turn->second.map_adjustments());
}

// The mission is won but not over: the state becomes SUCCESS here and COMPLETE only in `Complete`.
// The copy of the rewards is made now, so nothing may be collected afterwards.
void MissionsService::End(Game& game) {
    MissionState& state = game.State;
    state.set_progress_state(PROGRESS_STATE_SUCCESS);
    state.clear_expires_at();  // the rewards can be claimed at any time
    MissionResolved& resolved = *state.mutable_resolved();
    resolved.set_mission_i_d(state.mission_i_d());
    resolved.set_resolve_state(RESOLVE_STATE_SUCCESS);
    resolved.set_progress_state(PROGRESS_STATE_SUCCESS);
    *resolved.mutable_resolved_awards() = state.accumulated_deferred_rewards();
}

// Pays out first, then updates the missions that led here and the history, then counts and claims
// objectives, and leaves the mission at the end. Without `claimRewards` the mission is completed
// too, but at no cost and without its rewards.
void MissionsService::Complete(Game& game, bool claimRewards, CompleteMissionResponse& reply) {
    MissionState& state = game.State;
    if (state.progress_state() == PROGRESS_STATE_STARTED)
        throw BadRequest("the mission hasn't ended yet");
    const std::string& id = state.mission_i_d();
    Entries rewards;
    if (claimRewards) rewards = state.accumulated_deferred_rewards();
    // Added whether or not the rewards are claimed, so the exchange always contains the completion
    // itself.
    Broker::Entry& completion = *rewards.add_entries();
    completion.set_type("mission-complete");
    completion.set_i_d(id);
    completion.set_quantity("1");
    *reply.mutable_exchange_result() = _brokerage.Exchange(
        game.Player, claimRewards ? game.Mission->reward_costs() : Entries(), rewards);
    // The progress is stored twice, in the state and in `resolved`, and both must agree.
    state.set_progress_state(PROGRESS_STATE_COMPLETE);
    state.mutable_resolved()->set_rewards_claimed(claimRewards);
    state.mutable_resolved()->set_progress_state(PROGRESS_STATE_COMPLETE);

    auto& saved = Of(game.Player);
    // Finds missions in progress that were interrupted by this one, opens the nodes that
    // redirected here and returns the team. The key must have the same form as in `Move`: the
    // interrupted mission's ID, a slash and the node.
    for (auto& [mission, other] : *saved.mutable_states()) {
        const auto script = _assets.Find<MissionScript>(mission);
        if (!script || other.progress_state() != PROGRESS_STATE_STARTED) continue;
        for (const auto& [node, redirect] : script->redirects()) {
            if (redirect != id) continue;
            AddOnce(*saved.mutable_free_ways(), mission + "/" + node);
            ReturnTeam(game, other);
        }
    }
    ++(*saved.mutable_completions())[id];
    // The history unites all runs. If one run completed nodes 1 and 2 and the next one 1 and 3, it
    // contains 1, 2 and 3.
    MissionCompletionHistorical& history = (*saved.mutable_histories())[id];
    history.set_mission_i_d(id);
    for (const auto& node : state.completed_nodes()) {
        AddOnce(*history.mutable_completed_nodes(), node);
    }
    for (const auto& edge : state.completed_edges()) {
        AddOnce(*history.mutable_completed_edges(), edge);
    }
    // Encounters have no record of their own for being won, so this is derived from their nodes.
    // First-time deferred awards are marked as claimed only if they were paid out, and remain
    // available otherwise.
    for (const Encounter& encounter : game.Mission->encounters()) {
        if (!Has(state.completed_nodes(), encounter.node_i_d())) continue;
        AddOnce(*history.mutable_completed_encounters(), encounter.i_d());
        if (claimRewards && !encounter.success_awards().first_time_deferred().entries().empty()) {
            AddOnce(*state.mutable_first_time_deferred_claimed_encounter_i_ds(), encounter.i_d());
        }
    }
    Survey(game);
    // The most specific condition decides: an objective that names a mission ignores type and
    // category, and one that names a type ignores the category. A comic therefore counts only for
    // objectives that name it or its type.
    _objectives.Count(game.Player, "missions:complete", [&](const Any& data) {
        const auto goal = UnpackAny<objectives::MissionCompleteObjective>(data);
        if (!goal) return false;
        if (goal->has_mission_i_d()) return goal->mission_i_d() == id;
        if (goal->has_mission_type())
            return goal->mission_type() == game.Mission->presentable().mission_type();
        if (game.Mission->presentable().mission_type() == "interlude") return false;  // a comic
        return !goal->has_mission_categories() ||
               Has(goal->mission_categories().categories(), game.Mission->category());
    });
    if (claimRewards) {
        // Must follow the count above, so that objectives fulfilled by this very completion are
        // claimed as well.
        const auto claimed = _objectives.ClaimCategory(game.Player, id);
        if (claimed.num_claimed() > 0) *reply.mutable_objective_claim_result() = claimed;
        // Clients only present the result of the exchange, in which all lines need different IDs.
        for (auto line : claimed.exchange_result().ledger()) {
            // The parents need the same prefix as the lines they refer to: if "2" has the parent
            // "1", they become "objectives/2" and "objectives/1". `line` is a copy, so the
            // separate claim result keeps its IDs.
            line.mutable_exchange_entry_i_d()->insert(0, "objectives/");
            for (std::string& parent : *line.mutable_parents()) parent.insert(0, "objectives/");
            *reply.mutable_exchange_result()->add_ledger() = std::move(line);
        }
    }
    // Has to wait until the lines of the objectives have been added, so that it covers them too.
    LeaderboardsService::RemoveMilestones(*reply.mutable_exchange_result());

    // The client gets the history of all runs, not just what this run has added.
    MissionCompletionHistoricalEvent grown;
    grown.set_mission_id(id);
    *grown.mutable_completed_encounters() = history.completed_encounters();
    *grown.mutable_completed_edges() = history.completed_edges();
    *grown.mutable_completed_nodes() = history.completed_nodes();
    game.Player.Push(grown);
    MissionProgressEvent progress;
    progress.set_mission_id(id);
    progress.set_progress_state(PROGRESS_STATE_COMPLETE);
    game.Player.Push(progress);
    Leave(game.Player, id);
    // Comes last, when the player has already left the mission. Calling an empty `std::function`
    // would throw, hence the check.
    if (Ended) Ended(game.Player, id);
}

}  // namespace localserver
