/*
 * Resolves what an owner spawns: a name is looked up in the owner's PetOwnerInfo, and a direct
 * prototype is used when no name is given.
 */
#include "simulation/fight/fighters/Pets.h"

#include <ranges>

#include "simulation/core/Prototypes.h"
#include "simulation/model/FighterComponents.h"

namespace simulation {

AssetRef<EntityPrototype> PetOwnerInfo::GetPet(AssetRef<PetName> name) const {
    for (const PetEntry& entry : std::views::reverse(Pets)) {
        if (entry.Name == name) return entry.Pet;
    }
    return {};
}

const EntityPrototype* PetOwnerInfo::FindPrototype(const Frame& f, EntityRef owner,
                                                   AssetRef<PetName> name,
                                                   AssetRef<EntityPrototype> prototype) {
    if (name) {
        const auto* component = f.TryGet<PetOwnerComponent>(owner);
        const PetOwnerInfo* info = component ? f.FindAsset(component->Info) : nullptr;
        // A failed lookup overwrites the given prototype with null, so a misspelt name spawns
        // nothing instead of falling back to it.
        prototype = info ? info->GetPet(name) : AssetRef<EntityPrototype>();
    }
    return f.FindAsset(prototype);
}

}  // namespace simulation
