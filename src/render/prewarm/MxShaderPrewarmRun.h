#pragma once

#include "engine/core/Routine.h"
#include "engine/graphics/RenderBackend.h"
#include "render/prewarm/MxShaderPrewarmPhase.h"

namespace engine {
class Node;
}

namespace render {

/// Runs a prewarm window on behalf of the game's flow. Main thread only.
namespace MxShaderPrewarmRun {
/// Opens the window. Call before loading anything that it has to cover.
void Begin(engine::RenderBackend& backend, MxShaderPrewarmPhaseKind kind,
           std::function<bool()> scenesSettled);

/// Call when everything is loaded. Draws it in several frames, closes the window, and waits until
/// the device has finished. `extraRoots` returns further inactive objects to draw. If the routine
/// is stopped early, it restores the renderer's state.
engine::Routine Draw(std::function<std::vector<engine::Node*>()> extraRoots);

/// Call when the fight or menu is over for which the window was opened.
void End();
}  // namespace MxShaderPrewarmRun

}  // namespace render
