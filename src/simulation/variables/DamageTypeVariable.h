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

/// A statistic that consists of a base value and an additional value for each type of damage.
class DamageTypeVariable : public AssetObject {
public:
    AssetRef<VariableDef> BaseVariable;
    std::vector<DamageTypeMapping> VariablesPerDamageType;
    OBJECT_FIELDS(DamageTypeVariable, AssetObject, BaseVariable, VariablesPerDamageType)

    void Loaded(AssetDatabase& assets) override;

    /// Returns the sum of the entity's base value and the additional values for the tags and their
    /// parents. Each tag counts only once. The list ends at the first null tag.
    static FP AccumulateStatForDamageTags(Frame& f, EntityRef entity,
                                          AssetRef<DamageTypeVariable> stat,
                                          std::span<const AssetRef<Tag>> tags);
    static FP AccumulateStatForDamageTags(Frame& f, EntityRef entity,
                                          AssetRef<DamageTypeVariable> stat, VariableArrayPtr tags);
};

}  // namespace simulation
