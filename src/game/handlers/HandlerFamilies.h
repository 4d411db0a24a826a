#pragma once

namespace game {

class ErrorOperator;
class Operator;

/// Registers the handlers of all features. Must be called before an operator is first used.
void UseHandlerFamilies();

// Each function registers the message handlers of one feature. `TrovErrors` registers the handlers
// for errors.

void TrovCharacterHandlers(Operator& registry);
void TrovCommonHandlers(Operator& registry);
void TrovFightHandlers(Operator& registry);
void TrovTransactionHandlers(Operator& registry);
void TrovStoreHandlers(Operator& registry);
void TrovInventoryHandlers(Operator& registry);
void TrovSummonHandlers(Operator& registry);
void TrovRewardHandlers(Operator& registry);
void TrovMissionHandlers(Operator& registry);
void TrovTrialsHandlers(Operator& registry);
void TrovPvPMessageHandlers(Operator& registry);
void TrovInviteHandlers(Operator& registry);
void TrovDebugHandlers(Operator& registry);
void TrovHeroDetailsHandlers(Operator& registry);
void TrovPushNotificationHandlers(Operator& registry);
void TrovToastHandlers(Operator& registry);
void TrovSettingsHandlers(Operator& registry);
void TrovBulletinHandlers(Operator& registry);
void TrovFriendsListHandlers(Operator& registry);
void TrovDiscordHandlers(Operator& registry);
void TrovProfileMessageHandlers(Operator& registry);
void TrovAppReviewHandlers(Operator& registry);

void TrovErrors(ErrorOperator& errors);

}  // namespace game
