#pragma once

#include <exception>
#include <memory>
#include <string>
#include <vector>

#include "base/Observable.h"
#include "base/Task.h"
#include "devtools/fightsim/FightSimConfig.h"
#include "devtools/fightsim/FightSimFiles.h"

namespace game {
class SimulationContent;
}
namespace simulation {
class FightData;
class Frame;
class Session;
}  // namespace simulation

namespace devtools {

/// Plays batches of fights between AI teams, as fast as possible and without rendering, and counts
/// the results. `ConfigFile` defines the matchups. Main thread.
class FightSim : public std::enable_shared_from_this<FightSim> {
public:
    /// Both are in the device's data folder. Each run that is saved gets a folder of its own in
    /// `OutputFolder`.
    static constexpr const char *ConfigFile = "fightSimConfig.yaml", *OutputFolder = "fightsim";

    /// The results of all fights of one matchup.
    struct MatchupResult {
        std::string Name;
        int LeftWins = 0, RightWins = 0, Draws = 0;
        /// Fights aborted by an error of the simulation. They aren't counted in the other fields.
        int Failures = 0;
        int64_t TotalFrames = 0;
        double TotalSeconds = 0;  ///< simulated time
        double TotalMs = 0;       ///< real time that the simulation took
        /// Sums of the teams' remaining health, from 0 to 1 for each fight.
        double TotalLeftHealth = 0, TotalRightHealth = 0;

        int Fights() const { return LeftWins + RightWins + Draws; }
    };

    /// Plays all fights. Call it only once. The task never fails: an error ends the run and becomes
    /// the final status.
    base::Task<> BeginSim();

    /// What the run is doing, as one line of text. The properties below are up to date whenever it
    /// changes.
    base::Observable<std::string> StatusAsObservable() const { return _status; }
    bool IsOver() const { return _isOver; }
    /// True if an error has ended the run, or if any fight was aborted.
    bool HasFailed() const;
    int64_t CompletedFights() const { return _completedFights; }
    int64_t TotalFights() const { return _totalFights; }
    /// The matchups that are complete.
    const std::vector<MatchupResult>& Results() const { return _results; }

    /// Plays a new fight until it is decided, for at most three minutes, and returns the number of
    /// ticks played. Throws if the simulation fails.
    static int RunSim(simulation::Session& fight);

private:
    base::Task<> Run();
    base::Task<> PlayMatchup(FightSimMatchup matchup, std::string status);
    /// Adds the fight's result to `_result`.
    base::Task<> PlayFight(std::shared_ptr<const simulation::FightData> fight, int index);
    void Fail(const std::exception_ptr& error) const;

    const base::BehaviorSubject<std::string> _status{"Initializing..."};
    bool _isOver = false;
    int64_t _completedFights = 0, _totalFights = 0;
    std::vector<MatchupResult> _results;
    MatchupResult _result;  // of the current matchup

    FightSimConfig _config;
    SpecialsByCharacter _specials;
    std::shared_ptr<game::SimulationContent> _content;
    std::unique_ptr<FightSimFiles> _files;  // null unless the run is saved on the device
};

}  // namespace devtools
