#pragma once

#include "simulation/fight/effects/EffectData.h"

namespace simulation {

/// Makes a boolean variable of the target true, or adds to a number, as long as the effect lasts.
class AttributeEffectData : public EffectData {
public:
    AssetRef<VariableDef> Variable;
    OBJECT_FIELDS(AttributeEffectData, EffectData, Variable)

    void OnAdd(Frame& f, EffectInstanceComponent& instance) const override;
    void OnRemove(Frame& f, EffectInstanceComponent& instance) const override;
    void OnChange(Frame& f, EffectInstanceComponent& instance, FP oldModifier) const override;
    /// The variable's.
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

/// The fighter's string of attacks is over with the effect, unless a new one took its place.
class ResetComboSequenceEffectData : public AttributeEffectData {
public:
    OBJECT_FIELDS(ResetComboSequenceEffectData, AttributeEffectData)

    void OnRemove(Frame& f, EffectInstanceComponent& instance) const override;
};

}  // namespace simulation
