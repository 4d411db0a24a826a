#pragma once

#include "engine/animation/NodeAnimator.h"
#include "fight/effects/PropsController.h"
#include "fight/effects/SceneController.h"
#include "fight/timelines/TimelineClip.h"

namespace fight {

/// Shows or hides one prop.
class TogglePropClip final : public TimelineClip {
public:
    std::string PropName;
    bool Active = false;
    bool ResetPropOnStop = false;  ///< whether the prop's states apply again after the clip
    OBJECT_FIELDS(TogglePropClip, TimelineClip, PropName, Active, ResetPropOnStop)
    FORMER_FIELDS({"RevertActivationAtEnd", "ResetPropOnStop"})

protected:
    void OnBehaviourPlay() override;
    void OnBehaviourPause() override;

private:
    engine::Ref<PropsController> _props;
};

/// Switches the base state of the props.
class SwitchPropStateClip final : public TimelineClip {
public:
    std::string StateName;
    bool ResetStateOnStop = false;
    OBJECT_FIELDS(SwitchPropStateClip, TimelineClip, StateName, ResetStateOnStop)

protected:
    void OnBehaviourPlay() override;
    void OnBehaviourPause() override;

private:
    engine::Ref<PropsController> _props;
};

/// Pushes a state of the props for the duration of the clip.
class StackPropStateClip final : public TimelineClip {
public:
    std::string StateName;
    bool Additive = false;  ///< the state can show props but not hide them
    OBJECT_FIELDS(StackPropStateClip, TimelineClip, StateName, Additive)

protected:
    void OnBehaviourPlay() override;
    void OnBehaviourPause() override;

private:
    engine::Ref<PropsController> _props;
};

/// Plays an animation on a prop: `AnimationClip` if it is set, otherwise the character's clip with
/// the ID `AnimationId`.
class PropAnimationClip final : public TimelineClip {
public:
    std::string PropName;
    engine::Ref<engine::AnimationClip> AnimationClip;
    std::string AnimationId;
    OBJECT_FIELDS(PropAnimationClip, TimelineClip, PropName, AnimationClip, AnimationId)

protected:
    void OnBehaviourPlay() override;
    void ProcessFrame() override;
    void OnBehaviourPause() override;

private:
    engine::Ref<engine::NodeAnimator> _animator;
    engine::Animator::ClipId _id = 0;
};

/// Activates another scene of the arena.
class SwitchSceneStateClip final : public TimelineClip {
public:
    SwitchSceneStateClip() { BindingId = "Environment_Root"; }

    std::string SceneName;
    OBJECT_FIELDS(SwitchSceneStateClip, TimelineClip, SceneName)

protected:
    void OnBehaviourPlay() override;
};

}  // namespace fight
