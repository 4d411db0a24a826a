/*
 * Registers the first parallaxer as the shared instance, destroys the node of a later one, and
 * forgets the instance when it is destroyed.
 */
#include "ui/frontstage/PreVizParallaxer.h"

#include "engine/core/World.h"

namespace ui {
namespace {
PreVizParallaxer* instance = nullptr;
}

PreVizParallaxer* PreVizParallaxer::Instance() { return instance; }

void PreVizParallaxer::OnCreate() {
    if (instance) return engine::Destroy(SceneNode());
    instance = this;
    Content.Continue();
}

void PreVizParallaxer::OnDestroy() {
    // A duplicate must not unregister the real instance.
    if (instance == this) instance = nullptr;
}

}  // namespace ui
