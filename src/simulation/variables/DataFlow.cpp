/*
 * Stores the values of data flows per entity in a DataFlowsComponent and falls back to the asset's
 * default where none is stored. The component is removed along with its last value.
 */
#include "simulation/variables/DataFlow.h"

#include "base/Exception.h"
#include "simulation/model/ScriptComponents.h"

namespace simulation {

namespace {

const DataFlow& Find(const Frame& f, AssetRef<DataFlow> flow) {
    const DataFlow* asset = f.FindAsset(flow);
    if (!asset) throw base::InvalidOperationError("There is no data flow " + flow.ToString());
    return *asset;
}

}  // namespace

FP DataFlow::GetValue(const Frame& f, EntityRef entity, AssetRef<DataFlow> flow) {
    const auto* flows = f.TryGet<DataFlowsComponent>(entity);
    // A stored value is returned without looking up the asset; the default is returned as it is,
    // without clamping.
    const FP* value = flows ? f.Resolve(flows->DataFlows).TryGet(flow) : nullptr;
    return value ? *value : Find(f, flow).Default;
}

void DataFlow::SetValue(Frame& f, EntityRef entity, AssetRef<DataFlow> flow, FP value) {
    // Looked up first, so that an unknown flow throws before the entity gets a component. With a
    // range of 0 to 1, a value of 1.5 is stored as 1.
    const DataFlow& asset = Find(f, flow);
    f.Resolve(f.Add<DataFlowsComponent>(entity).DataFlows)
        .Set(flow, Clamp(value, asset.Min, asset.Max));
}

void DataFlow::DeleteFlow(Frame& f, EntityRef entity, AssetRef<DataFlow> flow) {
    const auto* component = f.TryGet<DataFlowsComponent>(entity);
    if (!component) return;
    const auto flows = f.Resolve(component->DataFlows);
    flows.Remove(flow);
    if (flows.IsEmpty()) f.Remove<DataFlowsComponent>(entity);
}

}  // namespace simulation
