/*
 * Runs two steps that get scripts and tutorials ready. The first is an asynchronous task that logs
 * a failed initialization and still completes; the second creates the tutorials manager and then
 * polls it on each update.
 */
#include "game/tutorials/TutorialSteps.h"

#include "engine/device/Log.h"
#include "game/client/ZEK.h"
#include "game/tutorials/GameTutorialsManager.h"

namespace game {
namespace {

base::Task<> Start() {
    try {
        co_await FrontEndScriptingManager::Init();
    } catch (const std::exception& error) {
        engine::Log::Error(std::string("Scripts can't run in the menus: ") + error.what());
    }
}

}  // namespace

base::AnyTask Behaviour_InitFrontEndScriptingManager::DoTask(GameStateContext&) { return Start(); }

void Behaviour_InitGameTutorialsManager::OnInitialize(GameStateContext& context) {
    TrovTimedBehaviour::OnInitialize(context);
    GameTutorialsManager::Init(_config);
}

BehaviourStatus Behaviour_InitGameTutorialsManager::OnUpdate(GameStateContext&) {
    // A timeout or logout also counts as success, so this step can't fail the flow.
    const bool isDone = GameTutorialsManager::Instance()->IsInitialized() ||
                        !ZEKUtils::IsLoggedIn() || ElapsedTime() > Timeout;
    return isDone ? BehaviourStatus::Succeeded : BehaviourStatus::Running;
}

}  // namespace game
