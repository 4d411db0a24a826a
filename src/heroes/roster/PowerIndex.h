#pragma once

#include <array>

#include "heroes/roster/CharacterStats.h"
#include "trov/assets/characters/common/characters_codegen.fwd.h"

namespace heroes {

/// A hero's strength in one number, and the parts that it consists of.
struct PowerIndex {
    base::FP Total, Offense, Defense, Might, Resilience, Agility, Tactics;

    bool operator==(const PowerIndex&) const = default;

    using Multipliers = std::array<base::FP, MainStatCount>;

    /// Calculates the index from all stats except the ratings; their totals must be set. Adds to
    /// the bonuses of the ratings and sets their totals.
    static PowerIndex Calculate(
        const trov::assets::characters::common::PowerIndexProfile& powerIndexProfile,
        const trov::assets::characters::common::StatProfile2& statProfile, StatMap& stats,
        const Multipliers& mainStatMultipliers);
};

}  // namespace heroes
