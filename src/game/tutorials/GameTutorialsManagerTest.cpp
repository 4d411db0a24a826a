/*
 * Runs a whole game against a local server and checks what the player sees while tutorials start,
 * advance, fail and recover. A test changes something from outside, by pushing progress as the
 * server would, by replacing, holding or breaking a server call, or by sending input, and then
 * runs frames until a dialogue, hint or pointer appears or vanishes. The fixtures build on each
 * other: the basic one owns the game and the helpers, and derived ones add debug settings, a
 * faster clock or single scripts built from JSON. Checks that nothing happens run a fixed number
 * of frames first, because there is no event to wait for.
 */
#include "game/tutorials/GameTutorialsManager.h"

#include <gtest/gtest.h>

#include "base/Clock.h"
#include "game/client/ZEK.h"
#include "game/flow/GameStateManager.h"
#include "game/startup/GameTesting.h"
#include "game/startup/PlayFight.h"
#include "game/states/GameStateGameplay.h"
#include "game/states/GameStateHome.h"
#include "game/tutorials/TutorialSteps.h"
#include "heroes/roster/CharactersManager.h"
#include "localserver/Interceptor.h"
#include "missions/state/MissionManager.h"
#include "modes/fighting/FightingManager.h"
#include "platform/assets/Any.h"
#include "platform/core/Root.h"
#include "platform/login/LoginManager.h"
#include "platform/testing/Parse.h"
#include "platform/testing/SendTelemetry.h"
#include "pursuits/services/tutorials/common/v1/tutorials.pb.h"
#include "pursuits/services/tutorials/diagnostic/tutorials.methods.h"
#include "pursuits/services/tutorials/game/v1/tutorials.methods.h"
#include "pursuits/telemetry/tutorials/client/tutorials.pb.h"
#include "screens/fightsetup/TeamSelectFromRosterScreen.h"
#include "screens/fte/FTEElementsOverlay.h"
#include "screens/fte/FTEGameplayPips.h"
#include "screens/fte/FTEHighlight.h"
#include "screens/fte/FTEPortraitDialogue.h"
#include "screens/fte/TargetElementOverlay.h"
#include "simulation/model/MatchComponents.h"
#include "simulation/variables/VariableConstants.h"
#include "simulation/variables/VariablesService.h"
#include "toolkit/controls/Label.h"
#include "trov/services/fighting/game/v1/fighting.methods.h"
#include "ui/core/messages/FightMessages.h"
#include "ui/core/messages/MissionMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/screens/BackButtonManager.h"
#include "ui/foundation/screens/ScreenBase.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "zek/services/telemetry/common/v1/client_telemetry.methods.h"

namespace game {
namespace {

using pursuits::services::tutorials::common::v1::TutorialProgress;
using pursuits::services::tutorials::game::v1::StartTutorialRequest;
using pursuits::services::tutorials::game::v1::StartTutorialResponse;
using SavedTutorials = pursuits::services::tutorials::game::v1::GetTutorialStateResponse;

class GameTutorials : public testing::Test {
protected:
    // The debug settings must be known when the game is constructed, so derived fixtures pass
    // theirs through this constructor. The default is an empty object, with which the tutorials
    // run as for a new player.
    explicit GameTutorials(const base::Json& debug = base::Json::object())
        : Game({{"FirstGameState", GameStateHome::StateName}, {"Debug", debug}}) {}

    /// Returns the speaker and the first word of the current dialogue, or an empty string if there
    /// is none.
    static std::string Speaker() {
        // The layer can still be null while the game starts. An empty result then lets callers
        // poll this from the first frame.
        auto* const layer = ui::FTEElementsOverlay::Layer();
        auto* const dialogue = layer ? layer->Q<ui::FTEPortraitDialogue>() : nullptr;
        if (!dialogue) return "";
        // A dialogue of the speaker Aska whose text begins with "There" gives "Aska: There". If
        // the text has no space, `find` returns `npos` and the whole text is used.
        const auto& words = dialogue->Q("bubble__label")->Q<toolkit::Label>()->Text();
        return dialogue->Q<toolkit::Label>("fte-portrait__name")->Text() + ": " +
               words.substr(0, words.find(' '));
    }
    // Returns true once the speaker matches, so callers assert the result. With an empty string it
    // waits until the dialogue has gone.
    bool WaitFor(const std::string& speaker) {
        return Game.RunWhile([&] { return Speaker() != speaker; });
    }
    // The frames after each phase let the game see the touch begin and end separately. The
    // position also has to hit the element that `ShowMark` adds.
    void Tap() {
        engine::Input& input = Game.Application->World().Input;
        for (const auto phase : {engine::TouchPhase::Began, engine::TouchPhase::Ended}) {
            input.Push(engine::Finger{.Position = {640, 360}, .Phase = phase});
            Game.Application->Run(2);
        }
    }
    // Both events are queued at once and no frame is run here, so the key takes effect only when
    // the caller runs the game.
    void Press(char key) {
        engine::Input& input = Game.Application->World().Input;
        input.Push(engine::Key{.Code = key, .Down = true});
        input.Push(engine::Key{.Code = key});
    }
    // The id is empty while nobody is logged in, which `StartOnlyOnceTheProgressIsLoaded` uses to
    // detect that a login has got as far as choosing the player.
    std::string Player() const {
        return ZEK::CurrentRoot()
            ->MustGetManagerOfType<platform::ILocalEntityProvider>()
            .LocalEntityID();
    }
    /// Sends the progress of a tutorial's run, as the server would.
    void Report(const std::string& id, const std::string& variant, int run, const char* more) {
        // The message is assembled in protobuf's text format. `Report("roster", "aska", 1, ...)`
        // names the asset `tutorials/roster/aska` in run 1, and `more` is appended as it is, so it
        // must consist of valid fields such as `state` or `step_idx`. A higher `run` stands for a
        // new attempt at the same tutorial.
        Game.Server.Players.Run(Player(), [&](localserver::Player& player) {
            player.Push(platform::Parse<TutorialProgress>(
                "tutorial_asset_i_d {full_asset_i_d: 'tutorials/" + id + "/" + variant +
                "' tutorial_i_d: '" + id + "' variant: '" + variant + "'} tutorial_i_d: '" + id +
                "' instance_i_d: " + std::to_string(run) + " " + more));
        });
    }

