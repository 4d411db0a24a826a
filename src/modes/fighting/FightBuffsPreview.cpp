/*
 * Sorts a mission's buffs into the lists of a fight's preview, using the owner string that each
 * group carries. ApplyEncounterBuffs appends to what the lists already hold, so applying the same
 * encounter twice adds its buffs twice.
 */
#include "modes/fighting/FightBuffsPreview.h"

#include <algorithm>

namespace modes {

using zek::assets::buffs::common::BuffInstancesContainer;

namespace {

/// Returns the list for this owner's buffs, or null if the owner takes no part in the fight.
BuffInstancesContainer* TargetOf(FightBuffsPreview& fight, std::string_view owner) {
    FightEncounterTeamBuffsPreview &left = fight.LeftTeamBuffs, &right = fight.RightTeamBuffs;
    // The owner must equal a whole key: "fight_r_b" leads to the list of the right team's bench
    // hero, while "fight_x" matches nothing. The pointers lead into the given preview, so they
    // must not outlive it.
    const std::pair<std::string_view, BuffInstancesContainer*> targets[] = {
        {"fight", &fight.FightBuffs},
        {"fight_l", &left.TeamBuffs},
        {"fight_l_m", &left.MainCharacterBuffs.EncounterCharacterBuffs},
        {"fight_l_b", &left.BenchCharacterBuffs.EncounterCharacterBuffs},
        {"fight_r", &right.TeamBuffs},
        {"fight_r_m", &right.MainCharacterBuffs.EncounterCharacterBuffs},
        {"fight_r_b", &right.BenchCharacterBuffs.EncounterCharacterBuffs},
    };
    const auto* const found =
        std::ranges::find(targets, owner, [](const auto& one) { return one.first; });
    return found == std::end(targets) ? nullptr : found->second;
}

}  // namespace

BuffInstancesContainer FightEncounterCharacterBuffsPreview::CharacterBuffs() const {
    // Merging appends to the message it is called on, so this works on a copy and leaves the
    // static buffs unchanged.
    BuffInstancesContainer all = StaticCharacterBuffs;
    all.MergeFrom(EncounterCharacterBuffs);
    return all;
}

void FightBuffsPreview::ApplyEncounterBuffs(const missions::EncounterBuffsPreview& encounter) {
    auto& active = LeftTeamBuffs.ActiveTeamBuffs;
    active.insert(active.end(), encounter.ActiveMissionBuffs.begin(),
                  encounter.ActiveMissionBuffs.end());
    for (const auto& buffs : encounter.AllMissionBuffInstancesForEncounter()) {
        auto* const target = TargetOf(*this, buffs.owner());
        // Groups whose owner has no list here are skipped silently.
        if (target) target->MergeFrom(buffs.buff_instances());
    }
}

}  // namespace modes
