/*
 * Sends hits and heals of 100 points through DamageCalculation and compares the results with
 * numbers worked out by hand. The tests set variables and attach modifiers on an attacker and a
 * defender in a bare simulation. `Hit` then chains the outgoing stage, the incoming stage and the
 * contributions with one shared tracker, and leaves the hit in `_hit` so that its flags can be
 * read. Variables stay set between the hits of a test, so later checks build on earlier ones.
 */
#include <gtest/gtest.h>

#include "simulation/fight/combat/DamageCalculation.h"
#include "simulation/model/EffectComponents.h"
#include "simulation/model/ScriptComponents.h"
#include "simulation/testing/TestSimulation.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {
namespace {

namespace Vars = VariableConstants;

constexpr char kContent[] = R"([
    {"class": "TagFilter", "path": "OnlyFire",
     "AllOfTags": {"Values": ["Lattix/DB/Strings/Tags/Tag_DamageType_Fire"]}},
    {"class": "VariableDef", "path": "ShareOfA", "Type": "FP"},
    {"class": "VariableDef", "path": "ShareOfB", "Type": "FP"}])";
const AssetRef<VariableDef> kShareOfA(AssetGuid::FromPath("ShareOfA"));
const AssetRef<VariableDef> kShareOfB(AssetGuid::FromPath("ShareOfB"));

class DamageTest : public testing::Test {
protected:
    DamageTest() {
        for (const EntityRef fighter : {_attacker, _defender})
            F.Add<CombatModOwnerComponent>(fighter);
    }

    void Set(EntityRef entity, AssetRef<VariableDef> variable, FP value) {
        Variables(F).SetVariable(F, entity, variable, value);
    }
    // The member pointer picks the owner's list that gets the modifier. The list only refers to
    // the new entity, so a test can keep the entity to see what becomes of the modifier.
    EntityRef AddMod(EntityRef owner, QListPtr<EntityRef> CombatModOwnerComponent::*list,
                     const CombatMod& mod) {
        const EntityRef entity = F.Create();
        F.Set(entity, CombatModComponent{mod});
        F.Resolve(F.Get<CombatModOwnerComponent>(owner).*list).Add(entity);
        return entity;
    }
    /// Returns the damage that a hit of 100 points finally deals.
    FP Hit(HitResultFlags flags = HitResultFlags::Hit, VariableArrayPtr tags = kNoElements) {
        // A fresh hit drops the flags that an earlier roll added.
        _hit = {.Attacker = _attacker, .Defender = _defender, .Damage = 100, .Flags = flags};
        DamageModifierTracker tracker;
        const FP outgoing =
            DamageCalculation::GetModifiedOutgoingDamage(F, _hit, tracker, tags, true, true);
        const FP damage =
            DamageCalculation::GetModifiedIncomingDamage(F, _hit, outgoing, tracker, tags, true);
        // Comes last because it reads what both stages left in the tracker. A modifier that has
        // just spent its last use still gets its share.
        DamageCalculation::CalculateDamageContributions(F, _hit, tags, tracker);
        return damage;
    }

    // The order of these members matters: `F` needs `_simulation`, and the entities need `F`.
    TestSimulation _simulation{kContent};
    Frame& F = _simulation.F;
    EntityRef _attacker = F.Create();
    EntityRef _defender = F.Create();
    HitResult _hit;
};

TEST_F(DamageTest, AppliesDefenseBlockAndParryWithoutHealing) {
    const AssetRef<VariableDef> defense(AssetGuid::FromPath("Lattix/DB/Strings/Variables/defense"));
    // Block and parry only count with their flags, so the second row stays at 50. In the last row
    // each stage halves the damage: 100, 50, 25, 12.5. At a defense of -100 the ratio 100 / (100 +
    // defense) would divide by zero; the expected 150 shows that negative defense follows another
    // rule.
    const struct {
        FP Defense, Block, Parry;
        HitResultFlags Flags;
        const char* Damage;
    } cases[] = {
        {0, 0, 0, HitResultFlags::Hit, "100"},
        {100, 100, 100, HitResultFlags::Hit, "50"},
        {-100, 0, 0, HitResultFlags::Hit, "150"},
        {100, 100, 200, HitResultFlags::Blocked, "25"},
        {100, 100, 200, HitResultFlags::Blocked | HitResultFlags::Parried, "12.5"},
    };
    for (const auto& each : cases) {
        Variables(F).SetVariableBase(F, _defender, defense, each.Defense);
        Set(_defender, Vars::block_defense, each.Block);
        Set(_defender, Vars::parry_proficiency, each.Parry);
        EXPECT_EQ(Hit(each.Flags).ToString(), each.Damage);
    }
    // The defense of the last row still halves the hit to 50, so the flat -500 would push it far
    // below zero.
    AddMod(_defender, &CombatModOwnerComponent::IncomingDamageMods,
           {.MultiplicativeScaleAmount = 1, .FlatBonusAmount = -500, .RemainingUses = -1});
    EXPECT_EQ(Hit(), 0);
}

