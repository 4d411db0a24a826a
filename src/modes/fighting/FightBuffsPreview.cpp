#include "modes/fighting/FightBuffsPreview.h"

#include <algorithm>

namespace modes {

using zek::assets::buffs::common::BuffInstancesContainer;

namespace {

/// Whom a mission's buffs are for, by their owners.
constexpr struct {
    const char* Owner;
    BuffInstancesContainer& (*Of)(FightBuffsPreview&);
} targets[] = {{"fight", [](auto& fight) -> auto& {return fight.FightBuffs;
}  // namespace
}  // namespace modes
, {"fight_l", [](auto& fight) -> auto& {return fight.LeftTeamBuffs.TeamBuffs;
}
}
, {"fight_l_m",
   [](auto& fight) -> auto& {return fight.LeftTeamBuffs.MainCharacterBuffs.EncounterCharacterBuffs;
}
}
, {"fight_l_b",
   [](auto& fight) -> auto& {return fight.LeftTeamBuffs.BenchCharacterBuffs.EncounterCharacterBuffs;
}
}
, {"fight_r", [](auto& fight) -> auto& {return fight.RightTeamBuffs.TeamBuffs;
}
}
, {"fight_r_m",
   [](auto& fight) -> auto& {return fight.RightTeamBuffs.MainCharacterBuffs.EncounterCharacterBuffs;
}
}
, {"fight_r_b",
   [](auto& fight) -> auto& {
                       return fight.RightTeamBuffs.BenchCharacterBuffs.EncounterCharacterBuffs;
}
}
,
}
;

}  // namespace

BuffInstancesContainer FightEncounterCharacterBuffsPreview::CharacterBuffs() const {
    BuffInstancesContainer all = StaticCharacterBuffs;
    all.MergeFrom(EncounterCharacterBuffs);
    return all;
}

void FightBuffsPreview::ApplyEncounterBuffs(const missions::EncounterBuffsPreview& encounter) {
    auto& active = LeftTeamBuffs.ActiveTeamBuffs;
    active.insert(active.end(), encounter.ActiveMissionBuffs.begin(),
                  encounter.ActiveMissionBuffs.end());
    for (const auto& buffs : encounter.AllMissionBuffInstancesForEncounter()) {
        const auto target = std::ranges::find(
            targets, buffs.owner(), [](const auto& one) { return std::string_view(one.Owner); });
        if (target != std::end(targets)) target->Of(*this).MergeFrom(buffs.buff_instances());
    }
}

}  // namespace modes
