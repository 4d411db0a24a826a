/*
 * Plays fights from start to end in a TestGame whose frames the tests run themselves. The fixture
 * waits until the game has arrived at the home screen, and its helpers run frames until a
 * transition or a task is over. The tests take the outcome from the runners' events and then check
 * that the game is in the right state. Fights against another player run both sides in this
 * process over a loopback relay.
 */
#include "game/steps/fight/PlayFight.h"

#include <gtest/gtest.h>

#include "base/FieldsJson.h"
#include "base/Files.h"
#include "base/Json.h"
#include "game/fight/FightScript.h"
#include "game/startup/GameTesting.h"
#include "game/states/GameStateGameplay.h"
#include "game/states/GameStateHome.h"
#include "game/states/GameStateManager.h"
#include "game/steps/fight/ReadinessSteps.h"
#include "simulation/model/Events.h"
#include "simulation/model/FightCommands.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/session/LoopbackRelay.h"
#include "simulation/session/Runners.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace game {
namespace {

using simulation::Runners;

// The order of the members matters: the relay outlives the game that may still use its clients,
// and the reference to the state manager can be bound only after the game has been created.
class Fights : public testing::Test {
protected:
    Fights() { EXPECT_TRUE(Arrive()); }

    bool Arrive() {
        return Game.RunWhile([this] { return States.IsTransitioning(); });
    }

    // Runs frames instead of blocking, because the task moves on only while the game does. Get()
    // rethrows the task's error, which lets a test expect it.
    template <class T>
    T Await(const base::Task<T>& task) {
        EXPECT_TRUE(Game.RunWhile([&] { return !task.IsDone(); }));
        return task.Get();
    }

