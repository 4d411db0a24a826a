/*
 * Tests how status effects are applied, stacked, changed and ended, and how nodes report them.
 * `Infirmary` sets up a fight with its own small effect definitions and describes a fighter's
 * effects as text, which the tests compare with tables of expected strings. The node tests write a
 * script as text, run it for some ticks through `TraceScript`, and check the returned trace, whose
 * entries are a tick and a node name, or what a callback sees during a tick. Durations go in as
 * seconds and are listed in frames, 60 to the second.
 */
#include <gtest/gtest.h>

#include "simulation/fight/effects/EffectsService.h"
#include "simulation/fightnodes/StatusEffectNodes.h"
#include "simulation/scripts/messages/GameMessageConstants.h"
#include "simulation/testing/ScriptTrace.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {
namespace {

/// Each instance's script adds 1 to the target's `slide_distance`, which so counts the running
/// instances. The script that doesn't stack adds 100.
constexpr char kContent[] = R"([
    {"class": "TrovGraph", "path": "One", "Nodes": [
        {"class": "OnStartNode", "ReadableName": "Start", "Out": ["Count.Begin"]},
        {"class": "ApplyVariableModifierStateNode", "ReadableName": "Count",
         "Target": "Owner.Output", "AdditiveModifier": "1",
         "Variable": "Lattix/DB/Strings/Variables/slide_distance"},
        {"class": "GetEntityNode", "ReadableName": "Owner"}]},
    {"class": "TrovGraph", "path": "All", "Nodes": [
        {"class": "OnStartNode", "ReadableName": "Start", "Out": ["Count.Begin"]},
        {"class": "ApplyVariableModifierStateNode", "ReadableName": "Count",
         "Target": "Owner.Output", "AdditiveModifier": "100",
         "Variable": "Lattix/DB/Strings/Variables/slide_distance"},
        {"class": "GetEntityNode", "ReadableName": "Owner"}]},
    {"class": "StatusEffectDef", "path": "Burning", "Script": "One", "NonStackingScript": "All",
     "MaxStacks": 3, "StackingBehavior": "RefreshOldest",
     "Tags": {"Values": ["Lattix/DB/Strings/Tags/Tag_Debuff"]}},
    {"class": "StatusEffectDef", "path": "Raging", "Script": "One", "HasModifierStats": true,
     "DurationModifierOutgoing": "Lattix/DB/Strings/Variables/crit_defense",
     "DurationModifierIncoming": "Lattix/DB/Strings/Variables/Stat_GlancingRate",
     "PotencyModifierOutgoing": "Lattix/DB/Strings/Variables/crit_defense",
     "PotencyModifierIncoming": "Lattix/DB/Strings/Variables/Stat_GlancingRate"},
    {"class": "StatusEffectData", "path": "Burn", "StatusEffect": "Burning"},
    {"class": "StatusEffectData", "path": "Curse", "StatusEffect": "Burning",
     "Tags": {"Values": ["Lattix/DB/Strings/Tags/Tag_Debuff", "Lattix/DB/Strings/Tags/Tag_Buff"]}},
    {"class": "StatusEffectData", "path": "Rage", "StatusEffect": "Raging",
     "Tags": {"Values": ["Lattix/DB/Strings/Tags/Tag_Buff"]}}])";

// Ends a map of nodes: adds the node that `Owner.Output` refers to, then closes the map's brace.
const std::string kOwner = ", 'Owner': {'class': 'GetEntityNode'}}";

struct Infirmary : TestFight {
    Infirmary() : TestFight({}, kContent) {}

