/*
 * Checks damage, healing, deaths, energy and white health in a fight between two teams, each with
 * a main and a benched fighter. Most tests set a few variables, deal damage through `Hurt` and
 * then read variables, components or the world state. The systems under test are called directly,
 * so a test decides when a buffered death or a step of decay is handled; only one test lets whole
 * ticks run. The tables start a new fight for each row, so that deaths don't carry over.
 */
#include "simulation/fight/combat/Health.h"

#include <gtest/gtest.h>

#include "simulation/fight/combat/CombatInfo.h"
#include "simulation/fight/effects/HitEventEffectData.h"
#include "simulation/fight/fighters/FightingUtils.h"
#include "simulation/fight/fighters/RoundResultUtils.h"
#include "simulation/fight/fighters/WorldStateMachine.h"
#include "simulation/fight/fighters/WorldStates.h"
#include "simulation/model/Events.h"
#include "simulation/model/NodeComponents.h"
#include "simulation/testing/TestSimulation.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {
namespace {

namespace Vars = VariableConstants;

struct HealthFight : TestFight {
    using TestFight::TestFight;
    EntityRef Left = Main(1);
    EntityRef Right = Main(2);

    void Set(EntityRef entity, AssetRef<VariableDef> variable, const TrovVariable& value) {
        Variables(F).SetVariable(F, entity, variable, value);
    }
    FP Get(EntityRef entity, AssetRef<VariableDef> variable) {
        return Variables(F).GetFloat(F, entity, variable);
    }
    /// Deals damage without critical hits and returns the damage that was dealt.
    FP Hurt(EntityRef fighter, FP damage) {
        // Each main fighter is hit by the other one. For a benched fighter the attacker is
        // `Right`, whatever the team.
        HitResult hit{.Attacker = fighter == Right ? Left : Right,
                      .Defender = fighter,
                      .AttackType = AttackType::Light,
                      .Damage = damage,
                      .Flags = HitResultFlags::Hit};
        return FighterVariableUtils::Damage(F, fighter, hit, false).Final;
    }
    WorldStateType World() const { return WorldStateMachine::GetWorldState(F); }
};

TEST(FighterVariableUtils, DamageKeepsTheMinimumHealth) {
    // The maximum health is 1000, so 0.1 keeps 100. The last row shows that damage isn't cut to
    // the health that was left: 450 is reported for a loss of 100.
    const struct {
        FP Health, Indestructible, Damage, Done, Left;
    } cases[] = {
        {500, 0, 450, 450, 50},
        {500, 0.1_fp, 450, 400, 100},
        {100, 0.1_fp, 450, 0, 100},
        {100, 0, 450, 450, 0},
    };
    for (const auto& each : cases) {
        HealthFight fight;
        fight.Set(fight.Right, Vars::hp, each.Health);
        fight.Set(fight.Right, Vars::indestructible, each.Indestructible);
        // The factor 0.1 has no exact binary form, hence the tolerance.
        EXPECT_NEAR(fight.Hurt(fight.Right, each.Damage).ToDouble(), each.Done.ToDouble(), 0.02);
        EXPECT_NEAR(fight.Get(fight.Right, Vars::hp).ToDouble(), each.Left.ToDouble(), 0.02);
        EXPECT_EQ(fight.F.Has<BufferedDeathComponent>(fight.Right), each.Left == 0);
    }
}

TEST(FighterVariableUtils, LimitsHealingToWhiteHealthUnlessItIsTrueHealing) {
    // All rows start from 500 health and 20 white health. Normal healing stops at 20, while true
    // healing goes up to the maximum of 1000 and leaves the white health alone.
    const struct {
        bool IsTrue;
        FP Amount, Health, White;
    } cases[] = {
        {false, 50, 520, 0}, {false, 10, 510, 10}, {true, 50, 550, 20}, {true, 900, 1000, 20}};
    for (const auto& each : cases) {
        HealthFight fight;
        // At 100 percent the healing isn't scaled, so the amounts in the table arrive unchanged.
        fight.Set(fight.Left, Vars::health_regen_modifier, FP(100));
        fight.Set(fight.Left, Vars::hp, FP(500));
        fight.Set(fight.Left, Vars::Resource_WhiteHealth, FP(20));
        FighterVariableUtils::Heal(fight.F, fight.Left, fight.Left, each.Amount, each.IsTrue,
                                   false);
        EXPECT_EQ(fight.Get(fight.Left, Vars::hp), each.Health);
        EXPECT_EQ(fight.Get(fight.Left, Vars::Resource_WhiteHealth), each.White);
    }
}

TEST(FighterVariableUtils, HasNoEffectOnDyingFightersAndAfterTheRound) {
    HealthFight fight;
    fight.Hurt(fight.Right, 5000);
    // No system has run yet, so the death is only buffered, but that is enough to refuse even true
    // healing.
    FighterVariableUtils::Heal(fight.F, fight.Right, fight.Right, 50, true, false);
    EXPECT_EQ(fight.Get(fight.Right, Vars::hp), 0);
    EXPECT_EQ(fight.Hurt(fight.Right, 10), 10) << "the damage is still reported";
    RoundResultUtils::Win(fight.F, fight.Team(1));
    // After the round `Damage` returns an empty breakdown, unlike for the dying fighter above.
    EXPECT_EQ(fight.Hurt(fight.Left, 10), 0);
    EXPECT_EQ(fight.Get(fight.Left, Vars::hp), 1000);
}

TEST(BufferedDeathSystem, DelaysADeathWhileItIsBuffered) {
    HealthFight fight;
    Frame& f = fight.F;
    fight.Set(fight.Right, Vars::buffer_death, true);
    fight.Hurt(fight.Right, 5000);
    // Whole ticks run here, so the systems get several chances to complete the death and must put
    // it off each time.
    fight.Run(3);
    EXPECT_FALSE(FightingUtils::IsDead(f, fight.Right));
    EXPECT_EQ(fight.World(), WorldStateType::Fight);
    fight.Set(fight.Right, Vars::buffer_death, false);
    BufferedDeathSystem().Update(f);
    EXPECT_TRUE(FightingUtils::IsDead(f, fight.Right));
    EXPECT_TRUE(f.Has<IsDeadComponent>(fight.Right));
    // Comes from `Damage`, which set it when the health ran out, and not from the system.
    EXPECT_EQ(f.Get<KilledByAttackComponent>(fight.Right).AttackType, AttackType::Light);
}

TEST(BufferedDeathSystem, StartsTheKnockoutOfTheRightTeams) {
    // The death of a benched fighter alone doesn't stop the fight. Two dead mains are a knockout
    // but neither game over nor double, because each team still has its benched fighter.
    const struct {
        const char* Dead;  // the dead main (m) and bench (b) fighters of teams 1 and 2
        WorldStateType World;
        bool IsGameOver = false, IsDouble = false;
    } cases[] = {
        {"m2", WorldStateType::KO},
        {"b2", WorldStateType::Fight},
        {"m2 b2", WorldStateType::KO, true},
        {"m1 m2", WorldStateType::KO},
        {"m1 b1 m2 b2", WorldStateType::KO, true, true},
    };
    for (const auto& each : cases) {
        HealthFight fight;
        // Each entry is a letter and a digit. `at[2]` is either the space before the next entry,
        // which is skipped as well, or the terminator, where a step of 2 ends the loop.
        for (const char* at = each.Dead; *at; at += at[2] ? 3 : 2) {
            const int team = at[1] - '0';
            fight.Hurt(*at == 'm' ? fight.Main(team) : fight.Bench(team), 5000);
        }
        // A single update handles all deaths together, which is what makes a double knockout
        // possible.
        BufferedDeathSystem().Update(fight.F);
        EXPECT_EQ(fight.World(), each.World) << each.Dead;
        const auto* knockOut = fight.F.TryGetSingleton<WorldStateKOContextComponent>();
        ASSERT_EQ(knockOut != nullptr, each.World == WorldStateType::KO) << each.Dead;
        // Rows without a knockout have no context to look at.
        if (!knockOut) continue;
        EXPECT_EQ(knockOut->GameOver, each.IsGameOver) << each.Dead;
        EXPECT_EQ(knockOut->DoubleKO, each.IsDouble) << each.Dead;
    }
}

TEST(EnergySystem, GivesEnergyToBothSidesOfAHit) {
    constexpr char kHalfHit[] = R"([{"class": "HitEventEffectData", "path": "Half",
                                     "DamagePercent": 0.5}])";
    // Each call builds a new fight, so the energy read at the end is the gain from this one hit.
    const auto energies = [&](HitResultFlags flags) {
        HealthFight fight({}, kHalfHit);
        fight.Set(fight.Left, Vars::energy_gain_modifier, FP(50));
        fight.Set(fight.Right, Vars::energy_gain_modifier, FP(200));
        HitResult hit{.Attacker = fight.Left,
                      .Defender = fight.Right,
                      .AttackerTeam = fight.Team(1),
                      .DefenderTeam = fight.Team(2),
                      .AttackType = AttackType::Light,
                      .Flags = flags};
        hit.HitData.OriginalStaticData = AssetRef<HitEventEffectData>(AssetGuid::FromPath("Half"));
        EnergySystem().OnHitResult(fight.F, hit, {});
        const FP left = fight.Get(fight.Team(1), Vars::energy);
        const FP right = fight.Get(fight.Team(2), Vars::energy);
        return left.ToString() + " " + right.ToString();
    };
    // A light hit gives 4 and 2 energy, a blocked one 1 and 1.
    EXPECT_EQ(energies(HitResultFlags::Hit), "1 2");
    // The attacker gets 0.5 * (0.5 * 1) = 0.25 and the defender 2 * (0.5 * 1) = 1.
    EXPECT_EQ(energies(HitResultFlags::Hit | HitResultFlags::Blocked), "0.25 1");
    EXPECT_EQ(energies(HitResultFlags::Missed), "0 0");
}

