#pragma once

#include <functional>
#include <optional>

namespace engine {

/// The phone's warnings about its temperature. Main thread only.
namespace AdaptivePerformance {
enum class ThermalWarning { NoWarning, ThrottlingImminent, Throttling };
/// Not set if the device doesn't report its temperature, as on a desktop.
inline std::function<std::optional<ThermalWarning>()> GetThermalWarning;
}  // namespace AdaptivePerformance

}  // namespace engine
