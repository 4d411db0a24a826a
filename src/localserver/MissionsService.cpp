/*
 * Keeps the missions of each player and takes them through start, play and abandonment. Access to
 * the saved state goes through Of, which first ends missions that have expired or no longer fit
 * their map. Play builds on it and hands out a Game that refers to the saved state, so changes to
 * it need no storing. After a change, Survey derives from the completed nodes, gates and map
 * adjustments what the client shows as reachable, choosable or locked.
 */
#include "localserver/MissionsService.h"

#include <algorithm>
#include <map>
#include <set>

#include "base/Fnv1a.h"
#include "base/Text.h"
#include "localserver/ActivitiesService.h"
#include "localserver/AssetsService.h"
#include "localserver/BattlepassesService.h"
#include "localserver/BrokerageService.h"
#include "localserver/EntitlementsService.h"
#include "localserver/FightSetups.h"
#include "localserver/LeaderboardsService.h"
#include "localserver/LevelRewardsService.h"
#include "localserver/MissionBuffs.h"
#include "localserver/MissionItems.h"
#include "localserver/MissionMessages.h"
#include "localserver/ObjectivesService.h"
#include "localserver/Server.h"
#include "localserver/players.pb.h"
#include "missions/assets/missions/common/gateconditions/gateconditions.pb.h"
#include "missions/assets/missions/common/mission_map.pb.h"
#include "missions/services/missions/game/v1/events.pb.h"
#include "missions/services/missions/game/v1/mission.methods.h"
#include "zek/services/brokerage/common/brokerage.pb.h"
#include "zek/services/errors/common/v1/errors.pb.h"

