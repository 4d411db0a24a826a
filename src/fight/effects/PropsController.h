#pragma once

#include "engine/animation/NodeAnimator.h"
#include "engine/assets/AssetHandle.h"
#include "engine/assets/ReadAsset.h"
#include "fight/figures/AttachmentTransforms.h"

namespace fight {

enum class PropType { BuiltInObject = 0, AssetReference = 2 };
ENUM_NAMES(PropType, BuiltInObject, AssetReference)

/// An object that a model shows at times: either a node of the model or an instance of a template.
struct PropDefinition final : ITransformReference {
    std::string Name;
    std::string Uid;  ///< identifies the prop for overrides
    bool EnabledByDefault = false;
    PropType Type = PropType::BuiltInObject;
    std::string AssetReference;  ///< address of the template
    std::string RelativeTo = "Root";
    /// Path from `RelativeTo` to the prop's node, or to the parent of the template's instance.
    std::string RelativeTransformPath;
    /// Position and rotation of the template's instance, the latter in degrees.
    engine::Vector3 PositionOffset, RotationOffset;
    FIELDS(PropDefinition, Name, Uid, EnabledByDefault, Type, AssetReference, RelativeTo,
           RelativeTransformPath, PositionOffset, RotationOffset)

    void Load();
    void Unload() { _template.Release(); }

    const std::string& Id() const override { return Name; }
    const std::string& RelativeToTransformId() const override { return RelativeTo; }
    engine::Node* Resolve(engine::Node* relativeTo) override;

    engine::Ref<engine::Node> PropInstance;

private:
    engine::AssetHandle<engine::NodeAsset> _template;
};

/// An animation clip for props.
struct PropAnimation {
    std::string Id, ClipAsset;
    FIELDS(PropAnimation, Id, ClipAsset)

    engine::AssetHandle<engine::AnimationClip> Handle;
};

/// Replaces props and animations of the `PropsController` on the same node, for one variant of a
/// model.
class PropsOverrideController final : public engine::Component {
public:
    std::vector<PropDefinition> PropOverrides;
    std::vector<PropAnimation> AnimationOverrides;
    OBJECT_FIELDS(PropsOverrideController, Component, PropOverrides, AnimationOverrides)
};

/// Shows and hides the props of a model according to named states: a base state and, on top of it,
/// the states that timelines push.
class PropsController final : public engine::Component, public ITransformReferencesProvider {
public:
    /// The name of the state that shows the props with `EnabledByDefault`.
    static constexpr std::string_view DefaultStateName = "default";

    struct PropStateSettings {
        std::string PropName;
        bool Active = false;
        FIELDS(PropStateSettings, PropName, Active)
    };
    struct PropState {
        std::string Name;
        std::vector<PropStateSettings> Settings;
        FIELDS(PropState, Name, Settings)
    };
    std::vector<PropDefinition> Props;
    std::vector<PropState> States;
    std::vector<PropAnimation> Animations;
    OBJECT_FIELDS(PropsController, Component, Props, States, Animations)

    /// Finds the nodes of the props. Call it once the model's nodes exist.
    void ResolveProps();
    void SwitchToDefaultState();
    /// Changes the base state.
    void SwitchState(std::string_view state);
    /// `reference` identifies the caller, who can push one state at a time. An additive state only
    /// shows props; the states below it determine all others.
    void PushState(std::string_view state, bool additive, const void* reference);
    void PopState(const void* reference);
    void PopState();

    /// Shows or hides a prop until the next change of a state that contains it.
    void ToggleProp(std::string_view prop, bool active);
    /// Shows or hides a prop according to the current states.
    void ResetPropActivation(std::string_view prop);
    bool IsPropActive(std::string_view prop) const;
    bool IsPropEnabledByDefault(std::string_view prop) const;
    /// Returns null if the prop is unknown or its node wasn't found.
    engine::Node* GetPropInstance(std::string_view prop) const;
    engine::AnimationClip* GetPropAnimationClip(std::string_view id) const;

    const std::vector<std::string>& TransformIds() const override { return _propIds; }
    ITransformReference* TryGetTransformReference(std::string_view id) override;
    engine::Node* TryGetTransform(std::string_view id) override { return GetPropInstance(id); }

    void OnCreate() override;
    void OnDestroy() override;

private:
    struct Pushed {
        const PropState* State;
        const void* Reference;
        bool Additive;
    };

    void ApplyOverrides();
    const PropDefinition* Find(std::string_view prop) const;
    const PropState* FindState(std::string_view name) const;
    void RefreshState();
    /// Refreshes all props after `removed` has left the stack.
    void RefreshStateWithout(const PropState& removed);

    PropState _default;
    const PropState* _base = &_default;
    std::vector<Pushed> _stack;  // the top is last
    std::vector<std::string> _propIds;
};

}  // namespace fight
