/*
 * Tests the front end nodes from the script to the events that reach the client, and back. The
 * tests take the client's part: they compare the requests of a tick as text, find the state entity
 * in the `Begin` event, and answer with commands. `FrontEnd` wraps this cycle for the menus, while
 * the tests in a fight send game messages instead. Other tests cover repeated queries, the data of
 * gauges and callouts, and a menu simulation that is paused during a fight.
 */
#include <gtest/gtest.h>

#include "simulation/fight/commands/FightCommands.h"
#include "simulation/model/Events.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/model/MatchComponents.h"
#include "simulation/model/NodeComponents.h"
#include "simulation/scripts/commands/ScriptCommands.h"
#include "simulation/scripts/frontend/FrontEndEvents.h"
#include "simulation/scripts/frontend/TutorialService.h"
#include "simulation/scripts/messages/GameMessageConstants.h"
#include "simulation/scripts/messages/GameMessageService.h"
#include "simulation/scripts/runtime/ScriptSystems.h"
#include "simulation/session/Runners.h"
#include "simulation/testing/ScriptTrace.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {
namespace {

// The menus run with their own simulation config, not with the one for fights.
constexpr char kFrontEnd[] = "Lattix/DB/Configs/FESimulationConfig";

/// Returns the requests to the client since the events were last cleared, except for updates.
std::string RequestsIn(const Frame& f) {
    std::string told;
    for (const auto& event : f.Context().Events) {
        // Active nodes raise this event in every tick, which would hide the few requests that
        // matter here.
        if (event->Id() == EventFrontEndNodeUpdate::kId) continue;
        // The field is looked up by name, so that one loop handles all the event types that refer
        // to a node. Events without such a field are skipped.
        const base::Field* node = base::FindField(event->Class(), "Node");
        if (!node) continue;
        if (!told.empty()) told += ", ";
        // Cuts off the common prefix: `sizeof` counts 18 with the terminator, so 17 characters go
        // and "EventFrontEndNodeBegin" becomes "Begin". An event with a `Node` field therefore
        // needs a name of at least that length, or `substr` throws.
        told += std::string(event->Class().Name).substr(sizeof("EventFrontEndNode") - 1) + " " +
                static_cast<const NodeRef*>(node->In(event.get()))->Node->ReadableName;
    }
    return told;
}

/// The simulation of the menus. The test takes the place of the client.
struct FrontEnd : TestSimulation {
    FrontEnd() : TestSimulation({}, kFrontEnd) {}

