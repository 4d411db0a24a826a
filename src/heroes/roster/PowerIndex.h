#pragma once

#include <array>

#include "heroes/roster/CharacterStats.h"
#include "trov/assets/characters/common/characters_codegen.fwd.h"

namespace heroes {

/// How strong a hero is, in one number and in what it is made of.
struct PowerIndex {
    base::FP Total, Offense, Defense, Might, Resilience, Agility, Tactics;

    bool operator==(const PowerIndex&) const = default;

    using Multipliers = std::array<base::FP, MainStatCount>;

    /// Out of all other stats, whose totals must be there. Adds to the ratings' bonuses and sets
    /// their totals.
    static PowerIndex Calculate(
        const trov::assets::characters::common::PowerIndexProfile& powerIndexProfile,
        const trov::assets::characters::common::StatProfile2& statProfile, StatMap& stats,
        const Multipliers& mainStatMultipliers);
};

}  // namespace heroes
