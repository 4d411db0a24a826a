/*
 * Checks the combat log from both sides: which signals leave a record, and which records are
 * refused. Some records come from handlers called directly, others from effects that the
 * simulation adds and expires itself. Take turns the waiting events into text and clears them, so
 * each expectation covers just what happened since the previous Take. Numbers are compared as
 * text; entity and asset references are not, apart from the type check in Send.
 */
#include <gtest/gtest.h>

#include "base/Exception.h"
#include "simulation/core/Events.h"
#include "simulation/fight/effects/EffectsService.h"
#include "simulation/fight/effects/StatusEffects.h"
#include "simulation/fight/effects/VariableEffects.h"
#include "simulation/fight/statistics/CombatLog.h"
#include "simulation/model/HitComponents.h"
#include "simulation/scripts/runtime/TrovGraph.h"
#include "simulation/testing/TestSimulation.h"
#include "simulation/variables/VariableArray.h"

namespace simulation {
namespace {

struct LoggedFight : TestSimulation {
    /// Returns the records since the last call, with their numeric values.
    std::string Take() {
        std::string text;
        for (const auto& event : F.Context().Events) {
            const auto* record = dynamic_cast<const EventCombatLog*>(event.get());
            if (!record) continue;
            text += base::TextOf(record->EventType);
            for (const CombatLogDataKey key :
                 CombatLogEventSchema::GetSchemaForType(record->EventType).Args) {
                if (CombatLogEventSchema::TypeForKey(key) != VariableType::FP) continue;
                text += " " + base::TextOf(key) + "=" + record->GetFP(key).ToString();
            }
            int tags = 0;
            // Unused slots hold empty references, so this counts the tags that were really copied.
            for (const AssetRef<Tag> tag : record->Data.Tags) tags += static_cast<bool>(tag);
            text += " tags=" + std::to_string(tags) + "\n";
        }
        // Drops events of other types as well.
        F.Context().Events.clear();
        return text;
    }
};

TEST(CombatLog, RecordsHitsDamageAndAttacks) {
    LoggedFight fight;
    Frame& f = fight.F;
    CombatLogSystem system;
    fight.Take();

    HitResult hit{.Attacker = f.Create(), .AttackSource = f.Create(), .Defender = f.Create()};
    hit.Damage = 30;
    // The log prints flags as one number: 1032 is 1024 + 8, one bit for each of these two.
    hit.Flags = HitResultFlags::Hit | HitResultFlags::Crit;
    hit.DamageTags[0] = AssetRef<Tag>(AssetGuid{5});
    hit.DamageTagCount = 1;
    system.OnHitResult(f, hit, {.Base = 20, .Final = 30, .PreMitigation = 25});
    // Damage stays at 30 from before, while the empty breakdown gives 0 for the other amounts.
    hit.Flags = HitResultFlags::Missed;
    system.OnHitResult(f, hit, {});
    f.Add<ProjectileComponent>(hit.AttackSource);
    system.OnHitResult(f, hit, {});  // logs nothing
    EXPECT_EQ(fight.Take(),
              "HitResolved Damage=30 BaseDamage=20 PreMitigationDamage=25 HitFlags=1032 tags=1\n"
              "HitResolved Damage=30 BaseDamage=0 PreMitigationDamage=0 HitFlags=4 tags=1\n");

    const VariableArrayPtr tags = VariableArray::CreateUnparented(f);
    // Eleven tags are three more than a record can hold, hence tags=8 below.
    for (int i = 1; i <= 11; ++i) VariableArray::Resolve(f, tags).Add(AssetGuid{i});
    // The heal must leave no record, so a single ModifyHealth line is expected.
    for (const auto type : {HealthModificationType::Damage, HealthModificationType::Heal}) {
        system.ModifyHealthTicked(f, hit.Attacker, hit.Defender, 7, type, {}, tags, {.Base = 6});
    }
    system.OnAttackStarted(f, hit.Attacker, AttackType::Special, 2);
    EXPECT_EQ(fight.Take(),
              "ModifyHealth Damage=7 BaseDamage=6 PreMitigationDamage=0 tags=8\n"
              "AttackStarted AttackType=5 AttackIndex=2 tags=0\n");
}

TEST(CombatLog, RecordsAppliedExpiredAndPurgedStatusEffects) {
    LoggedFight fight;
    Frame& f = fight.F;
    CombatLogSystem system;
    const EntityRef target = f.Create();
    f.Add<EffectComponent>(target);
    auto definition = std::make_unique<StatusEffectDef>();
    definition->Script = f.FindAsset<TrovGraph>("Lattix/DB/Scripts/Opponent/Common");
    auto data = std::make_unique<StatusEffectData>();
    data->StatusEffect = &f.Context().Assets.Add(std::move(definition), "Burning");
    data->Tags.Values = {AssetRef<Tag>(AssetGuid{5})};
    const AssetRef<EffectData> burn(&f.Context().Assets.Add(std::move(data), "Burn"));
    // Not StatusEffectData, so applying it must not show up in the log.
    const AssetRef<EffectData> other(
        &f.Context().Assets.Add(std::make_unique<AttributeEffectData>(), "Other"));
    fight.Take();

    const auto apply = [&](AssetRef<EffectData> effect, FP duration) {
        // The duration is in ticks, and 3 is logged as the potency.
        return Effects(f).ApplyEffect(f, target, target, effect, duration, 3);
    };
    apply(other, 2);
    apply(burn, 2);
    // 2 ticks / 60 updates per second = 0.03333 seconds.
    EXPECT_EQ(fight.Take(), "StatusEffectAdded Duration=0.03333 Potency=3 tags=1\n");
    // Five ticks outlast the duration of two, so the effect expires by itself.
    fight.Run(5);
    EXPECT_EQ(fight.Take(), "StatusEffectExpired Duration=0.03333 Potency=3 tags=1\n");

    // 120 ticks are far longer than the two that run below, so this one can't expire before it is
    // removed.
    const uint32_t id = apply(burn, 120);
    const EffectInstanceComponent instance = *Effects(f).TryGetEffectInstance(f, target, id);
    fight.Take();
    system.StatusEffectRemoved(f, instance, StatusEffectRemoveReason::Replaced);
    system.StatusEffectRemoved(f, instance, StatusEffectRemoveReason::Purged);
    // Removal by ID must not be taken for expiry: the one expected line comes from the Purged call
    // above.
    Effects(f).RemoveEffectByEffectInstanceID(f, target, id);
    fight.Run(2);
    EXPECT_EQ(fight.Take(), "StatusEffectPurged Duration=2 Potency=3 tags=1\n");
}

TEST(CombatLog, RejectsRecordsThatDoNotMatchTheirSchema) {
    using enum CombatLogDataKey;
    LoggedFight fight;
    Frame& f = fight.F;
    // Catches just the error for a malformed record. The ArgumentError for None passes through,
    // which EXPECT_THROW below relies on.
    const auto send = [&f](const CombatLogBuilder& record) -> std::string {
        try {
            record.Send(f);
        } catch (const base::InvalidOperationError& error) {
            return error.what();
        }
        return "";
    };
    const std::string begin = "Cannot send combat log event of type AttackStarted. ";
    // Gives a new builder each time, since arguments pile up in it.
    const auto attack = [] { return CombatLogBuilder(CombatLogEventType::AttackStarted); };
    EXPECT_EQ(send(attack().AddArg(Source, EntityRef())),
              begin + "Invalid number of args. Expected: 3 Got: 1");
    // The arguments are missing too, but the tag check comes first.
    EXPECT_EQ(send(attack().SetTags(f, VariableArrayPtr())),
              begin + "Expected data hasTags: False Got: True");
    EXPECT_EQ(send(attack()
                       .AddArg(Source, EntityRef())
                       .AddArg(AttackIndex, FP(1))
                       .AddArg(AttackType, FP(1))),
              begin + "Invalid arg at index 1. Expected AttackType Got: AttackIndex");
    EXPECT_EQ(
        send(attack().AddArg(Source, FP(1)).AddArg(AttackType, FP(1)).AddArg(AttackIndex, FP(1))),
        begin + "Invalid data value type at index 0. Expected: Entity_Ref Got: FP");
    EXPECT_THROW(send(CombatLogBuilder(CombatLogEventType::None)), base::ArgumentError);
    // This record never passes Send. The lookup fails on the schema, before its data is read.
    EventCombatLog record;
    record.EventType = CombatLogEventType::AttackStarted;
    EXPECT_THROW(record.GetFP(Potency), base::ArgumentError);
}

}  // namespace
}  // namespace simulation
