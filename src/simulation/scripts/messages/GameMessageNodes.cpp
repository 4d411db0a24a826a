/*
 * Lets script nodes register for game messages and react to them. Registration goes through
 * GameMessageService::Listen, and OnMessage later runs the node's In port. Both nodes then use
 * Hear to copy arguments and decide whether the flow goes on. An entry node registers in
 * Initialize, a state node in TryBegin until its cleanup.
 */
#include "simulation/scripts/messages/GameMessageNodes.h"

#include "simulation/model/FighterComponents.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {

// The body is visible in this source file alone, so a node defined elsewhere can't instantiate it
// for a new Parent.
template <class Parent>
bool GameMessageNodeOf<Parent>::Hear(ExecutionContext& ctx) const {
    Frame& f = ctx.F;
    VariablesService& variables = Variables(f);
    if (!ArgumentToVariableMappings.empty()) {
        const EntityRef message =
            variables.GetVariable(f, ctx.ScriptEntity, GameMessageConstants::ARG_GameMessage_Entity)
                .GetEntity();
        for (const ArgumentToVariableMapping& mapping : ArgumentToVariableMappings) {
            // Copying comes before the checks, so Condition can use the new values. The variables
            // change even if the flow then stops.
            variables.SetVariable(f, ctx.ScriptEntity, mapping.Variable,
                                  variables.GetVariable(f, message, mapping.Argument));
        }
    }
    if (IgnoreWhileBenched && f.Has<IsBenchedComponent>(ctx.ScriptOwner)) return false;
    // A condition that yields no bool counts as true.
    return ctx.TryGetBool(Condition).value_or(true);
}

void OnGameMessageNode::Initialize(ExecutionContext& ctx) const {
    GameMessages(ctx.F).Listen(ctx, CreateListener(ctx, ctx.ScriptEntity), GameMessageType, Scope);
}

void OnGameMessageNode::Execute(ExecutionContext& ctx) const {
    if (Hear(ctx)) ctx.Flow(Out);
}

bool GameMessageStateNode::TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const {
    const EntityRef listener = CreateListener(ctx, stateEntity);
    GameMessages(ctx.F).Listen(ctx, listener, GameMessageType, Scope);
    // Remembers the listener so that HandleCleanup can destroy it.
    ctx.F.Set(stateEntity, ActiveGameMessageStateNodeComponent{.ListenerEntity = listener});
    return true;
}

void GameMessageStateNode::InPort(ExecutionContext& ctx) const {
    PostEvent(ctx, "ExecuteEvent");
    if (Hear(ctx)) ctx.Flow(Out);
}

void GameMessageStateNode::HandleCleanup(ExecutionContext& ctx, EntityRef,
                                         ActiveGameMessageStateNodeComponent& state) const {
    ctx.F.Destroy(state.ListenerEntity);
}

}  // namespace simulation
