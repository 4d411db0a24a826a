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

/// The buffs of a fight, by whom they are for.
struct FightBuffItemDataCollection {
    BuffItems LeftTeamBuffs, RightTeamBuffs, BothTeamBuffs;
};

/// Buffs as screens list them, one item for each.
namespace BuffUtils {

FightBuffItemDataCollection ConvertPreviewToBuffDataCollection(
    const modes::FightBuffsPreview& preview, const platform::BuffsManager& buffs);

// Now, and whenever one of the player's begins or ends. What can't be told is empty, and logged.
/// Those of all of a mission's fights: first the common ones, then those of the player's team.
base::Observable<BuffItems> GetMissionBuffsObservable(missions::MissionPtr mission);
/// Those of the fight on a node, with the heroes that the player has chosen.
base::Observable<FightBuffItemDataCollection> GetFightBuffsObservable(
    missions::MissionPtr mission, missions::NodePtr node,
    const base::Observable<std::vector<heroes::ICharacterPtr>>& heroes);

}  // namespace BuffUtils
}  // namespace ui
