#pragma once

#include <memory>
#include <string>
#include <vector>

#include "base/DisposableCollection.h"
#include "engine/core/Object.h"

namespace engine {

class Node;

/// A set of root nodes that come and go together. The world owns it.
class Scene final : public Object {
public:
    Scene(std::string name, std::string path);
    ~Scene() override;

    const std::string& Path() const { return _path; }
    const std::vector<std::unique_ptr<Node>>& Roots() const { return _roots; }

    /// Takes a tree over and wakes it.
    Node& Adopt(std::unique_ptr<Node> tree);
    /// Takes several trees, which find one another when they wake.
    void Adopt(std::vector<std::unique_ptr<Node>> trees);

    /// Ends after the nodes are gone, those too that the world keeps across loads.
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
