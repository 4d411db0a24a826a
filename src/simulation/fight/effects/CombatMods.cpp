/*
 * Keeps damage and healing modifiers as entities that are listed on the entity they affect, with a
 * separate list for each type. AddCombatMod creates and lists such an entity, and RemoveCombatMod
 * takes it off the list. When the modifier's component is removed, CombatModSystem first shuts
 * down the script node behind it, if there is one, and then takes it off the list.
 */
#include "simulation/fight/effects/CombatMods.h"

#include "simulation/model/EntityUtils.h"
#include "simulation/model/ScriptComponents.h"
#include "simulation/scripts/runtime/TrovGraph.h"

namespace simulation {

namespace {

QList<EntityRef> ListOf(const Frame& f, const CombatModOwnerComponent& owner, CombatModType type) {
    switch (type) {
        case CombatModType::OutgoingDamage:
            return f.Resolve(owner.OutgoingDamageMods);
        case CombatModType::IncomingDamage:
            return f.Resolve(owner.IncomingDamageMods);
        case CombatModType::OutgoingHeal:
            return f.Resolve(owner.OutgoingHealMods);
        case CombatModType::IncomingHeal:
            return f.Resolve(owner.IncomingHealMods);
    }
    throw base::InvalidOperationError("Unknown type of combat modifier");
}

}  // namespace

EntityRef CombatModUtils::AddCombatMod(Frame& f, EntityRef target, const CombatMod& mod) {
    const auto list = ListOf(f, f.Add<CombatModOwnerComponent>(target), mod.Type);
    const EntityRef entity = EntityUtils::Create(f);
    f.Set(entity, CombatModComponent{mod});
    f.Set(entity, ChildComponent{.Owner = target});
    list.Add(entity);
    return entity;
}

void CombatModUtils::RemoveCombatMod(Frame& f, EntityRef modEntity) {
    const auto* owner = f.TryGet<CombatModOwnerComponent>(f.Get<ChildComponent>(modEntity).Owner);
    // The affected entity may have no component any more, in which case there is no list to
    // update.
    if (!owner) return;
    const auto list = ListOf(f, *owner, f.Get<CombatModComponent>(modEntity).Mod.Type);
    const int index = list.IndexOf(modEntity);
    // The entry may already be gone, for example if a caller used this function before destroying
    // the entity and OnRemoved calls it again. The order of the list isn't kept.
    if (index >= 0) list.RemoveAtUnordered(index);
}

void CombatModSystem::OnRemoved(Frame& f, EntityRef entity, CombatModComponent&) {
    const auto* source = f.TryGet<CombatModNodeSourceComponent>(entity);
    // A script that is being destroyed shuts down its nodes itself.
    if (source && f.Exists(source->ScriptEntity) && !f.IsDestroyPending(source->ScriptEntity)) {
        const TrovGraph& graph = TrovGraph::Get(f, source->Graph);
        const TrovNode& node = graph.GetNode(source->NodeID);
        // The node is shut down in an execution context built from the script and owner that the
        // source component recorded.
        ExecutionContext::Use(
            f, source->ScriptOwner, source->ScriptEntity, graph, [&](ExecutionContext& ctx) {
                ctx.InNode(node, [&] { node.ShutdownRecursive(ctx, StateShutdownReason::Ended); });
            });
    }
    CombatModUtils::RemoveCombatMod(f, entity);
}

}  // namespace simulation
