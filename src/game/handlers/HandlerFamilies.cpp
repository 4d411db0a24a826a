/*
 * Points the operators at two fixed tables of functions, one for messages and one for errors. No
 * handler is registered here itself: that happens when the functions in a table are called with an
 * operator.
 */
#include "game/handlers/HandlerFamilies.h"

#include "game/downloads/TrovDownloadErrors.h"
#include "game/operators/OperatorFamilies.h"

namespace game {

void UseHandlerFamilies() {
    // clang-format off: one a line
    static constexpr void (*ofMessages[])(Operator&) = {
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
    static constexpr void (*ofErrors[])(ErrorOperator&) = {
        TrovErrors,
        TrovDownloadErrors::RegisterHandlers,
    };
    // The arrays are static because they are needed long after this call. As plain locals they
    // would be gone once it returns.
    OperatorFamilies::OfMessages = ofMessages;
    OperatorFamilies::OfErrors = ofErrors;
}

}  // namespace game
