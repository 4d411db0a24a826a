/*
 * Tests the computer-controlled opponent at three levels. Most tests build a Bout on the small
 * config in kContent, change variables or components directly, then call the AI's systems or run a
 * few ticks and compare the fighter's AI state with a table of cases. The move data test needs
 * just a simulation with a few abilities. The last test plays whole fights on the default content,
 * where scripted players press buttons until the round is over and their wins are counted. State
 * lives in the frame, so a fresh fixture isolates one case from the next.
 */
#include <gtest/gtest.h>

#include <random>

#include "simulation/fight/combat/Reactions.h"
#include "simulation/fight/effects/EffectData.h"
#include "simulation/fight/fighters/FightingUtils.h"
#include "simulation/fight/fighters/RoundResultUtils.h"
#include "simulation/fight/opponent/AIActions.h"
#include "simulation/fight/opponent/AISystem.h"
#include "simulation/model/ActionComponents.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/model/HitComponents.h"
#include "simulation/model/ScriptComponents.h"
#include "simulation/testing/TestSimulation.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {
namespace {

// Tests depend on these numbers. The three parameters that share One agree on 1 (2 times 0.5 for
// ThreatScale, 1 times 1 for the others), and Five stands for 5, so weights tied to them compare
// as 1 to 5. None is never set by a test, while Some and Max are set where a test needs them.
// Blocked hits take their threat multiplier from None and so add no threat. AttackIncoming has
// Dodge as its one response, which makes the reaction test predictable.
constexpr const char* kContent = R"([
    {"class": "SimulationConfig", "path": "Config",
     "FighterStateMachine": "Lattix/DB/Fighters/StateMachine",
     "WorldTemplate": "Lattix/DB/Prototypes/World", "TeamTemplate": "Lattix/DB/Prototypes/Team",
     "GlobalDamageTuning": "Lattix/DB/Configs/HitDamageInfo",
     "GlobalGameplayTuning": "Lattix/DB/Configs/GameplayTuning", "AIBaseTuning": "Tuning",
     "CommonAIScript": "Script"},
    {"class": "TrovGraph", "path": "Script"},
    {"class": "VariableDef", "path": "One", "Type": "FP"},
    {"class": "VariableDef", "path": "None", "Type": "FP"},
    {"class": "VariableDef", "path": "Some", "Type": "FP"},
    {"class": "VariableDef", "path": "Max", "Type": "FP"},
    {"class": "VariableDef", "path": "Five", "Type": "FP"},
    {"class": "AIDifficultyBase", "path": "Tuning",
     "MetaParameters": {
        "ThreatScale": {"Variable": "One", "Scale": 2,
            "ValueByDifficulty": {"Keys": [{"Value": 0.5}]}},
        "ThreatDecayRate": {"Variable": "One", "Scale": 1,
            "ValueByDifficulty": {"Keys": [{"Value": 1}]}},
        "HitsToMaxThreat": {"Variable": "Five", "Scale": 1,
            "ValueByDifficulty": {"Keys": [{"Value": 5}]}},
        "BlockedHitThreatMultiplier": {"Variable": "None"},
        "GainMod": {"Variable": "One", "Scale": 1, "ValueByDifficulty": {"Keys": [{"Value": 1}]}},
        "LossMod": {"Variable": "One", "Scale": 1, "ValueByDifficulty": {"Keys": [{"Value": 1}]}}},
     "ComboParameters": {
        "NoFillerWeight": {"Variable": "None"}, "SomeFillerWeight": {"Variable": "Some"},
        "MaxFillerWeight": {"Variable": "Max"},
        "EnderWeights": [{"Action": "Medium", "Weight": {"Variable": "One"}}]},
     "OffenseParameters": {
        "NoFillerWeight": {"Variable": "None"}, "SomeFillerWeight": {"Variable": "Some"},
        "MaxFillerWeight": {"Variable": "Max"}},
     "Reactions": [{"Reaction": "Lattix/DB/AI/Reactions/AttackIncoming",
        "DisableBelowDifficulty": 0.2,
        "Delay": {"MinFramesByDifficulty": {"Keys": [{"Value": 10}]},
                  "MaxFramesByDifficulty": {"Keys": [{"Value": 5}]}},
        "Responses": [{"Action": "Dodge", "Weight": {"Variable": "One"}}]}]}])";

