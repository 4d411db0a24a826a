/*
 * Plays whole fights in a running game and checks what the player, the server and the simulation
 * get from them. The fixture starts a game on the home screen; tests begin a fight as a task or by
 * a state switch and then run frames until a condition holds, because nothing moves on between
 * frames. They observe the fight through subscriptions to the shared runners, which must be made
 * before the events they wait for. Online tests add a second device with its own runners, and both
 * ends of the relay have to be serviced by hand in each frame. The last two tests work on a bare
 * simulation and on a game that starts directly in a fight.
 */
#include "engine/audio/AudioManager.h"
#include "engine/device/Log.h"
#include "game/startup/PlayFight.h"

#include <gtest/gtest.h>

#include "base/FieldsJson.h"
#include "base/Files.h"
#include "base/Gzip.h"
#include "base/Json.h"
#include "engine/assets/AddressableManager.h"
#include "engine/device/Device.h"
#include "engine/graphics/Camera.h"
#include "fight/figures/FigureAsset.h"
#include "game/client/ZEK.h"
#include "game/fight/FightControls.h"
#include "game/fight/FightHealthSampler.h"
#include "game/fight/FightScript.h"
#include "game/fight/FightSetupUtils.h"
#include "game/flow/GameStateManager.h"
#include "game/startup/GameTesting.h"
#include "game/states/GameStateGameplay.h"
#include "game/states/GameStateHome.h"
#include "game/steps/fight/ReadinessSteps.h"
#include "game/steps/fight/SimulationSteps.h"
#include "game/tutorials/FrontEndScriptingManager.h"
#include "heroes/roster/CharactersManager.h"
#include "localserver/AssetsService.h"
#include "localserver/FightSetups.h"
#include "localserver/FightingService.h"
#include "localserver/fights.pb.h"
#include "platform/core/Root.h"
#include "render/pipeline/PostProcessProfile.h"
#include "render/prewarm/MxShaderPrewarmPhase.h"
#include "screens/hud/Hud.h"
#include "screens/hud/HudStateManager.h"
#include "screens/hud/SpecialAbilityButton.h"
#include "simulation/fight/commands/FightCommands.h"
#include "simulation/fight/fighters/FightingUtils.h"
#include "simulation/fight/fighters/GameplayTuning.h"
#include "simulation/fight/fighters/WorldStateMachine.h"
#include "simulation/model/Events.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/scripts/runtime/TrovGraph.h"
#include "simulation/session/LoopbackRelay.h"
#include "simulation/session/Runners.h"
#include "simulation/setup/FightData.h"
#include "simulation/testing/TestSimulation.h"
#include "simulation/variables/VariableConstants.h"
#include "simulation/variables/VariablesService.h"
#include "toolkit/controls/Label.h"
#include "toolkit/core/Panel.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"
#include "trov/services/fighting/common/v1/fighting.pb.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/utils/TrovBackground.h"
#include "ui/foundation/UIDocument.h"
#include "ui/foundation/screens/ScreenBase.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/foundation/services/UIManager.h"
#include "ui/foundation/toasts/ToastrService.h"
#include "ui/widgets/buttons/StandardButton.h"

namespace game {
namespace {

using simulation::Runners;

class Fights : public testing::Test {
protected:
    // The members are ready before this body runs, so each test begins after the first transition,
    // on the home screen.
    Fights() { EXPECT_TRUE(Arrive()); }

    bool Arrive() {
        return Game.RunWhile([this] { return States.IsTransitioning(); });
    }

    // Runs frames until the task is done, since it can't finish while the test blocks. A failed
    // task throws from Get, which is what the tests for errors rely on.
    template <class T>
    T Await(const base::Task<T>& task) {
        EXPECT_TRUE(Game.RunWhile([&] { return !task.IsDone(); }));
        return task.Get();
    }

    /// Another player on a separate device.
    struct Opponent {
        // Separate from the shared runners, so subscriptions to Runners::Instance() see the game's
        // own sessions and not the opponent's.
        Runners Device;
        RelayClientPtr Client;
        base::Subscription Subscription;
        std::shared_ptr<simulation::Session> Fight;

        // Takes in the relay's messages first and then simulates one frame of 1/60 s. The game
        // doesn't drive this device, so a test has to call it once per frame.
        void Step() {
            Client->Service();
            Device.Update(1.0 / 60);
        }
    };
    // Whoever comes first creates the room, and the second player joins it by the same name. With
    // two players the room is full.
    RelayClientPtr Join(const char* room) {
        RelayClientPtr client = Relay.CreateClient();
        client->Connect({});
        client->JoinOrCreateRoom(room, {.MaxPlayers = 2});
        return client;
    }
    std::unique_ptr<Opponent> MeetOpponent(
        const char* room, const std::shared_ptr<const simulation::FightData>& fight,
        const std::shared_ptr<SimulationContent>& content) {
        auto opponent = std::make_unique<Opponent>();
        opponent->Client = Join(room);
        // Subscribed before the start below, so that the session can't begin without its player.
        // The opponent takes the right team and reports ready at once.
        opponent->Subscription =
            opponent->Device.GameStarted().Subscribe([fight](simulation::Session* session) {
                session->AddPlayer(0, fight->Right);
                session->SendCommand(std::make_shared<simulation::CommandPlayerReady>());
            });
        auto arguments = SimulationContent::ArgumentsFor(content, "opponent");
        arguments.Mode = simulation::SessionMode::Multiplayer;
        auto rules = std::make_shared<simulation::RuntimeConfig>();
        rules->GameMode = simulation::TrovGameMode::PvP;
        // Both devices simulate the fight on their own and must reach the same state, so the seed
        // comes from the shared fight data, and the map matches the "Courtyard" scene that the
        // callers set.
        rules->Seed = fight->Seed;
        rules->Map.Id = content->Assets.IdOf("Lattix/DB/Maps/Courtyard");
        rules->SimulationConfig.Id = content->Assets.IdOf("Lattix/DB/Configs/SimulationConfig");
        arguments.RuntimeConfig = rules;
        arguments.PlayerCount = 2;
        arguments.Relay = opponent->Client;
        opponent->Fight = opponent->Device.Start(std::move(arguments));
        return opponent;
    }