TEST_F(DamageTest, RollsForCriticalAndGlancingHits) {
    // A rate of -1 rules an outcome out and 100 makes it certain. If both rolls succeed on a plain
    // hit, they cancel out and no flag is added. A blocked hit can't become critical and takes one
    // draw instead of two.
    const struct {
        FP CritRate, GlancingRate;
        HitResultFlags Flags, Added;
        FP Damage;
        int Draws;
    } cases[] = {
        {100, -1, HitResultFlags::Hit, HitResultFlags::Crit, 200, 2},
        {100, 100, HitResultFlags::Hit, HitResultFlags::None, 100, 2},
        {-1, 100, HitResultFlags::Hit, HitResultFlags::Glancing, 100, 2},
        {100, -1, HitResultFlags::Blocked, HitResultFlags::None, 100, 1},
        {100, 100, HitResultFlags::Blocked, HitResultFlags::Glancing, 100, 1},
    };
    for (const auto& each : cases) {
        Set(_attacker, Vars::crit_rate, each.CritRate);
        Set(_defender, Vars::Stat_GlancingRate, each.GlancingRate);
        // A copy of the generator, advanced by hand, shows that exactly the expected number of
        // draws was made.
        RngSession expected = F.RngSession();
        for (int i = 0; i < each.Draws; ++i) expected.NextUInt32();
        EXPECT_EQ(Hit(each.Flags), each.Damage);
        EXPECT_EQ(_hit.Flags, each.Flags | each.Added);
        EXPECT_EQ(F.RngSession().State, expected.State);
    }
    Set(_attacker, Vars::crit_rate, 100);
    Set(_defender, Vars::Stat_GlancingRate, -1);
    // Critical damage of 150 against a critical defense of 100 gives 1.5 times the hit. A defense
    // of 500 takes the bonus away, but the damage doesn't fall below the plain 100.
    Set(_attacker, Vars::crit_damage, 150);
    Set(_defender, Vars::crit_defense, 100);
    EXPECT_EQ(Hit(), 150);
    Set(_defender, Vars::crit_defense, 500);
    EXPECT_EQ(Hit(), 100);
}

TEST_F(DamageTest, CombinesModifiersAndReportsTheirShares) {
    Set(_attacker, Vars::crit_rate, -1);
    Set(_defender, Vars::Stat_GlancingRate, -1);
    constexpr auto kOutgoing = &CombatModOwnerComponent::OutgoingDamageMods;
    const EntityRef once = AddMod(_attacker, kOutgoing,
                                  {.AdditiveScaleAmount = 0.5_fp,
                                   .MultiplicativeScaleAmount = 2,
                                   .RemainingUses = 1,
                                   .ContributionVar = kShareOfA});
    AddMod(_attacker, kOutgoing,
           {.MultiplicativeScaleAmount = 1.5_fp,
            .FlatBonusAmount = 10,
            .RemainingUses = -1,
            .ContributionVar = kShareOfB,
            .TagFilter = AssetRef<TagFilter>(AssetGuid::FromPath("OnlyFire"))});
    const VariableArrayPtr fire =
        SerializedTagArray{
            {AssetRef<Tag>(AssetGuid::FromPath("Lattix/DB/Strings/Tags/Tag_DamageType_Fire"))}}
            .Load(F, _attacker);

    EXPECT_EQ(Hit(HitResultFlags::Hit, fire), 100 * 2 * 1.5_fp * 1.5_fp + 10);
    // A share is what the result would lose without that modifier. The shares add up to the full
    // 460 only because of the numbers chosen: 3 * 1.5 happens to equal 3 + 1.5.
    EXPECT_EQ(Variables(F).GetFloat(F, _attacker, kShareOfA), 300);  // 450 - 150
    EXPECT_EQ(Variables(F).GetFloat(F, _attacker, kShareOfB), 160);  // 450 - 300 + 10
    EXPECT_TRUE(F.Has<UnspawnComponent>(once));

    // The first modifier is used up, and the second one only applies to fire.
    EXPECT_EQ(Hit(), 100);
    // Shares are written anew on each hit, so the share of a modifier that no longer applies falls
    // back to 0.
    EXPECT_EQ(Variables(F).GetFloat(F, _attacker, kShareOfB), 0);
}

TEST_F(DamageTest, HealingUsesTheTargetsRegeneration) {
    AddMod(_attacker, &CombatModOwnerComponent::OutgoingHealMods,
           {.AdditiveScaleAmount = 1, .MultiplicativeScaleAmount = 1, .RemainingUses = -1});
    AddMod(_defender, &CombatModOwnerComponent::IncomingHealMods,
           {.MultiplicativeScaleAmount = 1, .FlatBonusAmount = 5, .RemainingUses = -1});
    // The percentage scales 100 * (1 + 1) = 200, and the flat 5 is added after that, so it remains
    // even at 0 percent.
    for (const auto& [percentage, healed] : {std::pair<FP, FP>{100, 205}, {50, 105}, {0, 5}}) {
        Set(_defender, Vars::health_regen_modifier, percentage);
        DamageModifierTracker tracker;
        EXPECT_EQ(DamageCalculation::GetModifiedHeal(F, _defender, _attacker, 100, kNoElements,
                                                     tracker, true),
                  healed);
    }
}

}  // namespace
}  // namespace simulation
