/*
 * Tests matches from the search to the reward, with a loopback relay in place of the network
 * between the players. The first test plays whole matches by a script of taps, the second makes
 * the search fail in different ways, and the third puts lobbies into the store directly to check
 * which screen FollowLobbies leaves open. As RunWhile waits while its condition holds, the goals
 * are negated.
 */
#include "game/scenes/Lobbies.h"

#include <gtest/gtest.h>

#include "base/Files.h"
#include "base/Text.h"
#include "economy/inventory/InventoryManager.h"
#include "engine/device/Preferences.h"
#include "game/client/ZEK.h"
#include "game/fight/MultiplayerManager.h"
#include "game/flow/GameStateManager.h"
#include "game/startup/GameTesting.h"
#include "game/states/GameStateGameplay.h"
#include "game/steps/fight/SimulationSteps.h"
#include "heroes/roster/CharactersManager.h"
#include "modes/matchmaking/MatchMakingManager.h"
#include "multiplayer/services/matchmaking/game/matchmaking.methods.h"
#include "screens/ScreensTesting.h"
#include "screens/fightsetup/MissionStartHelper.h"
#include "screens/pvp/BotSetup.h"
#include "screens/pvp/DuelFighterSelectScreen.h"
#include "screens/pvp/PvPHubScreen.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/session/LoopbackRelay.h"
#include "simulation/session/Runners.h"
#include "trov/services/duels/game/v1/duels.pb.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/InputScript.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "zek/assets/proto2any/common/any.pb.h"

