#pragma once

#include <functional>
#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <string_view>

#include "engine/core/ClassTable.h"
#include "engine/core/Node.h"

namespace engine {

/// The component classes that content can refer to by name and `Instantiate` can copy.
using ComponentClasses = ClassTable<Component>;

/// Returns the asset at an address, or null if there is none.
using AssetFinder = std::function<Object*(std::string_view address)>;

/// Clones a node with all its descendants into the scene of `parent`, or into the active scene, and
/// runs the clone's hooks. The clone's name ends in "(Clone)". Fields that refer to a node or
/// component of the tree refer to its copy in the clone. Throws `InvalidOperationError` if the
/// class of a component isn't in `ComponentClasses`.
Node& Instantiate(const Node& tmpl, Node* parent = nullptr);
/// Clones a tree like `Instantiate`, but adds it to no scene. If `takes` is set, only the
/// components for which it returns true are copied.
using ComponentFilter = std::function<bool(const Component& component)>;
std::unique_ptr<Node> CloneTree(const Node& tmpl, const ComponentFilter& takes = nullptr);

/// Reads a template:
///
///     {"name": "Robot", "active": true, "layer": "Default", "tag": "", "position": [0, 1, 0],
///      "rotation": [0, 90, 0], "scale": [1, 1, 1],
///      "components": [{"class": "Spin", "Speed": 3, "Target": "arm/hand"}],
///      "children": [...]}
///
/// Only the name is required. A field that refers to a node or component contains its path from the
/// root, or "." for the root itself; one that refers to an asset contains its address. Throws
/// `FormatError`, also if a referenced object doesn't exist.
std::unique_ptr<Node> ReadTemplate(const nlohmann::ordered_json& json, const AssetFinder& assets);

/// Sets those fields of `value` that `json` contains. `value` is any record or object with a field
/// list. References to nodes are paths below `root`.
void ReadFields(const nlohmann::ordered_json& json, const base::TypeInfo& type, void* value,
                const Node* root, const AssetFinder& assets);

}  // namespace engine
