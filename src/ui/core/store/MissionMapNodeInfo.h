#pragma once

#include "missions/state/NodeWithState.h"
#include "modes/fighting/CharacterWithHealth.h"
#include "ui/foundation/screens/IUIMessage.h"
#include "zek/assets/buffs/common/buffs.fwd.h"

namespace ui {

/// Who waits in a fight of a mission.
struct FightOpponentsData {
    modes::CharactersWithHealth Characters;  ///< with the health that earlier tries have left them
    int32_t Power = 0;                       ///< of all together
};

/// What a node on a mission's map holds for the player who looks at it.
struct MissionMapNodeInfo {
    missions::NodePtr Node;
    FightOpponentsData Opponents;     ///< nobody where there is no fight
    missions::NodeAwardsPtr Rewards;  ///< for a success; null for none
    /// What changes a fight there. They live as long as the node.
    std::vector<const zek::assets::buffs::common::BuffTemplate*> Buffs;
    std::string SubTitle;
    std::string PrimaryButtonText;
    /// What the button asks the game for; null for a fight, whose team is chosen first.
    UIMessagePtr PrimaryButtonAction;
};

}  // namespace ui
