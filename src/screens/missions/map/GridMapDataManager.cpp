/*
 * Turns a mission's map into the data that GridMap shows, and passes taps on nodes to the code for
 * their kind of encounter. Both tasks look up the same table of providers by encounter type.
 * Building goes from nodes to edges to gates, because an edge takes its ends from the positions of
 * its nodes, and a gate takes its place from its edge. Whatever refers to an omitted element is
 * omitted as well.
 */
#include "screens/missions/map/GridMapDataManager.h"

#include <algorithm>

#include "missions/assets/missions/common/mission_map.pb.h"
#include "screens/fightsetup/MissionMapUtils.h"
#include "screens/missions/map/RewardAndSimpleNodes.h"

namespace ui {

using missions::MissionWithState, missions::NodePtr;

static const GridNodeDataProvider* ProviderOf(const NodePtr& node) {
    static constexpr std::pair<std::string_view, const GridNodeDataProvider*> providers[] = {
        {"fighting:fight", &FightNodeDataProvider},
        {"missions:success", &RewardNodeDataProvider},
        {"missions:picknofm", &ChoiceNodeDataProvider},
        {"missions:multiplechoice", &ChoiceNodeDataProvider},
        {"", &NoEncounterNodeDataProvider}};
    // A node without an encounter gets the empty type, which matches the last entry. An encounter
    // whose type isn't listed gives null.
    const std::string type = node->Encounter() ? node->Encounter()->encounter_type() : "";
    const auto found = std::ranges::find(
        providers, type, &std::pair<std::string_view, const GridNodeDataProvider*>::first);
    return found == std::end(providers) ? nullptr : found->second;
}

std::shared_ptr<GridMapData> GridMapDataManager::BuildGridMapData(const MissionWithState& mission,
                                                                  bool isPreview) {
    const missions::MapPtr map = mission.Map();
    const auto data = std::make_shared<GridMapData>();
    constexpr float defaultHexagonSize = 65;
    data->Cells = {.Rows = map->Rows(),
                   .Columns = map->Columns(),
                   .Size = map->Size() > 0 ? map->Size() : defaultHexagonSize,
                   .TopLeft = map->TopLeft()};

    GridMapData::NodeList nodes;
    // The pointers stay valid when `nodes` grows or is moved, because the list holds shared
    // pointers and the data itself stays in place. If an ID occurs twice, edges lead to the later
    // node.
    std::unordered_map<std::string_view, const GridNodeData*> byId;
    for (const NodePtr& node : map->Nodes()) {
        if (!data->Cells.Contains(node->At())) continue;
        const auto* const provider = ProviderOf(node);
        auto shown = provider ? provider->TryGetGridNodeData(mission, node) : nullptr;
        // Reached for unknown encounters and when the provider returns null. The icon stays unset
        // except at the end of the mission.
        if (!shown) {
            shown = std::make_shared<GridNodeData>();
            const auto sign = std::make_shared<IconGridNodeData>();
            // There is no encounter at the end of a mission.
            if (node->Type() == missions::NodeWithState::End) sign->SetIcon("icon-flag");
            shown->SetTemplateData(sign);
            shown->SetTemplateKey("IconGridNode");
        }
        shown->SetPosition(data->Cells.GetPosition(node->At()));
        // The element belongs to the template data, so this must come after the fallback has set
        // it.
        GridNodeElementData& element = *shown->TemplateData()->NodeElement();
        element.SetIsPreview(isPreview);
        element.SetNode(node);
        byId[node->ID()] = shown.get();
        nodes.push_back(std::move(shown));
    }
    GridMapData::EdgeList edges;
    for (const auto& edge : map->Edges()) {
        const auto from = byId.find(edge->Source()), to = byId.find(edge->Destination());
        if (from == byId.end() || to == byId.end()) continue;
        const auto& shown = edges.emplace_back(std::make_shared<GridEdgeData>(edge));
        shown->SetIsPreview(isPreview);
        shown->SetStart(from->second->Position());
        shown->SetEnd(to->second->Position());
    }
    GridMapData::GateList gates;
    for (const auto& gate : map->Gates()) {
        // Gates name their edge by ID. With ends at (100, 40) and (200, 80), the gate is placed at
        // (150, 60).
        const auto edge = std::ranges::find(edges, gate->EdgeID(), &GridEdgeData::ID);
        if (edge == edges.end()) continue;
        gates.push_back(std::make_shared<GridGateData>(gate));
        gates.back()->SetPosition(((*edge)->Start() + (*edge)->End()) * 0.5f);
    }
    data->SetGates(std::move(gates));
    data->SetNodes(std::move(nodes));
    data->SetEdges(std::move(edges));
    return data;
}

base::Task<> GridMapDataManager::OnNodeSelected(const missions::MissionPtr& mission,
                                                const MissionMapNodeInfo& selected,
                                                bool isPreview) {
    const auto* const provider = ProviderOf(selected.Node);
    // Without a handler the caller still gets a task to await, one that has already completed.
    if (!provider || !provider->OnNodeSelected) return base::Task<>::FromResult();
    // In a preview the accessibility check is skipped and the handler receives false, so it can
    // still react to the tap.
    return provider->OnNodeSelected(mission, selected,
                                    !isPreview && MissionMapUtils::IsNodeAccessibleFromCurrentNode(
                                                      mission->Map(), selected.Node));
}

}  // namespace ui
