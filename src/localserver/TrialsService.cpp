/*
 * Runs trials for a player: wins add points that stay at risk, a loss takes a share of them, and a
 * cashout banks what is left. Calls about one trial build a game with `Play`, `Enter` or
 * `PlayOpen`, whose `Run` and `State` refer to the player's saved data, so changes to them are
 * stored at once. `Start` sets the fight id and fighters that `End` uses and then clears. Points
 * at risk change through the broker type "tar", whose handlers come back to the same state. The
 * mission's fight data, in contrast, is copied, changed and written back with `SetFightsOn`.
 */
#include "localserver/TrialsService.h"

#include <algorithm>
#include <cmath>

#include "localserver/AssetsService.h"
#include "localserver/BrokerageService.h"
#include "localserver/FightSetups.h"
#include "localserver/LeaderboardsService.h"
#include "localserver/MissionItems.h"
#include "localserver/MissionMessages.h"
#include "localserver/MissionTeams.h"
#include "localserver/MissionsService.h"
#include "localserver/ObjectivesService.h"
#include "localserver/Server.h"
#include "localserver/World.h"
#include "missions/services/missions/game/v1/events.pb.h"
#include "missions/services/missions/game/v1/mission.pb.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"
#include "trov/assets/trials/client/trials.pb.h"
#include "trov/services/fighting/common/v1/fighting.pb.h"
#include "trov/services/trials/game/v1/trials.methods.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"
#include "zek/services/brokerage/common/brokerage.pb.h"

