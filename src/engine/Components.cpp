#include "engine/Components.h"

#include "engine/audio/AudioSource.h"
#include "engine/core/Template.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Renderer.h"

namespace engine {

void RegisterComponents() {
    ComponentClasses::Add<AudioSource, Camera, Light, MeshRenderer, SpriteRenderer>();
}

}  // namespace engine
