/*
 * Turns a hero's level, profile, gears and buffs into final stats and a power index. Buff payloads
 * are first reduced to `BuffEffects`, plain lists of stat changes and rating multipliers that a
 * calculation can apply without unpacking anything. `CalculateStats` then fills the bases from
 * level curves and gears, adds the buffs as bonuses, sums up the totals and has the power index
 * derived from them. Stats are addressed by position: the ratings come first, and the stats of
 * `HeroStats()` follow from `MainStatCount` on, in the order of that list.
 */
#include "heroes/roster/StatCalculation.h"

#include <algorithm>

#include "platform/assets/Curves.h"
#include "platform/assets/Fixed.h"
#include "platform/buffs/Buffs.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "trov/assets/characters/common/characters_codegen.pb.h"

namespace heroes {

using namespace trov::assets::characters::common;
using base::FP;
using zek::assets::fixedpoint::common::ToFP;

void BuffEffects::Add(const StatBuff& buff) {
    size_t place = MainStatCount;
    for (const HeroStat& stat : HeroStats()) {
        // The place advances before any `continue`, so a skipped stat still uses up its id and the
        // later ones stay aligned.
        const auto id = static_cast<CharacterStatId>(place++);
        const StatBuffValue& value = (buff.*stat.InBuff)();
        if (value.type() != STAT_BUFF_TYPE_ADDITIVE &&
            value.type() != STAT_BUFF_TYPE_MULTIPLICATIVE) {
            continue;
        }
        const FP amount = ToFP(value.fixed_value());
        if (amount == 0) continue;
        Stats.push_back({id, value.type() == STAT_BUFF_TYPE_MULTIPLICATIVE, amount});
    }
}

void BuffEffects::Add(const PowerIndexConfiguration& buff) {
    for (const PowerIndexValue& value : buff.power_index_values()) {
        if (value.type() < POWER_INDEX_TYPE_MIGHT || value.type() > POWER_INDEX_TYPE_TACTICS) {
            continue;
        }
        // Relies on the types from might to tactics being numbered in a row, in the order of the
        // multipliers. Values add up: 0.25 given twice raises a multiplier by 0.5.
        Multipliers[value.type() - POWER_INDEX_TYPE_MIGHT] += ToFP(value.fixed_value());
    }
}

void BuffEffects::Add(const zek::assets::buffs::common::BuffInstance& buff) {
    using zek::assets::buffs::common::TryUnpack;
    const auto* const payload = Payload(buff);
    if (PowerIndexConfiguration index; TryUnpack(payload, index)) {
        Add(index);
    } else if (StatBuff stats; TryUnpack(payload, stats)) {
        Add(stats);
    }
}

namespace {

void AddGear(StatMap& stats, const std::string& statTypeId, FP value) {
    const auto& all = CharacterConstants::Stats();
    const auto known = std::ranges::find(all, statTypeId, &StatFields::StatTypeId);
    if (known != all.end()) {
        stats[static_cast<size_t>(known - all.begin())].Base += value;
        return;
    }
    // An id outside the known stats is converted from snake case to camel case, so "luck_2_day"
    // becomes "luck2Day". Entries are matched by the converted id, so several gears with the same
    // stat share one sum.
    std::string id;
    for (size_t i = 0; i < statTypeId.size(); ++i) {
        const bool startsWord = i > 0 && statTypeId[i - 1] == '_';
        if (statTypeId[i] == '_') continue;
        id += startsWord ? static_cast<char>(std::toupper(statTypeId[i])) : statTypeId[i];
    }
    const auto other = std::ranges::find(stats.Others, id, &std::pair<std::string, FP>::first);
    if (other == stats.Others.end()) {
        stats.Others.emplace_back(id, value);
    } else {
        other->second += value;
    }
}

}  // namespace

CalculatedStats CalculateStats(FP level, const StatProfile2& statProfile,
                               const PowerIndexProfile& powerIndexProfile,
                               const GearStats& gearStats,
                               std::span<const BuffEffects* const> buffs) {
    CalculatedStats result;
    StatMap& stats = result.Stats;
    size_t place = MainStatCount;
    for (const HeroStat& stat : HeroStats()) {
        stats[place++].Base = Calculate((statProfile.*stat.InProfile)().level_curve(), level);
    }
    // Gears must be in the base before the buffs are applied: with 1000 health from the level and
    // 50 from a gear, a buff of 10 percent gives 105, not 100.
    for (const auto& [statTypeId, value] : gearStats) AddGear(stats, statTypeId, value);

    PowerIndex::Multipliers multipliers{
        FP::FromDouble(statProfile.might_rating()), FP::FromDouble(statProfile.resilience_rating()),
        FP::FromDouble(statProfile.agility_rating()), FP::FromDouble(statProfile.tactics_rating())};
    for (const BuffEffects* const buff : buffs) {
        for (size_t i = 0; i < MainStatCount; ++i) multipliers[i] += buff->Multipliers[i];
        // Percentages always refer to the base, so buffs don't amplify each other.
        for (const auto& [id, isShareOfBase, value] : buff->Stats) {
            stats[id].Bonus += isShareOfBase ? stats[id].Base * value : value;
        }
    }
    for (StatValue& stat : stats) stat.Total = stat.Base + stat.Bonus;
    result.PowerIndex = PowerIndex::Calculate(powerIndexProfile, statProfile, stats, multipliers);
    return result;
}

}  // namespace heroes
