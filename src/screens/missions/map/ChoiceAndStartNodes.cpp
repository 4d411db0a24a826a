/*
 * Supplies the map with nodes for choices and for the start of a mission. Each provider pairs a
 * function that makes a node's data, or returns null for a node of another kind, with an optional
 * one that handles its selection. The nodes made here have no content of their own and differ only
 * in their document.
 */
#include "missions/assets/missions/client/encounters/encounters.pb.h"
#include "missions/assets/missions/common/mission_map.pb.h"
#include "screens/missions/map/GridMapDataManager.h"
#include "screens/missions/map/PickNofMEncounterScreen.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/MissionMapNodeInfo.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace ui {
namespace {

using missions::NodePtr;
using namespace missions::assets::missions::client::encounters;

std::shared_ptr<GridNodeData> MakeSimple(const char* document) {
    auto shown = std::make_shared<GridNodeData>();
    shown->SetTemplateData(std::make_shared<GridNodeContentElement>());
    shown->SetTemplateKey(document);
    return shown;
}

std::shared_ptr<GridNodeData> MakeStart(const missions::MissionWithState&, const NodePtr& node) {
    return node->Type() == missions::NodeWithState::Start ? MakeSimple("StartGridNode") : nullptr;
}

std::shared_ptr<GridNodeData> MakeChoice(const missions::MissionWithState&, const NodePtr& node) {
    using zek::assets::proto2any::common::Is;
    const auto& data = node->Encounter()->encounter_data().data();
    // Both kinds of choice look the same on the map; they differ only once selected.
    const bool isChoice = Is<MultipleChoiceEncounter>(data) || Is<PickNofMEncounter>(data);
    return isChoice ? MakeSimple("ChoiceGridNode") : nullptr;
}

base::Task<> Choose(const missions::MissionPtr&, const MissionMapNodeInfo& selected, bool canGo) {
    const auto& data = selected.Node->EncounterMissionStartData();
    // Null if there is no start data or if it is of another type. Both cases fall back to the
    // node's primary action.
    const auto offer = data ? data->TryUnpack<PickNofMEncounterStartData>() : nullptr;
    if (offer) {
        if (auto* const screens = ScreenManager::Instance()) {
            // Opens even if the player can't go there, and `!canGo` tells the screen so. Other
            // choices do nothing in that case.
            screens->ShowOverlay<PickNofMEncounterScreen>(
                std::make_shared<PickNofMEncounterScreenData>(selected.Node, offer, !canGo));
        }
    } else if (canGo) {
        return GameUIManager::Ask(selected.PrimaryButtonAction, {});
    }
    return base::Task<>::FromResult();
}

}  // namespace

const GridNodeDataProvider ChoiceNodeDataProvider{MakeChoice, Choose};
// Start nodes have no function for being selected.
const GridNodeDataProvider NoEncounterNodeDataProvider{MakeStart, nullptr};

}  // namespace ui