    /// Runs one tick and returns the requests to the client, except for updates.
    std::string Tick(std::shared_ptr<const Command> command = nullptr) {
        // Assigned even if it is null, so that the command of the previous tick isn't sent again.
        _input.Players[0].Command = std::move(command);
        // Limits the result, and also what `Begun` can find, to the tick that runs now.
        F.Context().Events.clear();
        Run();
        return RequestsIn(F);
    }
    // With `op` 0 the outcome counts, and `keepAlive` tells whether the node goes on. In the
    // tests, `op` 1 begins the node's subgraph and 2 aborts it, and the node stays active although
    // `keepAlive` is false.
    std::string Flow(EntityRef state, int32_t outcome, bool keepAlive = false, int32_t op = 0) {
        auto command = std::make_shared<CommandFrontEndStateNodeFlow>();
        command->StateEntity = state;
        command->NodeIndex = outcome;
        command->KeepAlive = keepAlive;
        command->SubgraphOp = op;
        return Tick(command);
    }
    /// Returns the state entity of a node that has begun in this tick.
    EntityRef Begun(std::string_view node) {
        for (const auto& event : F.Context().Events) {
            if (event->Id() != EventFrontEndNodeBegin::kId) continue;
            const auto& begin = static_cast<const EventFrontEndNodeBegin&>(*event);
            if (begin.Node->ReadableName == node) return begin.StateEntity;
        }
        // An empty reference tells that no node of this name has begun in the tick.
        return {};
    }
};

// Plays a whole tutorial in the menus, with two beacons that are active at the same time.
TEST(FrontEndScripts, RunATutorialWithTheClient) {
    FrontEnd menus;
    auto play = std::make_shared<CommandPlayScript>();
    play->TargetEntity = menus.World();
    play->Script =
        AssetRef<TrovGraph>(menus.Content.Assets.IdOf("Lattix/DB/Scripts/Tutorials/FirstMission"));
    // The command also gives the new script a variable, which is read back below by way of the
    // state entity.
    play->VariableName = VariableConstants::TutorialID;
    play->VariableValue = {AssetRef<SimString>(
        menus.Content.Assets.IdOf("Lattix/DB/Strings/TutorialIDs/first_mission"))};

    EXPECT_EQ(menus.Tick(play), "Begin At home, Begin Choosing a mode");
    // Must be read before the next tick, which clears the events.
    const EntityRef atHome = menus.Begun("At home"), choosing = menus.Begun("Choosing a mode");
    // Leads from the state entity back to the script that runs the node.
    const EntityRef script = menus.F.Get<EntryListenerComponent>(atHome).ScriptEntity;
    EXPECT_EQ(TutorialScriptVariables::TryGetTutorialID(menus.F, script), "first_mission");
    // Both beacons are still active, but they raise only updates, which are left out.
    EXPECT_EQ(menus.Tick(), "");

    EXPECT_EQ(menus.Flow(atHome, 0, false, 1), "Begin Point at play");
    EXPECT_EQ(menus.Flow(atHome, 0, false, 2), "Cleanup Point at play");  // left the screen
    EXPECT_EQ(menus.Flow(atHome, 0, false, 1), "Begin Point at play");    // and returned
    // What the second beacon starts finishes the tutorial. The script then shuts down as a whole,
    // and "Point at play" is cleaned up before "At home", whose subgraph it belongs to.
    EXPECT_EQ(menus.Flow(choosing, 0, false, 1),
              "Execute Progress, Cleanup Point at play, Cleanup At home, Cleanup Choosing a mode");
    EXPECT_EQ(menus.Flow(choosing, 0), "");  // the node has already ended
}

// Sends the messages of a fight by hand, so each step of the tutorial can be checked without
// playing real attacks.
TEST(FrontEndScripts, TeachOneMoveAfterAnotherInTheFirstFight) {
    using namespace GameMessageConstants;
    TestFight fight;
    Frame& f = fight.F;
    // Marks the fight as started without going through its opening.
    f.Add<FightStartedFlagComponent>(fight.World());
    const auto begin = [&] {
        TrovScriptSystem::InitScript(f, fight.World(),
                                     AssetRef<TrovGraph>(fight.Content.Assets.IdOf(
                                         "Lattix/DB/Scripts/Tutorials/FirstFight")));
        // The events then accumulate over all 70 ticks, so the comparison covers everything that
        // the script requests up to its first exercise.
        f.Context().Events.clear();
        fight.Run(70);  // the start of the fight is announced first
        EXPECT_EQ(RequestsIn(f), "Begin Moves, Begin Attack");
    };
    begin();
    // Message arguments carry numbers, so enum values are converted before they are compared with
    // what the script expects.
    const auto number = [](auto value) { return FP(static_cast<int32_t>(value)); };
    const GameMessageArgument light{ARG_OnHit_AttackType, number(AttackType::Light)},
        medium{ARG_OnHit_AttackType, number(AttackType::Medium)},
        runs{ARG_OnFighterStateSwitch_CurrentState, number(FightingEntityState::Run)},
        blocks{ARG_OnFighterStateSwitch_CurrentState, number(FightingEntityState::Block)};
    // Each row is one message, the requests it must cause, and the number of moves practiced after
    // it. Rows without requests must be ignored: a hit by the other team, the wrong kind of
    // attack, a repeated move, or running instead of blocking. The rows build on each other, and
    // the code below picks rows 2, 4 and 6 by index, counted from zero, so their order matters.
    const struct {
        int Team;
        AssetRef<GameMessage> Message;
        GameMessageArgument Argument;
        const char* Requests;
        int Practiced;
    } moves[] = {
        {2, OnHitOutgoing, light, "", 0},
        {1, OnHitOutgoing, medium, "", 0},
        {1, OnHitOutgoing, light, "Execute Report attack, Cleanup Attack, Begin Attack harder", 1},
        {1, OnHitOutgoing, light, "", 1},
        {1, OnHitOutgoing, medium,
         "Execute Report harder attack, Cleanup Attack harder, Begin Block", 2},
        {1, OnFighterStateSwitchImmediate, runs, "", 2},
        {1, OnFighterStateSwitchImmediate, blocks,
         "Execute Report block, Cleanup Block, Begin Tag in", 3},
        {1, OnTagIn, {ARG_OnTagIn_IsOffensive, false}, "Execute Report tag-in, Cleanup Tag in", 4}};
    const auto play = [&](const auto& move) {
        // Without this, the requests of earlier moves would appear again in the result.
        f.Context().Events.clear();
        GameMessages(f).Send(f, fight.Main(move.Team), move.Message, {move.Argument});
        fight.Run();
        return RequestsIn(f);
    };
    for (const auto& move : moves) {
        EXPECT_EQ(play(move), move.Requests);
        // The first rows expect 0, not the fallback of 1, so this also shows that the script
        // connects the tracker's input.
        EXPECT_EQ(f.GetSingleton<ActiveShowActionTrackerComponent>().NumCurrentPips,
                  move.Practiced);
    }
    f.Context().Events.clear();
    // The tracker stays for a while after the last move. The requests of all 90 ticks are
    // collected, so the exact moment of the end doesn't matter.
    fight.Run(90);
    EXPECT_EQ(RequestsIn(f), "Execute Progress, Cleanup Moves");

    // A player whose partner has been knocked out practices the other moves.
    begin();
    // Only the variable is set, and the message below announces the knockout. No actual hit is
    // needed for it.
    Variables(f).SetVariable(f, fight.Bench(1), VariableConstants::hp, FP(0));
    GameMessages(f).Send(f, fight.Main(1), OnDeath);
    // These two steps must go as they do with a partner who can still fight.
    for (const int i : {2, 4}) EXPECT_EQ(play(moves[i]), moves[i].Requests);
    // The row for the block would expect "Begin Tag in" next. Without a partner to tag in, the
    // tutorial finishes in the same tick instead.
    EXPECT_EQ(play(moves[6]),
              "Execute Report block, Cleanup Block, Execute Progress, Cleanup Moves");

    // The tutorial must not wait for moves after the end of the fight, or for a partner who is
    // knocked out now.
    Variables(f).SetVariable(f, fight.Bench(1), VariableConstants::hp, FP(100));
    // The two ways in which the last step can become impossible while the script waits for it: the
    // fight ends, or a knockout is announced.
    const std::function<void()> ends[] = {[&] { f.Signal(&IOnGameEnd::OnGameEnd); },
                                          [&] { GameMessages(f).Send(f, fight.Main(1), OnDeath); }};
    for (const auto& end : ends) {
        begin();
        // Brings the script to the step that waits for a tag-in, where it would stay without the
        // event that follows.
        for (const int i : {2, 4, 6}) play(moves[i]);
        f.Context().Events.clear();
        end();
        fight.Run();
        // Only the start is compared, which leaves the order of the cleanups open. The full text
        // is printed if the test fails.
        EXPECT_TRUE(RequestsIn(f).starts_with("Execute Progress")) << RequestsIn(f);
    }
}

TEST(FrontEndScripts, ContinueAccordingToTheReportedOutcome) {
    // Outcome 1 with `KeepAlive` fires its port and leaves the node active, so there is no
    // cleanup. Outcome 0 ends the node even with `KeepAlive`, and the unknown 5 fires nothing but
    // `OnEnd`. The cleanup is told before "Touched" although `EndWithOutcome` calls `Flow` first,
    // so `Flow` doesn't run the next node on the spot.
    struct {
        int32_t Outcome;
        bool KeepAlive;
        const char* Told;
    } const cases[] = {{1, true, "Execute Touched"},
                       {1, false, "Cleanup Wait, Execute Touched, Execute End"},
                       {2, false, "Cleanup Wait, Execute Late, Execute End"},
                       {0, true, "Cleanup Wait, Execute End"},
                       {5, false, "Cleanup Wait, Execute End"}};
    FrontEnd menus;
    // A minimal graph in which each connected port leads to an action of its own, so the requests
    // show which ports have fired. The actions are chosen for having no parameters.
    menus.Content.Assets.AddContent(R"([{"class": "TrovGraph", "path": "Test/Wait", "Nodes": [
        {"class": "OnStartNode", "ReadableName": "Start", "Out": ["Wait.Begin"]},
        {"class": "GuardedInteractionStateNode", "ReadableName": "Wait",
         "OnInteract": ["Touched.In"], "OnTimeout": ["Late.In"], "OnEnd": ["End.In"]},
        {"class": "AutoFillHeroesActionNode", "ReadableName": "Touched"},
        {"class": "AutoFillHeroesActionNode", "ReadableName": "Late"},
        {"class": "AutoFillHeroesActionNode", "ReadableName": "End"}]}])");
    // Each case starts a new script. The node of the first case stays active during the others,
    // but it raises only updates, which aren't told.
    for (const auto& each : cases) {
        TrovScriptSystem::InitScript(menus.F, menus.World(),
                                     AssetRef<TrovGraph>(menus.Content.Assets.IdOf("Test/Wait")));
        EXPECT_EQ(menus.Tick(), "Begin Wait");
        // `Begun` is evaluated before the call, and so before `Flow` clears the events that it
        // reads.
        EXPECT_EQ(menus.Flow(menus.Begun("Wait"), each.Outcome, each.KeepAlive), each.Told)
            << each.Outcome;
    }
}

