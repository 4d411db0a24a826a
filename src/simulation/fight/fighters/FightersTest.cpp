/*
 * Tests spawning, action checks, parrying, state switches, freezing and tag-ins on a small
 * simulated fight. Each test builds a TestFight, changes variables, components or state contexts
 * directly, and then either queries the utilities at once or runs ticks so that the systems react.
 * Main(n), Bench(n) and Team(n) look up entities of team n, and Main(n) refers to a different
 * entity after a tag-in. The state machine tests share a fixture that adds a state which requests
 * another switch while it is being entered.
 */
#include <gtest/gtest.h>

#include "base/Exception.h"
#include "simulation/core/Log.h"
#include "simulation/fight/fighters/FighterStateMachine.h"
#include "simulation/fight/fighters/FreezeSystem.h"
#include "simulation/fight/fighters/TeamUtils.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/model/MovementComponents.h"
#include "simulation/testing/TestSimulation.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {
namespace {

using namespace VariableConstants;
using enum FightingEntityState;

void Set(Frame& f, EntityRef entity, AssetRef<VariableDef> variable, const TrovVariable& value) {
    Variables(f).SetVariable(f, entity, variable, value);
}

FP Get(Frame& f, EntityRef entity, AssetRef<VariableDef> variable) {
    return Variables(f).GetFloat(f, entity, variable);
}

FightingEntityState StateOf(const Frame& f, EntityRef fighter) {
    return FightingUtils::GetState(f, fighter);
}

// Writes the phase straight into the state context, so a test can examine a phase without running
// ticks until the attack reaches it. The attack must be started first, because the phase belongs
// to its context.
void StartAttack(Frame& f, EntityRef fighter, AttackType type, int32_t index, AttackPhase phase) {
    FightingUtils::Attack(f, fighter, type, index);
    f.Get<FighterStateMachineComponent>(fighter).Context.Context.Attack().Phase = phase;
}

TEST(PlayerSpawnSystem, SetsTheHealthAndNamesOfFighters) {
    // The last character takes two bytes in UTF-8, which makes the name 127 bytes long. The
    // identifier is expected to end after the 125 plain letters, so a name that is cut must not
    // keep half a character.
    const std::string longName = std::string(125, 'x') + "\u00E9";
    TestFight fight([&](RuntimePlayer& player) {
        // With both modifiers at 0 the main fighter must still have 1 of 1 health. The bench
        // fighter has only its starting percentage at 0, so it is expected to start dead with 0
        // health.
        player.MainCharacter.HealthModifiers = {.StartingHealthPercent = 0, .MaxHPMultiplier = 0};
        player.BenchCharacter.HealthModifiers.StartingHealthPercent = 0;
        player.MainCharacter.Identifier = longName;
    });
    Frame& f = fight.F;
    EXPECT_EQ(Get(f, fight.Main(1), hp), 1);
    EXPECT_EQ(Get(f, fight.Main(1), max_hp), 1);
    EXPECT_EQ(Get(f, fight.Bench(1), hp), 0);
    EXPECT_TRUE(Variables(f).GetBool(f, fight.Bench(1), CODE_IsDead));
    EXPECT_TRUE(Variables(f).GetBool(f, fight.Bench(2), CODE_IsAlive));
    EXPECT_EQ(f.Get<FighterIdentifierComponent>(fight.Main(1)).Identifier.ToString(),
              std::string(125, 'x'));
    EXPECT_EQ(TeamUtils::GetEnemyTeam(f, fight.Team(1)), fight.Team(2));
    // Team 1 starts at X = -1 and team 2 at X = 1, so facing each other means opposite signs of
    // the forward X.
    EXPECT_GT(f.Get<Transform3D>(fight.Main(1)).Forward().X, 0);
    EXPECT_LT(f.Get<Transform3D>(fight.Main(2)).Forward().X, 0);
}

TEST(PlayerSpawnSystem, LogsNoErrorForValidFighters) {
    std::string errors;
    // The sink has to be installed before the fight is created, as the errors of interest would be
    // logged during spawning.
    Log::Init(LogLevel::Error, [&](LogLevel, std::string_view line) { errors += line; });
    const TestFight fight;
    // Replaces the sink before `errors` goes out of scope, since the lambda holds a reference to
    // it.
    Log::Init(LogLevel::Info, nullptr);
    EXPECT_EQ(errors, "");
}

// Applies one change per case to fighter Main(1) or its opponent, then compares the results of an
// attack, a normal tag-out and an enhanced tag-out. The enhanced one is more permissive during
// attacks: it is allowed in the recovery of a light attack and in the startup of the first medium
// one, where the others find the window closed.
TEST(FightingUtils, ReturnsTheFirstReasonWhyAnActionFails) {
    using enum ActionFailedReason;
    struct Case {
        const char* What;
        std::function<void(Frame&, TestFight&)> Change;
        ActionFailedReason Attack, TagOut, EnhancedTagOut;
    };
    const auto flag = [](AssetRef<VariableDef> variable) {
        // Captures the variable by value, because the returned function runs after this lambda's
        // parameter is gone.
        return [variable](Frame& f, TestFight& fight) { Set(f, fight.Main(1), variable, true); };
    };
    const auto attack = [](AttackType type, int index, AttackPhase phase) {
        return
            [=](Frame& f, TestFight& fight) { StartAttack(f, fight.Main(1), type, index, phase); };
    };
    const Case cases[] = {
        {"nothing", [](Frame&, TestFight&) {}, None, None, None},
        {"stun", flag(gp_status_stun), IsStunned, IsStunned, IsStunned},
        {"input", flag(status_disable_input), IsInputDisabled, IsInputDisabled, IsInputDisabled},
        {"startup", attack(AttackType::Light, 1, AttackPhase::Startup), IsNormalAttackWindowClosed,
         IsNormalAttackWindowClosed, IsNormalAttackWindowClosed},
        {"recovery", attack(AttackType::Light, 1, AttackPhase::Recovery),
         IsNormalAttackWindowClosed, IsNormalAttackWindowClosed, None},
        {"dash attack", attack(AttackType::Medium, 0, AttackPhase::Startup),
         IsNormalAttackWindowClosed, IsNormalAttackWindowClosed, None},
        {"dead", [](Frame& f, TestFight& fight) { Set(f, fight.Main(1), hp, FP(0)); }, IsDead,
         IsDead, IsDead},
        {"dying",
         [](Frame& f, TestFight& fight) {
             Set(f, fight.Main(1), hp, FP(0));
             // IsDead ignores depleted health as long as this component is present, so a dying
             // fighter is expected to act normally, unlike the one in the case before.
             f.Add<BufferedDeathComponent>(fight.Main(1));
         },
         None, None, None},
        {"frozen",
         [](Frame& f, TestFight& fight) { FreezeSystem::ApplyFreeze(f, fight.Main(1), 5); },
         IsFrozen, None, None},
        {"dead opponent", [](Frame& f, TestFight& fight) { Set(f, fight.Main(2), hp, FP(0)); },
         None, None, OpponentTeamDead},
        {"special against it",
         [](Frame& f, TestFight& fight) {
             StartAttack(f, fight.Main(2), AttackType::Special, 0, AttackPhase::Active);
             // Set by hand because an attack counts as a special one only if the state is Attack
             // and the context holds a special type.
             f.Get<FighterStateMachineComponent>(fight.Main(2)).State = Attack;
         },
         IsFrozen, OpponentIsSpecialAttacking, OpponentIsSpecialAttacking},
    };
    for (const Case& each : cases) {
        // A new fight for each case keeps changes such as lost health from reaching the next one.
        TestFight fight;
        Frame& f = fight.F;
        each.Change(f, fight);
        const EntityRef fighter = fight.Main(1);
        EXPECT_EQ(FightingUtils::CanAttack(f, fighter), each.Attack) << each.What;
        EXPECT_EQ(FightingUtils::CanTagOut(f, fighter, false), each.TagOut) << each.What;
        EXPECT_EQ(FightingUtils::CanTagOut(f, fighter, true), each.EnhancedTagOut) << each.What;
    }
}

TEST(FightingUtils, ParriesWithinTheWindowAfterThePress) {
    TestFight fight;
    Frame& f = fight.F;
    const EntityRef fighter = fight.Main(1);
    f.Remove<PlayerLink>(fight.Team(1));           // the player would end the block at once
    Set(f, fighter, Stat_ParryWindowMod, FP(50));  // 6 ticks become 9
    // The press is stamped before the block begins, since the parry window is measured from the
    // press.
    FightingUtils::TryStampBlockPress(f, fighter);
    FightingUtils::Block(f, fighter);
    // The last tick of the window is included: it is still open after 9 ticks and closed after the
    // tenth.
    fight.Run(9);
    EXPECT_TRUE(FightingUtils::IsParryWindowOpen(f, fighter));
    fight.Run();
    EXPECT_FALSE(FightingUtils::IsParryWindowOpen(f, fighter));

    // Releasing and pressing again at once must not open another window, otherwise tapping the
    // button would allow constant parrying.
    FightingUtils::Unblock(f, fighter);
    FightingUtils::TryStampBlockPress(f, fighter);
    FightingUtils::Block(f, fighter);
    EXPECT_FALSE(FightingUtils::IsParryWindowOpen(f, fighter)) << "right after another block";
}

/// Switches to another state as soon as it is entered, or throws.
class HastyState : public FighterState {
public:
    OBJECT_FIELDS(HastyState, FighterState)
    static inline bool IsFailing = false;

