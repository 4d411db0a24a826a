/*
 * Fills the player's drawer with buttons that lead to other parts of the game. Once the content is
 * loaded, each button is added with a function that shows a screen directly or goes through the
 * link router. `AddButton` wraps that function so that the drawer closes after it. Chat and
 * achievements depend on entitlements, which are read only while the buttons are created, so a
 * later change doesn't affect an open drawer.
 */
#include "ui/drawers/SideDrawerProfile.h"

#include "base/Operators.h"
#include "engagement/links/LinkRoutingManager.h"
#include "engagement/reddots/TrovRedDots.h"
#include "pursuits/entitlements/EntitlementsManager.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/SettingsStrings.h"
#include "ui/core/utils/PlayerProfileData.h"
#include "ui/core/utils/TrovHeaderData.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/SocialHelpers.h"
#include "ui/widgets/buttons/StandardButtonRow.h"

namespace ui {
namespace {

// Does nothing if there is no screen manager.
void ShowScreen(const char* id, const ScreenDataPtr& data) {
    if (auto* const screens = ScreenManager::Instance()) screens->ShowScreen(id, data);
}

void GoToProfile() {
    const auto data = std::make_shared<PlayerProfileData>();
    data->IgnoreDuplicates = false;  // another player's profile may be open
    ShowScreen("PlayerProfile", data);
}

void GoToInbox() { engagement::LinkRoutingManager::Instance().ProcessForBundle("inbox"); }

void GoToChat() { engagement::LinkRoutingManager::Instance().ProcessForBundle("chat"); }

void GoToAchievements() {
    engagement::LinkRoutingManager::Instance().ProcessURL(
        "game://objectives?category_tag=achievements&active_category=achievement"
        "&show_progress=true");
}

void GoToSettings() {
    const auto data = std::make_shared<ScreenData>();
    data->HeaderState = TrovHeaderState::SHOW_BACK;
    data->HeaderTitle = SettingsStrings::ScreenTitle;
    data->BgType = TrovBackgroundType::ABSTRACT;
    ShowScreen("SettingsScreen", data);
}

// A missing manager counts as not entitled, so the feature's button is left out.
bool HasEntitlement(const char* id) {
    const auto* const entitlements = GameUIManager::ManagerOfType<pursuits::EntitlementsManager>();
    return entitlements && entitlements->IsEntitlementActive(id);
}

}  // namespace

void SideDrawerProfile::OnSideDrawerContentLoaded() {
    AddButton("ID_COMMON_BUTTONS_BASE_VIEW_PROFILE", GoToProfile);
    // `AddButton` returns null if the content has no button row, so the result is checked before
    // the red dot is set up.
    if (auto* const inbox = AddButton("ID_COMMON_TITLES_BASE_INBOX", GoToInbox)) {
        inbox->GetOrCreateData()->SetNotificationKeys({engagement::RedDotKeys::Inbox});
        inbox->GetOrCreateData()->SetShowNotificationCount(true);
    }
    // Both conditions must hold: an age restriction hides chat even if the feature is active.
    if (!SocialHelpers::IsSocialAgeRestricted() && HasEntitlement("feature_chat")) {
        AddButton("ID_COMMON_TITLES_BASE_CHAT", GoToChat);
    }
    AddButton("ID_COMMON_TITLES_BASE_SETTINGS", GoToSettings);
    if (HasEntitlement("feature_achievements")) {
        if (auto* const goals = AddButton("ID_COMMON_TITLES_BASE_ACHIEVEMENTS", GoToAchievements)) {
            // The key is derived from the same "achievements" tag that `GoToAchievements` puts
            // into its link, so the count belongs to what the button opens.
            goals->GetOrCreateData()->SetNotificationKeys(
                {engagement::RedDotKeys::ObjectivesTag("achievements").Value()});
            goals->GetOrCreateData()->SetShowNotificationCount(true);
        }
    }
}

// Takes a text id as the label. The returned pointer doesn't own the button.
StandardButton* SideDrawerProfile::AddButton(const char* label, std::function<void()> go) {
    auto* const row = Content()->Q<StandardButtonRow>();
    if (!row) return nullptr;
    return row->AddButton(StandardButtonStyle::Tertiary, label, [this, go = std::move(go)] {
        // `go` may show another screen and cause this drawer to be released. The extra reference
        // keeps it alive until `Close` has returned.
        const auto hold = shared_from_this();
        go();
        Close();
    });
}

}  // namespace ui
