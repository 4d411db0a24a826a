#pragma once

#include "engine/core/Node.h"
#include "engine/core/SceneBehaviourWithSubscriptions.h"
#include "toolkit/core/Element.h"

namespace ui {

/// A developer tool that shows the store's test text above its node, in the node's `UIDocument`.
/// The store also determines whether the text is visible and tinted.
class EntityInWorld final : public engine::SceneBehaviourWithSubscriptions {
public:
    engine::Ref<engine::Node> UIHeadAnchor;  ///< if set, the text is above this node instead
    OBJECT_FIELDS(EntityInWorld, Component, UIHeadAnchor)

    void OnEnable() override;
    void LateUpdate() override;
    void OnDisable() override;

private:
    toolkit::ElementPtr _root;
};

}  // namespace ui
