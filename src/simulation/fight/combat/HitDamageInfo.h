#pragma once

#include <unordered_map>
#include <vector>

#include "simulation/core/Frame.h"
#include "simulation/model/Enums.h"

namespace simulation {

/// Identifies an attack in the tuning by a single number.
struct HitIndexHash {
    int32_t Value = 0;

    constexpr HitIndexHash(simulation::AttackType type, int32_t attackIndex, int32_t subIndex = 0)
        : Value(static_cast<int32_t>(type) << 16 | (attackIndex & 255) << 8 | (subIndex & 255)) {}

    constexpr simulation::AttackType AttackType() const {
        return static_cast<simulation::AttackType>(Value >> 16);
    }
    constexpr int32_t AttackIndex() const { return Value >> 8 & 255; }
    constexpr int32_t SubIndex() const { return Value & 255; }
    friend constexpr auto operator<=>(const HitIndexHash&, const HitIndexHash&) = default;
};

/// The energy and gauge that both sides of a hit gain.
struct HitGains {
    FP EnergyOnHit;
    FP EnergyOnStruck;
    FP GaugeOnHit;
    FP GaugeOnStruck;
};

/// The tuning of an attack: its damage as a factor, and what both fighters gain from it.
struct HitDamageData {
    simulation::AttackType AttackType{};
    int32_t AttackIndex = 0;
    FP Damage;
    FP EnergyGainOnStruck;
    FP EnergyGainOnHit;
    FP GaugeGainOnStruck;
    FP GaugeGainOnHit;
    FP EnergyGainOnStruckBlocked;
    FP EnergyGainOnHitBlocked;
    FP GaugeGainOnStruckBlocked;
    FP GaugeGainOnHitBlocked;
    FIELDS(HitDamageData, AttackType, AttackIndex, Damage, EnergyGainOnStruck, EnergyGainOnHit,
           GaugeGainOnStruck, GaugeGainOnHit, EnergyGainOnStruckBlocked, EnergyGainOnHitBlocked,
           GaugeGainOnStruckBlocked, GaugeGainOnHitBlocked)

    HitGains GetGains(bool isBlocked) const;
};

/// The tuning of all attacks. An attack that isn't listed deals no damage and gains nothing.
class HitDamageInfo : public AssetObject {
public:
    std::vector<HitDamageData> HitDamageMapping;
    FP EnergyPerBar;
    OBJECT_FIELDS(HitDamageInfo, AssetObject, HitDamageMapping, EnergyPerBar)

    void Loaded(AssetDatabase& assets) override;
    /// Returns the tuning named in the simulation's settings, or null.
    static const HitDamageInfo* Get(const Frame& f);

    /// Returns an empty entry if the attack isn't listed.
    const HitDamageData& Find(AttackType type, int32_t index) const;

private:
    std::unordered_map<int32_t, HitDamageData> _byAttack;  // by `HitIndexHash`
};

}  // namespace simulation
