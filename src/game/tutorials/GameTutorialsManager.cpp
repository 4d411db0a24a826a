/*
 * Keeps the scripts being played in line with the player's tutorial progress. Changes of progress,
 * game state or session set _hasChanged, and the next Update lets Direct compare the progress map
 * with _steps: it stops scripts that are no longer wanted, plays those of new steps and starts
 * further tutorials. A script reports the end of its step through ProgressTutorial, and the
 * progress that follows leads back to Direct. Failed calls are repeated after a delay or on return
 * to the home screen. Init must be called with a root in place, and again for each new root.
 */
#include "game/tutorials/GameTutorialsManager.h"

#include <algorithm>

#include "base/Clock.h"
#include "base/Guid.h"
#include "engine/core/CreateKept.h"
#include "engine/device/Log.h"
#include "game/client/ZEK.h"
#include "game/flow/GameStateManager.h"
#include "game/flow/StateNames.h"
#include "game/operators/ErrorOperator.h"
#include "lattix/assets/visual_scripts/common/visual_scripts.pb.h"
#include "modes/fighting/FightingManager.h"
#include "platform/assets/Presentables.h"
#include "platform/core/Root.h"
#include "platform/login/LoginErrors.h"
#include "pursuits/assets/tutorials/client/tutorials.pb.h"
#include "pursuits/services/tutorials/common/v1/tutorials.pb.h"
#include "pursuits/tutorials/DebugTutorialsManager.h"
#include "simulation/scripts/runtime/TrovGraph.h"
#include "simulation/variables/VariableConstants.h"
#include "trov/assets/fighting/common/presentables/presentables.pb.h"
#include "trov/assets/fighting/common/useitems/presentables.pb.h"
#include "ui/core/messages/FightMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace game {

using pursuits::DebugTutorialsManager;
using pursuits::TutorialAssetID;
using pursuits::TutorialsManager;
using simulation::FIGHT_RUNNER;
using simulation::MENU_RUNNER;
using zek::assets::presentables::common::TryGetPresentable;

namespace {

engine::Ref<GameTutorialsManager> instance;

/// Waits for a call and shows its error to the player. Used for calls that nobody else awaits.
base::Task<> Tell(base::Task<> call) {
    co_await call.Ended();
    if (call.Error()) co_await ErrorOperator::Instance().Process(call.Error());
}

/// Returns the fight in which a stage takes place, or nothing for a stage in the menus.
std::optional<std::string> FightOf(const pursuits::assets::tutorials::client::Stage& stage) {
    using namespace trov::assets::fighting::common;
    // Two presentable types can name the fight. If a stage has both, this one wins.
    if (const auto fight = TryGetPresentable<presentables::StandaloneFightEncounterPresentable>(
            stage.presentables())) {
        return fight->standalone_fight_encounter_i_d();
    }
    if (const auto fight = TryGetPresentable<useitems::StandaloneFightEncounterPresentable>(
            stage.presentables())) {
        return fight->standalone_fight_encounter_i_d();
    }
    return std::nullopt;
}

}  // namespace

GameTutorialsManager* GameTutorialsManager::Instance() { return instance.Get(); }

void GameTutorialsManager::Init(const GameStateTutorialConfig& config) {
    if (!instance) {
        engine::CreateKept<GameTutorialsManager>("GameTutorialsManager");
    }
    const auto root = ZEK::Instance().Root();
    // Calling again with the same root changes nothing, so running steps are kept. Another root
    // replaces the configuration and subscription and begins afresh.
    if (instance->_root.lock() == root) return;
    instance->_config = config;
    instance->_root = root;
    instance->_changes = root->MustGetManagerOfType<TutorialsManager>().Changed().Subscribe(
        [](auto) { instance->_hasChanged = true; });
    instance->Begin();
}

