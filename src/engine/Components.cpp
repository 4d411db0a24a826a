#include "engine/Components.h"

#include "engine/animation/NodeAnimator.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Template.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/SkinnedMeshRenderer.h"

namespace engine {

void RegisterComponents() {
    ComponentClasses::Add<AudioSource, Camera, Light, MeshRenderer, NodeAnimator,
                          SkinnedMeshRenderer, SpriteRenderer>();
    DataAssetClasses::Add<AnimationClip>();
}

}  // namespace engine
