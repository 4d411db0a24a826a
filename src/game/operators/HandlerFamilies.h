#pragma once

#include <vector>

namespace game {

class ErrorOperator;
class Operator;

/// Each feature has one that registers the handlers for its messages, and one for its errors. They
/// are called in their order; the first handler for a class counts.
const std::vector<void (*)(Operator&)>& MessageHandlerFamilies();
const std::vector<void (*)(ErrorOperator&)>& ErrorHandlerFamilies();

void TrovCharacterHandlers(Operator& registry);
void TrovCommonHandlers(Operator& registry);
void TrovHeroDetailsHandlers(Operator& registry);
void TrovPushNotificationHandlers(Operator& registry);
void TrovToastHandlers(Operator& registry);
void TrovSettingsHandlers(Operator& registry);
void TrovBulletinHandlers(Operator& registry);

}  // namespace game