    static bool IsHinted() {
        auto* const layer = ui::FTEElementsOverlay::Layer();
        return layer && layer->Q<ui::FTEGameplayPipHint>();
    }
    /// Opens a menu with a button of the home screen.
    bool Open(const char* button) {
        // The click is sent straight to the button inside the named element, so it doesn't depend
        // on where the button is drawn. The wait needs both conditions: the panels must be the
        // active screen and must have finished opening, or a following step would act on a screen
        // in transition.
        const auto& screens = *ui::ScreenManager::Instance();
        screens.Root()->Q(button)->Q<ui::StandardButton>()->Send(toolkit::ClickEvent());
        return Game.RunWhile([&] {
            return screens.ActiveScreen() != "HomePanelsScreen" ||
                   screens.CurrentState() != ui::ScreenStates::ShowingScreen;
        });
    }
    /// Leaves the fight like a player.
    void LeaveFight() {
        // The `ASSERT_TRUE` below requires a function that returns void. If it fails, it leaves
        // only this helper and the calling test goes on.
        constexpr char escape = 27;
        Press(escape);
        const auto& screens = *ui::ScreenManager::Instance();
        ASSERT_TRUE(
            Game.RunWhile([&] { return screens.TopOfOverlayStackID() != "ForfeitScreen"; }));
        Game.Application->Run(60);
        auto& question = *screens.OverlayScreens().back();
        // The last button of the dialog is the one that confirms leaving.
        question.All<ui::StandardButton>().back()->Send(toolkit::ClickEvent());
    }

