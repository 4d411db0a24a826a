#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>

#include "base/DisposableCollection.h"
#include "base/Task.h"
#include "engine/core/Component.h"
#include "game/flow/LoginGameStateConfig.h"
#include "game/tutorials/FrontEndScriptingManager.h"
#include "pursuits/tutorials/TutorialsManager.h"

namespace game {

/// Starts the tutorials that are due and plays the scripts of their steps. After each change it
/// checks all tutorials in the next frame. The progress itself is kept only by the server. There is
/// one instance, whose node outlives all scenes. Main thread only.
class GameTutorialsManager final : public engine::Component {
public:
    /// Returns null before the first `Init`.
    static GameTutorialsManager* Instance();
    /// Starts to play the tutorials of the player who is logged in. Only the first call for each
    /// platform client has an effect.
    static void Init(const GameStateTutorialConfig& config);
    /// Returns true when unfinished tutorials of the last session have been marked as failed, or
    /// when the developer's settings have been applied.
    bool IsInitialized() const { return _isInitialized; }
    /// Returns true if a tutorial has requested its fight, false if none has, and nothing while a
    /// tutorial is still starting or the tutorials haven't been checked since the last change.
    std::optional<bool> LeadsIntoFight() const;

    // Called by scripts.
    /// Continues with the next step. If `isSkipped`, the player has refused the current one.
    void ProgressTutorial(const ScriptInstance& script, bool isSkipped = false);
    /// An empty id stands for the tutorial to which the script belongs.
    void SendTutorialAction(const ScriptInstance& script, std::string tutorialId,
                            const std::string& actionId);

    /// For developers: continues the tutorial at this step.
    void DebugSetTutorialProgressToStep(const pursuits::TutorialAssetID& id, uint32_t stageIdx,
                                        uint32_t stepIdx);

    void OnCreate() override;
    void Update() override;
    void OnDestroy() override;

private:
    using Progress = pursuits::TutorialProgressWithState;

    /// The current step of a tutorial.
    struct Step {
        /// Identifies the run, the step and the attempt.
        std::string Key;
        /// The stage of the fight in which the step is played; empty in the menus.
        std::string StageID;
        FrontEndScriptingManager::Graph Script;  ///< null if the step has none
        const char* Runner = simulation::MENU_RUNNER;
        bool IsPlayed = false;
        /// The server couldn't be reached or refused, or another fight was on. A finished step is
        /// reported again, and any other step is repeated when the player returns home.
        bool HasFailed = false;
        /// Set once the player has finished the step. All reports about the step have this nonce,
        /// so that the server counts only one of them.
        std::string Nonce;
        bool IsSkipped = false;  ///< The player has finished the step by refusing it.
        std::optional<ScriptInstance> Playing;  ///< set once the script is running
    };

    void Begin();
    base::Task<> Prepare();
    void Direct();
    base::Task<> Start(pursuits::TutorialAssetID id);
    void Follow(const Progress& progress);
    bool CanPlay(const Step& step) const;
    void Play(const std::string& tutorialId, Step& step);
    /// Tells the server that the player has finished the step.
    void Report(const std::string& tutorialId, Step& step);
    /// Marks the step to be repeated, or only its report, unless another step has replaced it.
    void Fail(const std::string& tutorialId, const std::string& key, bool canReportAgain = false);
    /// If another attempt may help after this error, plans it and returns true.
    bool RepeatLater(const std::exception_ptr& error);
    /// Repeats the calls that failed because of the connection.
    void RepeatCalls();
    /// Repeats everything that has failed, because the player has returned home.
    void RepeatFailed();
    static void Stop(const Step& step);
    bool IsCompleted(const std::string& tutorialId) const;
    bool CanStart(const pursuits::TutorialAssetID& id,
                  const pursuits::TutorialsManager::Tutorial& tutorial) const;
    std::map<std::string, Step>::iterator Find(const ScriptInstance& script);

    GameStateTutorialConfig _config;
    std::weak_ptr<platform::Root> _root;
    std::string _player;
    std::string _gameState;  ///< the current game state; empty during a switch
    bool _isInitialized = false;
    bool _hasChanged = false;
    bool _isSkipping = false;
    std::map<std::string, Step> _steps;  ///< by tutorial id
    /// Tutorials that have been requested but aren't in progress yet.
    std::set<std::string> _asked;
    /// Tutorials that couldn't be started. If the value is true, only the connection was at fault,
    /// and they are requested again at home; otherwise when the player makes progress.
    std::map<std::string, bool> _refused;
    std::optional<base::Ticks> _nextAttempt;  ///< when to repeat failed calls; empty if none failed
    /// True while failed calls are repeated without the player's help. The player has already been
    /// told that they failed.
    bool _isWaitingForConnection = false;
    base::Subscription _changes;
    base::DisposableCollection _subs;
};

}  // namespace game
