#pragma once

namespace render {

/// Finds out what the device bears: `MxScreenWorkload::Builtin`.
namespace MxPerfEstimator {
/// Once a frame. Reckons anew only where the config has other plans for this platform.
void UpdateDesiredWorkload();
}  // namespace MxPerfEstimator

}  // namespace render
