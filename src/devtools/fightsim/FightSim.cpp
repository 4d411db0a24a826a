/*
 * Plays batches of fights between AI teams and collects their results by matchup. `BeginSim`
 * guards `Run`, which loads the config, logs in, loads the content once and then plays the
 * matchups one after another. For each fight the server supplies the setup, `PlayFight` simulates
 * it and adds to `_result`, and a finished matchup moves that to `_results`. Simulation blocks the
 * main thread, with a frame between fights for the window. Progress and errors are published
 * through `_status`. An error within a simulation costs one fight, whereas one in the setup ends
 * the batch.
 */
#include "devtools/fightsim/FightSim.h"

#include <algorithm>

#include "base/CompositeFormat.h"
#include "base/MainThread.h"
#include "base/ScopeGuard.h"
#include "base/Stopwatch.h"
#include "base/Unhandled.h"
#include "devtools/fightsim/Yaml.h"
#include "devtools/launcher/LogInOnce.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"
#include "game/client/ZEK.h"
#include "game/config/ZEKConfig.h"
#include "game/fight/AutoReplaySaver.h"
#include "game/fight/CombatLog.h"
#include "game/fight/FightReport.h"
#include "game/fight/FightSetupUtils.h"
#include "game/steps/fight/SimulationSteps.h"
#include "game/wiring/ConnectZEK.h"
#include "heroes/roster/CharactersManager.h"
#include "modes/fighting/FightingManager.h"
#include "simulation/fight/commands/FightCommands.h"
#include "simulation/fight/fighters/RoundResultUtils.h"
#include "simulation/fight/fighters/TeamUtils.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/variables/VariablesService.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"
#include "trov/services/fighting/common/v1/fighting.pb.h"
#include "trov/services/fighting/diagnostic/fighting.pb.h"

