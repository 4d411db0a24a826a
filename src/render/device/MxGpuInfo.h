#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace render {

/// What is published of one graphics processor, as far as it tells how fast that is.
struct MxGpuInfo {
    std::string_view name;
    int shaderCoreMin, shaderCoreMax;  ///< of the devices that have it
    int mhzMin, mhzMax;
    int f32PerCyclePerCore;  ///< operations; one that multiplies and adds counts twice

    /// Billions of operations a second.
    std::int64_t Gflops() const {
        return std::int64_t{mhzMin + mhzMax} * (shaderCoreMin + shaderCoreMax) *
               f32PerCyclePerCore / 4000;
    }

    /// By any name that `NormalizeDeviceName` makes the same; null for an unknown one.
    static const MxGpuInfo* Find(std::string_view name);
};

/// The letters and digits alone, in lower case and without "(TM)".
std::string NormalizeDeviceName(std::string_view name);

}  // namespace render
