#pragma once

#include "missions/state/BuffPreviews.h"
#include "platform/buffs/ActiveBuffs.h"
#include "zek/assets/buffs/common/buffs.pb.h"

/// Previews of the buffs that apply in a fight, grouped by their targets. A preview isn't updated
/// after it was created.
namespace modes {

struct FightEncounterCharacterBuffsPreview {
    using BuffInstancesContainer = zek::assets::buffs::common::BuffInstancesContainer;

    /// Returns the hero's static buffs, followed by those from the mission.
    BuffInstancesContainer CharacterBuffs() const;

    platform::ActiveBuffs::Buffs ActiveCharacterBuffs;
    BuffInstancesContainer EncounterCharacterBuffs;
    BuffInstancesContainer StaticCharacterBuffs;
    BuffInstancesContainer SigAbilityBuffs;
    BuffInstancesContainer GearBuffs;
    BuffInstancesContainer GearSetBuffs;
};

struct FightEncounterTeamBuffsPreview {
    platform::ActiveBuffs::Buffs ActiveTeamBuffs;
    zek::assets::buffs::common::BuffInstancesContainer TeamBuffs;
    FightEncounterCharacterBuffsPreview MainCharacterBuffs;
    FightEncounterCharacterBuffsPreview BenchCharacterBuffs;
};

struct FightBuffsPreview {
    /// Adds the mission's buffs. Its active buffs apply to the player's team; all others name their
    /// target.
    void ApplyEncounterBuffs(const missions::EncounterBuffsPreview& encounter);

    zek::assets::buffs::common::BuffInstancesContainer FightBuffs;
    FightEncounterTeamBuffsPreview LeftTeamBuffs;  ///< the player's team
    FightEncounterTeamBuffsPreview RightTeamBuffs;
};

}  // namespace modes
