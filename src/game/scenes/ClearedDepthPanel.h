#pragma once

#include "engine/core/Component.h"

namespace game {

/// Lets fights switch off a layer of the menus, which is the document beside it. There is one at
/// most.
class ClearedDepthPanel : public engine::Component {
public:
    OBJECT_FIELDS(ClearedDepthPanel, Component)

    /// Null before it has started.
    static ClearedDepthPanel* Instance();

    bool Active() const;
    void SetActive(bool active);

    void OnStart() override;
};

}  // namespace game
