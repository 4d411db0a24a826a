#pragma once

#include "missions/state/NodeWithState.h"
#include "modes/fighting/CharacterWithHealth.h"
#include "ui/foundation/screens/IUIMessage.h"
#include "zek/assets/buffs/common/buffs.fwd.h"

namespace ui {

/// The opponents in a fight of a mission.
struct FightOpponentsData {
    modes::CharactersWithHealth Characters;  ///< with the health left from earlier attempts
    int32_t Power = 0;                       ///< of the whole team
};

/// The information about a node on a mission's map that the player sees.
struct MissionMapNodeInfo {
    missions::NodePtr Node;
    FightOpponentsData Opponents;     ///< empty if there is no fight
    missions::NodeAwardsPtr Rewards;  ///< for a success; null if there are none
    /// The modifiers of a fight there. Valid as long as the node exists.
    std::vector<const zek::assets::buffs::common::BuffTemplate*> Buffs;
    std::string SubTitle;
    std::string PrimaryButtonText;
    /// The message that the button sends to the game; null for a fight, since the team is selected
    /// first.
    UIMessagePtr PrimaryButtonAction;
};

}  // namespace ui