    TestGame Game;
};

TEST_F(GameTutorials, StartForANewPlayerAndFollowTheServersProgress) {
    ASSERT_TRUE(WaitFor("Aska: There"));
    // Completing the fight in advance keeps it from starting after the greeting, so that the next
    // tutorial in the chain is `first_mission`.
    Report("first_fight", "standard", 1, "state: TUTORIAL_STATE_COMPLETED");
    Tap();
    ASSERT_TRUE(WaitFor("Aska: Keep"));
    Tap();
    ASSERT_TRUE(WaitFor(""));
    // The tutorial that requires the first one starts and waits for its screen.
    const auto inProgress = [this] {
        // The state belongs to the server, so it is read inside `Run` and the id is returned as a
        // copy. An empty string means that no tutorial is active.
        return Game.Server.Players.Run(Player(), [](localserver::Player& player) {
            const auto& active = player.State<SavedTutorials>().active_tutorials();
            return active.empty() ? std::string() : active[0].tutorial_i_d();
        });
    };
    ASSERT_TRUE(Game.RunWhile([&] { return inProgress() != "first_mission"; }));
    ASSERT_TRUE(
        Game.RunWhile([] { return !ui::FTEElementsOverlay::Layer()->Q<ui::FTEArrowPointer>(); }));

    const auto chooseTeam = [] {
        ui::ScreenManager::Instance()->ShowScreen<ui::TeamSelectFromRosterScreen>(
            std::make_shared<ui::TeamSelectFromRosterScreenData>());
    };
    constexpr const char* inStep = "state: TUTORIAL_STATE_IN_PROGRESS";
    // The step is reported before its screen exists, to show that its script waits for the screen
    // instead of speaking at once.
    Report("roster", "aska", 1, inStep);
    Game.Application->Run(60);
    EXPECT_EQ(Speaker(), "") << "the team selection isn't open yet";
    chooseTeam();
    // The rows build on each other, so their order matters. Run 1 keeps its line when a report
    // with `step_idx` 7 arrives and loses it on failure; run 2 brings it back; run 3 switches to
    // the other variant and completes; run 4 is reset to not started. An empty speaker means that
    // the dialogue must disappear.
    const struct {
        const char* Variant;
        int Run;
        const char* Report;
        const char* Speaker;
    } reports[] = {
        {"aska", 1, inStep, "Aska: Two"},
        {"aska", 1, "state: TUTORIAL_STATE_IN_PROGRESS step_idx: 7", "Aska: Two"},
        {"aska", 1, "state: TUTORIAL_STATE_FAILED", ""},
        {"aska", 2, inStep, "Aska: Two"},
        {"borin", 3, inStep, "Borin: Two"},
        {"borin", 3, "state: TUTORIAL_STATE_COMPLETED", ""},
        {"aska", 4, inStep, "Aska: Two"},
        {"aska", 4, "state: TUTORIAL_STATE_NOT_STARTED", ""},
    };
    for (const auto& [variant, run, report, speaker] : reports) {
        Report("roster", variant, run, report);
        EXPECT_TRUE(WaitFor(speaker)) << run << " " << report;
        // Where two successive rows expect the same speaker, `WaitFor` is already satisfied by the
        // old dialogue. The extra frames and the second comparison catch a change that comes
        // later.
        Game.Application->Run(20);
        EXPECT_EQ(Speaker(), speaker) << run << " " << report;
    }

    // A tutorial in progress isn't requested again, even if its variant no longer exists in the
    // config data.
    std::atomic<int> asked = 0;
    Game.Server.Handle(
        pursuits::services::tutorials::game::v1::TutorialsServiceMethods::StartTutorial,
        [&](const StartTutorialRequest&, localserver::Player&) {
            ++asked;
            return StartTutorialResponse();
        });
    // Resetting the tutorial makes the manager request it once. The replaced handler answers
    // without putting it in progress, so the next report alone decides what the manager believes.
    Report("first_mission", "standard", 1, "state: TUTORIAL_STATE_NOT_STARTED");
    ASSERT_TRUE(Game.RunWhile([&] { return asked == 0; }));
    Report("first_mission", "gone", 2, inStep);
    // This report follows the one about the missing variant, so its dialogue shows that the
    // earlier one has been handled as well. Only then does the count of requests mean anything.
    Report("roster", "borin", 5, inStep);
    ASSERT_TRUE(WaitFor("Borin: Two"));
    Game.Application->Run(20);
    EXPECT_EQ(asked, 1);

    // If the simulation of the menus fails, it is restarted by the next switch of the state.
    Report("roster", "aska", 6, inStep);
    ASSERT_TRUE(WaitFor("Aska: Two"));
    simulation::Runners::Instance().Shutdown(simulation::MENU_RUNNER);
    ASSERT_TRUE(WaitFor(""));
    GameStateManager::Instance()->ReloadCurrentState();
    ASSERT_TRUE(Game.RunWhile([] { return GameStateManager::Instance()->IsTransitioning(); }));
    // The step plays only on the team selection, so that screen is opened again after the switch
    // of the state.
    chooseTeam();
    EXPECT_TRUE(WaitFor("Aska: Two"));
}

TEST_F(GameTutorials, TeachANewPlayerToFightAfterTheGreeting) {
    using namespace zek::services::telemetry::common::v1;
    // The moves reported to the server, with their numbers.
    const auto learned = std::make_shared<std::string>();
    Game.Server.Handle(
        ClientTelemetryServiceMethods::SendEvents,
        [learned](const SendEventsRequest& request, localserver::Call&) {
            using Action = pursuits::telemetry::tutorials::client::TutorialActionEventData;
            for (const auto& event : request.events()) {
                // Events of other types don't unpack and are skipped, so the final comparison sees
                // tutorial actions alone.
                const auto action =
                    zek::assets::proto2any::common::TryUnpack<Action>(event.event());
                if (!action) continue;
                *learned += action->step_i_d() + " " + std::to_string(action->action_idx()) + " " +
                            action->action_i_d() + ", ";
            }
            return SendEventsResponse();
        });
    // Nothing is reported by hand in this test. Finishing both lines of the greeting is what leads
    // to the fight, through the server's own answers.
    for (const char* const words : {"Aska: There", "Aska: Keep"}) {
        ASSERT_TRUE(WaitFor(words));
        Tap();
    }
    std::set<std::string> progress;
    int frame = 0;
    char key = 0;
    const auto& tutorials = ManagerOf<pursuits::TutorialsManager>();
    EXPECT_TRUE(Game.RunWhile([&] {
        std::string steps;
        // The counter doesn't exist until the fight teaches its moves, so `steps` stays empty at
        // first. Later it has one character for each pip: "++.." means that two of four moves have
        // succeeded.
        if (auto* const counter = ui::FTEElementsOverlay::Layer()->Q<ui::FTEGameplayPipCounter>()) {
            for (const auto* const step : counter->All<ui::FTEGameplayPipStep>()) {
                steps += step->Status() == ui::StepStatus::Success ? "+" : ".";
            }
        }
        progress.insert(steps);
        // Make the next move again and again until it succeeds.
        engine::Input& input = Game.Application->World().Input;
        if (++frame % 20 == 0) {
            // The number of successes selects the next key: none gives 'j', and "++.." gives 's'.
            // With four successes the index is 4, which is the terminating zero of the literal, so
            // no key is pressed any more.
            key = "jksq"[std::ranges::count(steps, '+')];
            if (key) input.Push(engine::Key{.Code = key, .Down = true});
        } else if (frame % 20 == 10 && key) {
            // The key goes down in frames 20, 40 and so on and is released ten frames later, so a
            // move that failed can be tried again with a fresh press.
            input.Push(engine::Key{.Code = key});
        }
        return !tutorials.CompletedTutorialsMap().contains(
            pursuits::TutorialAssetID::FromAssetID("tutorials/first_fight/standard"));
    }));
    // The set drops repeated states and ignores order. It proves that each count of successes was
    // displayed, including the empty state before the counter appeared, and that no pip succeeded
    // out of turn.
    EXPECT_EQ(progress, (std::set<std::string>{"", "....", "+...", "++..", "+++.", "++++"}));
    EXPECT_TRUE(Game.RunWhile(IsHinted));
    // The comparison follows without another frame, so the collected events have to be sent now.
    // The expected text lists each move once, numbered from 0, although keys may have been pressed
    // more often than that.
    platform::SendTelemetry(*ZEK::CurrentRoot());
    EXPECT_EQ(*learned, "moves 0 attack, moves 1 attack_harder, moves 2 block, moves 3 tag_in, ");
}

TEST_F(GameTutorials, PointAtTheFirstFightOnceTheMissionHasStarted) {
    ASSERT_TRUE(WaitFor("Aska: There"));
    Report("map", "standard", 1, "state: TUTORIAL_STATE_IN_PROGRESS");
    const auto isPointing = [] {
        return ui::FTEElementsOverlay::Layer()->Q<ui::FTEArrowPointer>() != nullptr;
    };
    const auto isOnMap = [] {
        const auto& screens = *ui::ScreenManager::Instance();
        return screens.ActiveScreen() == "MissionGridScreen" &&
               screens.CurrentState() == ui::ScreenStates::ShowingScreen;
    };
    // Opening the map alone must not bring up the pointer. The test first waits until the map is
    // fully shown, so that the check below can't pass merely because the screen is still missing.
    ui::GameUIManager::SendUIMessage(ui::TrovGoToMissionMessage("harbor-lights", true));
    ASSERT_TRUE(Game.RunWhile([&] { return !isOnMap(); }));
    Game.Application->Run(60);
    EXPECT_FALSE(isPointing()) << "the mission hasn't started yet";

    const auto hero = ManagerOf<heroes::CharactersManager>().Characters().front();
    ui::GameUIManager::SendUIMessage(ui::TrovStartFightMissionMessage("harbor-lights", {hero}));
    EXPECT_TRUE(Game.RunWhile([&] { return !isPointing(); }));
}

TEST_F(GameTutorials, StartOnlyOnceTheProgressIsLoaded) {
    ASSERT_TRUE(WaitFor("Aska: There"));
    // Counting begins after the greeting has started, so the request that started it isn't
    // included.
    std::atomic<int> asked = 0;
    Game.Server.Handle(
        pursuits::services::tutorials::game::v1::TutorialsServiceMethods::StartTutorial,
        [&](const StartTutorialRequest&, localserver::Player&) {
            ++asked;
            return StartTutorialResponse();
        });
    // The hold has to be in place before the login, which loads the progress. Until `answer` is
    // called, the player is known but the tutorials' progress isn't, and this is the gap under
    // test.
    const auto answer = Game.Server.HoldNext(
        pursuits::services::tutorials::game::v1::TutorialsServiceMethods::GetTutorialState);
    auto& logins = ManagerOf<platform::LoginManager>();
    const auto logout = logins.Logout();
    ASSERT_TRUE(Game.RunWhile([&] { return !logout.IsDone(); }));
    const auto login = logins.Login();
    ASSERT_TRUE(Game.RunWhile([&] { return Player().empty(); }));
    // After a switch, the manager checks which tutorials can start.
    GameStateManager::Instance()->ReloadCurrentState();
    Game.Application->Run(120);
    EXPECT_EQ(asked, 0);
    // Zero requests have been checked by now. The answer is released so that the login can finish
    // before the test ends.
    answer();
    ASSERT_TRUE(Game.RunWhile([&] { return !login.IsDone(); }));
}

TEST_F(GameTutorials, DontDelayTheHomeScreenAfterALogout) {
    ASSERT_TRUE(WaitFor("Aska: There"));
    const auto logout = ManagerOf<platform::LoginManager>().Logout();
    ASSERT_TRUE(Game.RunWhile([] { return GameTutorialsManager::Instance()->IsInitialized(); }));
    GameStateContext context(*GameStateManager::Instance());
    // The startup step is ticked by hand while nobody is logged in. It must succeed in its first
    // tick, since waiting for tutorials that can't be prepared would hold up the home screen.
    Behaviour_InitGameTutorialsManager step{GameStateTutorialConfig()};
    EXPECT_EQ(step.Tick(context), BehaviourStatus::Succeeded);
}

TEST_F(GameTutorials, AFightsScriptEndsWithTheFight) {
    ASSERT_TRUE(WaitFor("Aska: There"));
    std::string asked;
    const auto fights =
        ui::GameUIManager::OnUIMessage<ui::TrovStartStandaloneFightMessage>().Subscribe(
            [&](const ui::TrovStartStandaloneFightMessage& message) {
                asked = message.TutorialStageID + " " + message.StandaloneFightEncounterID;
            });
    // The greeting is deliberately left unfinished. Its line is hidden during the fight and has to
    // return at the end, which shows that the script of the menus was only paused while the script
    // of the fight was stopped.
    Report("first_fight", "standard", 1, "state: TUTORIAL_STATE_IN_PROGRESS");
    ASSERT_TRUE(Game.RunWhile([&] { return asked.empty(); }));
    // The stage id consists of the tutorial's asset id and the name of the stage, here `fight`. A
    // space separates it from the encounter in this test's own string.
    EXPECT_EQ(asked, "tutorials/first_fight/standard/fight standalonefight/fte");

    ASSERT_TRUE(Game.RunWhile([] { return !IsHinted(); }));
    EXPECT_EQ(Speaker(), "");  // the simulation of the menus is paused

    const auto isVisible = [] {
        // The hint stays in the tree while the pause menu covers it, so its existence says nothing
        // about visibility and the layout is examined instead. The pointer is dereferenced
        // unchecked, so this may be called only while the hint exists.
        return ui::HasValidLayout(*ui::FTEElementsOverlay::Layer()->Q<ui::FTEGameplayPipHint>());
    };
    ASSERT_TRUE(Game.RunWhile([&] { return !isVisible(); }));
    Press('p');
    EXPECT_TRUE(Game.RunWhile(isVisible)) << "it covers the pause menu";
    Press('p');
    EXPECT_TRUE(Game.RunWhile([&] { return !isVisible(); }));

    LeaveFight();
    EXPECT_TRUE(WaitFor("Aska: There"));
    EXPECT_FALSE(IsHinted());
}

class PracticeFight : public GameTutorials {
protected:
    // The jump leads straight into the practice fight, so tests with this fixture don't go through
    // the greeting.
    PracticeFight() : GameTutorials({{"JumpToTutorial", "tutorials/first_fight/standard"}}) {}
};

TEST_F(PracticeFight, IsntRepeatedAfterThePlayerHasLeftIt) {
    ASSERT_TRUE(Game.RunWhile([] { return !IsHinted(); }));
    LeaveFight();
    // The map is held by reference, because the loop has to see an entry that is added after this
    // line. Leaving the fight early must count as finishing the tutorial.
    const auto& completed = ManagerOf<pursuits::TutorialsManager>().CompletedTutorialsMap();
    EXPECT_TRUE(Game.RunWhile([&] {
        return !completed.contains(
            pursuits::TutorialAssetID::FromAssetID("tutorials/first_fight/standard"));
    }));
}

TEST_F(GameTutorials, PointAtPlayUntilThePlayerHasOpenedIt) {
    ASSERT_TRUE(WaitFor("Aska: There"));
    Report("first_fight", "standard", 1, "state: TUTORIAL_STATE_COMPLETED");
    // The first tap ends the greeting's first line and brings up the second; the second tap ends
    // that one and leaves no dialogue.
    for (const char* const speaker : {"Aska: Keep", ""}) {
        Tap();
        ASSERT_TRUE(WaitFor(speaker));
    }
    const auto isPointing = [] {
        return ui::FTEElementsOverlay::Layer()->Q<ui::FTEArrowPointer>() != nullptr;
    };
    ASSERT_TRUE(Game.RunWhile([&] { return !isPointing(); }));
    // Opening another menu must not finish the step: after going back, the pointer has to appear
    // again. Only the button it points at completes the tutorial.
    ASSERT_TRUE(Open("button-social"));
    ui::BackButtonManager::Get().TryGoBack();
    ASSERT_TRUE(Game.RunWhile([&] { return !isPointing(); }));
    ASSERT_TRUE(Open("button-play"));
    const auto& completed = ManagerOf<pursuits::TutorialsManager>().CompletedTutorialsMap();
    const auto id = pursuits::TutorialAssetID::FromAssetID("tutorials/first_mission/standard");
    EXPECT_TRUE(Game.RunWhile([&] { return !completed.contains(id); }));
}

TEST_F(GameTutorials, RetriesAFightThatTheServerRefuses) {
    using namespace trov::services::fighting::game::v1;
    ASSERT_TRUE(WaitFor("Aska: There"));
    std::atomic<int> asked = 0;
    Game.Server.Handle(FightingServiceMethods::StartStandaloneFight,
                       [&](const auto&, localserver::Player&) -> StartStandaloneFightResponse {
                           ++asked;
                           throw localserver::BadRequest("not now");
                       });
    Report("first_fight", "standard", 1, "state: TUTORIAL_STATE_IN_PROGRESS");
    ASSERT_TRUE(Game.RunWhile([&] { return asked == 0; }));
    // The refusal is shown to the player as a notice, which is read here before the test uses
    // other screens.
    Game.ReadNotice();
    // A refusal isn't retried by itself, so the count must still be 1 after these frames. Opening
    // a menu and coming back is a return home, which triggers the second request.
    Game.Application->Run(60);
    EXPECT_EQ(asked, 1);
    ASSERT_TRUE(Open("button-social"));
    ui::BackButtonManager::Get().TryGoBack();
    ASSERT_TRUE(Game.RunWhile([&] { return asked == 1; }));
    Game.ReadNotice();

    const auto other = PlayFight("FirstFight");
    const auto& states = *GameStateManager::Instance();
    // The fight counts as running only when the gameplay state is current and the switch to it is
    // over.
    ASSERT_TRUE(Game.RunWhile([&] {
        return states.IsTransitioning() ||
               states.CurrentStateName() != GameStateGameplay::StateName;
    }));
    Game.Application->Run(60);
    EXPECT_FALSE(IsHinted()) << "it isn't the tutorial's fight";
    LeaveFight();
    // The loop ends when the other fight is done and the count has moved on from 2, so the return
    // from someone else's fight must trigger a third request too.
    ASSERT_TRUE(Game.RunWhile([&] { return !other.IsDone() || asked == 2; }));
}

TEST_F(GameTutorials, AFightStartsOnlyAfterAnotherEnds) {
    ASSERT_TRUE(WaitFor("Aska: There"));
    const auto other = PlayFight("FirstFight");
    const auto& states = *GameStateManager::Instance();
    ASSERT_TRUE(Game.RunWhile([&] {
        return states.IsTransitioning() ||
               states.CurrentStateName() != GameStateGameplay::StateName;
    }));
    // The tutorial's fight is requested while another one is on. It must neither attach its hints
    // to that fight nor be forgotten: it starts after the player has left.
    Report("first_fight", "standard", 1, "state: TUTORIAL_STATE_IN_PROGRESS");
    Game.Application->Run(60);
    EXPECT_FALSE(IsHinted());
    LeaveFight();
    EXPECT_TRUE(Game.RunWhile([] { return !IsHinted(); }));
}

TEST_F(GameTutorials, RepeatsAStepWhoseReportFailed) {
    using namespace pursuits::services::tutorials::game::v1;
    Game.Server.Handle(TutorialsServiceMethods::ProgressTutorial,
                       [](const auto&, localserver::Player&) -> ProgressTutorialResponse {
                           throw localserver::BadRequest("not now");
                       });
    // The second pass shows that a repeated step can fail, be reported to the player and be
    // repeated again. Between the notice and the reload there must be no dialogue, because the
    // step waits for the return home.
    for (int i = 0; i < 2; ++i) {
        ASSERT_TRUE(WaitFor("Aska: There"));
        Tap();
        ASSERT_NE(Game.ReadNotice(), "");
        EXPECT_EQ(Speaker(), "");
        GameStateManager::Instance()->ReloadCurrentState();
    }
}

TEST_F(GameTutorials, AStepChosenByDevelopersStartsWithoutWaitingForTheServer) {
    using namespace pursuits::services::tutorials::diagnostic;
    ASSERT_TRUE(WaitFor("Aska: There"));
    // The server's answer is held back, so the dialogue expected below can come only from the
    // client's own change. Stage 0 and step 1 select the second line of the greeting, as both
    // indices start at 0.
    const auto answer =
        Game.Server.HoldNext(DebugTutorialsServiceMethods::DebugSetTutorialProgressToStep);
    GameTutorialsManager::Instance()->DebugSetTutorialProgressToStep(
        pursuits::TutorialAssetID::FromAssetID("tutorials/greeting/standard"), 0, 1);
    EXPECT_TRUE(WaitFor("Aska: Keep"));
    answer();
    // After the late answer, the frames give a possible error notice time to open; there must be
    // none.
    Game.Application->Run(60);
    EXPECT_EQ(ui::ScreenManager::Instance()->TopOfOverlayStackID(), "");
}

struct FastTime {
    // `FastTime` is the first base of `InFastTime`, so this clock is constructed before the game
    // and destroyed after it. The order of the bases must stay that way for the game to have the
    // same clock throughout its life.
    base::TestClock Clock{base::Clock::Now()};
};

/// A fixture whose game runs faster than real time. The clock advances by 16 ms in each frame.
template <class Fixture>
class InFastTime : protected FastTime, public Fixture {
protected:
    InFastTime() {
        // `this->` is required because `Game` comes from a base that depends on the template
        // parameter. With 16 ms for each frame, 60 frames pass for 0.96 seconds however fast they
        // run.
        this->Game.EachFrame = [this] { Clock.Advance(std::chrono::milliseconds(16)); };
    }
};
using LateTutorials = InFastTime<GameTutorials>;
using LatePracticeFight = InFastTime<PracticeFight>;

/// Makes all reports about finished steps fail, and counts them.
struct LostReports {
    // Declared before `Network`, whose callback uses it, so that the counter exists first and is
    // destroyed last.
    std::atomic<int> Count = 0;
    const localserver::Interceptor Network{
        [this](const std::string& path, localserver::Call&) -> std::optional<std::string> {
            // Other calls get no result here and go on to the server, so only reports are lost.
            // `UNAVAILABLE` stands for a broken connection, which is retried without the player,
            // unlike the `BadRequest` used in other tests.
            if (!path.ends_with("/ProgressTutorial")) return std::nullopt;
            ++Count;
            throw localserver::Error(grpc::UNAVAILABLE, "away");
        }};
};

TEST_F(LateTutorials, ContinueAfterALostConnectionAndReportItOnce) {
    ASSERT_TRUE(WaitFor("Aska: There"));
    {
        // The connection is broken only inside this block. When `reports` is destroyed at its end,
        // the next attempt gets through and the tutorial continues without another tap.
        LostReports reports;
        Tap();
        ASSERT_NE(Game.ReadNotice(), "");
        // Waits for at least 13 failed calls, enough for repeated attempts after the notice. No
        // second notice may have opened by then.
        ASSERT_TRUE(Game.RunWhile([&] { return reports.Count <= 12; }));
        EXPECT_EQ(ui::ScreenManager::Instance()->TopOfOverlayStackID(), "");
    }
    EXPECT_TRUE(WaitFor("Aska: Keep"));
}

TEST_F(LateTutorials, AreRetriedOnTheHomeScreenAfterALostConnection) {
    using namespace pursuits::services::tutorials::game::v1;
    std::atomic<int> asked = 0;
    Game.Server.Handle(TutorialsServiceMethods::StartTutorial,
                       [&](const auto&, localserver::Player&) -> StartTutorialResponse {
                           // Requests 1 to 6 fail as if the connection were lost, and from the
                           // seventh on the server refuses. The manager therefore has to show one
                           // notice of each kind and stop at 7.
                           if (++asked <= 6) throw localserver::Error(grpc::UNAVAILABLE, "away");
                           throw localserver::BadRequest("no");
                       });
    const auto isOnItsWay = [] { return GameStateManager::Instance()->IsTransitioning(); };
    ASSERT_TRUE(Game.RunWhile(isOnItsWay));
    ASSERT_NE(Game.ReadNotice(), "");  // about the connection
    ASSERT_NE(Game.ReadNotice(), "");  // about the rejection
    EXPECT_EQ(asked, 7);
    // The reload is a return home, which would repeat a request lost with the connection. A
    // refused one waits for the player's progress instead, so the count must stay at 7.
    GameStateManager::Instance()->ReloadCurrentState();
    ASSERT_TRUE(Game.RunWhile(isOnItsWay));
    Game.Application->Run(60);
    EXPECT_EQ(asked, 7) << "a rejected tutorial must not be retried";
}

TEST_F(LatePracticeFight, LeavesALostConnectionToTheFightsOwnDialog) {
    ASSERT_TRUE(Game.RunWhile([] { return !IsHinted(); }));
    using namespace trov::services::fighting::game::v1;
    // Holding this answer keeps the end of the fight unresolved while the reports fail, so both
    // problems exist at the same time.
    const auto answer = Game.Server.HoldNext(FightingServiceMethods::ResolveStandaloneFight);
    LostReports reports;
    LeaveFight();
    ASSERT_TRUE(Game.RunWhile([&] { return reports.Count < 6; }));
    Game.Application->Run(60);
    EXPECT_NE(ui::ScreenManager::Instance()->TopOfOverlayStackID(), "ModalConfirmation");
    answer();
}

class GameScripts : public GameTutorials {
protected:
    // With all tutorials skipped, no dialogue or pointer from a real tutorial can be mistaken for
    // that of the script under test.
    GameScripts() : GameTutorials({{"SkipTutorials", true}}) {}
    void SetUp() override {
        // `Instance` is null before the first `Init`, so this is tested first. The play button
        // must exist as well, since several scripts and actions refer to it.
        ASSERT_TRUE(Game.RunWhile([] {
            const auto* const tutorials = GameTutorialsManager::Instance();
            return !tutorials || !tutorials->IsInitialized() ||
                   !ui::ScreenManager::Instance()->Root()->Q("button-play");
        }));
    }

