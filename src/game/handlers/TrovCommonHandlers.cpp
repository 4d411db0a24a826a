#include "base/Clock.h"
#include "base/MainThread.h"
#include "engagement/links/LinkRoutingManager.h"
#include "game/client/ZEK.h"
#include "game/flow/GameStateManager.h"
#include "game/flow/SetupConfig.h"
#include "game/handlers/HandlerFamilies.h"
#include "game/operators/Operator.h"
#include "game/states/GameStateGameplay.h"
#include "game/states/GameStateLaunch.h"
#include "platform/core/Root.h"
#include "platform/login/LoginManager.h"
#include "platform/push/PushNotificationsManager.h"
#include "ui/core/messages/FightMessages.h"
#include "ui/core/messages/PlatformMessages.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/ModalConfirmationScreenData.h"
#include "ui/modals/ModalUtils.h"
#include "ui/modals/ProcessingModal.h"

namespace game {
namespace {

bool IsFightLoading() {
    const auto* const states = GameStateManager::Instance();
    return states && states->IsTransitioning() &&
           states->CurrentStateName() == GameStateGameplay::StateName;
}

base::Task<> OnLoggedOut(ui::TrovZEKLoggedOut) {
    // A fight takes everything away that is shown before it begins.
    co_await base::WaitUntil([] { return !IsFightLoading(); });
    if (ZEKUtils::IsLoggedIn()) co_return;
    const auto data = std::make_shared<ui::ModalConfirmationScreenData>();
    data->Title = ui::ErrorStrings::LoggedOutTitle;
    data->Description = ui::ErrorStrings::LoggedOutDescription;
    data->ConfirmButtonText = ui::ErrorStrings::LoggedOutLogin;
    // Without a login nothing works, so there is no other way on.
    data->IncludeCancelButton = data->IncludeCloseButton = false;
    data->OnBackOverride = [] {};
    data->OnConfirmClicked = [] { ui::GameUIManager::SendUIMessage(ui::TrovZEKLogin()); };
    ui::ModalUtils::Ask(data);
}

/// Doesn't wait for the launch: its screens may send messages of their own. Developers choose anew
/// in their launcher.
void OnLogin(const ui::TrovZEKLogin&) {
    if (!SetupConfig::BackToUIState.empty()) {
        GameStateManager::Instance()->SwitchState(SetupConfig::BackToUIState, nullptr);
        return;
    }
    const auto config = std::make_shared<platform::Config>(ZEK::Instance().Root()->Config());
    GameStateManager::Instance()->SwitchState<GameStateLaunch>(
        std::make_shared<GameStateLaunch::LaunchConfig>(config, "", GameStateTutorialConfig()));
}

/// The session may have ended while the app was away. The player can read that it is looked after.
base::Task<> OnRelogin(ui::TrovZEKRelogin) {
    const auto root = ZEK::CurrentRoot();
    auto* const login = root ? root->GetManagerOfType<platform::LoginManager>() : nullptr;
    if (!login || !login->IsLoggedIn()) co_return;
    const auto notice = ui::ModalUtils::Blocker(ui::ErrorStrings::ReloginTitle,
                                                ui::ErrorStrings::ReloginDescription);
    const auto isRead = base::Delay(std::chrono::seconds(1));
    const auto renewed = login->Relogin();
    co_await renewed.Ended();
    if (notice.IsOpen() && !renewed.Error()) co_await isRead;
    notice.Close();
    renewed.Get();
}

base::Task<> OnCheckOpenNotification(ui::TrovZEKCheckOpenNotification) {
    return ManagerOf<platform::PushNotificationsManager>().CheckOpenNotification();
}

/// What is handled within a frame doesn't open it.
void OnProcessingChange(bool isProcessing) {
    auto* const screens = ui::ScreenManager::Instance();
    if (!screens) return;
    if (isProcessing) {
        screens->ShowOverlay("ProcessingModal", std::make_shared<ui::ProcessingScreenData>());
    } else {
        screens->TryCloseScreen("ProcessingModal");
    }
}

/// The app's own links lead somewhere while the home scene is there.
void OnLink(const ui::TrovLinkMessage& message) {
    engagement::LinkRoutingManager::Instance().ProcessURL(message.URL);
}

}  // namespace

void TrovCommonHandlers(Operator& registry) {
    registry.IsProcessing()
        .ObserveOnMainThread()
        .DebounceFrame()
        .DistinctUntilChanged()
        .Subscribe(OnProcessingChange)
        .Keep();
    registry.On<ui::TrovZEKLoggedOut>(OnLoggedOut, {.BesideQueue = true});
    registry.On<ui::TrovZEKLogin>(OnLogin);
    registry.On<ui::TrovZEKRelogin>(OnRelogin);
    registry.On<ui::TrovZEKCheckOpenNotification>(OnCheckOpenNotification);
    registry.On<ui::TrovLinkMessage>(OnLink);
    registry.On<ui::TrovFailureMessage>(
        [](const ui::TrovFailureMessage& failure) { std::rethrow_exception(failure.Error); },
        {.BesideQueue = true});
    registry.LeaveToListeners<ui::TrovBasicMessage>();
    registry.LeaveToListeners<ui::TrovIndexMessage>();
    registry.LeaveToListeners<ui::TrovFteEventMessage>();
}

}  // namespace game
