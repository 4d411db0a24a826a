#include "engagement/links/LinkRoutingManager.h"
#include "game/operators/HandlerFamilies.h"
#include "game/operators/Operator.h"
#include "game/platform/ZEK.h"
#include "game/states/GameStateLaunch.h"
#include "game/states/GameStateManager.h"
#include "platform/core/Root.h"
#include "ui/core/messages/FightMessages.h"
#include "ui/core/messages/PlatformMessages.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/ModalConfirmationScreenData.h"

namespace game {
namespace {

void OnLoggedOut(const ui::TrovZEKLoggedOut&) {
    auto* const screens = ui::ScreenManager::Instance();
    if (!screens) return;
    const auto data = std::make_shared<ui::ModalConfirmationScreenData>();
    data->Title = "LOGGED OUT!";
    data->Description = "You have been logged out the of game.";
    data->ConfirmButtonText = "LOGIN";
    data->IncludeCancelButton = false;
    data->IgnoreDuplicates = false;
    data->OnConfirmClicked = [] { ui::GameUIManager::SendUIMessage(ui::TrovZEKLogin()); };
    screens->ShowOverlay("ModalConfirmation", data);
}

/// Doesn't wait for the launch: its screens may send messages of their own.
void OnLogin(const ui::TrovZEKLogin&) {
    const auto config = std::make_shared<platform::Config>(ZEK::Instance().Root()->Config());
    GameStateManager::Instance()->SwitchState<GameStateLaunch>(
        std::make_shared<GameStateLaunch::LaunchConfig>(config, "", GameStateTutorialConfig()));
}

/// The app's own links lead somewhere while the home scene is there.
void OnLink(const ui::TrovLinkMessage& message) {
    engagement::LinkRoutingManager::Instance().ProcessURL(message.URL);
}

}  // namespace

void TrovCommonHandlers(Operator& registry) {
    registry.On<ui::TrovZEKLoggedOut>(OnLoggedOut);
    registry.On<ui::TrovZEKLogin>(OnLogin);
    registry.On<ui::TrovLinkMessage>(OnLink);
    registry.LeaveToListeners<ui::TrovBasicMessage>();
    registry.LeaveToListeners<ui::TrovIndexMessage>();
    registry.LeaveToListeners<ui::TrovFteEventMessage>();
}

}  // namespace game
