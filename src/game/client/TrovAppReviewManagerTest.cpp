/*
 * Plays the review request through a whole test game: an open notice holds the dialog back,
 * closing it lets the dialog appear, and a click on the approve button delivers the answer.
 */
#include "game/client/TrovAppReviewManager.h"

#include <gtest/gtest.h>

#include "game/flow/GameStateManager.h"
#include "game/startup/GameTesting.h"
#include "screens/system/AppReviewModal.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/ModalUtils.h"

namespace game {
namespace {

TEST(Home, AsksForAReviewOnlyWhenNoOverlayIsOpen) {
    TestGame game(TestGame::AtHome());
    ASSERT_TRUE(game.RunWhile([] { return GameStateManager::Instance()->IsTransitioning(); }));
    auto& screens = *ui::ScreenManager::Instance();
    ui::ModalUtils::Inform("Wait", "First read this.");
    ASSERT_TRUE(game.RunWhile([&] { return screens.OverlayScreens().empty(); }));

    std::string answers;
    // The first request stays in flight behind the notice, so the second one must be dropped.
    // `picture` is captured by value because the answer comes after the loop has ended.
    for (const char* const picture : {"aska_base_pose", "torv_base_pose"}) {
        ui::GameUIManager::SendUIMessage(
            ui::AppReviewTriggeredMessage(picture, [&, picture](auto response, const std::string&) {
                using Response = ui::AppReviewTriggeredMessage::UserResponseType;
                answers += std::string(picture) + (response == Response::Accept ? " yes" : " no");
            }));
    }
    game.Application->Run(400);  // longer than the interval between two checks
    // The one overlay is still the notice, so the request is waiting and hasn't been stacked on
    // top of it.
    EXPECT_EQ(screens.OverlayScreens().size(), 1u);
    EXPECT_FALSE(screens.IsShowing<ui::AppReviewModal>());

    screens.CloseAllOverlays();
    ASSERT_TRUE(game.RunWhile([&] { return !screens.IsShowing<ui::AppReviewModal>(); }));
    const auto yes = screens.OverlayScreens().back()->Q("app-review-modal__approve-review-button");
    yes->Q("button")->Send(toolkit::ClickEvent());
    game.Application->Run(400);
    // One answer proves that the second request was neither shown later nor answered along with
    // the first.
    EXPECT_EQ(answers, "aska_base_pose yes");
    EXPECT_TRUE(screens.OverlayScreens().empty());
}

}  // namespace
}  // namespace game