    // The order of these members matters. The relay outlives the game whose clients use it, and
    // the reference to the state manager can only be bound once the game has created it.
    simulation::LoopbackRelay Relay;
    TestGame Game{{{"FirstGameState", GameStateHome::StateName}}};
    GameStateManager& States = *GameStateManager::Instance();
};

// The simulation of the menus is paused during the fight.
TEST_F(Fights, StartFromTheHomeScreenAndReturnToIt) {
    const auto menus = Runners::Instance().Find(MENU_RUNNER);
    ASSERT_TRUE(menus);

    TrovReplayFile file;
    int menusTick = 0;
    const int begin = engine::Time().frame;
    // Gets one entry from the fight and a second one from its replay, because the subscription
    // below stays active for both.
    std::vector<simulation::EntityRef> winners;
    const auto over = Runners::Instance().OnEvent<simulation::EventGameOver>(
        [&](const auto& event, const simulation::Session& fight) {
            menusTick = menus->VerifiedFrame()->Number();
            // All shaders must have been prewarmed by now.
            EXPECT_GT(render::MxShaderPrewarmPhase::CloseFrame(), begin);
            winners.push_back(event.WinningTeam);
            const auto shown = ui::GameUIManager::Instance().Store.State()->FightPresentableData;
            EXPECT_EQ(shown->LeftMain->AltPortrait, std::vector<std::string>{"aska_tide_portrait"});
            EXPECT_EQ(shown->LeftPlayerName, "") << "the names in the content aren't translated";
            // Taken at the moment of the decision, while the session still exists. The file is
            // written after the return home.
            if (const auto record = fight.CreateReplay()) file.LattixReplay = *record;
        });
    const int before = menus->VerifiedFrame()->Number();
    const FightResult result = Await(PlayFight("Computers"));
    EXPECT_TRUE(result.Winner == "Left" || result.Winner == "Right") << result.Winner;
    EXPECT_GT(result.Seconds, 10);
    EXPECT_EQ(States.CurrentStateName(), GameStateHome::StateName);
    EXPECT_EQ(Runners::Instance().Find(FIGHT_RUNNER), nullptr);

    // The fight lasts over 10 s, which is more than 600 frames. Menus that kept running would have
    // moved on by about as many ticks, while fewer than 60 are allowed for the time before the
    // pause.
    EXPECT_LT(menusTick, before + 60);
    const int after = menus->VerifiedFrame()->Number();
    Game.Application->Run(2);
    // Back at home, the menus advance by one tick per frame again.
    EXPECT_EQ(menus->VerifiedFrame()->Number(), after + 2);

    // Play the fight again from its replay.
    auto again = std::make_shared<GameStateGameplay::GameplayGameStateConfig>();
    again->Scene = "Courtyard";
    again->ReplayConfig = {Game.Folder / "replay.json"};
    base::WriteFile(again->ReplayConfig->ReplayFilePath,
                    base::WriteJson(base::ToJson(*base::TypeOf<TrovReplayFile>, &file)));
    // A replay simulates the recorded input anew. If it strays from the recorded fight, the
    // checksums differ, even if the same team happens to win.
    int errors = 0;
    const auto differences =
        Runners::Instance().ChecksumErrors().Subscribe([&](const auto&) { ++errors; });
    // The second type is the state to go to if the fight can't be entered.
    States.SwitchState<GameStateGameplay, GameStateHome>(again);
    EXPECT_TRUE(Game.RunWhile([&] { return winners.size() < 2; }));
    EXPECT_EQ(winners.front(), winners.back());
    EXPECT_EQ(errors, 0);
}

TEST_F(Fights, CanBePlayedAndLeftByKeyboardAndTouch) {
    using enum simulation::InputButtons;
    // Each line begins with the tick of the fight at which its action is due. The last one, the
    // pause key at tick 400, ends the first loop below.
    FightScript player(R"(
10 key enter
60 key enter
90 key enter
300 key j
310 key s 10
330 key l
340 swipe 0.7 0.5 0.9 0.5
350 tap 0.7 0.5
360 key q
400 key p
)");
    std::string pressed;
    const auto ticks = Runners::Instance().Simulated().Subscribe([&](const auto& ticked) {
        const simulation::Frame& frame = *ticked.Of->VerifiedFrame();
        // Reads the input from the verified frame, so the text lists what the simulation received
        // and not merely what was pushed to the device.
        const simulation::Input& input = frame.GetPlayerInput(0);
        for (const auto button : {LightAttack, MediumAttack, Launcher, Block, Throw}) {
            if (input.WasPressed(button)) pressed += std::string(base::TextOf(button)) + " ";
        }
        // Changing the fighter travels as a command and not as a button, so it needs a check of
        // its own.
        if (dynamic_cast<const simulation::CommandTagIn*>(frame.GetPlayerCommand(0))) {
            pressed += "TagIn ";
        }
    });
    // The task isn't awaited yet. It moves on with the frames that the loops below run, so the
    // test can act during the fight.
    const auto result = PlayFight("FirstFight");
    const auto tick = [] {
        const auto fight = Runners::Instance().Find(FIGHT_RUNNER);
        // Before the fight has started the tick is -1, at which no line of the script is due.
        return fight && fight->IsStarted() ? fight->VerifiedFrame()->Number() : -1;
    };
    engine::World& world = Game.Application->World();
    EXPECT_TRUE(Game.RunWhile([&] {
        player.Play(world.Input, tick());
        return world.Clock.timeScale > 0;
    }));
    EXPECT_EQ(pressed, "LightAttack Block Launcher Throw MediumAttack LightAttack TagIn ");

    // Touches and keys during a pause must not cause an action after it.
    pressed.clear();
    const int paused = tick();
    Game.Application->Run(60);
    // The finger goes down in one frame and up in the next, a complete tap while the fight stands
    // still.
    for (const auto phase : {engine::TouchPhase::Began, engine::TouchPhase::Ended}) {
        world.Input.Push(engine::Finger{.Position = {700, 360}, .Phase = phase});
        Game.Application->Run(1);
    }
    // Pushes both halves of a key press at once, so a single frame receives them together.
    const auto press = [&](int key) {
        world.Input.Push(engine::Key{.Code = key, .Down = true});
        world.Input.Push(engine::Key{.Code = key});
    };
    // The first key would change the fighter if the pause let it through; the second one ends the
    // pause.
    press('q');
    press('p');
    // Twenty more ticks give an action that was wrongly kept during the pause the time to show up
    // in the text.
    EXPECT_TRUE(Game.RunWhile([&] { return tick() < paused + 20; }));
    world.SetFocus(false);  // the player has switched to another window
    EXPECT_TRUE(Game.RunWhile([&] { return world.Clock.timeScale > 0; }));
    world.SetFocus(true);
    EXPECT_EQ(pressed, "");

    const auto top = [] { return ui::ScreenManager::Instance()->TopOfOverlayStackID(); };
    // The back key closes first the pause menu and then the forfeit dialog.
    EXPECT_EQ(top(), "PauseMenu");
    const auto* const picture = ui::ScreenManager::Instance()->Root()->Q<ui::TrovBackground>();
    // The fight stays visible behind the menu.
    EXPECT_EQ(picture->CurType(), ui::TrovBackgroundType::NONE);
    Game.Application->Run(60);
    press(27);
    EXPECT_TRUE(Game.RunWhile([&] { return !top().empty() || world.Clock.timeScale == 0; }));
    // The first round opens the forfeit dialog and closes it again with the same key, after which
    // the fight must go on. The second round leaves the dialog open for the click below.
    for (const bool leaves : {false, true}) {
        press(27);
        EXPECT_TRUE(Game.RunWhile([&] { return top() != "ForfeitScreen"; }));
        // The fight has to stand still behind the dialog as well, not just behind the pause menu.
        EXPECT_EQ(world.Clock.timeScale, 0);
        Game.Application->Run(60);
        if (leaves) break;
        press(27);
        EXPECT_TRUE(Game.RunWhile([&] { return !top().empty() || world.Clock.timeScale == 0; }));
    }
    // The last button of the topmost overlay is the one that leaves the fight.
    ui::ScreenManager::Instance()->OverlayScreens().back()->All<ui::StandardButton>().back()->Send(
        toolkit::ClickEvent());
    // Waits for the transition to begin, the opposite of Arrive, because the HUD is checked during
    // the loading screen.
    EXPECT_TRUE(Game.RunWhile([&] { return !States.IsTransitioning(); }));
    EXPECT_FALSE(ui::GameUIManager::Instance().Store.State()->HudVisibility)
        << "the HUD would cover the loading screen";
    EXPECT_TRUE(Game.RunWhile([&] { return Runners::Instance().Find(FIGHT_RUNNER) != nullptr; }));
    EXPECT_TRUE(Await(result).WasLeft);
    EXPECT_EQ(States.CurrentStateName(), GameStateHome::StateName);
    // The fight was left while it was paused, so the time scale has to be restored for the menus.
    EXPECT_EQ(world.Clock.timeScale, 1);
}

TEST_F(Fights, CannotBePausedWhileLoading) {
    const auto result = PlayFight("FirstFight");
    engine::World& world = Game.Application->World();
    // Presses the pause key and the back key in every frame until the fight exists and the
    // transition is over, so no moment of the loading is left out.
    EXPECT_TRUE(Game.RunWhile([&] {
        for (const int key : {int{'p'}, 27}) {
            world.Input.Push(engine::Key{.Code = key, .Down = true});
            world.Input.Push(engine::Key{.Code = key});
        }
        return !Runners::Instance().Find(FIGHT_RUNNER) || States.IsTransitioning();
    }));
    // Checked before another frame runs: once the fight is on, the keys pushed in the last round
    // may rightly pause it.
    EXPECT_EQ(world.Clock.timeScale, 1);
    EXPECT_EQ(ui::ScreenManager::Instance()->TopOfOverlayStackID(), "");
    // Leaves the fight at once instead of playing it to its end.
    FightControls::GoFromGameToUI();
    EXPECT_TRUE(Await(result).WasLeft);
}

TEST_F(Fights, ReturnHomeWithAnErrorIfTheyCrash) {
    std::string crash;
    // Collects exceptions from the log, because the task itself reports the crash with an error of
    // its own.
    const auto log = engine::Log::Listen([&crash](const engine::Log::Message& message) {
        if (message.Type == engine::LogType::Exception) crash += message.Text;
    });
    const auto fight = PlayFight("Computers");
    const auto ticks = Runners::Instance().Simulated().Subscribe([](const auto& ticked) {
        // Menus and fight share this event, so the check of the runner limits the crash to the
        // fight. It waits for tick 31, when the fight is well under way.
        if (ticked.Of->Id() == FIGHT_RUNNER && ticked.Tick > 30) throw base::Exception("Boom");
    });
    // The expected type isn't that of the exception thrown above: PlayFight learns of the crash
    // from the cause with which the session was shut down.
    EXPECT_THROW(Await(fight), base::InvalidOperationError);
    EXPECT_NE(crash.find("Simulation Crashed"), std::string::npos);
    EXPECT_EQ(States.CurrentStateName(), GameStateHome::StateName);
    // Developers can still read the error after the fight.
    auto* const errors = ui::UserInterface::Current().PanelOf({}).Root().Q<ui::ToastrContainer>();
    ASSERT_TRUE(errors);
    const auto* const header = errors->Q<toolkit::Label>("header");
    ASSERT_TRUE(header);
    EXPECT_EQ(header->Text(), "Simulation Crashed...");
}

TEST_F(Fights, ContinueIfAFightersBodyIsMissing) {
    const auto look =
        engine::AddressableManager::Instance().LoadAssetAsync<fight::FigureAsset>("figures/Hedda");
    EXPECT_TRUE(Game.RunWhile([&] { return !look.Done(); }));
    // The fight later loads the same asset and gets this instance, so it finds the figure without
    // a body.
    look.Result()->Body = nullptr;
    std::string failures;
    const auto log = engine::Log::Listen([&](const engine::Log::Message& message) {
        if (message.Type == engine::LogType::Exception) failures += message.Text + "\n";
    });
    const auto result = PlayFight("Harbour");
    EXPECT_TRUE(Game.RunWhile([&] {
        const auto fight = Runners::Instance().Find(FIGHT_RUNNER);
        // Also stops when the task ends early, so that a fight that breaks off fails the checks
        // below instead of running into the time limit. A new session may not have a verified
        // frame yet.
        return !result.IsDone() &&
               (!fight || !fight->VerifiedFrame() || fight->VerifiedFrame()->Number() < 60);
    }));
    FightControls::GoFromGameToUI();
    EXPECT_TRUE(Await(result).WasLeft);
    EXPECT_NE(failures.find("Hedda"), std::string::npos);
    // Each message adds a line break, so the first break is the last character only if there was
    // exactly one message: "a\n" has it at 1 of 2 characters, but "a\nb\n" at 1 of 4.
    EXPECT_EQ(failures.find('\n'), failures.size() - 1) << failures;
}

TEST_F(Fights, FadeFromTheLookOfASpecialMoveToTheirUsualOne) {
    const auto result = PlayFight("Computers");
    const auto special = engine::AddressableManager::Instance().LoadAssetAsync<engine::DataAsset>(
        "render/looks/Special");
    // The camera is that of the fight's scene, so the transition must be over before it is looked
    // up, and the asset must be loaded before its result is used.
    ASSERT_TRUE(Game.RunWhile([&] {
        return !special.Done() || States.CurrentStateName() != GameStateGameplay::StateName ||
               States.IsTransitioning();
    }));
    const engine::Node& camera = engine::Camera::Main()->SceneNode();
    // Blends the volumes anew on every call, so a changed profile or weight counts at once,
    // without running a frame.
    const auto vignette = [&layer = *camera.GetComponent<render::PostProcessLayer>()] {
        layer.UpdateVolumes();
        return layer.Settings.vignette.intensity.value;
    };
    // Measured before the profile is replaced, because this is the value to which the fade has to
    // lead.
    const float usual = vignette();
    auto& volume = *camera.GetComponent<render::PostProcessVolume>();
    volume.Profile = dynamic_cast<render::PostProcessProfile*>(special.Result());
    EXPECT_GT(vignette(), usual + 0.1f);
    // Near the end of a fade hardly anything of the special look may remain. If the look faded to
    // a neutral one instead of the usual one, the picture would jump when the fade is over.
    volume.Weight = 0.01f;
    EXPECT_NEAR(vignette(), usual, 0.01f);
    FightControls::GoFromGameToUI();
    EXPECT_TRUE(Await(result).WasLeft);
}

TEST_F(Fights, ReturnWithAnErrorIfTheyCannotStart) {
    // The first name is missing from the content, so the fight fails before any switch of state.
    // The second one is found but names no arena, so it fails later, while the game is entering
    // it.
    for (const char* fight : {"None", "NoArena"}) {
        const auto content = Await(SimulationContent::Load());
        // The content is shared between calls of Load, so the fight added in the first round is
        // still there in the second.
        if (!content->Assets.FindByPath("Lattix/DB/Fights/NoArena")) {
            content->Assets.Add(std::make_unique<simulation::FightData>(),
                                "Lattix/DB/Fights/NoArena");
        }
        EXPECT_THROW(Await(PlayFight(fight)), base::Exception) << fight;
        EXPECT_TRUE(Arrive());
        EXPECT_EQ(States.CurrentStateName(), GameStateHome::StateName);
        EXPECT_FALSE(ui::ScreenManager::Instance()->TopOfOverlayStackID().empty());
        // Otherwise the message of the first round would satisfy the check in the second.
        ui::ScreenManager::Instance()->CloseAllOverlays();
    }
}

TEST_F(Fights, OnlineFightsFailIfTheOtherPlayerDoesNotJoin) {
    const FrameClock time(Game);
    const auto content = Await(SimulationContent::Load());
    const auto fight = std::make_shared<simulation::FightData>(
        *content->Assets.FindByPath<simulation::FightData>("Lattix/DB/Fights/Computers"));
    // The same steps run once without and once with an opponent, in separate rooms, so that nobody
    // left in the first room can take part in the second fight.
    for (const bool comes : {false, true}) {
        const char* const room = comes ? "duel" : "empty";
        auto config = std::make_shared<GameStateGameplay::GameplayGameStateConfig>();
        config->Fight = fight;
        config->Scene = "Courtyard";
        config->Client = Join(room);
        const auto opponent = comes ? MeetOpponent(room, fight, content) : nullptr;
        States.SwitchState<GameStateGameplay, GameStateHome>(config);
        // During the transition the game waits for the other player, so both ends of the relay
        // must be serviced here, or even the present opponent would never be noticed.
        EXPECT_TRUE(Game.RunWhile([&] {
            config->Client->Service();
            if (opponent) opponent->Step();
            return States.IsTransitioning();
        }));
        // Without an opponent the game gives up waiting and goes to the fallback state, home.
        EXPECT_EQ(States.CurrentStateName(),
                  comes ? GameStateGameplay::StateName : GameStateHome::StateName);
        const auto session = Runners::Instance().Find(FIGHT_RUNNER);
        ASSERT_EQ(session != nullptr, comes);
        if (session) {
            // Two teams, each with a main and a bench fighter.
            EXPECT_EQ(session->VerifiedFrame()->Count<simulation::FighterComponent>(), 4);
            // Restarting the scripts of the menus touches the same store that describes the fight,
            // and it must not turn the fight into a local one there.
            FrontEndScriptingManager::Instance()->Restart();
            EXPECT_EQ(ui::GameUIManager::Instance().Store.State()->IsNetworkGame, true)
                << "the simulation of the menus isn't the fight";
        }
    }
}

// Online, the opponent's block arrives late, and a hit that was already shown is taken back.
TEST_F(Fights, PlayNoticesAndSoundsOfConfirmedEvents) {
    using simulation::EventNotice, simulation::WorldStateMachine, simulation::WorldStateType;
    const FrameClock time(Game);
    const auto content = Await(SimulationContent::Load());
    // A copy, since the next lines change the fight and the loaded content must stay as it is.
    const auto fight = std::make_shared<simulation::FightData>(
        *content->Assets.FindByPath<simulation::FightData>("Lattix/DB/Fights/FirstFight"));
    // The right fighter does nothing by itself, so the hit under test is the only thing that makes
    // notices and sounds.
    fight->Right.MainCharacter.AISettings.HasAI = false;
    fight->Seed = 1;  // with this seed the first hit isn't critical
    for (const bool isOnline : {false, true}) {
        auto config = std::make_shared<GameStateGameplay::GameplayGameStateConfig>();
        config->Fight = fight;
        config->Scene = "Courtyard";
        if (isOnline) config->Client = Join("duel");
        const auto opponent = isOnline ? MeetOpponent("duel", fight, content) : nullptr;
        // Does nothing in the local round. Online, it has to run before each frame of the game,
        // here and in the loops below.
        const auto step = [&] {
            if (!opponent) return;
            config->Client->Service();
            opponent->Step();
        };
        States.SwitchState<GameStateGameplay, GameStateHome>(config);
        ASSERT_TRUE(Game.RunWhile([&] {
            step();
            return States.IsTransitioning();
        }));
        const auto session = Runners::Instance().Find(FIGHT_RUNNER);
        ASSERT_TRUE(session);
        // Only the intros of a local fight can be skipped.
        bool hasSecondIntro = false;
        // Presses the enter key for as long as the first intro lasts. The local fight then goes on
        // without a second intro, while the online fight ignores the key and shows both.
        ASSERT_TRUE(Game.RunWhile([&] {
            step();
            const auto state = WorldStateMachine::GetWorldState(*session->VerifiedFrame());
            hasSecondIntro |= state == WorldStateType::Intro2;
            if (state == WorldStateType::Intro) {
                Game.Application->World().Input.Push(engine::Key{.Code = '\r', .Down = true});
                Game.Application->World().Input.Push(engine::Key{.Code = '\r'});
            }
            return state != WorldStateType::Fight;
        }));
        EXPECT_EQ(hasSecondIntro, isOnline);

        // A touch on the special move's button must not count as an attack.
        const auto documents =
            ui::Hud::Instance()->SceneNode().GetComponentsInChildren<ui::UIDocument>();
        auto& special = *documents.back()->Root()->Q<ui::SpecialAbilityButton>();
        // The panel measures in its own units from the top, the screen in pixels from the bottom.
        // With a screen height of 720 and a panel height of 1080 the scale is 2/3, so a button
        // centred at 900 lies (1080 - 900) * 2/3 = 120 pixels above the lower edge.
        const auto isOverSpecial = [&] {
            const toolkit::Vector2 place = special.WorldBound().Center();
            const float scale = static_cast<float>(engine::Device::Current().ScreenHeight) /
                                special.GetPanel()->Root().Layout().height;
            return ui::UIManager::Instance()->IsOverUI(
                {place.x * scale, (special.GetPanel()->Root().Layout().height - place.y) * scale});
        };
        EXPECT_FALSE(isOverSpecial()) << "the special move costs too much energy";
        // Enabled just for this check and disabled again afterwards, so both sides of the rule are
        // covered and the rest of the test runs with the usual button.
        special.SetAbilityEnabled(true, true);
        EXPECT_TRUE(isOverSpecial());
        special.SetAbilityEnabled(false, true);

        bool wasTakenBack = false;
        const auto notices = Runners::Instance().EventNotices().Subscribe([&](const auto& notice) {
            wasTakenBack |= notice.Event->Kind == EventNotice::Kinds::Cancelled;
        });
        // Collects numbers, health changes and sounds in the order in which the player notices
        // them, so that one comparison covers both content and timing.
        std::string told;
        const auto numbers =
            ui::HudStateManager::Instance().FlyUps().Subscribe([&](const ui::FlyUpData& number) {
                told += std::string(base::TextOf(number.Type)) + " ";
            });
        toolkit::Element& hud =
            *ui::Hud::Instance()->SceneNode().GetComponentInChildren<ui::UIDocument>()->Root();
        const auto health = [&] {
            return hud.Q("forward-hud__hero-panel-right")
                ->Q<toolkit::Label>("health-meter__health-value")
                ->Text();
        };
        std::string shown = health();
        EXPECT_EQ(shown, "100%");
        std::vector<std::string> sounds;
        Game.Application->World().Input.Push(engine::Key{.Code = 'j', .Down = true});
        for (int frame = 0; frame < 90; ++frame) {
            // From the first frame the opponent blocks, but the relay drops every message. The
            // game therefore has to guess the opponent's input and shows a hit.
            if (opponent && frame == 0) {
                opponent->Fight->PollInput = [](auto) { return simulation::InputButtons::Block; };
                Relay.SetNetwork({.Loss = 1});
            }
            // Now the messages pass again and the block arrives, so the guess is corrected. In the
            // local round this changes nothing.
            if (frame == 20) Relay.SetNetwork({});
            step();
            Game.Application->Run(1);
            // The key is held for four frames and then released, which makes it a single attack.
            if (frame == 3) Game.Application->World().Input.Push(engine::Key{.Code = 'j'});
            // The exchange returns the text of the previous frame and stores the current one, so a
            // change is told once, in the frame where it appears.
            if (health() != std::exchange(shown, health())) told += "health ";
            auto playing = engine::AudioManager::Instance()->PlayingEvents();
            for (const std::string& sound : playing) {
                // A sound plays for several frames. It counts as new only if it wasn't playing in
                // the frame before, so it is told once, by the last part of its path.
                const bool isNew = std::ranges::find(sounds, sound) == sounds.end();
                if (isNew && sound.find("Combat Global/") != sound.npos) {
                    told += sound.substr(sound.rfind('/') + 1) + " ";
                }
            }
            sounds = std::move(playing);
            // The text ends with a space only if this frame has added something. After the
            // separator it no longer does, so quiet frames add nothing.
            if (!told.empty() && told.back() == ' ') told += "|";  // "|" separates frames
        }
        EXPECT_EQ(wasTakenBack, isOnline);
        // Locally, the number, the health and the sounds of the hit fall into one frame. Online,
        // the sounds of the guessed hit come first, while number and health wait for confirmation
        // and then show the blocked hit, followed by its sound.
        EXPECT_EQ(told, isOnline ? "Swing_Tide |Hit_Light Combo_Note |Mitigated health |Block |"
                                 : "Swing_Tide |Basic health Hit_Light Combo_Note |");
        Relay.SetNetwork({});
        // Leaves the fight, so the second round starts a new session from the home screen.
        States.SwitchState<GameStateHome>(nullptr);
        EXPECT_TRUE(Arrive());
    }
}

TEST_F(Fights, ServerFightsAreTrackedAndReported) {
    auto& service = Game.Server.Get<localserver::FightingService>();
    // Take a health sample in the middle of the fight, as the server would get it. Rarely, the
    // opponents haven't hit the first hero by then. In that case, wait until they have.
    std::optional<trov::services::fighting::game::v1::FightSample> sample;
    auto wanted = modes::FightSampleResult::Skip;
    const auto ticks = Runners::Instance().Simulated().Subscribe([&](const auto& ticked) {
        // Tick 1500 is 25 s into the fight at 60 ticks per second.
        if (ticked.Of->Id() != FIGHT_RUNNER || ticked.Tick < 1500) return;
        // Health is a fixed-point share in which 65536 stands for 1. Samples are taken in each
        // tick until one shows the first hero below full health; that one is kept.
        if (sample && sample->left().main().health().value() < 65536) return;
        wanted = SampleFightHealth(sample.emplace());
    });
    const FightResult result = Await(PlayFight("standalonefight/fte"));
    EXPECT_EQ(result.Winner, "Right");  // nobody controlled the left team
    EXPECT_EQ(States.CurrentStateName(), GameStateHome::StateName);

    EXPECT_EQ(wanted, modes::FightSampleResult::Report);
    ASSERT_TRUE(sample);
    EXPECT_GT(sample->time_seconds(), 10);
    EXPECT_EQ(sample->left().main().character(), "aska");
    EXPECT_EQ(sample->left().bench().character(), "borin");
    // The left team never strikes, so its opponent must still have full health.
    EXPECT_EQ(sample->right().main().health().value(), 65536);
    EXPECT_LT(sample->left().main().health().value(), 65536);
    const auto& main = sample->right().main().stats().fields();
    const auto& bench = sample->right().bench().stats().fields();
    // Sometimes only the second opponent has hit by now.
    EXPECT_GT(main.at("DamageDealt").number_value() + bench.at("DamageDealt").number_value(), 0);
    EXPECT_EQ(main.count("SpecialsTotalDamage"), 1);

    const auto uploads = service.Uploads();
    // Exactly one upload: the fight must be reported, but not twice.
    ASSERT_EQ(uploads.size(), 1);
    EXPECT_EQ(uploads[0].fight_type(), "standalone");
    TrovReplayFile replay;
    // The upload holds the replay as compressed JSON, in the same format as a replay file, so it
    // can be read back into one.
    base::ReadJson(base::ParseJson(base::Gunzip(uploads[0].replay().buffer())), replay);
    EXPECT_EQ(replay.LeftMain, simulation::AssetGuid::FromPath("Lattix/DB/Fighters/Aska"));
    const auto tracks = service.Tracks();
    ASSERT_EQ(tracks.size(), 1);
    // The messages sent during the fight and the final upload must name the same fight, or the
    // server couldn't match them.
    EXPECT_EQ(tracks[0].Messages.at(0).start().fight_i_d(), uploads[0].fight_i_d());
    EXPECT_FALSE(ZEK::Instance()
                     .Root()
                     ->MustGetManagerOfType<modes::FightingManager>()
                     .WaitingForFinalization());

    // The server doesn't know this fight, so the request for its setup already fails.
    EXPECT_ANY_THROW(Await(PlayFight("standalonefight/none")));
}

TEST_F(Fights, AreCreatedFromTheServersSetup) {
    using trov::services::fighting::common::v1::FightSetup;
    const auto root = ZEK::Instance().Root();
    const auto content = Await(SimulationContent::Load());
    // This valid setup stays unchanged; the cases below alter copies of it, so they don't affect
    // each other.
    const FightSetup whole =
        *Await(root->MustGetManagerOfType<modes::FightingManager>().PreviewStandaloneFight(
            "standalonefight/fte"));
    const auto convert = [&](const FightSetup& setup) {
        return FightSetupUtils::ToFightData(
            setup, content->Assets, root->MustGetManagerOfType<heroes::CharactersManager>());
    };
    const auto guid = [&](const std::string& variable) {
        return simulation::AssetGuid::FromPath("Lattix/DB/Strings/Variables/" + variable);
    };
    // Returns -1 if the hero doesn't have the variable, a value that the comparisons below can't
    // mistake for health.
    const auto valueOf = [&](const simulation::CharacterSetupData& hero, const char* variable) {
        for (const auto& each : hero.InitialVariables) {
            if (each.Variable.Id == guid(variable)) return each.Value.ToDouble();
        }
        return -1.0;
    };
    const auto plain = convert(whole);
    const auto& aska = plain->Left.MainCharacter;
    EXPECT_EQ(aska.Template, "aska");
    EXPECT_TRUE(content->Assets.Find(aska.Special1.SpecialAttackId));
    EXPECT_EQ(aska.ServerCharacterTags.Values.size(), 2);
    EXPECT_FALSE(aska.AISettings.HasAI);
    EXPECT_TRUE(plain->Right.BenchCharacter.AISettings.HasAI);
    EXPECT_EQ(aska.HealthModifiers.StartingHealthPercent, 1);
    // Kept as the base for the sum checked further down.
    const double health = valueOf(aska, "max_hp");
    EXPECT_GT(health, 900);

    // Heroes bring the scripts that the config data gives them, into online fights, too.
    const auto scripts =
        Game.Server.Get<localserver::AssetsService>().All<localserver::FighterScripts>();
    // The server names scripts by path, so each path has to lead to a graph in the content, or a
    // hero would silently lack a script.
    for (const auto& [hero, own] : scripts) {
        for (const std::string& path : own->scripts()) {
            EXPECT_TRUE(content->Assets.FindByPath<simulation::TrovGraph>(path)) << path;
        }
    }
    FightSetup online = whole;
    // The bench gets another hero, so the check covers both a script in the common folder and one
    // in a hero's own.
    localserver::FightSetups::FightEncounterCharacter hedda;
    hedda.mutable_character_loadout()->set_template_("hedda");
    *online.mutable_left()->mutable_bench() =
        Game.Server.Get<localserver::FightSetups>().Fighter(hedda);
    // Goes through the form that is sent to the other player before the conversion, so a script
    // lost on the way would be noticed. The team is copied, since the converted fight is
    // temporary.
    const auto team = convert(*FightSetupUtils::ForRelay(online))->Left;
    for (const auto& [gauge, hero] : {std::pair("Heroes/Resolve", &team.MainCharacter),
                                      {"Hedda/Inkwell", &team.BenchCharacter}}) {
        const auto id = simulation::AssetGuid::FromPath(std::string("Lattix/DB/Scripts/") + gauge);
        EXPECT_TRUE(std::ranges::any_of(hero->Scripts, [&](const auto& each) {
            return each.Script.Id == id;
        })) << gauge;
    }

    // Repeated variables add up, and unknown ones are ignored.
    FightSetup other = whole;
    auto& hero = *other.mutable_left()->mutable_main();
    // These values are fixed-point with 65536 for 1: 32768 means half of the health, and 6553600
    // adds 100 to the maximum.
    hero.mutable_starting_health()->set_value(32768);
    (*hero.mutable_activity_vars())[guid("max_hp").ToString()].set_value(6553600);
    (*hero.mutable_activity_vars())["what?"].set_value(1);
    // A bench fighter without an asset is accepted and just gets no prototype, unlike the
    // malformed ID among the faults below.
    other.mutable_left()->mutable_bench()->mutable_character_q_asset()->clear_guid();
    const auto changed = convert(other);
    EXPECT_EQ(valueOf(changed->Left.MainCharacter, "max_hp"), health + 100);
    // The repeated variable was merged into its entry and the unknown one dropped, so the number
    // of entries is the same as without them.
    EXPECT_EQ(changed->Left.MainCharacter.InitialVariables.size(), aska.InitialVariables.size());
    EXPECT_EQ(changed->Left.MainCharacter.HealthModifiers.StartingHealthPercent.ToDouble(), 0.5);
    EXPECT_FALSE(changed->Left.BenchCharacter.CharacterPrototype);

    // Invalid setups are rejected.
    const std::function<void(FightSetup&)> faults[] = {
        [](FightSetup& setup) { setup.mutable_left()->clear_main(); },
        [](FightSetup& setup) {
            setup.mutable_left()->mutable_main()->mutable_character_q_asset()->set_guid("1");
        },
        [](FightSetup& setup) {
            setup.mutable_right()->mutable_main()->mutable_stats()->clear_health();
        }};
    // Each fault goes into a fresh copy of the valid setup, so a rejection can only come from that
    // fault.
    for (const auto& breakIt : faults) {
        FightSetup broken = whole;
        breakIt(broken);
        EXPECT_THROW(convert(broken), base::ArgumentError);
    }
}

TEST_F(Fights, SpecialMovesHitHarderWithEachLevel) {
    const auto root = ZEK::Instance().Root();
    const auto content = Await(SimulationContent::Load());
    base::FP weaker;
    // Only the level of the move changes between rounds. Each round must do more damage than the
    // one before, so the order of the levels matters.
    for (const int level : {1, 2, 5}) {
        localserver::FightSetups::FightEncounterCharacter aska;
        auto& loadout = *aska.mutable_character_loadout();
        loadout.set_template_("aska");
        loadout.mutable_equipped_special_move_1()->set_i_d("rising-tide");
        loadout.mutable_equipped_special_move_1()->set_level(level);
        trov::services::fighting::common::v1::FightSetup setup;
        for (auto* const team : {setup.mutable_left(), setup.mutable_right()}) {
            *team->mutable_main() = Game.Server.Get<localserver::FightSetups>().Fighter(aska);
        }
        const auto data = FightSetupUtils::ToFightData(
            setup, content->Assets, root->MustGetManagerOfType<heroes::CharactersManager>());
        // Both players get the same fighter, so nothing but the move's level can explain a
        // difference in damage.
        simulation::TestFight fight([&](simulation::RuntimePlayer& player) {
            player.MainCharacter = data->Left.MainCharacter;
        });
        simulation::Frame& f = fight.F;
        const auto health = [&] {
            return Variables(f).GetFloat(f, fight.Main(2), simulation::VariableConstants::hp);
        };
        const base::FP before = health();
        // Puts the target one unit in front of the attacker, so that the move is within reach. The
        // position is changed in a copy and written back.
        auto position = f.Get<simulation::Transform3D>(fight.Main(2)).Position;
        position.Z = f.Get<simulation::Transform3D>(fight.Main(1)).Position.Z + 1;
        f.Get<simulation::Transform3D>(fight.Main(2)).Position = position;
        simulation::FightingUtils::Attack(f, fight.Main(1), simulation::AttackType::Special, 0);
        // Two seconds at 60 ticks per second let all hits of the move land before the health is
        // compared.
        fight.Run(120);
        const base::FP damage = before - health();
        EXPECT_GT(damage, weaker) << "level " << level;
        weaker = damage;
    }
}

// A developer's start-up config can begin with a fight.
TEST(GameStateGameplay, StartsTheFightOfTheConfig) {
    const std::string aska = simulation::AssetGuid::FromPath("Lattix/DB/Fighters/Aska").ToString();
    // Both sides use this team. Each has an AI profile, so the fight runs without input, and no
    // bench fighter, so only two fighters appear.
    const base::Json team = {{"AIProfile", {{"ID", "any"}, {"Difficulty", 0.5}}},
                             {"MainCharacter", {{"CharacterGuid", aska}}}};
    TestGame game(
        {{"FirstGameState", GameStateGameplay::StateName},
         {"Gameplay",
          {{"TimeLimit", 3},
           {"SkipIntros", true},
           {"HideHud", true},
           {"Offline", {{"Arena", "Courtyard"}, {"LeftTeam", team}, {"RightTeam", team}}}}}});
    bool isOver = false;
    const auto over = Runners::Instance().OnEvent<simulation::EventGameOver>(
        [&](const auto&, const auto&) { isOver = true; });
    // The game enters the fight by itself, without the home screen, so the test waits for the
    // session rather than for a task.
    EXPECT_TRUE(game.RunWhile([] { return !Runners::Instance().Find(FIGHT_RUNNER); }));
    EXPECT_FALSE(ui::GameUIManager::Instance().Store.State()->HudVisibility);
    EXPECT_TRUE(game.RunWhile([&] { return !isOver; }));
    const auto fight = Runners::Instance().Find(FIGHT_RUNNER);
    EXPECT_EQ(fight->VerifiedFrame()->Count<simulation::FighterComponent>(), 2);
    // The bound of 1200 ticks is 20 s at 60 per second. Staying below it shows that the short time
    // limit from the config took effect.
    EXPECT_LT(fight->VerifiedFrame()->Number(), 60 * 20);
}

}  // namespace
}  // namespace game
