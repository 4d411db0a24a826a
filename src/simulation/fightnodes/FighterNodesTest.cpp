/*
 * Builds small script graphs as JSON-like text, runs them on a fight through TraceScript and
 * checks the effect on the fighters. The node under test is called X, and kEntities supplies the
 * helper nodes that its inputs refer to. A test compares either a value sampled after each tick or
 * the returned trace of which nodes ran in which tick. The table-driven cases each get a new
 * fight, whereas SwitchTheActiveFighter runs its scripts one after another on a single fight, so
 * their order matters there.
 */
#include <gtest/gtest.h>

#include "simulation/fight/fighters/TeamUtils.h"
#include "simulation/fight/fighters/WorldStateMachine.h"
#include "simulation/fight/statistics/Telemetry.h"
#include "simulation/model/HitComponents.h"
#include "simulation/model/StatisticsComponents.h"
#include "simulation/scripts/messages/GameMessageConstants.h"
#include "simulation/testing/ScriptTrace.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {
namespace {

// Starts with a comma and ends with the brace that closes the whole graph. A caller therefore
// opens the graph, writes at least one node, and appends this without a closing brace of its own.
const std::string kEntities =
    ", 'Owner': {'class': 'GetEntityNode'},"
    " 'Enemy': {'class': 'GetEntityNode', 'Option': 'EnemyMain'},"
    " 'Bench': {'class': 'GetEntityNode', 'Option': 'BenchFighter'},"
    " 'Team': {'class': 'GetEntityNode', 'Option': 'Team'},"
    " 'Ahead': {'class': 'ComposeVectorNode', 'X': '-2', 'Y': '0', 'Z': '0'},"
    " 'Laugh': {'class': 'ConstantNode', 'Value': {'VariableType': 'Asset_Ref',"
    "           'AssetRefValue': 'Lattix/DB/Strings/AnimStrings/charge_up_idle'}}}";

/// Runs a node on team 1's fighter and records what changes in the fight.
struct Stage : TestFight {
    // Replaces the whole button value, so any other button held by the first player is dropped.
    // Nothing here releases it again.
    void PressLight() { _input.Players[0].Buttons = InputButtons::LightAttack; }
    // Samples look after each tick and returns the successive values without repeats, so Idle,
    // Idle, Attack, Attack becomes "Idle Attack". The trace itself is discarded.
    std::string Use(const std::string& node, const char* port, int ticks,
                    const std::function<std::string()>& look) {
        // The target is filled in here, so a case lists only the class and its own settings.
        const std::string nodes = "{'X': {'Target': 'Owner.Output', " + node + "}" + kEntities;
        std::string seen;
        TraceScript(*this, {"", port, nodes.c_str(), ticks}, Main(1), [&](int) {
            const std::string now = look();
            // A value is added only if the text does not already end with it. Samples of 5, 5, 5,
            // 0, 0 thus give "5 0".
            if (!seen.ends_with(now)) seen += (seen.empty() ? "" : " ") + now;
        });
        return seen;
    }
};

TEST(FighterNodes, MakeFightersPerformActions) {
    // Looks up the main fighter again for each sample instead of keeping the entity.
    const auto state = [](Stage& f) {
        return base::TextOf(FightingUtils::GetState(f.F, f.Main(1)));
    };
    const auto place = [](Stage& f) {
        return std::to_string(RoundToInt(f.F.Get<Transform3D>(f.Main(1)).Position.X));
    };
    // The argument serves only to carry a type: the inner lambda counts the components of that
    // type and never uses the value.
    const auto count = [](auto component) {
        return [](Stage& f) { return std::to_string(f.F.Count<decltype(component)>()); };
    };
    // Seen holds the distinct samples in order. A freeze of 3 frames gives "5 0" within 8 ticks,
    // and sparing the target's whole team leaves one entity fewer frozen, "4 0". The state node
    // has no duration, so its samples stay at 5 for the entire run.
    const struct {
        const char* Node;
        const char* Port;
        int Ticks;
        std::function<std::string(Stage&)> Look;
        const char* Seen;
    } cases[] = {
        {"'class': 'AttackActionNode', 'AttackType': '1', 'AttackIndex': '0'", "X.In", 40, state,
         "Attack Idle"},
        {"'class': 'CustomFighterActionNode', 'Anim': 'Laugh.Output'", "X.In", 2, state, "Custom"},
        {"'class': 'SwitchStateActionNode', 'State': 'Stun'", "X.In", 2, state, "Stun Idle"},
        {"'class': 'TeleportEntityActionNode', 'Position': 'Ahead.Output'", "X.In", 3, place, "-2"},
        {"'class': 'SetIntentActionNode', 'Intent': '1'", "X.In", 3, state, "Idle Attack"},
        {"'class': 'SetIntentStateNode', 'Intent': '6'", "X.Begin", 30, state, "Idle Block"},
        {"'class': 'ApplyFreezeActionNode', 'Type': 'ExceptTarget', 'DurationFrames': '3'", "X.In",
         8, count(FreezeComponent()), "5 0"},
        {"'class': 'ApplyFreezeActionNode', 'Type': 'ExceptTargetTeamFighters',"
         " 'DurationFrames': '3'",
         "X.In", 8, count(FreezeComponent()), "4 0"},
        {"'class': 'ApplyFreezeStateNode', 'Type': 'ExceptTarget'", "X.Begin", 8,
         count(FreezeComponent()), "5"},
        {"'class': 'TriggerReactionActionNode', 'Duration': '0.1',"
         " 'Reaction': 'Lattix/DB/AI/Reactions/AttackIncoming'",
         "X.In", 9, count(ReactionComponent()), "1 0"},
    };
    for (const auto& each : cases) {
        Stage f;
        EXPECT_EQ(f.Use(each.Node, each.Port, each.Ticks, [&] { return each.Look(f); }), each.Seen)
            << each.Node;
        // Holds even for the state node, whose samples read 5 up to the last tick: its freeze has
        // to go when the script is over.
        EXPECT_EQ(f.F.Count<FreezeComponent>(), 0) << each.Node;
    }
}

TEST(FighterNodes, HoldAChargeForTheirDuration) {
    // StayInIdle behaves as true when it is left out. Set to false, it ends the charge at tick 2
    // instead of holding it for the maximum time.
    const struct {
        const char* Settings;
        const char* Trace;
    } cases[] = {
        {"", "32 End"}, {"'StayInIdle': 'true'", "32 End"}, {"'StayInIdle': 'false'", "2 End"}};
    for (const auto& each : cases) {
        Stage f;
        // The asset must be registered before IdOf can look up its path below.
        f.Content.Assets.AddContent(R"([{"class": "CombatInfo", "path": "Charger", "Mapping": [
            {"AnimName": "charge_up_idle", "AbilityData": "Lattix/DB/Fighters/Abilities/outro"},
            {"AnimName": "charge_up_release", "AbilityData": "Lattix/DB/Fighters/Abilities/outro"}]}])");
        f.F.Get<CombatComponent>(f.Main(1)).Info =
            AssetRef<CombatInfo>(f.Content.Assets.IdOf("Charger"));
        // Half a second is 30 ticks, so the charge is expected to end at tick 32, and the run of
        // 40 ticks leaves room to see it.
        Variables(f.F).SetVariable(f.F, f.Main(1), VariableConstants::charge_up_max_time, 0.5_fp);
        // The separating comma is written only when the case has settings. No End node is defined
        // in the graph, yet naming it in OnEnd is enough for the trace to show when X ended.
        const std::string nodes =
            "{'X': {'class': 'ChargeUpAttackStateNode', 'OnEnd': ['End.In'],"
            " 'Target': 'Owner.Output'" +
            std::string(*each.Settings ? ", " : "") + each.Settings + "}" + kEntities;
        EXPECT_EQ(TraceScript(f, {"", "X.Begin", nodes.c_str(), 40}, f.Main(1)), each.Trace)
            << each.Settings;
    }
}

