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

/// Lets computers fight by the hundred, as fast as they go and without a picture, and counts how it
/// ends. `ConfigFile` says who fights whom. Main thread.
class FightSim : public std::enable_shared_from_this<FightSim> {
public:
    /// Both are among the device's own files; each run that is kept has a folder in the latter.
    static constexpr const char *ConfigFile = "fightSimConfig.yaml", *OutputFolder = "fightsim";

    /// What came of the fights of a matchup.
    struct MatchupResult {
        std::string Name;
        int LeftWins = 0, RightWins = 0, Draws = 0;
        int Failures = 0;  ///< fights whose simulation broke off; they count for nothing else
        int64_t TotalFrames = 0;
        double TotalSeconds = 0;                           ///< of the fights' own time
        double TotalMs = 0;                                ///< that it took to play them
        double TotalLeftHealth = 0, TotalRightHealth = 0;  ///< 1 for a team that wasn't hurt

        int Fights() const { return LeftWins + RightWins + Draws; }
    };

    /// Plays all fights; once. The task doesn't fail: an error ends the run, and is its last
    /// status.
    base::Task<> BeginSim();

    /// What it is doing, in one line. What else is told here is up to date whenever that changes.
    base::Observable<std::string> StatusAsObservable() const { return _status; }
    bool IsOver() const { return _isOver; }
    /// Whether an error has ended it, or a fight has broken off.
    bool HasFailed() const;
    int64_t CompletedFights() const { return _completedFights; }
    int64_t TotalFights() const { return _totalFights; }
    /// The matchups that are over.
    const std::vector<MatchupResult>& Results() const { return _results; }

    /// Plays a fight that has just begun until it is decided, three minutes at most, and returns
    /// how many ticks that took. An error of the simulation leaves by this call.
    static int RunSim(simulation::Session& fight);

private:
    base::Task<> Run();
    base::Task<> PlayMatchup(FightSimMatchup matchup, std::string status);
    /// Adds how it ends to the present result.
    base::Task<> PlayFight(std::shared_ptr<const simulation::FightData> fight, int index);
    void Fail(const std::exception_ptr& error) const;

    const base::BehaviorSubject<std::string> _status{"Initializing..."};
    bool _isOver = false;
    int64_t _completedFights = 0, _totalFights = 0;
    std::vector<MatchupResult> _results;
    MatchupResult _result;  // of the present matchup

    FightSimConfig _config;
    SpecialsByCharacter _specials;
    std::shared_ptr<game::SimulationContent> _content;
    std::unique_ptr<FightSimFiles> _files;  // null unless the run is kept
};

}  // namespace devtools
