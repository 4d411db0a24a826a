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
    bool ResetPropOnStop = false;  ///< it is as the props' state says again when this ends
    OBJECT_FIELDS(TogglePropClip, TimelineClip, PropName, Active, ResetPropOnStop)
    FORMER_FIELDS({"RevertActivationAtEnd", "ResetPropOnStop"})

protected:
    void OnBehaviourPlay() override;
    void OnBehaviourPause() override;

private:
    engine::Ref<PropsController> _props;
};

/// Changes the props' base state.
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

/// Lays a state over the props' others for its time.
class StackPropStateClip final : public TimelineClip {
public:
    std::string StateName;
    bool Additive = false;  ///< only shows props
    OBJECT_FIELDS(StackPropStateClip, TimelineClip, StateName, Additive)

protected:
    void OnBehaviourPlay() override;
    void OnBehaviourPause() override;

private:
    engine::Ref<PropsController> _props;
};

/// Lets a prop play a clip: this one, or the one that the character has by that id.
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

/// Makes another one of the arena's scenes the active one.
class SwitchSceneStateClip final : public TimelineClip {
public:
    SwitchSceneStateClip() { BindingId = "Environment_Root"; }

    std::string SceneName;
    OBJECT_FIELDS(SwitchSceneStateClip, TimelineClip, SceneName)

protected:
    void OnBehaviourPlay() override;
};

}  // namespace fight