TEST(WhiteHealthSystem, GrowsWithDamageAndFades) {
    HealthFight fight;
    Frame& f = fight.F;
    fight.Set(fight.Right, Vars::Stat_WhiteHealth_MaxPct, 0.1_fp);
    fight.Set(fight.Right, Vars::Stat_WhiteHealth_DecayRate, FP(60));
    fight.Set(fight.Right, Vars::Stat_WhiteHealth_DecayPause, 0.05_fp);  // three ticks
    // No node is active yet, so this hit must not create white health.
    fight.Hurt(fight.Right, 100);
    EXPECT_EQ(fight.Get(fight.Right, Vars::Resource_WhiteHealth), 0);
    f.Set(f.Create(),
          ActiveWhiteHealthGainStateNodeComponent{.Target = fight.Right, .Multiplier = 0.5_fp});
    std::string white;
    // White health is read before each update. 100 damage gives 50; 400 would add 200, but the
    // limit is 0.1 * 1000 = 100. The second hit restarts the pause, which runs out in the third
    // update after it. That update already takes off 1, so the fifth reading is 99.
    for (const FP damage : {100, 400, 0, 0, 0, 0}) {
        if (damage > 0) fight.Hurt(fight.Right, damage);
        white +=
            std::to_string(RoundToInt(fight.Get(fight.Right, Vars::Resource_WhiteHealth))) + " ";
        WhiteHealthSystem().Update(f);
    }
    EXPECT_EQ(white, "50 100 100 100 99 98 ");
    std::string told;  // what the event's subscribers received
    // The events of the whole test are still here. Updates during the pause write nothing and so
    // send nothing, and the final 97 comes from the last update, which follows the last reading.
    for (const auto& event : f.Context().Events) {
        const auto* const change = dynamic_cast<const EventResourceChanged*>(event.get());
        if (!change || change->Variable != Vars::Resource_WhiteHealth) continue;
        told += std::to_string(RoundToInt(change->Value)) + " ";
    }
    EXPECT_EQ(told, "50 100 99 98 97 ");
}

