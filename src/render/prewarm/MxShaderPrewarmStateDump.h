#pragma once

#include <string>

#include "engine/graphics/Renderer.h"

namespace render {

/// Describes everything about a renderer that determines which programs and states it needs. For
/// developers who look for a difference between two renderers. Main thread only.
namespace MxShaderPrewarmStateDump {
/// If true, the template stage compares each stand-in with its source.
inline bool Enabled = false;

/// Returns JSON. The paths of values that only describe the renderer's place begin with
/// "placement.".
std::string Describe(const engine::Renderer& renderer);
/// Returns the differences between two renderers as JSON, ignoring their places.
std::string Compare(const std::string& expectedLabel, const engine::Renderer& expected,
                    const std::string& actualLabel, const engine::Renderer& actual,
                    int& pipelineDifferences);
}  // namespace MxShaderPrewarmStateDump

}  // namespace render