/// The computer plays the left fighter, which does nothing on its own initiative.
struct Bout : TestFight {
    // The difficulty must be given at construction, because the AI is initialized here and then
    // run once before the test body starts.
    explicit Bout(FP difficulty = 0.5_fp) : TestFight({}, kContent, "Config") {
        AISystem::InitializeAI(F, Main(1), difficulty);
        Run();
    }
    AIComponent& AI() { return F.Get<AIComponent>(Main(1)); }
    // Variables belong to an entity: action and combo weights are set on the fighter, while threat
    // and energy are set on its team.
    void Set(const char* variable, FP value, EntityRef entity) {
        Variables(F).SetVariable(F, entity, AssetRef<VariableDef>(AssetGuid::FromPath(variable)),
                                 value);
    }
    // Reports a hit without simulating one, by calling both listeners directly: AISystem for the
    // change of plan, AIThreatSystem for the threat level. Temporary systems are enough because
    // what they change is read back from the frame. The defender is the other side, as 3 - 1 = 2
    // and 3 - 2 = 1. The hit is marked as the last of its attack, and the damage is left empty.
    void Hit(int attacker, HitResultFlags flags, AttackType type = AttackType::Light) {
        HitResult result{.Attacker = Main(attacker), .Defender = Main(3 - attacker)};
        result.AttackType = type;
        result.Flags = flags;
        result.HitData.IsLastHit = true;
        AISystem().OnHitResult(F, result, {});
        AIThreatSystem().OnHitResult(F, result, {});
    }
    FP Threat() { return Variables(F).GetFloat(F, Team(1), VariableConstants::Threat); }
};

// The weight is read through a variable instead of being a constant, so a test can change it per
// fighter. A threatEffect of 0 makes the action indifferent to the team's mood.
AIActionWeight Weigh(AIAction action, const char* variable, FP threatEffect = 0) {
    AIActionWeight weight{.Action = action, .ThreatEffect = threatEffect};
    weight.Weight.Variable = AssetRef<VariableDef>(AssetGuid::FromPath(variable));
    return weight;
}

TEST(Opponent, ChoosesAvailableActionsByWeight) {
    Bout bout;
    // Returns the action by value, as the chosen entry may belong to a weight list that lives only
    // until the end of the calling expression. None stands for the null result.
    const auto choose = [&bout](const std::vector<AIActionWeight>& weights, bool canAttack = true) {
        AISystem system;
        const auto* chosen =
            system.SelectActionFromWeights(bout.F, bout.Main(1), weights, canAttack);
        return chosen ? chosen->Action : AIAction::None;
    };
    using enum AIAction;
    // A raw value of 65 is a tiny but positive weight. It shows that being above zero isn't enough
    // to be chosen.
    bout.Set("Some", FP::FromRaw(65), bout.Main(1));
    EXPECT_EQ(choose({}), None);
    EXPECT_EQ(choose({Weigh(Block, "Some")}), None) << "its weight is too low";
    // The choice is random, so a single draw could be right by luck. Twenty draws make it unlikely
    // that a wrongly admitted action goes unnoticed.
    for (int i = 0; i < 20; ++i) {
        EXPECT_EQ(choose({Weigh(TagOut, "None"), Weigh(Block, "Some"), Weigh(Idle, "One")}), Idle);
    }
    // Both weights are equal, so only canAttack being false can decide: it rules out Block but not
    // Dodge.
    EXPECT_EQ(choose({Weigh(Block, "One"), Weigh(Dodge, "One")}, false), Dodge);

    // Under threat the opponent prefers to block, and when it feels safe it doesn't.
    const std::vector<AIActionWeight> moods{Weigh(Block, "None", 1), Weigh(Light, "None", -1)};
    Variables(bout.F).SetVariable(bout.F, bout.Team(1), VariableConstants::Threat, FP(1));
    EXPECT_EQ(choose(moods), Block);
    Variables(bout.F).SetVariable(bout.F, bout.Team(1), VariableConstants::Threat, FP(-1));
    EXPECT_EQ(choose(moods), Light);

    // Weights 1 and 5 give Block 5/6 of the draws, which is 500 of 600. The standard deviation is
    // about 9, so a tolerance of 50 practically never fails by chance.
    std::map<AIAction, int> counts;
    for (int i = 0; i < 600; ++i) ++counts[choose({Weigh(Idle, "One"), Weigh(Block, "Five")})];
    EXPECT_NEAR(counts[Block], 500, 50);
}

