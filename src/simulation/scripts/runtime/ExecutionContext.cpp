/*
 * Runs the flow of a script graph as a queue of nodes. Use creates a context, lets its body queue
 * nodes through Flow, and Run then takes them in first-in, first-out order while they queue more.
 * Contexts nest when a node starts another run, and all of them share one ScriptExecution with the
 * innermost context, the depth and the step count. Contexts must end in the reverse order of their
 * creation, because each destructor puts the previous Innermost back.
 */
#include "simulation/scripts/runtime/ExecutionContext.h"

#include "base/CompositeFormat.h"
#include "simulation/model/EntityUtils.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/model/MatchComponents.h"
#include "simulation/model/ScriptComponents.h"
#include "simulation/model/SimulationConfig.h"
#include "simulation/model/Teams.h"
#include "simulation/scripts/runtime/TrovGraph.h"

namespace simulation {

ExecutionContext::ExecutionContext(Frame& f, EntityRef owner, EntityRef scriptEntity,
                                   const TrovGraph& graph, EntityRef argsEntity)
    : F(f),
      ScriptOwner(owner),
      ScriptEntity(scriptEntity),
      ArgsEntity(argsEntity),
      Graph(graph),
      _execution(f.Service<ScriptExecution>()),
      _outer(_execution.Innermost) {
    // The checks that can throw come before Depth and Innermost change, because a constructor that
    // throws gets no destructor call to restore them. With a limit of 3, contexts are admitted at
    // depths 0, 1 and 2, and the next one throws. A limit below 1 turns the check off.
    const int limit = f.Context().SimulationConfig<SimulationConfig>().MaxScriptExecutionDepth;
    if (limit >= 1 && _execution.Depth >= limit) {
        throw base::InvalidOperationError(
            base::CompositeFormat("Exceeded max script execution depth ({0})!", limit));
    }
    // Nested runs don't reset the count, so scripts that start each other share one budget of
    // steps.
    if (_execution.Depth == 0) _execution.Steps = 0;
    CountStep();
    ++_execution.Depth;
    _execution.Innermost = this;
    if (!_execution.SpareQueues.empty()) {
        _queue = std::move(_execution.SpareQueues.back());
        _execution.SpareQueues.pop_back();
    }
    const auto* script = f.TryGet<ScriptComponent>(scriptEntity);
    _hasDisabledNodes = script && script->DisabledNodes;
    // A run that begins while the script is already being destroyed may finish its queue. Any
    // other run stops as soon as destruction is pending.
    _isBeingDestroyed = f.IsDestroyPending(scriptEntity);
}

ExecutionContext::~ExecutionContext() {
    --_execution.Depth;
    _execution.Innermost = _outer;
    _queue.clear();
    _execution.SpareQueues.push_back(std::move(_queue));
}

void ExecutionContext::CountStep() {
    constexpr int kMaxSteps = 100'000;
    if (++_execution.Steps > kMaxSteps) {
        throw base::InvalidOperationError("The script's flow exceeds the maximum number of steps");
    }
}

void ExecutionContext::Run() {
    if (_isRunning) {
        throw base::InvalidOperationError(
            "ExecutionContext.Run() called while it is already running!");
    }
    _isRunning = true;
    while (_next < _queue.size()) {
        if (!_isBeingDestroyed && F.IsDestroyPending(ScriptEntity)) break;
        // This is a copy because the node may queue others, which can move the queue's memory.
        const ScriptExecution::Item item = _queue[_next++];
        // Emptying the queue before its last item runs makes it start over at index 0, so a long
        // chain of single connections never takes more than one slot.
        if (_next == _queue.size()) {
            _queue.clear();
            _next = 0;
        }
        // The step is counted inside InNode so that exceeding the maximum is reported with the
        // node's name.
        InNode(*item.Node, [&] {
            CountStep();
            item.ToExecute->Run(*item.Node, *this);
        });
    }
    _queue.clear();
    _next = 0;
    _isRunning = false;
}

void ExecutionContext::Run(const TrovNode& node, const InputFlowPort& port) {
    _queue.push_back({&node, &port});
    Run();
}

void ExecutionContext::Flow(const OutputFlowPort& port) {
    for (const OutputFlow& connection : port.Connections) {
        if (_hasDisabledNodes && F.Resolve(F.Get<ScriptComponent>(ScriptEntity).DisabledNodes)
                                     .Contains(connection.Node->ID)) {
            continue;
        }
        _queue.push_back({connection.Node, connection.Input, &port});
    }
}

void ExecutionContext::TakeBack(const OutputFlowPort& port) {
    // The same script can have nodes waiting in outer contexts too, so every context of that
    // script is searched. Items before _next have already been taken and must stay, because
    // removing them would shift the waiting ones to before that index.
    for (ExecutionContext* each = _execution.Innermost; each; each = each->_outer) {
        if (each->ScriptEntity != ScriptEntity) continue;
        auto& queue = each->_queue;
        const auto waiting = queue.begin() + static_cast<ptrdiff_t>(each->_next);
        queue.erase(std::remove_if(waiting, queue.end(),
                                   [&port](const auto& item) { return item.From == &port; }),
                    queue.end());
    }
}

EntityRef ExecutionContext::GetDataStoreEntity(const TrovNode& node) {
    auto& script = F.Get<ScriptComponent>(ScriptEntity);
    if (const EntityRef* found = F.Resolve(script.NodeDataStore).TryGet(node.ID)) return *found;
    const EntityRef entity = EntityUtils::Create(F);
    SetDataStoreEntity(node, entity);
    return entity;
}

void ExecutionContext::SetDataStoreEntity(const TrovNode& node, EntityRef entity) {
    F.Allocate(F.Get<ScriptComponent>(ScriptEntity).NodeDataStore).Add(node.ID, entity);
}

EntityRef ExecutionContext::GetEntity(GetEntityOption option) const {
    return simulation::GetEntity(F, ScriptOwner, option, ScriptEntity, ArgsEntity);
}

void ExecutionContext::ThrowNotConnected(const InputValuePort& port) const {
    std::string name;
    for (const auto& node : Graph.Nodes) {
        // The name is found by comparing the address of each field with that of the port. It stays
        // empty if no node of the graph contains the port.
        base::ForEachField(node->Class(), [&](const base::Field& field) {
            if (field.In(node.get()) == &port) name = field.Name;
        });
    }
    throw base::InvalidOperationError("The required input " + name + " isn't connected");
}

// Has to be called from a catch block, as InNode does, because current_exception attaches the
// error that is being handled there.
void ExecutionContext::ThrowFrom(const TrovNode& node, const char* error) const {
    throw ScriptError(base::CompositeFormat("Error while running script {0} on node {1}: {2}",
                                            Graph.Path, node.ReadableName, error),
                      std::current_exception());
}

EntityRef GetEntity(const Frame& f, EntityRef owner, GetEntityOption option, EntityRef scriptEntity,
                    EntityRef argsEntity) {
    // An owner without a TeamMember counts as part of team 1. The lookup is a lambda so that
    // options such as Owner or Script don't depend on a team at all.
    const auto team = [&] {
        const auto* member = f.TryGet<TeamMember>(owner);
        return member ? member->TeamEntity : TeamUtils::GetTeamByID(f, 1);
    };
    switch (option) {
        case GetEntityOption::Owner:
            return owner;
        case GetEntityOption::MainFighter:
            return TeamUtils::GetMainFighter(f, team());
        case GetEntityOption::BenchFighter:
            return TeamUtils::GetBenchFighter(f, team());
        case GetEntityOption::Team:
            return team();
        case GetEntityOption::EnemyTeam:
            return TeamUtils::GetEnemyTeam(f, team());
        case GetEntityOption::EnemyMain:
            return TeamUtils::GetMainFighter(f, TeamUtils::GetEnemyTeam(f, team()));
        case GetEntityOption::EnemyBench:
            return TeamUtils::GetBenchFighter(f, TeamUtils::GetEnemyTeam(f, team()));
        case GetEntityOption::Script:
            return scriptEntity;
        case GetEntityOption::World:
            return f.SingletonEntity<WorldComponent>();
        case GetEntityOption::PetOwner:
            return f.Get<PetComponent>(owner).Owner;
        case GetEntityOption::Args:
            return argsEntity;
    }
    throw base::InvalidOperationError("Unknown way to select an entity");
}

}  // namespace simulation
