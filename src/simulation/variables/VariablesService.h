#pragma once

#include <memory_resource>
#include <unordered_map>

#include "simulation/variables/VariableConstants.h"
#include "simulation/variables/VariableDef.h"

namespace simulation {

struct VariableListenerComponent;

/// Is told of changes of the variables that its listener entities watch.
class VariableListener : public AssetObject {
public:
    FIELDS_DERIVED(VariableListener, AssetObject)
    virtual void OnVariableChanged(Frame& f, EntityRef scope, EntityRef listenerEntity,
                                   AssetRef<VariableDef> variable, const TrovVariable& oldValue,
                                   const TrovVariable& newValue) const = 0;
};

/// A simulation's listener of class `T`, made when it is first asked for.
template <class T>
const T& DynamicListener(Frame& f) {
    constexpr std::string_view folder = "Dynamic/";
    constexpr AssetRef<T> reference(AssetGuid::FromPath(folder, T::kTypeName));
    if (const T* listener = f.FindAsset(reference)) return *listener;
    return f.Context().Assets.Add(std::make_unique<T>(), std::string(folder) + T::kTypeName);
}

enum class SetVarResult { Ignored, Added, Changed };

/// Reads and writes the named variables of entities. One for each simulation:
/// `Variables(f).GetVariable(f, fighter, VariableConstants::hp)`.
///
/// A variable that an entity doesn't hold reads as its definition's default. A value that is an
/// array belongs to its variable: a fresh one is taken over, one that belongs elsewhere is copied.
class VariablesService {
public:
    TrovVariable GetVariable(Frame& f, EntityRef entity, AssetRef<VariableDef> variable);
    /// None if the entity doesn't hold it.
    std::optional<TrovVariable> TryGetVariable(const Frame& f, EntityRef entity,
                                               AssetRef<VariableDef> variable);
    FP GetFloat(Frame& f, EntityRef entity, AssetRef<VariableDef> variable) {
        return GetVariable(f, entity, variable).GetFP();
    }
    bool GetBool(Frame& f, EntityRef entity, AssetRef<VariableDef> variable) {
        return GetVariable(f, entity, variable).GetBool();
    }
    bool HasVariable(const Frame& f, EntityRef entity, AssetRef<VariableDef> variable) const {
        return static_cast<bool>(Find(f, entity, variable));
    }
    /// An array is a temporary one.
    TrovVariable GetDefault(Frame& f, AssetRef<VariableDef> variable);

    /// While a stack hides the value, nobody is told of its change. Nothing happens for an entity
    /// that isn't there.
    SetVarResult SetVariable(Frame& f, EntityRef entity, AssetRef<VariableDef> variable,
                             const TrovVariable& value, bool forceSendVariableChangedEvent = false);
    /// For an entity that doesn't hold the variable yet. Returns the variable's entity.
    EntityRef AddVariable(Frame& f, EntityRef entity, AssetRef<VariableDef> variable,
                          const TrovVariable& value);

    // Variables whose value is a base with modifiers.
    FP GetVariableBase(Frame& f, EntityRef entity, AssetRef<VariableDef> variable);
    SetVarResult SetVariableBase(Frame& f, EntityRef entity, AssetRef<VariableDef> variable,
                                 FP value);
    void ModifyVariable(Frame& f, EntityRef entity, AssetRef<VariableDef> variable, FP additive,
                        FP multiplicative);

    // Values that hide the variable's own for a while; the lowest priority shows, of equal ones the
    // newest.
    EntityRef AddStack(Frame& f, EntityRef entity, AssetRef<VariableDef> variable,
                       const TrovVariable& value, int32_t priority);
    void ChangeStackValue(Frame& f, EntityRef stackEntity, const TrovVariable& value);
    void RemoveStack(Frame& f, EntityRef stackEntity);

    /// Between 0 and the maximum, if the variable is a resource.
    TrovVariable ClampResource(Frame& f, EntityRef entity, AssetRef<VariableDef> variable,
                               const TrovVariable& value);
    /// Makes an array belong to `parent`, copying it if it belongs elsewhere.
    TrovVariable HandlePointerVariables(Frame& f, EntityRef parent, const TrovVariable& value);

    /// Returns the listener's entity.
    EntityRef AddListener(Frame& f, EntityRef entity, AssetRef<VariableDef> variable,
                          AssetRef<VariableListener> listener);
    void InsertListener(EntityRef listenerEntity, const VariableListenerComponent& component);
    void SendVariableChangedEvents(Frame& f, EntityRef scope, AssetRef<VariableDef> variable,
                                   const TrovVariable& oldValue, const TrovVariable& newValue);
    /// Forgets the listeners. They are found anew in every tick.
    void Reset() { _listeners.clear(); }

private:
    struct Key {
        EntityRef Scope;
        AssetGuid Variable;
        friend bool operator==(const Key&, const Key&) = default;
    };
    struct KeyHash {
        size_t operator()(const Key& key) const {
            return static_cast<size_t>(key.Variable.Value) * 31 + key.Scope.Index;
        }
    };

    /// The variable's entity; null if the entity doesn't hold it.
    EntityRef Find(const Frame& f, EntityRef entity, AssetRef<VariableDef> variable) const;
    EntityRef FindOrAddDefault(Frame& f, EntityRef entity, AssetRef<VariableDef> variable);
    void Recalculate(Frame& f, EntityRef entity, EntityRef variableEntity);

    // They are found anew in every tick, for which this keeps the room.
    std::pmr::unsynchronized_pool_resource _memory;
    std::pmr::unordered_map<Key, std::pmr::vector<EntityRef>, KeyHash> _listeners{&_memory};
};

inline VariablesService& Variables(const Frame& f) {
    return f.Context().Service<VariablesService>();
}

}  // namespace simulation
