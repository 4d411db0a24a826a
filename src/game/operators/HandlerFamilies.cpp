#include "game/operators/HandlerFamilies.h"

namespace game {

const std::vector<void (*)(Operator&)>& MessageHandlerFamilies() {
    static const std::vector<void (*)(Operator&)> families = {
        TrovPushNotificationHandlers,
    };
    return families;
}

const std::vector<void (*)(ErrorOperator&)>& ErrorHandlerFamilies() {
    static const std::vector<void (*)(ErrorOperator&)> families = {};
    return families;
}

}  // namespace game
