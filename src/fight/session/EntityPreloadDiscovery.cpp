/*
 * Works out how many instances of each view a fighter's attacks and scripts may need, by reading
 * assets rather than running anything. Discover feeds the ability mappings, the scripts of special
 * attacks and the fighter's static scripts into one Discovery. For each ability or script, the
 * spawned views are counted in _now, and Merge then folds them into Found and empties _now for the
 * next.
 */
#include "fight/session/EntityPreloadDiscovery.h"

#include <algorithm>
#include <set>

#include "simulation/core/EntityView.h"
#include "simulation/core/Prototypes.h"
#include "simulation/fight/combat/CombatInfo.h"
#include "simulation/fight/effects/FighterEffects.h"
#include "simulation/fight/fighters/GameplayTuning.h"
#include "simulation/fight/fighters/Pets.h"
#include "simulation/fightnodes/EntityNodes.h"
#include "simulation/fightnodes/HitEffectNodes.h"
#include "simulation/model/HitComponents.h"
#include "simulation/model/ScriptComponents.h"
#include "simulation/scripts/nodes/FlowNodes.h"
#include "simulation/scripts/runtime/TrovGraph.h"

namespace fight {
namespace {

using simulation::AssetGuid, simulation::AssetRef, simulation::EntityPrototype;

class Discovery {
public:
    Discovery(const simulation::Frame& f, EntityRef fighter) : _f(f), _fighter(fighter) {}

    void AddAbility(const simulation::CombatAbilityMapping& mapping) {
        const auto* const ability = _f.FindAsset(mapping.AbilityData);
        if (!ability) return;
        for (const auto& reference : ability->EffectData) {
            // The cast gives null both for other kinds of effects and for a null asset, so these
            // are skipped.
            const auto* const spawn =
                dynamic_cast<const simulation::SpawnProjectileEffectData*>(_f.FindAsset(reference));
            if (spawn) Count(spawn->ProjectileName, spawn->Projectile);
        }
        constexpr std::string_view basic[] = {"attack_alt", "attack_light", "attack_medium"};
        // Matches by prefix, so a name such as attack_light_2 counts as basic too.
        Merge(std::ranges::any_of(
            basic, [&](std::string_view name) { return mapping.AnimName.starts_with(name); }));
    }

    void AddScript(AssetRef<simulation::TrovGraph> script) {
        // Scripts can play each other, even in a circle. Remembering each ID before its nodes are
        // read ends the recursion and counts a script only once per fighter.
        if (!_scripts.insert(script.Id).second) return;
        const auto* const graph = _f.FindAsset(script);
        if (!graph) return;
        std::vector<AssetRef<simulation::TrovGraph>> others;
        for (const auto& node : graph->Nodes) {
            if (const auto* entity =
                    dynamic_cast<const simulation::SpawnEntityActionNode*>(node.get())) {
                Count(entity->EntityName, entity->EntityPrototype);
            } else if (const auto* projectile =
                           dynamic_cast<const simulation::SpawnProjectileNode*>(node.get())) {
                Count(projectile->ProjectileName, projectile->Projectile);
            } else if (const auto* play =
                           dynamic_cast<const simulation::PlayScriptNode*>(node.get())) {
                others.push_back(play->Script);
            }
        }
        // Merge before following the scripts played from here, since they count in the same _now.
        // Each thus competes with this script for the maximum instead of adding to it.
        Merge(false);
        for (const auto& other : others) AddScript(other);
    }

    std::map<AssetGuid, int> Found;

private:
    void Count(AssetRef<simulation::PetName> name, AssetRef<EntityPrototype> prototype) {
        const EntityPrototype* const spawned =
            simulation::PetOwnerInfo::FindPrototype(_f, _fighter, name, prototype);
        if (!spawned) return;
        for (const simulation::RecordPrototype& component : spawned->Components.Items) {
            // References held by other components would otherwise be counted as views.
            if (&component.Type() != base::TypeOf<simulation::View>) continue;
            std::vector<AssetGuid> views;
            component.AddReferences(views);
            for (const AssetGuid view : views) ++_now[view];
        }
    }
    /// Adds the current views to those found before. `together` says whether both can exist at the
    /// same time.
    void Merge(bool together) {
        for (const auto& [view, count] : _now) {
            int& most = Found[view];
            // Found[view] starts at 0. Basic attacks with 1 and 2 instances make 3; a script with
            // 2 then leaves 3, while one with 5 raises it to 5.
            most = together ? most + count : std::max(most, count);
        }
        _now.clear();
    }

    const simulation::Frame& _f;
    const EntityRef _fighter;
    std::map<AssetGuid, int> _now;  // of the current ability or script
    std::set<AssetGuid> _scripts;
};

}  // namespace

std::map<AssetGuid, int> EntityPreloadDiscovery::Discover(const simulation::Frame& f,
                                                          EntityRef fighter) {
    Discovery discovery(f, fighter);
    const auto* const combat = f.TryGet<simulation::CombatComponent>(fighter);
    const auto* const info = combat ? f.FindAsset(combat->Info) : nullptr;
    // Entities without combat data get an empty result, even if they have static scripts.
    if (!info) return {};
    for (const auto& mapping : info->Mapping) discovery.AddAbility(mapping);
    for (const auto& reference : info->SpecialAttacks) {
        if (const auto* const special = f.FindAsset(reference)) {
            for (const auto& script : special->Scripts) discovery.AddScript(script);
        }
    }
    if (const auto* const scripts = f.TryGet<simulation::StaticScriptsComponent>(fighter)) {
        for (const auto& script : f.Resolve(scripts->Scripts)) discovery.AddScript(script);
    }
    // Found is a member, so without the move it would be copied.
    return std::move(discovery.Found);
}

}  // namespace fight
