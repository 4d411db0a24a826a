#pragma once

#include <functional>
#include <optional>

namespace engine {

/// What the phone tells of its heat. Main thread.
namespace AdaptivePerformance {
enum class ThermalWarning { NoWarning, ThrottlingImminent, Throttling };
/// Empty where the device doesn't tell, as a desktop.
inline std::function<std::optional<ThermalWarning>()> GetThermalWarning;
}  // namespace AdaptivePerformance

}  // namespace engine
