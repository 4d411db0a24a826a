/*
 * Defines the metrics of a frame and the single object that stores them. The enums double as array
 * indices: a getter casts the metric to its position, and Count gives the size of the array.
 * Update() refills the arrays once the measurements of a frame are in, and readers see those
 * values until it runs again. Samplers differ, as they grow while the code runs and go back to 0
 * in Update(), so their sums have to be read before it.
 */
#pragma once

#include <array>
#include <cstdint>
#include <span>

#include "base/Fields.h"
#include "base/UtcTime.h"
#include "engine/core/FrameLoop.h"
#include "render/metrics/MxGpuCounters.h"

namespace render {

/// Times of a frame in nanoseconds. Those that nothing measures are 0.
enum class MxTimeMetric {
    // The unscaled time step of the engine, including any waiting.
    CpuFrameTime,
    // CpuFrameTime less CpuMainThreadPresentWaitTime, but at least 0.
    CpuMainThreadFrameTime,
    // Includes the wait for the frame cap, not just the one for presenting.
    CpuMainThreadPresentWaitTime,
    CpuRenderThreadFrameTime,
    // Filled even while the passes aren't measured, unlike the times of the passes.
    GpuFrameTime,
    CpuRecordRenderGraph,
    CpuExecuteRenderGraph,
    CpuSubmitRenderGraph,
    CpuTweening,
    CpuUiTotal_MainThread,
    MemoryAllocate,
    // A GPU time despite its plain name. It is the total from which GpuOtherPasses is derived.
    FrameTime,
    AdditionalShadows,
    MainLightShadow,
    OffscreenPlanarReflect,
    OnscreenObjects,
    PostProcessing,
    ReflectionsBlur,
    ScreenSpaceMask,
    // Not among the parts taken away for GpuOtherPasses.
    ScreenSpaceUI,
    // The eight CameraEnd values must stay consecutive, because UpdateTimes() reaches them by
    // adding 0 to 7 to this one.
    CameraEnd0,
    CameraEnd1,
    CameraEnd2,
    CameraEnd3,
    CameraEnd4,
    CameraEnd5,
    CameraEnd6,
    CameraEnd7,
    GpuUnaccounted,
    GpuUnlabelled,
    // What remains of FrameTime after nine parts, among them GpuUnaccounted and GpuUnlabelled: 10
    // ms with parts of 7 ms in total leave 3 ms.
    GpuOtherPasses,
    // This and the next one are CPU time, but come from the GPU frame summary and so belong to the
    // frame that it describes.
    CpuPipelineCreate,
    CpuShaderModuleCreate,
    Count,
};
// Count is left out, as it is only the size of the array.
ENUM_NAMES(MxTimeMetric, CpuFrameTime, CpuMainThreadFrameTime, CpuMainThreadPresentWaitTime,
           CpuRenderThreadFrameTime, GpuFrameTime, CpuRecordRenderGraph, CpuExecuteRenderGraph,
           CpuSubmitRenderGraph, CpuTweening, CpuUiTotal_MainThread, MemoryAllocate, FrameTime,
           AdditionalShadows, MainLightShadow, OffscreenPlanarReflect, OnscreenObjects,
           PostProcessing, ReflectionsBlur, ScreenSpaceMask, ScreenSpaceUI, CameraEnd0, CameraEnd1,
           CameraEnd2, CameraEnd3, CameraEnd4, CameraEnd5, CameraEnd6, CameraEnd7, GpuUnaccounted,
           GpuUnlabelled, GpuOtherPasses, CpuPipelineCreate, CpuShaderModuleCreate)

/// Counts of a frame. Some exist for each of eight parts of the frame. The last eleven are cycles
/// of the graphics device.
enum class MxStatMetric {
    // Counts invocations of the fragment shader, so a pixel that is shaded twice counts twice.
    PixelsFrame,
    GpuNativeRegions,
    GpuInputVertices,
    GpuInputPrimitives,
    GpuVertexInvocations,
    GpuClippingPrimitives,
    GpuComputeInvocations,
    // The mean over the samples of the frame. It is also the clock used for the cycle counts
    // below.
    GpuClockKhz,
    GpuBusyPercent,
    GpuDvfsTransitions,
    GpuThermalLevel,
    // The number of an MxGpuClockSource. At 0, which is None, the cycle counts are 0 too.
    GpuClockSource,
    GpuClippingInvocations,
    // Starts seven groups of eight, one group for each statistic. UpdateStats() fills them by
    // position, so each group must list its parts in the order of PartsOfStats and end with Other.
    // Inserting or moving a value here without changing the loops there shifts all later ones.
    GpuVerticesMainLightShadow,
    GpuVerticesAdditionalShadows,
    GpuVerticesOnscreenObjects,
    GpuVerticesPostProcessing,
    GpuVerticesScreenSpaceMask,
    GpuVerticesReflectionsBlur,
    GpuVerticesOffscreenPlanarReflect,
    // The count of the whole frame less the seven parts before it, or 0 if they add up to more.
    GpuVerticesOther,
    GpuPrimitivesMainLightShadow,
    GpuPrimitivesAdditionalShadows,
    GpuPrimitivesOnscreenObjects,
    GpuPrimitivesPostProcessing,
    GpuPrimitivesScreenSpaceMask,
    GpuPrimitivesReflectionsBlur,
    GpuPrimitivesOffscreenPlanarReflect,
    GpuPrimitivesOther,
    GpuVertexInvocationsMainLightShadow,
    GpuVertexInvocationsAdditionalShadows,
    GpuVertexInvocationsOnscreenObjects,
    GpuVertexInvocationsPostProcessing,
    GpuVertexInvocationsScreenSpaceMask,
    GpuVertexInvocationsReflectionsBlur,
    GpuVertexInvocationsOffscreenPlanarReflect,
    GpuVertexInvocationsOther,
    GpuClipInvocationsMainLightShadow,
    GpuClipInvocationsAdditionalShadows,
    GpuClipInvocationsOnscreenObjects,
    GpuClipInvocationsPostProcessing,
    GpuClipInvocationsScreenSpaceMask,
    GpuClipInvocationsReflectionsBlur,
    GpuClipInvocationsOffscreenPlanarReflect,
    GpuClipInvocationsOther,
    GpuClipPrimitivesMainLightShadow,
    GpuClipPrimitivesAdditionalShadows,
    GpuClipPrimitivesOnscreenObjects,
    GpuClipPrimitivesPostProcessing,
    GpuClipPrimitivesScreenSpaceMask,
    GpuClipPrimitivesReflectionsBlur,
    GpuClipPrimitivesOffscreenPlanarReflect,
    GpuClipPrimitivesOther,
    GpuFragmentsMainLightShadow,
    GpuFragmentsAdditionalShadows,
    GpuFragmentsOnscreenObjects,
    GpuFragmentsPostProcessing,
    GpuFragmentsScreenSpaceMask,
    GpuFragmentsReflectionsBlur,
    GpuFragmentsOffscreenPlanarReflect,
    GpuFragmentsOther,
    GpuComputeInvocationsMainLightShadow,
    GpuComputeInvocationsAdditionalShadows,
    GpuComputeInvocationsOnscreenObjects,
    GpuComputeInvocationsPostProcessing,
    GpuComputeInvocationsScreenSpaceMask,
    GpuComputeInvocationsReflectionsBlur,
    GpuComputeInvocationsOffscreenPlanarReflect,
    GpuComputeInvocationsOther,
    // Starts the cycles, which are also stored by position. Each is a time from MxTimeMetric
    // multiplied by the mean clock, so their order must match the list of times in UpdateStats().
    GpuCyclesFrame,
    GpuCyclesUnaccounted,
    GpuCyclesUnlabelled,
    GpuCyclesOtherPasses,
    GpuCyclesMainLightShadow,
    GpuCyclesAdditionalShadows,
    GpuCyclesOnscreenObjects,
    GpuCyclesPostProcessing,
    GpuCyclesScreenSpaceMask,
    GpuCyclesReflectionsBlur,
    GpuCyclesOffscreenPlanarReflect,
    Count,
};
ENUM_NAMES(MxStatMetric, PixelsFrame, GpuNativeRegions, GpuInputVertices, GpuInputPrimitives,
           GpuVertexInvocations, GpuClippingPrimitives, GpuComputeInvocations, GpuClockKhz,
           GpuBusyPercent, GpuDvfsTransitions, GpuThermalLevel, GpuClockSource,
           GpuClippingInvocations, GpuVerticesMainLightShadow, GpuVerticesAdditionalShadows,
           GpuVerticesOnscreenObjects, GpuVerticesPostProcessing, GpuVerticesScreenSpaceMask,
           GpuVerticesReflectionsBlur, GpuVerticesOffscreenPlanarReflect, GpuVerticesOther,
           GpuPrimitivesMainLightShadow, GpuPrimitivesAdditionalShadows,
           GpuPrimitivesOnscreenObjects, GpuPrimitivesPostProcessing, GpuPrimitivesScreenSpaceMask,
           GpuPrimitivesReflectionsBlur, GpuPrimitivesOffscreenPlanarReflect, GpuPrimitivesOther,
           GpuVertexInvocationsMainLightShadow, GpuVertexInvocationsAdditionalShadows,
           GpuVertexInvocationsOnscreenObjects, GpuVertexInvocationsPostProcessing,
           GpuVertexInvocationsScreenSpaceMask, GpuVertexInvocationsReflectionsBlur,
           GpuVertexInvocationsOffscreenPlanarReflect, GpuVertexInvocationsOther,
           GpuClipInvocationsMainLightShadow, GpuClipInvocationsAdditionalShadows,
           GpuClipInvocationsOnscreenObjects, GpuClipInvocationsPostProcessing,
           GpuClipInvocationsScreenSpaceMask, GpuClipInvocationsReflectionsBlur,
           GpuClipInvocationsOffscreenPlanarReflect, GpuClipInvocationsOther,
           GpuClipPrimitivesMainLightShadow, GpuClipPrimitivesAdditionalShadows,
           GpuClipPrimitivesOnscreenObjects, GpuClipPrimitivesPostProcessing,
           GpuClipPrimitivesScreenSpaceMask, GpuClipPrimitivesReflectionsBlur,
           GpuClipPrimitivesOffscreenPlanarReflect, GpuClipPrimitivesOther,
           GpuFragmentsMainLightShadow, GpuFragmentsAdditionalShadows, GpuFragmentsOnscreenObjects,
           GpuFragmentsPostProcessing, GpuFragmentsScreenSpaceMask, GpuFragmentsReflectionsBlur,
           GpuFragmentsOffscreenPlanarReflect, GpuFragmentsOther,
           GpuComputeInvocationsMainLightShadow, GpuComputeInvocationsAdditionalShadows,
           GpuComputeInvocationsOnscreenObjects, GpuComputeInvocationsPostProcessing,
           GpuComputeInvocationsScreenSpaceMask, GpuComputeInvocationsReflectionsBlur,
           GpuComputeInvocationsOffscreenPlanarReflect, GpuComputeInvocationsOther, GpuCyclesFrame,
           GpuCyclesUnaccounted, GpuCyclesUnlabelled, GpuCyclesOtherPasses,
           GpuCyclesMainLightShadow, GpuCyclesAdditionalShadows, GpuCyclesOnscreenObjects,
           GpuCyclesPostProcessing, GpuCyclesScreenSpaceMask, GpuCyclesReflectionsBlur,
           GpuCyclesOffscreenPlanarReflect)

/// Code sections whose times are summed over a frame.
enum class MxRuntimeSamplers { UiRGRecord, Count };

// Undefined means that there is no warning to go by, which is not the same as Nominal.
enum class MxThermalState { Undefined = -1, Nominal, Fair, Serious, Critical };

/// Measurements of the last frame. There is a single instance, which the renderer updates. Main
/// thread only.
class MxMetrics {
public:
    static MxMetrics& Instance();

