/*
 * Checks which messages scripts hear during a fight, on which side and in which order. Radio
 * builds a script with one listening node per message and side, runs the tested action at tick 2,
 * and reduces the trace to a short list of names. The tests compare that whole list, so an extra,
 * absent or reordered message fails them as well. Energy bars are checked through printed
 * arguments instead, because there the values matter and not just the names.
 */
#include <gtest/gtest.h>

#include "base/Text.h"
#include "simulation/core/Log.h"
#include "simulation/fight/combat/Health.h"
#include "simulation/fight/effects/EffectsService.h"
#include "simulation/fight/effects/HitEventEffectData.h"
#include "simulation/fight/fighters/TeamUtils.h"
#include "simulation/model/MovementComponents.h"
#include "simulation/testing/ScriptTrace.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {
namespace {

// Hit needs an asset with this path as the static data of its HitResult.
constexpr char kContent[] = R"([{"class": "HitEventEffectData", "path": "Strike"}])";

struct Radio : TestFight {
    Radio() : TestFight({}, kContent) {}

    /// Returns the messages heard during `act`, with `argument` if it is set. "+" marks messages to
    /// the fighter of team 1, "-" those to the fighter of team 2.
    std::string Hear(const std::vector<std::string>& messages, const std::function<void()>& act,
                     const std::string& argument = "") {
        // Gives the script access to the arguments of the message; the Value node below reads the
        // chosen one from it.
        std::string nodes = "{'Args': {'class': 'GetEntityNode', 'Option': 'Args'}";
        for (const auto& [sign, scope] : {std::pair("+", "Owner"), {"-", "EnemyMain"}}) {
            for (const std::string& message : messages) {
                nodes += ", '" + (sign + message) + "': {'class': 'OnGameMessageNode', 'Scope': '" +
                         scope + "', 'GameMessageType': 'Lattix/DB/GameMessages/" + message + "'";
                // The argument serves as the node's condition and the output leads to the node Is.
                // That is why the expected texts have "Is" after a message when an argument is
                // asked for.
                if (!argument.empty()) nodes += ", 'Condition': 'Value.Output', 'Out': ['Is.In']";
                nodes += "}";
            }
        }
        if (!argument.empty()) {
            nodes +=
                ", 'Value': {'class': 'GetVariableNode', 'Entity': 'Args.Output',"
                " 'VariableName': 'Lattix/DB/Strings/Arguments/" +
                argument + "'}";
        }
        nodes += "}";
        // The script belongs to the main fighter of team 1, which makes Owner that fighter and
        // EnemyMain the one of team 2.
        std::string trace =
            TraceScript(*this, {"", "Begin.In", nodes.c_str(), 2}, Main(1), [&](int tick) {
                if (tick == 2) act();
            });
        // Cuts off the entry of the Begin node. The minimum matters when nothing was heard: the
        // trace may then be shorter than the prefix, and substr would throw for a start beyond the
        // end.
        trace = trace.substr(std::min(trace.size(), std::string("1 Begin, ").size()));
        // Entries carry their tick number. Since the action runs at tick 2, dropping "2 " leaves
        // the bare names, while a message from another tick would keep its number and fail the
        // comparison.
        return base::ReplaceAll(trace, "2 ", "");
    }
    // Raises the two hit signals directly, with exactly the flags of the case, instead of playing
    // out an attack. The order matches the expected texts, where the "Resolved" messages come
    // last.
    void Hit(HitResultFlags flags, AttackType type = AttackType::Light) {
        HitResult result{.Attacker = Main(1), .AttackSource = Main(1), .Defender = Main(2)};
        result.HitData.OriginalStaticData = F.FindAsset<HitEventEffectData>("Strike");
        result.AttackerTeam = Team(1);
        result.DefenderTeam = Team(2);
        result.AttackType = type;
        result.Flags = flags;
        F.Signal(&IOnHitPreDamage::OnHitPreDamage, result);
        F.Signal(&IOnHitResult::OnHitResult, result, DamageBreakdown{.PreMitigation = 5});
    }
};

// Each case listens to all of these, so it also proves that the messages it doesn't expect stay
// silent.
const std::vector<std::string> kHits = {"OnHitOutgoing",
                                        "OnHitIncoming",
                                        "OnSpecialHitOutgoing",
                                        "OnBlockOutgoing",
                                        "OnBlockIncoming",
                                        "OnMissOutgoing",
                                        "OnOutgoingAttackDodged",
                                        "OnIncomingAttackDodged",
                                        "OnBlockResolvedOutgoing",
                                        "OnBlockResolvedIncoming",
                                        "OnGlanceResolvedIncoming",
                                        "OnHitResolvedOutgoing",
                                        "OnHitResolvedIncoming",
                                        "OnMissResolvedOutgoing"};

TEST(FightMessages, AreSentToBothSidesOfAHit) {
    using enum HitResultFlags;
    const struct {
        HitResultFlags Flags;
        AttackType Type;
        bool Dodges;
        const char* Heard;
    } cases[] = {
        {HitResultFlags::Hit, AttackType::Light, false,
         "+OnHitOutgoing, -OnHitIncoming, +OnHitResolvedOutgoing, -OnHitResolvedIncoming"},
        {HitResultFlags::Hit | Glancing, AttackType::Special, false,
         "+OnHitOutgoing, -OnHitIncoming, +OnSpecialHitOutgoing, -OnGlanceResolvedIncoming, "
         "+OnHitResolvedOutgoing, -OnHitResolvedIncoming"},
        {HitResultFlags::Hit | Blocked, AttackType::Light, false,
         "+OnBlockOutgoing, -OnBlockIncoming, +OnBlockResolvedOutgoing, -OnBlockResolvedIncoming"},
        {Missed, AttackType::Light, false, "+OnMissOutgoing, +OnMissResolvedOutgoing"},
        {Missed, AttackType::Light, true,
         "+OnMissOutgoing, +OnOutgoingAttackDodged, -OnIncomingAttackDodged, "
         "+OnMissResolvedOutgoing"},
    };
    for (const auto& each : cases) {
        // A new fight for each case keeps a dodge or other state from leaking into the next one.
        Radio f;
        EXPECT_EQ(f.Hear(kHits,
                         [&] {
                             // Dodging in the same tick as the hit keeps the dodge young enough
                             // for the window that decides whether a miss counts as dodged.
                             if (each.Dodges) FightingUtils::Dodge(f.F, f.Main(2));
                             f.Hit(each.Flags, each.Type);
                         }),
                  each.Heard);
    }
    Radio f;
    // A parry carries the Blocked flag too, so it is announced as a block and told apart only by
    // its argument.
    const auto parry = [&] { f.Hit(HitResultFlags::Hit | Blocked | Parried); };
    EXPECT_EQ(f.Hear({"OnBlockIncoming"}, parry, "ARG_OnBlock_IsParry"), "-OnBlockIncoming, Is");
}

TEST(FightMessages, AreSentForOtherEvents) {
    // The steps below share one fight, so their order matters: the tag-in changes who the main
    // fighter of team 2 is, and the last step kills that new fighter.
    Radio f;
    // Looks up the main fighters on each call, so it strikes whoever is active at that moment.
    const auto strike = [&](FP damage) {
        HitResult result{.Attacker = f.Main(1), .AttackSource = f.Main(1), .Defender = f.Main(2)};
        result.Damage = damage;
        FighterVariableUtils::Damage(f.F, f.Main(2), result, false);
    };
    EXPECT_EQ(f.Hear(
                  {"OnDamageDealt", "OnDamageTaken"}, [&] { strike(5); }, "ARG_OnHit_Damage"),
              "+OnDamageDealt, Is, -OnDamageTaken, Is");
    EXPECT_EQ(f.Hear(
                  {"OnHealGiven", "OnHealReceived"},
                  [&] { FighterVariableUtils::Heal(f.F, f.Main(1), f.Main(2), 1, true, false); },
                  "ARG_OnHeal_Amount"),
              "-OnHealGiven, Is, +OnHealReceived, Is");
    // The state switch is expected before the start of the attack is announced.
    EXPECT_EQ(f.Hear({"OnAttackStarted", "OnFighterStateSwitchImmediate"},
                     [&] { FightingUtils::Attack(f.F, f.Main(1), AttackType::Light, 0); }),
              "+OnFighterStateSwitchImmediate, +OnAttackStarted");
    // The benched fighter is now the main fighter, whose messages the script listens to.
    EXPECT_EQ(f.Hear({"OnTagIn", "OnTagOut"},
                     [&] { TeamUtils::TagIn(f.F, f.Team(2), TagInType::Offensive, true); }),
              "-OnTagIn");
    EXPECT_EQ(f.Hear({"OnDeath"},
                     [&] {
                         strike(5000);
                         // Running the death system by hand right after the blow places the
                         // message in the observed tick.
                         BufferedDeathSystem().Update(f.F);
                     }),
              "-OnDeath");
}

TEST(FightMessages, CountEnergyBars) {
    // The steps fit 100 energy per bar: 50 is 0 bars and 250 is 2, which takes two messages. From
    // 10 to 90 no bar is crossed, and 900 is cut to the team's maximum, giving 3 bars.
    const struct {
        int From, To;
        const char* Steps;
    } cases[] = {{50, 250, "[FP: 0][FP: 1] [FP: 1][FP: 2] "},
                 {250, 90, "[FP: 2][FP: 1] [FP: 1][FP: 0] "},
                 {10, 90, ""},
                 {250, 900, "[FP: 2][FP: 3] "}};
    for (const auto& each : cases) {
        Radio f;
        const EntityRef team = f.Team(1);
        // Set before the script exists, so that reaching the starting value isn't printed.
        Variables(f.F).SetVariable(f.F, team, VariableConstants::energy, FP(each.From));
        std::string steps;
        const char* nodes =
            "{'Bar': {'class': 'OnGameMessageNode', 'Scope': 'Team', 'Out': ['Print.In'],"
            "         'GameMessageType': 'Lattix/DB/GameMessages/OnEnergyBarChanged'},"
            " 'Args': {'class': 'GetEntityNode', 'Option': 'Args'},"
            " 'Old': {'class': 'GetVariableNode', 'Entity': 'Args.Output', 'VariableName':"
            "         'Lattix/DB/Strings/Arguments/ARG_OnEnergyBar_PreviousBars'},"
            " 'New': {'class': 'GetVariableNode', 'Entity': 'Args.Output', 'VariableName':"
            "         'Lattix/DB/Strings/Arguments/ARG_OnEnergyBar_CurrentBars'},"
            " 'Print': {'class': 'DebugPrintNode', 'Input0': 'Old.Output',"
            "           'Input1': 'New.Output', 'Output': '{0}{1} '}}";
        // DebugPrintNode writes to the log, so the test collects the log lines; the space at the
        // end of the output format separates the messages.
        Log::Init(LogLevel::Info, [&](LogLevel, std::string_view line) { steps += line; });
        TraceScript(f, {"", "Begin.In", nodes, 2}, f.Main(1), [&](int tick) {
            if (tick != 2) return;
            Variables(f.F).SetVariable(f.F, team, VariableConstants::energy, FP(each.To));
        });
        // The callback refers to `steps`, which dies at the end of this round, so it must be
        // removed before that.
        Log::Init(LogLevel::Info, nullptr);
        EXPECT_EQ(steps, each.Steps) << each.From;
    }
}

}  // namespace
}  // namespace simulation
