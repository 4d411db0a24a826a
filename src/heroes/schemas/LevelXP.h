#pragma once

#include <cstdint>

namespace heroes {

/// The level of a hero or a gear, and the XP it has gained towards the next one.
struct LevelXP {
    int32_t Level = 0;
    int32_t XP = 0;

    bool operator==(const LevelXP&) const = default;
};

}  // namespace heroes
