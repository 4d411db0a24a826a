#pragma once

#include "simulation/core/Frame.h"
#include "simulation/model/Strings.h"

namespace simulation {

struct PetEntry {
    AssetRef<PetName> Name;
    AssetRef<EntityPrototype> Pet;
    FIELDS(PetEntry, Name, Pet)
};

/// The pets and projectiles that a fighter can call.
class PetOwnerInfo : public AssetObject {
public:
    std::vector<PetEntry> Pets;
    OBJECT_FIELDS(PetOwnerInfo, AssetObject, Pets)

    /// Null if there is none; of several with the name, the last one.
    AssetRef<EntityPrototype> GetPet(AssetRef<PetName> name) const;
    /// The owner's pet if `name` is set, else `prototype`; null if there is no such thing.
    static const EntityPrototype* FindPrototype(const Frame& f, EntityRef owner,
                                                AssetRef<PetName> name,
                                                AssetRef<EntityPrototype> prototype);
};

/// How the client presents a fighter; the simulation doesn't read it.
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
