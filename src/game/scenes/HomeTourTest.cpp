/*
 * Plays a recorded script of taps through the game, from launch to home and its screens, and
 * compares the sequence of screens with the expected one. Each frame feeds the script, notes
 * whether it has moved on, and records the top screen if it has changed and is fully shown.
 */
#include <gtest/gtest.h>

#include "base/Files.h"
#include "game/fight/MultiplayerManager.h"
#include "game/flow/GameStateManager.h"
#include "game/startup/GameTesting.h"
#include "game/states/GameStateHome.h"
#include "simulation/session/LoopbackRelay.h"
#include "ui/foundation/InputScript.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace game {
namespace {

TEST(Home, EachButtonOpensAScreenAndReturns) {
    // The relay is declared before the game because the client factory refers to it; it is thus
    // destroyed after the game.
    simulation::LoopbackRelay relay;
    TestGame game({{"FirstGameState", "GameStateLaunch"}, {"Debug", {{"SkipTutorials", true}}}});
    MultiplayerManager::Instance().CreateClient = [&relay] { return relay.CreateClient(); };
    ui::InputScript player(base::ReadFile("content/resources/input/Home.taps"));
    const auto& states = *GameStateManager::Instance();
    std::string seen, last, next = player.Next();
    auto stepped = std::chrono::steady_clock::now();
    game.RunWhile([&] {
        player.Play(game.Application->World().Input);
        const auto now = std::chrono::steady_clock::now();
        // The exchange returns the old step and stores the new one, so the two differ just when
        // the script has advanced.
        if (std::exchange(next, player.Next()) != next) stepped = now;
        const auto* const screens = ui::ScreenManager::Instance();
        if (screens && screens->CurrentState() == ui::ScreenStates::ShowingScreen &&
            states.CurrentStateName() == GameStateHome::StateName && !states.IsTransitioning()) {
            // The processing modal is ignored, because how long it shows depends on timing.
            const std::string overlay = screens->TopOfOverlayStackIDIgnoring({"ProcessingModal"});
            const std::string top = overlay.empty() ? screens->ActiveScreen() : overlay;
            // The hub shows a notice while it measures the connection.
            const bool isMeasuring =
                top == "ModalConfirmation" && screens->ActiveScreen() == "PvPHubScreen";
            // During the measurement, last isn't updated either. Hub, notice and hub again
            // therefore add "PvPHubScreen" once.
            if (!isMeasuring && std::exchange(last, top) != top) seen += top + " ";
        }
        // The limit of three minutes applies to each step, not to the whole tour.
        return !next.empty() && now - stepped < std::chrono::minutes(3);
    });
    // If the script got stuck, the failure shows the step at which it stopped.
    EXPECT_EQ(next, "");
    EXPECT_EQ(seen,
              "HomeMenuScreen SideDrawerProfile InboxScreen BrokerageScreen InboxScreen "
              "HomeMenuScreen CharacterRoster HeroInfoScreen HeroInspectScreen HeroInfoScreen "
              "CharacterRoster HomeMenuScreen ReworkedInventoryScreen BrokerageItemDetailsModal "
              "ReworkedInventoryScreen HomeMenuScreen StoreScreen ModalPurchaseConfirmation "
              "StoreScreen HomeMenuScreen ReworkedObjectivesScreen HomeMenuScreen InboxScreen "
              "HomeMenuScreen PlayerProfile ChangeNameModal PlayerProfile EditProfile "
              "PlayerProfile ViewStats PlayerProfile "
              "HomeMenuScreen SideDrawerProfile SettingsScreen ModalConfirmation SettingsScreen "
              "NotificationSettingsModal SettingsScreen SubmitTicketModal SettingsScreen "
              "ModalConfirmation SettingsScreen "
              "HomeMenuScreen HomePanelsScreen PvPHubScreen PvPGameModeSelectionOverlay "
              "PvPHubScreen SideDrawerHeroRosterSelectionOverlay "
              "PvPHubScreen HomePanelsScreen TeamSelectFromRosterScreen HomePanelsScreen "
              "HomeMenuScreen ");
}

}  // namespace
}  // namespace game
