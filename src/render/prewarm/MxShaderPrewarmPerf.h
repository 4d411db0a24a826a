#pragma once

#include "render/metrics/MXPerfContext.h"

namespace render {

/// Measures the time that the prewarm window's own work takes. Main thread only.
namespace MxShaderPrewarmPerf {
MXPerfContext& Context();
/// Measures until the scope ends. The name must be a string literal, such as
/// "Prewarm.Registry.Add".
inline MxPerfScope Time(const char* name) { return {Context(), {name}}; }
/// Writes the measured times to the prewarm log, and clears them.
void LogReport();
}  // namespace MxShaderPrewarmPerf

}  // namespace render