    /// Starts measuring how long the loop's frames wait for the screen and for their turn.
    static void Watch(engine::FrameLoop& loop);
    // Call it once per frame. A second call would find no waiting time and empty samplers, and so
    // report the whole frame as main thread time.
    void Update();

    std::int64_t GetNanoseconds(MxTimeMetric metric) const {
        return _times[static_cast<size_t>(metric)];
    }
    std::uint64_t GetStat(MxStatMetric metric) const { return _stats[static_cast<size_t>(metric)]; }
    MxThermalState GetThermalState() const { return _thermalState; }

    // Calls for one sampler must come in pairs and not nest: there is only one start time for
    // each, so an inner call would overwrite the outer one's.
    void BeginRuntimeSampler(MxRuntimeSamplers sampler);
    void EndRuntimeSampler(MxRuntimeSamplers sampler);
    std::int64_t GetNanoseconds(MxRuntimeSamplers sampler) const {
        return _samplers[static_cast<size_t>(sampler)].Nanoseconds;
    }

    /// Returns `total` minus the sum of `parts`, but at least 0.
    static std::uint64_t SubtractToZero(std::uint64_t total, std::span<const std::uint64_t> parts);
    // Rounds down, and returns 0 for times that aren't positive.
    static std::uint64_t ToCycles(std::int64_t nanoseconds, std::uint32_t clockKhz);

private:
    void UpdateThermalState();
    void UpdateTimes();
    void UpdateStats();