namespace game {
namespace {

/// Plays matches by taps from the home screen, with the team chosen before or after the players
/// meet.
TEST(Matches, CanBePlayedFromTheHomeScreenAndGiveRewards) {
    for (const char* const mode : {"quick-match", "open-table"}) {
        SCOPED_TRACE(mode);
        // Declared before the game, so it is destroyed after it. The function that creates clients
        // refers to it.
        simulation::LoopbackRelay relay;
        relay.Regions = {{"eu", 24}, {"us", 96}};
        TestGame game(TestGame::AtHome());
        MultiplayerManager::Instance().CreateClient = [&relay] { return relay.CreateClient(); };

        // One script serves both modes: the name of the mode in its text is replaced, which
        // changes nothing in the first round.
        ui::InputScript player(base::ReplaceAll(
            base::ReadFile("content/resources/input/Match.taps"), "quick-match", mode));
        const auto& states = *GameStateManager::Instance();
        // Plays the taps for one frame before it checks the goal. The script keeps its position
        // between calls, so each call continues where the last one stopped.
        const auto playUntil = [&](const std::function<bool()>& isDone) {
            return game.RunWhile([&] {
                player.Play(game.Application->World().Input);
                return !isDone();
            });
        };
        // The name of the state isn't enough, because the transition into the fight may still be
        // going on.
        ASSERT_TRUE(playUntil([&] {
            return states.CurrentStateName() == GameStateGameplay::StateName &&
                   !states.IsTransitioning();
        }));
        const auto fight = simulation::Runners::Instance().Find(FIGHT_RUNNER);
        ASSERT_TRUE(fight);
        EXPECT_EQ(fight->VerifiedFrame()->Count<simulation::FighterComponent>(), 4);

        const auto coins = [] {
            return ManagerOf<economy::InventoryManager>().GetResource("currency/sc")->Quantity();
        };
        // Read during the fight, before the match can give its reward.
        const double before = coins();
        const auto& screens = *ui::ScreenManager::Instance();
        // The way back is checked in two steps: the script must pass through the hub before it
        // reaches the home menu.
        ASSERT_TRUE(playUntil([&] { return screens.ActiveScreen() == "PvPHubScreen"; }));
        ASSERT_TRUE(playUntil([&] { return screens.ActiveScreen() == "HomeMenuScreen"; }));
        // No modal of the match may be left over the home menu.
        EXPECT_EQ(screens.TopOfOverlayStackID(), "");
        // The size of the reward isn't fixed here, only that there is one.
        EXPECT_GT(coins(), before);
    }
}

/// Whatever the server responds when the player searches for a match, he sees a message and can try
/// again.
TEST(Matches, CanBeRetriedAfterAFailure) {
    using namespace multiplayer::services::matchmaking::game;
    using trov::services::duels::game::v1::BotSetup;
    simulation::LoopbackRelay relay;
    relay.Regions = {{"eu", 24}};
    TestGame game(TestGame::AtHome());
    MultiplayerManager::Instance().CreateClient = [&relay] { return relay.CreateClient(); };
    ASSERT_TRUE(game.RunWhile([] { return GameStateManager::Instance()->IsTransitioning(); }));
    // The hub's data below names no game mode. This preference and the saved team stand in for the
    // choices that a player would make by hand.
    engine::Preferences::SetString("last_pvp_mode", "quick-match");
    const auto heroes = ManagerOf<heroes::CharactersManager>().Characters();
    // Needs at least two heroes, since it dereferences the first and the one after it.
    ui::MissionStartHelper::SaveSelectedTeamMembers(
        "duel", {{(*heroes.begin())->ID(), ui::RosterPosition::Main},
                 {(*std::next(heroes.begin()))->ID(), ui::RosterPosition::Bench}});

    auto& screens = *ui::ScreenManager::Instance();
    screens.ShowScreen<ui::PvPHubScreen>(std::make_shared<ui::PvPHubScreenData>());
    // Returns the play button once a player could press it, and null before that. An open overlay
    // also counts as an obstacle, so waiting for the button means waiting until the message of a
    // failure is gone.
    const auto play = [&]() -> ui::StandardButton* {
        auto* const button = screens.Root()->Q("pvp-hub-screen__play-button");
        const bool isThere = button && !button->HasClass("hidden") &&
                             screens.TopOfOverlayStackID().empty() &&
                             screens.CurrentState() == ui::ScreenStates::ShowingScreen;
        auto* const found = isThere ? button->Q<ui::StandardButton>() : nullptr;
        return found && found->GetOrCreateData()->IsEnabled() ? found : nullptr;
    };

    std::string ticket;  // differs for each search
    // Tells the player that a match was found. The ticket is captured by reference, so the
    // notification carries the one of the current search.
    const auto found = [&](const BotSetup& match, localserver::Player& player) {
        modes::MatchMakingManager::BotMatchNotification push;
        push.set_ticket_id(ticket);
        *push.mutable_game_setup() = zek::assets::proto2any::common::Pack(match);
        player.Push(push);
    };
    using Answer = std::function<void(StartMatchMakingResponse&, localserver::Player&)>;
    // An answer may throw instead of responding, change the response, or push a notification. Such
    // a push is sent before the handler has returned its response.
    const std::pair<const char*, Answer> cases[] = {
        {"refused", [](auto&, auto&) { throw localserver::BadRequest("no"); }},
        {"lost", [](auto&, auto&) { throw localserver::Error(grpc::DEADLINE_EXCEEDED, ""); }},
        {"without a ticket", [](auto& response, auto&) { response.clear_ticket_id(); }},
        {"against nobody", [&](auto&, auto& player) { found(BotSetup(), player); }},
        {"without a fight",
         [&](auto&, auto& player) {
             BotSetup match;
             // In protobuf, calling a `mutable_` accessor is enough to make a message present.
             // Both setups therefore exist but are empty, unlike in the case before, where they
             // are missing.
             match.mutable_player_setup();
             match.mutable_bot_setup();
             match.mutable_duel_setup()->mutable_room_setup()->set_is_bot_match(true);
             found(match, player);
         }},
        {"the lobby no longer exists",
         [&](auto&, auto& player) {
             modes::MatchMakingManager::JoinLobbyNotification push;
             push.set_ticket_id(ticket);
             push.set_lobby_id("none");
             player.Push(push);
         }},
    };
    for (const auto& [what, answer] : cases) {
        SCOPED_TRACE(what);
        ticket = what;
        // Replaces the handler of the previous case. The answer is copied because the handler
        // remains after this round of the loop, while the ticket is shared with `found`.
        game.Server.Handle(MatchMakingServiceMethods::Start,
                           [answer, &ticket](const auto&, localserver::Player& player) {
                               StartMatchMakingResponse response;
                               // Starts with a valid response, so that each answer only has to
                               // state what goes wrong.
                               response.set_ticket_id(ticket);
                               answer(response, player);
                               return response;
                           });
        // From the second case on, this also proves that the player can try again after the
        // previous failure.
        ASSERT_TRUE(game.RunWhile([&] { return !play(); })) << screens.TopOfOverlayStackID();
        play()->Send(toolkit::ClickEvent());
        // Any text will do, as the messages differ between the cases.
        EXPECT_NE(game.ReadNotice(), "");
    }
    // The loop checks the recovery from a case only at the start of the next one, so the last case
    // is checked here.
    EXPECT_TRUE(game.RunWhile([&] { return !play(); })) << screens.TopOfOverlayStackID();
    EXPECT_EQ(screens.ActiveScreen(), "PvPHubScreen");
}

TEST(Lobbies, ReplaceTheLobbyShownBefore) {
    ui::TestInterface test;
    auto& screens = test.AddScreens();
    // The variable keeps the subscription alive. Without it, following would end at once.
    const auto following = FollowLobbies();
    for (const std::string room : {"first", "second", "replaced at once", "third"}) {
        ui::BotSetup::Message match;
        // Each lobby gets its own room, because FollowLobbies ignores a lobby with the same id as
        // the one before.
        match.mutable_duel_setup()->mutable_room_setup()->set_room_i_d(room);
        const auto lobby =
            std::make_shared<ui::BotSetup>(std::make_shared<const ui::BotSetup::Message>(match));
        ui::GameUIManager::Instance().Store.Dispatch(ui::SetCurrentDuoLobby(lobby));
        // Goes on without running a frame, so the third lobby arrives before the screen of this
        // one has appeared. FollowLobbies must close that screen too.
        if (room == "replaced at once") continue;
        test.RunSeconds(1);
        ASSERT_TRUE(screens.CurrentScreen()) << room;
        const auto shown = std::dynamic_pointer_cast<ui::DuelFighterSelectScreenData>(
            screens.CurrentScreen()->GetData());
        // Compares pointers: the screen must show this very lobby and not an equal one.
        EXPECT_EQ(shown->Lobby, lobby);
        // The previous screen is still visible while the next one opens, whether it is closing or
        // not.
        if (room == "first") screens.GoBack();
    }
    // Only the third lobby may be left, so going back from it must not lead to another screen.
    EXPECT_EQ(screens.GoBack(), "") << "an earlier lobby is still open";
    // The store belongs to a singleton, so its last lobby would otherwise remain for the tests
    // that follow.
    ui::GameUIManager::Destroy();
}

}  // namespace
}  // namespace game
