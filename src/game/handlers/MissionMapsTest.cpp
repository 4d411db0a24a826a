/*
 * Plays missions in a running game with a local server and checks that the client ends up in the
 * right state, also after lost answers, errors, a logout or a forced end. The fixture boots a game
 * at the home screen, and its helpers open missions, win encounters or change the server's data
 * directly. Tests drive the client by UI messages, scripted taps or manager calls. They advance it
 * with RunWhile, whose predicate states what is still missing: the game goes on while it returns
 * true. Server faults come from Interceptor objects or from replaced handlers.
 */
#include "game/handlers/MissionMaps.h"

#include <google/protobuf/empty.pb.h>
#include <google/protobuf/struct.pb.h>
#include <gtest/gtest.h>

#include <regex>

#include "base/Files.h"
#include "economy/inventory/InventoryManager.h"
#include "engagement/home/HomeLayout.h"
#include "game/client/ZEK.h"
#include "game/fight/FightControls.h"
#include "game/fight/FightScript.h"
#include "game/flow/GameStateManager.h"
#include "game/startup/GameTesting.h"
#include "game/states/GameStateGameplay.h"
#include "game/states/GameStateHome.h"
#include "heroes/roster/CharactersManager.h"
#include "localserver/CharactersService.h"
#include "localserver/Interceptor.h"
#include "localserver/MissionsService.h"
#include "localserver/NotificationsService.h"
#include "localserver/missions.pb.h"
#include "localserver/objectives.pb.h"
#include "missions/assets/missions/client/encounters/encounters.pb.h"
#include "missions/services/missions/game/v1/events.pb.h"
#include "missions/services/missions/game/v1/mission.pb.h"
#include "missions/state/MissionManager.h"
#include "modes/fighting/FightingManager.h"
#include "platform/login/LoginManager.h"
#include "screens/fightsetup/MissionStartHelper.h"
#include "simulation/session/Runners.h"
#include "toolkit/controls/Label.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"
#include "trov/services/characters/common/v1/characters.pb.h"
#include "trov/services/fighting/common/v1/fighting.pb.h"
#include "ui/core/messages/EconomyMessages.h"
#include "ui/core/messages/FightMessages.h"
#include "ui/core/messages/MissionMessages.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/InputScript.h"
#include "ui/foundation/screens/BackButtonManager.h"
#include "ui/foundation/screens/ScreenBase.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/items/BuffUtils.h"
#include "zek/assets/login/common/login_errors.pb.h"

namespace game {
namespace {

class Missions : public testing::Test {
protected:
    // Game is a member and thus ready before this body runs. EXPECT is used because gtest's ASSERT
    // macros return from the function, which a constructor doesn't allow.
    Missions() {
        EXPECT_TRUE(Game.RunWhile([] { return GameStateManager::Instance()->IsTransitioning(); }));
    }