    AssetRef<StatusEffectData> Data(const char* path) {
        return AssetRef<StatusEffectData>(Content.Assets.IdOf(path));
    }
    // The instigator is team 2's main fighter, whichever team is the target, and the potency
    // before modifiers is 8. Returns 0 if there is no instance, as for an immune target.
    uint32_t Apply(const char* effect, FP seconds, int team = 1) {
        const auto* instance = ApplyStatusEffectActionNode::ApplyStatusEffect(
            F, Data(effect), {seconds, 8}, Main(2), Main(team));
        return instance ? instance->ID : 0;
    }
    /// Lists the status effects of a team's main fighter: the name of each, its duration and
    /// elapsed time in frames, and its potency.
    std::string Effects(int team = 1) {
        std::string text;
        ForEachStatusEffect(F, Main(team), {}, [&](const auto& instance, const auto& data) {
            // A Burn of 1 s that was just applied reads "Burn 60 0 8".
            text += (text.empty() ? "" : ", ") + data.Path + " " +
                    std::to_string(RoundToInt(instance.Duration)) + " " +
                    std::to_string(RoundToInt(instance.TimeElapsed)) + " " +
                    std::to_string(RoundToInt(instance.WithModifier));
        });
        return text;
    }
    // Two running instances of one effect make this 2 * 1 + 100 = 102 more than without effects.
    // Tests compare it with an earlier reading, so the variable's base value doesn't matter.
    int CountedByScripts() {
        return Variables(F).GetFloat(F, Main(1), VariableConstants::slide_distance).ToInt();
    }
    /// Runs a single node, "X", on team 1's fighter.
    std::string Use(const std::string& node, int ticks = 1, const char* port = "X.In",
                    const std::function<void(int)>& duringTick = {}) {
        // The closing brace of "X" is added here, so `node` must leave it out. It can also close
        // "X" itself and open a further node, which then gets this brace.
        const std::string nodes = "{'X': {" + node + "}" + kOwner;
        return TraceScript(*this, {node.c_str(), port, nodes.c_str(), ticks}, Main(1), duringTick);
    }
};

TEST(StatusEffects, RunOneScriptPerEffectAndOneForAllTogether) {
    Infirmary f;
    const int before = f.CountedByScripts();
    const uint32_t first = f.Apply("Burn", 1);
    f.Run(10);
    f.Apply("Burn", 1);
    f.Run(10);
    // Two instances add 1 each, and the script that they share adds 100 once.
    EXPECT_EQ(f.CountedByScripts() - before, 102);
    Effects(f.F).RemoveEffectByEffectInstanceID(f.F, f.Main(1), first);
    f.Run(2);
    // The shared script goes on as long as one instance is left: 1 + 100.
    EXPECT_EQ(f.CountedByScripts() - before, 101);
    // The second effect lasts 60 frames, of which 12 are over, so it ends within this run and
    // takes the shared script with it.
    f.Run(60);
    EXPECT_EQ(f.CountedByScripts() - before, 0);
}

TEST(StatusEffects, ScriptsReadThePotencyOfTheLatestRefresh) {
    Infirmary f;
    uint32_t id = 0;
    // Burning has at most 3 stacks and refreshes the oldest, so the fourth application creates no
    // instance but returns the ID of the first. The script of that instance must then see 20
    // instead of 8.
    for (const FP potency : {8, 8, 8, 20}) {
        id = ApplyStatusEffectActionNode::ApplyStatusEffect(f.F, f.Data("Burn"), {1, potency},
                                                            f.Main(2), f.Main(1))
                 ->ID;
    }
    const auto& refreshed = *Effects(f.F).TryGetEffectInstance(f.F, f.Main(1), id);
    EXPECT_EQ(Variables(f.F).GetFloat(f.F, refreshed.ScriptEntity,
                                      GameMessageConstants::ARG_StatusEffect_Potency),
              20);
}

TEST(StatusEffects, DependOnTheVariablesOfBothFighters) {
    using namespace VariableConstants;
    // Curse lists the debuff tag first, so `status_recovery` shortens it, 60 * (1 - 50 / 100) =
    // 30, with a floor of 0 at 150, while `buff_duration` has no influence. Rage is a buff: 60 *
    // 150 / 100 = 90. Its modifiers are added to 1 and change the potency too: 1 doubles both
    // values to 120 and 16, and 2 triples them to 180 and 24.
    const struct {
        const char* Effect;
        AssetRef<VariableDef> Variable;  // set on both fighters
        FP Value;
        const char* Effects;
    } cases[] = {
        {"Burn", status_recovery, 50, "Burn 60 0 8"},  // only the definition has the tag
        {"Curse", status_recovery, 50, "Curse 30 0 8"},
        {"Curse", status_recovery, 150, "Curse 0 0 8"},
        {"Curse", buff_duration, 150, "Curse 60 0 8"},
        {"Rage", buff_duration, 150, "Rage 90 0 8"},
        {"Rage", crit_defense, 1, "Rage 120 0 16"},
        {"Rage", Stat_GlancingRate, 2, "Rage 180 0 24"},
    };
    for (const auto& each : cases) {
        Infirmary f;
        // Outgoing modifiers are read from the instigator on team 2, incoming modifiers and tag
        // variables from the target on team 1. Setting both lets one loop serve all cases.
        for (const int team : {1, 2}) {
            Variables(f.F).SetVariable(f.F, f.Main(team), each.Variable, each.Value);
        }
        f.Apply(each.Effect, 1);
        EXPECT_EQ(f.Effects(), each.Effects) << each.Effect;
    }
}

