#pragma once

#include "simulation/core/System.h"
#include "simulation/model/EffectComponents.h"

namespace simulation {

/// Modifiers of the damage and healing that an entity deals and receives. Each modifier is an
/// entity of its own, owned by the entity that it affects.
namespace CombatModUtils {

EntityRef AddCombatMod(Frame& f, EntityRef target, const CombatMod& mod);
/// Removes the modifier from its owner's list. The caller must destroy the entity.
void RemoveCombatMod(Frame& f, EntityRef modEntity);

}  // namespace CombatModUtils

/// Shuts down the script node that created a modifier when the modifier is removed.
class CombatModSystem : public System, public IOnComponentRemoved<CombatModComponent> {
public:
    void OnRemoved(Frame& f, EntityRef entity, CombatModComponent& component) override;
};

}  // namespace simulation