void GameTutorialsManager::OnCreate() {
    instance = this;
    _subs.Add(simulation::Runners::Instance().GameDestroyed().Subscribe(
        [this](const simulation::Runners::Ended& ended) {
            // The script handles point to the ended session and must be given up before anything
            // tries to stop those scripts.
            for (auto& [id, step] : _steps) {
                if (step.Runner != ended.Of->Id()) continue;
                step.Playing.reset();
                // The simulation of the menus is restarted, and its scripts must be played again. A
                // fight isn't repeated.
                if (ended.Of->Id() == MENU_RUNNER) step.IsPlayed = !step.Nonce.empty();
            }
            _hasChanged = true;
        }));
    _subs.Add(
        ui::GameUIManager::OnUIMessage<ui::TrovFightForfeitedMessage>().Subscribe([this](auto&) {
            // Otherwise each start of the program would lead into the fight again.
            const auto fight = std::ranges::find_if(_steps, [](const auto& step) {
                return step.second.Runner == FIGHT_RUNNER && step.second.Playing;
            });
            if (fight != _steps.end()) ProgressTutorial(*fight->second.Playing, true);
        }));
    _subs.Add(ui::ScreenManager::Instance()->ScreenState().Subscribe(
        [this](const ui::ScreenStateInfo& info) {
            // Covers coming back from another screen within the Home state. Entering that state
            // from elsewhere is handled in Update.
            const bool isReturn = info.ScreenState == ui::ScreenStates::TransitionIn &&
                                  info.ScreenId == "HomeMenuScreen";
            if (isReturn && _gameState == StateNames::Home) RepeatFailed();
        }));
}

void GameTutorialsManager::OnDestroy() {
    _subs.Clear();
    _changes = {};
}

void GameTutorialsManager::Begin() {
    const auto root = _root.lock();
    // Must be read before _player is overwritten. For the first player there are no scripts of a
    // predecessor, so the menus needn't be restarted.
    const bool isAnother = !_player.empty();
    _player = root->MustGetManagerOfType<platform::ILocalEntityProvider>().LocalEntityID();
    _isInitialized = false;
    _isSkipping = false;
    // Menu scripts need no Stop here, because the restart below ends them together with their
    // session.
    _steps.clear();
    _asked.clear();
    _refused.clear();
    auto* const scripting = FrontEndScriptingManager::Instance();
    if (isAnother && scripting) scripting->Restart();
    if (!_player.empty()) base::FireAndForget(Tell(Prepare()));
}

void GameTutorialsManager::Update() {
    const auto* const states = GameStateManager::Instance();
    // The state is empty during a transition, which makes CanPlay refuse steps of menus and fights
    // alike until the new state is reached.
    const std::string state =
        states && !states->IsTransitioning() ? states->CurrentStateName() : std::string();
    if (state != _gameState) {
        _gameState = state;
        _hasChanged = true;
        if (state == StateNames::Home) RepeatFailed();
    }
    if (_gameState == StateNames::Home && _nextAttempt && base::Clock::Uptime() >= *_nextAttempt) {
        // Marks the lost connection as already shown to the player, so that further failures of
        // these timed repeats stay silent.
        _isWaitingForConnection = true;
        RepeatCalls();
    }
    // The flag is cleared before the call, so a change made while Direct runs leads to another
    // pass in the next frame.
    if (std::exchange(_hasChanged, false)) Direct();
}

// Safe to call repeatedly for the same progress, because Follow recognises steps it already knows
// by their key. Removing finished steps comes first, so their stop commands are queued ahead of
// new scripts.
void GameTutorialsManager::Direct() {
    const auto root = _root.lock();
    if (!root) return;
    auto& tutorials = root->MustGetManagerOfType<TutorialsManager>();
    const std::string player =
        root->MustGetManagerOfType<platform::ILocalEntityProvider>().LocalEntityID();
    // Waits for the player's progress before switching players. The change signal of the tutorials
    // brings the next attempt.
    if (!player.empty() && !tutorials.IsProgressKnown()) return;
    if (player != _player) return Begin();
    if (!_isInitialized || _isSkipping) return;
    const auto& progresses = tutorials.TutorialProgressMap();
    std::erase_if(_steps, [&](const auto& step) {
        const auto progress = progresses.find(step.first);
        if (progress != progresses.end() && progress->second->IsInProgress()) return false;
        Stop(step.second);
        return true;
    });
    for (const auto& [id, progress] : progresses) {
        if (progress->IsInProgress()) Follow(*progress);
    }
    for (const auto& [id, tutorial] : tutorials.TutorialsAssets()) {
        if (!CanStart(id, *tutorial)) continue;
        base::FireAndForget(Tell(Start(id)));
    }
    if (auto* const scripting = FrontEndScriptingManager::Instance()) {
        scripting->SendTutorialMessage(simulation::TutorialMessageType::TutorialStatus);
    }
}