TEST(Opponent, PressesTheButtonsOfItsActions) {
    using enum AIAction;
    using enum AIRangeCondition;
    // The energy values bracket the costs of the specials: 50 buys none, 150 buys just index 0 and
    // 300 also buys index 1. That is why StrongestSpecial falls back to 0 at 150, and why
    // RandomSpecial has a predictable result there. Light attacks reach a distance of 1 but not 3,
    // so at 3 they are possible only if the condition asks for OutOfRange or Any.
    const struct {
        AIAction Action;
        FP Energy, Distance;
        AIRangeCondition Range;
        // The intent, the special's index and the duration; empty if the action isn't possible.
        const char* Does;
    } cases[] = {
        {Light, 0, 1, InRange, "LightAttack -1 0"},
        {Light, 0, 3, InRange, ""},
        {Light, 0, 3, OutOfRange, "LightAttack -1 0"},
        {Medium, 0, 3, Any, "MediumAttack -1 0"},
        {Dodge, 0, 1, Any, "Dodge -1 0"},
        {CheapestSpecial, 300, 1, InRange, "Special 0 0"},
        {StrongestSpecial, 300, 1, InRange, "Special 1 0"},
        {StrongestSpecial, 150, 1, InRange, "Special 0 0"},
        {RandomSpecial, 150, 1, Any, "Special 0 0"},
        {RandomSpecial, 50, 1, Any, ""},
        {CheapestSpecial, 300, 5, InRange, ""},
        {TagOut, 0, 1, Any, "TagIn -1 0"},
        {EnhancedTagIn, 0, 1, Any, "EnhancedTagIn -1 0"},
        {Block, 0, 1, Any, "Block -1 0.25"},
        {LongBlock, 0, 1, Any, "Block -1 1"},
        {Idle, 0, 1, Any, "None -1 0.25"},
        {LongIdle, 0, 1, Any, "None -1 1"},
        {Blockbreaker, 0, 1, InRange, "Launcher -1 0"},
        {Blockbreaker, 0, 3, InRange, ""},
        {ChargeUpAction, 0, 1, Any, "ChargeUpAction -1 0"},
    };
    Bout bout;
    Frame& f = bout.F;
    const EntityRef fighter = bout.Main(1);
    Variables(f).SetVariable(f, bout.Team(1), VariableConstants::remaining_tag_team_cd, FP(0));
    for (const auto& each : cases) {
        Variables(f).SetVariable(f, bout.Team(1), VariableConstants::energy, each.Energy);
        f.Get<Transform3D>(fighter).Position.X = 0;
        // Distances are measured between the edges of the two bodies.
        f.Get<Transform3D>(bout.Main(2)).Position.X = each.Distance + 0.8_fp;
        // All cases share one bout, so the intent and timer of the previous case must be cleared.
        // The index -1 is also what actions other than specials are expected to leave behind.
        f.Set(bout.Team(1), IntentTempComponent{.SpecialIndex = -1, .Priority = 2147483647});
        bout.AI().ActionTimer = 0;
        // Stays empty if the action is refused, which matches the empty expectation in the table.
        // PerformAction is called only after CanPerformAction has agreed.
        std::string does;
        if (AIActions::CanPerformAction(f, fighter, each.Action, {each.Range}, true)) {
            AIActions::PerformAction(f, fighter, bout.AI(), each.Action, each.Range);
            const auto& intent = f.Get<IntentTempComponent>(bout.Team(1));
            does = base::TextOf(intent.Intent) + " " + std::to_string(intent.SpecialIndex) + " " +
                   bout.AI().ActionTimer.ToString();
            EXPECT_EQ(bout.AI().CurrentAction, each.Action);
        }
        EXPECT_EQ(does, each.Does) << base::TextOf(each.Action);
    }
}

