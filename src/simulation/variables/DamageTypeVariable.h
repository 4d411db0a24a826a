#pragma once

#include <span>

#include "simulation/core/Frame.h"
#include "simulation/variables/Tags.h"

namespace simulation {

struct DamageTypeMapping {
    AssetRef<Tag> Key;
    AssetRef<VariableDef> Value;
    FIELDS(DamageTypeMapping, Key, Value)
};

/// A statistic with an extra for each type of damage.
class DamageTypeVariable : public AssetObject {
public:
    AssetRef<VariableDef> BaseVariable;
    std::vector<DamageTypeMapping> VariablesPerDamageType;
    OBJECT_FIELDS(DamageTypeVariable, AssetObject, BaseVariable, VariablesPerDamageType)

    void Loaded(AssetDatabase& assets) override;

    /// The entity's base value and the extras of the tags and of their parents, each once. The list
    /// ends at the first null tag.
    static FP AccumulateStatForDamageTags(Frame& f, EntityRef entity,
                                          AssetRef<DamageTypeVariable> stat,
                                          std::span<const AssetRef<Tag>> tags);
    static FP AccumulateStatForDamageTags(Frame& f, EntityRef entity,
                                          AssetRef<DamageTypeVariable> stat, VariableArrayPtr tags);
};

}  // namespace simulation