    // Returns a reference, so that UpdateTimes() can both store a metric and read it back for
    // those derived from it.
    std::int64_t& At(MxTimeMetric metric) { return _times[static_cast<size_t>(metric)]; }
    std::uint64_t& At(MxStatMetric metric) { return _stats[static_cast<size_t>(metric)]; }

    MxThermalState _thermalState = MxThermalState::Undefined;
    // Starts at zero, so a metric reads 0 until an update stores it.
    std::array<std::int64_t, static_cast<size_t>(MxTimeMetric::Count)> _times{};
    std::array<std::uint64_t, static_cast<size_t>(MxStatMetric::Count)> _stats{};
    struct Sampler {
        // Valid only between the two calls for the sampler.
        base::Ticks Begin{};
        std::int64_t Nanoseconds = 0;
    };
    std::array<Sampler, static_cast<size_t>(MxRuntimeSamplers::Count)> _samplers;
    base::Ticks _waitBegin{}, _waited{};  // in the previous frame
};

// Times its own scope, so the section is also ended by an early return or an exception.
class MxRuntimeSamplerScope {
public:
    explicit MxRuntimeSamplerScope(MxRuntimeSamplers sampler) : _sampler(sampler) {
        MxMetrics::Instance().BeginRuntimeSampler(sampler);
    }
    ~MxRuntimeSamplerScope() { MxMetrics::Instance().EndRuntimeSampler(_sampler); }
    // A copy would end the same section a second time and count it twice.
    MxRuntimeSamplerScope(const MxRuntimeSamplerScope&) = delete;

private:
    MxRuntimeSamplers _sampler;
};

/// Smooths a value that changes in every frame, and the range in which it varies, for display.
struct MxExpSmoothedStat {
    // The bounds here are the raw values that last pushed a smoothed bound outwards.
    double current = 0, minimum = 0, maximum = 0;
    // These bounds jump to a value outside them at once, but otherwise creep towards the current
    // one, so the range narrows again after a spike.
    double smoothedCurrent = 0, smoothedMinimum = 0, smoothedMaximum = 0;

    // Starts all six at `value`. Otherwise the smoothed values would have to climb from 0, and a
    // minimum of 0 would hold on for a while.
    void Reset(double value) { *this = {value, value, value, value, value, value}; }
    // `exp` should lie between 0 and 1: 0 leaves the smoothed current value as it is, and 1 makes
    // it follow `next` directly.
    void Update(double next, double exp);
};

}  // namespace render