    void OnEnter(Frame& f, FighterStateContext& context) const override {
        // Clears the flag while reading it, so just one entry fails and the static value does not
        // leak into later switches or tests.
        if (std::exchange(IsFailing, false)) throw base::InvalidOperationError("failed");
        // Requests a switch while the switch to this state is still running, which must queue it.
        // The check below would see Evasion if it were carried out at once.
        FightingUtils::SwitchState(f, context.Owner, Evasion);
        EXPECT_EQ(StateOf(f, context.Owner), StateType)
            << "the nested switch must wait until this one has finished";
    }
    // Keeps the state alive. The base class returns false, which would send the fighter to idle.
    bool OnUpdate(Frame&, FighterStateContext&) const override { return true; }
};

// Gives the main fighter of team 1 its own state machine: the states of the regular asset plus a
// HastyState.
class StateMachineTest : public testing::Test {
protected:
    StateMachineTest() {
        auto state = std::make_unique<HastyState>();
        // The kind must not occur among the regular states, as loading a machine with two states
        // of one kind throws.
        state->StateType = Disabled;
        // Copies the list of states instead of extending the regular machine, which is an asset
        // shared by all fighters.
        FighterStateMachine machine;
        machine.States =
            F.FindAsset<FighterStateMachine>("Lattix/DB/Fighters/StateMachine")->States;
        machine.States.push_back(&F.Context().Assets.Add(std::move(state), "Hasty"));
        F.Get<FighterStateMachineComponent>(_fighter).StateMachine =
            &F.Context().Assets.Add(std::make_unique<FighterStateMachine>(machine), "Machine");
        // Lets one tick pass after the machine has been replaced. The tests then expect to start
        // from Idle.
        _fight.Run();
    }
    TestFight _fight;
    // Has to stay between its neighbours: members are initialised in order of declaration, and
    // this one refers to `_fight`.
    Frame& F = _fight.F;
    EntityRef _fighter = _fight.Main(1);
};

// One call passes through Disabled and ends in Evasion. The buffered transition joins both steps
// into Idle to Evasion, and the next tick publishes that pair as integer variables, so Disabled is
// not reported.
TEST_F(StateMachineTest, RunsNestedSwitchesInSequence) {
    FightingUtils::SwitchState(F, _fighter, Disabled);
    EXPECT_EQ(StateOf(F, _fighter), Evasion);
    const auto& all = F.Get<FighterStateMachineBufferedTransitionTempComponent>(_fighter);
    EXPECT_EQ(all.FromState, Idle);
    EXPECT_EQ(all.ToState, Evasion);
    _fight.Run();
    EXPECT_EQ(Get(F, _fighter, PreviousStateBuffered), static_cast<int>(Idle));
    EXPECT_EQ(Get(F, _fighter, CurrentStateBuffered), static_cast<int>(Evasion));
}

// An exception during a switch must not leave the simulation marked as switching. Otherwise the
// switch to Dodge would only be queued, and the state would not change.
TEST_F(StateMachineTest, WorksAfterAFailedSwitch) {
    HastyState::IsFailing = true;
    EXPECT_THROW(FightingUtils::SwitchState(F, _fighter, Disabled), base::InvalidOperationError);
    FightingUtils::SwitchState(F, _fighter, Dodge);
    EXPECT_EQ(StateOf(F, _fighter), Dodge);
}

TEST_F(StateMachineTest, PausesWhileFrozen) {
    // A second freeze changes the duration of the first one, counted from its start.
    const struct {
        // A freeze of 3 ends after 4 ticks. Shortening 10 to 3 after 5 ticks ends it on the next
        // one, the sixth, since 3 has already passed. Extending 3 to 10 after 1 tick ends it after
        // 11, not 12.
        FP First, Second;
        int After, Ends;  // in ticks
    } cases[] = {{3, 0, 0, 4}, {10, 3, 5, 6}, {3, 10, 1, 11}};
    for (const auto& [first, second, after, ends] : cases) {
        FreezeSystem::ApplyFreeze(F, _fighter, first);
        int ticks = 0;
        // Runs until the component is gone, so the next case begins with an unfrozen fighter.
        while (F.Has<FreezeComponent>(_fighter)) {
            if (second > 0 && ticks == after) FreezeSystem::ApplyFreeze(F, _fighter, second);
            _fight.Run();
            ++ticks;
        }
        EXPECT_EQ(ticks, ends);
    }
}

TEST(FreezeSystem, CanExcludeTheFightersOfATeamButNotTheirPets) {
    TestFight fight;
    Frame& f = fight.F;
    // The pet belongs to the team through TeamMember but is not one of its two fighters, so it
    // must freeze. Naming the main fighter as owner spares the bench fighter as well.
    const EntityRef pet = f.Create();
    f.Set(pet, TeamMember{1, fight.Team(1)});
    FreezeSystem::ApplyGlobalFreezeExceptOwnerFighters(f, 5, fight.Main(1));
    EXPECT_FALSE(f.Has<FreezeComponent>(fight.Main(1)));
    EXPECT_FALSE(f.Has<FreezeComponent>(fight.Bench(1)));
    EXPECT_TRUE(f.Has<FreezeComponent>(pet));
    EXPECT_TRUE(f.Has<FreezeComponent>(fight.Main(2)));
    FreezeSystem::ResetAll(f);
    EXPECT_EQ(f.Count<FreezeComponent>(), 0);
}

TEST(TeamUtils, PlacesTheFighterWhoTagsIn) {
    // The tag-in offset is -3 relative to the opponent and -0.5 relative to the partner.
    const struct {
        // The opponent stands at X = 1 and the partner at X = -1. An offset of -3 from the
        // opponent gives -2, and -0.5 from the partner gives -1.5, which is expected of the
        // defensive tag-in.
        const char* What;
        TagInType Type;
        FP EnemyY, EnemySpeed, EnemyDeceleration;  // the enemy is falling if it has a speed
        FP X, Y;
        FightingEntityState Entering, Leaving;
    } cases[] = {
        {"defensive", TagInType::Defensive, 0, 0, 0, -1.5_fp, 0, TagInDefensive, PreTagOut},
        {"offensive", TagInType::Offensive, 0, 0, 0, -2, 0, TagInIntroLoop, PreTagOut},
        {"enhanced", TagInType::Enhanced, 0, 0, 0, -2, 0, TagInIntroLoop, Idle},
        {"rising enemy", TagInType::Offensive, 2, 0, 0, -2, 1.3_fp, TagInIntroLoop, PreTagOut},
        {"falling enemy", TagInType::Offensive, 4, -2, -10, -2, 1.9175_fp, TagInIntroLoop,
         PreTagOut},
        {"low enemy", TagInType::Offensive, 1, -9, -10, -2, 0, TagInIntroLoop, PreTagOut},
    };
    for (const auto& each : cases) {
        TestFight fight;
        Frame& f = fight.F;
        auto& enemy = f.Get<MovementComponent>(fight.Main(2));
        // Sets the enemy's movement by hand. No tick runs before the tag-in, so OnMoveComplete
        // does not replace these values.
        enemy.IsAirborne = each.EnemyY > 0;
        enemy.IsFalling = each.EnemySpeed != 0;
        enemy.YSpeed = each.EnemySpeed;
        enemy.YDeceleration = each.EnemyDeceleration;
        f.Get<Transform3D>(fight.Main(2)).Position.Y = each.EnemyY;
        // Both entities are looked up beforehand, because Main(1) returns the other fighter once
        // the tag-in has succeeded.
        const EntityRef leaving = fight.Main(1);
        const EntityRef entering = fight.Bench(1);
        ASSERT_TRUE(TeamUtils::TagIn(f, fight.Team(1), each.Type, false));
        EXPECT_EQ(fight.Main(1), entering);
        // The leaving fighter is benched at once, even while its state is still PreTagOut.
        EXPECT_TRUE(f.Has<IsBenchedComponent>(leaving));
        const FPVector3 position = f.Get<Transform3D>(entering).Position;
        EXPECT_LT(Abs(position.X - each.X), 0.001_fp) << each.What;
        EXPECT_LT(Abs(position.Y - each.Y), 0.001_fp) << each.What;
        EXPECT_EQ(StateOf(f, entering), each.Entering) << each.What;
        EXPECT_EQ(StateOf(f, leaving), each.Leaving) << each.What;
        // An enhanced tag-in costs a longer cooldown, 12 instead of 8.
        EXPECT_EQ(Get(f, fight.Team(1), remaining_tag_team_cd),
                  each.Type == TagInType::Enhanced ? 12 : 8);
    }
}

// An energy of 100 suffices for the special and 90 does not. Freezing the bench fighter must
// change neither answer, so the check is repeated with the component added directly.
TEST(TeamUtils, OffersATagInSpecialDuringHitFreeze) {
    TestFight fight;
    Frame& f = fight.F;
    const EntityRef team = fight.Team(1);
    Variables(f).SetVariable(f, team, VariableConstants::combo_special_window, true);
    const std::pair<int, TagInSpecialState> cases[] = {{100, TagInSpecialState::Available},
                                                       {90, TagInSpecialState::Unavailable}};
    for (const auto& [energy, state] : cases) {
        Variables(f).SetVariable(f, team, VariableConstants::energy, FP(energy));
        EXPECT_EQ(TeamUtils::GetTagInSpecialState(f, team, 0), state) << energy;
        f.Add<FreezeComponent>(fight.Bench(1));
        EXPECT_EQ(TeamUtils::GetTagInSpecialState(f, team, 0), state) << energy << ", frozen";
        f.Remove<FreezeComponent>(fight.Bench(1));
    }
}

// Requested during startup, the special stays queued for a tick, and the team's variable says so.
// Once the phase is Recovery, the next tick starts it and empties the queue.
TEST(TeamUtils, DelaysATagInSpecialUntilTheAttackRecovers) {
    TestFight fight;
    Frame& f = fight.F;
    const EntityRef team = fight.Team(1);
    const auto phase = [&](AttackPhase value) {
        f.Get<FighterStateMachineComponent>(fight.Main(1)).Context.Context.Attack().Phase = value;
    };
    StartAttack(f, fight.Main(1), AttackType::Light, 0, AttackPhase::Startup);
    TeamUtils::TagInSpecial(f, team, 0);
    fight.Run();
    EXPECT_EQ(TeamUtils::GetTagInSpecialState(f, team, 0), TagInSpecialState::Queued);
    EXPECT_TRUE(Variables(f).GetBool(f, team, CODE_IsCombinationSpecialQueued));
    phase(AttackPhase::Recovery);
    fight.Run();
    EXPECT_EQ(TeamUtils::GetTagInSpecialState(f, team, 0), TagInSpecialState::Unavailable);
    // The assisting fighter is still Bench(1), as a special does not swap the roles. It is
    // expected 1.5 to the left of the opponent, with some tolerance for movement during the tick.
    const FP x = f.Get<Transform3D>(fight.Bench(1)).Position.X;
    EXPECT_LT(Abs(x - (f.Get<Transform3D>(fight.Main(2)).Position.X - 1.5_fp)), 0.1_fp);
}

}  // namespace
}  // namespace simulation