// True as soon as any step belongs to a fight. False is only given when no start is outstanding
// and no change waits for Direct; until then the answer is nothing, meaning not known yet.
std::optional<bool> GameTutorialsManager::LeadsIntoFight() const {
    const auto isFight = [](const auto& step) { return step.second.Runner == FIGHT_RUNNER; };
    if (std::ranges::any_of(_steps, isFight)) return true;
    const bool isKnown = _asked.empty() && !_hasChanged;
    return isKnown ? std::optional(false) : std::nullopt;
}

void GameTutorialsManager::Follow(const Progress& progress) {
    // Progress has arrived, so the tutorial is neither waiting for an answer nor refused any more.
    _asked.erase(progress.TutorialID());
    _refused.erase(progress.TutorialID());
    const auto* const data = progress.CurrentStepData();
    auto* const scripting = FrontEndScriptingManager::Instance();
    if (!data || !scripting) return;
    const auto& now = progress.Current();
    std::string key = progress.AssetID().FullAssetID;
    // The attempt numbers are part of the key, so repeating a step counts as a new one. Instance
    // 7, stage 0, step 2, first attempts give "<id>/7/0/2/1/1"; a second attempt at the step gives
    // "<id>/7/0/2/1/2".
    for (const uint32_t part : {now.instance_i_d(), now.stage_idx(), now.step_idx(),
                                now.stage_attempt_num(), now.step_attempt_num()}) {
        key += "/" + std::to_string(part);
    }
    Step& step = _steps[progress.TutorialID()];
    if (step.Key != key) {
        Stop(step);
        // Resets everything else, including the nonce, failure mark and script handle of the
        // former step.
        step = {.Key = key};
        const auto script =
            TryGetPresentable<lattix::assets::visual_scripts::common::VisualScriptPresentable>(
                data->presentables());
        if (script) {
            step.Script = scripting->Content().Assets.FindByGuid<simulation::TrovGraph>(
                script->q_asset().guid());
            // Without a graph the step is kept but never played, and since its key is known, the
            // error is logged once rather than on each pass.
            if (!step.Script.Id) {
                engine::Log::Error(
                    "GameTutorialsManager: TrovGraph cannot be found for tutorial step " +
                    data->i_d());
            }
        }
        if (const auto fight = FightOf(*progress.CurrentStageData())) {
            step.Runner = FIGHT_RUNNER;
            // Has the form of a fight's MissionID, with which CanPlay compares it.
            step.StageID =
                progress.AssetID().FullAssetID + "/" + progress.CurrentStageData()->i_d();
            if (_gameState != StateNames::Gameplay) {
                ui::GameUIManager::SendUIMessage(
                    ui::TrovStartStandaloneFightMessage(step.StageID, *fight, now.instance_i_d()),
                    nullptr, [id = progress.TutorialID(), key](const auto&, const auto&) {
                        // The key is captured because the answer may come late: Fail ignores it if
                        // the tutorial has moved on to another step.
                        if (instance) instance->Fail(id, key);
                    });
            } else {
                step.HasFailed = !CanPlay(step);  // another fight is on, so repeat the step later
            }
        }
    }
    // Reached on each pass for a known step too, so a script that couldn't be played yet gets
    // another chance when the state changes.
    if (step.Script.Id && !step.IsPlayed && CanPlay(step)) Play(progress.TutorialID(), step);
}