TEST(CombatInfo, ChoosesTheTuningOfSpecialMovesByTheirCost) {
    // The callback picks the special move in the player's setup, from which the fight is then
    // created.
    TestFight fight([](RuntimePlayer& player) {
        player.MainCharacter.Special1.SpecialAttackId = AssetRef<SpecialAttack>(
            AssetGuid::FromPath("Lattix/DB/Fighters/Aska/Specials/Undertow"));
    });
    Frame& f = fight.F;
    const EntityRef fighter = fight.Main(1);
    EXPECT_EQ(CombatInfo::GetTuningAttackIndex(f, fighter, AttackType::Special, 0), 1);
    EXPECT_EQ(CombatInfo::GetTuningAttackIndex(f, fighter, AttackType::Light, 0), 0);
    // Indices 0 and 1 give the same damage, because the cost of a special move decides and not the
    // index that is passed.
    const FP byCost = CombatInfo::GetHitDamage(f, fighter, AttackType::Special, 0, {});
    EXPECT_EQ(byCost, CombatInfo::GetHitDamage(f, fighter, AttackType::Special, 1, {}));
    f.Get<SpecialsComponent>(fighter).Special1DamagePercent = 1;
    EXPECT_LT(CombatInfo::GetHitDamage(f, fighter, AttackType::Special, 0, {}), byCost);
    // An attack index that light attacks don't have gives no damage.
    EXPECT_EQ(CombatInfo::GetHitDamage(f, fighter, AttackType::Light, 9, {}), 0);
}

}  // namespace
}  // namespace simulation