    /// Starts the mission with all heroes and waits until its map is open.
    void Start(const std::string& mission = "supply-run") {
        const auto heroes = ManagerOf<heroes::CharactersManager>().Characters();
        ui::GameUIManager::SendUIMessage(
            ui::TrovStartFightMissionMessage(mission, {heroes.begin(), heroes.end()}));
        // An overlay on top of the map keeps the wait going, so that tests begin with a map that
        // is free to be tapped.
        ASSERT_TRUE(Game.RunWhile([] {
            const auto& screens = *ui::ScreenManager::Instance();
            return screens.ActiveScreen() != "MissionGridScreen" || screens.TopOfOverlayStack();
        }));
    }
    static double Coins() {
        return ManagerOf<economy::InventoryManager>().GetResource("currency/sc")->Quantity();
    }
    // Advances the game until the task is done, then fails if it ended with an error. A failed
    // ASSERT leaves just this helper, and the test itself carries on.
    void Await(const base::AnyTask& task) {
        ASSERT_TRUE(Game.RunWhile([&] { return !task.IsDone(); }));
        ASSERT_FALSE(task.Error());
    }
    // Moves to the node and resolves its encounter as a success without playing it. `data` carries
    // the choice for an encounter that needs one, such as picked cards. Callers list nodes in the
    // order in which the team visits them.
    void Win(const std::string& mission, const std::string& node,
             const google::protobuf::Message* data = nullptr) {
        using missions::services::missions::common::v1::RESOLVE_STATE_SUCCESS;
        auto& missions = ManagerOf<missions::MissionManager>();
        Await(missions.MoveToAndStartEncounter(mission, node));
        const auto at = missions.GetMission(mission)->Map()->GetNode(node);
        // If the move has already completed the node, there is nothing left to resolve.
        if (at->Complete() == missions::MapElementComplete::Completed) return;
        Await(missions.ResolveEncounter(mission, node, RESOLVE_STATE_SUCCESS, data));
    }
    /// Raises the heroes' levels on the server, so that they win although the scripted player only
    /// repeats the same attack.
    void Strengthen() {
        // The IDs come from the client's roster, while the levels are changed in the server's
        // data.
        const auto heroes = ManagerOf<heroes::CharactersManager>().Characters();
        Game.Server.Players.Run(
            ManagerOf<platform::LoginManager>().LocalPlayerID(), [&](localserver::Player& me) {
                auto& service = Game.Server.Get<localserver::CharactersService>();
                for (const auto& hero : heroes) {
                    service.Find(me, hero->ID()).mutable_level()->set_level(19);
                }
            });
    }
    /// Sets the heroes' health on the server, as after a fight.
    void SetHealth(const std::vector<float>& health, const std::string& mission = "supply-run") {
        Game.Server.Players.Run(
            ManagerOf<platform::LoginManager>().LocalPlayerID(), [&](localserver::Player& me) {
                auto& service = Game.Server.Get<localserver::MissionsService>();
                auto fights = service.FightsOn(me, mission);
                // `health` needs an entry for each team character. Shares of full health are
                // stored as fixed-point numbers with 16 fractional bits: 0.5 becomes 32768 and 1
                // becomes 65536.
                for (int i = 0; i < fights.team_characters_size(); ++i) {
                    fights.mutable_team_characters(i)->mutable_health()->set_value(
                        static_cast<int64_t>(health[i] * 65536));
                }
                // `fights` is a local object, so the changes count only once it is written back.
                service.SetFightsOn(me, mission, fights);
            });
    }