bool GameTutorialsManager::CanPlay(const Step& step) const {
    const bool isInFight = _gameState == StateNames::Gameplay;
    // An empty StageID marks a step of the menus, which can be played in any known state outside a
    // fight.
    if (step.StageID.empty()) return !_gameState.empty() && !isInFight;
    // A step of a fight can only be played in its own fight.
    const auto& fights = _root.lock()->MustGetManagerOfType<modes::FightingManager>();
    const auto fight = fights.ActiveFight();
    return isInFight && fight && fight->MissionID == step.StageID;
}

void GameTutorialsManager::Fail(const std::string& tutorialId, const std::string& key,
                                bool canReportAgain) {
    const auto step = _steps.find(tutorialId);
    if (step == _steps.end() || step->second.Key != key) return;
    step->second.HasFailed = true;
    // The nonce decides what happens next: with one, RepeatCalls reports the step again; without
    // one, RepeatFailed drops it so that it is played anew.
    if (!canReportAgain) step->second.Nonce.clear();
}

// Returns whether the call will be repeated. Errors that aren't transient leave a time that is
// already set untouched.
bool GameTutorialsManager::RepeatLater(const std::exception_ptr& error) {
    if (!platform::IsTransient(error)) return false;
    _nextAttempt = base::Clock::Uptime() + std::chrono::seconds(5);
    return true;
}

void GameTutorialsManager::RepeatCalls() {
    // Cleared before reporting, so that a new failure can set the next time.
    _nextAttempt.reset();
    for (auto& [id, step] : _steps) {
        if (step.HasFailed && !step.Nonce.empty()) Report(id, step);
    }
    // Only refusals marked true are lifted here; the others stay until ProgressTutorial clears
    // them all or progress arrives.
    std::erase_if(_refused, [](const auto& tutorial) { return tutorial.second; });
    _hasChanged = true;
}

void GameTutorialsManager::RepeatFailed() {
    _isWaitingForConnection = false;
    // Must come before the removal: reporting clears HasFailed, so only steps that can't be
    // reported are removed. Direct then follows these as new, which plays their script or requests
    // their fight again.
    RepeatCalls();
    std::erase_if(_steps, [](const auto& step) {
        if (step.second.HasFailed) Stop(step.second);
        return step.second.HasFailed;
    });
}

void GameTutorialsManager::Play(const std::string& tutorialId, Step& step) {
    using simulation::SimString;
    auto& scripting = *FrontEndScriptingManager::Instance();
    auto& assets = scripting.Content().Assets;
    const std::string path = "Lattix/DB/Strings/TutorialIDs/" + tutorialId;
    const bool hasText = assets.FindByPath<SimString>(path) != nullptr;
    if (!hasText) {
        engine::Log::Warning("GameTutorialsManager: no SimString at " + path +
                             "; Local.TutorialID will not be set");
    }
    // Captures id and key instead of the step, because confirmation comes later and the step may
    // be gone or replaced by then. A script that is no longer wanted is stopped at once.
    const auto begun = [tutorialId, key = step.Key](const ScriptInstance& script) {
        if (!instance) return;
        const auto found = instance->_steps.find(tutorialId);
        const bool isWanted = found != instance->_steps.end() && found->second.Key == key;
        if (isWanted) {
            found->second.Playing = script;
        } else {
            FrontEndScriptingManager::Instance()->StopScript(script);
        }
    };
    using simulation::AssetRef;
    // Set before the script is confirmed, so that a further pass doesn't play it twice. It stays
    // false if the simulation isn't running.
    step.IsPlayed = hasText ? scripting.PlayScript(step.Script, step.Runner, begun,
                                                   simulation::VariableConstants::TutorialID,
                                                   AssetRef<SimString>(assets.IdOf(path)))
                            : scripting.PlayScript(step.Script, step.Runner, begun);
}

void GameTutorialsManager::Stop(const Step& step) {
    auto* const scripting = FrontEndScriptingManager::Instance();
    // A script that isn't confirmed yet has no handle to stop; the callback in Play takes care of
    // it.
    if (step.Playing && scripting) scripting->StopScript(*step.Playing);
}

