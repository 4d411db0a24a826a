/*
 * Lists the asset classes of this module in one table, in alphabetical order. A derived class has
 * its own entry beside its base, as `AnimString`, `MiscString` and `SimString` show, so a new
 * class has to be added here even if its base is listed.
 */
#include "simulation/core/Prototypes.h"
#include "simulation/fight/combat/HitDamageInfo.h"
#include "simulation/fight/combat/Reactions.h"
#include "simulation/fight/movement/AnimInfo.h"
#include "simulation/model/FPCurve.h"
#include "simulation/model/SimulationConfig.h"
#include "simulation/model/Strings.h"
#include "simulation/model/Tags.h"
#include "simulation/model/TrovRules.h"
#include "simulation/scripts/variables/DamageTypeVariable.h"
#include "simulation/scripts/variables/InitialVariables.h"

namespace simulation {

std::span<const AssetClass> TrovAssetClasses() {
    // The array must be static because the returned span only points to it. A local array would be
    // gone when the function returns.
    static constexpr AssetClass classes[] = {
        AssetClassOf<AnimInfo>(),
        AssetClassOf<AnimSimData>(),
        AssetClassOf<AnimString>(),
        AssetClassOf<AttachmentName>(),
        AssetClassOf<DamageTypeVariable>(),
        AssetClassOf<EntityPrototype>(),
        AssetClassOf<FPCurve>(),
        AssetClassOf<HitDamageInfo>(),
        AssetClassOf<InitialVariables>(),
        AssetClassOf<Level>(),
        AssetClassOf<Map>(),
        AssetClassOf<MiscString>(),
        AssetClassOf<PetName>(),
        AssetClassOf<Reaction>(),
        AssetClassOf<SimString>(),
        AssetClassOf<SimulationConfig>(),
        AssetClassOf<Tag>(),
        AssetClassOf<TagFilter>(),
        AssetClassOf<UIAffirmationData>(),
        AssetClassOf<VariableDef>(),
    };
    // Converts to a span that takes its length, now 20, from the array, so no count needs
    // updating.
    return classes;
}

}  // namespace simulation
