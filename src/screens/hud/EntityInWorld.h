#pragma once

#include "engine/core/Node.h"
#include "engine/core/SceneBehaviourWithSubscriptions.h"
#include "toolkit/core/Element.h"

namespace ui {

/// For developers: shows the store's test text over its node, in the `UIDocument` that lies there.
/// The store says whether it is to be seen, and whether it is tinted.
class EntityInWorld final : public engine::SceneBehaviourWithSubscriptions {
public:
    engine::Ref<engine::Node> UIHeadAnchor;  ///< over this node instead
    OBJECT_FIELDS(EntityInWorld, Component, UIHeadAnchor)

    void OnEnable() override;
    void LateUpdate() override;
    void OnDisable() override;

private:
    toolkit::ElementPtr _root;
};

}  // namespace ui