// A query's result is kept until a fitting message arrives, so a changed answer alone must not
// switch the subgraph.
TEST(FrontEndScripts, RepeatQueriesWhenTheClientSignalsAChange) {
    // Stands in for the client, which knows the game's state. It answers yes for exactly one name.
    struct Answers : ITutorialQueryAdapter {
        bool IsInGameState(const std::string& name) const override { return name == State; }
        std::string State;
    };
    TestSimulation simulation({}, kFrontEnd);
    auto& service = simulation.F.Service<TutorialService>();
    const ScriptCase script{
        "", "Switch.Begin",
        "{'Switch': {'class': 'BooleanSwitchNode', 'Condition': 'Fights.Output',"
        "            'TrueSubgraph': ['Yes.In'], 'FalseSubgraph': ['No.In']},"
        " 'Fights': {'class': 'IsInGameStateNode', 'StateName': 'GameStateGameplay'}}",
        5, ""};
    // Separates the three possible causes: the answer changes in tick 2, an unrelated message
    // comes in tick 3, and the fitting one in tick 4.
    const auto duringTick = [&](int tick) {
        if (tick == 2) {
            auto answers = std::make_unique<Answers>();
            answers->State = "GameStateGameplay";
            service.SetQueryAdapter(std::move(answers));
        }
        if (tick == 3) {
            service.SendTutorialMessage(simulation.F, TutorialMessageType::TutorialStatus);
        }
        if (tick == 4) {
            service.SendTutorialMessage(simulation.F, TutorialMessageType::GameStateChange);
        }
    };
    // The switch starts with "No", as there is no adapter in tick 1. Neither the new answer nor
    // the status message changes this; only the game state message in tick 4 leads to "Yes".
    EXPECT_EQ(TraceScript(simulation, script, simulation.World(), duringTick), "1 No, 4 Yes");
}