TEST(StatusEffects, CanHaveADurationOfZero) {
    TestFight fight;
    Frame& f = fight.F;
    // For a debuff, a recovery of 100 gives the factor 1 - 100 / 100 = 0, which turns the 5 s into
    // 0 frames.
    Variables(f).SetVariable(f, fight.Main(2), VariableConstants::status_recovery, FP(100));
    const AssetRef<StatusEffectData> soaked(fight.Content.Assets.IdOf("Lattix/DB/Effects/Soaked"));
    ApplyStatusEffectActionNode::ApplyStatusEffect(f, soaked, {5, 1}, fight.Main(1), fight.Main(2));
    // The frames after the application are what matters here, since the effect is processed in
    // them.
    EXPECT_NO_THROW(fight.Run(3));
}

TEST(StatusEffects, AreNotAppliedToImmuneFighters) {
    // Burn and Curse share the definition Burning, so a filter for it stops both. The second case
    // shows that tags don't count beside `SolitaryTarget`: Burn is stopped without the buff tag,
    // and Rage gets through with it. `WithAll` alone stops Curse and Rage, which both have the
    // tag. In the last case, the dynamic filter lists Raging and replaces `Filter`, so only Rage
    // is stopped.
    const struct {
        const char* Immunity;
        const char* Effects;
    } cases[] = {
        {"'Filter': {'SolitaryTarget': 'Burning'}", "Rage 60 0 8"},
        {"'Filter': {'SolitaryTarget': 'Burning', 'WithAny': {'Values': ["
         "     'Lattix/DB/Strings/Tags/Tag_Buff']}}",
         "Rage 60 0 8"},
        {"'Filter': {'WithAll': {'Values': ['Lattix/DB/Strings/Tags/Tag_Buff']}}", "Burn 60 0 8"},
        {"'DynamicFilter': 'Raging.Output', 'Filter': {'SolitaryTarget': 'Burning'}",
         "Burn 60 0 8, Curse 60 0 8"},
    };
    for (const auto& [immunity, effects] : cases) {
        Infirmary f;
        const std::string nodes =
            "{'X': {'class': 'StatusEffectImmunityStateNode', 'Target': 'Owner.Output', " +
            std::string(immunity) +
            "}, 'Raging': {'class': 'ConstantNode', 'Value': {'VariableType': 'ArrayPtr',"
            "   'ArrayValue': [{'VariableType': 'Asset_Ref', 'AssetRefValue': 'Raging'}]}}" +
            kOwner;
        std::string during;
        // The effects are applied from the callback because the node, and so the immunity, lasts
        // only while the script runs.
        TraceScript(f, {"", "X.Begin", nodes.c_str(), 1}, f.Main(1), [&](int) {
            for (const char* effect : {"Burn", "Curse", "Rage"}) f.Apply(effect, 1);
            during = f.Effects();
        });
        EXPECT_EQ(during, effects) << immunity;
        EXPECT_NE(f.Apply("Burn", 1), 0u);  // the immunity ends with the node
    }
}

