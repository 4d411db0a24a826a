/*
 * Tests the way from pressed buttons to fighter actions. Buttons become an intent on the team
 * entity, a buffer holds a press that can't be used yet, the intent becomes an action slot, and
 * overrides and clash resolution then change the slot before it is carried out. The tests put the
 * components that a step reads on the entities by hand and run that step alone, so no test relies
 * on the system before it. Where a table shares one fight, each case overwrites or removes what
 * the previous one left.
 */
#include <gtest/gtest.h>

#include "simulation/fight/combat/ActionSystems.h"
#include "simulation/fight/combat/InputSystems.h"
#include "simulation/fight/combat/IntentSystem.h"
#include "simulation/fight/fighters/FightingUtils.h"
#include "simulation/fight/fighters/FreezeSystem.h"
#include "simulation/fight/fighters/WorldStateMachine.h"
#include "simulation/fight/fighters/WorldStates.h"
#include "simulation/model/Events.h"
#include "simulation/model/MovementComponents.h"
#include "simulation/testing/TestSimulation.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {
namespace {

namespace Vars = VariableConstants;

TEST(InputSystem, CombinesButtonsIntoOneIntent) {
    using enum InputButtons;
    // Each combined case adds a button that beats the one before it, so the table fixes the whole
    // order of precedence. From weakest to strongest it is LightAttack, Throw, MediumAttack,
    // Launcher, Block, Dodge, ChargeUpAction.
    const std::pair<InputButtons, IntentType> cases[] = {
        {None, IntentType::None},
        {LightAttack, IntentType::LightAttack},
        {LightAttack | Throw, IntentType::Throw},
        {LightAttack | Throw | MediumAttack, IntentType::MediumAttack},
        {MediumAttack | Launcher, IntentType::Launcher},
        {Launcher | Block, IntentType::Block},
        {Block | Dodge, IntentType::Dodge},
        {Dodge | ChargeUpAction, IntentType::ChargeUpActionCharge},
    };
    TestFight fight;
    Frame& f = fight.F;
    const EntityRef team = fight.Team(1);
    for (const auto& [buttons, intent] : cases) {
        // The input at index 0 drives the team that Team(1) returns, which is where the intent is
        // expected.
        f.Globals().input[0].Update(f.Number(), buttons);
        InputSystem().Update(f);
        EXPECT_EQ(f.Get<IntentTempComponent>(team).Intent, intent) << static_cast<int>(buttons);
        // Without the removal, the next case would start with this case's intent still in place.
        f.Remove<IntentTempComponent>(team);
    }
}

TEST(InputBufferSystem, BuffersAPressForTenTicks) {
    using enum IntentType;
    // Age is the number of frames since the press: at 10 a buffered LightAttack is still used, at
    // 11 it is dropped and the buffer removed. Against a current intent the stronger one wins, so
    // Special replaces LightAttack, but LightAttack doesn't replace MediumAttack. Block isn't held
    // even at age 0.
    const struct {
        IntentType Buffered, Current;
        int Age;
        IntentType Result;
        bool IsKept;
        int32_t Priority = IntentSystem::kPlayerPriority;
    } cases[] = {
        {LightAttack, None, 10, LightAttack, true},
        {LightAttack, None, 11, None, false},
        {Special, LightAttack, 5, Special, true},
        {LightAttack, MediumAttack, 5, MediumAttack, true},
        {LightAttack, None, 5, None, true, 100},  // a script's intent takes precedence
        {Block, None, 0, None, false},
    };
    TestFight fight;
    Frame& f = fight.F;
    const EntityRef team = fight.Team(1);
    for (const auto& each : cases) {
        // Dating the press back from the current frame gives it an age without having to run the
        // fight.
        f.Set(team, InputBuffer{.Frame = f.Number() - each.Age, .BufferedIntent = each.Buffered});
        f.Set(team, IntentTempComponent{each.Current, -1, each.Priority});
        // A temporary can't bind to a System&, so the system is created on the heap. It lives
        // until the end of this statement.
        static_cast<System&>(*std::make_unique<InputBufferSystem>()).Update(f);
        EXPECT_EQ(f.Get<IntentTempComponent>(team).Intent, each.Result);
        EXPECT_EQ(f.Has<InputBuffer>(team), each.IsKept);
    }
}

TEST(InputBufferSystem, ReportsACoolingDownTagInWhenItsBufferExpires) {
    using enum ActionFailedReason;
    TestFight fight;
    Frame& f = fight.F;
    const EntityRef team = fight.Team(1);
    // An event is expected when both conditions hold: the press has outlived its ten ticks, and it
    // failed because of the cooldown. At age 10 it may still succeed, and a press that failed
    // because of a stun expires silently.
    for (const auto& [reason, age, isShown] : {std::tuple(TagInsCoolingDown, 11, true),
                                               {TagInsCoolingDown, 10, false},
                                               {IsStunned, 11, false}}) {
        // The fight is shared by the cases, so an event left from earlier would make the check
        // below pass or fail for the wrong reason.
        f.Context().Events.clear();
        f.Set(team, InputBuffer{.Frame = f.Number() - age,
                                .BufferedIntent = IntentType::TagIn,
                                .BufferedFailReason = static_cast<int32_t>(reason)});
        f.Add<IntentTempComponent>(team);
        static_cast<System&>(*std::make_unique<InputBufferSystem>()).Update(f);
        EXPECT_EQ(!f.Context().Events.empty(), isShown);
    }
}

TEST(IntentSystem, UsesTheIntentWithTheHighestPriority) {
    TestFight fight;
    Frame& f = fight.F;
    const EntityRef team = fight.Team(1);
    std::string intents;
    // A lower number outranks a higher one, and a tie goes to the later claim. Dodge at 60 can't
    // displace Block at 50, Throw at 50 does, and LightAttack at 1 displaces Throw.
    const std::pair<IntentType, int32_t> claims[] = {{IntentType::Block, 50},
                                                     {IntentType::Dodge, 60},
                                                     {IntentType::Throw, 50},
                                                     {IntentType::LightAttack, 1}};
    for (const auto& [intent, priority] : claims) {
        IntentSystem::SetIntent(f, team, intent, -1, priority);
        // The holder is noted after every claim, so the one comparison below checks the whole
        // sequence and not just the final winner.
        intents += base::TextOf(f.Get<IntentTempComponent>(team).Intent) + " ";
    }
    EXPECT_EQ(intents, "Block Block Throw LightAttack ");
}

// Each situation is a function and not a prepared fight, because every case builds its own fight
// and changes it just before the system runs.
TEST(IntentSystem, ConvertsIntentsIntoAvailableActions) {
    using Change = std::function<void(Frame&, TestFight&)>;
    const Change nothing = [](Frame&, TestFight&) {};
    const auto flag = [](AssetRef<VariableDef> variable) {
        // The variable is captured by copy, since the returned function is called after this
        // helper has returned.
        return Change([variable](Frame& f, TestFight& fight) {
            Variables(f).SetVariable(f, fight.Main(1), variable, true);
        });
    };
    const Change inTheAir = [](Frame& f, TestFight& fight) {
        f.Get<MovementComponent>(fight.Main(1)).IsAirborne = true;
        f.Get<GravityMovementComponent>(fight.Main(1)).IsFloating = true;
    };
    const Change energy = [](Frame& f, TestFight& fight) {
        Variables(f).SetVariable(f, fight.Team(1), Vars::energy, FP(100));
    };
    const Change frozen = [](Frame& f, TestFight& fight) {
        FreezeSystem::ApplyFreeze(f, fight.Main(1), 5);
    };
    const Change frozenWithEnergy = [&](Frame& f, TestFight& fight) {
        energy(f, fight);
        frozen(f, fight);
    };
    const Change frozenWhileCharging = [&](Frame& f, TestFight& fight) {
        // The state is set before the freeze, so the fighter is frozen in the middle of charging.
        // The release must still get through then, while a Special during a freeze has to wait.
        f.Get<FighterStateMachineComponent>(fight.Main(1)).State = FightingEntityState::AttackIdle;
        frozen(f, fight);
    };
    // The member pointer selects the attack index to set, which places the fighter at a given
    // point of an attack string.
    const auto inString = [](int32_t FighterComponent::*index, int32_t value) {
        return Change([=](Frame& f, TestFight& fight) {
            f.Get<FighterComponent>(fight.Main(1)).*index = value;
        });
    };
    const Change filtered = [](Frame& f, TestFight& fight) {
        // A set bit blocks its intent: the filtered LightAttack yields no action and isn't kept
        // for later.
        f.Add<FilterIntentComponent>(fight.Team(1))
            .Filter.Set(static_cast<int>(IntentType::LightAttack));
    };
    const Change matchOver = [](Frame& f, TestFight&) {
        WorldStateMachine::SwitchState(f, WorldStateType::PostFight);
    };

    // Unblock is the expected slot when a fighter gets no usable intent, None when a freeze, a
    // filter or the end of the match holds it back. Light attacks run from index 0 to 3 and wrap:
    // after 2 comes 3, after 3 comes 0. MediumAttack dashes from neutral but continues a string as
    // attack 1 after light attack 0. The buffer survives where the press may work later, such as a
    // Special without energy.
    const struct {
        Change Situation;
        IntentType Intent;
        ActionSlot Action;
        bool IsBufferKept = false;
    } cases[] = {
        {nothing, IntentType::None, {ActionType::Unblock}},
        {frozen, IntentType::None, {ActionType::None}, true},
        {nothing, IntentType::LightAttack, {ActionType::LightAttack, 0}},
        {inString(&FighterComponent::LightAttackIndex, 2),
         IntentType::LightAttack,
         {ActionType::LightAttack, 3}},
        {inString(&FighterComponent::LightAttackIndex, 3),
         IntentType::LightAttack,
         {ActionType::LightAttack, 0}},
        {nothing, IntentType::MediumAttack, {ActionType::Dash}},
        {inString(&FighterComponent::LightAttackIndex, 0),
         IntentType::MediumAttack,
         {ActionType::MediumAttack, 1}},
        {inTheAir, IntentType::MediumAttack, {ActionType::AirLightAttack, 0}},
        {inTheAir, IntentType::Block, {ActionType::Unblock}, true},
        {nothing, IntentType::Launcher, {ActionType::Launcher}},
        {nothing, IntentType::Throw, {ActionType::Throw}},
        {nothing, IntentType::Special, {ActionType::Unblock}, true},
        {energy, IntentType::Special, {ActionType::Special, 0}},
        {frozenWithEnergy, IntentType::Special, {ActionType::None}, true},
        {nothing, IntentType::ChargeUpAction, {ActionType::ChargeUpAction}},
        {nothing, IntentType::ChargeUpActionRelease, {ActionType::Unblock}},
        {frozenWhileCharging,
         IntentType::ChargeUpActionRelease,
         {ActionType::ChargeUpActionRelease}},
        {flag(Vars::hit_stun), IntentType::LightAttack, {ActionType::Unblock}, true},
        {filtered, IntentType::LightAttack, {ActionType::None}},
        {matchOver, IntentType::LightAttack, {ActionType::None}, true},
    };
    for (const auto& each : cases) {
        // A new fight for each case keeps a freeze, energy or the finished match from leaking into
        // the next one. The player needs a special attack in the first slot for the Special cases
        // to resolve to index 0.
        TestFight fight([](RuntimePlayer& player) {
            player.MainCharacter.Special1.SpecialAttackId = AssetRef<SpecialAttack>(
                AssetGuid::FromPath("Lattix/DB/Fighters/Aska/Specials/RisingTide"));
        });
        Frame& f = fight.F;
        const EntityRef team = fight.Team(1);
        each.Situation(f, fight);
        // The buffer is there so that the check below can tell whether the system used up the
        // press or left it.
        f.Add<InputBuffer>(team);
        IntentSystem::SetIntent(f, team, each.Intent, 0, IntentSystem::kPlayerPriority);
        static_cast<System&>(*std::make_unique<IntentSystem>()).Update(f);
        const ActionSlot slot = f.Get<ActionsTempComponent>(team).Slot;
        EXPECT_EQ(base::TextOf(slot), base::TextOf(each.Action)) << static_cast<int>(each.Intent);
        EXPECT_EQ(f.Has<InputBuffer>(team), each.IsBufferKept) << static_cast<int>(each.Intent);
    }
}

TEST(ActionsProcessorSystem, AnEnhancedTagInSendsThePartnerToTheBench) {
    TestFight fight;
    Frame& f = fight.F;
    // The fighter is remembered before the update, because Main(1) may return the partner
    // afterwards.
    const EntityRef leaving = fight.Main(1);
    f.Set(fight.Team(1), ActionsTempComponent{{ActionType::EnhancedTagIn}});
    static_cast<System&>(*std::make_unique<ActionsProcessorSystem>()).Update(f);
    // The roles are swapped within the update itself, but the leaving fighter's state reaches
    // Bench only while the fight runs on.
    EXPECT_EQ(fight.Bench(1), leaving);
    fight.Run(30);
    EXPECT_EQ(FightingUtils::GetState(f, leaving), FightingEntityState::Bench);
}

TEST(ActionsOverrideSystem, PrefersOverridesOfTheExactSlot) {
    TestFight fight;
    Frame& f = fight.F;
    const EntityRef fighter = fight.Main(1);
    using enum ActionType;
    // An override without an index applies to every MediumAttack, and the one for index 1 takes
    // precedence over it there.
    ActionsOverrideSystem::OverrideAction(f, fighter, MediumAttack, {AltAttack, 5});
    ActionsOverrideSystem::OverrideAction(f, fighter, ActionSlot{MediumAttack, 1}, {AltAttack, 7});
    // The component is read again on each call, so the last check sees the effect of ClearAction.
    const auto replace = [&](ActionSlot slot) {
        return ActionsOverrideSystem::GetOverride(f, f.Get<ActionsOverrideComponent>(fighter),
                                                  slot);
    };
    EXPECT_EQ(replace({MediumAttack, 0}), (ActionSlot{AltAttack, 5}));
    EXPECT_EQ(replace({MediumAttack, 1}), (ActionSlot{AltAttack, 7}));
    EXPECT_EQ(replace({LightAttack, 1}), (ActionSlot{LightAttack, 1}));
    ActionsOverrideSystem::ClearAction(f, fighter, ActionSlot{MediumAttack, 1});
    // Clearing the exact override uncovers the general one, so index 1 falls back to 5 and not to
    // the plain MediumAttack.
    EXPECT_EQ(replace({MediumAttack, 1}), (ActionSlot{AltAttack, 5}));
}

TEST(ActionsClashResolutionSystem, AllowsOnlyOneSpecialMoveToStart) {
    using enum ActionType;
    // Two special moves of the same rank are settled by a random draw, while Special against TagIn
    // has a fixed outcome and must not draw. Pairs with at most one special move both stay.
    const struct {
        ActionType Left, Right;
        int Remaining;
        bool IsDrawn;
    } cases[] = {
        {Special, LightAttack, 2, false}, {Special, TagIn, 1, false},
        {Special, AirSpecial, 1, true},   {TagIn, EnhancedTagIn, 1, true},
        {Block, Dodge, 2, false},
    };
    TestFight fight;
    Frame& f = fight.F;
    for (const auto& each : cases) {
        f.Set(fight.Team(1), ActionsTempComponent{{each.Left}});
        f.Set(fight.Team(2), ActionsTempComponent{{each.Right}});
        // Comparing the generator's state before and after reveals a draw. An unneeded one would
        // shift all later random results of the fight.
        const uint64_t random = f.RngSession().State;
        ActionsClashResolutionSystem().Update(f);
        int remaining = 0;
        for (auto [entity, actions] : f.Filter<ActionsTempComponent>()) {
            remaining += actions.Slot.Action != None;
        }
        EXPECT_EQ(remaining, each.Remaining);
        EXPECT_EQ(f.RngSession().State != random, each.IsDrawn);
    }
}

}  // namespace
}  // namespace simulation