std::map<std::string, GameTutorialsManager::Step>::iterator GameTutorialsManager::Find(
    const ScriptInstance& script) {
    return std::ranges::find_if(_steps,
                                [&](const auto& step) { return step.second.Playing == script; });
}

void GameTutorialsManager::ProgressTutorial(const ScriptInstance& script, bool isSkipped) {
    const auto found = Find(script);
    if (found == _steps.end()) {
        return engine::Log::Error("GameTutorialsManager: No tutorial state found for script");
    }
    _refused.clear();
    _isWaitingForConnection = false;
    // A new nonce for each report by a script. Repeats after a failure go through Report alone and
    // send the same one.
    found->second.Nonce = base::NewGuid();
    found->second.IsSkipped = isSkipped;
    Report(found->first, found->second);
}

void GameTutorialsManager::Report(const std::string& tutorialId, Step& step) {
    const auto root = _root.lock();
    if (!root) return;
    auto& tutorials = root->MustGetManagerOfType<TutorialsManager>();
    const auto progress = tutorials.TutorialProgressMap().find(tutorialId);
    if (progress == tutorials.TutorialProgressMap().end()) return;
    // Not failed while the call is under way, which keeps RepeatCalls from sending it twice.
    step.HasFailed = false;
    platform::CallOptions options;
    options.Headers.Add("zek-nonce", step.Nonce);
    options.HandlesNoResponse = true;
    // Takes its values as parameters, not captures, since the coroutine outlives this lambda
    // object and would otherwise read captures that are gone.
    const auto watch = [](base::Task<> call, std::string id, std::string key) -> base::Task<> {
        co_await call.Ended();
        if (!call.Error() || !instance) co_return;
        const bool isRepeated = instance->RepeatLater(call.Error());
        instance->Fail(id, key, isRepeated);
        // The end of a fight has its own dialog for a lost connection.
        const bool isKnown =
            instance->_isWaitingForConnection || instance->_gameState == StateNames::Gameplay;
        // The first transient failure at home is shown, as _isWaitingForConnection is still false;
        // those of the timed repeats aren't. An error that won't be repeated is shown in any case.
        if (!isRepeated || !isKnown) co_await Tell(call);
    };
    base::FireAndForget(
        watch(tutorials.ProgressTutorial(progress->second->AssetID(), true, step.IsSkipped, nullptr,
                                         nullptr, std::move(options)),
              tutorialId, step.Key));
}

void GameTutorialsManager::SendTutorialAction(const ScriptInstance& script, std::string tutorialId,
                                              const std::string& actionId) {
    const auto found = Find(script);
    // A given id takes precedence over the one of the script's step.
    if (tutorialId.empty() && found != _steps.end()) tutorialId = found->first;
    if (const auto root = _root.lock()) {
        root->MustGetManagerOfType<TutorialsManager>().SendTutorialAction(tutorialId, actionId);
    }
}

void GameTutorialsManager::DebugSetTutorialProgressToStep(const TutorialAssetID& id,
                                                          uint32_t stageIdx, uint32_t stepIdx) {
    const auto set = [](std::shared_ptr<platform::Root> root, TutorialAssetID tutorial,
                        uint32_t stage, uint32_t step) -> base::Task<> {
        auto& debug = root->MustGetManagerOfType<DebugTutorialsManager>();
        try {
            co_await debug.Debug_ResetTutorial(tutorial);
            co_await debug.Debug_SetTutorialProgressToStep(tutorial, stage, step);
        } catch (...) {
            // Takes back the mark set below, since after a failure no progress may arrive that
            // would let Follow remove it.
            if (instance) instance->_asked.erase(tutorial.TutorialID);
            throw;
        }
    };
    const auto root = _root.lock();
    if (!root) return;
    _isSkipping = false;
    _asked.insert(id.TutorialID);  // otherwise it would restart as soon as it is reset
    base::FireAndForget(Tell(set(root, id, stageIdx, stepIdx)));
}

}  // namespace game
