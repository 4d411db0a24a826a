#pragma once

#include "simulation/core/ListenerIndex.h"
#include "simulation/core/System.h"
#include "simulation/model/EffectComponents.h"
#include "simulation/model/EntityUtils.h"
#include "simulation/scripts/runtime/TrovStateNode.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {

/// Identifies the input of a state node for which listeners are created. A value node calls one of
/// these functions for each thing that its output depends on:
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
    /// Listens for effects that are added to or removed from `scope`.
    void GenerateStatusEffectListener(ExecutionContext& ctx, const TrovNode& forNode,
                                      EntityRef scope) const;
    /// Listens for fighters of the team that change places.
    void GenerateTagOutListener(ExecutionContext& ctx, const TrovNode& forNode,
                                EntityRef team) const;
    void GenerateTutorialListener(ExecutionContext& ctx, const TrovNode& forNode,
                                  TutorialMessageType messageType) const;

private:
    /// Returns the entity that owns the listeners of this input.
    EntityRef GetParent(Frame& f) const;
    template <class MakeListener>
    void Generate(ExecutionContext& ctx, StateNodeListenerKey key, EntityRef scope,
                  const MakeListener& make) const;
};

/// Enters a script at the node that a listener entity refers to, by calling `enter` in a new run.
/// Does nothing if the script or the listener's owner no longer exists.
void UseListeningNode(Frame& f, EntityRef listenerEntity,
                      const std::function<void(ExecutionContext& ctx, const TrovNode& node)>& enter,
                      EntityRef argsEntity = {});

/// Makes the state node that a listener entity was created for evaluate its input again, if the
/// node is active.
void NotifyStateNode(Frame& f, EntityRef listenerEntity);

/// Enters the node that a listener entity refers to, through the given port.
void EnterNode(Frame& f, EntityRef listenerEntity, const char* port);

class StateNodeVariableListener : public VariableListener {
public:
    OBJECT_FIELDS(StateNodeVariableListener, VariableListener)
    void OnVariableChanged(Frame& f, EntityRef scope, EntityRef listenerEntity,
                           AssetRef<VariableDef> variable, const TrovVariable& oldValue,
                           const TrovVariable& newValue) const override;
};

/// The listeners of one kind. Each listener is an entity with a component `C`. Every simulation has
/// its own instance.
template <class C>
class ListenersService {
public:
    void FindListeners(const Frame& f) { _index.Collect<C>(f, KeyOf); }
    void Reset() { _index.Clear(); }
    EntityRef AddListener(Frame& f, const C& component) {
        const EntityRef entity = EntityUtils::Create(f);
        f.Set(entity, component);
        _index.Insert(KeyOf(component), entity);
        return entity;
    }
    /// Notifies all listeners that listen to the same thing as `component`.
    void Notify(Frame& f, const C& component) {
        _index.ForEach(KeyOf(component),
                       [&f](EntityRef listener) { NotifyStateNode(f, listener); });
    }

private:
    static ListenerIndex::Key KeyOf(const C& component) {
        if constexpr (requires { component.Entity; }) {
            return {component.Entity, 0};
        } else {
            return {{}, static_cast<int64_t>(component.MessageType)};
        }
    }

    ListenerIndex _index;
};

/// Collects the listeners of one kind again in every tick.
template <class C, class Service = ListenersService<C>>
class ListenersSystem : public System {
public:
    void Update(Frame& f) override { f.Service<Service>().FindListeners(f); }
    void OnRollback(Frame& f) override { f.Service<Service>().Reset(); }
};

}  // namespace simulation
