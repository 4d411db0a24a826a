/*
 * Computes a statistic for a hit from a base variable plus one variable for each damage type that
 * applies. Loaded ensures that no type is mapped twice, which the sum relies on. The overload for
 * variable arrays extracts the tags and passes them to the one for spans, which does the
 * calculation.
 */
#include "simulation/variables/DamageTypeVariable.h"

#include "base/Exception.h"
#include "simulation/variables/VariableArray.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {

void DamageTypeVariable::Loaded(AssetDatabase&) {
    for (size_t i = 0; i < VariablesPerDamageType.size(); ++i) {
        // Compares each key with those before it. A repeated key would otherwise be added twice to
        // the sum.
        for (size_t j = 0; j < i; ++j) {
            if (VariablesPerDamageType[i].Key == VariablesPerDamageType[j].Key) {
                throw base::FormatError("A damage type is mapped twice in " + Path);
            }
        }
    }
}

FP DamageTypeVariable::AccumulateStatForDamageTags(Frame& f, EntityRef entity,
                                                   AssetRef<DamageTypeVariable> stat,
                                                   std::span<const AssetRef<Tag>> tags) {
    const DamageTypeVariable* damage = f.FindAsset(stat);
    if (!damage) throw base::InvalidOperationError("No damage-type variable " + stat.ToString());
    std::vector<AssetRef<Tag>> all;
    for (AssetRef<Tag> tag : tags) {
        if (!tag) break;
        // Climbs from the tag to its ancestors and stops at one already listed, whose ancestors
        // are listed too; this also ends a cycle of parents. If Fire and Cold share the parent
        // Elemental, the result is Fire, Elemental, Cold. With a base of 10, Fire 2 and Elemental
        // 5, the total is 17.
        while (tag && std::ranges::find(all, tag) == all.end()) {
            all.push_back(tag);
            const Tag* asset = f.FindAsset(tag);
            tag = asset ? asset->Parent : AssetRef<Tag>();
        }
    }
    FP total = Variables(f).GetFloat(f, entity, damage->BaseVariable);
    for (const DamageTypeMapping& mapping : damage->VariablesPerDamageType) {
        if (std::ranges::find(all, mapping.Key) != all.end()) {
            total += Variables(f).GetFloat(f, entity, mapping.Value);
        }
    }
    return total;
}

FP DamageTypeVariable::AccumulateStatForDamageTags(Frame& f, EntityRef entity,
                                                   AssetRef<DamageTypeVariable> stat,
                                                   VariableArrayPtr tags) {
    std::vector<AssetRef<Tag>> list;
    for (const TrovVariable& tag : VariableArray::Resolve(f, tags)) {
        // Entries without an asset are skipped here, so they don't end the list as a null tag in a
        // span does.
        if (tag.GetAsset()) list.emplace_back(tag.GetAsset());
    }
    return AccumulateStatForDamageTags(f, entity, stat, list);
}

}  // namespace simulation
