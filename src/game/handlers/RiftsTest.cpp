/*
 * Plays a script of taps through the game's screens: enter a rift with a chosen team, leave it by
 * the map menu and resume it from home. Each frame advances a test clock, feeds the script and
 * notes the active screen, and the noted path is compared at the end.
 */
#include <gtest/gtest.h>

#include "base/Clock.h"
#include "game/flow/GameStateManager.h"
#include "game/startup/GameTesting.h"
#include "ui/foundation/InputScript.h"
#include "ui/foundation/screens/ScreenBase.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace game {
namespace {

TEST(Rifts, CanBeLeftAndResumedFromTheHomeScreen) {
    base::TestClock clock;  // a fixed time, because rifts aren't always open
    TestGame game{TestGame::AtHome()};
    // During startup the clock follows real time: exchange returns the previous frame's time and
    // stores the new one, so frames at 100 and 130 ms advance it by 30 ms.
    game.EachFrame = [&, last = std::chrono::steady_clock::now()]() mutable {
        const auto now = std::chrono::steady_clock::now();
        clock.Advance(std::chrono::duration_cast<base::Ticks>(now - std::exchange(last, now)));
    };
    ASSERT_TRUE(game.RunWhile([] { return GameStateManager::Instance()->IsTransitioning(); }));
    game.EachFrame = [&] { clock.Advance(std::chrono::milliseconds(16)); };
    ui::InputScript player(
        "HomeMenuScreen button-play\n"
        "then HomePanelsScreen rift\n"
        "then RiftSelectScreen rift-select-screen__enter-rift\n"
        "then TeamSelectFromRosterScreen FighterSlot\n"
        "then OverlayContainer ItemGridView > 0.15 0.15\n"
        "then OverlayContainer ItemGridView > 0.5 0.15\n"
        "then OverlayContainer .scrim > 0.1 0.5\n"
        "then TeamSelectFromRosterScreen team-select-from-roster-screen__confirm-team\n"
        "then MissionGridScreen mission-hud__menu-button\n"
        "then MissionMapMenu mission-map-menu__exit-mission-button\n"
        "then HomePanelsScreen resume-rift\n"
        "then MissionGridScreen mission-hud__menu-button\n");
    std::string way;
    const auto& screens = *ui::ScreenManager::Instance();
    EXPECT_TRUE(game.RunWhile([&] {
        player.Play(game.Application->World().Input);
        const std::string screen = screens.ActiveScreen();
        // A screen is added only when it differs from the last one noted, so many frames on
        // HomePanelsScreen give one entry, and coming back to it later gives another.
        if (!way.ends_with(screen)) way += " " + screen;
        return !player.Next().empty();
    })) << player.Next();
    EXPECT_EQ(way,
              " HomeMenuScreen HomePanelsScreen RiftSelectScreen TeamSelectFromRosterScreen "
              "MissionGridScreen HomePanelsScreen MissionGridScreen");
    EXPECT_EQ(screens.TopScreenTitle(), "Tide Rift");
}

}  // namespace
}  // namespace game
