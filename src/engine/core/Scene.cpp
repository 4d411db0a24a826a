#include "engine/core/Scene.h"

#include "engine/core/Node.h"

namespace engine {

Scene::Scene(std::string name, std::string path) : _path(std::move(path)) {
    SetName(std::move(name));
}

Scene::~Scene() = default;

Node& Scene::Adopt(std::unique_ptr<Node> tree) {
    Node& node = *tree;
    _roots.push_back(std::move(tree));
    node.Inherit(this);
    node.ReconcileTree();
    return node;
}

}  // namespace engine
