/*
 * Takes node trees in as roots. `TakeOver()` links a tree and updates its state without running
 * hooks, so that `Adopt()` can reconcile several trees once all are in place.
 */
#include "engine/core/Scene.h"

#include "engine/core/Node.h"

namespace engine {

Scene::Scene(std::string name, std::string path) : _path(std::move(path)) {
    SetName(std::move(name));
}

Scene::~Scene() = default;

Node& Scene::Adopt(std::unique_ptr<Node> tree) {
    Node& node = *tree;
    TakeOver(std::move(tree));
    node.ReconcileTree();
    return node;
}

void Scene::Adopt(std::vector<std::unique_ptr<Node>> trees) {
    std::vector<Node*> nodes;
    for (auto& tree : trees) {
        nodes.push_back(tree.get());
        TakeOver(std::move(tree));
    }
    Node::Reconcile(nodes);
}

void Scene::TakeOver(std::unique_ptr<Node> tree) {
    Node& node = *tree;
    // A root has no dying parent, so a rescued tree is alive again.
    if (node._dying) node.MarkDying(false);
    _roots.push_back(std::move(tree));
    node.Inherit(this);
}

}  // namespace engine
