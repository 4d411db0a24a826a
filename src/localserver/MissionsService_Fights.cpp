/*
 * Runs the fights inside a mission, whose lasting data is a FightMissionData packed into the
 * mission's state. StartFight checks the chosen heroes, gives both sides their remaining health
 * and records an active fight; ResolveFight matches the client's report to that record, stores the
 * new health and clears it. Because the data is packed, each method decodes a copy, changes it and
 * must pack it again. Ambush and ReturnTeam carry the team into another mission and back. The last
 * methods let other features read and replace the same data or win a node without a fight.
 */
#include <algorithm>

#include "landing/assets/home/client/home.pb.h"
#include "localserver/AssetsService.h"
#include "localserver/FightSetups.h"
#include "localserver/MissionBuffs.h"
#include "localserver/MissionItems.h"
#include "localserver/MissionMessages.h"
#include "localserver/MissionTeams.h"
#include "localserver/MissionsService.h"
#include "localserver/ObjectivesService.h"
#include "localserver/Server.h"
#include "missions/assets/missions/common/mission_map.pb.h"
#include "missions/services/missions/game/v1/events.pb.h"
#include "missions/services/missions/game/v1/mission.pb.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"
#include "trov/services/fighting/common/v1/fighting.pb.h"
#include "trov/services/fighting/game/v1/fighting.pb.h"

