#pragma once

#include <string_view>

#include "simulation/core/Assets.h"
#include "simulation/model/AssetClasses.h"

/// Mappings from the server's names for heroes' tags, classes and stats to the assets that a fight
/// uses. Unknown names give null references.
namespace simulation {

struct ServerGameplayTag {
    std::string ServerId;
    AssetRef<Tag> GameplayTag;
    FIELDS(ServerGameplayTag, ServerId, GameplayTag)
};

class ServerGameplayTagMap : public AssetObject {
public:
    std::vector<ServerGameplayTag> Pairs;
    OBJECT_FIELDS(ServerGameplayTagMap, AssetObject, Pairs)

    /// Ignores upper and lower case.
    AssetRef<Tag> GetGameplayTag(std::string_view serverId) const;
};

struct ServerClassTag {
    std::string ServerClassName;
    AssetRef<simulation::Tag> Tag;
    FIELDS(ServerClassTag, ServerClassName, Tag)
};

struct ServerGameplayVariable {
    std::string ServerId;
    AssetRef<VariableDef> GameplayVariable;
    FIELDS(ServerGameplayVariable, ServerId, GameplayVariable)
};

class ServerGameplayVariableMap : public AssetObject {
public:
    std::vector<ServerClassTag> ClassTags;
    AssetRef<VariableDef> OversurgeLevelVariable;  // this one and the next may be null
    AssetRef<VariableDef> CharacterLevelVariable;
    std::vector<ServerGameplayVariable> Pairs;
    OBJECT_FIELDS(ServerGameplayVariableMap, AssetObject, ClassTags, OversurgeLevelVariable,
                  CharacterLevelVariable, Pairs)

    /// Returns the variable for the total of a stat, such as "criticalDamage".
    AssetRef<VariableDef> GetVariable(std::string_view stat) const;
    AssetRef<Tag> GetClassTag(std::string_view className) const;
};

}  // namespace simulation
