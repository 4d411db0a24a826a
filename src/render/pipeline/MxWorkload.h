#pragma once

#include <cmath>
#include <cstdint>

#include "base/Fields.h"

namespace render {

/// The load that the screen puts on the device. Ignored unless it is enabled.
struct MxScreenWorkload {
    bool enabled = false;
    int msaa = 2;                 ///< samples
    float shaderLod = 1;          ///< relative to full detail
    float staticRenderScale = 1;  ///< relative to the screen's width and height
    FIELDS(MxScreenWorkload, enabled, msaa, shaderLod, staticRenderScale)
    bool operator==(const MxScreenWorkload&) const = default;

    static MxScreenWorkload Builtin;  ///< estimated for the device
    static MxScreenWorkload Server;   ///< chosen by the server
    /// Returns the workload of the config, of the server, or the built-in one, whichever is enabled
    /// first.
    static const MxScreenWorkload& GetCurrent();
};

/// How much content a scene may have.
struct MxSceneWorkload {
    bool enabled = false;
    std::uint32_t lightmapMem = 41'943'040;         ///< bytes
    std::uint32_t materialTextureMem = 67'108'864;  ///< bytes
    std::uint32_t triangleCount = 640'000;
    FIELDS(MxSceneWorkload, enabled, lightmapMem, materialTextureMem, triangleCount)
    bool operator==(const MxSceneWorkload&) const = default;

    static MxSceneWorkload Builtin, Server;
    static const MxSceneWorkload& GetCurrent();

    /// Five steps of detail are a factor of ten.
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
