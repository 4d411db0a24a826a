#pragma once

#include "engine/core/Routine.h"
#include "engine/graphics/RenderBackend.h"
#include "render/prewarm/MxShaderPrewarmPhase.h"

namespace engine {
class Node;
}

namespace render {

/// The life of a window, as the game's flow drives it. Main thread.
namespace MxShaderPrewarmRun {
/// Before anything is loaded that it is to cover.
void Begin(engine::RenderBackend& backend, MxShaderPrewarmPhaseKind kind,
           std::function<bool()> scenesSettled);

/// Once all is loaded: draws it in two frames, closes the window, and waits until the device is
/// done. `extraRoots` are further things that are switched off. Wherever it is ended, everything is
/// as it was.
engine::Routine Draw(std::function<std::vector<engine::Node*>()> extraRoots);

/// Once what it was for is over.
void End();
}  // namespace MxShaderPrewarmRun

}  // namespace render
