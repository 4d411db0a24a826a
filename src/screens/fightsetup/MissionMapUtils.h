#pragma once

#include "missions/state/MapWithState.h"
#include "trov/assets/fighting/common/encounters/encounters.fwd.h"
#include "ui/core/store/MissionMapNodeInfo.h"

/// Where the player may go in a mission, and whom he meets there.
namespace ui::MissionMapUtils {

/// The encounters that he may begin now.
missions::MapWithState::NodeList GetAccessibleNodes(const missions::MapPtr& map);
bool IsNodeAccessibleFromCurrentNode(const missions::MapPtr& map, const missions::NodePtr& node);

/// What the node holds for the player; null where no encounter waits, or one that nobody knows.
std::shared_ptr<const MissionMapNodeInfo> BuildSelectedNode(const missions::NodePtr& node);

/// All that the buffs of a mission or an encounter are made of. They live as long as that.
std::vector<const zek::assets::buffs::common::BuffTemplate*> TemplatesOf(
    const google::protobuf::RepeatedPtrField<missions::assets::missions::common::MissionBuff>&
        buffs);

/// Those who wait on the node, with the health that earlier tries have left them, and with their
/// buffs. Without a fight there is nobody.
modes::CharactersWithHealth GetNodeOpponents(const missions::NodeWithState& node);

/// The characters of an encounter in the order of what the mission tells of them, with the health
/// that it tells; those of whom it tells nothing come last. `opponentsOf` may be null.
std::vector<trov::assets::fighting::common::encounters::FightEncounterCharacter> OpponentsInMission(
    const std::string& encounterId,
    const trov::assets::fighting::common::encounters::FightEncounter& encounter,
    const trov::assets::fighting::common::encounters::FightMissionData* mission);

}  // namespace ui::MissionMapUtils
