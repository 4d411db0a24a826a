#pragma once

#include "missions/state/MapWithState.h"
#include "trov/assets/fighting/common/encounters/encounters.fwd.h"
#include "ui/core/store/MissionMapNodeInfo.h"

/// Determines where the player can go in a mission, and which opponents are there.
namespace ui::MissionMapUtils {

/// Returns the nodes whose encounters the player can begin now.
missions::MapWithState::NodeList GetAccessibleNodes(const missions::MapPtr& map);
bool IsNodeAccessibleFromCurrentNode(const missions::MapPtr& map, const missions::NodePtr& node);

/// Describes the node for the player. Returns null if it has no encounter, or one of an unknown
/// type.
std::shared_ptr<const MissionMapNodeInfo> BuildSelectedNode(const missions::NodePtr& node);

/// Returns the templates of all buffs of a mission or an encounter. They are owned by `buffs`.
std::vector<const zek::assets::buffs::common::BuffTemplate*> TemplatesOf(
    const google::protobuf::RepeatedPtrField<missions::assets::missions::common::MissionBuff>&
        buffs);

/// Returns the opponents on the node, with their buffs and the health left from earlier attempts.
/// Returns none if the node has no fight.
modes::CharactersWithHealth GetNodeOpponents(const missions::NodeWithState& node);

/// Returns the encounter's characters in the order of the mission's data, with the health stored
/// there. Characters that the data doesn't mention come last. `mission` may be null.
std::vector<trov::assets::fighting::common::encounters::FightEncounterCharacter> OpponentsInMission(
    const std::string& encounterId,
    const trov::assets::fighting::common::encounters::FightEncounter& encounter,
    const trov::assets::fighting::common::encounters::FightMissionData* mission);

}  // namespace ui::MissionMapUtils
