#include "game/appreview/TrovAppReviewManager.h"
#include "game/operators/HandlerFamilies.h"
#include "game/operators/Operator.h"
#include "game/platform/ZEK.h"
#include "platform/core/Root.h"

namespace game {

void TrovAppReviewHandlers(Operator& registry) {
    registry.On<ui::AppReviewTriggeredMessage>([](const ui::AppReviewTriggeredMessage& message) {
        ZEK::Instance().Root()->MustGetManagerOfType<TrovAppReviewManager>().TriggerAppReview(
            message);
    });
}

}  // namespace game
