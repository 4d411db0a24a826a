/*
 * Passes toast messages from the UI on to the shared ToastService: one kind switches its silent
 * mode on or off, the other hands it a toast to produce.
 */
#include "game/handlers/HandlerFamilies.h"
#include "game/operators/Operator.h"
#include "ui/core/messages/PlatformMessages.h"
#include "ui/foundation/toasts/ToastService.h"

namespace game {

void TrovToastHandlers(Operator& registry) {
    registry.On<ui::TrovToastSilenceMessage>([](const ui::TrovToastSilenceMessage& message) {
        ui::ToastService::Instance().SetSilent(message.Silent);
    });
    registry.On<ui::TrovToastMessage>([](const ui::TrovToastMessage& message) {
        ui::ToastService::Instance().ProduceToast(message.UIToastData);
    });
}

}  // namespace game