TEST(Opponent, ChangesItsPlanWithEveryHit) {
    using enum HitResultFlags;
    // Rows are seen from the computer's side, which is fighter 1. A landed light attack starts a
    // combo, a blocked one keeps up the pressure, and a special that hits starts no plan. Being
    // hit or having to block leads to the two defensive states. The type is qualified because the
    // member AttackType has the same name.
    const struct {
        int Attacker;
        HitResultFlags Flags;
        simulation::AttackType AttackType;
        AIState State;
    } cases[] = {
        {1, Hit, AttackType::Light, AIState::Combo},
        {1, Hit | Blocked, AttackType::Medium, AIState::Offense},
        {1, Hit, AttackType::Special, AIState::Neutral},
        {1, Missed, AttackType::Light, AIState::Neutral},
        {2, Hit, AttackType::Special, AIState::ComboReception},
        {2, Hit | Blocked, AttackType::Light, AIState::Defense},
        {2, Missed, AttackType::Light, AIState::Neutral},
    };
    for (const auto& each : cases) {
        // Each case needs its own bout, since the rows assume that the fighter starts in Neutral.
        Bout bout;
        EXPECT_EQ(bout.AI().State, AIState::Neutral);
        bout.Hit(each.Attacker, each.Flags, each.AttackType);
        EXPECT_EQ(bout.AI().State, each.State);
    }
}

TEST(Opponent, FillsCombosWithLightAttacks) {
    const struct {
        const char* Length;  // the only length with a weight
        // Light attacks already made shorten the combo: with Max, an index of -1 (none yet) leaves
        // 3 fillers, 0 leaves 2 and 3 gives -1. With Some, index 1 leaves 0.
        int LightIndex, Fillers;
    } cases[] = {{"Some", -1, 1}, {"Max", -1, 3}, {"Max", 0, 2}, {"Some", 1, 0}, {"Max", 3, -1}};
    for (const auto& each : cases) {
        Bout bout;
        // The weight and the attack index must be set before the hit, because the combo is chosen
        // while the hit is handled.
        bout.Set(each.Length, 1, bout.Main(1));
        bout.F.Get<FighterComponent>(bout.Main(1)).LightAttackIndex = each.LightIndex;
        bout.Hit(1, HitResultFlags::Hit);
        const auto combo = bout.F.Get<ComboSelectionComponent>(bout.Main(1));
        EXPECT_EQ(combo.FillerLength, each.Fillers);
        EXPECT_EQ(combo.Ender, AIAction::Medium);

        // Only the AI system runs, so each update chooses the next attack of the combo.
        AISystem system;
        // One update is used per filler and one more for the ender, so 3 fillers take 4 updates.
        // Lengths 0 and -1 both take a single update. The state must still be Combo before the
        // last update and Neutral right after it.
        for (int i = 0; i <= std::max(each.Fillers, 0); ++i) {
            EXPECT_EQ(bout.AI().State, AIState::Combo);
            system.Update(bout.F);
        }
        EXPECT_EQ(bout.AI().State, AIState::Neutral);
        EXPECT_TRUE(bout.AI().FinishedCombo);
        EXPECT_EQ(bout.AI().CurrentAction, AIAction::Wait);
    }
}

