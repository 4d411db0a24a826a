/*
 * Opens the home screen and its related screens one after another and compares their visible texts
 * with a stored file. Each case becomes a section that starts with its screen's ID; Read collects
 * the texts below it, and varying parts are replaced. The complete result is written to disk
 * before the comparison. A second test checks that locked avatar items carry a text about how to
 * get them.
 */
#include <gtest/gtest.h>

#include <regex>

#include "base/Files.h"
#include "economy/inventory/InventoryManager.h"
#include "game/client/ZEK.h"
#include "game/flow/GameStateManager.h"
#include "game/startup/GameTesting.h"
#include "screens/home/inbox/NewsScreen.h"
#include "screens/system/AppReviewModal.h"
#include "screens/system/EditAchievements.h"
#include "screens/system/EditProfile.h"
#include "screens/system/NotificationSettingsModal.h"
#include "screens/system/SettingsScreen.h"
#include "toolkit/controls/Label.h"
#include "ui/core/messages/PlatformMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/drawers/SideDrawerProfile.h"
#include "ui/foundation/screens/HeaderAndBackground.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/ChangeNameModal.h"
#include "ui/modals/SubmitTicketModal.h"
#include "zek/assets/presentables/common/presentables/standard.pb.h"

namespace game {
namespace {

/// Appends all visible texts, one per line. The banner is skipped, because it changes by itself.
void Read(const toolkit::Element& element, std::string& into) {
    const bool isShown = element.ResolvedStyle().Display != toolkit::Display::None;
    // Returning here skips the whole subtree, so the children of a hidden element are left out
    // even if they are displayed themselves.
    if (!isShown || element.Name() == "MOTDBanner") return;
    const auto* const text = dynamic_cast<const toolkit::TextElement*>(&element);
    if (text && !text->Text().empty()) into += text->Text() + "\n";
    for (const toolkit::ElementPtr& part : element.Parts()) Read(*part, into);
}

template <class T>
void Show() {
    ui::ScreenManager::Instance()->ShowScreen<T>(T().MakeData());
}
template <class T>
void Lay() {
    ui::ScreenManager::Instance()->ShowOverlay<T>(T().MakeData());
}

// Checks all texts that a new player sees on the home screen and the screens that belong to it.
TEST(Home, MatchesTheExpectedTexts) {
    TestGame game(TestGame::AtHome());
    ASSERT_TRUE(game.RunWhile([] { return GameStateManager::Instance()->IsTransitioning(); }));
    auto& screens = *ui::ScreenManager::Instance();
    const auto follow = [](const char* link) {
        return [link] { ui::GameUIManager::SendUIMessage(ui::TrovLinkMessage(link)); };
    };
    // Each pair holds the ID to wait for and the action that opens the screen. The first action is
    // empty, because the game is already at home.
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"HomeMenuScreen", [] {}},
        {"HomePanelsScreen", follow("game://play")},
        {"InboxScreen", follow("game://inbox")},
        {"NewsScreen",
         [&] {
             screens.ShowScreen<ui::NewsScreen>(std::make_shared<ui::NewsFeedData>(
                 ui::GameUIManager::Instance().Store.State()->MotdMessages.Entities()));
         }},
        {"PlayerProfile", follow("game://player_profile")},
        {"ViewStats", follow("game://profile_stats")},
        {"EditProfile", Show<ui::EditProfile>},
        {"EditAchievements", Show<ui::EditAchievements>},
        {"SettingsScreen", Show<ui::SettingsScreen>},
        {"NotificationSettingsModal", Lay<ui::NotificationSettingsModal>},
        {"SubmitTicketModal", Lay<ui::SubmitTicketModal>},
        {"ChangeNameModal", Lay<ui::ChangeNameModal>},
        {"AppReviewModal", Lay<ui::AppReviewModal>},
        {"SideDrawerProfile", Lay<ui::SideDrawerProfile>},
    };
    const std::string expected = base::ReadFile("src/game/scenes/Home.txt");
    std::string all;
    for (const auto& [id, open] : cases) {
        open();
        std::string seen;
        // The section is read anew on each check until it occurs in the expected file. After 1000
        // checks the last reading is kept, so that the final comparison shows the difference.
        const auto isOnItsWay = [&, id = id, frames = 0]() mutable {
            seen = std::string("== ") + id + "\n";
            const auto& overlays = screens.OverlayScreens();
            // The header is read only for the first section, while nothing has been collected yet.
            if (all.empty()) Read(*screens.Header(), seen);
            if (screens.IsShowing(id)) {
                // The last overlay is read instead of the screen beneath it.
                Read(overlays.empty() ? *screens.CurrentScreen() : *overlays.back(), seen);
            }
            // Remove texts that vary: the player's id, and how long a mail is kept.
            static const std::regex own("#\\d+|ID: \\w+|\\b\\d+[WDHM]( \\d+[DHM])?\\b");
            // For example, "3D 4H" becomes a single "…". The added line break leaves a blank line
            // after the section, so a half-filled screen doesn't match an expected section that
            // goes on.
            seen = std::regex_replace(seen, own, "…") + "\n";
            return expected.find(seen) == expected.npos && ++frames < 1000;
        };
        game.RunWhile(isOnItsWay);
        all += seen;
        // Overlays left open would be read in place of the next screen. The 40 frames let the
        // closing take effect.
        screens.CloseAllOverlays();
        game.Application->Run(40);
    }
    base::WriteFile("build/pictures/Home.txt", all);
    EXPECT_EQ(all, expected) << "If this is right, copy build/pictures/Home.txt over Home.txt.";
}

TEST(Home, LockedPicturesAndFramesTellHowToGetThem) {
    using zek::assets::presentables::common::presentables::LockTextPresentable;
    TestGame game(TestGame::AtHome());
    ASSERT_TRUE(game.RunWhile([] { return GameStateManager::Instance()->IsTransitioning(); }));
    int locked = 0;
    for (const auto& item : ManagerOf<economy::InventoryManager>().AllItems()) {
        // Only items that the player doesn't own are checked, since an owned one needs no such
        // text.
        if (!item->ID().starts_with("avatar") || item->Quantity() > 0) continue;
        EXPECT_TRUE(item->TryGetPresentable<LockTextPresentable>()) << item->ID();
        ++locked;
    }
    // Without this, the test would pass if no locked item had been found.
    EXPECT_GT(locked, 0);
}

}  // namespace
}  // namespace game
