#pragma once

namespace engine {

class FrameLoop;

/// Registers the engine's components, so that content can refer to them by name. Call this once at
/// startup.
void RegisterComponents();

/// Makes `loop` update animators, particle systems and virtual cameras in each frame.
void StepComponents(FrameLoop& loop);

}  // namespace engine
