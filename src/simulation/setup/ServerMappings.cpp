/*
 * Looks up assets by the server's names with linear searches over lists from the content. The
 * first match wins if a name occurs twice, and a name that isn't listed gives a null reference.
 */
#include "simulation/setup/ServerMappings.h"

#include <algorithm>

#include "base/Text.h"

namespace simulation {

AssetRef<Tag> ServerGameplayTagMap::GetGameplayTag(std::string_view serverId) const {
    const std::string id = base::ToLowerAscii(serverId);
    // Both sides are lowered, so the content may use any case. The variable and class lookups
    // below compare exactly.
    const auto found = std::ranges::find(
        Pairs, id, [](const auto& pair) { return base::ToLowerAscii(pair.ServerId); });
    return found == Pairs.end() ? AssetRef<Tag>() : found->GameplayTag;
}

AssetRef<VariableDef> ServerGameplayVariableMap::GetVariable(std::string_view stat) const {
    const auto found = std::ranges::find(Pairs, stat, &ServerGameplayVariable::ServerId);
    return found == Pairs.end() ? AssetRef<VariableDef>() : found->GameplayVariable;
}

AssetRef<Tag> ServerGameplayVariableMap::GetClassTag(std::string_view className) const {
    const auto found = std::ranges::find(ClassTags, className, &ServerClassTag::ServerClassName);
    return found == ClassTags.end() ? AssetRef<Tag>() : found->Tag;
}

}  // namespace simulation
