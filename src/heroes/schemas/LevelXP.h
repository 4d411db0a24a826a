#pragma once

#include <cstdint>

namespace heroes {

/// How far a hero or a gear has come: the level, and what it has gathered for the next.
struct LevelXP {
    int32_t Level = 0;
    int32_t XP = 0;

    bool operator==(const LevelXP&) const = default;
};

}  // namespace heroes
