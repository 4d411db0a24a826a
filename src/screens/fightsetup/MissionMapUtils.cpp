/*
 * Answers what a mission map offers the player: the nodes within reach, a description of the
 * selected node, and the opponents on it. The description depends on the message type packed in
 * the encounter's data, and for a fight it includes the opponents. These start as the encounter's
 * own characters, are put in order and given their stored health by the mission's data, and are
 * then turned into heroes by the fighting manager.
 */
#include "screens/fightsetup/MissionMapUtils.h"

#include <algorithm>

#include "missions/assets/missions/client/encounters/encounters.pb.h"
#include "missions/assets/missions/common/encounters/encounters.pb.h"
#include "missions/assets/missions/common/mission_map.pb.h"
#include "missions/state/MissionManager.h"
#include "missions/state/MissionMessages.h"
#include "modes/fighting/FightingManager.h"
#include "platform/assets/Any.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"
#include "ui/core/messages/MissionMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/CommonStrings.h"

namespace ui {

using namespace trov::assets::fighting::common::encounters;

missions::MapWithState::NodeList MissionMapUtils::GetAccessibleNodes(const missions::MapPtr& map) {
    auto nodes = missions::MissionManager::GetNextIncompleteNodes(map->HereNode(), map);
    // The next incomplete nodes can include locked ones, whose encounters can't begin yet.
    std::erase_if(nodes, [](const missions::NodePtr& node) { return node->IsLocked(); });
    return nodes;
}

bool MissionMapUtils::IsNodeAccessibleFromCurrentNode(const missions::MapPtr& map,
                                                      const missions::NodePtr& node) {
    const auto nodes = GetAccessibleNodes(map);
    // This compares the pointers and not the IDs of the nodes.
    return std::ranges::find(nodes, node) != nodes.end();
}

std::shared_ptr<const MissionMapNodeInfo> MissionMapUtils::BuildSelectedNode(
    const missions::NodePtr& node) {
    using missions::assets::missions::common::encounters::SuccessEncounter;
    using namespace missions::assets::missions::client::encounters;
    using zek::assets::proto2any::common::Is;
    if (!node || !node->Encounter()) return nullptr;
    const missions::Encounter& encounter = *node->Encounter();
    const auto& data = encounter.encounter_data().data();
    const auto info = std::make_shared<MissionMapNodeInfo>();
    info->Node = node;
    info->Rewards = node->SuccessAwards();
    info->SubTitle = Name(encounter.presentable());
    if (info->SubTitle.empty()) info->SubTitle = "Mission " + Label(encounter.presentable());
    // A fight gets a button text but no `PrimaryButtonAction` here, unlike the other types.
    if (Is<FightEncounter>(data)) {
        info->PrimaryButtonText = CommonStrings::GoText;
        info->Buffs = TemplatesOf(encounter.encounter_buffs());
        info->Opponents.Characters = GetNodeOpponents(*node);
        for (const auto& hero : info->Opponents.Characters) {
            info->Opponents.Power += hero->PowerLevel();
        }
    } else if (Is<SuccessEncounter>(data)) {
        // Deferred awards decide the text: at least one entry gives `Collect`; an empty list, or
        // no awards at all, gives `ClaimText`.
        const auto later = info->Rewards ? info->Rewards->DeferredAwards() : nullptr;
        info->PrimaryButtonText = later && !later->BrokerageEntries().empty()
                                      ? CommonStrings::Collect
                                      : CommonStrings::ClaimText;
        info->PrimaryButtonAction =
            std::make_shared<TrovMoveToAndStartEncounter>(node->MissionID(), node->ID());
    } else if (Is<MultipleChoiceEncounter>(data) || Is<PickNofMEncounter>(data)) {
        info->PrimaryButtonText =
            Is<PickNofMEncounter>(data) ? std::string(CommonStrings::ClaimText) : "CHOOSE";
        info->PrimaryButtonAction =
            std::make_shared<TrovMoveToAndChooseEncounter>(node->MissionID(), node->ID());
    } else {
        // The partly filled description is dropped, so an unhandled type looks the same to the
        // caller as a node without an encounter.
        return nullptr;
    }
    return info;
}

std::vector<const zek::assets::buffs::common::BuffTemplate*> MissionMapUtils::TemplatesOf(
    const google::protobuf::RepeatedPtrField<missions::assets::missions::common::MissionBuff>&
        buffs) {
    std::vector<const zek::assets::buffs::common::BuffTemplate*> templates;
    for (const auto& buff : buffs) {
        // The pointers lead into `buffs`, so they are valid only while it lives unchanged.
        for (const auto& part : buff.buff_templates().templates()) templates.push_back(&part);
    }
    return templates;
}

// Each stored character claims one waiting character, and the unclaimed ones follow in the
// encounter's order. If the main character is A and the bench character is B, and the data lists
// just B with some health, the result is B with that health, then A.
std::vector<FightEncounterCharacter> MissionMapUtils::OpponentsInMission(
    const std::string& encounterId, const FightEncounter& encounter,
    const FightMissionData* mission) {
    std::vector<FightEncounterCharacter> waiting;
    if (encounter.has_main_character()) waiting.push_back(encounter.main_character());
    if (encounter.has_bench_character()) waiting.push_back(encounter.bench_character());
    // Data about another encounter says nothing of these characters, so they stay in the order
    // main, bench with their own starting health.
    if (!mission || encounterId.empty() || mission->opponent_encounter_i_d() != encounterId) {
        return waiting;
    }
    std::vector<FightEncounterCharacter> opponents;
    for (const FightResolveCharacter& known : mission->opponent_characters()) {
        if (waiting.empty()) break;
        const auto isOf = [](const std::string& id) {
            return [&id](const FightEncounterCharacter& character) {
                // An empty ID would otherwise match a character whose template isn't set.
                return !id.empty() && character.character_loadout().template_() == id;
            };
        };
        auto found = std::ranges::find_if(waiting, isOf(known.character()));
        if (found == waiting.end()) found = std::ranges::find_if(waiting, isOf(known.template_()));
        // If neither ID matches, the first waiting character takes the place, so the stored health
        // is still applied to someone.
        if (found == waiting.end()) found = waiting.begin();
        // The character must be moved out before `erase` invalidates `found`.
        opponents.push_back(std::move(*found));
        waiting.erase(found);
        // Without a stored health, the encounter's own starting health stays.
        if (known.has_health()) *opponents.back().mutable_starting_health() = known.health();
    }
    std::ranges::move(waiting, std::back_inserter(opponents));
    return opponents;
}

modes::CharactersWithHealth MissionMapUtils::GetNodeOpponents(const missions::NodeWithState& node) {
    const auto* const fighting = GameUIManager::ManagerOfType<modes::FightingManager>();
    const auto encounter = fighting ? fighting->GetFightEncounter(node) : std::nullopt;
    // This covers both a missing fighting manager and a node without a fight.
    if (!encounter) return {};
    modes::CharactersWithHealth opponents;
    const auto mission = fighting->GetFightMissionFromData(node.MissionData());
    for (const auto& character :
         OpponentsInMission(node.Encounter()->i_d(), *encounter, mission.get())) {
        auto hero = fighting->GetFightEncounterOpponentWithFullDetails(character);
        // A character for which the manager returns no hero is left out, so the list can be
        // shorter than the encounter's.
        if (hero) opponents.push_back(std::move(hero));
    }
    return opponents;
}

}  // namespace ui