// A frozen fighter can't act yet, but it must be allowed to choose a special during the freeze.
// The 100 energy covers the cheapest one.
TEST(Opponent, PlansSpecialsWhileAHitFreezesTheFight) {
    Bout bout;
    Variables(bout.F).SetVariable(bout.F, bout.Team(1), VariableConstants::energy, FP(100));
    bout.F.Add<FreezeComponent>(bout.Main(1));
    EXPECT_TRUE(
        AIActions::CanPerformAction(bout.F, bout.Main(1), AIAction::CheapestSpecial, {}, true));
}

TEST(Opponent, ReactsAfterItsReactionTimeUnlessIdle) {
    // The second case differs from the first only in the action, so it is the idling, not the
    // running timer, that holds back the reaction. The third lies below the reaction's
    // DisableBelowDifficulty of 0.2.
    const struct {
        FP Difficulty;
        AIAction Doing;
        int Ticks;  // until it dodges; 20 means never
    } cases[] = {{0.5_fp, AIAction::None, 10},
                 {0.5_fp, AIAction::LongIdle, 20},
                 {0.1_fp, AIAction::None, 20}};
    for (const auto& each : cases) {
        Bout bout(each.Difficulty);
        bout.AI().CurrentAction = each.Doing;
        // Two seconds outlast the 20 ticks of the loop, so LongIdle can't end in the middle of the
        // test.
        bout.AI().ActionTimer = 2;
        ReactionsSystem::AddReaction(bout.F, bout.Main(1), ReactionConstants::AttackIncoming, 0);
        int ticks = 0;
        while (ticks < 20 && bout.AI().CurrentAction != AIAction::Dodge) {
            bout.Run();
            ++ticks;
        }
        EXPECT_EQ(ticks, each.Ticks);
        // An answered reaction is removed, while an unanswered one is still there after 20 ticks.
        // The comparison yields 0 or 1, which is the expected count.
        EXPECT_EQ(bout.F.Count<ReactionComponent>(), each.Ticks == 20);
    }
}

TEST(Opponent, StartsItsScriptsAndStopsThem) {
    Bout bout;
    Frame& f = bout.F;
    // Counts only scripts that run the config's CommonAIScript, so other scripts in the fight
    // don't matter.
    const auto count = [&f] {
        int scripts = 0;
        for (auto [entity, script] : f.Filter<ScriptComponent>()) {
            scripts += script.Graph == AssetRef<TrovGraph>(AssetGuid::FromPath("Script"));
        }
        return scripts;
    };
    EXPECT_EQ(count(), 1);
    // The fighter already has an AI from the fixture. Initializing the whole team must replace its
    // script, giving one for each of the two fighters; a leftover would make it three. The tick
    // that follows lets the old script end before the count.
    AISystem::InitializeAIForTeam(f, bout.Team(1), 1);
    bout.Run();
    EXPECT_EQ(count(), 2) << "scripts of the first run must have ended";
    AISystem::CleanupAndRemoveAIForTeam(f, bout.Team(1));
    bout.Run();
    EXPECT_EQ(count(), 0);
    EXPECT_EQ(f.Count<AIComponent>(), 0);
}

