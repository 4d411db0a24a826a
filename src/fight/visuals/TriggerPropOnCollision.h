#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "engine/math/Math.h"
#include "simulation/core/Types.h"

namespace fight {

/// Enables a component of the scenery for a few seconds when a fighter or a projectile enters the
/// box around this node. This time isn't extended if another one enters in the meantime.
class TriggerPropOnCollision final : public engine::Component {
public:
    engine::Vector3 Size = engine::Vector3::One;  ///< of the box, along the node's axes
    engine::Ref<engine::Component> ScriptToEnable;
    OBJECT_FIELDS(TriggerPropOnCollision, Component, Size, ScriptToEnable)

    void OnCreate() override;
    void Update() override;

private:
    bool Contains(engine::Vector3 position) const;

    std::vector<simulation::EntityRef> _inside, _before;
    float _runsFor = 0;  // seconds
};

}  // namespace fight
