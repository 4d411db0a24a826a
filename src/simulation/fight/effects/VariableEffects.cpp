/*
 * Changes variables of the target while an effect lasts and takes the change back afterwards.
 * OnAdd adds the modifier, OnChange adds only the difference from the old one, and OnRemove
 * subtracts the current one, so the total returns to zero as long as OnChange hears of every
 * change. The additive and multiplicative classes do the same and differ only in which of the last
 * two arguments of ModifyVariable they fill. Boolean variables use a stack instead, whose entity
 * is kept in ScriptEntity.
 */
#include "simulation/fight/effects/VariableEffects.h"

#include "base/Exception.h"
#include "simulation/fight/fighters/FightingUtils.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {

void AttributeEffectData::OnAdd(Frame& f, EffectInstanceComponent& instance) const {
    const VariableDef* definition = f.FindAsset(Variable);
    if (definition && definition->Type == VariableType::Bool) {
        // The returned entity is the handle that OnRemove needs to take back exactly this stack
        // and leave those of other effects in place.
        instance.ScriptEntity = Variables(f).AddStack(f, instance.Target, Variable, true, 0);
    } else if (definition && definition->Type == VariableType::FP &&
               definition->SetBehavior == VariableSetBehavior::ModifyBase) {
        Variables(f).ModifyVariable(f, instance.Target, Variable, instance.WithModifier, 0);
    }
    EffectData::OnAdd(f, instance);
}

void AttributeEffectData::OnRemove(Frame& f, EffectInstanceComponent& instance) const {
    const VariableDef* definition = f.FindAsset(Variable);
    if (!definition) return;
    if (definition->Type == VariableType::Bool) {
        if (f.Exists(instance.ScriptEntity)) Variables(f).RemoveStack(f, instance.ScriptEntity);
    } else if (definition->Type != VariableType::FP) {
        throw base::InvalidOperationError("def.Type == VariableType.FP");
    } else if (definition->SetBehavior != VariableSetBehavior::ModifyBase) {
        throw base::InvalidOperationError("def.SetBehavior == VariableSetBehavior.ModifyBase");
    } else {
        Variables(f).ModifyVariable(f, instance.Target, Variable, -instance.WithModifier, 0);
    }
}

void AttributeEffectData::OnChange(Frame& f, EffectInstanceComponent& instance,
                                   FP oldModifier) const {
    const VariableDef* definition = f.FindAsset(Variable);
    if (definition && definition->Type == VariableType::FP &&
        definition->SetBehavior == VariableSetBehavior::ModifyBase) {
        // With a modifier that goes from 5 to 8, OnAdd has added 5, this adds 3, and OnRemove
        // later subtracts 8.
        Variables(f).ModifyVariable(f, instance.Target, Variable,
                                    instance.WithModifier - oldModifier, 0);
    }
}

std::string AttributeEffectData::GetDebugName(const Frame& f) const {
    const VariableDef* definition = f.FindAsset(Variable);
    // Keeps what follows the last slash, so "a/b/Speed" gives "Speed". Without a slash, rfind
    // returns npos, adding 1 wraps it to 0, and the whole string is kept.
    return definition ? definition->Value.substr(definition->Value.rfind('/') + 1) : "?";
}

void AdditiveVariableModifierEffectData::OnAdd(Frame& f, EffectInstanceComponent& instance) const {
    // Unlike AttributeEffectData, this doesn't look at the variable's type or set behavior first.
    Variables(f).ModifyVariable(f, instance.Target, Variable, instance.WithModifier, 0);
    EffectData::OnAdd(f, instance);
}

void AdditiveVariableModifierEffectData::OnRemove(Frame& f,
                                                  EffectInstanceComponent& instance) const {
    Variables(f).ModifyVariable(f, instance.Target, Variable, -instance.WithModifier, 0);
}

void AdditiveVariableModifierEffectData::OnChange(Frame& f, EffectInstanceComponent& instance,
                                                  FP oldModifier) const {
    Variables(f).ModifyVariable(f, instance.Target, Variable, instance.WithModifier - oldModifier,
                                0);
}

void MultiplicativeVariableModifierEffectData::OnAdd(Frame& f,
                                                     EffectInstanceComponent& instance) const {
    Variables(f).ModifyVariable(f, instance.Target, Variable, 0, instance.WithModifier);
    EffectData::OnAdd(f, instance);
}

void MultiplicativeVariableModifierEffectData::OnRemove(Frame& f,
                                                        EffectInstanceComponent& instance) const {
    // The multiplier is undone by adding its negative, not by dividing: 0.2 raised to 0.5 was
    // passed as 0.2 and 0.3, and is removed as -0.5.
    Variables(f).ModifyVariable(f, instance.Target, Variable, 0, -instance.WithModifier);
}

void MultiplicativeVariableModifierEffectData::OnChange(Frame& f, EffectInstanceComponent& instance,
                                                        FP oldModifier) const {
    Variables(f).ModifyVariable(f, instance.Target, Variable, 0,
                                instance.WithModifier - oldModifier);
}

void ResetComboSequenceEffectData::OnRemove(Frame& f, EffectInstanceComponent& instance) const {
    // A replaced instance leaves the sequence running, because its successor carries on. The
    // variable is restored in either case, by the base call below.
    if (instance.RemoveReason != EffectRemoveReason::Replaced &&
        f.Has<FighterComponent>(instance.Target)) {
        FightingUtils::ResetComboSequence(f, instance.Target);
    }
    AttributeEffectData::OnRemove(f, instance);
}

}  // namespace simulation
