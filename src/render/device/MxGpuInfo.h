#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace render {

/// Published specifications of a graphics processor that determine its speed.
struct MxGpuInfo {
    std::string_view name;
    int shaderCoreMin, shaderCoreMax;  ///< range over the devices that have this processor
    int mhzMin, mhzMax;
    int f32PerCyclePerCore;  ///< floating-point operations; a multiply-add counts as two

    /// Returns billions of operations per second.
    std::int64_t Gflops() const {
        return std::int64_t{mhzMin + mhzMax} * (shaderCoreMin + shaderCoreMax) *
               f32PerCyclePerCore / 4000;
    }

    /// Finds an entry by name; names are equal if `NormalizeDeviceName` returns the same for them.
    /// Returns null for an unknown one.
    static const MxGpuInfo* Find(std::string_view name);
};

/// Returns only the letters and digits, in lower case and without "(TM)".
std::string NormalizeDeviceName(std::string_view name);

}  // namespace render
