#include "engine/Components.h"

#include "engine/animation/NodeAnimator.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Spline.h"
#include "engine/core/Template.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/LineRenderer.h"
#include "engine/graphics/SkinnedMeshRenderer.h"
#include "engine/particles/ParticleSystem.h"

namespace engine {

void RegisterComponents() {
    ComponentClasses::Add<AudioSource, Camera, Light, LineRenderer, MeshRenderer, NodeAnimator,
                          ParticleSystem, SkinnedMeshRenderer, SplineContainer, SpriteRenderer>();
    DataAssetClasses::Add<AnimationClip>();
}

}  // namespace engine
