/*
 * Combines red dot states into the look of one badge. `FollowRedDots` observes a state per key and
 * passes the latest ones to `ShowRedDot` on each update, which sums them up and sets the badge.
 */
#include "ui/widgets/base/RedDotBadge.h"

#include "base/Exception.h"
#include "base/Operators.h"
#include "engagement/reddots/RedDotManager.h"
#include "engine/device/Log.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/widgets/base/NotificationBadge.h"

namespace ui {

using engagement::RedDotState;

void ShowRedDot(NotificationBadge& badge, const std::vector<RedDotState>& states, bool numeric) {
    int32_t count = 0;
    bool active = false;
    engagement::RedDotCategory category;
    for (const RedDotState& state : states) {
        if (!state.Active()) continue;
        active = true;
        // Inactive states add nothing: active counts of 2 and 3 next to an inactive 5 give 5. The
        // first active state with a category decides the type, so the order of the states matters.
        count += state.Count();
        if (category.IsUnspecified()) category = state.Category();
    }
    // Without an active state, the type and number are left alone, so the badge keeps its last
    // look while it fades out.
    if (active) {
        badge.SetBadgeType(category == engagement::RedDotCategories::New
                               ? NotificationBadgeType::NEW
                               : NotificationBadgeType::ACTION);
        badge.SetNumeric(numeric);
        badge.SetCountValue(count);
    }
    badge.SetVisible(active);
}

void ShowRedDot(NotificationBadge& badge, const engagement::RedDotItemState& item) {
    ShowRedDot(badge, {RedDotState::Flag(item.Active, item.Category)}, false);
}

base::Subscription FollowRedDots(NotificationBadge& badge, const std::vector<std::string>& keys,
                                 bool numeric) {
    auto* const dots = GameUIManager::ManagerOfType<engagement::RedDotManager>();
    std::vector<base::Observable<RedDotState>> states;
    // Without a manager, the loop runs over an empty list, and the badge is hidden below.
    for (const std::string& key : dots ? keys : std::vector<std::string>()) {
        try {
            states.push_back(dots->Observe(key));
        } catch (const base::ArgumentError& error) {
            engine::Log::Error(error.what());
        }
    }
    if (states.empty()) {
        badge.SetVisible(false);
        return {};
    }
    // The callback holds a reference to the badge, so the subscription must end before the badge
    // is destroyed.
    return base::CombineLatest(states).Subscribe(
        [&badge, numeric](const std::vector<RedDotState>& all) {
            ShowRedDot(badge, all, numeric);
        });
}

}  // namespace ui
