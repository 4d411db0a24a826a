#pragma once

namespace game {

class ErrorOperator;
class Operator;

/// Gives the operators the handlers of all families. Before the first use of one.
void UseHandlerFamilies();

// Each feature has one that registers the handlers for its messages, and one for its errors.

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