    TestGame Game{TestGame::AtHome()};
};

// One script file drives both players: InputScript for the screens and FightScript for the fights.
// Each pass of the loop also records where the player is, and the whole route is compared at the
// end.
TEST_F(Missions, CanBePlayedFromTheHomeScreenToTheirRewards) {
    Strengthen();
    const std::string script = base::ReadFile("content/resources/input/Mission.taps");
    ui::InputScript player(script);
    FightScript fighter(script);
    const double before = Coins();
    const auto& screens = *ui::ScreenManager::Instance();
    // Looks for the mission's panel in the current home layout. While there is no layout the
    // answer is no, so this can be asked in every frame.
    const auto isOfferedToContinue = [] {
        const auto layout = ui::GameUIManager::Instance().Store.State()->HomeScreenLayout;
        if (!layout) return false;
        for (const auto& section : layout->Sections) {
            for (const auto& column : section.Columns) {
                for (const auto& panel : column.Panels) {
                    if (panel->PanelID() == "missions/supply-run") return true;
                }
            }
        }
        return false;
    };
    bool wasOffered = false;
    std::string way;
    EXPECT_TRUE(Game.RunWhile([&] {
        player.Play(Game.Application->World().Input);
        const auto fight = simulation::Runners::Instance().Find(simulation::FIGHT_RUNNER);
        const bool isFighting = fight && fight->IsStarted();
        // `fight` may be null outside a fight, so its frame is read only while one is running, and
        // -1 is passed otherwise.
        fighter.Play(Game.Application->World().Input,
                     isFighting ? fight->VerifiedFrame()->Number() : -1);
        const std::string now = isFighting ? "fight" : screens.ActiveScreen();
        // Adds a place only when it changes, so many frames on one screen give one entry. The
        // space before the name keeps it from matching the tail of a longer one, and moments
        // without an active screen are left out.
        if (!now.empty() && !way.ends_with(" " + now)) way += " " + now;
        // The offer is gone once the mission has ended, so it is noted along the way instead of
        // being read at the end.
        wasOffered |= isOfferedToContinue();
        // The run ends when the rewards lie over the home panels and no fight is on.
        return isFighting || screens.TopOfOverlayStackID() != "BrokerageScreen" ||
               screens.ActiveScreen() != "HomePanelsScreen";
    }));
    // The storekeeper may win the first fights.
    const std::regex expected(
        " HomeMenuScreen HomePanelsScreen TeamSelectFromRosterScreen"
        "( MissionGridScreen FighterSelectFromTeamScreen GameLoadingScreen fight "
        "GameLoadingScreen){2,4} MissionGridScreen MissionCompleteScreen HomePanelsScreen");
    // The pattern allows two to four rounds from the map through a fight and back, which leaves
    // room for up to two defeats. On a mismatch the recorded route is printed.
    EXPECT_TRUE(std::regex_match(way, expected)) << way;
    EXPECT_TRUE(ManagerOf<missions::MissionManager>().GetMission("supply-run")->IsComplete());
    // The mission's modifier "Night shift" adds 10 % to its coins.
    const double expectedCoins = before + 55 + 110 + 165 + 275;
    // Amounts of 50, 100, 150 and 250 become 55, 110, 165 and 275 with the modifier, 605 in total.
    // The result of the wait is ignored because the comparison below prints the actual number if
    // it is wrong.
    Game.RunWhile([=] { return Coins() < expectedCoins; });
    EXPECT_EQ(Coins(), expectedCoins);
    EXPECT_TRUE(wasOffered);
    EXPECT_FALSE(isOfferedToContinue()) << "the mission has ended";
}

// Calls to the mission service lose their first answer, so the client has to send them again. The
// picked reward must still be given just once.
TEST_F(Missions, GiveAPickedRewardOnceEvenIfResponsesAreLost) {
    Strengthen();
    std::mutex lock;
    std::set<std::string> calls;
    const localserver::Interceptor losesFirstAnswers(
        [](const auto&, auto&) { return std::nullopt; },
        [&](const std::string& path, const localserver::Call& call) {
            // insert().second is true only for a nonce not seen before, so the first answer to a
            // call is lost while the answer to a retry with the same nonce gets through. The lock
            // guards `calls`, as this callback may run outside the test's thread.
            const std::lock_guard guard(lock);
            return path.find("MissionService/") != path.npos &&
                   calls.insert(call.Header("zek-nonce")).second;
        });
    const std::string script = base::ReadFile("content/resources/input/Story.taps");
    ui::InputScript player(script);
    FightScript fighter(script);
    EXPECT_TRUE(Game.RunWhile([&] {
        player.Play(Game.Application->World().Input);
        const auto fight = simulation::Runners::Instance().Find(simulation::FIGHT_RUNNER);
        const bool isFighting = fight && fight->IsStarted();
        fighter.Play(Game.Application->World().Input,
                     isFighting ? fight->VerifiedFrame()->Number() : -1);
        // The script is finished when no step is left. If the run fails, the message names the
        // step at which it is stuck.
        return !player.Next().empty();
    })) << player.Next();
    const auto mission = ManagerOf<missions::MissionManager>().GetMission("harbor-lights");
    EXPECT_TRUE(mission->IsComplete());
    EXPECT_EQ(missions::NofMManager::GetMergedChoices(*mission).second->BrokerageEntries().size(),
              2);
    // Waiting for the lower bound only lets a reward that was given twice reach the exact
    // comparison, which then fails.
    Game.RunWhile([] { return Coins() < 2950; });
    EXPECT_EQ(Coins(), 2950);
}

TEST_F(Missions, CountOnlyFightsAsWonEncounters) {
    Start("harbor-lights");
    for (const char* const node : {"brawl", "crate"}) Win("harbor-lights", node);
    Game.Server.Players.Run(
        ManagerOf<platform::LoginManager>().LocalPlayerID(), [](localserver::Player& me) {
            const auto& states = me.State<localserver::SavedObjectives>().states();
            // Two nodes have been won, yet the achievement may advance by one step only.
            EXPECT_EQ(states.at("achievement/fighting/wins-010").num_completed_steps(), 1);
        });
}

// The encounter has already been started when the UI message arrives. Although the message is
// named for moving and starting too, it must lead straight to the resolution of the pick.
TEST_F(Missions, ResolveACardPickWithoutMovingAgain) {
    auto& missions = ManagerOf<missions::MissionManager>();
    Start("harbor-lights");
    for (const char* const node : {"brawl", "crate"}) Win("harbor-lights", node);
    Await(missions.MoveToAndStartEncounter("harbor-lights", "cards"));
    std::atomic<bool> hasMovedAgain = false;
    // The callback only watches: it gives no answer of its own, so the server still handles the
    // call. The flag is atomic because it may be set from another thread.
    const localserver::Interceptor watch([&](const std::string& path, auto&) {
        if (path.ends_with("/MoveToAndStartEncounter")) hasMovedAgain = true;
        return std::nullopt;
    });
    ui::GameUIManager::SendUIMessage(
        ui::TrovMoveToAndStartPickNofMEncounter("harbor-lights", "cards", {0, 2}));
    EXPECT_TRUE(
        Game.RunWhile([&] { return !missions.GetMission("harbor-lights")->IsReadyToComplete(); }));
    EXPECT_FALSE(hasMovedAgain);
}

// Follows a mission that leads into another one: the bait on the night market opens the
// pickpockets' map, and finishing that returns the player to the first map. An injury from the
// ambush has to show up there afterwards.
TEST_F(Missions, ContinueAfterAnAmbush) {
    auto& missions = ManagerOf<missions::MissionManager>();
    const auto& screens = *ui::ScreenManager::Instance();
    Game.Server.Players.Run(ManagerOf<platform::LoginManager>().LocalPlayerID(),
                            [](localserver::Player& me) {
                                auto& saved = me.State<localserver::SavedMissions>();
                                (*saved.mutable_completions())["harbor-lights"] = 1;
                            });
    // Plays the taps until `isSo` holds; an empty script just waits. `isSo` is asked again in each
    // pass after the taps, so it can also record things that are visible only briefly.
    const auto playUntil = [&](const std::string& taps, const std::function<bool()>& isSo) {
        ui::InputScript player(taps);
        EXPECT_TRUE(Game.RunWhile([&] {
            player.Play(Game.Application->World().Input);
            return !isSo();
        })) << taps;
    };
    // Gives the title only while the map is fully shown and uncovered, and an empty string
    // otherwise. A comparison with a title therefore also waits for transitions and overlays to
    // end.
    const auto titleOfMap = [&] {
        const bool isShown = screens.ActiveScreen() == "MissionGridScreen" &&
                             screens.CurrentState() == ui::ScreenStates::ShowingScreen &&
                             !screens.TopOfOverlayStack();
        return isShown ? screens.TopScreenTitle() : "";
    };

    const auto heroes = ManagerOf<heroes::CharactersManager>().Characters();
    Await(ManagerOf<modes::FightingManager>().StartFightMission(
        "night-market", modes::FightingManager::CharacterList{heroes.begin(), heroes.end()}));
    ui::GameUIManager::SendUIMessage(ui::TrovGoToMissionMessage("night-market"));
    playUntil("", [&] { return titleOfMap() == "Night Market"; });
    for (const char* const node : {"night-market-fight", "crate", "clock", "alley"}) {
        Win("night-market", node);
    }
    missions::assets::missions::client::encounters::PickNofMEncounterResolveData picks;
    // The resolution has to say which cards were taken, here those with the indices 0 and 1.
    for (const int card : {0, 1}) picks.add_selected_indices(card);
    Win("night-market", "cards", &picks);

    // The first visit to the bait must announce the ambush, while the second must lead to the
    // pickpockets without an announcement. In the second round, GoToMission first brings the
    // player back from their map.
    for (const bool isNew : {true, false}) {
        // The map may still be open, and a tap on the old one would be lost.
        const auto opened = ui::GameUIManager::Ask(ui::TrovGoToMissionMessage("night-market"));
        playUntil("", [&] { return opened.IsDone() && titleOfMap() == "Night Market"; });
        // The announcement is an overlay, and titleOfMap() stays empty until it has gone, so it
        // has to be noted while the frames pass.
        bool isAnnounced = false;
        playUntil("MissionGridScreen grid-node__bait", [&] {
            isAnnounced |= screens.TopOfOverlayStackID() == "AmbushScreen";
            return titleOfMap() == "Pickpockets";
        });
        EXPECT_EQ(isAnnounced, isNew);
    }
    // Only the first hero is hurt, to half of the full health. The same value is looked for in the
    // night market's team below.
    SetHealth({0.5f, 1, 1, 1}, "pickpockets");
    Win("pickpockets", "thieves");
    playUntil(
        "MissionCompleteScreen mission-complete-screen__claim-button\n"
        "BrokerageScreen banner-buttons .button",
        [&] { return titleOfMap() == "Night Market"; });
    EXPECT_TRUE(Game.RunWhile([&] {
        const auto team = ManagerOf<modes::FightingManager>().GetFightEncounterTeam(
            missions.GetMission("night-market"));
        return team[0]->NormalizedHealth() != 0.5f;
    })) << "heroes must return from the ambush as they have left it";
    // With the ambush won, a tap on the bait moves the team there instead of opening the other
    // mission.
    playUntil("MissionGridScreen grid-node__bait", [&] {
        return missions.GetMission("night-market")->Map()->HereNode()->ID() == "bait";
    });
}

// GoToMission sends a mission that hasn't started to the team selection, where the scripted tap
// opens the map just for viewing. Going back must lead to the selection again, with the price
// still filled in.
TEST_F(Missions, ShowTheirMapBeforeTheStart) {
    const auto& screens = *ui::ScreenManager::Instance();
    ui::InputScript player("TeamSelectFromRosterScreen team-select-from-roster-screen__view-map");
    // The state is checked along with the name, because a screen can be the active one before it
    // is fully shown.
    const auto shows = [&](const char* screen) {
        return Game.RunWhile([&] {
            player.Play(Game.Application->World().Input);
            return screens.ActiveScreen() != screen ||
                   screens.CurrentState() != ui::ScreenStates::ShowingScreen;
        });
    };
    ui::GameUIManager::SendUIMessage(ui::TrovGoToMissionMessage("supply-run"));
    ASSERT_TRUE(shows("MissionGridScreen"));
    ui::BackButtonManager::Get().TryGoBack();
    EXPECT_TRUE(shows("TeamSelectFromRosterScreen"));
    EXPECT_TRUE(Game.RunWhile([&] {
        // The label may not exist yet, so null means to go on waiting.
        const auto* const price = screens.CurrentScreen()->Q<toolkit::Label>("cost-value");
        return !price || price->Text() != "6";
    }));
}

// Takes the two server calls on the way into a fight and spoils each twice, once with an error and
// once with a meaningless answer, before it may succeed. After each failure the same button has to
// work again.
TEST_F(Missions, CanBeRetriedAfterAnyServerError) {
    using google::protobuf::Empty;
    auto& screens = *ui::ScreenManager::Instance();
    ui::TeamMembers team;
    for (const auto& hero : ManagerOf<heroes::CharactersManager>().Characters()) {
        team.push_back({hero->ID(), ui::RosterPosition::Main});
    }
    // No script picks heroes in this test; the selection is saved beforehand.
    ui::MissionStartHelper::SaveSelectedTeamMembers("rifts", team);
    ui::InputScript map("MissionGridScreen grid-node__supply-run-fight");
    // The map's script runs in here too, so the wait for the fighter selection also taps the
    // fight's node once the map is open.
    const auto shows = [&](const std::string& screen) {
        return Game.RunWhile([&] {
            map.Play(Game.Application->World().Input);
            return screens.ActiveScreen() != screen ||
                   screens.CurrentState() != ui::ScreenStates::ShowingScreen;
        });
    };
    ui::GameUIManager::SendUIMessage(ui::TrovGoToMissionMessage("supply-run"));

    const std::tuple<const char*, const char*> steps[] = {
        {"TeamSelectFromRosterScreen", "StartMission"},
        {"FighterSelectFromTeamScreen", "MoveToAndStartEncounter"}};
    for (const auto& [screen, call] : steps) {
        SCOPED_TRACE(call);
        ASSERT_TRUE(shows(screen));
        // Both screens use the same name for this button. The reference is used through both
        // failures and the final tap, so the screen has to stay open until then.
        auto& button = *screens.CurrentScreen()
                            ->Q("team-select-from-roster-screen__confirm-team")
                            ->Q<ui::StandardButton>();
        const auto isDisabled = [&] { return !button.GetOrCreateData()->CanBePressed(); };
        for (const bool refuses : {true, false}) {
            // Empty can parse any message and keeps the fields it doesn't know. One handler type
            // thus serves both calls, and without the error the request itself comes back as the
            // answer.
            Game.Server.Handle<Empty, Empty>(
                "missions.services.missions.game.v1.MissionService", call,
                [refuses](const Empty& nonsense, localserver::Call&) {
                    if (refuses) throw localserver::Error(grpc::NOT_FOUND, "no").With(nonsense);
                    return nonsense;
                });
            ASSERT_TRUE(Game.RunWhile(isDisabled));
            button.Send(toolkit::ClickEvent());
            // No frame passes between the click and this check, so the button must be disabled
            // within the click itself.
            EXPECT_TRUE(isDisabled()) << "a second tap must have no effect";
            ASSERT_TRUE(Game.RunWhile(
                [&] { return screens.TopOfOverlayStackID() != "ModalConfirmation"; }));
            // The dialog must be gone before the next round, whose wait for a dialog would
            // otherwise end at once on the old one.
            screens.CloseAllOverlays();
            ASSERT_TRUE(Game.RunWhile([&] { return screens.TopOfOverlayStack().has_value(); }));
        }
        // Puts the local service back in place of the spoiling handler, so that the third tap
        // leads on to the next step.
        Game.Server.Add<localserver::MissionsService>();
        ASSERT_TRUE(Game.RunWhile(isDisabled));
        button.Send(toolkit::ClickEvent());
    }
    const auto& states = *GameStateManager::Instance();
    EXPECT_TRUE(Game.RunWhile([&] {
        return states.CurrentStateName() != GameStateGameplay::StateName ||
               states.IsTransitioning();
    }));
}

// This request goes to the server without the MissionManager, so the mission starts there while
// the manager isn't told. A normal start afterwards must still reach the map.
TEST_F(Missions, ContinueAfterALostResponse) {
    missions::services::missions::game::v1::StartMissionRequest request;
    request.set_mission_i_d("supply-run");
    const missions::services::missions::game::v1::MissionServiceClient client{
        ZEK::CurrentRoot()->CallInvoker()};
    const auto lost = client.StartMission(std::move(request)).Response();
    ASSERT_TRUE(Game.RunWhile([&] { return !lost.IsDone(); }));
    Start();
}

// The fight, its mission and the settings of the home screen belong to the session that ends here,
// and must not carry over to the next login.
TEST_F(Missions, AreNotResumedAfterALogoutDuringAFight) {
    auto& states = *GameStateManager::Instance();
    const auto& screens = *ui::ScreenManager::Instance();
    const auto isIn = [&](const char* state) {
        return states.CurrentStateName() == state && !states.IsTransitioning();
    };
    Start();
    const auto& heroes = ManagerOf<heroes::CharactersManager>().Characters();
    ui::GameUIManager::SendUIMessage(
        ui::TrovStartFightEncounter("supply-run", "supply-run-fight", {heroes.front()}));
    ASSERT_TRUE(Game.RunWhile([&] { return !isIn(GameStateGameplay::StateName); }));
    auto& store = ui::GameUIManager::Instance().Store;
    // Disable parts of the home screen, like a tutorial.
    store.Dispatch(ui::SetHomeDisabledExceptions(std::vector<std::string>()));

    Game.Server.Get<localserver::NotificationsService>().Push(
        zek::assets::login::common::LoggedOutNotification());
    // The first step confirms the dialog after the logout, and the steps from the file then lead
    // to the home screen.
    ui::InputScript player("ModalConfirmation confirmation-modal__confirm-button\n" +
                           base::ReadFile("content/resources/input/NewPlayer.taps"));
    ASSERT_TRUE(Game.RunWhile([&] {
        player.Play(Game.Application->World().Input);
        return !isIn(GameStateHome::StateName);
    }));
    // Lets the game run on after home is reached, since a late return to the mission would show
    // only then.
    Game.Application->Run(120);
    EXPECT_EQ(screens.ActiveScreen(), "HomeMenuScreen");
    // The list set above is empty, which differs from no list. The check passes only if the value
    // itself has been removed.
    EXPECT_FALSE(store.State()->DisabledHomeExceptions);
}

TEST_F(Missions, AreUpToDateAfterAForfeitWithoutAResponse) {
    Start();
    auto& fighting = ManagerOf<modes::FightingManager>();
    const auto mission = ManagerOf<missions::MissionManager>().GetMission("supply-run");
    const auto& heroes = ManagerOf<heroes::CharactersManager>().Characters();
    ui::GameUIManager::SendUIMessage(
        ui::TrovStartFightEncounter("supply-run", "supply-run-fight", {heroes.front()}));
    // Waits for a verified frame and not just for the fight to exist, so that the forfeit meets a
    // fight that is under way.
    ASSERT_TRUE(Game.RunWhile([] {
        const auto fight = simulation::Runners::Instance().Find(simulation::FIGHT_RUNNER);
        return GameStateManager::Instance()->IsTransitioning() || !fight || !fight->VerifiedFrame();
    }));
    EXPECT_TRUE(fighting.HasFightOutstanding(mission));
    // The first callback lets calls through, and the second turns the answer to ResolveEncounter
    // into an error. The client can't learn from that answer that the fight is over, yet it must
    // no longer count it as outstanding.
    const localserver::Interceptor losesAnswers([](const auto&, auto&) { return std::nullopt; },
                                                [](const std::string& path, const auto&) -> bool {
                                                    if (path.ends_with("/ResolveEncounter"))
                                                        throw localserver::BadRequest("lost");
                                                    return false;
                                                });
    FightControls::Forfeit();
    EXPECT_TRUE(Game.RunWhile([&] { return fighting.HasFightOutstanding(mission); }));
}

TEST_F(Missions, CanBeAbandonedIfAllHeroesAreKnockedOut) {
    auto& screens = *ui::ScreenManager::Instance();
    Start();
    SetHealth({0, 0, 0, 0});
    // Each line is one step, a screen followed by the element to tap: open the menu, abandon the
    // mission, confirm.
    ui::InputScript player(R"(
        MissionGridScreen mission-hud__menu-button
        MissionMapMenu mission-map-menu__abandon-mission-button
        SimpleDialog .button--destructive)");
    EXPECT_TRUE(Game.RunWhile([&] {
        player.Play(Game.Application->World().Input);
        return screens.ActiveScreen() != "HomePanelsScreen" || screens.TopOfOverlayStack();
    }));
    EXPECT_FALSE(ManagerOf<missions::MissionManager>().GetMission("supply-run")->IsStarted());
}

TEST_F(Missions, CloseTheirMenusWhenTheServerEndsThem) {
    auto& screens = *ui::ScreenManager::Instance();
    Start();
    ui::InputScript player("MissionGridScreen mission-hud__menu-button");
    // Also waits until the finger is lifted, so that the first script's tap is over before the
    // mission ends and a second script takes over the input.
    ASSERT_TRUE(Game.RunWhile([&] {
        player.Play(Game.Application->World().Input);
        return screens.TopOfOverlayStackID() != "MissionMapMenu" || player.IsFingerDown();
    }));
    Game.Server.Players.Run(ManagerOf<platform::LoginManager>().LocalPlayerID(),
                            [&](localserver::Player& me) {
                                using namespace missions::services::missions::game::v1;
                                Game.Server.Get<localserver::MissionsService>().Abandon(
                                    me, "supply-run", MISSION_FORCE_ABANDONED_REASON_EXPIRED);
                            });
    ui::InputScript reader("ModalConfirmation confirmation-modal__confirm-button");
    bool isTold = false;
    EXPECT_TRUE(Game.RunWhile([&] {
        reader.Play(Game.Application->World().Input);
        // The dialog vanishes with the reader's tap, so having seen it is remembered. The final
        // screens alone would also accept a return home without any explanation.
        isTold |= screens.TopOfOverlayStackID() == "ModalConfirmation";
        return !isTold || screens.ActiveScreen() != "HomePanelsScreen" ||
               screens.TopOfOverlayStack();
    }));
}

TEST_F(Missions, AllowHealingOfTheirHeroes) {
    Start();
    SetHealth({0, 0.25f, 0, 1});
    auto& fighting = ManagerOf<modes::FightingManager>();
    // The health was changed directly on the server, so the client's mission has to be refreshed
    // before the team is read.
    const auto mission = ManagerOf<missions::MissionManager>().RefreshMission("supply-run");
    ASSERT_TRUE(Game.RunWhile([&] { return !mission.IsDone(); }));
    const auto team = fighting.GetFightEncounterTeam(mission.Get());
    ASSERT_EQ(team.size(), 4);
    // Uses one item on one hero, named together with the mission in the item's context. `worked`
    // has no value until one of the two callbacks runs, and if neither does, the use counts as
    // failed.
    const auto use = [&](const char* item, int hero) {
        const auto context = std::make_shared<google::protobuf::Struct>();
        (*context->mutable_fields())["cid"].set_string_value(team[hero]->ID());
        (*context->mutable_fields())["mid"].set_string_value("supply-run");
        std::optional<bool> worked;
        ui::GameUIManager::SendUIMessage(
            ui::TrovMissionMultiUseInventoryItemMessage("supply-run", {{item, 1, context}}),
            [&](const auto&) { worked = true; },
            [&](const auto&, const std::exception_ptr&) { worked = false; });
        EXPECT_TRUE(Game.RunWhile([&] { return !worked; }));
        return worked == true;
    };
    EXPECT_FALSE(use("consumable/healing", 0)) << "healing items don't work on knocked-out heroes";
    EXPECT_TRUE(use("consumable/revive", 0));
    EXPECT_TRUE(use("consumable/healing", 1));
    EXPECT_TRUE(use("consumable/boost/pepper", 1));
    std::string modifiers;
    // Each update brings a full list, so the text is rebuilt from nothing. The expected text then
    // proves that the pepper is the only buff and not just one of several.
    const auto subscription = ui::BuffUtils::GetMissionBuffsObservable(mission.Get())
                                  .Subscribe([&modifiers](const ui::BuffItems& all) {
                                      modifiers.clear();
                                      for (const auto& buff : all) modifiers += buff.Name + ";";
                                  });
    EXPECT_TRUE(Game.RunWhile([&] { return modifiers != "Harbor Pepper;"; })) << modifiers;
    const auto now = fighting.GetFightEncounterTeam(mission.Get());
    // The share of full health times the maximum gives points: for a maximum of 2000, a share of
    // 0.25 would just reach the 500 required here.
    EXPECT_GE(now[0]->NormalizedHealth() * now[0]->MaxHealth(), 500);
    EXPECT_FLOAT_EQ(now[1]->NormalizedHealth(), 0.75f);
    {
        const localserver::Interceptor losesAnswers(
            [](const auto&, auto&) { return std::nullopt; },
            [](const std::string& path, const auto&) -> bool {
                if (path.ends_with("/UseItems")) throw localserver::BadRequest("lost");
                return false;
            });
        // The lost answer makes use() report a failure although the healing has taken place. The
        // client must show the true health anyway: 0.75 before, 1 now.
        EXPECT_FALSE(use("consumable/healing", 1));
        EXPECT_FLOAT_EQ(fighting.GetFightEncounterTeam(mission.Get())[1]->NormalizedHealth(), 1);
    }
    // The boost was used before this fight began, and has to arrive in it as the one buff of the
    // left team.
    const auto fight = fighting.MoveToAndStartFight("supply-run", "supply-run-fight", {team[1]});
    ASSERT_TRUE(Game.RunWhile([&] { return !fight.IsDone(); }));
    EXPECT_EQ(fight.Get().first->left().team_buffs().buffs_size(), 1);
}

}  // namespace
}  // namespace game