TEST(FighterNodes, DisableInput) {
    // FilterOnly blocks the listed input, while FilterAllExcept lets only the listed input
    // through. The slot override turns the attack into a dodge, but not when it is limited to
    // ActionIndex 3, which this attack does not match.
    const struct {
        const char* Node;
        const char* Port;
        const char* Seen;  // the fighter's state after a light attack was requested
    } cases[] = {
        {"'class': 'DisableFighterInputNode', 'Target': 'Team.Output', 'Type': 'FilterOnly',"
         " 'Filters': ['LightAttack']",
         "X.In", "Idle"},
        {"'class': 'DisableFighterInputNode', 'Target': 'Team.Output', 'Type': 'FilterAllExcept',"
         " 'Filters': ['LightAttack']",
         "X.In", "Attack"},
        {"'class': 'ActionSlotOverrideNode', 'Action': '1', 'OverrideAction': '8'", "X.Begin",
         "Dodge"},
        {"'class': 'ActionSlotOverrideNode', 'Action': '1', 'ActionIndex': '3',"
         " 'OverrideAction': '8'",
         "X.Begin", "Attack"},
    };
    for (const auto& each : cases) {
        Stage f;
        const std::string nodes =
            "{'X': {'Target': 'Owner.Output', " + std::string(each.Node) + "}" + kEntities;
        std::string seen;
        // The sample is overwritten in each tick, so what remains is the state after the tenth.
        TraceScript(f, {"", each.Port, nodes.c_str(), 10}, f.Main(1), [&](int tick) {
            // The press comes when the node has already been running for some ticks, and leaves
            // six more for the fighter to react.
            if (tick == 4) f.PressLight();
            seen = base::TextOf(FightingUtils::GetState(f.F, f.Main(1)));
        });
        EXPECT_EQ(seen, each.Seen) << each.Node;
    }
}

