/*
 * Lets timeline clips change props and switch the active scene. At its start a clip looks up the
 * controller it is bound to and, where its end has something to undo, keeps what it found so that
 * the end acts on the same object. Without a controller the clips change nothing, and the scene
 * clip logs a warning.
 */
#include "fight/clips/PropClips.h"

#include "engine/device/Log.h"

namespace fight {

void TogglePropClip::OnBehaviourPlay() {
    _props = FindBound<PropsController>();
    if (_props) _props->ToggleProp(PropName, Active);
}

void TogglePropClip::OnBehaviourPause() {
    if (_props && ResetPropOnStop) _props->ResetPropActivation(PropName);
}

void SwitchPropStateClip::OnBehaviourPlay() {
    _props = FindBound<PropsController>();
    if (_props) _props->SwitchState(StateName);
}

void SwitchPropStateClip::OnBehaviourPause() {
    if (_props && ResetStateOnStop) _props->SwitchToDefaultState();
}

void StackPropStateClip::OnBehaviourPlay() {
    _props = FindBound<PropsController>();
    // The clip passes itself as the key of its state, so that its end removes this state and not
    // one that another clip pushed.
    if (_props) _props->PushState(StateName, Additive, this);
}

void StackPropStateClip::OnBehaviourPause() {
    if (_props) _props->PopState(this);
}

void PropAnimationClip::OnBehaviourPlay() {
    const PropsController* const props = FindBound<PropsController>();
    engine::Node* const prop = props ? props->GetPropInstance(PropName) : nullptr;
    engine::AnimationClip* const clip = AnimationClip ? AnimationClip.Get()
                                        : props       ? props->GetPropAnimationClip(AnimationId)
                                                      : nullptr;
    if (!prop || !clip) return;
    _animator = prop->GetOrAddComponent<engine::NodeAnimator>();
    auto& clips = _animator->Clips;
    // The animator is given the clip by name in the next step, so the clip must be in its list by
    // then. The search keeps a repeated play from listing it twice.
    if (std::find(clips.begin(), clips.end(), clip) == clips.end()) clips.emplace_back(clip);
    _id = _animator->AddClip(clip->Name());
}

void PropAnimationClip::ProcessFrame() {
    if (_animator) _animator->SetClipTime(_id, Time());
}

void PropAnimationClip::OnBehaviourPause() {
    if (!_animator) return;
    // Rewinding needs the animator to still have the clip, so it comes before the removal.
    // Otherwise the prop would stay in the pose of the last frame.
    _animator->SetClipTime(_id, 0);
    _animator->Evaluate();  // return to the start of the clip
    _animator->RemoveClip(_id);
    _animator = nullptr;
}

void SwitchSceneStateClip::OnBehaviourPlay() {
    auto* const scenes = FindBound<SceneController>();
    if (!scenes) return engine::Log::Warning("SwitchSceneStateBehaviour: No Scene controller!");
    scenes->SetActiveScene(SceneName);
}

}  // namespace fight