namespace localserver {

using namespace std::chrono_literals;
using namespace missions::assets::missions::common;
using namespace missions::assets::missions::client::encounters;
using namespace missions::services::missions::game::v1;
using zek::assets::proto2any::common::Any;

namespace {

/// How long an expired mission waits for the result of a fight that began in time.
constexpr base::Ticks TimeToFinish = std::chrono::minutes(10);

// The mission's own category wins unless it is blank. Otherwise the type decides: "rift" and
// "grindable" share "rifts", and types not named here fall under "prg".
std::string ActivityCategoryOf(const Mission& mission) {
    if (!base::Trim(mission.category()).empty()) return mission.category();
    const std::string& type = mission.presentable().mission_type();
    return type == "rift" || type == "grindable" ? "rifts" : type == "event" ? "event" : "prg";
}

/// Returns the state of a mission in which the player has made no progress yet. Keeps what they
/// have achieved in earlier attempts.
MissionState WithoutProgress(const Mission& mission, const MissionState& earlier) {
    // Starting from an empty message drops everything that isn't copied here, such as the current
    // node, the completed nodes and the expiry. The progress state is unset too, so callers must
    // set it.
    MissionState fresh;
    fresh.set_mission_i_d(earlier.mission_i_d());
    fresh.set_mission_level(earlier.mission_level());
    *fresh.mutable_first_time_immediate_claimed_encounter_i_ds() =
        earlier.first_time_immediate_claimed_encounter_i_ds();
    *fresh.mutable_first_time_deferred_claimed_encounter_i_ds() =
        earlier.first_time_deferred_claimed_encounter_i_ds();
    *fresh.mutable_previously_completed_nodes() = earlier.previously_completed_nodes();
    *fresh.mutable_previously_completed_edges() = earlier.previously_completed_edges();
    for (const auto& attachment : mission.attachments()) {
        // An attachment without an id of its own is known by its anchor.
        const std::string& id =
            attachment.i_d().empty() ? attachment.anchor_i_d() : attachment.i_d();
        auto& shown = (*fresh.mutable_attachment_state_map())[id];
        shown.set_attachment_i_d(id);
        shown.set_visible(attachment.is_visible());
        shown.set_anchor_i_d(attachment.anchor_i_d());
    }
    using gateconditions::ConstantGateCondition;
    // The states must be in the same order as the gates of the mission, because Survey pairs them
    // by index. None is marked as opened, so all gates start closed.
    for (const auto& gate : mission.gates()) {
        auto& closed = *fresh.add_gate_states();
        closed.set_gate_i_d(gate.i_d());
        for (const auto& each : gate.conditions()) {
            // Only a constant condition can be satisfied from the start. Any other type unpacks to
            // none and begins unsatisfied.
            const auto constant = UnpackAny<ConstantGateCondition>(each.condition_data().data());
            auto& condition = *closed.add_conditions();
            condition.set_gate_condition_type(each.condition_type());
            condition.set_satisfied(
                constant && constant->value() == gateconditions::GATE_CONDITION_RESULT_SATISFIED);
        }
    }
    return fresh;
}

/// Returns a hash of everything in the map that affects the player's way through the mission.
uint32_t HashOfMap(const Mission& mission) {
    uint32_t hash = base::Fnv1a("");
    // The space after each id keeps neighbours apart: "a", "bc" and "ab", "c" would otherwise give
    // the same hash. The word in front does the same for the kinds of entries. Order counts too,
    // so rearranged nodes give another hash.
    const auto add = [&hash](const auto&... ids) {
        ((hash = base::Fnv1a(" ", base::Fnv1a(ids, hash))), ...);
    };
    for (const auto& node : mission.mission_map().nodes()) add("node", node.i_d());
    for (const auto& edge : mission.mission_map().edges()) {
        add("edge", edge.i_d(), edge.src(), edge.dst());
    }
    for (const auto& gate : mission.gates()) add("gate", gate.i_d(), gate.edge_i_d());
    for (const auto& exit : mission.exit_nodes()) add("exit", exit.node_i_d());
    for (const auto& last : mission.nodes_connected_to_exits()) add("last", last);
    for (const auto& encounter : mission.encounters()) {
        add("encounter", encounter.i_d(), encounter.node_i_d());
    }
    return hash;
}

}  // namespace

MissionsService::MissionsService(Server& server)
    : _server(server),
      _assets(server.Get<AssetsService>()),
      _brokerage(server.Get<BrokerageService>()),
      _objectives(server.Get<ObjectivesService>()),
      _activities(server.Get<ActivitiesService>()),
      _entitlements(server.Get<EntitlementsService>()),
      _leaderboards(server.Get<LeaderboardsService>()),
      _levels(server.Get<LevelRewardsService>()),
      _seasons(server.Get<BattlepassesService>()),
      _fights(server.Get<FightSetups>()) {
    _brokerage.Register(
        {"mact"},
        {.Balance = [this](Player& player, const Broker::Entry& entry) -> double {
             // An activation is there or not, so the balance is 1 or 0.
             return Of(player).activations().count(entry.i_d());
         },
         .Apply =
             [this](Player& player, const Broker::Entry& entry, const Broker::LedgerResult& line) {
                 // A negative quantity takes the activation away. Otherwise "expires_in" counts
                 // from now, and without it the activation has no end.
                 if (line.q() < 0) return Deactivate(player, entry.i_d());
                 const auto span = SpanOf(entry, "expires_in");
                 Activate(player, entry.i_d(),
                          span ? std::optional(_server.Now() + *span) : std::nullopt);
             }});
    HandleMissions(server);
    HandleSteps(server);
    HandleRequirements(server);
    MissionItems::Register(server, *this);
}

// A mission that has succeeded or failed still counts as active. It therefore can't be started
// again until it has left that state, but steps on it are still accepted by Play.
bool MissionsService::IsActive(const MissionState& state) {
    return state.progress_state() == PROGRESS_STATE_STARTED ||
           state.progress_state() == PROGRESS_STATE_SUCCESS ||
           state.progress_state() == PROGRESS_STATE_FAILED;
}

// For callers that need the mission to exist. Of and Abandon ask the assets directly instead,
// because they must cope with a mission that is gone.
std::shared_ptr<const Mission> MissionsService::Find(const std::string& missionID) const {
    const auto mission = _assets.Find<Mission>("mission/" + missionID);
    if (!mission) throw BadRequest("there is no mission " + missionID);
    return mission;
}

/// Returns the player's missions, after ending those that have expired or whose map has changed so
/// much that the player can't continue.
SavedMissions& MissionsService::Of(Player& player) {
    auto& saved = player.State<SavedMissions>();
    // Things without an expiry are never over. The extra time moves the end back.
    const auto isOver = [now = _server.Now()](const auto& thing, base::Ticks extra = {}) {
        return thing.has_expires_at() && base::ToUtcTime(thing.expires_at()) + extra <= now;
    };
    auto& activations = *saved.mutable_activations();
    for (auto each = activations.begin(); each != activations.end();) {
        // Erasing returns the next entry, so the iterator may only be advanced when the entry
        // stays.
        each = isOver(each->second) ? activations.erase(each) : std::next(each);
    }
    // Collected first and abandoned after the loop, because Abandon changes the states that the
    // loop is walking through.
    std::vector<std::pair<std::string, MissionForceAbandonedReason>> ended;
    for (auto& [id, state] : *saved.mutable_states()) {
        if (!IsActive(state)) continue;
        const auto mission = _assets.Find<Mission>("mission/" + id);
        const uint32_t map = mission ? HashOfMap(*mission) : 0;
        // A mission without a stored hash reads as 0 here, so its map is treated as changed and
        // has to be adopted.
        uint32_t& known = (*saved.mutable_maps())[id];
        // The check for a missing mission must come first, since GameOf throws without one. Play
        // can't be used here, because it calls Of and would never return.
        if (!mission || (map != known && !AdoptMap(GameOf(player, id, state)))) {
            ended.emplace_back(id, MISSION_FORCE_ABANDONED_REASON_MAP_CHANGED);
        } else if (isOver(state, state.encounter_start_datas().empty() ? 0s : TimeToFinish)) {
            // With an expiry at 12:00, a mission without a started fight ends from 12:00 on, one
            // with start data of an encounter from 12:10 on.
            ended.emplace_back(id, MISSION_FORCE_ABANDONED_REASON_EXPIRED);
        } else {
            // Stored only once the mission goes on with this map, so that the next call doesn't
            // adopt it again.
            known = map;
        }
    }
    // Runs before the states are handed out, so callers never see an expired mission as active.
    for (const auto& [id, reason] : ended) Abandon(player, id, reason);
    return saved;
}

void MissionsService::HandleMissions(Server& server) {
    server.Handle(MissionServiceMethods::GetMissionStates,
                  [this](const MissionStatesRequest& request, Player& player) {
                      MissionStatesResponse reply;
                      const auto& states = Of(player).states();
                      for (const std::string& id : request.mission_i_ds()) {
                          MissionState& state = *reply.add_mission_states();
                          if (const auto found = states.find(id); found != states.end()) {
                              state = found->second;
                              continue;
                          }
                          // A mission the player never started is answered with a blank state at
                          // level 1. It is made for the reply and not saved.
                          state.set_mission_i_d(id);
                          state.set_mission_level(1);
                          *state.mutable_generated_at() = base::ToTimestamp(_server.Now());
                      }
                      return reply;
                  });
    server.Handle(MissionServiceMethods::GetActiveMissionStates,
                  [this](const auto&, Player& player) {
                      MissionStatesResponse reply;
                      for (const auto& [id, state] : Of(player).states()) {
                          // This includes missions that have succeeded or failed, see IsActive.
                          if (IsActive(state)) *reply.add_mission_states() = state;
                      }
                      return reply;
                  });
    server.Handle(MissionServiceMethods::GetMissionActivations,
                  [this](const auto&, Player& player) {
                      MissionActivationsResponse reply;
                      const auto& all = Of(player).activations();
                      // Protobuf maps have no fixed order. Sorting by id gives the same reply for
                      // the same activations.
                      const std::map<std::string, MissionActivation> byId(all.begin(), all.end());
                      for (const auto& [id, each] : byId) *reply.add_mission_activations() = each;
                      return reply;
                  });
    server.Handle(MissionServiceMethods::GetHistoricalCompletionForMissions,
                  [this](const MissionCompletionHistoricalRequest& request, Player& player) {
                      MissionCompletionHistoricalResponse reply;
                      for (const auto& [id, history] : Of(player).histories()) {
                          // An empty list of ids asks for the histories of all missions.
                          if (request.mission_i_ds().empty() || Has(request.mission_i_ds(), id)) {
                              *reply.add_mission_completions() = history;
                          }
                      }
                      return reply;
                  });
    server.Handle(MissionServiceMethods::StartMission,
                  [this](const StartMissionRequest& request, Player& player) {
                      MissionStatesResponse reply;
                      *reply.add_mission_states() =
                          Start(player, request.mission_i_d(),
                                request.has_mission_data() ? &request.mission_data() : nullptr);
                      return reply;
                  });
    server.Handle(MissionServiceMethods::AbandonMission,
                  [this](const AbandonMissionRequest& request, Player& player) {
                      Game game = Play(player, request.mission_i_d());
                      game.State = WithoutProgress(*game.Mission, game.State);
                      game.State.set_progress_state(PROGRESS_STATE_ABANDONED);
                      // Only missions that players give up themselves are counted, not those ended
                      // by Abandon. The state is already marked as abandoned, so Of passes over it
                      // here.
                      ++(*Of(player).mutable_abandons())[request.mission_i_d()];
                      // For an abandoned mission this only sets the time and clears the lists of
                      // nodes and edges.
                      Survey(game);
                      Leave(player, request.mission_i_d());
                      // The callback is optional. It is called last, when the activity and the
                      // boosts of the mission have ended.
                      if (Ended) Ended(player, request.mission_i_d());
                      MissionStatesResponse reply;
                      *reply.add_mission_states() = game.State;
                      return reply;
                  });
}

// The message carries only the id, for new, extended and removed activations alike.
static void TellActivationChange(Player& player, const std::string& missionID) {
    MissionActivationChange change;
    change.set_mission_i_d(missionID);
    player.Push(change);
}

// Opens a mission until the given time, or without end if there is none. An activation is only
// ever extended, never shortened.
void MissionsService::Activate(Player& player, const std::string& missionID,
                               std::optional<base::UtcTime> until) {
    const auto& all = Of(player).activations();
    const auto known = all.find(missionID);
    // An activation without end beats everything. One until 18:00 stays if the new one ends at
    // 17:00 or 18:00, but gives way to one until 19:00 or without end.
    const bool isOpenLonger =
        known != all.end() && (!known->second.has_expires_at() ||
                               (until && base::ToUtcTime(known->second.expires_at()) >= *until));
    if (isOpenLonger) return;
    MissionActivation activation;
    activation.set_mission_i_d(missionID);
    if (until) *activation.mutable_expires_at() = base::ToTimestamp(*until);
    (*player.State<SavedMissions>().mutable_activations())[missionID] = activation;
    TellActivationChange(player, missionID);
}

void MissionsService::Deactivate(Player& player, const std::string& missionID) {
    // Erasing returns the number of removed entries, so the client hears nothing if the mission
    // wasn't activated.
    if (Of(player).mutable_activations()->erase(missionID)) TellActivationChange(player, missionID);
}

void MissionsService::Abandon(Player& player, const std::string& missionID,
                              MissionForceAbandonedReason reason) {
    // Reads the saved state directly, because Of calls this method and would call it again for the
    // same mission.
    MissionState& state = (*player.State<SavedMissions>().mutable_states())[missionID];
    const auto mission = _assets.Find<Mission>("mission/" + missionID);
    // The definition may be gone, which can be the very reason for the end. An empty mission then
    // gives a state without gates and attachments.
    state = WithoutProgress(mission ? *mission : Mission(), state);
    state.set_progress_state(PROGRESS_STATE_ABANDONED);
    *state.mutable_generated_at() = base::ToTimestamp(_server.Now());
    MissionForceAbandonedEvent event;
    event.set_mission_id(missionID);
    event.set_reason(reason);
    player.Push(event);
    // The first event gives the reason, this one the new progress state.
    MissionProgressEvent progress;
    progress.set_mission_id(missionID);
    progress.set_progress_state(PROGRESS_STATE_ABANDONED);
    player.Push(progress);
    Leave(player, missionID);
}

// Shared by both ways of abandoning a mission. Ends what exists only while the player is in it:
// the position, the activity and the boosts.
void MissionsService::Leave(Player& player, const std::string& missionID) {
    (*player.State<SavedMissions>().mutable_states())[missionID].clear_current_node();
    _activities.End(player, missionID);
    MissionItems::EndBoosts(player, missionID);
}

uint32_t MissionsService::Completions(Player& player, const std::string& missionID) {
    // The lookup adds a 0 for a mission that was never completed, so no check is needed.
    return (*Of(player).mutable_completions())[missionID];
}

uint32_t MissionsService::Abandons(Player& player, const std::string& missionID) {
    return (*Of(player).mutable_abandons())[missionID];
}

// Every step on a running mission begins here. The Game refers to the saved state, so whatever a
// step changes in it is saved with the player's state.
MissionsService::Game MissionsService::Play(Player& player, const std::string& missionID) {
    auto& states = *Of(player).mutable_states();
    const auto state = states.find(missionID);
    const std::string reason = "this mission isn't being played: " + missionID;
    if (state == states.end()) throw BadRequest(reason);
    // A mission that has a state but isn't active may have ended without the client noticing, for
    // example by expiring within Of. The client is therefore told to fetch the state again,
    // whereas an unknown mission is a plain bad request.
    if (!IsActive(state->second)) throw OutOfSync(missionID, reason);
    return GameOf(player, missionID, state->second);
}

// Doesn't check whether the mission is active, which allows Of to use it while it is still
// deciding that.
MissionsService::Game MissionsService::GameOf(Player& player, const std::string& missionID,
                                              MissionState& state) const {
    auto script = _assets.Find<MissionScript>(missionID);
    // Many uses read the script without a check, so a mission without one gets an empty script
    // instead of null.
    if (!script) script = std::make_shared<const MissionScript>();
    return {player, Find(missionID), std::move(script), state};
}

MissionState& MissionsService::Start(Player& player, const std::string& missionID,
                                     const Any* data) {
    const auto mission = Find(missionID);
    // The lock and a running attempt are checked before the costs are taken and the state is
    // touched, so a start refused for either reason changes neither.
    if (!Evaluate(player, missionID).satisfied()) {
        // The mission is loaded again in the player's language, only for the texts of the error.
        const auto shown =
            _assets.Find<Mission>("mission/" + missionID, player.State<Account>().language());
        zek::services::errors::common::v1::LocalizedErrorDetails details;
        details.set_localized_title(shown->presentable().title().translated());
        details.set_localized_message(
            shown->requirements().presentable().description_localized().translated());
        throw Error(grpc::FAILED_PRECONDITION, "the mission is locked").With(details);
    }
    auto& saved = Of(player);
    MissionState& state = (*saved.mutable_states())[missionID];
    if (IsActive(state)) throw BadRequest("the mission is being played already");
    _brokerage.Take(player, mission->start_costs());

    auto& ways = *saved.mutable_free_ways();
    // The slash ends the id, so starting "m1" removes "m1/a" but keeps "m10/a".
    ways.erase(std::remove_if(ways.begin(), ways.end(),
                              [&](const auto& way) { return way.starts_with(missionID + "/"); }),
               ways.end());
    MissionState fresh = WithoutProgress(*mission, state);
    // For a first start the earlier state has just been created and has no id to copy.
    fresh.set_mission_i_d(missionID);
    fresh.set_progress_state(PROGRESS_STATE_STARTED);
    // Each completion raises the level by one: the first attempt is at level 1, and after two
    // completions it is level 3.
    fresh.set_mission_level(Completions(player, missionID) + 1);
    if (data) *fresh.mutable_mission_data() = *data;
    // The history takes precedence over the nodes and edges copied from the last state.
    const auto history = saved.histories().find(missionID);
    if (history != saved.histories().end()) {
        *fresh.mutable_previously_completed_nodes() = history->second.completed_nodes();
        *fresh.mutable_previously_completed_edges() = history->second.completed_edges();
    }
    const auto activation = saved.activations().find(missionID);
    // A mission opened for a limited time ends together with its activation. Copying the expiry
    // lets Of check the mission by itself.
    if (activation != saved.activations().end() && activation->second.has_expires_at()) {
        *fresh.mutable_expires_at() = activation->second.expires_at();
    }
    if (!mission->start_nodes().empty()) {
        fresh.set_start_node(mission->start_nodes(0).node_i_d());
        fresh.set_current_node(fresh.start_node());
        // There is nothing to win at the start node. Survey offers ways onward only from a
        // completed node, so without this the player would be stuck there.
        fresh.add_completed_nodes(fresh.start_node());
    }
    // The new state and the hash of its map must be stored before Play below. Play would otherwise
    // refuse the mission as inactive, or Of would take its map for a changed one.
    state = std::move(fresh);
    (*saved.mutable_maps())[missionID] = HashOfMap(*mission);
    // A comic isn't an activity, because it would block the other missions of its category.
    if (mission->presentable().mission_type() != "interlude") {
        _activities.Start(player, ActivityCategoryOf(*mission), missionID);
    }

    Game game = Play(player, missionID);
    state.set_encounter_overrides_i_d(game.Script->encounter_overrides_i_d());
    ShowPicks(game);
    // A mission that names neither exits nor nodes leading to them has no goal on its map, so it
    // ends as soon as it starts.
    if (mission->exit_nodes().empty() && mission->nodes_connected_to_exits().empty()) End(game);
    // Comes last, so that the lists fit the state after a possible end.
    Survey(game);
    return state;
}

// Fits a running mission to a map that has changed since the last call. Rebuilds the gates and
// ways from the completed encounters and returns whether the player can still finish.
bool MissionsService::AdoptMap(Game game) const {
    MissionState& state = game.State;
    // The rewards of a mission that has ended can still be claimed.
    if (state.progress_state() != PROGRESS_STATE_STARTED) return true;

    const std::string& here = state.current_node();
    const auto isHere = [&here](const Encounter& each) { return each.node_i_d() == here; };
    if (std::ranges::none_of(game.Mission->encounters(), isHere)) {
        AddOnce(*state.mutable_completed_nodes(), here);  // there is nothing left to win
    }
    *state.mutable_gate_states() = WithoutProgress(*game.Mission, state).gate_states();
    // Gate states and adjustments belong to the old map. Both are reset before the loop below
    // opens the ways of completed encounters again, now by the rules of the new map.
    state.clear_map_adjustments();
    for (const Encounter& each : game.Mission->encounters()) {
        if (Has(state.completed_nodes(), each.node_i_d())) OpenWays(game, each.i_d());
    }
    ShowPicks(game);
    // CanFinish starts from the reachable nodes, so they must be up to date before it is called.
    Survey(game);
    // The player has completed the place where they stand, and the new map leads from there to an
    // exit. No step is left that could end the mission, so it ends here.
    if (Has(state.completed_nodes(), here) && Has(game.Mission->nodes_connected_to_exits(), here)) {
        End(game);
        Survey(game);
        return true;
    }
    return CanFinish(game);
}

// Plays the mission ahead on a copy of the state, as if the player won every encounter they can
// reach, and looks for an exit.
bool MissionsService::CanFinish(const Game& game) const {
    const Mission& mission = *game.Mission;
    if (mission.mission_map().edges().empty()) return true;  // trials have no paths
    // Open all gates for which the player can win the encounter, until that opens no further ways.
    MissionState ahead = game.State;
    // The trial refers to the copy, so gates opened here stay closed for the player.
    Game trial{game.Player, game.Mission, game.Script, ahead};
    // Each round opens ways and surveys again, until a round finds no new node. With 3 reachable
    // nodes at first and 5 after one round, a second round that still finds 5 ends the loop.
    for (int known = 0; known < ahead.reachable_nodes_size();) {
        known = ahead.reachable_nodes_size();
        for (const Encounter& each : mission.encounters()) {
            if (Has(ahead.reachable_nodes(), each.node_i_d())) OpenWays(trial, each.i_d());
        }
        Survey(trial);
    }
    const auto isReachable = [&ahead](const std::string& id) {
        return Has(ahead.reachable_nodes(), id);
    };
    // Completed encounters can't be played again, so they would block the way.
    const auto blocks = [&game](const std::string& id) {
        // The current node is exempt, because the player is already there and doesn't have to
        // enter it.
        return id != game.State.current_node() && Has(game.State.completed_nodes(), id);
    };
    const auto isReachableExit = [&](const auto& exit) { return isReachable(exit.node_i_d()); };
    // A single completed node ahead is enough to refuse the map, even if another path leads around
    // it.
    return std::ranges::none_of(ahead.reachable_nodes(), blocks) &&
           (std::ranges::any_of(mission.exit_nodes(), isReachableExit) ||
            std::ranges::any_of(mission.nodes_connected_to_exits(), isReachable));
}

void MissionsService::ShowPicks(Game& game) {
    auto& offers = *game.State.mutable_encounter_mission_start_datas();
    // Cleared first, so that repeated calls, at the start and after a change of the map, don't add
    // the same offers twice.
    offers.Clear();
    for (const auto& [encounter, pick] : game.Script->picks()) {
        auto& offer = *offers.Add();
        offer.set_encounter_i_d(encounter);
        *offer.mutable_executor_data() = PackAny(pick);
    }
}

// Recomputes everything in the state that follows from progress, gates and map. It must run after
// each change to these, as it is the only place here that fills the lists.
void MissionsService::Survey(Game& game) const {
    MissionState& state = game.State;
    *state.mutable_generated_at() = base::ToTimestamp(_server.Now());
    state.clear_choosable_nodes();
    state.clear_choosable_edges();
    state.clear_reachable_nodes();
    state.clear_reachable_edges();
    state.clear_locked_nodes();
    // The lists are already empty at this point, so a mission that has ended or been abandoned
    // offers no ways. Its unwrapped awards stay as they were.
    if (state.progress_state() != PROGRESS_STATE_STARTED) return;

    // The pointers lead into the mission and the map adjustments, neither of which changes while
    // they are in use.
    std::vector<const hex::assets::maps::common::HexMapEdge*> edges;
    for (const auto& edge : game.Mission->mission_map().edges()) edges.push_back(&edge);
    // Adjustments apply in their order: a removal also takes away an edge added before it, while
    // an edge added after it stays.
    for (const auto& change : state.map_adjustments()) {
        if (change.has_add_edge()) edges.push_back(&change.add_edge().edge());
        std::erase_if(edges, [&](const auto* edge) {
            return change.has_remove_edge() && edge->i_d() == change.remove_edge().i_d();
        });
    }
    std::set<std::string> closed;
    for (int i = 0; i < state.gate_states_size(); ++i) {
        // Gate states have no edge of their own, so they are matched by index with the gates of
        // the mission. AdoptMap renews them when the map changes, which keeps both lists in step.
        if (!state.gate_states(i).opened()) closed.insert(game.Mission->gates(i).edge_i_d());
    }

    // The player has to complete the current node before choosing the next one.
    const bool mayGoOn = Has(state.completed_nodes(), state.current_node());
    AddOnce(*state.mutable_reachable_nodes(), state.current_node());
    // The list of reachable nodes is also the queue of the search. With edges from a to b and from
    // b to c, it grows from a to a, b and then a, b, c while the loop runs. Adding each node only
    // once makes the loop end even if the map has circles.
    for (int i = 0; i < state.reachable_nodes_size(); ++i) {
        const std::string from = state.reachable_nodes(i);
        for (const auto* const edge : edges) {
            if (edge->src() != from) continue;
            AddOnce(*state.mutable_reachable_edges(), edge->i_d());  // up to its gate
            // The way up to a closed gate is reachable, but not the node behind it.
            if (closed.contains(edge->i_d())) continue;
            AddOnce(*state.mutable_reachable_nodes(), edge->dst());
            // Only the edges that leave the current node can be chosen. Those further on are
            // merely reachable.
            if (from != state.current_node() || !mayGoOn) continue;
            AddOnce(*state.mutable_choosable_nodes(), edge->dst());
            AddOnce(*state.mutable_choosable_edges(), edge->i_d());
        }
    }
    for (const auto* const edge : edges) {
        // A node behind a closed gate isn't locked if another way leads to it. This needs the
        // finished search, hence the separate loop.
        if (!Has(state.reachable_nodes(), edge->dst()) && closed.contains(edge->i_d())) {
            AddOnce(*state.mutable_locked_nodes(), edge->dst());
        }
    }

    state.clear_encounter_unwrapped_awards();
    for (const Encounter& encounter : game.Mission->encounters()) {
        const auto awards = MissionBuffs::SuccessAwards(*game.Mission, encounter, state);
        // Only awards that differ from those in the definition are listed. Messages are compared
        // by their serialized bytes.
        if (awards.SerializeAsString() == encounter.success_awards().SerializeAsString()) continue;
        auto& actual = *state.add_encounter_unwrapped_awards();
        actual.set_encounter_i_d(encounter.i_d());
        auto& success = *actual.mutable_unwrapped_awards()->mutable_success();
        // Copying only what is set keeps a missing part missing, since accessing it as mutable
        // would create an empty one.
        if (awards.has_immediate()) *success.mutable_immediate() = awards.immediate();
        if (awards.has_deferred()) *success.mutable_deferred() = awards.deferred();
    }
}

}  // namespace localserver
