/*
 * Prepares the interface and the renderer for a change of game state: clears screens, switches
 * camera rendering and background layers, and brings up the home menu. Most of the work is done
 * within a single update by setting global state that outlasts the step. Clearing the screens is
 * the exception, since it waits for a callback. Where the screen manager is missing, the steps
 * skip their work on it and still succeed, so the flow doesn't get stuck.
 */
#include "game/steps/flow/ScreenSteps.h"

#include "game/flow/SetupConfig.h"
#include "game/scenes/ClearedDepthPanel.h"
#include "platform/localization/ClientStringsManager.h"
#include "screens/boot/AgeVerificationScreen.h"
#include "screens/boot/DownloadStatusScreen.h"
#include "screens/boot/GameLoadingScreen.h"
#include "screens/boot/StartScreen.h"
#include "screens/fightsetup/PostMatchScreen.h"
#include "screens/home/HomeMenuScreen.h"
#include "ui/core/messages/SocialMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/SocialStrings.h"
#include "ui/foundation/elements/LocalizedLabel.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace game {

using enum BehaviourStatus;

Behaviour_ClearScreens::Behaviour_ClearScreens(std::string clearToLocation)
    : TrovTimedBehaviour("Behaviour_ClearScreens"), _clearToLocation(std::move(clearToLocation)) {}

void Behaviour_ClearScreens::OnInitialize(GameStateContext& context) {
    TrovTimedBehaviour::OnInitialize(context);
    // The callback shares ownership of the flag, so it may run even after the step is gone. Each
    // run makes a new flag, so a late callback of an earlier run can't end this one.
    const auto completed = std::make_shared<bool>(false);
    _clearCompleted = completed;
    auto* const screens = ui::ScreenManager::Instance();
    if (!screens) {
        *completed = true;  // there is nothing to clear
    } else if (_clearToLocation.empty()) {
        screens->ClearToRoot([completed] { *completed = true; });
    } else {
        screens->ClearToScreen(_clearToLocation, [completed] { *completed = true; });
    }
}

BehaviourStatus Behaviour_ClearScreens::OnUpdate(GameStateContext&) {
    return *_clearCompleted ? Succeeded : Running;
}

BehaviourStatus Behaviour_SuspendCameraRendering::OnUpdate(GameStateContext&) {
    // The flag is global and stays off after this step ends, until the resuming step sets it
    // again.
    render::MxRendererWorldContext::CamerasEnabled = false;
    return Succeeded;
}

BehaviourStatus Behaviour_ResumeCameraRendering::OnUpdate(GameStateContext&) {
    render::MxRendererWorldContext::CamerasEnabled = true;
    return Succeeded;
}

Behaviour_SetRendererWorldSubStateId::Behaviour_SetRendererWorldSubStateId(
    render::MxRendererWorldSubStateId subStateId)
    : TrovTimedBehaviour("Behaviour_SetRendererWorldSubStateId"), _subStateId(subStateId) {}

BehaviourStatus Behaviour_SetRendererWorldSubStateId::OnUpdate(GameStateContext&) {
    render::MxRendererWorldContext::SubStateId = _subStateId;
    return Succeeded;
}

Behaviour_ToggleClearDepthPanel::Behaviour_ToggleClearDepthPanel(bool toggleOn)
    : TrovTimedBehaviour("Behaviour_ToggleClearDepthPanel"), _toggleOn(toggleOn) {}

BehaviourStatus Behaviour_ToggleClearDepthPanel::OnUpdate(GameStateContext&) {
    // The panel and the screen manager are looked up separately, so one is switched even if the
    // other doesn't exist.
    if (auto* panel = ClearedDepthPanel::Instance()) panel->SetActive(_toggleOn);
    if (auto* screens = ui::ScreenManager::Instance()) screens->SetRootBackgroundVisible(_toggleOn);
    return Succeeded;
}

BehaviourStatus Behaviour_ShowHomeMenu::OnUpdate(GameStateContext&) {
    auto* const screens = ui::ScreenManager::Instance();
    // Taking the snapshot also empties it, even if there is no screen manager. It is therefore
    // used at most once, and a later run without a new snapshot shows the home menu.
    const std::string snapshot = std::exchange(SetupConfig::BackToUIScreenStack, {});
    if (!screens) return Succeeded;
    if (!snapshot.empty()) {
        // Friends still see the status that the fight has set. The home menu and missions set one
        // of their own.
        ui::GameUIManager::SendUIMessage(
            ui::TrovSetPresenceMessage(ui::PresenceStrings::HomePresenceText));
        // If the snapshot can't be applied, the code below shows the home menu instead, so the
        // player isn't left without a screen.
        if (screens->ApplySnapshot(snapshot, false, true)) return Succeeded;
    }
    const auto data = std::make_shared<ui::HomeMenuScreenData>();
    data->priority = ui::ScreenTransition::PriorityType::Queue;
    screens->ShowScreen<ui::HomeMenuScreen>(data);
    return Succeeded;
}

BehaviourStatus Behaviour_SetupUIGlobals::OnUpdate(GameStateContext&) {
    // This doesn't depend on the screen manager, so labels get their texts even where no anchors
    // can be added.
    ui::LocalizedLabel::SetGetLocalizedTextForKey(
        &platform::ClientStringsManager::GetLocalizedTextForID);
    if (auto* const screens = ui::ScreenManager::Instance()) {
        screens->AddAnchor<ui::GameLoadingScreen>();
        screens->AddAnchor<ui::AgeVerificationScreen>();
        screens->AddAnchor<ui::StartScreen>();
        screens->AddAnchor<ui::DownloadStatusScreen>();
        screens->AddAnchor<ui::HomeMenuScreen>();
        screens->AddAnchor<ui::PostMatchScreen>();
    }
    return Succeeded;
}

}  // namespace game