// The data to display is in the frame as long as the node is active.
TEST(FrontEndScripts, ShowGaugesAndCalloutsInAFight) {
    TestFight fight({}, R"([{"class": "UIGaugeEffectData", "path": "Test/Gauge"},
                            {"class": "UICalloutEffectData", "path": "Test/Callout"}])");
    // The fork reaches all three nodes in one tick. 'None' has no target, so it must neither raise
    // an event nor continue to 'Never', which is why that name is missing from the expected trace.
    const ScriptCase script{
        "", "Fork.In",
        "{'Fork': {'class': 'ForEachActionNode', 'Out': ['Gauge.Begin', 'Callout.In', 'None.In']},"
        " 'Gauge': {'class': 'ShowUIGaugeStateNode', 'Target': 'Owner.Output',"
        "           'Data': 'Test/Gauge'},"
        " 'Callout': {'class': 'ShowCalloutTextNode', 'Target': 'Owner.Output',"
        "             'CalloutData': 'Test/Callout', 'Out': ['Said.In']},"
        " 'None': {'class': 'ShowCalloutTextNode', 'Out': ['Never.In']},"
        " 'Owner': {'class': 'GetEntityNode', 'Option': 'Owner'}}",
        2, ""};
    for (const EntityRef owner : {fight.Main(1), fight.Bench(1)}) {
        fight.F.Context().Events.clear();
        const auto duringTick = [&](int tick) {
            // The gauge doesn't exist yet when this is called for tick 1, since the call comes
            // before the scripts run in that tick.
            if (tick < 2) return;
            const auto& gauge = fight.F.GetSingleton<ActiveShowUIGaugeComponent>();
            EXPECT_EQ(gauge.Target, owner);
            // The script and the asset give no number of pips, so this is the default.
            EXPECT_EQ(gauge.NumPips, 1);
        };
        EXPECT_EQ(TraceScript(fight, script, owner, duringTick),
                  "1 Fork, 1 Callout, 1 None, 1 Said");
        std::vector<EntityRef> calledOut;
        for (const auto& event : fight.F.Context().Events) {
            if (event->Id() != EventCalloutText::kId) continue;
            calledOut.push_back(static_cast<const EventCalloutText&>(*event).Team);
        }
        // One event is expected per run, as the node without a target adds none. For the main
        // fighter the event names the team, but for the fighter on the bench it names that
        // fighter.
        EXPECT_EQ(calledOut, std::vector{owner == fight.Main(1) ? fight.Team(1) : owner});
    }
    // Both scripts are over, so their gauges must have been removed from the frame.
    EXPECT_EQ(fight.F.Count<ActiveShowUIGaugeComponent>(), 0);
}

