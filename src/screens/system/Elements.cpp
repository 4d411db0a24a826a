/*
 * Adds the element classes of these screens to the given registry in a single call.
 */
#include "screens/system/Elements.h"

#include "screens/system/AppReviewModal.h"
#include "screens/system/AvatarPanel.h"
#include "screens/system/EditAchievements.h"
#include "screens/system/EditProfile.h"
#include "screens/system/FeaturedStats.h"
#include "screens/system/NotificationSettingsModal.h"
#include "screens/system/PlayerProfile.h"
#include "screens/system/SettingsScreen.h"
#include "screens/system/ViewStats.h"
#include "toolkit/controls/Documents.h"

namespace ui {

void RegisterSystemElements(toolkit::ElementRegistry& registry) {
    // Besides whole screens and modals, the list names the parts they are built from, such as
    // AchievementCard, which EditAchievements creates for each item.
    registry.Add<AchievementCard, AppReviewModal, AvatarPanel, AvatarSelectItem, EditAchievements,
                 EditProfile, FeaturedStats, NotificationSettingsModal, PlayerProfile, ProfileBadge,
                 SettingsScreen, ViewStats>();
}

}  // namespace ui
