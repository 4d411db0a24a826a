#pragma once

#include <memory>
#include <span>
#include <vector>

#include "engine/graphics/Renderer.h"

namespace engine {

/// Draws many things that never move as few: what looks alike becomes one mesh. Holds those meshes
/// for as long as its node lives.
class StaticBatch final : public Component {
public:
    /// What the nodes show is shown by new renderers below `root` from now on; their own ones are
    /// switched off. Those with values of their own, without a mesh, or alone with their looks stay
    /// as they are.
    static void Combine(std::span<Node* const> nodes, Node& root);

private:
    std::vector<std::unique_ptr<Mesh>> _meshes;
};

}  // namespace engine
