#pragma once

#include <span>
#include <string>

#include "simulation/core/System.h"
#include "simulation/model/Events.h"
#include "simulation/model/Signals.h"

namespace simulation {

/// Defines which values the records of one type contain, and in which order.
class CombatLogEventSchema {
public:
    std::span<const CombatLogDataKey> Args;
    bool HasTags = true;

    /// Throws for `None`.
    static const CombatLogEventSchema& GetSchemaForType(CombatLogEventType type);
    /// Returns `None` if the value isn't a key.
    static VariableType TypeForKey(CombatLogDataKey key);

    /// Returns a description of the record's first error, or an empty string if the record is
    /// valid.
    std::string Validate(const CombatLogData& data) const;
    /// Throws if this type of record doesn't have the key.
    const CombatLogKVP& GetKVP(const CombatLogData& data, CombatLogDataKey key) const;
    const TrovVariable& GetValue(const CombatLogData& data, CombatLogDataKey key) const {
        return GetKVP(data, key).Value;
    }
};

/// Builds one record of the combat log. Arguments must be added in the order of the record's
/// schema. Only the first 8 tags are kept.
class CombatLogBuilder {
public:
    explicit CombatLogBuilder(CombatLogEventType type) : _type(type) {}

    CombatLogBuilder& AddArg(CombatLogDataKey key, const TrovVariable& value);
    CombatLogBuilder& SetTags(std::span<const AssetRef<Tag>> tags);
    CombatLogBuilder& SetTags(const Frame& f, VariableArrayPtr tags);
    CombatLogBuilder& SetTags(const Frame& f, QHashSetPtr<AssetRef<Tag>> tags);
    /// Sends the record to the presentation. Throws if the record doesn't match its schema.
    void Send(Frame& f) const;

private:
    template <class Tags, class Convert>
    CombatLogBuilder& CopyTags(const Tags& tags, Convert&& convert);

    CombatLogEventType _type;
    CombatLogData _data;
};

/// Reports hits, damage over time, status effects and attacks to the presentation, for the log that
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