namespace localserver {

using namespace trov::assets::trials::client;
using namespace trov::services::trials::game::v1;
using missions::services::missions::common::v1::RESOLVE_STATE_SUCCESS;
using missions::services::missions::game::v1::MissionProgressEvent;
using trov::assets::fighting::common::encounters::FightEncounter;
using trov::assets::fighting::common::encounters::FightEncounterCharacter;

namespace {

/// The variable in which the mission stores the pips of a hero.
constexpr const char* Pips = "pips";
// Pips are stored as fixed-point numbers with 16 fractional bits, so 3 pips are 3 * 65536 =
// 196608.
constexpr int64_t Whole = 1 << 16;

Broker::Entry Entry(const char* type, const std::string& id, int64_t quantity) {
    Broker::Entry entry;
    entry.set_type(type);
    entry.set_i_d(id);
    entry.set_quantity(std::to_string(quantity));
    return entry;
}

void Describe(const FightEncounterCharacter& fighter, bool isBench, TierFightState& fight) {
    OpponentCharacter& opponent = *fight.add_opponents();
    opponent.set_template_(fighter.character_loadout().template_());
    opponent.set_level(fighter.character_loadout().level());
    opponent.set_bench(isBench);
    *opponent.mutable_encounter_character() = fighter;
}

}  // namespace

// This relies on `Play` having limited the tier index to the tiers that exist. `TierScript` uses
// the same index, which works because `Play` refuses lists of different lengths.
const TierInfo& TrialsService::Game::Tier() const { return Trial->tiers(State.tier_index()); }
const TrialScript::Tier& TrialsService::Game::TierScript() const {
    return Script->tiers(State.tier_index());
}

TrialsService::TrialsService(Server& server)
    : _server(server),
      _assets(server.Get<AssetsService>()),
      _brokerage(server.Get<BrokerageService>()),
      _leaderboards(server.Get<LeaderboardsService>()),
      _missions(server.Get<MissionsService>()),
      _fights(server.Get<FightSetups>()),
      _world(server.Get<World>()) {
    // Makes the points at risk a broker currency whose entry id is the trial's id. Both functions
    // use `Play` rather than `Enter`, so reading or changing a balance in the middle of `End`
    // doesn't renew the runs or rebuild the fights.
    _brokerage.Register(
        {"tar"},
        {.Balance = [this](Player& player, const Broker::Entry& entry) -> double {
             return static_cast<double>(Play(player, entry.i_d()).State.at_risk());
         },
         .Apply =
             [this](Player& player, const Broker::Entry& entry, const Broker::LedgerResult& line) {
                 TrialState& state = Play(player, entry.i_d()).State;
                 // The ledger's quantity is a floating-point number, so it is rounded to whole
                 // points first.
                 state.set_at_risk(state.at_risk() + std::llround(line.q()));
             }});
    server.Handle(TrialsServiceMethods::GetActiveTrials, [this](const auto&, Player&) {
        GetActiveTrialsResponse reply;
        for (const auto& [id, trial] : _assets.All<Trial>()) {
            if (IsOpen(*trial)) reply.add_trial_i_ds(trial->id());
        }
        return reply;
    });
    // A preview also works for a closed trial, since `Enter` checks neither the window nor the
    // runs left.
    server.Handle(TrialsServiceMethods::PreviewPoints,
                  [this](const PreviewPointsRequest& request, Player& player) {
                      return Preview(Enter(player, request.trial_i_d()), request.hero_i_ds());
                  });
    // Scripts without opening hours must be skipped, because `SetWindow` dereferences the result
    // of `OpenedAt`, which is empty for them.
    for (const auto& [id, script] : _assets.All<TrialScript>()) {
        if (script->open_hours() > 0) SetWindow(id);
    }
    HandleSteps(server);
    HandleDiagnostics(server);
}

std::optional<base::UtcTime> TrialsService::OpenedAt(const TrialScript& script) const {
    if (script.open_hours() <= 0) return std::nullopt;
    return _world.TurnOf(std::chrono::hours(script.open_hours()),
                         std::chrono::hours(script.opens_after_hours()));
}

// Each call schedules the next one for the end of the window that it sets, so one call per trial
// is enough to keep the times current. With 48 opening hours, a window that starts on Monday at
// noon ends on Wednesday at noon, when this runs again.
void TrialsService::SetWindow(const std::string& trialID) {
    const auto script = _assets.Find<TrialScript>(trialID);
    const base::UtcTime start = *OpenedAt(*script);
    const base::UtcTime end = start + std::chrono::hours(script->open_hours());
    _assets.Change<Trial>(trialID, [&](Trial& trial) {
        *trial.mutable_start_at() = base::ToTimestamp(start);
        *trial.mutable_end_at() = base::ToTimestamp(end);
    });
    // The callback holds its own copy of the id, because the caller's string may be gone when the
    // window ends.
    _assets.ChangeAt(end, [this, trialID] { SetWindow(trialID); });
}

void TrialsService::HandleSteps(Server& server) {
    server.Handle(TrialsServiceMethods::GetTrialState, [this](const GetTrialStateRequest& request,
                                                              Player& player) {
        const Game game = Enter(player, request.trial_i_d());
        GetTrialStateResponse reply;
        *reply.mutable_state() = game.State;
        // Asking for the state while a fight is active turns it into a locked one with the same
        // encounter and heroes. The run keeps its fight id and fighters, which `End` still needs
        // if the fight is abandoned.
        auto fights = _missions.FightsOn(player, game.Trial->mission_id());
        if (fights.has_active_fight()) {  // the player has left the fight
            auto& locked = *fights.mutable_locked_fight();
            locked.set_encounter_i_d(fights.active_fight().encounter_i_d());
            *locked.mutable_character_i_ds() = fights.active_fight().slot_character_i_ds();
            fights.clear_active_fight();
        }
        *reply.mutable_mission_state() =
            _missions.SetFightsOn(player, game.Trial->mission_id(), fights);
        return reply;
    });
    server.Handle(TrialsServiceMethods::StartFight,
                  [this](const StartFightRequest& request, Player& player) {
                      Game game = PlayOpen(player, request.trial_i_d());
                      return Start(game, request.hero_i_ds());
                  });
    server.Handle(TrialsServiceMethods::ResolveFight,
                  [this, &objectives = server.Get<ObjectivesService>()](
                      const ResolveFightRequest& request, Player& player) {
                      // `Play` doesn't check the window, so a fight that began while the trial was
                      // open can be resolved after it has closed.
                      Game game = Play(player, request.trial_i_d());
                      const std::string fightID = request.resolve_data().fight_i_d();
                      // Between fights the saved id is empty, and without the first check an empty
                      // id in the request would match it. Because `End` clears the saved id, a
                      // second report of the same fight is refused.
                      if (fightID.empty() || fightID != game.Run.fight_i_d()) {
                          throw BadRequest("this fight isn't being fought: " + fightID);
                      }
                      ResolveFightResponse reply;
                      reply.set_fight_i_d(fightID);
                      reply.set_upload_replay(true);
                      // This must come before `End`, which clears the list of fighters that `Keep`
                      // matches with the report.
                      Keep(game, request.resolve_data().left());
                      objectives.CountFight(player, request.resolve_data());
                      End(game, request.resolve_state() == RESOLVE_STATE_SUCCESS,
                          *reply.mutable_result(), *reply.mutable_encounter_result());
                      return reply;
                  });
    server.Handle(
        TrialsServiceMethods::AbandonLockedFight,
        [this](const AbandonLockedFightRequest& request, Player& player) {
            Game game = Play(player, request.trial_i_d());
            if (!_missions.FightsOn(player, game.Trial->mission_id()).has_locked_fight()) {
                throw BadRequest("no fight is locked");
            }
            AbandonLockedFightResponse reply;
            // Abandoning is resolved as a loss, so it takes pips and points as well. There is no
            // report to pass to `Keep`.
            End(game, false, *reply.mutable_result(), *reply.mutable_encounter_result());
            return reply;
        });
    server.Handle(TrialsServiceMethods::Cashout,
                  [this](const CashoutRequest& request, Player& player) {
                      Game game = PlayOpen(player, request.trial_i_d());
                      CashoutResponse reply;
                      Cashout(game, reply);
                      return reply;
                  });
    server.Handle(TrialsServiceMethods::Recover,
                  [this](const RecoverRequest& request, Player& player) {
                      Game game = PlayOpen(player, request.trial_i_d());
                      RecoverResponse reply;
                      Recover(game, reply);
                      return reply;
                  });
}

// The start belongs to the window but the end doesn't, so if one window ends when the next one
// starts, that moment counts for the next. A missing time leaves its side unlimited.
bool TrialsService::IsOpen(const Trial& trial) const {
    const base::UtcTime now = _server.Now();
    return (!trial.has_start_at() || base::ToUtcTime(trial.start_at()) <= now) &&
           (!trial.has_end_at() || now < base::ToUtcTime(trial.end_at()));
}

// Checks the assets before touching the saved runs, since looking up a missing key in the map
// would add a run for a trial that doesn't exist. The check for empty tiers also keeps the upper
// limit of the tier index from becoming -1.
TrialsService::Game TrialsService::Play(Player& player, const std::string& trialID) {
    const auto trial = _assets.Find<Trial>(trialID);
    const auto script = _assets.Find<TrialScript>(trialID);
    if (!trial || !script || trial->tiers().empty() ||
        trial->tiers_size() != script->tiers_size()) {
        throw BadRequest("there is no trial " + trialID);
    }
    TrialRun& run = (*player.State<SavedTrials>().mutable_runs())[trialID];
    // `State` is a part of `Run`, and both refer to saved data. The shared pointers keep the trial
    // and its script alive as long as the game is used.
    Game game{player, trial, script, run, *run.mutable_state()};
    game.State.set_trial_i_d(trialID);
    // The trial may have had more tiers and fights when the run began.
    game.State.set_tier_index(std::min(game.State.tier_index(), trial->tiers_size() - 1));
    // An index past the end restarts the tier: with three fights, index 3 becomes 0.
    if (game.State.fight() >= game.TierScript().fights_size()) game.State.set_fight(0);
    return game;
}

TrialsService::Game TrialsService::Enter(Player& player, const std::string& trialID) {
    const Game game = Play(player, trialID);
    // An opening time other than the saved one means a new window, which gives the runs back. On
    // the first visit there is no saved time, so it is only recorded.
    if (const auto opened = OpenedAt(*game.Script)) {
        TrialRun& run = game.Run;
        if (run.has_opened_at() && base::ToUtcTime(run.opened_at()) != *opened) {
            game.State.clear_runs_used();
            game.State.clear_out_of_runs();
        }
        *run.mutable_opened_at() = base::ToTimestamp(*opened);
    }
    // This follows the check above because `Arrange` reads `out_of_runs` when it marks the current
    // fight.
    Arrange(game);
    return game;
}

TrialsService::Game TrialsService::PlayOpen(Player& player, const std::string& trialID) {
    // `Enter` must come first, because it may clear the mark that is tested below.
    Game game = Enter(player, trialID);
    if (!IsOpen(*game.Trial)) throw BadRequest("the trial isn't open");
    if (game.State.out_of_runs()) throw BadRequest("no run is left");
    return game;
}

// Rebuilds the list from the script, so it must run again after a change to the tier, the fight or
// `out_of_runs`. With three fights and `fight()` at 1, the first is won, the second is current and
// the third is neither. If no run is left, no fight is current.
void TrialsService::Arrange(const Game& game) const {
    game.State.clear_fights();
    *game.State.mutable_challenge() = game.TierScript().challenge();
    for (const FightEncounter& encounter : game.TierScript().fights()) {
        TierFightState& fight = *game.State.add_fights();
        const int32_t index = game.State.fights_size() - 1;
        fight.set_index(index);
        fight.set_won(index < game.State.fight());
        fight.set_current(index == game.State.fight() && !game.State.out_of_runs());
        fight.set_environment(encounter.environment());
        Describe(encounter.main_character(), false, fight);
        if (encounter.has_bench_character()) Describe(encounter.bench_character(), true, fight);
    }
}

// A hero without an entry, or without the variable, counts as rested and has all pips. This reads
// the mission's stored data, not a copy that the caller may be changing.
int32_t TrialsService::PipsOf(const Game& game, const std::string& heroID) const {
    auto run = _missions.FightsOn(game.Player, game.Trial->mission_id());
    const TeamHero* const hero = HeroIn(*run.mutable_team_characters(), heroID);
    if (!hero) return game.Trial->max_pips();
    const auto pips = hero->mission_scoped_activity_vars().find(Pips);
    return pips == hero->mission_scoped_activity_vars().end()
               ? game.Trial->max_pips()
               : static_cast<int32_t>(pips->second.value() / Whole);
}

// Matches the report with the run by position: fighter 0 was in the main slot and fighter 1 on the
// bench, so the order of the ids given to `Start` matters. With a single fighter, the bench part
// of the report is ignored. A hero without an entry gets one.
void TrialsService::Keep(const Game& game, const FightResolveTeam& reported) {
    auto run = _missions.FightsOn(game.Player, game.Trial->mission_id());
    TeamHeroes& team = *run.mutable_team_characters();
    const TeamHero* const slots[] = {&reported.main(), &reported.bench()};
    for (int i = 0; i < std::min(2, game.Run.fighters_size()); ++i) {
        TeamHero* const known = HeroIn(team, game.Run.fighters(i));
        TeamHero& hero = known ? *known : *team.Add();
        hero.set_character(game.Run.fighters(i));
        localserver::Keep(hero, *slots[i]);
    }
    _missions.SetFightsOn(game.Player, game.Trial->mission_id(), run);
}

// Changes only the caller's copy, which the caller must store. The old number comes from the
// stored data and can't fall below zero: 3 becomes 2, and 0 stays 0.
void TrialsService::Tire(const Game& game, FightMissionData& run) const {
    for (const std::string& id : game.Run.fighters()) {
        const int32_t pips = std::max(0, PipsOf(game, id) - 1);
        TeamHero* const known = HeroIn(*run.mutable_team_characters(), id);
        TeamHero& hero = known ? *known : *run.add_team_characters();
        hero.set_character(id);
        // In a trial without pips, the hero gets an entry but no variable.
        if (game.Trial->max_pips() <= 0) continue;
        (*hero.mutable_mission_scoped_activity_vars())[Pips].set_value(pips * Whole);
    }
    *run.mutable_previous_fight_characters() = game.Run.fighters();
}

bool TrialsService::IsChallengeMet(const Game& game) const {
    const std::string& objective = game.State.challenge().objective_key();
    return !objective.empty() && _brokerage.Balance(game.Player, "objc", objective) > 0;
}

// Rises from 1 for heroes without pips to 1.5 for heroes with all of them. If two heroes have 3
// and 1 of at most 3 pips, the result is 1 + 0.5 * 4 / 6, about 1.33. The early return also avoids
// a division by zero.
double TrialsService::EnergyOf(const Game& game, const Ids& heroIDs) const {
    if (heroIDs.empty() || game.Trial->max_pips() <= 0) return 1;
    int32_t pips = 0;
    for (const std::string& id : heroIDs) pips += PipsOf(game, id);
    constexpr double most = 0.5;
    return 1 + most * pips / (game.Trial->max_pips() * heroIDs.size());
}

// `End` takes its points from here as well, so a win pays what the player was shown for the same
// heroes and pips. Only the win points are multiplied: 100 of them at 1.25, with 50 clear points,
// make 125 + 50 = 175.
PreviewPointsResponse TrialsService::Preview(const Game& game, const Ids& heroIDs) const {
    PreviewPointsResponse reply;
    const TierInfo& tier = game.Tier();
    // The index starts at zero, so in a tier of three fights the win at index 2 clears it.
    const bool clears = game.State.fight() + 1 >= game.TierScript().fights_size();
    reply.set_energy_mult(EnergyOf(game, heroIDs));
    reply.set_win_points(tier.win_points());
    reply.set_clears_tier(clears);
    const int64_t clearPoints = clears ? tier.clear_points() : 0;
    reply.set_clear_points(clearPoints);
    reply.set_tier_clear_points(tier.clear_points());
    reply.set_points(std::llround(tier.win_points() * reply.energy_mult()) + clearPoints);
    for (const std::string& id : heroIDs) reply.add_hero_pips(PipsOf(game, id));
    return reply;
}

// The checks come before the first change to the run or the mission's fights, so a refused start
// leaves both as they were.
StartFightResponse TrialsService::Start(Game& game, const Ids& heroIDs) {
    // The ways out of a pending loss are `Recover`, which costs items, and `Cashout`, which ends
    // the run.
    if (game.State.loss_pending()) throw BadRequest("a lost fight must be resolved first");
    const std::string& missionID = game.Trial->mission_id();
    auto fights = _missions.FightsOn(game.Player, missionID);
    // The comparison respects the order, so a locked fight also needs the same hero in the main
    // slot.
    if (heroIDs.empty() || (fights.has_locked_fight() &&
                            !std::ranges::equal(fights.locked_fight().character_i_ds(), heroIDs))) {
        throw BadRequest("these heroes can't fight now");
    }
    StartFightResponse reply;
    const std::vector<std::string> heroes(heroIDs.begin(), heroIDs.end());
    auto team = _fights.TeamOf(game.Player, heroes);
    for (const std::string& id : heroes) {
        const TeamHero* const hero = HeroIn(*fights.mutable_team_characters(), id);
        if (IsKnockedOut(hero)) throw BadRequest("this hero is knocked out: " + id);
        // The first id is the main fighter, and a different one goes to the bench.
        SetHealth(id == heroes[0] ? *team.mutable_main() : *team.mutable_bench(), hero);
    }
    MissionItems::AddBoosts(game.Player, missionID, *team.mutable_team_buffs());
    *reply.mutable_setup() =
        _fights.Make(std::move(team), game.TierScript().fights(game.State.fight()));
    // `ResolveFight` compares the report with this id. When a locked fight is fought again, the id
    // of the new setup takes the place of the old one.
    game.Run.set_fight_i_d(reply.setup().fight_i_d());
    *game.Run.mutable_fighters() = heroIDs;
    // The fight is now active instead of locked. If the player leaves it, the next `GetTrialState`
    // locks it again with the heroes stored here.
    fights.clear_locked_fight();
    auto& active = *fights.mutable_active_fight();
    active.set_fight_i_d(reply.setup().fight_i_d());
    active.set_encounter_i_d(game.Tier().clear_node_id());
    *active.mutable_slot_character_i_ds() = heroIDs;
    *reply.mutable_mission_state() = _missions.SetFightsOn(game.Player, missionID, fights);
    *reply.mutable_state() = game.State;
    return reply;
}

// The extras describe the tier and fight at the time of the call, so `End` must build its entries
// before it moves on to the next fight.
TrialsService::Entries TrialsService::Points(const Game& game, const char* source, int64_t points) {
    Entries entries;
    Broker::Entry& entry = *entries.add_entries();
    entry = Entry("tar", game.Trial->id(), points);
    const auto tell = [&entry](const char* key) {
        auto& extra = *entry.add_extras();
        extra.set_key(key);
        return extra.mutable_value();
    };
    tell("src")->set_string_value(source);
    tell("tier")->set_number_value(game.State.tier_index());
    tell("tierId")->set_string_value(game.Tier().id());
    tell("fight")->set_number_value(game.State.fight());
    return entries;
}

// Settles a fight in an order that matters: it works out the points, takes the pips, gives or
// takes the points and only then advances the fight and tier. If `Preview` ran after `Tire` had
// been stored, it would count the lowered pips and pay less. `state` refers to the saved data, so
// `at_risk` changes during the broker calls below.
void TrialsService::End(Game& game, bool isWon, FightResult& result,
                        EncounterOpResponse& encounter) {
    TrialState& state = game.State;
    const std::string& missionID = game.Trial->mission_id();
    const PreviewPointsResponse points = Preview(game, game.Run.fighters());
    // Without points, the player has nothing to lose or recover and simply begins the run again.
    const bool beginsAgain = !isWon && state.at_risk() < 1;
    auto fights = _missions.FightsOn(game.Player, missionID);
    Tire(game, fights);
    // This follows `Tire`, which adds entries for the fighters. Without entries, the heroes have
    // all their pips when the run begins again.
    if (beginsAgain) fights.clear_team_characters();
    fights.clear_active_fight();
    fights.clear_locked_fight();
    *encounter.mutable_mission_state() = _missions.SetFightsOn(game.Player, missionID, fights);

    _leaderboards.Count(game.Player, "fights-played");
    result.set_won(isWon);
    if (isWon) {
        _leaderboards.Count(game.Player, "fights-won");
        const bool wasChallengeMet = IsChallengeMet(game);
        result.set_points_earned(points.points());
        result.set_cleared_tier(points.clears_tier());
        state.set_streak(state.streak() + 1);
        state.set_best_streak(std::max(state.best_streak(), state.streak()));
        // The win and the clear are separate entries that add up to the points earned, such as 125
        // and 50 for 175.
        Entries earned = Points(game, "win", points.points() - points.clear_points());
        if (points.clear_points() > 0) {
            earned.MergeFrom(Points(game, "clear", points.clear_points()));
        }
        const std::string& node = game.Tier().clear_node_id();
        if (points.clears_tier() && !node.empty()) {
            // The points are handed over along with the node, so they aren't given through the
            // broker here as well. The assignment replaces the whole reply, including the mission
            // state set above.
            encounter = _missions.WinNode(game.Player, missionID, node, std::move(earned));
            encounter.set_post_match_extract_name("trials::tier_clear");
        } else {
            *encounter.mutable_exchange_result() = _brokerage.Give(game.Player, earned);
        }
        const int64_t bonus = state.challenge().bonus_points();
        if (bonus > 0 && !wasChallengeMet && IsChallengeMet(game)) {
            const auto given = _brokerage.Give(game.Player, Points(game, "challenge", bonus));
            encounter.mutable_exchange_result()->mutable_ledger()->MergeFrom(given.ledger());
            result.set_challenge_bonus(bonus);
        }
        state.set_fight(state.fight() + 1);
        // After a clear, the fights start at 0 again, in the next tier or, after the last one, in
        // the same tier. With three tiers, clearing index 2 leaves the index at 2 and sets
        // `repeating`.
        if (points.clears_tier()) {
            state.set_fight(0);
            const bool isLast = state.tier_index() + 1 == game.Trial->tiers_size();
            state.set_repeating(isLast);
            if (!isLast) state.set_tier_index(state.tier_index() + 1);
            // The index has already advanced, so this is the highest tier reached, not the highest
            // cleared: clearing tier 0 of three makes it 1.
            state.set_best_tier_index(std::max(state.best_tier_index(), state.tier_index()));
        }
    } else {
        // The cast drops the fraction, so 101 points with a loss of 0.5 cost 50. It must be worked
        // out before `Take` lowers the points at risk.
        const auto penalty = static_cast<int64_t>(state.at_risk() * game.Script->loss());
        result.set_points_lost(penalty);
        *encounter.mutable_exchange_result() =
            _brokerage.Take(game.Player, penalty > 0 ? Points(game, "loss", penalty) : Entries());
        state.set_streak(0);
        // A pending loss blocks `Start`. The cost grows with the recoveries since the last
        // cashout: a base cost of 10 gives 10, then 20, then 30.
        if (!beginsAgain) {
            state.set_loss_pending(true);
            state.set_loss_penalty(penalty);
            state.set_recover_cost(game.Script->recover_cost() * (state.recover_count() + 1));
        }
    }
    // An empty id means that no fight is on, which `Cashout` requires. `Arrange` follows so that
    // the state in the reply shows the new tier and fight.
    game.Run.clear_fight_i_d();
    game.Run.clear_fighters();
    Arrange(game);
    *result.mutable_state() = state;
}

void TrialsService::Cashout(Game& game, CashoutResponse& reply) {
    TrialState& state = game.State;
    // A locked fight keeps its id, so it must be fought or abandoned before the run can be cashed
    // out.
    if (!game.Run.fight_i_d().empty()) throw BadRequest("a fight is in progress");
    // After a loss, a cashout is possible even with no points left, because the player may not
    // want to pay for a recovery. `End` has already taken the penalty from the points.
    if (state.at_risk() < 1 && !state.loss_pending())
        throw BadRequest("there are no points to cash out");
    // Both numbers must be read before `state` is overwritten.
    const int64_t points = state.at_risk();
    const int64_t before = state.banked_points();
    const bool isBestOnly = game.Trial->score_aggregation() == SCORE_AGGREGATION_MAX;
    // Starting from an empty state ends the run: what isn't copied here is dropped, such as the
    // points at risk, the tier, the streaks, a pending loss and the number of recoveries.
    TrialState next;
    next.set_trial_i_d(game.Trial->id());
    next.set_best_tier_index(state.best_tier_index());
    // With 500 points banked and 300 at risk, a trial that counts the best run stays at 500 and
    // reports 0 as banked. Otherwise the total becomes 800 and the reply says 300.
    next.set_banked_points(isBestOnly ? std::max(before, points) : before + points);
    next.set_runs_used(state.runs_used() + 1);
    // A maximum of 0 means no limit. With a maximum of 3, the third cashout sets the mark, which
    // `Enter` clears when the trial opens again.
    next.set_out_of_runs(game.Trial->max_runs() > 0 && next.runs_used() >= game.Trial->max_runs());
    state = next;
    Arrange(game);

    reply.set_banked(state.banked_points() - before);
    Entries score;
    // The leaderboard entry holds the points of this run, not the banked total.
    if (points > 0 && !game.Trial->leaderboard_id().empty()) {
        *score.add_entries() = Entry("score", game.Trial->leaderboard_id(), points);
    }
    *reply.mutable_exchange_result() = _brokerage.Give(game.Player, score);
    *reply.mutable_state() = state;
    const std::string& missionID = game.Trial->mission_id();
    auto run = _missions.FightsOn(game.Player, missionID);
    // Removing the entries gives the heroes all their pips for the next run.
    run.clear_team_characters();
    MissionItems::EndBoosts(game.Player, missionID);
    *reply.mutable_mission_state() = _missions.SetFightsOn(game.Player, missionID, run);
}

void TrialsService::Recover(Game& game, RecoverResponse& reply) {
    TrialState& state = game.State;
    if (!state.loss_pending()) throw BadRequest("there is no lost fight to recover");
    Entries cost;
    *cost.add_entries() = Entry("itm", "trials/recovery/base", state.recover_cost());
    // One exchange takes the cost and puts the penalty back at risk. It comes before the changes
    // to the state, so if it throws, the loss stays pending.
    _brokerage.Exchange(game.Player, cost, Points(game, "recover", state.loss_penalty()));
    reply.set_cost(state.recover_cost());
    reply.set_restored(state.loss_penalty());
    state.set_streak(state.best_streak());
    // `End` multiplies the base cost by this count plus one, so the next recovery costs more.
    state.set_recover_count(state.recover_count() + 1);
    state.set_loss_pending(false);
    state.clear_loss_penalty();
    state.clear_recover_cost();
    *reply.mutable_state() = state;

    // The heroes who lost can continue the run. The others may be knocked out, too.
    const std::string& missionID = game.Trial->mission_id();
    auto run = _missions.FightsOn(game.Player, missionID);
    // These ids were stored by `Tire`, and they are needed because `End` has cleared the run's own
    // list of fighters.
    for (const std::string& id : run.previous_fight_characters()) {
        TeamHero* const hero = HeroIn(*run.mutable_team_characters(), id);
        if (IsKnockedOut(hero)) hero->clear_health();
    }
    MissionProgressEvent changed;  // makes the client refresh the mission
    changed.set_mission_id(missionID);
    changed.set_progress_state(_missions.SetFightsOn(game.Player, missionID, run).progress_state());
    game.Player.Push(changed);
}

}  // namespace localserver