TEST(StatusEffectNodes, ChangeExistingStatusEffects) {
    const std::string manipulate =
        "'class': 'ManipulateStatusEffectNode', 'Target': 'Owner.Output', 'ManipulationType': ";
    // The node acts when 10 frames have elapsed. The second `Extend` therefore adds 170 remaining
    // frames * 1 and 180 original frames * 0.5 to Rage: 180 + 170 + 90 = 440. `Shorten` takes away
    // 1.5 * 60 = 90 frames, which removes the first Burn, with its 60, and leaves 30 and 90 of the
    // others. A refresh sets the elapsed time back to 0, so one tick later it is 1.
    const struct {
        const char* Settings;
        const char* Effects;  // of both fighters; only the first one had effects before
    } cases[] = {
        {"'Refresh', 'Filter': {'SolitaryTarget': 'Raging'}",
         "Burn 60 11 8, Burn 120 11 8, Rage 180 1 8 | "},
        {"'Extend', 'FlatModifier': '1'", "Burn 120 11 8, Burn 180 11 8, Rage 240 11 8 | "},
        {"'Extend', 'RemainingMultiplicativeModifier': '1',"
         " 'OriginalDurationMultiplicativeModifier': '0.5', 'MaxEffectsManipulated': '1',"
         " 'ManipulationPriority': 'LongestRemainingDuration'",
         "Burn 60 11 8, Burn 120 11 8, Rage 440 11 8 | "},
        {"'Shorten', 'FlatModifier': '1.5'", "Burn 30 11 8, Rage 90 11 8 | "},
        {"'Purge', 'MaxEffectsManipulated': '1', 'ManipulationPriority': 'Newest'",
         "Burn 120 11 8, Rage 180 11 8 | "},
        {"'Transfer', 'NewTarget': 'Enemy.Output', 'Filter': {'SolitaryTarget': 'Raging'}",
         "Burn 60 11 8, Burn 120 11 8 | Rage 180 11 8"},
        {"'TrueCopy', 'NewTarget': 'Enemy.Output', 'MaxEffectsManipulated': '2',"
         " 'ManipulationPriority': 'ShortestOriginalDuration'",
         "Burn 60 11 8, Burn 120 11 8, Rage 180 11 8 | Burn 60 11 8, Burn 120 11 8"},
    };
    for (const auto& [settings, effects] : cases) {
        Infirmary f;
        // No frame passes between the three applications, so all effects have the same elapsed
        // time and differ in their durations.
        for (const auto& [effect, seconds] : {std::pair("Burn", 1), {"Burn", 2}, {"Rage", 3}}) {
            f.Apply(effect, seconds);
        }
        // These 9 frames and the 2 ticks of the script make the 11 elapsed frames in the table.
        f.Run(9);
        std::string after;
        // The added text closes "X" and starts the node "Enemy", whose last brace comes from
        // `Use`.
        f.Use(
            manipulate + settings + "}, 'Enemy': {'class': 'GetEntityNode', 'Option': 'EnemyMain'",
            2, "X.In", [&](int tick) {
                // The node acts in tick 1, so its result is read one tick later.
                if (tick == 2) after = f.Effects() + " | " + f.Effects(2);
            });
        EXPECT_EQ(after, effects) << settings;
    }
}

TEST(StatusEffectNodes, EndTogetherWithTheirEffects) {
    // 0.05 s are 3 frames, so an effect applied in tick 1 ends in tick 4.
    const std::string apply =
        "'class': 'ApplyStatusEffectStateNode', 'Target': 'Owner.Output', 'Potency': '1',"
        " 'Duration': '0.05', 'StatusEffect': 'Burn', 'OnFinished': ['Finished.In'],"
        " 'OnEnd': ['End.In']";
    Infirmary f;
    // `OnFinished` flows before the node shuts down, so "Finished" comes before "End".
    EXPECT_EQ(f.Use(apply, 8, "X.Begin"), "1 X, 4 Finished, 4 End");
    // Two ticks are too few for the effects to end, so it is the end of the script that ends the
    // node, and "Finished" is not entered.
    EXPECT_EQ(f.Use(apply + ", 'Quantity': '3'", 2, "X.Begin"), "1 X");
    // The script's end removed only the first of the three effects.
    EXPECT_EQ(f.Effects(), "Burn 3 2 1, Burn 3 2 1");
    // The end of each effect is reported, even after the node has ended.
    f.Run(10);
    // Both effects end in tick 4. The first ends the node, and the second enters the port of a
    // node that is no longer active: "Finished" runs again, but "End" doesn't.
    EXPECT_EQ(f.Use(apply + ", 'Quantity': '2'", 8, "X.Begin"),
              "1 X, 4 Finished, 4 End, 4 Finished");
    EXPECT_EQ(f.Use("'class': 'PauseStatusEffectsStateNode'", 8, "X.Begin",
                    [&](int tick) {
                        if (tick == 1) f.Apply("Rage", 1);
                    }),
              "");
    // Only 1 frame has elapsed for Rage although the script ran on for 7 ticks after applying it,
    // because the effect was paused.
    EXPECT_EQ(f.Effects(), "Rage 60 1 8");
}