TEST(TeamNodes, SwitchTheActiveFighter) {
    const auto run = [](Stage& f, const std::string& node, const char* port = "X.In") {
        const std::string nodes = "{'X': {" + node + "}" + kEntities;
        return TraceScript(f, {"", port, nodes.c_str(), 2}, f.Main(1));
    };
    Stage f;
    // Remembered up front, because Main(1) names a different fighter after each swap.
    const EntityRef main = f.Main(1), bench = f.Bench(1);
    run(f, "'class': 'SwapMainFighterNode', 'Target': 'Team.Output'");
    EXPECT_EQ(f.Main(1), bench);
    run(f, "'class': 'SwapMainFighterNode', 'Target': 'Team.Output'");
    EXPECT_EQ(f.Main(1), main);
    run(f, "'class': 'SetAIProfileNode', 'Target': 'Team.Output', 'Difficulty': '0.5'");
    EXPECT_TRUE(f.F.Has<AIComponent>(main) && f.F.Has<AIComponent>(bench));
    // Without a difficulty the same node takes the AI away again, from the bench fighter as well
    // as the main one.
    run(f, "'class': 'SetAIProfileNode', 'Target': 'Team.Output'");
    EXPECT_FALSE(f.F.Has<AIComponent>(main) || f.F.Has<AIComponent>(bench));
    // The two swaps above cancelled out, so a forced tag-in must bring the bench fighter forward.
    run(f, "'class': 'ForceTagInActionNode', 'TargetTeam': 'Team.Output'");
    EXPECT_EQ(f.Main(1), bench);
    // Comes last because it moves the fight to PostFight, and the steps above need one that is
    // still running.
    run(f, "'class': 'ForceEndFightNode', 'WinningTeam': 'Team.Output'");
    EXPECT_EQ(TeamUtils::GetWinningTeam(f.F), f.Team(1));
    EXPECT_EQ(WorldStateMachine::GetWorldState(f.F), WorldStateType::PostFight);
}

TEST(TeamNodes, CallAvailableAssists) {
    // Lets a case change the fight before the script starts. Wait then delays the call by a frame,
    // and Help runs only if the bench fighter receives the assist message with type 2.
    const auto trace = [](const std::function<void(Stage&)>& prepare) {
        Stage f;
        prepare(f);
        const std::string nodes =
            "{'X': {'class': 'CallAssistNode', 'Target': 'Bench.Output', 'AssistType': '2',"
            "       'Out': ['Done.In']},"
            " 'Wait': {'class': 'WaitForFramesNode', 'WaitDurationInFrames': '1',"
            "          'OnEnd': ['X.In']},"
            " 'Help': {'class': 'OnGameMessageNode', 'Scope': 'BenchFighter',"
            "          'GameMessageType': 'Lattix/DB/GameMessages/OnAssistCall',"
            "          'Condition': 'Second.Output'},"
            " 'Second': {'class': 'ComparisonNode', 'Comparison': 'EqualTo', 'A': 'Type.Output',"
            "            'B': '2'},"
            " 'Type': {'class': 'GetVariableNode', 'Entity': 'Args.Output',"
            "          'VariableName': 'Lattix/DB/Strings/Arguments/ARG_OnAssist_AssistType'},"
            " 'Args': {'class': 'GetEntityNode', 'Option': 'Args'}" +
            kEntities;
        return TraceScript(f, {"", "Wait.Begin", nodes.c_str(), 3}, f.Main(1));
    };
    // Help stands before Done, so the message is handled while X is still executing, before its
    // Out port fires.
    EXPECT_EQ(trace([](Stage&) {}), "2 X, 2 Help, 2 Done");
    // A refused assist only lacks the message. Out fires regardless, so Done does not tell whether
    // the assist came.
    EXPECT_EQ(trace([](Stage& f) {
                  Variables(f.F).SetVariable(f.F, f.Bench(1), VariableConstants::Disable_Assist,
                                             true);
              }),
              "2 X, 2 Done");
    EXPECT_EQ(trace([](Stage& f) { f.F.Add<IsActiveComponent>(f.Bench(1)); }), "2 X, 2 Done");
}

}  // namespace
}  // namespace simulation
