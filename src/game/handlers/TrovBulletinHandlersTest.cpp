/*
 * Plays through the inbox in a running test game, the way a player would: open it from the banner,
 * read and claim a mail with a gift, delete it, then read and delete a second mail. Every step
 * sends a UI event and then runs the game until the store or the screens show the effect, so the
 * steps depend on each other and on their order. At the end, the promo code quoted in the first
 * mail is redeemed, which checks that the mail's text and the accepted codes agree.
 */
#include <gtest/gtest.h>

#include <regex>

#include "economy/promocodes/PromoCodesManager.h"
#include "engagement/bulletins/BulletinManager.h"
#include "game/client/ZEK.h"
#include "game/startup/GameTesting.h"
#include "platform/core/Root.h"
#include "screens/home/inbox/InboxListItem.h"
#include "screens/home/inbox/MOTDBanner.h"
#include "toolkit/controls/Label.h"
#include "ui/core/messages/PlatformMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/ScreenBase.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/widgets/buttons/StandardButtonRow.h"
#include "ui/widgets/toasts/ToastPresentationManager.h"

namespace game {
namespace {

TEST(Inbox, MailsCanBeReadClaimedAndDeleted) {
    TestGame game({{"FirstGameState", "GameStateHome"}});
    // Reads the store anew on each call, so the waits below see mails disappear.
    const auto bulletins = [] {
        return ui::GameUIManager::Instance().Store.State()->Bulletins.Entities();
    };
    const auto isHome = [] { return ui::ToastPresentationManager::Instance() != nullptr; };
    // Two mails are needed, because indexes 0 and 1 are used below.
    ASSERT_TRUE(game.RunWhile([&] { return !isHome() || bulletins().size() < 2; }));
    auto& screens = *ui::ScreenManager::Instance();
    const auto banner = ui::UserInterface::Current().Documents().Instantiate("MOTDBanner");
    screens.Root()->Add(banner);
    const auto& title = *banner->Q<toolkit::Label>("title");
    ASSERT_TRUE(game.RunWhile([&] { return title.Text() != "Your mail"; }));
    banner->Q("input-handler")->Send(toolkit::PointerDownEvent());
    banner->Q("input-handler")->Send(toolkit::PointerUpEvent());
    ASSERT_TRUE(game.RunWhile([&] { return screens.ActiveScreen() != "InboxScreen"; }));

    const auto open = [&](size_t row) {
        const auto rows = [&] { return screens.CurrentScreen()->All<ui::InboxListItem>(); };
        // Row 0 needs at least one row in the list, row 1 two, and so on.
        game.RunWhile([&] { return rows().size() <= row; });
        rows()[row]->Send(toolkit::ClickEvent());
    };
    const auto press = [&](const std::string& label) {
        // Returning true keeps the game running and looks again, so a button that is missing or
        // still disabled is retried. Returning false after the click ends the wait, so it is
        // clicked once.
        return game.RunWhile([&] {
            for (auto* const button : screens.CurrentScreen()->All<ui::StandardButton>()) {
                const auto* const data = button->DataSourceOfType();
                if (!data || data->LabelText() != label || !data->IsEnabled()) continue;
                button->Send(toolkit::ClickEvent());
                return false;
            }
            return true;
        });
    };
    // Taken before anything is deleted, since the indexes shift afterwards. The waits poll these
    // same objects for changes.
    const engagement::BulletinPtr gift = bulletins()[0], notice = bulletins()[1];
    const std::string welcome =
        gift->TryGetPresentable<engagement::CompoundBulletinPresentable>()->Body;
    open(0);
    EXPECT_TRUE(game.RunWhile([&] { return !gift->Read(); }));
    EXPECT_TRUE(press("CLAIM"));
    EXPECT_TRUE(game.RunWhile([&] { return !gift->Claimed(); }));
    // While the request is running, the buttons ignore clicks.
    EXPECT_TRUE(game.RunWhile([&] { return !screens.IsShowing("BrokerageScreen"); }));
    EXPECT_TRUE(press("DELETE"));
    EXPECT_TRUE(game.RunWhile([&] { return bulletins().front() == gift; }));
    EXPECT_FALSE(notice->HasRewards());
    // With the gift gone, row 0 is now the notice.
    open(0);
    EXPECT_TRUE(press("DELETE READ"));
    EXPECT_TRUE(game.RunWhile([&] { return !bulletins().empty(); }));

    std::smatch code;
    // The group captures the word after "code ": "code ABC1 today" gives "ABC1". The match points
    // into `welcome`, which must outlive it.
    ASSERT_TRUE(std::regex_search(welcome, code, std::regex("code (\\w+)"))) << welcome;
    const auto redeemed = ManagerOf<economy::PromoCodesManager>().RedeemPromoCode(code[1]);
    EXPECT_TRUE(game.RunWhile([&] { return !redeemed.IsDone(); }));
    EXPECT_FALSE(redeemed.Error()) << "players learn the code from this mail";
}

}  // namespace
}  // namespace game
