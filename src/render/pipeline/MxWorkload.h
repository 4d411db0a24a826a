#pragma once

#include <cmath>
#include <cstdint>

#include "base/Fields.h"

namespace render {

/// How much the device is to do for the screen. Disabled ones don't count.
struct MxScreenWorkload {
    bool enabled = false;
    int msaa = 2;                 ///< samples
    float shaderLod = 1;          ///< a share of full detail
    float staticRenderScale = 1;  ///< of the screen's sides
    FIELDS(MxScreenWorkload, enabled, msaa, shaderLod, staticRenderScale)
    bool operator==(const MxScreenWorkload&) const = default;

    static MxScreenWorkload Builtin;  ///< what the device is thought to bear
    static MxScreenWorkload Server;   ///< what the server says of it
    /// What holds now: the config's, else the server's, else the built-in one.
    static const MxScreenWorkload& GetCurrent();
};

/// How much a scene may hold.
struct MxSceneWorkload {
    bool enabled = false;
    std::uint32_t lightmapMem = 41'943'040;         ///< bytes
    std::uint32_t materialTextureMem = 67'108'864;  ///< bytes
    std::uint32_t triangleCount = 640'000;
    FIELDS(MxSceneWorkload, enabled, lightmapMem, materialTextureMem, triangleCount)
    bool operator==(const MxSceneWorkload&) const = default;

    static MxSceneWorkload Builtin, Server;
    static const MxSceneWorkload& GetCurrent();

    /// Five steps of detail make a factor of ten.
    static double GetLod5(double exponent) { return std::pow(10, -exponent / 5); }
    static double GetLod5Exponent(double value) { return -5 * std::log10(value); }
    static MxSceneWorkload GetWorkload(float lod);
    bool IsWithinBudget(const MxSceneWorkload& budget) const {
        return lightmapMem <= budget.lightmapMem &&
               materialTextureMem <= budget.materialTextureMem &&
               triangleCount <= budget.triangleCount;
    }
};

}  // namespace render
