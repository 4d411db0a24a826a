/*
 * Indexes the tuning by attack once the asset is loaded, so `Find` takes a single lookup and finds
 * nothing before `Loaded` has run.
 */
#include "simulation/fight/combat/HitDamageInfo.h"

#include "simulation/model/SimulationConfig.h"

namespace simulation {

HitGains HitDamageData::GetGains(bool isBlocked) const {
    if (isBlocked) {
        return {EnergyGainOnHitBlocked, EnergyGainOnStruckBlocked, GaugeGainOnHitBlocked,
                GaugeGainOnStruckBlocked};
    }
    return {EnergyGainOnHit, EnergyGainOnStruck, GaugeGainOnHit, GaugeGainOnStruck};
}

void HitDamageInfo::Loaded(AssetDatabase&) {
    for (const HitDamageData& data : HitDamageMapping) {
        // If an attack is listed twice, the later entry replaces the earlier one.
        _byAttack[HitIndexHash(data.AttackType, data.AttackIndex).Value] = data;
    }
}

const HitDamageInfo* HitDamageInfo::Get(const Frame& f) {
    return f.FindAsset(f.Context().SimulationConfig<SimulationConfig>().GlobalDamageTuning);
}

const HitDamageData& HitDamageInfo::Find(AttackType type, int32_t index) const {
    // Static, because the function returns a reference to it.
    static constexpr HitDamageData nothing;
    const auto found = _byAttack.find(HitIndexHash(type, index).Value);
    return found == _byAttack.end() ? nothing : found->second;
}

}  // namespace simulation