    /// Plays a script in the menus. Its dialogue appears when the node continues through the given
    /// port.
    void Play(const char* node, const char* port, base::Json data, const char* begin = "Begin") {
        // The graph is a chain: `Start.Out` leads to the tested node, called `Wait`, and its given
        // port leads to `Say`. With "OnEnd", the line "Aska: Two" therefore proves that `Wait` has
        // left through that port. `data` is taken by value because these entries are added to it.
        data["class"] = node;
        data["ReadableName"] = "Wait";
        data[port] = {"Say.Begin"};
        // The path contains the node and the port, so different cases in one game don't collide.
        // Two calls with the same pair would add content under the same path.
        const std::string path = "Test/" + std::string(node) + port;
        const base::Json start = {{"class", "OnStartNode"},
                                  {"ReadableName", "Start"},
                                  {"Out", {std::string("Wait.") + begin}}};
        const base::Json say = {
            {"class", "PresentPortraitStateNode"},
            {"ReadableName", "Say"},
            {"Data", {{"TextLocID", "ID_TUTORIALS_ROSTER_BASE_PAIR"}, {"HeroTemplateID", "aska"}}}};
        auto& scripting = *FrontEndScriptingManager::Instance();
        scripting.Content().Assets.AddContent(base::WriteJson(base::Json::array(
            {{{"class", "TrovGraph"}, {"path", path}, {"Nodes", {start, data, say}}}})));
        // Cleared first, so that the wait below ends with the callback for this script and not
        // with the handle of an earlier one.
        Script.reset();
        ASSERT_TRUE(scripting.PlayScript(
            FrontEndScriptingManager::Graph(scripting.Content().Assets.IdOf(path)),
            simulation::MENU_RUNNER, [this](const ScriptInstance& script) { Script = script; }));
        ASSERT_TRUE(Game.RunWhile([&] { return !Script; }));
        // These frames let the node begin to wait before the caller checks that it hasn't
        // continued yet.
        Game.Application->Run(5);
    }
    /// Adds an element in the middle of the screen.
    void ShowMark() {
        // The nodes look for the element by this name. One element serves for all cases, because
        // it is removed from the tree after use and can be added again.
        Mark->SetName("mark");
        Mark->AddClass("layer");
        ui::ScreenManager::Instance()->Root()->Add(Mark);
    }

