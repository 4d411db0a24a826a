#include "base/Clock.h"
#include "base/MainThread.h"
#include "engagement/links/LinkRoutingManager.h"
#include "game/client/ZEK.h"
#include "game/flow/GameStateManager.h"
#include "game/flow/SetupConfig.h"
#include "game/handlers/HandlerFamilies.h"
#include "game/operators/Operator.h"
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

base::Task<> OnLoggedOut(ui::TrovZEKLoggedOut) {
    // While a state is being entered, dialogs may be closed, and home may ask the player itself.
    co_await base::WaitUntil([] {
        const auto* const states = GameStateManager::Instance();
        return !states || !states->IsTransitioning();
    });
    if (!ZEK::IsInitialized() || ZEKUtils::IsLoggedIn()) co_return;
    const auto data = std::make_shared<ui::ModalConfirmationScreenData>();
    data->Title = ui::ErrorStrings::LoggedOutTitle;
    data->Description = ui::ErrorStrings::LoggedOutDescription;
    data->ConfirmButtonText = ui::ErrorStrings::LoggedOutLogin;
    // The game can't continue without a login, so the dialog can't be canceled.
    data->IncludeCancelButton = data->IncludeCloseButton = false;
    data->OnBackOverride = [] {};
    data->OnConfirmClicked = [] { ui::GameUIManager::SendUIMessage(ui::TrovZEKLogin()); };
    ui::ModalUtils::Ask(data);
}

/// Starts a new login. Doesn't wait for it to complete, because its screens may send messages,
/// which would have to wait for this one. Developers return to their launcher instead.
void OnLogin(const ui::TrovZEKLogin&) {
    if (!SetupConfig::BackToUIState.empty()) {
        GameStateManager::Instance()->SwitchState(SetupConfig::BackToUIState, nullptr);
        return;
    }
    const auto config = std::make_shared<platform::Config>(ZEK::Instance().Root()->Config());
    GameStateManager::Instance()->SwitchState<GameStateLaunch>(
        std::make_shared<GameStateLaunch::LaunchConfig>(config, "", GameStateTutorialConfig()));
}

/// Renews the session, which may have expired while the app was in the background. The notice stays
/// open long enough to be read.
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

/// Shows an overlay while messages are being handled. It doesn't open if they are handled within a
/// frame.
void OnProcessingChange(bool isProcessing) {
    auto* const screens = ui::ScreenManager::Instance();
    if (!screens) return;
    if (isProcessing) {
        screens->ShowOverlay("ProcessingModal", std::make_shared<ui::ProcessingScreenData>());
    } else {
        screens->TryCloseScreen("ProcessingModal");
    }
}

/// Opens a link. Links into the app work only while the home scene is loaded.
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
