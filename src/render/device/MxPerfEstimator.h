#pragma once

namespace render {

/// Estimates the load that the device can handle, `MxScreenWorkload::Builtin`.
namespace MxPerfEstimator {
/// Call once a frame. Estimates again only if the config now treats this platform differently.
void UpdateDesiredWorkload();
}  // namespace MxPerfEstimator

}  // namespace render
