/*
 * Makes the elements of the system screens, such as settings, player profile, achievements and
 * boot screens, known to the toolkit's element registry.
 */
#include "ui/system/Elements.h"

#include "toolkit/look/Documents.h"
#include "ui/system/AppReviewModal.h"
#include "ui/system/AvatarPanel.h"
#include "ui/system/BootScreens.h"
#include "ui/system/EditAchievements.h"
#include "ui/system/EditProfile.h"
#include "ui/system/FeaturedStats.h"
#include "ui/system/NotificationSettingsModal.h"
#include "ui/system/PlayerProfile.h"
#include "ui/system/SettingsScreen.h"
#include "ui/system/ViewStats.h"

namespace ui {

// Only types are passed and no element is created. A new system element needs its header above and
// its type in this list.
void RegisterSystemElements(toolkit::ElementRegistry& registry) {
    registry.Add<AchievementCard, AppReviewModal, AvatarPanel, AvatarSelectItem, EditAchievements,
                 EditProfile, FeaturedStats, Legal, NotificationSettingsModal, PlayerProfile,
                 PressStart, ProfileBadge, SettingsScreen, ViewStats>();
}

}  // namespace ui
