#pragma once

#include <memory>
#include <string>

#include "zek/assets/buffs/common/buffs.fwd.h"
#include "zek/services/buffs/common/buffs.fwd.h"

namespace ui {

enum class BuffTeamTarget { BothTeams, LeftTeam, RightTeam };
enum class BuffCharacterTarget { BothCharacters, MainCharacter, BenchCharacter };

/// Whom a buff affects. The left team is the player's.
struct BuffTarget {
    BuffTeamTarget TeamTarget = BuffTeamTarget::BothTeams;
    BuffCharacterTarget CharacterTarget = BuffCharacterTarget::BothCharacters;

    bool operator==(const BuffTarget&) const = default;
};

/// A buff as it is shown to the player.
struct BuffItemData {
    std::string Name;
    std::string Description;  ///< a rich text
    std::string IconAddress;
    BuffTarget Target;
    std::shared_ptr<const zek::assets::buffs::common::Origin> Origin;  ///< null if unknown
    /// Null for buffs that nobody has activated.
    std::shared_ptr<const zek::services::buffs::common::BuffDuration> Duration;
};

}  // namespace ui
