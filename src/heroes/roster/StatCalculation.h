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

/// What buffs do to a hero's stats, read out of their payloads once.
struct BuffEffects {
    struct StatChange {
        CharacterStatId Stat;
        bool IsShareOfBase;
        base::FP Value;
    };

    std::vector<StatChange> Stats;
    /// Added to what multiplies the ratings.
    PowerIndex::Multipliers Multipliers{};

    /// Nothing for other types of buffs.
    void Add(const trov::assets::characters::common::StatBuff& buff);
    void Add(const trov::assets::characters::common::PowerIndexConfiguration& buff);
    void Add(const zek::assets::buffs::common::BuffInstance& buff);
};

struct CalculatedStats {
    StatMap Stats;
    heroes::PowerIndex PowerIndex;
};

/// What gears give, by the ids of the stat types.
using GearStats = std::vector<std::pair<std::string, base::FP>>;

/// The stats of a hero at a level, and its power. Config that is missing counts as zero.
CalculatedStats CalculateStats(
    base::FP level, const trov::assets::characters::common::StatProfile2& statProfile,
    const trov::assets::characters::common::PowerIndexProfile& powerIndexProfile,
    const GearStats& gearStats, std::span<const BuffEffects* const> buffs);

}  // namespace heroes
