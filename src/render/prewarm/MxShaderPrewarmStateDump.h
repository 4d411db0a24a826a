#pragma once

#include <string>

#include "engine/graphics/Renderer.h"

namespace render {

/// Everything about a renderer that decides which programs and states it needs, for developers who
/// look for a difference. Main thread.
namespace MxShaderPrewarmStateDump {
/// Whether the template stage compares each stand-in with its source.
inline bool Enabled = false;

/// As JSON: values that only say where it stands have paths that begin with "placement.".
std::string Describe(const engine::Renderer& renderer);
/// The differences alone, as JSON. Where two renderers stand doesn't count.
std::string Compare(const std::string& expectedLabel, const engine::Renderer& expected,
                    const std::string& actualLabel, const engine::Renderer& actual,
                    int& pipelineDifferences);
}  // namespace MxShaderPrewarmStateDump

}  // namespace render
