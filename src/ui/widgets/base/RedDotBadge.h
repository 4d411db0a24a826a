#pragma once

#include <string>
#include <vector>

#include "base/Subscription.h"
#include "engagement/reddots/RedDotState.h"

namespace ui {

class NotificationBadge;

/// Shows what the states sum up to. What isn't active doesn't count.
void ShowRedDot(NotificationBadge& badge, const std::vector<engagement::RedDotState>& states,
                bool numeric);

/// One thing's own dot.
void ShowRedDot(NotificationBadge& badge, const engagement::RedDotItemState& item);

/// Shows the dots of the keys together for as long as the subscription lasts. Without keys, or a
/// client of the platform, there is none. A malformed key is logged and left out.
[[nodiscard]] base::Subscription FollowRedDots(NotificationBadge& badge,
                                               const std::vector<std::string>& keys, bool numeric);

}  // namespace ui
