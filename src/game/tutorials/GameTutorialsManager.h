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

/// Directs the tutorials: starts those whose time has come, and plays the scripts of their steps.
/// After any change it goes over all of them, in the next frame. The server alone says how far the
/// player is. A component of a node that outlives all scenes; there is one. Main thread.
class GameTutorialsManager final : public engine::Component {
public:
    /// Null before the first `Init`.
    static GameTutorialsManager* Instance();
    /// For the player who is logged in. Once for each; from then on his tutorials are played.
    static void Init(const GameStateTutorialConfig& config);
    /// What was left over from the last time has been failed, or what developers wish is done.
    bool IsInitialized() const { return _isInitialized; }
    /// Whether a tutorial has asked for its fight; none while one is still to begin.
    std::optional<bool> LeadsIntoFight() const;

    // For scripts.
    void ProgressTutorial(const ScriptInstance& script);
    /// An empty id stands for the script's own tutorial.
    void SendTutorialAction(const ScriptInstance& script, std::string tutorialId,
                            const std::string& actionId);

    /// For developers: begins that step.
    void DebugSetTutorialProgressToStep(const pursuits::TutorialAssetID& id, uint32_t stageIdx,
                                        uint32_t stepIdx);

    void OnCreate() override;
    void Update() override;
    void OnDestroy() override;

private:
    using Progress = pursuits::TutorialProgressWithState;

    /// The step of a run that is played.
    struct Step {
        /// Differs between runs, steps and attempts.
        std::string Key;
        /// The stage of the fight in which it is played; empty in the menus.
        std::string StageID;
        FrontEndScriptingManager::Graph Script;  ///< null for none
        const char* Runner = simulation::MENU_RUNNER;
        bool IsPlayed = false;
        /// The server hasn't heard of it, or refused, or another fight was on: at the next entry
        /// into home it begins anew.
        bool HasFailed = false;
        std::optional<ScriptInstance> Playing;  ///< once it has begun
    };

    void Begin();
    base::Task<> Prepare();
    void Direct();
    base::Task<> Start(pursuits::TutorialAssetID id);
    void Follow(const Progress& progress);
    bool CanPlay(const Step& step) const;
    void Play(const std::string& tutorialId, Step& step);
    /// The step must be repeated, unless another one has taken its place.
    void Fail(const std::string& tutorialId, const std::string& key);
    void RepeatFailed();
    static void Stop(const Step& step);
    bool IsCompleted(const std::string& tutorialId) const;
    bool CanStart(const pursuits::TutorialAssetID& id,
                  const pursuits::TutorialsManager::Tutorial& tutorial) const;
    std::map<std::string, Step>::iterator Find(const ScriptInstance& script);

    GameStateTutorialConfig _config;
    std::weak_ptr<platform::Root> _root;
    std::string _player;
    std::string _gameState;  ///< where the game was last; empty on its way
    bool _isInitialized = false;
    bool _hasChanged = false;
    bool _isSkipping = false;
    std::map<std::string, Step> _steps;  ///< by their tutorials
    /// The tutorials whose start has been asked for, until they are in progress.
    std::set<std::string> _asked;
    /// Those that haven't started, and whether only the connection was to blame. Then they are
    /// asked for again at home, else once the player gets further.
    std::map<std::string, bool> _refused;
    base::Subscription _changes;
    base::DisposableCollection _subs;
};

}  // namespace game
