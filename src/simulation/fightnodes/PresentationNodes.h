#pragma once

#include "simulation/model/NodeComponents.h"
#include "simulation/scripts/runtime/TrovStateNode.h"

/// Nodes that don't affect the fight. They tell the presentation what to show, either once or as
/// long as they are active.
namespace simulation {

/// Shows a callout text for the target. If no target is connected, nothing happens and the flow
/// isn't continued.
class ShowCalloutTextNode : public TrovActionNode {
public:
    InputValuePort Target;
    AssetRef<UICalloutEffectData> CalloutData;
    OBJECT_FIELDS(ShowCalloutTextNode, TrovActionNode, Target, CalloutData)
    void Execute(ExecutionContext& ctx) const override;
};

/// Shows words of praise to the player. If no target is connected, nothing happens and the flow
/// isn't continued.
class ShowUIAffirmationNode : public TrovActionNode {
public:
    InputValuePort Target;
    AssetRef<UIAffirmationData> AffirmationData;
    OBJECT_FIELDS(ShowUIAffirmationNode, TrovActionNode, Target, AffirmationData)
    void Execute(ExecutionContext& ctx) const override;
};

class ToggleHudVisibilityActionNode : public TrovActionNode {
public:
    bool ToggleHud = false;  // true shows the HUD, false hides it
    OBJECT_FIELDS(ToggleHudVisibilityActionNode, TrovActionNode, ToggleHud)
    void Execute(ExecutionContext& ctx) const override;
};

class ShowUIIconStateNode : public UpdatingStateNode<ActiveShowUIIconComponent> {
public:
    InputValuePort Target, Progress;
    AssetRef<UIIconEffectData> Icon;
    OBJECT_FIELDS(ShowUIIconStateNode, TrovStateNode, Target, Progress, Icon)

protected:
    bool TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const override;
    void HandleUpdate(ExecutionContext& ctx, EntityRef stateEntity,
                      ActiveShowUIIconComponent& state) const override;
};

class ShowUIGaugeStateNode : public UpdatingStateNode<ActiveShowUIGaugeComponent> {
public:
    InputValuePort Target, Progress, CurrentState, NumPips;
    AssetRef<UIGaugeEffectData> Data;
    OBJECT_FIELDS(ShowUIGaugeStateNode, TrovStateNode, Target, Progress, CurrentState, NumPips,
                  Data)

protected:
    bool TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const override;
    void HandleUpdate(ExecutionContext& ctx, EntityRef stateEntity,
                      ActiveShowUIGaugeComponent& state) const override;
};

class SetCharacterPortraitStateNode
    : public TrovStateNodeTyped<ActiveSetCharacterPortraitComponent> {
public:
    InputValuePort Target;
    CharacterPortraitState State{};
    OBJECT_FIELDS(SetCharacterPortraitStateNode, TrovStateNode, Target, State)

protected:
    bool TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const override;
};

/// Draws an entity in front of all fighters.
class FighterRenderPriorityStateNode
    : public TrovStateNodeTyped<ActiveFighterRenderPriorityComponent> {
public:
    InputValuePort PriorityTarget;
    OBJECT_FIELDS(FighterRenderPriorityStateNode, TrovStateNode, PriorityTarget)

protected:
    bool TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const override;
};

}  // namespace simulation
