#pragma once

#include "simulation/core/System.h"
#include "simulation/model/EffectComponents.h"

namespace simulation {

/// Changes to the damage and healing that an entity gives and takes. Each one is an entity that
/// belongs to it.
namespace CombatModUtils {

EntityRef AddCombatMod(Frame& f, EntityRef target, const CombatMod& mod);
/// Takes it out of its owner's list; the entity itself is the caller's business.
void RemoveCombatMod(Frame& f, EntityRef modEntity);

}  // namespace CombatModUtils

/// Ends the script nodes whose modifiers go.
class CombatModSystem : public System, public IOnComponentRemoved<CombatModComponent> {
public:
    void OnRemoved(Frame& f, EntityRef entity, CombatModComponent& component) override;
};

}  // namespace simulation
