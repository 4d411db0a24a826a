#pragma once

#include "simulation/core/Frame.h"
#include "simulation/model/Strings.h"

namespace simulation {

struct PetEntry {
    AssetRef<PetName> Name;
    AssetRef<EntityPrototype> Pet;
    FIELDS(PetEntry, Name, Pet)
};

/// The pets and projectiles that a fighter can spawn.
class PetOwnerInfo : public AssetObject {
public:
    std::vector<PetEntry> Pets;
    OBJECT_FIELDS(PetOwnerInfo, AssetObject, Pets)

    /// Returns null if there is no pet of this name. If there are several, returns the last one.
    AssetRef<EntityPrototype> GetPet(AssetRef<PetName> name) const;
    /// Returns the owner's pet called `name`, or `prototype` if `name` isn't set. Returns null if
    /// the prototype doesn't exist.
    static const EntityPrototype* FindPrototype(const Frame& f, EntityRef owner,
                                                AssetRef<PetName> name,
                                                AssetRef<EntityPrototype> prototype);
};

/// Describes how the client presents a fighter. The simulation doesn't use it.
class FighterPresentable : public AssetObject {
public:
    std::string ServerID;
    std::string CharacterName;
    std::string CharacterPrimaryColour;
    std::string CharacterIcon;
    OBJECT_FIELDS(FighterPresentable, AssetObject, ServerID, CharacterName, CharacterPrimaryColour,
                  CharacterIcon)
};

}  // namespace simulation
