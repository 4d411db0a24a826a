#pragma once

namespace engine {

class FrameLoop;

/// Lets content name the engine's own components. Part of the program's start.
void RegisterComponents();

/// Gives animators, particles and virtual cameras their turns in each frame.
void StepComponents(FrameLoop& loop);

}  // namespace engine
