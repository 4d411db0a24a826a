#include "screens/fightsetup/MissionMapUtils.h"

#include <algorithm>

#include "missions/assets/missions/common/mission_map.pb.h"
#include "missions/state/MissionManager.h"
#include "modes/fighting/FightingManager.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"
#include "ui/core/store/GameUIManager.h"

namespace ui {

using namespace trov::assets::fighting::common::encounters;

missions::MapWithState::NodeList MissionMapUtils::GetAccessibleNodes(const missions::MapPtr& map) {
    auto nodes = missions::MissionManager::GetNextIncompleteNodes(map->HereNode(), map);
    std::erase_if(nodes, [](const missions::NodePtr& node) { return node->IsLocked(); });
    return nodes;
}

bool MissionMapUtils::IsNodeAccessibleFromCurrentNode(const missions::MapPtr& map,
                                                      const missions::NodePtr& node) {
    const auto nodes = GetAccessibleNodes(map);
    return std::ranges::find(nodes, node) != nodes.end();
}

std::vector<FightEncounterCharacter> MissionMapUtils::OpponentsInMission(
    const std::string& encounterId, const FightEncounter& encounter,
    const FightMissionData* mission) {
    std::vector<FightEncounterCharacter> waiting;
    if (encounter.has_main_character()) waiting.push_back(encounter.main_character());
    if (encounter.has_bench_character()) waiting.push_back(encounter.bench_character());
    if (!mission || encounterId.empty() || mission->opponent_encounter_i_d() != encounterId) {
        return waiting;
    }
    std::vector<FightEncounterCharacter> opponents;
    for (const FightResolveCharacter& known : mission->opponent_characters()) {
        if (waiting.empty()) break;
        const auto isOf = [](const std::string& id) {
            return [&id](const FightEncounterCharacter& character) {
                return !id.empty() && character.character_loadout().template_() == id;
            };
        };
        auto found = std::ranges::find_if(waiting, isOf(known.character()));
        if (found == waiting.end()) found = std::ranges::find_if(waiting, isOf(known.template_()));
        if (found == waiting.end()) found = waiting.begin();
        opponents.push_back(std::move(*found));
        waiting.erase(found);
        if (known.has_health()) *opponents.back().mutable_starting_health() = known.health();
    }
    std::ranges::move(waiting, std::back_inserter(opponents));
    return opponents;
}

modes::CharactersWithHealth MissionMapUtils::GetNodeOpponents(const missions::NodeWithState& node) {
    const auto* const fighting = GameUIManager::ManagerOfType<modes::FightingManager>();
    const auto encounter = fighting ? fighting->GetFightEncounter(node) : std::nullopt;
    if (!encounter) return {};
    modes::CharactersWithHealth opponents;
    const auto mission = fighting->GetFightMissionFromData(node.MissionData());
    for (const auto& character :
         OpponentsInMission(node.Encounter()->i_d(), *encounter, mission.get())) {
        auto hero = fighting->GetFightEncounterOpponentWithFullDetails(character);
        if (hero) opponents.push_back(std::move(hero));
    }
    return opponents;
}

}  // namespace ui
