/*
 * Holds the lists of functions that fill the two operators, each built on the first call and then
 * shared by reference.
 */
#include "game/operators/HandlerFamilies.h"

#include "game/downloads/TrovDownloadErrors.h"

namespace game {

// If two families register the same message class, `Operator::Register` keeps the handler of the
// earlier one and logs an error for the later.
const std::vector<void (*)(Operator&)>& MessageHandlerFamilies() {
    // clang-format off: one a line
    static const std::vector<void (*)(Operator&)> families = {
        TrovCommonHandlers,      TrovPushNotificationHandlers,
        TrovToastHandlers,       TrovSettingsHandlers,
        TrovBulletinHandlers,    TrovCharacterHandlers,
        TrovHeroDetailsHandlers, TrovFriendsListHandlers,
        TrovDiscordHandlers,     TrovProfileMessageHandlers,
        TrovAppReviewHandlers,   TrovFightHandlers,
        TrovTransactionHandlers, TrovStoreHandlers,
        TrovInventoryHandlers,   TrovSummonHandlers,
        TrovRewardHandlers,      TrovMissionHandlers,
        TrovTrialsHandlers,      TrovPvPMessageHandlers,
        TrovInviteHandlers,      TrovDebugHandlers,
    };
    // clang-format on
    return families;
}

// `ErrorOperator` sorts its handlers by depth of class, so the order here matters just between
// handlers of equal depth.
const std::vector<void (*)(ErrorOperator&)>& ErrorHandlerFamilies() {
    static const std::vector<void (*)(ErrorOperator&)> families = {
        TrovErrors,
        TrovDownloadErrors::RegisterHandlers,
    };
    return families;
}

}  // namespace game
