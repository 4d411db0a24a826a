#pragma once

#include <unordered_map>

#include "simulation/core/System.h"
#include "simulation/model/EffectComponents.h"
#include "simulation/model/EntityUtils.h"
#include "simulation/scripts/runtime/TrovStateNode.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {

/// For which input of which state node listeners are registered. Value nodes call one of these for
/// each thing that their output depends on:
///
///     void GetVariableNode::GenerateListeners(ExecutionContext& ctx,
///                                             const ListenerGenerationData& data) const {
///         data.GenerateListener(ctx, *this, ctx.GetEntity(Entity), VariableName);
///     }
struct ListenerGenerationData {
    const TrovNode& SourceNode;
    int32_t InputId;
    EntityRef StateEntity;

    void GenerateListener(ExecutionContext& ctx, const TrovNode& forNode, EntityRef scope,
                          AssetRef<VariableDef> variable) const;
    /// Effects of `scope` come and go.
    void GenerateStatusEffectListener(ExecutionContext& ctx, const TrovNode& forNode,
                                      EntityRef scope) const;
    /// Fighters of the team change places.
    void GenerateTagOutListener(ExecutionContext& ctx, const TrovNode& forNode,
                                EntityRef team) const;
    void GenerateTutorialListener(ExecutionContext& ctx, const TrovNode& forNode,
                                  TutorialMessageType messageType) const;

private:
    /// To whom the listeners of this input belong.
    EntityRef GetParent(Frame& f) const;
    template <class MakeListener>
    void Generate(ExecutionContext& ctx, StateNodeListenerKey key, EntityRef scope,
                  const MakeListener& make) const;
};

/// Calls `enter` for the node that a listener entity names, in a run of its script. Nothing happens
/// if the script, or what the listener belongs to, is gone.
void UseListeningNode(Frame& f, EntityRef listenerEntity,
                      const std::function<void(ExecutionContext& ctx, const TrovNode& node)>& enter,
                      EntityRef argsEntity = {});

/// Lets the state node that a listener entity was made for look at its input again, if it is
/// active.
void NotifyStateNode(Frame& f, EntityRef listenerEntity);

/// Enters the node that a listener entity names by one of its ports.
void EnterNode(Frame& f, EntityRef listenerEntity, const char* port);

class StateNodeVariableListener : public VariableListener {
public:
    OBJECT_FIELDS(StateNodeVariableListener, VariableListener)
    void OnVariableChanged(Frame& f, EntityRef scope, EntityRef listenerEntity,
                           AssetRef<VariableDef> variable, const TrovVariable& oldValue,
                           const TrovVariable& newValue) const override;
};

/// Finds listener entities by what they listen to.
class ListenerIndex {
public:
    void Reset() { _listeners.clear(); }
    void InsertListener(EntityRef listenerEntity, int64_t key) {
        _listeners[key].push_back(listenerEntity);
    }
    void Notify(Frame& f, int64_t key);

private:
    std::unordered_map<int64_t, std::vector<EntityRef>> _listeners;
};

/// The listeners of one kind, each an entity with a component `C`. One for each simulation.
template <class C>
class ListenersService {
public:
    void Reset() { _index.Reset(); }
    void InsertListener(EntityRef listenerEntity, const C& component) {
        _index.InsertListener(listenerEntity, KeyOf(component));
    }
    EntityRef AddListener(Frame& f, const C& component) {
        const EntityRef entity = EntityUtils::Create(f);
        f.Set(entity, component);
        InsertListener(entity, component);
        return entity;
    }
    /// Tells all that listen to the same as `component` would.
    void Notify(Frame& f, const C& component) { _index.Notify(f, KeyOf(component)); }

private:
    static int64_t KeyOf(const C& component) {
        if constexpr (requires { component.Entity; }) {
            return int64_t{component.Entity.Index} << 32 | component.Entity.Version;
        } else {
            return static_cast<int64_t>(component.MessageType);
        }
    }

    ListenerIndex _index;
};

/// Finds the listeners of one kind anew in every tick.
template <class C, class Service = ListenersService<C>>
class ListenersSystem : public System {
public:
    void Update(Frame& f) override {
        auto& service = f.Service<Service>();
        service.Reset();
        for (auto [entity, component] : f.Filter<C>()) service.InsertListener(entity, component);
    }
    void OnRollback(Frame& f) override { f.Service<Service>().Reset(); }
};

}  // namespace simulation