namespace devtools {
namespace {

using base::CompositeFormat;
using game::ManagerOf;
using modes::FightingManager, modes::FightResultState;
using simulation::Frame, simulation::Runners;

/// AI teams fight alike in every arena.
constexpr const char* Arena = "Lattix/DB/Maps/Courtyard";

// Simulated time, not real time. At 60 ticks per second, the limit is 10800 ticks.
constexpr int MAX_FIGHT_DURATION_SECONDS = 180;
/// In ticks. The fighters have been spawned by then.
constexpr int DELAY_FRAMES_BEFORE_PLAYER_READY = 5;

base::Task<> LogIn() {
    const game::ZEKConfig config;
    // Both checks let a batch reuse a connection and a login that already exist.
    if (!game::ZEK::CurrentRoot()) game::ConnectZEK(config.ToZekSDKConfig());
    if (!game::ZEKUtils::IsLoggedIn()) co_await LogInOnce(config.Authenticator);
}

/// Returns 1 for the left team, 2 for the right one, and -1 if there is no winner.
int GetWinningTeam(const Frame& f) {
    const auto* const team =
        f.TryGet<simulation::TeamComponent>(simulation::TeamUtils::GetWinningTeam(f));
    return team ? team->TeamID : -1;
}

/// Returns the team's remaining health, from 0 to 1.
double GetTeamHealthPct(const Frame& f, int id) {
    namespace Variables = simulation::VariableConstants;
    const auto* const team =
        f.TryGet<simulation::TeamComponent>(simulation::TeamUtils::GetTeamByID(f, id));
    if (!team) return 0;
    // Health is added up before dividing, so fighters count by their maximum. With 50 of 100 and
    // 300 of 300, the team has 350 / 400 = 0.875.
    double health = 0, most = 0;
    for (const simulation::EntityRef fighter : {team->MainFighter, team->BenchFighter}) {
        const auto read = [&](const auto& variable) {
            const auto value = simulation::Variables(f).TryGetVariable(f, fighter, variable);
            // A missing fighter or variable adds nothing to either sum, so a team of one is
            // measured by its main fighter alone.
            return value ? value->GetFP().ToDouble() : 0;
        };
        // Health below zero counts as zero, or it would reduce the partner's share.
        health += std::max(0.0, read(Variables::hp));
        most += read(Variables::max_hp);
    }
    return most > 0 ? health / most : 0;
}

/// Reports the end of a fight, which the server expects for each fight it has started. If that
/// fails, the batch goes on.
base::Task<> ReportFightToServer(FightResultState result,
                                 FightingManager::FightEncounterResolveData report,
                                 std::string replay, std::string combatLog) {
    try {
        // Keep the connection open until this function ends.
        const auto root = game::ZEK::CurrentRoot();
        auto& fighting = ManagerOf<FightingManager>();
        // The fight must be ended with its result before it is finalized with its recordings.
        co_await fighting.EndActiveFight(result, std::move(report));
        const auto info = co_await fighting.FinalizeFight(std::move(replay), std::move(combatLog));
        if (info) engine::Log::Information("FightSim: Fight finalized with ID: " + info->FightID);
    } catch (const std::exception& error) {
        engine::Log::Warning(std::string("FightSim: Failed to report fight to server: ") +
                             error.what());
    }
}

}  // namespace

// Two sources are needed: the next fight's progress text overwrites an error in the status, but
// the count of failures stays. The current matchup's count joins in when the matchup is finished.
bool FightSim::HasFailed() const {
    return _status.Value().starts_with("ERROR: ") ||
           std::ranges::any_of(
               _results, [](int failures) { return failures > 0; }, &MatchupResult::Failures);
}

void FightSim::Fail(const std::exception_ptr& error) const {
    engine::Log::Exception(error, "FightSim");
    // `HasFailed` recognizes errors by this prefix, so both must change together.
    _status.OnNext("ERROR: " + base::MessageOf(error));
}

base::Task<> FightSim::BeginSim() {
    // Keeps the simulation alive across the waits below, even if its owner lets go of it.
    const auto hold = shared_from_this();
    const auto run = Run();
    // Waits for the end, whether successful or not. The error is then read from the task and
    // turned into a status.
    co_await run.Ended();
    if (run.Error()) Fail(run.Error());
    // Set after the error has been published, so whoever sees the end also sees the failure.
    _isOver = true;
}

base::Task<> FightSim::Run() {
    const std::filesystem::path& data = engine::Device::Current().DataPath;
    _config = FightSimConfig::Load(data / ConfigFile);
    const std::vector<FightSimMatchup> matchups = ExpandMatchups(_config);
    // For example, 3 matchups with 100 fights each give 300. The cast makes the multiplication 64
    // bits wide.
    _totalFights = static_cast<int64_t>(matchups.size()) * _config.NumFightsPerMatchup;
    if (_config.SaveLocal) {
        // Created only for local saving. A null `_files` is how the later steps know not to write.
        _files = std::make_unique<FightSimFiles>(data / OutputFolder);
        _files->SaveConfig(WriteYaml(_config));
    }
    _status.OnNext(CompositeFormat("Loaded {0} matchup(s), {1} fights each. Logging in...",
                                   matchups.size(), _config.NumFightsPerMatchup));
    // Must come before the managers are used below: the characters and the fights' setups come
    // from the logged-in client.
    co_await LogIn();
    if (_config.RandomizeSpecials) {
        _status.OnNext("Fetching available specials...");
        _specials = SpecialsByCharacter(ManagerOf<heroes::CharactersManager>());
        engine::Log::Information(
            CompositeFormat("FightSim: Loaded specials for {0} character(s)", _specials.Count()));
    }
    _status.OnNext("Logged in. Loading assets...");
    // Loaded once and shared by all fights of the batch.
    _content = co_await game::SimulationContent::Load();

    for (size_t i = 0; i < matchups.size(); ++i) {
        co_await PlayMatchup(matchups[i], CompositeFormat("Matchup {0}/{1}: {2}", i + 1,
                                                          matchups.size(), matchups[i].Name));
    }
    _status.OnNext(CompositeFormat("Complete! {0} fights across {1} matchup(s).", _totalFights,
                                   matchups.size()));
}

// The matchup is a copy that belongs to this coroutine. It survives the waits, and random specials
// don't alter the caller's list.
base::Task<> FightSim::PlayMatchup(FightSimMatchup matchup, std::string status) {
    _status.OnNext(status);
    // Starts the counts afresh. `PlayFight` adds to this object until it is moved to the results.
    _result = {.Name = matchup.Name};
    if (_files) _files->BeginMatchup(matchup.Name);
    for (uint32_t i = 0; i < _config.NumFightsPerMatchup; ++i) {
        _status.OnNext(
            CompositeFormat("{0} — Fight {1}/{2}", status, i + 1, _config.NumFightsPerMatchup));
        // Done before each request, so the fights of one matchup can differ in their specials.
        if (_config.RandomizeSpecials) _specials.Randomize(matchup);
        const auto root = game::ZEK::CurrentRoot();
        const auto setup =
            co_await ManagerOf<FightingManager>().StartDebugFight(BuildFightRequest(matchup));
        co_await PlayFight(game::FightSetupUtils::ToFightData(
                               *setup, _content->Assets, ManagerOf<heroes::CharactersManager>()),
                           static_cast<int>(i));
        // Counts failed simulations too, as `PlayFight` handles their exceptions itself.
        ++_completedFights;
        // Let the window show the progress before the next fight blocks the main thread.
        co_await base::NextFrame();
    }
    _results.push_back(std::move(_result));
}

base::Task<> FightSim::PlayFight(std::shared_ptr<const simulation::FightData> fight, int index) {
    const auto log = std::make_shared<game::CombatLog>();
    // Must begin before the session starts, or the log could miss the first events.
    const auto following = game::CombatLog::Follow(log);
    const auto session =
        game::StartLocally(*fight, _content, game::LocalConfigOf(*fight, *_content, Arena));
    // Shuts the runner down however this function ends, so the next fight can start its own.
    const base::ScopeGuard end([] { Runners::Instance().Shutdown(simulation::FIGHT_RUNNER); });

    const bool isKept = _files || _config.UploadToServer;
    base::Stopwatch stopwatch;
    stopwatch.Restart();
    // This value is reported if the simulation throws before a result is known.
    FightResultState result = FightResultState::Abandon;
    try {
        const int ticks = RunSim(*session);
        // Measured without the extra updates below, which serve just the recordings.
        stopwatch.Stop();
        const Frame& frame = *session->VerifiedFrame();
        const int winner = GetWinningTeam(frame), rate = frame.UpdateRate();
        // Read before the extra updates, which let the fight run on and could change the health.
        const double left = GetTeamHealthPct(frame, 1), right = GetTeamHealthPct(frame, 2);
        // Continue until the log is complete, so that the replay includes the victory animation and
        // the result.
        for (int i = 0; isKept && winner > 0 && !log->IsComplete() && i < 10 * rate; ++i) {
            session->Update(1.0 / rate);
        }
        // The result is seen from the left team, so only its victory is a Win.
        result = winner == 1 ? FightResultState::Win : FightResultState::Loss;
        // The tallies follow the updates that may throw, so a fight counts as a failure or as a
        // result, not as both. A winner of -1, such as at the time limit, is a draw.
        ++(winner == 1 ? _result.LeftWins : winner == 2 ? _result.RightWins : _result.Draws);
        _result.TotalLeftHealth += left;
        _result.TotalRightHealth += right;
        _result.TotalFrames += ticks;
        // The cast keeps fractions: 90 ticks at 60 per second are 1.5 seconds, not 1.
        _result.TotalSeconds += static_cast<double>(ticks) / rate;
        _result.TotalMs += std::chrono::duration<double, std::milli>(stopwatch.Elapsed()).count();
    } catch (const std::exception&) {
        Fail(std::current_exception());
        ++_result.Failures;
    }
    // Saving takes several frames, during which the fight must not go on.
    session->IsUpdateDisabled = true;

    if (!isKept) co_return;
    const std::string combatLog = log->ToJson();
    const std::string replay = co_await game::AutoReplaySaver::Save();
    if (_config.UploadToServer) {
        const Frame& frame = *session->VerifiedFrame();
        // The statistics are taken for the left team, to agree with the reported result.
        const auto left = simulation::TeamUtils::GetTeamByID(frame, 1);
        co_await ReportFightToServer(
            result,
            game::FightReport::ExtractGameOverStats(frame, static_cast<uint32_t>(left.Index)),
            replay, combatLog);
    }
    if (_files) {
        // The index starts at 0, whereas the status counts fights from 1.
        _files->SaveReplay(replay, index);
        _files->SaveCombatLog(combatLog, index);
    }
}

// Advances the fight until the round is over or the time limit is reached, and returns the number
// of ticks. The limit also ends fights in which neither team can win.
int FightSim::RunSim(simulation::Session& fight) {
    const int rate = fight.Arguments().Settings.UpdateRate;
    int ticks = 0;
    while (ticks < rate * MAX_FIGHT_DURATION_SECONDS &&
           !simulation::RoundResultUtils::IsRoundOver(*fight.VerifiedFrame())) {
        // Advances by the length of one tick, so that counting the calls counts ticks.
        fight.Update(1.0 / rate);
        // True once, right after the fifth tick. Then every local player reports ready, as no one
        // is there to do it by hand.
        if (++ticks != DELAY_FRAMES_BEFORE_PLAYER_READY) continue;
        for (const simulation::PlayerRef player : fight.LocalPlayers()) {
            fight.SendCommand(player, std::make_shared<simulation::CommandPlayerReady>());
        }
    }
    return ticks;
}

}  // namespace devtools
