#pragma once

#include "engine/animation/NodeAnimator.h"
#include "engine/assets/AssetHandle.h"
#include "engine/assets/ReadAsset.h"
#include "fight/figures/AttachmentTransforms.h"

namespace fight {

enum class PropType { BuiltInObject = 0, AssetReference = 2 };
ENUM_NAMES(PropType, BuiltInObject, AssetReference)

/// A thing that a model carries now and then: a node of its own, or a template that is put there.
struct PropDefinition final : ITransformReference {
    std::string Name;
    std::string Uid;  ///< by which an override finds it
    bool EnabledByDefault = false;
    PropType Type = PropType::BuiltInObject;
    std::string AssetReference;  ///< the template's address
    std::string RelativeTo = "Root";
    /// From there to the node itself, or to the one that the template's copy hangs on.
    std::string RelativeTransformPath;
    engine::Vector3 PositionOffset, RotationOffset;  ///< of the copy; degrees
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

/// A clip for props.
struct PropAnimation {
    std::string Id, ClipAsset;
    FIELDS(PropAnimation, Id, ClipAsset)

    engine::AssetHandle<engine::AnimationClip> Handle;
};

/// Stands beside a `PropsController` and replaces some of what it has, for one variant of a model.
class PropsOverrideController final : public engine::Component {
public:
    std::vector<PropDefinition> PropOverrides;
    std::vector<PropAnimation> AnimationOverrides;
    OBJECT_FIELDS(PropsOverrideController, Component, PropOverrides, AnimationOverrides)
};

/// Shows and hides the props of a model by named states: a base state, and above it those that
/// timelines push while they need them.
class PropsController final : public engine::Component, public ITransformReferencesProvider {
public:
    /// The state in which those props show that are enabled by default.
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

    /// Finds the props, once the model's nodes are there.
    void ResolveProps();
    void SwitchToDefaultState();
    /// Changes the base state.
    void SwitchState(std::string_view state);
    /// `reference` is whoever pushes, who has one state at a time. An additive state only shows
    /// props; all others are as the states below say.
    void PushState(std::string_view state, bool additive, const void* reference);
    void PopState(const void* reference);
    void PopState();

    /// Shows or hides a prop until the next change of state that names it.
    void ToggleProp(std::string_view prop, bool active);
    void ResetPropActivation(std::string_view prop) { RefreshState(prop); }
    bool IsPropActive(std::string_view prop) const;
    bool IsPropEnabledByDefault(std::string_view prop) const;
    /// Null for one that isn't known or wasn't found.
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
    /// Brings one prop, or all, to what its state says.
    void RefreshState(std::string_view prop = {});

    PropState _default;
    const PropState* _base = &_default;
    std::vector<Pushed> _stack;  // the top is last
    std::vector<std::string> _propIds;
};

}  // namespace fight
