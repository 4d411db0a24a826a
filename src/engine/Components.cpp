/*
 * Links the engine's component and asset classes to their registries, and the systems that need an
 * update in each frame to the frame loop. The two functions are independent: a world can step its
 * components without their having been registered by name.
 */
#include "engine/Components.h"

#include "engine/animation/NodeAnimator.h"
#include "engine/audio/AudioBehaviours.h"
#include "engine/audio/AudioGlobal.h"
#include "engine/cameras/CameraBrain.h"
#include "engine/cameras/GroupFraming.h"
#include "engine/core/Spline.h"
#include "engine/core/Template.h"
#include "engine/core/World.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/LineRenderer.h"
#include "engine/graphics/SkinnedMeshRenderer.h"
#include "engine/graphics/TrailRenderer.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/sound/AudioOutputBridge.h"
#include "engine/sound/AudioSource.h"
#include "engine/video/VideoPlayer.h"

namespace engine {

void RegisterComponents() {
    ComponentClasses::Add<AudioSource, Camera, CameraBrain, GroupFraming, Light, LineRenderer,
                          MeshRenderer, NodeAnimator, ParticleSystem, SkinnedMeshRenderer,
                          SplineContainer, SpriteRenderer, TrailRenderer, VideoPlayer,
                          VirtualCamera>();
    ComponentClasses::Add<AudioBankLoader, AudioComponent, AudioEventPlayer, AudioGlobal,
                          AudioInitializer, AudioListener, SonvexToNorvuAudioBridge,
                          StereoSwitcherAudioFilter>();
    DataAssetClasses::Add<AnimationClip, AudioSettings>();
}

void StepComponents(FrameLoop& loop) {
    loop.Set(FrameLoop::Animators, [] {
        // Walks the live list, so animators enabled since the last frame are included. `Evaluate`
        // must not enable or disable an animator, since that would change the list during the
        // loop.
        for (Animator* const animator : Animator::All()) animator->Evaluate();
    });
    // The time step is read inside the lambda, so it is the current frame's.
    loop.Set(FrameLoop::Particles, [] { ParticleSystem::UpdateAll(Time().delta); });
    loop.Set(FrameLoop::VirtualCameras, &CameraBrain::UpdateAll);
}

}  // namespace engine
