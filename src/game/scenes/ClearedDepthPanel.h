#pragma once

#include "engine/core/Component.h"

namespace game {

/// Lets fights hide the layer of the menus whose document is on the same node. There is at most
/// one.
class ClearedDepthPanel : public engine::Component {
public:
    OBJECT_FIELDS(ClearedDepthPanel, Component)

    /// Returns null until the component has started.
    static ClearedDepthPanel* Instance();

    bool Active() const;
    void SetActive(bool active);

    void OnStart() override;
};

}  // namespace game
