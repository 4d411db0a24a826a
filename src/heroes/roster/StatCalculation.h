#pragma once

#include <span>
#include <string>
#include <vector>

#include "heroes/roster/PowerIndex.h"
#include "zek/assets/buffs/common/buffs.fwd.h"

namespace trov::assets::characters::common {
class PowerIndexConfiguration;
}

namespace heroes {

/// The effects of buffs on a hero's stats, extracted once from the buffs' payloads.
struct BuffEffects {
    struct StatChange {
        CharacterStatId Stat;
        bool IsShareOfBase;
        base::FP Value;
    };

    std::vector<StatChange> Stats;
    /// Added to the multipliers of the ratings.
    PowerIndex::Multipliers Multipliers{};

    /// Other types of buffs are ignored.
    void Add(const trov::assets::characters::common::StatBuff& buff);
    void Add(const trov::assets::characters::common::PowerIndexConfiguration& buff);
    void Add(const zek::assets::buffs::common::BuffInstance& buff);
};

struct CalculatedStats {
    StatMap Stats;
    heroes::PowerIndex PowerIndex;
};

/// What gears add to the stats, by the ids of the stat types.
using GearStats = std::vector<std::pair<std::string, base::FP>>;

/// Calculates a hero's stats and power at a given level. Missing config values count as zero.
CalculatedStats CalculateStats(
    base::FP level, const trov::assets::characters::common::StatProfile2& statProfile,
    const trov::assets::characters::common::PowerIndexProfile& powerIndexProfile,
    const GearStats& gearStats, std::span<const BuffEffects* const> buffs);

}  // namespace heroes