// A tutorial waits in the menus while the player is in a fight. Afterward, the menus must behave as
// if there had been no fight.
TEST(FrontEndSimulation, IsNotAffectedByAFight) {
    // Does the same in the menus with or without a fight in between, and returns the checksum of
    // the menus' last verified frame.
    const auto run = [](bool fights) {
        const auto content = std::make_shared<TestContent>();
        // This script waits for a message during the pause, in addition to the tutorial, which
        // waits for the client.
        content->Assets.AddContent(R"([{"class": "TrovGraph", "path": "Test/Hear", "Nodes": [
            {"class": "OnGameMessageNode", "ReadableName": "Hear", "Scope": "World", "Out": ["Said.In"],
             "GameMessageType": "Lattix/DB/GameMessages/OnFightEnd"},
            {"class": "AutoFillHeroesActionNode", "ReadableName": "Said"}]}])");
        Runners runners;
        const auto start = [&](const char* id, const char* simulation, int players) {
            auto config = std::make_shared<RuntimeConfig>();
            config->PlayerCount = players;
            config->Map = AssetRef<Map>(content->Assets.IdOf("Lattix/DB/Maps/Courtyard"));
            config->SimulationConfig =
                AssetRef<SimulationConfigBase>(content->Assets.IdOf(simulation));
            return runners.Start({.Id = id,
                                  .Rules = {content, &content->Rules},
                                  .Assets = {content, &content->Assets},
                                  .RuntimeConfig = config});
        };
        const auto menus = start("FE", kFrontEnd, 1);
        std::string told;
        EntityRef beacon;
        const auto begun = runners.OnEvent<EventFrontEndNodeBegin>([&](const auto& event, auto&) {
            told += event.Node->ReadableName + ", ";
            // Keeps the first node that begins, which is "At home", as the expected text below
            // shows.
            if (!beacon) beacon = event.StateEntity;
        });
        const auto executed = runners.OnEvent<EventFrontEndNodeExecute>(
            [&](const auto& event, auto&) { told += event.Node->ReadableName + ", "; });
        // Wraps the command with its concrete type, then runs three updates so that it has taken
        // effect before the next step.
        const auto send = [&]<class C>(C command) {
            menus->SendCommand(std::make_shared<C>(std::move(command)));
            for (int i = 0; i < 3; ++i) runners.Update(1.0 / 60);
        };
        for (const char* script : {"Lattix/DB/Scripts/Tutorials/FirstMission", "Test/Hear"}) {
            CommandPlayScript play;
            play.TargetEntity = menus->VerifiedFrame()->SingletonEntity<WorldComponent>();
            play.Script = AssetRef<TrovGraph>(content->Assets.IdOf(script));
            send(play);
        }

        // The fight is advanced by the same `runners.Update`, so the menus must be paused, or they
        // would run 300 updates more than in the other case.
        menus->IsUpdateDisabled = true;
        if (fights) {
            const auto fight = start("GP", "Lattix/DB/Configs/SimulationConfig", 2);
            for (const PlayerRef player : {0, 1}) {
                RuntimePlayer data;
                data.MainCharacter.CharacterPrototype =
                    AssetRef<EntityPrototype>(content->Assets.IdOf("Lattix/DB/Fighters/Aska"));
                fight->AddPlayer(player, data);
                fight->SendCommand(player, std::make_shared<CommandPlayerReady>());
            }
            // At 60 updates per second, this is five seconds of the fight.
            for (int i = 0; i < 300; ++i) runners.Update(1.0 / 60);
            // Makes sure that the fight has really begun; otherwise the comparison of the two runs
            // would prove nothing.
            EXPECT_EQ(fight->VerifiedFrame()->Count<FighterComponent>(), 2);
            runners.Shutdown("GP");
        }
        // Done in both runs, so that the fight remains the only difference. The menus have to go
        // on with their scripts after it.
        content->Assets.Unload();
        menus->IsUpdateDisabled = false;

        // The state entity was stored before the pause. That it still works shows that the
        // tutorial has kept its place.
        CommandFrontEndStateNodeFlow show;
        show.StateEntity = beacon;
        show.SubgraphOp = 1;
        send(show);
        CommandGameMessage message;
        message.GameMessageType = GameMessageConstants::OnFightEnd;
        send(message);
        // The text covers the whole run, so it also shows that no node has begun a second time
        // after the pause.
        EXPECT_EQ(told, "At home, Choosing a mode, Point at play, Said, ");
        return menus->VerifiedFrame()->Checksum();
    };
    // Equal checksums mean that the fight has left no trace in the menus' frame, beyond what the
    // requests alone could show.
    EXPECT_EQ(run(true), run(false));
}

}  // namespace
}  // namespace simulation
