#pragma once

#include <memory>
#include <string>
#include <vector>

#include "base/DisposableCollection.h"
#include "engine/core/Object.h"

namespace engine {

class Node;

/// A set of root nodes that are loaded and unloaded together. Owned by the world.
class Scene final : public Object {
public:
    Scene(std::string name, std::string path);
    ~Scene() override;

    const std::string& Path() const { return _path; }
    const std::vector<std::unique_ptr<Node>>& Roots() const { return _roots; }

    /// Adds a tree as a root and runs its hooks.
    Node& Adopt(std::unique_ptr<Node> tree);
    /// Adds several trees before running their hooks, so that these can find nodes of all trees.
    void Adopt(std::vector<std::unique_ptr<Node>> trees);

    /// Disposed after the scene's nodes are gone, including those that the world keeps across
    /// loads.
    const std::shared_ptr<base::DisposableCollection> Subs =
        std::make_shared<base::DisposableCollection>();

private:
    friend class Node;
    friend class World;

    void TakeOver(std::unique_ptr<Node> tree);

    std::string _path;
    std::vector<std::unique_ptr<Node>> _roots;
};

}  // namespace engine