/// The fights at the nodes of a mission. Heroes keep their remaining health from fight to fight,
/// and so do opponents who have won.
namespace localserver {

using namespace missions::services::missions::game::v1;
using namespace trov::assets::fighting::common::encounters;
using missions::assets::missions::common::Encounter;
using missions::services::missions::common::v1::RESOLVE_STATE_SUCCESS;

namespace {

// Returns a decoded copy, so changes to it are lost unless the caller packs them into
// `mission_data` again.
FightMissionData DataOf(const MissionState& state) {
    return Parse<FightMissionData>(state.mission_data().value());
}

}  // namespace

// Called by `Move` when a node redirects to another mission. The interrupted mission isn't changed
// here; `ReturnTeam` brings the health back once the other mission is completed.
void MissionsService::Ambush(Game& game, const std::string& missionID) {
    const auto& states = Of(game.Player).states();
    const auto running = states.find(missionID);
    // A mission that the player has left after its last fight is still active, so that the rewards
    // can be claimed there.
    const bool isRunning = running != states.end() && IsActive(running->second);
    // Starting a mission that is still active would discard its progress or its unclaimed rewards,
    // so the player just continues there.
    if (isRunning || Find(missionID)->encounters().empty()) return;
    // Only the team goes along. An active fight and the health of opponents belong to the nodes of
    // the interrupted mission.
    FightMissionData team;
    *team.mutable_team_characters() = DataOf(game.State).team_characters();
    const Any data = PackAny(team);
    Start(game.Player, missionID, &data);
}

// Goes through the interrupted mission's team, so it neither adds nor removes heroes. If that team
// is A, B and C but the ambush's data only has A and B, then C keeps its old health.
void MissionsService::ReturnTeam(Game& ambush, MissionState& interrupted) {
    FightMissionData data = DataOf(interrupted), after = DataOf(ambush.State);
    if (after.team_characters().empty()) return;  // a comic
    for (TeamHero& hero : *data.mutable_team_characters()) {
        const TeamHero* const returning =
            HeroIn(*after.mutable_team_characters(), hero.character());
        if (returning) Keep(hero, *returning);
    }
    *interrupted.mutable_mission_data() = PackAny(data);
    // Make the client refresh the mission.
    MissionProgressEvent changed;
    changed.set_mission_id(interrupted.mission_i_d());
    changed.set_progress_state(interrupted.progress_state());
    ambush.Player.Push(changed);
}

// `StartEncounter` calls this for encounters of other kinds too, so it returns quietly if the
// encounter's data holds no fight.
void MissionsService::StartFight(Game& game, const Encounter& encounter, const Any& startData,
                                 Reply& reply) {
    const auto fight = UnpackAny<FightEncounter>(encounter.encounter_data().data());
    if (!fight) return;
    FightMissionData data = DataOf(game.State);
    TeamHeroes& team = *data.mutable_team_characters();

    const auto start = Parse<FightEncounterStartData>(startData.value());
    const std::vector<std::string> ids(start.characters().begin(), start.characters().end());
    // Without chosen heroes there is nothing to set up. The mission data and the reply stay as
    // they are.
    if (ids.empty()) return;
    auto fighters = _fights.TeamOf(game.Player, ids);
    // Each hero must be in the mission's team and still standing. The first ID is the main fighter
    // and another one goes to the bench, both with the health they have left in the mission rather
    // than full health.
    for (const std::string& id : ids) {
        const FightResolveCharacter* const hero = HeroIn(team, id);
        if (!hero) throw BadRequest("this hero isn't in the mission: " + id);
        if (IsKnockedOut(hero)) {
            throw BadRequest("this hero is knocked out: " + id);
        }
        SetHealth(id == ids[0] ? *fighters.mutable_main() : *fighters.mutable_bench(), hero);
    }

    // Boosts belong to the team's buffs, so they must be added before `fighters` is moved into the
    // setup. The mission's own buffs need the finished setup and follow after it.
    MissionItems::AddBoosts(game.Player, game.State.mission_i_d(), *fighters.mutable_team_buffs());
    auto setup = _fights.Make(std::move(fighters), *fight);
    MissionBuffs::AddTo(setup, *game.Mission, encounter, game.State);
    // Opponents only keep their health if this is the encounter that the player lost last. In
    // another encounter they start as `Make` has set them up.
    if (data.opponent_encounter_i_d() == encounter.i_d()) {
        TeamHeroes& opponents = *data.mutable_opponent_characters();
        auto& right = *setup.mutable_right();
        SetHealth(*right.mutable_main(), HeroIn(opponents, right.main().template_i_d()));
        if (right.has_bench()) {
            SetHealth(*right.mutable_bench(), HeroIn(opponents, right.bench().template_i_d()));
        }
        // For example, if the main opponent has 0 health left and the one on the bench 350, the
        // latter becomes the main opponent and the bench stays empty. The swap must come first,
        // since clearing the bench would remove the opponent who can still fight.
        if (right.has_bench() && right.main().has_starting_health() &&
            right.main().starting_health().value() <= 0) {
            // An opponent who was knocked out doesn't fight again.
            right.mutable_main()->Swap(right.mutable_bench());
            right.clear_bench();
        }
    }
    // `ResolveFight` needs this record: the fight's ID to recognize the report, and the heroes in
    // slot order to know whose health it contains. Starting again replaces the record, so a report
    // on the previous attempt is then refused.
    auto& active = *data.mutable_active_fight();
    active.set_fight_i_d(setup.fight_i_d());
    active.set_encounter_i_d(encounter.i_d());
    active.mutable_slot_character_i_ds()->Assign(ids.begin(), ids.end());
    *game.State.mutable_mission_data() = PackAny(data);
    *reply.mutable_start_executor_data() = PackAny(setup);
}

// Runs after wins and losses alike, because the health of both outcomes has to be kept. Without an
// active fight it changes nothing.
void MissionsService::ResolveFight(Game& game, const Encounter& encounter,
                                   const ResolveEncounterRequest& request, Reply& reply) {
    if (!UnpackAny<FightEncounter>(encounter.encounter_data().data())) return;
    FightMissionData data = DataOf(game.State);
    if (!data.has_active_fight()) return;
    // This has to be a copy, because the active fight is cleared from `data` before its ID goes
    // into the reply.
    const ActiveFight active = data.active_fight();
    const auto report = Parse<FightEncounterResolveData>(request.encounter_resolve_data().value());
    if (report.fight_i_d() != active.fight_i_d()) {
        throw BadRequest("this fight isn't being fought: " + report.fight_i_d());
    }
    TeamHeroes& team = *data.mutable_team_characters();
    // Same order as in `StartFight`: slot 0 is the main fighter, slot 1 the bench.
    const FightResolveCharacter* const slots[] = {&report.left().main(), &report.left().bench()};
    for (int i = 0; i < active.slot_character_i_ds_size(); ++i) {
        auto* const hero = HeroIn(team, active.slot_character_i_ds(i));
        if (hero) Keep(*hero, *slots[i]);
    }
    *data.mutable_previous_fight_characters() = active.slot_character_i_ds();

    const bool isWon = request.resolve_state() == RESOLVE_STATE_SUCCESS;
    // Remembered opponents are dropped after a win or when another encounter was fought. After a
    // second loss in the same encounter they stay, so that an opponent who was knocked out earlier
    // and is missing from the new report isn't forgotten.
    if (isWon || data.opponent_encounter_i_d() != encounter.i_d()) {
        data.clear_opponent_characters();
        data.clear_opponent_encounter_i_d();
    }
    if (!isWon && report.has_right()) {
        data.set_opponent_encounter_i_d(encounter.i_d());
        TeamHeroes& opponents = *data.mutable_opponent_characters();
        // Updates the opponent's entry if there is one and adds it otherwise, so repeated losses
        // don't pile up entries for the same opponent.
        const auto keep = [&](const FightResolveCharacter& reported) {
            auto* const known = HeroIn(opponents, reported.character());
            *(known ? known : opponents.Add()) = reported;
        };
        keep(report.right().main());
        if (report.right().has_bench()) keep(report.right().bench());
    }
    // Once this is stored, the same report can't change the health again.
    data.clear_active_fight();
    *game.State.mutable_mission_data() = PackAny(data);
    _objectives.CountFight(game.Player, report);

    trov::services::fighting::game::v1::EncounterFightEnd end;
    end.set_fight_i_d(active.fight_i_d());
    end.set_upload_replay(true);
    *reply.mutable_resolve_completion_data() = PackAny(end);
    // Stories and rifts have no such panel. The home screen has other panels to resume them.
    if (_assets.Find<landing::assets::home::client::Panel>("missions/" +
                                                           game.State.mission_i_d())) {
        reply.set_continue_mission_i_d(game.State.mission_i_d());
    }
}

// `Play` alone isn't enough here, since a mission that was won stays active until it is completed.
void MissionsService::CheckIsIn(Player& player, const std::string& missionID) {
    if (Play(player, missionID).State.progress_state() != PROGRESS_STATE_STARTED) {
        throw BadRequest("the mission is over: " + missionID);
    }
}

// Also starts the mission anew if it has ended but its state is still there. The result is a copy;
// changes have to go back through `SetFightsOn`.
FightMissionData MissionsService::FightsOn(Player& player, const std::string& missionID) {
    const auto& states = Of(player).states();
    const auto state = states.find(missionID);
    if (state == states.end() || state->second.progress_state() != PROGRESS_STATE_STARTED) {
        return DataOf(Start(player, missionID, nullptr));
    }
    return DataOf(state->second);
}

// Replaces all fight data, including the team and any active fight, so callers should change what
// `FightsOn` returned instead of building new data. The survey then brings the reachable nodes up
// to date.
MissionState MissionsService::SetFightsOn(Player& player, const std::string& missionID,
                                          const FightMissionData& fights) {
    Game game = Play(player, missionID);
    *game.State.mutable_mission_data() = PackAny(fights);
    Survey(game);
    return game.State;
}

// Takes the same way through `Win` as a resolved encounter, but needs no start record and doesn't
// check where the player is. The state is copied into the reply last, so that it includes the
// effects of the win.
EncounterOpResponse MissionsService::WinNode(Player& player, const std::string& missionID,
                                             const std::string& nodeID, Entries rewards) {
    Game game = Play(player, missionID);
    const Encounter& encounter = EncounterAt(game, nodeID);
    EncounterOpResponse reply;
    reply.set_encounter_i_d(encounter.i_d());
    CountForObjectives(game, encounter, false);
    Win(game, encounter, std::move(rewards), reply);
    *reply.mutable_mission_state() = game.State;
    return reply;
}

}  // namespace localserver
