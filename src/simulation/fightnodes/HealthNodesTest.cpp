/*
 * Checks the health and combat modifier nodes by running script graphs on a fight and measuring
 * what they do to team 2's fighter. Ward offers the two measurements: TakeLoss gives the health
 * lost between two calls, and Strike lands a hit without any script and returns the damage after
 * modifiers. The callbacks passed to TraceScript run once per tick, so the expected texts tie each
 * loss or hit to a tick. At 60 ticks per second, a period of 1 ends at ticks 61, 121 and 181.
 */
#include <gtest/gtest.h>

#include "simulation/fight/combat/Health.h"
#include "simulation/testing/ScriptTrace.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {
namespace {

// Closes the graph with its last brace, so the text in front must leave the graph open.
const std::string kEntities =
    ", 'Owner': {'class': 'GetEntityNode'},"
    " 'Enemy': {'class': 'GetEntityNode', 'Option': 'EnemyMain'}}";

struct Ward : TestFight {
    FP Health(int team) { return Variables(F).GetFloat(F, Main(team), VariableConstants::hp); }
    /// Returns the health that team 2's fighter has lost since the last call.
    int TakeLoss() {
        // Negative when the fighter was healed since the last call. The white health test relies
        // on that.
        const int loss = RoundToInt(_health - Health(2));
        _health = Health(2);
        return loss;
    }
    FP Strike(FP damage) {
        HitResult result{.Attacker = Main(1), .AttackSource = Main(1), .Defender = Main(2)};
        result.Flags = HitResultFlags::Hit;
        result.Damage = damage;
        // Damage adjusts the result in place, so the value returned below includes active combat
        // modifiers. The hit carries no tags and cannot be critical.
        FighterVariableUtils::Damage(F, Main(2), result, false);
        return result.Damage;
    }

private:
    // Initialized once the base class has set up the fight, so the first TakeLoss measures from
    // the starting health.
    FP _health = Health(2);
};

TEST(HealthNodes, DealDamageAtOnceOrOverTime) {
    // In steps, the first change comes after a full period, not at the start: 60 over 3 seconds is
    // 20 at ticks 61, 121 and 181. If the period is 0 or longer than the duration, the full 60
    // falls at tick 1 and only OnFinished waits for the time to pass. A looping node deals 60 per
    // period and never finishes. Without FinishStateAfterModification there is no End, as the node
    // stays active.
    const struct {
        const char* Settings;
        int Ticks;
        const char* Losses;  // "tick:loss"
        const char* Trace;
    } cases[] = {
        {"'Duration': '0', 'UpdatePeriod': 1", 5, "1:60", "1 X, 1 Finished"},
        {"'Duration': '0', 'UpdatePeriod': 1, 'FinishStateAfterModification': true", 5, "1:60",
         "1 X, 1 Finished, 1 End"},
        {"'Duration': '3', 'UpdatePeriod': 1, 'FinishStateAfterModification': true", 190,
         "61:20 121:20 181:20", "61 X, 121 X, 181 X, 181 Finished, 181 End"},
        {"'Duration': '3', 'UpdatePeriod': 0", 190, "1:60", "1 X, 181 Finished"},
        {"'Duration': '0.5', 'UpdatePeriod': 1", 70, "1:60", "1 X, 31 Finished"},
        {"'Duration': '1', 'UpdatePeriod': 1, 'IsLooping': true", 190, "61:60 121:60 181:60",
         "61 X, 121 X, 181 X"},
    };
    for (const auto& each : cases) {
        Ward f;
        const std::string nodes =
            "{'X': {'class': 'ModifyHealthNode', 'Target': 'Enemy.Output', 'TotalAmount': '60',"
            "       'Instigator': 'Owner.Output', 'OnFinished': ['Finished.In'],"
            "       'OnEnd': ['End.In'], " +
            std::string(each.Settings) + "}" + kEntities;
        std::string losses;
        std::string trace =
            TraceScript(f, {"", "X.Begin", nodes.c_str(), each.Ticks}, f.Main(1), [&](int tick) {
                // Called in each tick, even those without a loss, so that a loss is credited to
                // the tick in which it happened.
                const int loss = f.TakeLoss();
                if (loss == 0) return;
                losses +=
                    (losses.empty() ? "" : " ") + std::to_string(tick) + ":" + std::to_string(loss);
            });
        EXPECT_EQ(losses, each.Losses) << each.Settings;
        EXPECT_EQ(trace, each.Trace) << each.Settings;
    }
}

TEST(HealthNodes, TickTogetherAndWaitWhileStatusEffectsArePaused) {
    Ward f;
    // Used for both X and Y: 60 over 2 seconds in periods of 1, which makes 30 per step.
    const std::string hurt =
        "'class': 'ModifyHealthNode', 'Target': 'Enemy.Output', 'TotalAmount': '60',"
        " 'Instigator': 'Owner.Output', 'Duration': '2', 'UpdatePeriod': 1";
    // Fork starts X and Wait together, and Y follows 20 frames later. Both nodes target the same
    // fighter and so share its timer.
    const std::string nodes = "{'X': {" + hurt +
                              "}, 'Wait': {'class': 'WaitForFramesNode',"
                              " 'WaitDurationInFrames': '20', 'OnEnd': ['Y.Begin']}, 'Y': {" +
                              hurt +
                              "}, 'Fork': {'class': 'ForEachActionNode', 'Out': ["
                              "'X.Begin', 'Wait.Begin']}" +
                              kEntities;
    std::string losses;
    TraceScript(f, {"", "Fork.In", nodes.c_str(), 240}, f.Main(1), [&](int tick) {
        // The pause begins after the first step of both nodes and lasts for 30 ticks.
        if (tick == 70) f.F.Globals().PauseStatusEffectsCount = 1;
        if (tick == 100) f.F.Globals().PauseStatusEffectsCount = 0;
        if (const int loss = f.TakeLoss())
            losses += std::to_string(tick) + ":" + std::to_string(loss) + " ";
    });
    // The period restarted after the pause, so the first node had too little time left.
    EXPECT_EQ(losses, "61:60 161:30 ");
}

TEST(HealthNodes, CreateAndRestoreWhiteHealth) {
    // A multiplier of 0.5 turns half of the 100 into white health. The second case accepts only
    // slashing damage, and the hit has no tags, so nothing is gained.
    const struct {
        const char* Settings;
        int White;  // the white health after 100 points of damage
    } cases[] = {
        {"'Multiplier': '0.5'", 50},
        {"'Multiplier': '0.5', 'DamageType': 'Slashing.Output'", 0},
    };
    for (const auto& each : cases) {
        Ward f;
        const std::string nodes =
            "{'X': {'class': 'WhiteHealthGainStateNode', 'Target': 'Enemy.Output', " +
            std::string(each.Settings) +
            "}, 'Slashing': {'class': 'ConstantNode', 'Value': {'VariableType': 'Asset_Ref',"
            "   'AssetRefValue': 'Lattix/DB/Strings/Tags/Tag_DamageType_Slashing'}}" +
            kEntities;
        const auto white = [&] {
            return RoundToInt(
                Variables(f.F).GetFloat(f.F, f.Main(2), VariableConstants::Resource_WhiteHealth));
        };
        TraceScript(f, {"", "X.Begin", nodes.c_str(), 2}, f.Main(1), [&](int tick) {
            // Strikes while the node is active; the script is over after this tick.
            if (tick == 2) f.Strike(100);
        });
        EXPECT_EQ(white(), each.White) << each.Settings;
        // The node has ended, so this hit must add no white health, and it must not take away what
        // is there either.
        f.Strike(100);
        EXPECT_EQ(white(), each.White) << each.Settings;
        const std::string heal =
            "{'X': {'class': 'ModifyHealthNode', 'Target': 'Enemy.Output', 'TotalAmount': '80',"
            "       'Instigator': 'Owner.Output', 'Duration': '0', 'ModificationType': 'Heal'}" +
            kEntities;
        // Discards the loss from the two strikes, so that the next call measures the healing
        // alone.
        f.TakeLoss();
        TraceScript(f, {"", "X.Begin", heal.c_str(), 1}, f.Main(1));
        // The heal asks for 80 but gives back no more than the white health: 50 in the first case
        // and nothing in the second.
        EXPECT_EQ(f.TakeLoss(), -each.White) << each.Settings;
    }
}

TEST(CombatMods, ChangeDamageUntilTheyAreUsedUp) {
    // One hit lands per tick, so two uses cover ticks 1 and 2: 100 * 2 + 10 = 210, then 100 again,
    // with the node ending at tick 2. With 0 uses the node never begins, hence no End. An outgoing
    // modifier on the enemy changes nothing, because the enemy is not the one who strikes.
    const struct {
        const char* Settings;
        const char* Damage;  // the damage that a 100-point hit deals in each tick
        const char* Trace;
    } cases[] = {
        {"'AdditiveAmount': '0.5'", "150 150 150 150", ""},
        {"'MultiplicativeAmount': '2', 'FlatAmount': '10', 'MaxUsages': '2'", "210 210 100 100",
         "2 End"},
        {"'AdditiveAmount': '0.5', 'MaxUsages': '0'", "100 100 100 100", ""},
        {"'AdditiveAmount': '0.5', 'TagFilter': 'OnlySlashing'", "100 100 100 100", ""},
        {"'AdditiveAmount': '0.5', 'Target': 'Enemy.Output'", "100 100 100 100", ""},
        {"'AdditiveAmount': '0.5', 'Target': 'Enemy.Output', 'ModifierType': 'IncomingDamage'",
         "150 150 150 150", ""},
        {"'AdditiveAmount': 'Changing.Output'", "100 150 150 150", ""},
        {"'AdditiveAmount': '0.5', 'MaxUsages': '3', 'Target': 'Moving.Output'", "100 150 150 150",
         "4 End"},
    };
    for (const auto& each : cases) {
        Ward f;
        f.Content.Assets.AddContent(R"([{"class": "TagFilter", "path": "OnlySlashing",
            "AnyOfTags": {"Values": ["Lattix/DB/Strings/Tags/Tag_DamageType_Slashing"]}}])");
        // Adds the owner as the target only if the case names none, so the key does not appear
        // twice.
        const std::string target = std::string(each.Settings).find("'Target'") == std::string::npos
                                       ? "'Target': 'Owner.Output', "
                                       : "";
        const std::string nodes =
            "{'X': {'class': 'CombatModStateNode', 'OnEnd': ['End.In'], " + target +
            std::string(each.Settings) +
            "}, 'Changing': {'class': 'GetVariableNode', 'Entity': 'Owner.Output',"
            "   'VariableName': 'Lattix/DB/Strings/Variables/Stat_MaxFuel'},"
            " 'Moving': {'class': 'GetVariableNode', 'Entity': 'Owner.Output',"
            "   'VariableName': 'Lattix/DB/Strings/Variables/Attacker'}" +
            kEntities;
        const EntityRef fighter = f.Main(1);
        // Moving reads this variable, so the modifier starts on the bench fighter, who does not
        // strike. Tick 1 therefore deals 100 and spends none of the 3 uses, which last from tick 2
        // to tick 4.
        Variables(f.F).SetVariable(f.F, fighter, VariableConstants::Attacker, f.Bench(1));
        std::string damage;
        const std::string trace =
            TraceScript(f, {"", "X.Begin", nodes.c_str(), 4}, fighter, [&](int tick) {
                // Both variables change before the hit of the same tick. That hit already deals
                // 150, so the node must react to a changed input at once.
                if (tick == 2) {
                    Variables(f.F).SetVariable(f.F, fighter, VariableConstants::Stat_MaxFuel,
                                               0.5_fp);
                    Variables(f.F).SetVariable(f.F, fighter, VariableConstants::Attacker, fighter);
                }
                damage += (damage.empty() ? "" : " ") + std::to_string(RoundToInt(f.Strike(100)));
            });
        EXPECT_EQ(damage, each.Damage) << each.Settings;
        EXPECT_EQ(trace, each.Trace) << each.Settings;
        // The script is over, so its modifier must no longer count, even where the uses were
        // unlimited.
        EXPECT_EQ(RoundToInt(f.Strike(100)), 100) << each.Settings;
    }
}

TEST(CombatMods, LastAgainWhenTheirNodeBeginsAgainAtOnce) {
    Ward f;
    // Wait runs X as its subgraph for 2 frames and then restarts itself, so X ends and begins
    // again within the same tick, several times in the run.
    const std::string nodes =
        "{'Wait': {'class': 'WaitForFramesNode', 'WaitDurationInFrames': '2',"
        "          'Subgraph': ['X.Begin'], 'OnEnd': ['Wait.Begin']},"
        " 'X': {'class': 'CombatModStateNode', 'Target': 'Owner.Output', 'AdditiveAmount': '0.5'}" +
        kEntities;
    std::string damage;
    TraceScript(f, {"", "Wait.Begin", nodes.c_str(), 8}, f.Main(1),
                [&](int) { damage += std::to_string(RoundToInt(f.Strike(100))) + " "; });
    // A gap between two runs of X would show as 100, and an old modifier that still counted beside
    // the new one as more than 150.
    EXPECT_EQ(damage, "150 150 150 150 150 150 150 150 ");
}

}  // namespace
}  // namespace simulation
