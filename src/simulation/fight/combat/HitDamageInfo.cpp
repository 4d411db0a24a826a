#include "simulation/fight/combat/HitDamageInfo.h"

#include "simulation/model/SimulationConfig.h"

namespace simulation {

void HitDamageInfo::Loaded(AssetDatabase&) {
    for (const HitDamageData& data : HitDamageMapping) {
        _byAttack[HitIndexHash(data.AttackType, data.AttackIndex).Value] = data;
    }
}

const HitDamageInfo* HitDamageInfo::Get(const Frame& f) {
    return f.FindAsset(f.Context().SimulationConfig<SimulationConfig>().GlobalDamageTuning);
}

const HitDamageData& HitDamageInfo::Find(AttackType type, int32_t index) const {
    static constexpr HitDamageData nothing;
    const auto found = _byAttack.find(HitIndexHash(type, index).Value);
    return found == _byAttack.end() ? nothing : found->second;
}

FP HitDamageInfo::GetHitDamageModifier(AttackType type, int32_t index) const {
    return Find(type, index).Damage;
}

FP HitDamageInfo::GetEnergyGainOnHit(AttackType type, int32_t index, bool isBlocked) const {
    const HitDamageData& data = Find(type, index);
    return isBlocked ? data.EnergyGainOnHitBlocked : data.EnergyGainOnHit;
}

FP HitDamageInfo::GetEnergyGainOnStruck(AttackType type, int32_t index, bool isBlocked) const {
    const HitDamageData& data = Find(type, index);
    return isBlocked ? data.EnergyGainOnStruckBlocked : data.EnergyGainOnStruck;
}

FP HitDamageInfo::GetGaugeGainOnHit(AttackType type, int32_t index, bool isBlocked) const {
    const HitDamageData& data = Find(type, index);
    return isBlocked ? data.GaugeGainOnHitBlocked : data.GaugeGainOnHit;
}

FP HitDamageInfo::GetGaugeGainOnStruck(AttackType type, int32_t index, bool isBlocked) const {
    const HitDamageData& data = Find(type, index);
    return isBlocked ? data.GaugeGainOnStruckBlocked : data.GaugeGainOnStruck;
}

}  // namespace simulation