    std::optional<ScriptInstance> Script;
    const toolkit::ElementPtr Mark = std::make_shared<toolkit::Element>();
};

TEST_F(GameScripts, ContinueAfterThePlayersActions) {
    // Lives outside the table because an action stores the subscription here and the node is still
    // waiting when that action returns. It has to last until the dialogue has appeared.
    base::Subscription map;  // as on the mission's screen
    const base::Json isMark = {{"VisualElementName", "mark"},
                               {"TargetInteractionEventType", "Click"}};
    // Each case gives the node, the port through which it should continue, its data and the
    // player's action. The last action is empty, because that node continues by itself after its
    // timeout of one second.
    const struct {
        const char *Node, *Port;
        base::Json Data;
        std::function<void()> Act;
    } cases[] = {
        {"WaitForScreenEventStateNode",
         "OnEnd",
         {{"EventType", "MissionMapReady"}},
         [] {
             ui::GameUIManager::SendUIMessage(
                 ui::TrovFteEventMessage(ui::FteEventType::MissionMapReady));
         }},
        {"ElementDisplayBeaconStateNode",
         "Subgraph",
         {{"_visualElementName", "mark"}},
         [this] { ShowMark(); }},
        {"HighlightInteractionOverlayStateNode",
         "OnEnd",
         {{"_interactionElements", {isMark}}},
         [this] {
             ShowMark();
             Game.Application->Run(5);
             Tap();
         }},
        {"ScreenBeaconStateNode",
         "OnEnd",
         {{"_screenId", "HomeMenuScreen"}, {"_advanceScreenId", "HomePanelsScreen"}},
         [] {
             auto& play = *ui::ScreenManager::Instance()->Root()->Q("button-play");
             play.Q<ui::StandardButton>()->Send(toolkit::ClickEvent());
         }},
        {"MissionNodeBeaconStateNode",
         "Subgraph",
         {{"_missionId", "harbor-lights"}, {"_nodeId", "pier"}, {"_requiredState", "Here"}},
         [&map] {
             const auto root = ZEK::CurrentRoot();
             map = root->MustGetManagerOfType<missions::MissionManager>()
                       .GetMission("harbor-lights")
                       ->AssetObservable()
                       .Subscribe([](const auto&) {});
             const auto heroes =
                 root->MustGetManagerOfType<heroes::CharactersManager>().Characters();
             base::FireAndForget(
                 root->MustGetManagerOfType<modes::FightingManager>().StartFightMission(
                     "harbor-lights", {heroes.front()->ID()}));
         }},
        {"GuardedInteractionStateNode",
         "OnTimeout",
         {{"_interactionElements", {{{"FullScreenClick", true}}}}, {"_timeoutSeconds", 1}},
         [] {}},
    };
    for (const auto& [node, port, data, act] : cases) {
        SCOPED_TRACE(node);
        Play(node, port, data);
        // Without this check, a node that continues at once would pass as if it had reacted to the
        // action.
        EXPECT_EQ(Speaker(), "");
        act();
        EXPECT_TRUE(WaitFor("Aska: Two"));
        // The script is stopped and its dialogue has to vanish before the next case, which expects
        // to begin without one.
        FrontEndScriptingManager::Instance()->StopScript(*Script);
        ASSERT_TRUE(WaitFor(""));
        Mark->RemoveFromHierarchy();
    }
}

TEST_F(GameScripts, CanReadTheHealthOfAMissionsTeam) {
    const auto root = ZEK::CurrentRoot();
    const auto health = [](simulation::VariableConstants::Ref variable) {
        const auto menus = simulation::Runners::Instance().Find(simulation::MENU_RUNNER);
        const simulation::Frame& frame = *menus->PredictedFrame();
        const auto value = simulation::Variables(frame).TryGetVariable(
            frame, frame.SingletonEntity<simulation::WorldComponent>(), variable);
        // A missing variable gives 0, which differs from both values expected below, so it can't
        // pass for an empty place in the team (-1) or a healthy fighter (1).
        return value ? value->GetFP().ToFloat() : 0;
    };
    const auto team = [&] {
        using namespace simulation::VariableConstants;
        return std::pair(health(Mission_Fighter1_RemainingHp),
                         health(Mission_Fighter2_RemainingHp));
    };
    const auto becomes = [&](float first, float second) {
        return Game.RunWhile([&] { return team() != std::pair(first, second); });
    };
    EXPECT_TRUE(becomes(-1, -1));
    const auto hero = root->MustGetManagerOfType<heroes::CharactersManager>().Characters().front();
    const auto started = root->MustGetManagerOfType<modes::FightingManager>().StartFightMission(
        "harbor-lights", {hero->ID()});
    ASSERT_TRUE(Game.RunWhile([&] { return !started.IsDone(); }));
    // The team has one hero, so only the first place changes: (-1, -1) becomes (1, -1) and returns
    // to (-1, -1) when the mission is abandoned. The values are exact as floats, so they can be
    // compared for equality.
    EXPECT_TRUE(becomes(1, -1));
    const auto left =
        root->MustGetManagerOfType<missions::MissionManager>().AbandonMission("harbor-lights");
    ASSERT_TRUE(Game.RunWhile([&] { return !left.IsDone(); }));
    EXPECT_TRUE(becomes(-1, -1));
}

TEST_F(GameScripts, ReactToElementsThatDisappearDuringAFight) {
    Play("ElementDisplayBeaconStateNode", "Subgraph", {{"_visualElementName", "mark"}});
    ShowMark();
    ASSERT_TRUE(WaitFor("Aska: Two"));
    const auto menus = simulation::Runners::Instance().Find(simulation::MENU_RUNNER);
    // Pauses the simulation of the menus as a fight does, without the cost of starting one. The
    // element is removed during the pause, so the script can learn of it only when it resumes, and
    // then the dialogue must not come back.
    menus->IsUpdateDisabled = true;
    Game.Application->Run(20);  // the dialog fades out
    EXPECT_EQ(Speaker(), "");
    Mark->RemoveFromHierarchy();
    menus->IsUpdateDisabled = false;
    Game.Application->Run(20);
    EXPECT_EQ(Speaker(), "");
}

TEST_F(GameScripts, KeepWaitingForTheSameElementAfterAFight) {
    const auto pointer = [] {
        return ui::FTEElementsOverlay::Layer()->Q<ui::FTEArrowPointer>() != nullptr;
    };
    // The node both points at the play button and waits for a tap on it. Its exit leads to the
    // dialogue, so an empty `Speaker` at the end shows that the return from the fight wasn't taken
    // for that tap.
    Play("PointerInteractionOverlayStateNode", "OnEnd",
         {{"_interactionElements", {{{"VisualElementName", "button-play"}}}},
          {"_pointerNodeData", {{{"PointerPosition", {{"VisualElementName", "button-play"}}}}}}});
    ASSERT_TRUE(pointer());
    const auto fight = PlayFight("FirstFight");
    ASSERT_TRUE(Game.RunWhile([&] { return pointer(); }));
    const auto& states = *GameStateManager::Instance();
    ASSERT_TRUE(Game.RunWhile([&] {
        return states.IsTransitioning() ||
               states.CurrentStateName() != GameStateGameplay::StateName;
    }));
    LeaveFight();
    // Waits for both the end of the fight and the return of the pointer; the frames after it make
    // sure that the pointer stays.
    ASSERT_TRUE(Game.RunWhile([&] { return !fight.IsDone() || !pointer(); }));
    Game.Application->Run(20);
    EXPECT_TRUE(pointer());
    EXPECT_EQ(Speaker(), "") << "the step must wait for a tap";
}

TEST_F(GameScripts, EnableTheHomeScreenWhenTheyEnd) {
    const auto isHeld = [] {
        return ui::GameUIManager::Instance().Store.State()->DisabledHomeExceptions.has_value();
    };
    // This node is entered through `In` and doesn't wait for the player. The dialogue after it
    // keeps the script running, so the home screen stays disabled until the script is stopped.
    Play("SetDisabledHomeElementsNode", "Out", {{"Options", {{"EnabledType", "DisableAll"}}}},
         "In");
    EXPECT_TRUE(isHeld());
    FrontEndScriptingManager::Instance()->StopScript(*Script);
    EXPECT_TRUE(Game.RunWhile(isHeld));
}

TEST(GameTutorialsDebug, CanSkipTutorialsOrJumpToOne) {
    for (const char* wish : {"SkipTutorials", "JumpToTutorial"}) {
        const bool skips = std::string(wish) == "SkipTutorials";
        // The settings are read when the game is constructed, so each wish needs a game of its
        // own.
        TestGame game({{"FirstGameState", GameStateHome::StateName},
                       {"Debug", skips ? base::Json{{wish, true}}
                                       : base::Json{{wish, "tutorials/roster/borin"}}}});
        ASSERT_TRUE(game.RunWhile([] {
            const auto* const tutorials = GameTutorialsManager::Instance();
            return !tutorials || !tutorials->IsInitialized();
        }));
        const auto root = ZEK::CurrentRoot();
        const auto& tutorials = root->MustGetManagerOfType<pursuits::TutorialsManager>();
        // Skipping completes all tutorials of the config data, while the jump to `roster/borin`
        // completes just two.
        const size_t completed = skips ? tutorials.TutorialsAssets().size() : 2;
        EXPECT_TRUE(
            game.RunWhile([&] { return tutorials.CompletedTutorialsMap().size() != completed; }));
        // The loop runs as long as the comparison is true. When skipping, it ends once `roster`
        // isn't in progress; when jumping, it ends once it is. The map's key is the tutorial's id
        // without the variant.
        EXPECT_TRUE(game.RunWhile(
            [&] { return tutorials.TutorialProgressMap().contains("roster") == skips; }));
    }
}

TEST(GameTutorialsDebug, NoTutorialStartsIfTheServerRefusesToCompleteThem) {
    // Installed before the game is created, because the calls that it refuses are made during
    // startup.
    const localserver::Interceptor refusal(
        [](const std::string& path, localserver::Call&) -> std::optional<std::string> {
            if (path.ends_with("/DebugCompleteTutorial")) throw localserver::BadRequest("not now");
            return std::nullopt;
        });
    TestGame game(TestGame::AtHome());
    // Initialization must finish despite the refusal. The frames after it would give a notice or a
    // tutorial time to appear, and neither may.
    ASSERT_TRUE(game.RunWhile([] {
        const auto* const tutorials = GameTutorialsManager::Instance();
        return !tutorials || !tutorials->IsInitialized();
    }));
    game.Application->Run(30);
    EXPECT_EQ(ui::ScreenManager::Instance()->TopOfOverlayStackID(), "");
    EXPECT_TRUE(ManagerOf<pursuits::TutorialsManager>().TutorialProgressMap().empty());
}

}  // namespace
}  // namespace game
