#include "game/operators/HandlerFamilies.h"

#include "game/downloads/TrovDownloadErrors.h"

namespace game {

const std::vector<void (*)(Operator&)>& MessageHandlerFamilies() {
    static const std::vector<void (*)(Operator&)> families = {
        TrovCommonHandlers,
        TrovPushNotificationHandlers,
        TrovToastHandlers,
        TrovSettingsHandlers,
        TrovBulletinHandlers,
        TrovCharacterHandlers,
        TrovHeroDetailsHandlers,
    };
    return families;
}

const std::vector<void (*)(ErrorOperator&)>& ErrorHandlerFamilies() {
    static const std::vector<void (*)(ErrorOperator&)> families = {
        TrovDownloadErrors::RegisterHandlers,
    };
    return families;
}

}  // namespace game
