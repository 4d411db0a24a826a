#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <vector>

// Data about a frame that a plugin in the graphics driver provides, in the plugin's own layout.

namespace render {

enum class MxGpuStat {
    InputAssemblyVertices,
    InputAssemblyPrimitives,
    VertexShaderInvocations,
    GeometryShaderInvocations,
    GeometryShaderPrimitives,
    ClippingInvocations,
    ClippingPrimitives,
    FragmentShaderInvocations,
    TessellationControlPatches,
    TessellationEvaluationInvocations,
    ComputeShaderInvocations,
    Count,
};
using MxGpuStats = std::array<std::uint64_t, static_cast<size_t>(MxGpuStat::Count)>;

/// A section of the device's work.
struct MxGpuRegion {
    enum Flags : std::uint32_t { TimingValid = 1, StatsValid = 2 };

    std::uint64_t beginNs = 0, endNs = 0;
    MxGpuStats stats{};
    std::uint32_t label = 0;  ///< an `MxPassId`, or a higher number
    std::uint32_t flags = 0;
};
static_assert(sizeof(MxGpuRegion) == 112);

enum class MxGpuClockSource : std::uint32_t { None, FrameWindow, FrameEndReading };

/// The device's clock and load during a frame.
struct MxGpuDvfsSample {
    enum Flags : std::uint32_t { HasClock = 1, FrameEndReading = 128 };

    std::uint32_t sampleCount = 0, flags = 0;
    std::uint32_t clockKhzMin = 0, clockKhzMax = 0, clockKhzMean = 0, clockKhzMaxAvailable = 0;
    std::uint32_t busyPercentMean = 0, busyPercentMax = 0, powerLevelMin = 0, powerLevelMax = 0;
    std::uint32_t thermalLevel = 0, transitionCount = 0;

    MxGpuClockSource ClockSource() const {
        if (sampleCount == 0 || !(flags & HasClock)) return MxGpuClockSource::None;
        return flags & FrameEndReading ? MxGpuClockSource::FrameEndReading
                                       : MxGpuClockSource::FrameWindow;
    }
};
static_assert(sizeof(MxGpuDvfsSample) == 48);

struct MxGpuFrameSummary {
    enum Flags : std::uint32_t { Valid = 1 };

    std::uint64_t frameBeginNs = 0, frameEndNs = 0, gpuToCpuOffsetNs = 0;
    std::uint64_t pipelineCreateNs = 0, shaderModuleCreateNs = 0;
    std::uint32_t regionCount = 0, flags = 0;
    std::uint32_t pipelineCreateCount = 0, shaderModuleCreateCount = 0;
    std::uint32_t timestampCount = 0, statisticsMask = 0;  ///< a bit for each `MxGpuStat`
    MxGpuDvfsSample dvfs;
};
static_assert(sizeof(MxGpuFrameSummary) == 112);

namespace MxRenderingPlugin {
/// Provides the data of the last finished frame; returns false if there is none. The function is
/// empty if there is no plugin.
inline std::function<bool(MxGpuFrameSummary&, std::vector<MxGpuRegion>&)> ResolveFrameRegions;
}  // namespace MxRenderingPlugin

}  // namespace render
