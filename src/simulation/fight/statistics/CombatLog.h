#pragma once

#include <span>
#include <string>

#include "simulation/core/System.h"
#include "simulation/model/Events.h"
#include "simulation/model/Signals.h"

namespace simulation {

/// What the records of one type hold, and in which order.
class CombatLogEventSchema {
public:
    std::span<const CombatLogDataKey> Args;
    bool HasTags = true;

    /// An error for `None`.
    static const CombatLogEventSchema& GetSchemaForType(CombatLogEventType type);
    /// `None` for what isn't a key.
    static VariableType TypeForKey(CombatLogDataKey key);

    /// What is wrong with the record; empty if all is well.
    std::string Validate(const CombatLogData& data) const;
    /// An error for a key that this type of record doesn't have.
    const CombatLogKVP& GetKVP(const CombatLogData& data, CombatLogDataKey key) const;
    const TrovVariable& GetValue(const CombatLogData& data, CombatLogDataKey key) const {
        return GetKVP(data, key).Value;
    }
};

/// Makes one record of the combat log. Its keys are added in the order of its schema. Of more than
/// 8 tags it keeps the first.
class CombatLogBuilder {
public:
    explicit CombatLogBuilder(CombatLogEventType type) : _type(type) {}

    CombatLogBuilder& AddArg(CombatLogDataKey key, const TrovVariable& value);
    CombatLogBuilder& SetTags(std::span<const AssetRef<Tag>> tags);
    CombatLogBuilder& SetTags(const Frame& f, VariableArrayPtr tags);
    CombatLogBuilder& SetTags(const Frame& f, QHashSetPtr<AssetRef<Tag>> tags);
    /// An error for a record that doesn't follow its schema.
    void Send(Frame& f) const;

private:
    template <class Tags, class Convert>
    CombatLogBuilder& CopyTags(const Tags& tags, Convert&& convert);

    CombatLogEventType _type;
    CombatLogData _data;
};

/// Tells the presentation of hits, damage over time, status effects and attacks, for the log that
/// is uploaded after the fight.
class CombatLogSystem : public System,
                        public IOnHitResult,
                        public IOnAttackStarted,
                        public IOnEffectAdded,
                        public IOnEffectRemoved,
                        public IOnStatusEffectRemoved,
                        public IOnModifyHealthTicked {
public:
    void OnHitResult(Frame& f, const HitResult& result, const DamageBreakdown& damage) override;
    void OnAttackStarted(Frame& f, EntityRef source, AttackType type, int32_t index) override;
    void OnEffectAdded(Frame& f, const EffectInstanceComponent& effect, int32_t stacks) override;
    void OnEffectRemoved(Frame& f, const EffectInstanceComponent& effect) override;
    void StatusEffectRemoved(Frame& f, const EffectInstanceComponent& effect,
                             StatusEffectRemoveReason reason) override;
    void ModifyHealthTicked(Frame& f, EntityRef source, EntityRef target, FP amount,
                            HealthModificationType type, AssetRef<TrovGraph> script,
                            VariableArrayPtr tags, const DamageBreakdown& damage) override;
};

}  // namespace simulation
