#pragma once

#include "missions/state/BuffPreviews.h"
#include "platform/buffs/ActiveBuffs.h"
#include "zek/assets/buffs/common/buffs.pb.h"

/// The buffs that hold in a fight, by whom they are for. A preview says what holds at that moment.
namespace modes {

struct FightEncounterCharacterBuffsPreview {
    using BuffInstancesContainer = zek::assets::buffs::common::BuffInstancesContainer;

    /// The hero's own, and then what the mission puts on it.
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
    /// Adds what the mission brings: its active buffs are the player's, the others say whose they
    /// are.
    void ApplyEncounterBuffs(const missions::EncounterBuffsPreview& encounter);

    zek::assets::buffs::common::BuffInstancesContainer FightBuffs;
    FightEncounterTeamBuffsPreview LeftTeamBuffs;  ///< the player's
    FightEncounterTeamBuffsPreview RightTeamBuffs;
};

}  // namespace modes
