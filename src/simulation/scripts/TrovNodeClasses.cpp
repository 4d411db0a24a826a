#include <unordered_map>

#include "simulation/scripts/nodes/FlowNodes.h"
#include "simulation/scripts/nodes/ValueNodes.h"

namespace simulation {

namespace {

using MakeNode = std::unique_ptr<TrovNode> (*)();

template <class... NodeClasses>
std::unordered_map<std::string_view, MakeNode> Table() {
    return {{NodeClasses::kTypeName,
             []() -> std::unique_ptr<TrovNode> { return std::make_unique<NodeClasses>(); }}...};
}

}  // namespace

std::unique_ptr<TrovNode> TrovNode::Make(std::string_view className) {
    static const auto table = Table<  // by name
        ConstantNode,                 //
        OnStartNode                   //
        >();
    const auto found = table.find(className);
    return found == table.end() ? nullptr : found->second();
}

}  // namespace simulation
