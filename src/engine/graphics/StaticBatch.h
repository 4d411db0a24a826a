#pragma once

#include <memory>
#include <span>
#include <vector>

#include "engine/graphics/Renderer.h"

namespace engine {

/// Combines static objects, so that fewer have to be drawn: everything that looks alike becomes one
/// mesh. The component owns these meshes.
class StaticBatch final : public Component {
public:
    /// Replaces the renderers of the nodes by new ones below `root`, and disables the old ones.
    /// Renderers that have property values of their own or no mesh, or whose looks are unique, stay
    /// unchanged.
    static void Combine(std::span<Node* const> nodes, Node& root);

private:
    std::vector<std::unique_ptr<Mesh>> _meshes;
};

}  // namespace engine