TEST(Opponent, HitsRaiseItsThreatLevelTemporarily) {
    Bout bout;
    // A full hit adds 1/5 = 0.2, because it takes five hits to reach the maximum.
    bout.Hit(2, HitResultFlags::Hit);
    bout.Hit(2, HitResultFlags::Hit | HitResultFlags::Blocked);  // blocked hits don't count here
    EXPECT_NEAR(bout.Threat().ToDouble(), 0.2, 0.001);
    // Threat decays toward 0 by 1/60 per tick, so 6 ticks take it from 0.2 to 0.1.
    bout.Run(6);
    EXPECT_NEAR(bout.Threat().ToDouble(), 0.1, 0.001);
    // Seven hits of its own would lower the threat by 1.4, from 0.1 to -1.3, so this checks the
    // lower limit of -1.
    for (int i = 0; i < 7; ++i) bout.Hit(1, HitResultFlags::Hit);
    EXPECT_EQ(bout.Threat(), -1);
    // Four ticks of decay amount to about 0.067, more than the 0.05 left. The value must stop at
    // exactly 0 instead of swinging to the positive side.
    Variables(bout.F).SetVariable(bout.F, bout.Team(1), VariableConstants::Threat, -0.05_fp);
    bout.Run(4);
    EXPECT_EQ(bout.Threat(), 0);
}

// Strike lists its effects out of order, so hits must be ordered by time. Early comes first at 10,
// when the slide (from 5 to 15, distance 3) is half done: 1.5. Late is the last hit at 20, and the
// window ends at 30, leaving 10 for recovery. In Throw the projectile comes first at 5, with
// practically unlimited range and before any sliding. Without a window the end counts as 0, so
// recovery is 0 - 10 = -10. Pose has no hit and keeps the defaults.
TEST(Opponent, CalculatesTheRangeOfItsMoves) {
    TestSimulation simulation(R"([
        {"class": "HitEventEffectData", "path": "Early", "StartTime": 10, "Range": 2,
         "BlockStunTime": 7},
        {"class": "HitEventEffectData", "path": "Late", "StartTime": 20, "Range": 9,
         "BlockStunTime": 8},
        {"class": "SpawnProjectileEffectData", "path": "Shot", "StartTime": 5},
        {"class": "SlideEffectData", "path": "Slide", "StartTime": 5, "Duration": 10,
         "Distance": 3},
        {"class": "AttributeEffectData", "path": "Window", "Duration": 30,
         "Variable": "Lattix/DB/Strings/Variables/attack_window"},
        {"class": "AbilityData", "path": "Strike", "EffectData": ["Late", "Slide", "Early", "Window"]},
        {"class": "AbilityData", "path": "Throw", "EffectData": ["Early", "Slide", "Shot"]},
        {"class": "AbilityData", "path": "Pose", "EffectData": ["Slide"]}])");
    const auto text = [&simulation](const char* ability) {
        const Frame& f = simulation.F;
        return base::TextOf(AIActions::GetMoveData(f, *f.FindAsset<AbilityData>(ability)));
    };
    EXPECT_EQ(text("Strike"),
              "{SlideUntilFirstHit: 1.5, FirstHitRange: 2, Startup: 10, LastHitTime: 20, "
              "RecoveryAfterLastHit: 10, LastHitBlockStun: 8}");
    EXPECT_EQ(text("Throw"),
              "{SlideUntilFirstHit: 0, FirstHitRange: 32767.99999, Startup: 5, LastHitTime: 10, "
              "RecoveryAfterLastHit: -10, LastHitBlockStun: 7}");
    EXPECT_EQ(text("Pose"),
              "{SlideUntilFirstHit: 0, FirstHitRange: 2, Startup: 0, LastHitTime: 0, "
              "RecoveryAfterLastHit: 0, LastHitBlockStun: 0}");
}

/// A fight in which a test decides what the left player does.
struct PlayerFight : TestFight {
    // The buttons stay held after the call until the next Press, so releasing them takes a Press
    // with None.
    void Press(InputButtons buttons, int ticks) {
        _input.Players[0].Buttons = buttons;
        Run(ticks);
    }
};

using Random = std::minstd_rand;

/// Presses buttons at random, whatever the opponent does.
struct ButtonMasher {
    // Repeating a button makes it more likely. The list must not be empty, as its size is used as
    // a divisor.
    std::vector<InputButtons> Buttons;
    // MostPause is exclusive and must be greater than LeastPause: 18 and 36 give pauses of 18 to
    // 35 ticks.
    int LeastPause, MostPause;  // ticks between two presses

