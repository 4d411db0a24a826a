#pragma once

#include <string>
#include <vector>

#include "base/Subscription.h"
#include "engagement/reddots/RedDotState.h"

namespace ui {

class NotificationBadge;

/// Shows the combined dot of all active states.
void ShowRedDot(NotificationBadge& badge, const std::vector<engagement::RedDotState>& states,
                bool numeric);

/// Shows the dot of a single item.
void ShowRedDot(NotificationBadge& badge, const engagement::RedDotItemState& item);

/// Shows the combined dot of all keys, and keeps it up to date as long as the subscription lasts.
/// Shows nothing if there are no keys or no platform client. Malformed keys are logged and skipped.
[[nodiscard]] base::Subscription FollowRedDots(NotificationBadge& badge,
                                               const std::vector<std::string>& keys, bool numeric);

}  // namespace ui
