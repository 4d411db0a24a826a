#pragma once

#include "simulation/fight/effects/EffectData.h"

namespace simulation {

/// As long as the effect lasts, sets a boolean variable of the target to true or adds to a numeric
/// one.
class AttributeEffectData : public EffectData {
public:
    AssetRef<VariableDef> Variable;
    OBJECT_FIELDS(AttributeEffectData, EffectData, Variable)

    void OnAdd(Frame& f, EffectInstanceComponent& instance) const override;
    void OnRemove(Frame& f, EffectInstanceComponent& instance) const override;
    void OnChange(Frame& f, EffectInstanceComponent& instance, FP oldModifier) const override;
    /// Returns the variable's name.
    std::string GetDebugName(const Frame& f) const override;
};

class AdditiveVariableModifierEffectData : public EffectData {
public:
    AssetRef<VariableDef> Variable;
    OBJECT_FIELDS(AdditiveVariableModifierEffectData, EffectData, Variable)

    void OnAdd(Frame& f, EffectInstanceComponent& instance) const override;
    void OnRemove(Frame& f, EffectInstanceComponent& instance) const override;
    void OnChange(Frame& f, EffectInstanceComponent& instance, FP oldModifier) const override;
};

class MultiplicativeVariableModifierEffectData : public EffectData {
public:
    AssetRef<VariableDef> Variable;
    OBJECT_FIELDS(MultiplicativeVariableModifierEffectData, EffectData, Variable)

    void OnAdd(Frame& f, EffectInstanceComponent& instance) const override;
    void OnRemove(Frame& f, EffectInstanceComponent& instance) const override;
    void OnChange(Frame& f, EffectInstanceComponent& instance, FP oldModifier) const override;
};

/// Resets the fighter's combo sequence when the effect ends, unless a new instance has replaced it.
class ResetComboSequenceEffectData : public AttributeEffectData {
public:
    OBJECT_FIELDS(ResetComboSequenceEffectData, AttributeEffectData)

    void OnRemove(Frame& f, EffectInstanceComponent& instance) const override;
};

}  // namespace simulation
