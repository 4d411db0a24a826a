/*
 * Hands each AppReviewTriggeredMessage on to the TrovAppReviewManager of the current root. The
 * manager is looked up per message, so the handler keeps no state itself.
 */
#include "game/client/TrovAppReviewManager.h"
#include "game/client/ZEK.h"
#include "game/handlers/HandlerFamilies.h"
#include "game/operators/Operator.h"
#include "platform/core/Root.h"

namespace game {

void TrovAppReviewHandlers(Operator& registry) {
    registry.On<ui::AppReviewTriggeredMessage>([](const ui::AppReviewTriggeredMessage& message) {
        ZEK::Instance().Root()->MustGetManagerOfType<TrovAppReviewManager>().TriggerAppReview(
            message);
    });
}

}  // namespace game