    void operator()(PlayerFight& fight, Random& random) const {
        const InputButtons button = Buttons[random() % Buttons.size()];
        fight.Press(button, button == InputButtons::Block ? 60 : 4);
        fight.Press(InputButtons::None,
                    LeastPause + static_cast<int>(random() % (MostPause - LeastPause)));
    }
};

/// Blocks attacks and strikes back afterward. Throws opponents who block.
struct Defender {
    void operator()(PlayerFight& fight, Random& random) const {
        const Frame& f = fight.F;
        const EntityRef opponent = fight.Main(2);
        const auto phase = FightingUtils::TryGetAttackPhase(f, opponent);
        // No phase means that the opponent isn't attacking. Recovery is left out because that is
        // the moment to strike back. The block lasts 4 to 9 ticks, then the next call looks at the
        // opponent again.
        if ((phase && *phase != AttackPhase::Recovery) || FightingUtils::IsDashing(f, opponent)) {
            return fight.Press(InputButtons::Block, 4 + static_cast<int>(random() % 6));
        }
        const bool isBlocking = FightingUtils::IsBlocking(f, opponent);
        fight.Press(isBlocking ? InputButtons::Throw : InputButtons::LightAttack, 4);
        fight.Press(InputButtons::None, 6 + static_cast<int>(random() % 4));
    }
};

/// Returns how many of six fights the player wins.
int WinsAgainst(FP difficulty, const std::function<void(PlayerFight&, Random&)>& player) {
    int wins = 0;
    for (unsigned seed = 1; seed <= 6; ++seed) {
        PlayerFight fight;
        AISystem::InitializeAIForTeam(fight.F, fight.Team(2), difficulty);
        Random random(seed);
        while (!RoundResultUtils::IsRoundOver(fight.F)) player(fight, random);
        wins += fight.F.Get<TeamRoundResultsComponent>(fight.Team(1)).Result == RoundResult::Win;
    }
    return wins;
}

TEST(Opponent, IsFairToBeginnersButRewardsSkill) {
    using enum InputButtons;
    // Of 11 entries, 6 are light attacks, 2 blocks, 2 medium attacks and 1 a throw.
    const ButtonMasher beginner{{LightAttack, LightAttack, LightAttack, LightAttack, LightAttack,
                                 LightAttack, Block, Block, MediumAttack, MediumAttack, Throw},
                                18,
                                36};
    const ButtonMasher tapper{{LightAttack}, 6, 14};
    // Ignores the generator, so its presses are the same for each seed: three buttons of 12 ticks
    // each and a block of 12, a cycle of 48 ticks.
    const auto repeater = [](PlayerFight& fight, Random&) {
        for (const InputButtons button : {LightAttack, LightAttack, Dodge}) {
            fight.Press(button, 1);
            fight.Press(None, 11);
        }
        fight.Press(Block, 12);
    };
    const char* const hint =
        "If you have changed attacks or the weights in Opponent.json on purpose, let the opponent "
        "block more or strike back more often at this difficulty.";
    EXPECT_GE(WinsAgainst(0.3_fp, beginner), 3) << "Beginners can't beat the easy opponent.";
    EXPECT_LE(WinsAgainst(0.9_fp, tapper), 1)
        << "Who only taps \"attack\" beats the hard opponent. " << hint;
    EXPECT_LE(WinsAgainst(0.9_fp, repeater), 1)
        << "Who always repeats two attacks, a dodge and a block beats the hard opponent. " << hint;
    // The comparison is strict, so equal numbers of wins fail too, even if both players win all
    // six fights.
    EXPECT_GT(WinsAgainst(0.45_fp, Defender()), WinsAgainst(0.45_fp, tapper))
        << "Tapping \"attack\" is at least as good as blocking and striking back. " << hint;
}

}  // namespace
}  // namespace simulation
