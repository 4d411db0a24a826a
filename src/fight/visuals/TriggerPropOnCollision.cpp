/*
 * Looks in each update for entities with a collider inside the box and starts the script when one
 * is there that wasn't in the previous update. `_inside` and `_before` hold the results of these
 * two updates, and `_runsFor` measures how long the script has been running.
 */
#include "fight/visuals/TriggerPropOnCollision.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Node.h"
#include "engine/core/World.h"
#include "fight/visuals/GameBehaviour.h"
#include "fight/visuals/VisualEntityManager.h"
#include "simulation/model/MovementComponents.h"

namespace fight {

void TriggerPropOnCollision::OnCreate() {
    if (ScriptToEnable) ScriptToEnable->SetEnabled(false);
}

bool TriggerPropOnCollision::Contains(engine::Vector3 position) const {
    // In the node's own space the box is axis-aligned and centered on zero. A `Size.x` of 4
    // accepts x from -2 to 2, bounds included.
    const engine::Vector3 at = SceneNode().InverseTransformPoint(position);
    return std::abs(at.x) * 2 <= Size.x && std::abs(at.y) * 2 <= Size.y &&
           std::abs(at.z) * 2 <= Size.z;
}

void TriggerPropOnCollision::Update() {
    if (!ScriptToEnable) return;
    if (ScriptToEnable->Enabled()) {
        constexpr float moment = 3;
        _runsFor += engine::Time().delta;
        if (_runsFor >= moment) ScriptToEnable->SetEnabled(false);
    }
    _before.swap(_inside);
    _inside.clear();
    const GameBehaviour* const fight = GameBehaviour::Instance();
    const simulation::Frame* const f = LattixUtils::GetInterpolatedPredictedFrame();
    if (!fight || !fight->EntityManager() || !f) return;
    for (const VisualEntityBase* const entity : fight->EntityManager()->Entities()) {
        const EntityRef self = entity->EntityRef();
        if (!f->Has<simulation::ColliderComponent>(self) || !entity->SceneNode().ActiveSelf() ||
            !Contains(entity->SceneNode().Position())) {
            continue;
        }
        // Recorded even while the script runs, so an entity that came in meanwhile and stays
        // doesn't restart it afterward.
        _inside.push_back(self);
        const bool isNew = std::ranges::find(_before, self) == _before.end();
        if (!isNew || ScriptToEnable->Enabled()) continue;
        _runsFor = 0;
        ScriptToEnable->SetEnabled(true);
    }
}

}  // namespace fight
