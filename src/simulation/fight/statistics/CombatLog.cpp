/*
 * Turns signals of the fight into records of typed key-value pairs and tags, and sends them as
 * events. A handler drops the signals that don't belong in the log and fills a builder, and Send
 * checks the result against the schema for its type before it leaves. The schema is the contract
 * between both ends: writers must add values in its order, and readers find a value by the key's
 * position in it, not by searching the record. A change to a key list therefore needs the same
 * change in the handler that fills it.
 */
#include "simulation/fight/statistics/CombatLog.h"

#include "base/CompositeFormat.h"
#include "base/Exception.h"
#include "simulation/fight/effects/StatusEffects.h"
#include "simulation/model/EffectComponents.h"
#include "simulation/model/HitComponents.h"
#include "simulation/variables/VariableArray.h"

namespace simulation {

namespace {

using Key = CombatLogDataKey;

// The order matters: Validate compares the record index by index, and GetKVP takes the index from
// here. Key::Damage is third, so it is read from KeyValuePairs[2].
constexpr Key kHit[] = {
    Key::Source,  Key::Target, Key::Damage, Key::BaseDamage, Key::PreMitigationDamage,
    Key::HitFlags};
constexpr Key kHealth[] = {Key::Source, Key::Target,     Key::Damage,
                           Key::Script, Key::BaseDamage, Key::PreMitigationDamage};
constexpr Key kStatusEffect[] = {Key::Source, Key::Target, Key::Duration, Key::Potency,
                                 Key::StatusEffect};
constexpr Key kAttack[] = {Key::Source, Key::AttackType, Key::AttackIndex};

const char* NameOf(bool value) { return value ? "True" : "False"; }

// Enums and flags travel as fixed-point numbers, because TypeForKey expects FP for keys such as
// HitFlags and AttackType.
template <class E>
TrovVariable Number(E value) {
    return FP(static_cast<int32_t>(value));
}

/// Logs the effect if it is a status effect; other effects don't appear in the log.
void LogStatusEffect(Frame& f, CombatLogEventType type, const EffectInstanceComponent& effect) {
    // The lookup asks for StatusEffectData, so an effect with another kind of data gives null and
    // is skipped.
    const auto* data = f.FindAsset(AssetRef<StatusEffectData>(effect.EffectData));
    if (!data) return;
    // Durations are kept in ticks and logged in seconds: at 60 updates per second, 120 ticks
    // become 2.
    CombatLogBuilder(type)
        .AddArg(Key::Source, effect.Source)
        .AddArg(Key::Target, effect.Target)
        .AddArg(Key::Duration, effect.Duration / f.UpdateRate())
        .AddArg(Key::Potency, effect.WithModifier)
        .AddArg(Key::StatusEffect, data->StatusEffect)
        .SetTags(f, effect.Tags)
        .Send(f);
}

}  // namespace

const CombatLogEventSchema& CombatLogEventSchema::GetSchemaForType(CombatLogEventType type) {
    static constexpr CombatLogEventSchema hit{kHit};
    static constexpr CombatLogEventSchema health{kHealth};
    static constexpr CombatLogEventSchema statusEffect{kStatusEffect};
    // Attack records must have no tags. Even SetTags with an empty list would set HasTags and make
    // Validate fail.
    static constexpr CombatLogEventSchema attack{kAttack, false};
    // There is no default case, so a new type without a schema ends at the throw below, just like
    // None.
    switch (type) {
        case CombatLogEventType::HitResolved:
            return hit;
        case CombatLogEventType::ModifyHealth:
            return health;
        case CombatLogEventType::StatusEffectAdded:
        case CombatLogEventType::StatusEffectExpired:
        case CombatLogEventType::StatusEffectPurged:
            return statusEffect;
        case CombatLogEventType::AttackStarted:
            return attack;
        case CombatLogEventType::None:
            break;
    }
    throw base::ArgumentError("The combat log has no records of type " + base::TextOf(type));
}

VariableType CombatLogEventSchema::TypeForKey(CombatLogDataKey key) {
    switch (key) {
        case Key::Source:
        case Key::Target:
            return VariableType::Entity_Ref;
        case Key::StatusEffect:
        case Key::Script:
            return VariableType::Asset_Ref;
        case Key::None:
        case Key::Count:
            return VariableType::None;
        default:
            return VariableType::FP;
    }
}

// Checks the tags first, then the count, then each pair, so a record with several errors reports
// the earliest in this order.
std::string CombatLogEventSchema::Validate(const CombatLogData& data) const {
    if (data.HasTags != HasTags) {
        return base::CompositeFormat("Expected data hasTags: {0} Got: {1}", NameOf(HasTags),
                                     NameOf(data.HasTags));
    }
    // Must come before the loop, which indexes Args with the record's own count.
    if (data.NumArgs != std::ssize(Args)) {
        return base::CompositeFormat("Invalid number of args. Expected: {0} Got: {1}", Args.size(),
                                     data.NumArgs);
    }
    for (int i = 0; i < data.NumArgs; ++i) {
        const CombatLogKVP& pair = data.KeyValuePairs[i];
        if (pair.Key != Args[i]) {
            return base::CompositeFormat("Invalid arg at index {0}. Expected {1} Got: {2}", i,
                                         base::TextOf(Args[i]), base::TextOf(pair.Key));
        }
        // Just the type is compared, so an empty entity or asset reference is valid.
        if (pair.Value.Type != TypeForKey(Args[i])) {
            return base::CompositeFormat(
                "Invalid data value type at index {0}. Expected: {1} Got: {2}", i,
                base::TextOf(TypeForKey(Args[i])), base::TextOf(pair.Value.Type));
        }
    }
    return "";
}

const CombatLogKVP& CombatLogEventSchema::GetKVP(const CombatLogData& data,
                                                 CombatLogDataKey key) const {
    // The position comes from the schema and the record's own key isn't checked, so the data must
    // match this schema, as Send ensures. For an attack, AttackIndex gives KeyValuePairs[2].
    const auto found = std::ranges::find(Args, key);
    if (found == Args.end()) {
        throw base::ArgumentError("This type of combat log record has no field " +
                                  base::TextOf(key));
    }
    return data.KeyValuePairs[static_cast<int>(found - Args.begin())];
}

const TrovVariable& EventCombatLog::GetValue(CombatLogDataKey key) const {
    return CombatLogEventSchema::GetSchemaForType(EventType).GetValue(Data, key);
}

CombatLogBuilder& CombatLogBuilder::AddArg(CombatLogDataKey key, const TrovVariable& value) {
    // The key isn't checked until Send; the order of the calls alone decides its index.
    _data.KeyValuePairs[_data.NumArgs++] = {key, value};
    return *this;
}

template <class Tags, class Convert>
CombatLogBuilder& CombatLogBuilder::CopyTags(const Tags& tags, Convert&& convert) {
    // Set even if there are no tags: schemas ask whether tags were supplied, not how many there
    // are.
    _data.HasTags = true;
    int count = 0;
    for (const auto& tag : tags) {
        // The record has a fixed number of slots, so further tags are dropped instead of written
        // past the end.
        if (count == _data.Tags.Length) break;
        _data.Tags[count++] = convert(tag);
    }
    return *this;
}

CombatLogBuilder& CombatLogBuilder::SetTags(std::span<const AssetRef<Tag>> tags) {
    return CopyTags(tags, std::identity());
}

// Script arrays hold untyped variables, so each element is turned into a tag reference first.
CombatLogBuilder& CombatLogBuilder::SetTags(const Frame& f, VariableArrayPtr tags) {
    return CopyTags(VariableArray::Resolve(f, tags),
                    [](const TrovVariable& tag) { return AssetRef<Tag>(tag.GetAsset()); });
}

CombatLogBuilder& CombatLogBuilder::SetTags(const Frame& f, QHashSetPtr<AssetRef<Tag>> tags) {
    return CopyTags(f.Resolve(tags), std::identity());
}

void CombatLogBuilder::Send(Frame& f) const {
    const std::string error = CombatLogEventSchema::GetSchemaForType(_type).Validate(_data);
    if (!error.empty()) {
        throw base::InvalidOperationError(base::CompositeFormat(
            "Cannot send combat log event of type {0}. {1}", base::TextOf(_type), error));
    }
    // Without an event object the record is dropped silently, but a malformed one has already
    // thrown above.
    if (auto* event = f.Event<EventCombatLog>()) {
        event->EventType = _type;
        event->Data = _data;
    }
}

void CombatLogSystem::OnHitResult(Frame& f, const HitResult& result,
                                  const DamageBreakdown& damage) {
    // A projectile in flight misses in every tick, so don't log its misses.
    if (result.Has(HitResultFlags::Missed) && f.Has<ProjectileComponent>(result.AttackSource)) {
        return;
    }
    // The calls follow kHit. DamageTags is a fixed array, so just its first DamageTagCount entries
    // are passed on.
    CombatLogBuilder(CombatLogEventType::HitResolved)
        .AddArg(Key::Source, result.Attacker)
        .AddArg(Key::Target, result.Defender)
        .AddArg(Key::Damage, result.Damage)
        .AddArg(Key::BaseDamage, damage.Base)
        .AddArg(Key::PreMitigationDamage, damage.PreMitigation)
        .AddArg(Key::HitFlags, Number(result.Flags))
        .SetTags(std::span(result.DamageTags.Items).first(result.DamageTagCount))
        .Send(f);
}

void CombatLogSystem::OnAttackStarted(Frame& f, EntityRef source, AttackType type, int32_t index) {
    // No SetTags here, as the attack schema forbids tags.
    CombatLogBuilder(CombatLogEventType::AttackStarted)
        .AddArg(Key::Source, source)
        .AddArg(Key::AttackType, Number(type))
        .AddArg(Key::AttackIndex, FP(index))
        .Send(f);
}

void CombatLogSystem::OnEffectAdded(Frame& f, const EffectInstanceComponent& effect, int32_t) {
    LogStatusEffect(f, CombatLogEventType::StatusEffectAdded, effect);
}

void CombatLogSystem::OnEffectRemoved(Frame& f, const EffectInstanceComponent& effect) {
    // Purges are reported by StatusEffectRemoved, and other reasons leave no record here.
    if (effect.RemoveReason != EffectRemoveReason::Expired) return;
    LogStatusEffect(f, CombatLogEventType::StatusEffectExpired, effect);
}

void CombatLogSystem::StatusEffectRemoved(Frame& f, const EffectInstanceComponent& effect,
                                          StatusEffectRemoveReason reason) {
    if (reason != StatusEffectRemoveReason::Purged) return;
    LogStatusEffect(f, CombatLogEventType::StatusEffectPurged, effect);
}

void CombatLogSystem::ModifyHealthTicked(Frame& f, EntityRef source, EntityRef target, FP amount,
                                         HealthModificationType type, AssetRef<TrovGraph> script,
                                         VariableArrayPtr tags, const DamageBreakdown& damage) {
    // Healing passes through the same signal but has no place in the log.
    if (type != HealthModificationType::Damage) return;
    CombatLogBuilder(CombatLogEventType::ModifyHealth)
        .AddArg(Key::Source, source)
        .AddArg(Key::Target, target)
        .AddArg(Key::Damage, amount)
        .AddArg(Key::Script, script)
        .AddArg(Key::BaseDamage, damage.Base)
        .AddArg(Key::PreMitigationDamage, damage.PreMitigation)
        .SetTags(f, tags)
        .Send(f);
}

}  // namespace simulation
