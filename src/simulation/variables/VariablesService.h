#pragma once

#include "simulation/core/ListenerIndex.h"
#include "simulation/variables/VariableConstants.h"
#include "simulation/variables/VariableDef.h"

namespace simulation {

/// Called when one of the variables that its listener entities watch changes.
class VariableListener : public AssetObject {
public:
    FIELDS_DERIVED(VariableListener, AssetObject)
    virtual void OnVariableChanged(Frame& f, EntityRef scope, EntityRef listenerEntity,
                                   AssetRef<VariableDef> variable, const TrovVariable& oldValue,
                                   const TrovVariable& newValue) const = 0;
};

/// Returns the simulation's listener of class `T`, which is created on first use.
template <class T>
const T& DynamicListener(Frame& f) {
    constexpr std::string_view folder = "Dynamic/";
    constexpr AssetRef<T> reference(AssetGuid::FromPath(folder, T::kTypeName));
    if (const T* listener = f.FindAsset(reference)) return *listener;
    return f.Context().Assets.Add(std::make_unique<T>(), std::string(folder) + T::kTypeName);
}

enum class SetVarResult { Ignored, Added, Changed };

/// Reads and writes the named variables of entities. Each simulation has one instance:
/// `Variables(f).GetVariable(f, fighter, VariableConstants::hp)`.
///
/// If an entity doesn't have a variable, reading it returns the default from the variable's
/// definition. An array is owned by the variable that stores it. An array without an owner is taken
/// over, and one that already has an owner is copied.
class VariablesService {
public:
    TrovVariable GetVariable(Frame& f, EntityRef entity, AssetRef<VariableDef> variable);
    /// Returns nothing if the entity doesn't have the variable.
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
    /// Returns the default from the variable's definition. An array is temporary: it is destroyed
    /// at the end of the tick.
    TrovVariable GetDefault(Frame& f, AssetRef<VariableDef> variable);

    /// If the variable's own value is hidden by a stacked one, listeners aren't notified of the
    /// change. Does nothing if the entity doesn't exist.
    SetVarResult SetVariable(Frame& f, EntityRef entity, AssetRef<VariableDef> variable,
                             const TrovVariable& value, bool forceSendVariableChangedEvent = false);
    /// Adds a variable that the entity doesn't have yet. Returns the variable's entity.
    EntityRef AddVariable(Frame& f, EntityRef entity, AssetRef<VariableDef> variable,
                          const TrovVariable& value);

    // Variables whose value is calculated from a base value and modifiers.
    FP GetVariableBase(Frame& f, EntityRef entity, AssetRef<VariableDef> variable);
    SetVarResult SetVariableBase(Frame& f, EntityRef entity, AssetRef<VariableDef> variable,
                                 FP value);
    void ModifyVariable(Frame& f, EntityRef entity, AssetRef<VariableDef> variable, FP additive,
                        FP multiplicative);

    // Stacked values, which temporarily hide the variable's own value. The one with the lowest
    // priority is visible, and among equal ones the newest.
    EntityRef AddStack(Frame& f, EntityRef entity, AssetRef<VariableDef> variable,
                       const TrovVariable& value, int32_t priority);
    void ChangeStackValue(Frame& f, EntityRef stackEntity, const TrovVariable& value);
    void RemoveStack(Frame& f, EntityRef stackEntity);

    /// Limits the value of a resource to the range from 0 to its maximum. Other values are returned
    /// unchanged.
    TrovVariable ClampResource(Frame& f, EntityRef entity, AssetRef<VariableDef> variable,
                               const TrovVariable& value);
    /// Makes `parent` the owner of an array. If the array already has an owner, returns a copy.
    /// Other values are returned unchanged.
    TrovVariable HandlePointerVariables(Frame& f, EntityRef parent, const TrovVariable& value);

    /// Returns the listener's entity.
    EntityRef AddListener(Frame& f, EntityRef entity, AssetRef<VariableDef> variable,
                          AssetRef<VariableListener> listener);
    void SendVariableChangedEvents(Frame& f, EntityRef scope, AssetRef<VariableDef> variable,
                                   const TrovVariable& oldValue, const TrovVariable& newValue);
    void FindListeners(const Frame& f);
    void Reset() { _listeners.Clear(); }

private:
    /// Returns the variable's entity, or null if `entity` doesn't have the variable.
    EntityRef Find(const Frame& f, EntityRef entity, AssetRef<VariableDef> variable) const;
    EntityRef FindOrAddDefault(Frame& f, EntityRef entity, AssetRef<VariableDef> variable);
    void Recalculate(Frame& f, EntityRef entity, EntityRef variableEntity);

    ListenerIndex _listeners;
};

inline VariablesService& Variables(const Frame& f) {
    return f.Context().Service<VariablesService>();
}

}  // namespace simulation
