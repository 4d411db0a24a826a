#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "engine/math/Math.h"
#include "simulation/core/Types.h"

namespace fight {

/// Something in an arena that rests until a fighter, or what one has thrown, comes into the box
/// around this node. Then it runs for a moment; who comes meanwhile doesn't prolong that.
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
