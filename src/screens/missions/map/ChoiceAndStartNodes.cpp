#include "screens/missions/map/GridMapDataManager.h"

namespace ui {
namespace {

using missions::NodePtr;

std::shared_ptr<GridNodeData> MakeSimple(const char* document) {
    auto shown = std::make_shared<GridNodeData>();
    shown->SetTemplateData(std::make_shared<GridNodeContentElement>());
    shown->SetTemplateKey(document);
    return shown;
}

std::shared_ptr<GridNodeData> MakeStart(const missions::MissionWithState&, const NodePtr& node) {
    return node->Type() == missions::NodeWithState::Start ? MakeSimple("StartGridNode") : nullptr;
}

base::Task<> StayHere(const missions::MissionPtr&, const NodePtr&, bool) {
    return base::Task<>::FromResult();
}

}  // namespace

const GridNodeDataProvider NoEncounterNodeDataProvider{MakeStart, StayHere};

}  // namespace ui
