/*
 * While enabled, asks the BackButtonManager to go back whenever the input action for it is
 * performed.
 */
#include "game/scenes/AndroidBackButtonHandler.h"

#include "game/services/InputService.h"
#include "ui/foundation/screens/BackButtonManager.h"

namespace game {

void AndroidBackButtonHandler::OnEnable() {
    auto* const service = engine::ServiceLocator::Resolve<InputService>();
    auto* const map = service ? service->EnableInputActionMap("UI") : nullptr;
    auto* const back = map ? map->Find("Back") : nullptr;
    // A missing service, action map or action ends here, and nothing is subscribed.
    if (!back) return;
    _backSub = back->Performed().Subscribe([] { ui::BackButtonManager::Get().TryGoBack(); });
}

void AndroidBackButtonHandler::OnDisable() { _backSub.End(); }

}  // namespace game
