#include "simulation/fight/fighters/Pets.h"

#include <ranges>

#include "simulation/model/FighterComponents.h"

namespace simulation {

AssetRef<EntityPrototype> PetOwnerInfo::GetPet(AssetRef<PetName> name) const {
    for (const PetEntry& entry : std::views::reverse(Pets)) {
        if (entry.Name == name) return entry.Pet;
    }
    return {};
}

AssetRef<EntityPrototype> PetOwnerInfo::GetPet(const Frame& f, EntityRef owner,
                                               AssetRef<PetName> name) {
    const auto* component = f.TryGet<PetOwnerComponent>(owner);
    const PetOwnerInfo* info = component ? f.FindAsset(component->Info) : nullptr;
    return info ? info->GetPet(name) : AssetRef<EntityPrototype>();
}

}  // namespace simulation
