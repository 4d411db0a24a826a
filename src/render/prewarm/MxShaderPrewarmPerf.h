#pragma once

#include "render/metrics/MXPerfContext.h"

namespace render {

/// What the window's own work takes, from its begin to its end. Main thread.
namespace MxShaderPrewarmPerf {
MXPerfContext& Context();
/// Until the scope ends. The name is a literal, such as "Prewarm.Registry.Add".
inline MxPerfScope Time(const char* name) { return {Context(), {name}}; }
/// Writes into the window's log what was timed, and forgets it.
void LogReport();
}  // namespace MxShaderPrewarmPerf

}  // namespace render
