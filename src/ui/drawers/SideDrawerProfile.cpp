#include "ui/drawers/SideDrawerProfile.h"

#include "base/Operators.h"
#include "engagement/links/LinkRoutingManager.h"
#include "engagement/reddots/TrovRedDots.h"
#include "ui/core/strings/SettingsStrings.h"
#include "ui/core/utils/PlayerProfileData.h"
#include "ui/core/utils/TrovHeaderData.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/widgets/buttons/StandardButtonRow.h"

namespace ui {
namespace {

void ShowScreen(const char* id, const ScreenDataPtr& data) {
    if (auto* const screens = ScreenManager::Instance()) screens->ShowScreen(id, data);
}

void GoToProfile() {
    const auto data = std::make_shared<PlayerProfileData>();
    data->IgnoreDuplicates = false;  // that of somebody else may be on show
    ShowScreen("PlayerProfile", data);
}

void GoToInbox() { engagement::LinkRoutingManager::Instance().ProcessForBundle("inbox"); }

void GoToSettings() {
    const auto data = std::make_shared<ScreenData>();
    data->HeaderState = TrovHeaderState::SHOW_BACK;
    data->HeaderTitle = SettingsStrings::ScreenTitle;
    data->BgType = TrovBackgroundType::ABSTRACT;
    ShowScreen("SettingsScreen", data);
}

}  // namespace

void SideDrawerProfile::OnSideDrawerContentLoaded() {
    AddButton("ID_COMMON_BUTTONS_BASE_VIEW_PROFILE", GoToProfile);
    if (auto* const inbox = AddButton("ID_COMMON_TITLES_BASE_INBOX", GoToInbox)) {
        inbox->GetOrCreateData()->SetNotificationKeys({engagement::RedDotKeys::Inbox});
        inbox->GetOrCreateData()->SetShowNotificationCount(true);
    }
    AddButton("ID_COMMON_TITLES_BASE_SETTINGS", GoToSettings);
}

StandardButton* SideDrawerProfile::AddButton(const char* label, std::function<void()> go) {
    auto* const row = Content()->Q<StandardButtonRow>();
    if (!row) return nullptr;
    return row->AddButton(StandardButtonStyle::Tertiary, label, [this, go = std::move(go)] {
        const auto hold = shared_from_this();
        go();
        Close();
    });
}

}  // namespace ui