    simulation::LoopbackRelay Relay;
    TestGame Game{{{"FirstGameState", GameStateHome::StateName}}};
    GameStateManager& States = *GameStateManager::Instance();
};

// The menus' simulation stands still meanwhile.
TEST_F(Fights, GoFromTheHomeScreenThroughAFightAndBack) {
    const auto content = Await(SimulationContent::Load());
    simulation::SessionArguments arguments = SimulationContent::ArgumentsFor(content, MENU_RUNNER);
    auto config = std::make_shared<simulation::RuntimeConfig>();
    config->PlayerCount = 1;
    config->SimulationConfig = simulation::AssetRef<simulation::SimulationConfigBase>(
        content->Assets.IdOf("Lattix/DB/Configs/FESimulationConfig"));
    arguments.RuntimeConfig = config;
    // A second session besides the fight's, whose tick shows when the menus stand still.
    const auto menus = Runners::Instance().Start(std::move(arguments));

    TrovReplayFile file;
    int menusTick = 0;
    std::vector<simulation::EntityRef> winners;
    // Runs for the fight and again for its replay, so the winners end up with one entry for each.
    const auto over = Runners::Instance().OnEvent<simulation::EventGameOver>(
        [&](const auto& event, const simulation::Session& fight) {
            menusTick = menus->VerifiedFrame()->Number();
            winners.push_back(event.WinningTeam);
            if (const auto record = fight.CreateReplay()) file.LattixReplay = *record;
        });
    const int before = menus->VerifiedFrame()->Number();
    const FightResult result = Await(PlayFight("Computers"));
    EXPECT_TRUE(result.Winner == "Left" || result.Winner == "Right") << result.Winner;
    EXPECT_GT(result.Seconds, 10);
    EXPECT_EQ(States.CurrentStateName(), GameStateHome::StateName);
    EXPECT_EQ(Runners::Instance().Find(FIGHT_RUNNER), nullptr);

    // The fight lasts more than 10 seconds, which would be over 600 ticks at 60 a second. Fewer
    // than 60 leaves room for the switch but not for menus that keep running.
    EXPECT_LT(menusTick, before + 60);
    const int after = menus->VerifiedFrame()->Number();
    Game.Application->Run(2);
    // Back at home the menus run again, one tick a frame.
    EXPECT_EQ(menus->VerifiedFrame()->Number(), after + 2);

    // And once more, from its record.
    auto again = std::make_shared<GameStateGameplay::GameplayGameStateConfig>();
    again->Scene = "Courtyard";
    again->ReplayConfig = {Game.Folder / "replay.json"};
    // The config holds only the path, so the file must be written before the switch.
    base::WriteFile(again->ReplayConfig->ReplayFilePath,
                    base::WriteJson(base::ToJson(*base::TypeOf<TrovReplayFile>, &file)));
    int errors = 0;
    // The replay simulates the fight anew; a state that differs from the recorded checksums would
    // be counted here.
    const auto differences =
        Runners::Instance().ChecksumErrors().Subscribe([&](const auto&) { ++errors; });
    States.SwitchState<GameStateGameplay, GameStateHome>(again);
    EXPECT_TRUE(Game.RunWhile([&] { return winners.size() < 2; }));
    EXPECT_EQ(winners.front(), winners.back());
    EXPECT_EQ(errors, 0);
}

TEST_F(Fights, ArePlayedAndLeftByKeysAndFingers) {
    using enum simulation::InputButtons;
    // The script is played by the fight's tick, so its lines don't depend on how long loading
    // takes. Its last key pauses the game, which ends the loop below.
    FightScript player(R"(
10 key enter
60 key enter
90 key enter
300 key j
310 key s 10
330 key l
340 swipe 0.7 0.5 0.9 0.5
350 tap 0.7 0.5
400 key p
)");
    std::string pressed;
    const auto ticks = Runners::Instance().Simulated().Subscribe([&](const auto& ticked) {
        const simulation::Input& input = ticked.Of->VerifiedFrame()->GetPlayerInput(0);
        // Buttons pressed in the same tick are noted in the order of this list; those of different
        // ticks, in the order of the ticks.
        for (const auto button : {LightAttack, MediumAttack, Launcher, Block, Throw}) {
            if (input.WasPressed(button)) pressed += std::string(base::TextOf(button)) + " ";
        }
    });
    const auto result = PlayFight("FirstFight");
    // Gives -1 until the fight has started, which is before the script's first line. A session can
    // be found before it has started, hence the second check.
    const auto tick = [] {
        const auto fight = Runners::Instance().Find(FIGHT_RUNNER);
        return fight && fight->IsStarted() ? fight->VerifiedFrame()->Number() : -1;
    };
    engine::World& world = Game.Application->World();
    EXPECT_TRUE(Game.RunWhile([&] {
        player.Play(world.Input, tick());
        return world.Clock.timeScale > 0;
    }));
    EXPECT_EQ(pressed, "LightAttack Block Launcher Throw MediumAttack LightAttack ");

    // What is touched during a pause is no attack after it.
    pressed.clear();
    const int paused = tick();
    // A frame runs between the two phases, so the game sees a complete tap while the clock stands
    // still.
    for (const auto phase : {engine::TouchPhase::Began, engine::TouchPhase::Ended}) {
        world.Input.Push(engine::Finger{.Position = {900, 300}, .Phase = phase});
        Game.Application->Run(1);
    }
    const auto press = [&](int key) {
        world.Input.Push(engine::Key{.Code = key, .Down = true});
        world.Input.Push(engine::Key{.Code = key});
    };
    // The first press resumes the fight, and 20 ticks give the tap time to show up as an attack if
    // it was kept. The second press pauses it again.
    press('p');
    EXPECT_TRUE(Game.RunWhile([&] { return tick() < paused + 20; }));
    press('p');
    EXPECT_TRUE(Game.RunWhile([&] { return world.Clock.timeScale > 0; }));
    EXPECT_EQ(pressed, "");

    press(27);
    EXPECT_TRUE(Game.RunWhile([&] { return Runners::Instance().Find(FIGHT_RUNNER) != nullptr; }));
    EXPECT_TRUE(Await(result).WasLeft);
    EXPECT_EQ(States.CurrentStateName(), GameStateHome::StateName);
    // The fight was left while paused, so the clock must have been set going again for the menus.
    EXPECT_EQ(world.Clock.timeScale, 1);
}

TEST_F(Fights, ThatCantStartLeadBackWithAnError) {
    // The first fight doesn't exist and fails before any switch. The second is found but has no
    // arena, so it fails in Play and the game has to come back.
    for (const char* fight : {"None", "NoArena"}) {
        const auto content = Await(SimulationContent::Load());
        // Loading may return the same content again, so the fight is added only if it isn't there
        // yet.
        if (!content->Assets.FindByPath("Lattix/DB/Fights/NoArena")) {
            content->Assets.Add(std::make_unique<simulation::FightData>(),
                                "Lattix/DB/Fights/NoArena");
        }
        EXPECT_THROW(Await(PlayFight(fight)), base::Exception) << fight;
        EXPECT_TRUE(Arrive());
        EXPECT_EQ(States.CurrentStateName(), GameStateHome::StateName);
        EXPECT_FALSE(ui::ScreenManager::Instance()->TopOfOverlayStackID().empty());
        // Closes the error message, so that the next round's check can't be met by this one's.
        ui::ScreenManager::Instance()->CloseAllOverlays();
    }
}

TEST_F(Fights, AgainstAnotherPlayerNeedOne) {
    const auto content = Await(SimulationContent::Load());
    const auto fight = std::make_shared<simulation::FightData>(
        *content->Assets.FindByPath<simulation::FightData>("Lattix/DB/Fights/Computers"));
    const auto join = [this](const char* room) {
        const RelayClientPtr client = Relay.CreateClient();
        client->Connect({});
        client->JoinOrCreateRoom(room, {.MaxPlayers = 2});
        return client;
    };
    // One round waits alone and must end at home; the other has an opponent and must reach the
    // fight. Separate rooms keep the first round's client out of the second.
    for (const bool comes : {false, true}) {
        const char* const room = comes ? "duel" : "empty";
        auto config = std::make_shared<GameStateGameplay::GameplayGameStateConfig>();
        config->Fight = fight;
        config->Scene = "Courtyard";
        config->Client = join(room);
        // The opponent has its own runners, apart from the game's shared instance, so that both
        // sides can run in one process.
        Runners opponent;
        RelayClientPtr opponentsClient;
        // Subscribed before the start, so the opponent adds its player and reports ready as soon
        // as its session begins. It plays the fight's right team, though as its own player 0.
        const auto started = opponent.GameStarted().Subscribe([&](simulation::Session* session) {
            session->AddPlayer(0, fight->Right);
            session->SendCommand(std::make_shared<simulation::CommandPlayerReady>());
        });
        if (comes) {
            // Joins before the game switches, so the room already has both players when the game's
            // start looks at it.
            opponentsClient = join(room);
            auto arguments = SimulationContent::ArgumentsFor(content, "opponent");
            arguments.Mode = simulation::SessionMode::Multiplayer;
            auto rules = std::make_shared<simulation::RuntimeConfig>();
            rules->GameMode = simulation::TrovGameMode::PvP;
            rules->Map = simulation::AssetRef<simulation::Map>(
                content->Assets.IdOf("Lattix/DB/Maps/Courtyard"));
            rules->SimulationConfig = simulation::AssetRef<simulation::SimulationConfigBase>(
                content->Assets.IdOf("Lattix/DB/Configs/SimulationConfig"));
            arguments.RuntimeConfig = rules;
            arguments.PlayerCount = 2;
            arguments.Relay = opponentsClient;
            opponent.Start(std::move(arguments));
        }
        States.SwitchState<GameStateGameplay, GameStateHome>(config);
        // Running the game drives only its own side, so each round also services the clients and
        // updates the opponent by hand.
        EXPECT_TRUE(Game.RunWhile([&] {
            config->Client->Service();
            if (opponentsClient) opponentsClient->Service();
            opponent.Update(1.0 / 60);
            return States.IsTransitioning();
        }));
        EXPECT_EQ(States.CurrentStateName(),
                  comes ? GameStateGameplay::StateName : GameStateHome::StateName);
        const auto session = Runners::Instance().Find(FIGHT_RUNNER);
        ASSERT_EQ(session != nullptr, comes);
        if (session) {
            // Two teams with a main and a bench character each make four fighters.
            EXPECT_EQ(session->VerifiedFrame()->Count<simulation::FighterComponent>(), 4);
        }
    }
}

// A developer's start-up config leads there at once.
TEST(GameStateGameplay, BeginsWithTheFightOfTheConfig) {
    const std::string aska = simulation::AssetGuid::FromPath("Lattix/DB/Fighters/Aska").ToString();
    const base::Json team = {{"AIProfile", {{"ID", "any"}, {"Difficulty", 0.5}}},
                             {"MainCharacter", {{"CharacterGuid", aska}}}};
    TestGame game(
        {{"FirstGameState", GameStateGameplay::StateName},
         {"Gameplay",
          {{"TimeLimit", 3},
           {"SkipIntros", true},
           {"Offline", {{"Arena", "Courtyard"}, {"LeftTeam", team}, {"RightTeam", team}}}}}});
    bool isOver = false;
    const auto over = Runners::Instance().OnEvent<simulation::EventGameOver>(
        [&](const auto&, const auto&) { isOver = true; });
    EXPECT_TRUE(game.RunWhile([&] { return !isOver; }));
    const auto fight = Runners::Instance().Find(FIGHT_RUNNER);
    // These teams name only a main character each, so there are two fighters, not four.
    EXPECT_EQ(fight->VerifiedFrame()->Count<simulation::FighterComponent>(), 2);
    // The time limit must end the fight early: 60 * 20 is 1200 ticks, or 20 seconds at 60 a
    // second.
    EXPECT_LT(fight->VerifiedFrame()->Number(), 60 * 20);
}

}  // namespace
}  // namespace game
