/*
 * Gathers the times, GPU counts and thermal state of a frame into flat arrays indexed by metric.
 * While a frame runs, callbacks around two steps of the frame loop sum up the waiting time, and
 * the runtime samplers sum up sections of code. Update() then takes the waiting time, copies what
 * MxGpuCounters holds and clears the samplers. It stores times before counts, because the cycle
 * counts are computed from the times just stored. The smoothing at the end is independent of all
 * this and keeps its state in its own struct.
 */
#include "render/metrics/MxMetrics.h"

#include <algorithm>
#include <chrono>

#include "base/Clock.h"
#include "engine/core/World.h"
#include "engine/services/AdaptivePerformance.h"

namespace render {
namespace {

// The conversion is exact, since std::chrono doesn't compile one that would truncate.
std::int64_t Nanoseconds(base::Ticks ticks) { return std::chrono::nanoseconds(ticks).count(); }

// The passes that have statistics of their own, in the order of the metrics.
constexpr MxPassId PartsOfStats[] = {
    MxPassId::MainLightShadow,       MxPassId::AdditionalLightsShadow, MxPassId::OnscreenObjects,
    MxPassId::PostProcessing,        MxPassId::ScreenSpaceMask,        MxPassId::ReflectionsBlur,
    MxPassId::OffscreenPlanarReflect};

}  // namespace

MxMetrics& MxMetrics::Instance() {
    static MxMetrics metrics;
    return metrics;
}

void MxMetrics::Watch(engine::FrameLoop& loop) {
    // Both waits share _waitBegin and add to the same sum, so one must end before the other
    // begins.
    for (const char* const wait : {engine::FrameLoop::Present, engine::FrameLoop::FrameCap}) {
        loop.InsertBefore(wait,
                          {"Metrics", [] { Instance()._waitBegin = base::Clock::Uptime(); }, {}});
        loop.InsertAfter(wait, {"Metrics",
                                [] {
                                    MxMetrics& metrics = Instance();
                                    // Adds rather than assigns, because both waits can end before
                                    // UpdateTimes() takes the sum: 3 ms and 5 ms give 8 ms.
                                    metrics._waited += base::Clock::Uptime() - metrics._waitBegin;
                                },
                                {}});
    }
}

void MxMetrics::Update() {
    UpdateThermalState();
    UpdateTimes();
    UpdateStats();
    // Only the sums are cleared. A section that is still open keeps its Begin, so its whole time
    // counts towards the next update.
    for (Sampler& sampler : _samplers) sampler.Nanoseconds = 0;
}

void MxMetrics::UpdateThermalState() {
    using engine::AdaptivePerformance::GetThermalWarning;
    // The function itself may be unset, which has the same result as having no warning.
    const auto warning = GetThermalWarning ? GetThermalWarning() : std::nullopt;
    // Indexed by the warning's value, so 0 becomes Fair. Nominal is never reported: without a
    // warning the state is Undefined.
    constexpr MxThermalState states[] = {MxThermalState::Fair, MxThermalState::Serious,
                                         MxThermalState::Critical};
    _thermalState = warning ? states[static_cast<size_t>(*warning)] : MxThermalState::Undefined;
}

void MxMetrics::UpdateTimes() {
    using enum MxTimeMetric;
    const auto frame = static_cast<std::int64_t>(double{engine::Time().unscaledDelta} * 1e9);
    // Reads and clears the sum in one step, so that the next frame starts from zero.
    const std::int64_t waited = Nanoseconds(std::exchange(_waited, {}));
    At(CpuFrameTime) = frame;
    At(CpuMainThreadPresentWaitTime) = waited;
    // The frame and the waits are measured separately, so the waits can come out longer. A frame
    // of 16 ms with 10 ms of waiting gives 6 ms; one of 5 ms with 6 ms gives 0.
    At(CpuMainThreadFrameTime) = std::max<std::int64_t>(0, frame - waited);

    const MxGpuCounters& gpu = MxGpuCounters::Instance();
    At(GpuFrameTime) = gpu.GetDeviceFrameNs();
    At(FrameTime) = gpu.GetFrameNs();
    constexpr std::pair<MxTimeMetric, MxPassId> passes[] = {
        {AdditionalShadows, MxPassId::AdditionalLightsShadow},
        {MainLightShadow, MxPassId::MainLightShadow},
        {OffscreenPlanarReflect, MxPassId::OffscreenPlanarReflect},
        {OnscreenObjects, MxPassId::OnscreenObjects},
        {PostProcessing, MxPassId::PostProcessing},
        {ReflectionsBlur, MxPassId::ReflectionsBlur},
        {ScreenSpaceMask, MxPassId::ScreenSpaceMask},
        {ScreenSpaceUI, MxPassId::ScreenSpaceUi}};
    for (const auto& [metric, pass] : passes) At(metric) = gpu.GetDurationNs(pass);
    // Relies on both enums listing their eight CameraEnd values consecutively and in the same
    // order.
    for (int i = 0; i < 8; ++i) {
        At(static_cast<MxTimeMetric>(static_cast<int>(CameraEnd0) + i)) =
            gpu.GetDurationNs(static_cast<MxPassId>(static_cast<int>(MxPassId::CameraEnd0) + i));
    }
    At(GpuUnaccounted) = gpu.GetUnaccountedNs();
    At(GpuUnlabelled) = gpu.GetUnlabelledNs();
    // Starts from the whole frame and takes away one part after another, so FrameTime and the
    // parts must be stored by now. ScreenSpaceUI and the CameraEnd times aren't taken away.
    At(GpuOtherPasses) = At(FrameTime);
    for (const MxTimeMetric part :
         {ReflectionsBlur, OffscreenPlanarReflect, GpuUnaccounted, GpuUnlabelled, MainLightShadow,
          AdditionalShadows, OnscreenObjects, PostProcessing, ScreenSpaceMask}) {
        At(GpuOtherPasses) = std::max<std::int64_t>(0, At(GpuOtherPasses) - At(part));
    }
    At(CpuPipelineCreate) = static_cast<std::int64_t>(gpu.GetFrameSummary().pipelineCreateNs);
    At(CpuShaderModuleCreate) =
        static_cast<std::int64_t>(gpu.GetFrameSummary().shaderModuleCreateNs);
}

void MxMetrics::UpdateStats() {
    using enum MxStatMetric;
    const MxGpuCounters& gpu = MxGpuCounters::Instance();
    const MxGpuDvfsSample& device = gpu.GetFrameSummary().dvfs;
    At(PixelsFrame) = gpu.GetFrameStat(MxGpuStat::FragmentShaderInvocations);
    At(GpuNativeRegions) = static_cast<std::uint64_t>(gpu.RegionCount());
    At(GpuInputVertices) = gpu.GetFrameStat(MxGpuStat::InputAssemblyVertices);
    At(GpuInputPrimitives) = gpu.GetFrameStat(MxGpuStat::InputAssemblyPrimitives);
    At(GpuVertexInvocations) = gpu.GetFrameStat(MxGpuStat::VertexShaderInvocations);
    At(GpuClippingPrimitives) = gpu.GetFrameStat(MxGpuStat::ClippingPrimitives);
    At(GpuComputeInvocations) = gpu.GetFrameStat(MxGpuStat::ComputeShaderInvocations);
    At(GpuClippingInvocations) = gpu.GetFrameStat(MxGpuStat::ClippingInvocations);
    At(GpuClockKhz) = device.clockKhzMean;
    At(GpuBusyPercent) = device.busyPercentMean;
    At(GpuDvfsTransitions) = device.transitionCount;
    At(GpuThermalLevel) = device.thermalLevel;
    At(GpuClockSource) = static_cast<std::uint64_t>(device.ClockSource());

    // From here on values are stored by position, so these loops must follow the order of
    // MxStatMetric exactly. The first loop writes seven groups of eight, from index 13 to 68, and
    // the second starts at GpuCyclesFrame, which is 69.
    size_t next = static_cast<size_t>(GpuVerticesMainLightShadow);
    for (const MxGpuStat stat :
         {MxGpuStat::InputAssemblyVertices, MxGpuStat::InputAssemblyPrimitives,
          MxGpuStat::VertexShaderInvocations, MxGpuStat::ClippingInvocations,
          MxGpuStat::ClippingPrimitives, MxGpuStat::FragmentShaderInvocations,
          MxGpuStat::ComputeShaderInvocations}) {
        // Views the seven slots that the next line fills. It has to be created before `next` moves
        // on, and read only after they are filled.
        const std::span parts(&_stats[next], std::size(PartsOfStats));
        for (const MxPassId part : PartsOfStats) _stats[next++] = gpu.GetStat(part, stat);
        _stats[next++] = SubtractToZero(gpu.GetFrameStat(stat), parts);
    }

    // Without a valid clock reading the mean clock means nothing, so the cycles become 0.
    const bool hasClock = device.ClockSource() != MxGpuClockSource::None;
    for (const MxTimeMetric time :
         {MxTimeMetric::FrameTime, MxTimeMetric::GpuUnaccounted, MxTimeMetric::GpuUnlabelled,
          MxTimeMetric::GpuOtherPasses, MxTimeMetric::MainLightShadow,
          MxTimeMetric::AdditionalShadows, MxTimeMetric::OnscreenObjects,
          MxTimeMetric::PostProcessing, MxTimeMetric::ScreenSpaceMask,
          MxTimeMetric::ReflectionsBlur, MxTimeMetric::OffscreenPlanarReflect}) {
        _stats[next++] = hasClock ? ToCycles(At(time), device.clockKhzMean) : 0;
    }
}

void MxMetrics::BeginRuntimeSampler(MxRuntimeSamplers sampler) {
    _samplers[static_cast<size_t>(sampler)].Begin = base::Clock::Uptime();
}

void MxMetrics::EndRuntimeSampler(MxRuntimeSamplers sampler) {
    Sampler& ended = _samplers[static_cast<size_t>(sampler)];
    // Adds up, so a section may run several times in a frame.
    ended.Nanoseconds += Nanoseconds(base::Clock::Uptime() - ended.Begin);
}

std::uint64_t MxMetrics::SubtractToZero(std::uint64_t total, std::span<const std::uint64_t> parts) {
    for (const std::uint64_t part : parts) {
        // Stopping here keeps the unsigned value from wrapping round: 100 less {30, 50} is 20, but
        // less {30, 80} is 0.
        if (part >= total) return 0;
        total -= part;
    }
    return total;
}

std::uint64_t MxMetrics::ToCycles(std::int64_t nanoseconds, std::uint32_t clockKhz) {
    // One kHz is one cycle per million nanoseconds: 2,000,000 ns at 500,000 kHz are 1,000,000
    // cycles. Multiplying first keeps the precision, and times below 1 are caught before the cast
    // would turn a negative one into a huge number.
    return nanoseconds < 1 ? 0 : static_cast<std::uint64_t>(nanoseconds) * clockKhz / 1'000'000;
}

void MxExpSmoothedStat::Update(double next, double exp) {
    current = next;
    // Moves each value the fraction `exp` of the way to `next`: with 0.5, 10 becomes 7 for a
    // `next` of 4.
    for (double* const value : {&smoothedCurrent, &smoothedMinimum, &smoothedMaximum}) {
        *value += (next - *value) * exp;
    }
    // Compares with the smoothed bound, which has just drifted towards `next`, not with `minimum`.
    // So `minimum` can rise again later and isn't the lowest value ever seen.
    if (smoothedMinimum > next) smoothedMinimum = minimum = next;
    if (smoothedMaximum < next) smoothedMaximum = maximum = next;
}

}  // namespace render
