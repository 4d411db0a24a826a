#pragma once

#include "heroes/roster/ICharacter.h"
#include "missions/state/MissionWithState.h"
#include "missions/state/NodeWithState.h"
#include "ui/widgets/items/BuffItemData.h"

namespace modes {
struct FightBuffsPreview;
}
namespace platform {
class BuffsManager;
}

namespace ui {

using BuffItems = std::vector<BuffItemData>;

/// The buffs of a fight, grouped by the team that they affect.
struct FightBuffItemDataCollection {
    BuffItems LeftTeamBuffs, RightTeamBuffs, BothTeamBuffs;
};

/// Converts buffs to the items that screens list.
namespace BuffUtils {

FightBuffItemDataCollection ConvertPreviewToBuffDataCollection(
    const modes::FightBuffsPreview& preview, const platform::BuffsManager& buffs);

// These emit the current buffs, and emit again whenever a buff of the player begins or ends. Errors
// are logged and give an empty result.

/// The buffs of all fights in a mission: first those that affect both teams, then those of each
/// team.
base::Observable<BuffItems> GetMissionBuffsObservable(missions::MissionPtr mission);
/// The buffs of the fight on a node, with the heroes that the player has selected.
base::Observable<FightBuffItemDataCollection> GetFightBuffsObservable(
    missions::MissionPtr mission, missions::NodePtr node,
    const base::Observable<std::vector<heroes::ICharacterPtr>>& heroes);

}  // namespace BuffUtils
}  // namespace ui
