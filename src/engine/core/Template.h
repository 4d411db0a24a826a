#pragma once

#include <functional>
#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <string_view>

#include "engine/core/ClassTable.h"
#include "engine/core/Node.h"

namespace engine {

/// The component classes that content may name and `Instantiate` can copy.
using ComponentClasses = ClassTable<Component>;

/// Finds the asset that a field names, or null.
using AssetFinder = std::function<Object*(std::string_view address)>;

/// A copy of a node with all below it, in the scene of `parent` or the active one, and awake. Its
/// name ends in "(Clone)". Fields that point into the tree point into the copy. Throws
/// `InvalidOperationError` for a component whose class isn't in the table.
Node& Instantiate(const Node& tmpl, Node* parent = nullptr);
/// The same, still asleep; with `takes`, of those components alone that it says yes to.
using ComponentFilter = std::function<bool(const Component& component)>;
std::unique_ptr<Node> CloneTree(const Node& tmpl, const ComponentFilter& takes = nullptr);

/// Reads a template:
///
///     {"name": "Robot", "active": true, "layer": "Default", "tag": "", "position": [0, 1, 0],
///      "rotation": [0, 90, 0], "scale": [1, 1, 1],
///      "components": [{"class": "Spin", "Speed": 3, "Target": "arm/hand"}],
///      "children": [...]}
///
/// All but the name may be missing. A field that points to a node or component has the path from
/// the root,
/// "." for the root itself; one that points to an asset has its address. Throws `FormatError`, also
/// for what isn't found.
std::unique_ptr<Node> ReadTemplate(const nlohmann::ordered_json& json, const AssetFinder& assets);

/// Sets the fields that `json` has, of any record or object with a field list.
void ReadFields(const nlohmann::ordered_json& json, const base::TypeInfo& type, void* value,
                const Node* root, const AssetFinder& assets);

}  // namespace engine