// The fourth application refreshes the first effect, so two nodes wait for the end of that effect.
TEST(StatusEffectNodes, AllNodesOfARefreshedEffectAreNotifiedOfItsEnd) {
    Infirmary f;
    std::string nodes = "{'Fork': {'class': 'ForEachActionNode', 'Out': [";
    std::string appliers;
    for (const char* name : {"A", "B", "C", "D"}) {
        // The nodes begin in the order of this list, which makes D the one whose application
        // refreshes A's effect.
        nodes += std::string(*name == 'A' ? "'" : ", '") + name + ".Begin'";
        appliers += std::string(", '") + name +
                    "': {'class': 'ApplyStatusEffectStateNode', 'Target': 'Owner.Output',"
                    " 'Potency': '1', 'Duration': '0.05', 'StatusEffect': 'Burn', 'OnEnd': ['End" +
                    name + ".In']}";
    }
    nodes += "]}" + appliers + kOwner;
    // A and D listen to the same effect and are notified one after the other, before B and C,
    // whose effects were created later. All of it happens in tick 4, since the refresh came in the
    // same tick as the first application.
    EXPECT_EQ(TraceScript(f, {"", "Fork.In", nodes.c_str(), 8}, f.Main(1)),
              "1 Fork, 1 A, 1 B, 1 C, 1 D, 4 EndA, 4 EndD, 4 EndB, 4 EndC");
}

TEST(StatusEffectNodes, ReturnCurrentValuesWhenEffectsChange) {
    // The two Burns last 1 and 2 s and Rage 3 s, so the sums are 3 and 6 and the maxima 2 and 3.
    // Without `CountStacks`, the two Burns count as one. For `RemainingPotency`, each effect gives
    // about 8: an elapsed frame takes only 8 / 60 + 8 / 120 = 0.2 from the two Burns, which
    // rounding hides.
    const struct {
        const char* Value;
        // Without effects, with two of one kind, and with one more of another kind.
        const char* Values;
    } cases[] = {
        {"'class': 'CountStatusEffectsNode'", "0 1 2"},
        {"'class': 'CountStatusEffectsNode', 'CountStacks': true", "0 2 3"},
        {"'class': 'GetStatusEffectInfoNode', 'InfoType': 'OriginalDuration'", "0 3 6"},
        {"'class': 'GetStatusEffectInfoNode', 'InfoType': 'OriginalDuration',"
         " 'AggregationMode': 'Max'",
         "0 2 3"},
        {"'class': 'GetStatusEffectInfoNode', 'InfoType': 'RemainingPotency'", "0 16 24"},
    };
    for (const auto& [value, values] : cases) {
        Infirmary f;
        const std::string nodes =
            "{'X': {'class': 'StackNode', 'Target': 'Owner.Output', 'Value': 'Value.Output',"
            "       'Variable': 'Lattix/DB/Strings/Variables/EntityDistance'},"
            " 'Value': {'Entity': 'Owner.Output', " +
            std::string(value) + "}" + kOwner;
        std::string seen;
        TraceScript(f, {"", "X.Begin", nodes.c_str(), 3}, f.Main(1), [&](int tick) {
            if (tick == 2) {
                f.Apply("Burn", 1);
                f.Apply("Burn", 2);
            }
            if (tick == 3) f.Apply("Rage", 3);
            // Read in the same callback that applies the effects, so the value must be updated by
            // the node's listener at once and not in the next tick.
            const FP now =
                Variables(f.F).GetFloat(f.F, f.Main(1), VariableConstants::EntityDistance);
            seen += (seen.empty() ? "" : " ") + std::to_string(RoundToInt(now));
        });
        EXPECT_EQ(seen, values) << value;
    }
}

}  // namespace
}  // namespace simulation
