/*
 * Turns the textual wires of a graph's nodes into pointers to nodes and ports, then rejects graphs
 * with cycles. Linker first registers all names, so a wire may refer to a node that comes later,
 * and then connects the ports of each node, adding constant nodes for literals on the way.
 * LinkNodes runs CycleFinder only after that, because the search follows the pointers that linking
 * has set. Errors in names, wires or cycles are thrown as FormatError with the node's name where
 * there is one.
 */
#include "simulation/scripts/runtime/GraphLinker.h"

#include <map>

#include "base/Text.h"
#include "simulation/scripts/nodes/ValueNodes.h"
#include "simulation/scripts/runtime/TrovStateNode.h"

namespace simulation {

namespace {

using Nodes = std::vector<std::unique_ptr<TrovNode>>;

/// Returns the node's ports of one type, sorted by name.
template <class Port>
std::vector<Port*> PortsOf(TrovNode& node) {
    // The map makes the order of the ports depend on their names and not on the order in which the
    // class declares its fields.
    std::map<std::string_view, Port*> ports;
    base::ForEachField(node.Class(), [&](const base::Field& field) {
        // The type must match exactly, so subgraph ports don't also turn up among the plain output
        // ports and get connected twice.
        if (field.Type == base::TypeOf<Port>) {
            ports[field.Name] = static_cast<Port*>(field.In(&node));
        }
    });
    std::vector<Port*> sorted;
    for (const auto& [name, port] : ports) sorted.push_back(port);
    return sorted;
}

class Linker {
public:
    explicit Linker(Nodes& nodes) : _nodes(nodes) {}

    void Link() {
        for (const auto& node : _nodes) {
            if (!node) throw base::FormatError("a node is missing");
            if (node->ReadableName.empty() ||
                !_byName.emplace(node->ReadableName, node.get()).second) {
                throw base::FormatError("node " + node->ReadableName +
                                        ": its name is missing or not unique");
            }
        }
        // Don't use iterators here, because `ConnectPorts` appends constants to the vector.
        for (size_t i = 0; i < _nodes.size(); ++i) {
            // The reference stays valid while the vector grows, because the vector holds pointers
            // to the nodes.
            TrovNode& node = *_nodes[i];
            // IDs start at 1 and follow the position: in a graph of three nodes, the first added
            // constant gets 4.
            node.ID = static_cast<uint32_t>(i + 1);
            ConnectPorts(node);
        }
    }

private:
    void ConnectPorts(TrovNode& node) {
        for (InputValuePort* port : PortsOf<InputValuePort>(node)) {
            if (!port->Wire.empty()) {
                // May rewrite the wire, so it has to come before Connect.
                AddConstant(port->Wire);
                Connect(node, port->Wire, port->Node, port->Output);
            }
            node.InputValuePorts.push_back(port);
            if (port->OnChange) dynamic_cast<TrovStateNode&>(node).ListenedPorts.push_back(port);
        }
        for (OutputFlowPort* port : PortsOf<OutputFlowPort>(node)) Connect(node, *port);
        for (SubgraphOutputFlowPort* port : PortsOf<SubgraphOutputFlowPort>(node)) {
            Connect(node, *port);
            port->Owner = dynamic_cast<const TrovStateNode*>(&node);
            node.SubgraphOutputs.push_back(port);
        }
    }

    void Connect(const TrovNode& node, OutputFlowPort& port) {
        for (OutputFlow& flow : port.Connections) Connect(node, flow.Wire, flow.Node, flow.Input);
    }

    template <class Port>
    void Connect(const TrovNode& from, const std::string& wire, const TrovNode*& node,
                 const Port*& port) {
        // Splits at the last dot because the name of a constant can contain one: "-1.5.Output" is
        // port "Output" of node "-1.5". Without a dot, the whole wire is the node's name and the
        // port's name is empty.
        const size_t dot = std::min(wire.rfind('.'), wire.size());
        const auto found = _byName.find(wire.substr(0, dot));
        if (found != _byName.end()) {
            node = found->second;
            port =
                node->FindPort<Port>(std::string_view(wire).substr(std::min(dot + 1, wire.size())));
        }
        if (!port) {
            throw base::FormatError("node " + from.ReadableName + ": no port to connect to at " +
                                    wire);
        }
    }

    /// If the wire is a literal, adds a constant node for it and connects the wire to that node.
    void AddConstant(std::string& wire) {
        auto constant = std::make_unique<ConstantNode>();
        if (wire == "true" || wire == "false") {
            constant->Value = wire == "true";
        } else if (const auto number = base::ParseNumber<double>(wire)) {
            constant->Value = FP::FromDouble(*number);
        } else {
            return;
        }
        constant->ReadableName = wire;
        // If the same literal was used before, its name is taken, the new constant is dropped, and
        // both wires share the first one.
        if (_byName.emplace(wire, constant.get()).second) _nodes.push_back(std::move(constant));
        wire += ".Output";
    }

    Nodes& _nodes;
    std::map<std::string, const TrovNode*, std::less<>> _byName;
};

/// Throws if a node can be reached from itself. `next(node, visit)` must call `visit` for each node
/// that follows.
template <class Next>
class CycleFinder {
public:
    CycleFinder(const char* error, Next next) : _error(error), _next(next) {}

    void Visit(const TrovNode& node) {
        // False marks a node whose successors are still being visited, so meeting it again means a
        // cycle: A, B, then A throws. True marks a finished node, which may be reached again by
        // another path, as when B and C both lead to D.
        const auto [found, isNew] = _isDone.emplace(&node, false);
        if (!isNew) {
            if (found->second) return;
            throw base::FormatError("node " + node.ReadableName + ": " + _error);
        }
        _next(node, [this](const TrovNode& each) { Visit(each); });
        _isDone[&node] = true;
    }

private:
    const char* _error;
    Next _next;
    std::map<const TrovNode*, bool> _isDone;
};

}  // namespace

void LinkNodes(Nodes& nodes) {
    Linker(nodes).Link();

    CycleFinder values("its value depends on itself (circular connection)",
                       [](const TrovNode& node, const auto& visit) {
                           for (const InputValuePort* port : node.InputValuePorts) {
                               if (port->Node) visit(*port->Node);
                           }
                       });
    // Only the Out connections of action nodes are followed. The search ends at any other node, so
    // a loop that passes through a state node is allowed.
    CycleFinder flow("its flow forms an endless loop", [](const TrovNode& node, const auto& visit) {
        const auto* action = dynamic_cast<const TrovActionNode*>(&node);
        if (!action) return;
        for (const OutputFlow& each : action->Out.Connections) visit(*each.Node);
    });
    for (const auto& node : nodes) {
        values.Visit(*node);
        flow.Visit(*node);
    }
}

}  // namespace simulation
