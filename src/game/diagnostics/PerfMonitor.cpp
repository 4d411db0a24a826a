/*
 * Gathers performance data after `Start` and sums it up on request. `Update` samples the render
 * metrics, memory, heat and simulation, while `OnFrameSimulated` counts rollbacks from the order
 * of frame numbers. Both do nothing until the monitor is active. `GetPerfStats` and `DebugString`
 * only read, so they can be called at any point without disturbing the measurement.
 */
#include "game/diagnostics/PerfMonitor.h"

#include <algorithm>
#include <functional>

#include "base/CompositeFormat.h"
#include "engine/core/World.h"
#include "engine/device/Log.h"
#include "engine/device/Memory.h"
#include "render/metrics/MxMetrics.h"
#include "render/pipeline/MxValkFormat.h"
#include "simulation/session/Runners.h"

namespace game {
namespace {

// 20 ms give 50 frames per second. A time of 0, as from an empty histogram, gives 0 instead of a
// division by zero.
float FramesPerSecond(float milliseconds) { return milliseconds > 0 ? 1000 / milliseconds : 0; }

std::string FormatBytes(float bytes) {
    return render::MxValkFormat::FormatBytes(static_cast<std::int64_t>(bytes));
}

// `toText` converts each value to the unit to be shown, so a histogram of frame times can be
// printed as frame rates.
std::string DebugHistogramString(const Histogram& histogram,
                                 const std::function<std::string(float)>& toText) {
    std::string text = base::CompositeFormat(
        "Value Count:{0} Avg:{1} Min:{2} Max:{3}", histogram.ValueCount(),
        toText(histogram.AvgValue()), toText(histogram.MinValue()), toText(histogram.MaxValue()));
    for (const int percentile : {50, 90, 95, 99}) {
        text += base::CompositeFormat("\n    {0,2}th percentile:{1}", percentile,
                                      toText(histogram.ValueAtPercentile(percentile)));
    }
    return text;
}

}  // namespace

// The shared monitor, created at the first call. Separate instances are possible too, as they
// share no state.
PerfMonitor& PerfMonitor::Fight() {
    static PerfMonitor monitor;
    return monitor;
}

// Clears everything from an earlier measurement, so the monitor can be used again. `_active` is
// set last, after all values are back at their start.
void PerfMonitor::Start() {
    for (Histogram* each : {&_cpuMs, &_gpuMs, &_rgRecordMs, &_rgExecuteMs, &_rgSubmitMs,
                            &_uiToolkitMs, &_memory, &_thermal, &_simMs}) {
        each->Reset();
    }
    _lastVerifiedFrameNumber = _lastPredictedFrameNumber = 0;
    _maxSimulatedFrame = _lastSimulatedFrame = 0;
    _rollbackCount = _rollbackFrames = _maxResimDepth = _currentResimDepth = 0;
    // Without a baseline, the next reading of the relay becomes the new zero point.
    _netBaseline.reset();
    _netReliable = {};
    _active = true;
}

void PerfMonitor::Update() {
    if (!_active) return;
    const render::MxMetrics& metrics = render::MxMetrics::Instance();
    using Metric = render::MxTimeMetric;
    // The pairs refer to the member histograms, so `series.Add` below changes the members and not
    // copies.
    const std::pair<Metric, Histogram&> times[] = {{Metric::CpuFrameTime, _cpuMs},
                                                   {Metric::GpuFrameTime, _gpuMs},
                                                   {Metric::CpuRecordRenderGraph, _rgRecordMs},
                                                   {Metric::CpuExecuteRenderGraph, _rgExecuteMs},
                                                   {Metric::CpuSubmitRenderGraph, _rgSubmitMs},
                                                   {Metric::CpuUiTotal_MainThread, _uiToolkitMs}};
    for (const auto& [metric, series] : times) {
        const auto nanoseconds = static_cast<float>(metrics.GetNanoseconds(metric));
        // A time of 0 isn't recorded, since it would pull down the average and the minimum.
        // Nanoseconds become milliseconds: 16,600,000 are stored as 16.6.
        if (nanoseconds > 0) series.Add(nanoseconds / 1e6f);
    }
    const auto heat = metrics.GetThermalState();
    // An undefined state adds no sample. Others are stored as a fraction of `Critical`, which
    // itself gives 1.
    if (heat != render::MxThermalState::Undefined) {
        _thermal.Add(static_cast<float>(heat) /
                     static_cast<float>(render::MxThermalState::Critical));
    }
    if (const auto memory = engine::MemoryUse::Read()) {
        _memory.Add(static_cast<float>(memory->Used));
    }
    UpdateSimulation();
}

void PerfMonitor::UpdateSimulation() {
    const auto session = simulation::Runners::Instance().Find("GP");
    // Until the session has started, neither simulation times nor network traffic are sampled.
    if (!session || !session->IsStarted()) return;

    const int verified = session->VerifiedFrame()->Number();
    const int predicted = session->PredictedFrame()->Number();
    // `Update` can run more often than the simulation advances. A time is taken only if one of the
    // frame numbers has changed, so that the same simulation update isn't counted again.
    if (verified != _lastVerifiedFrameNumber || predicted != _lastPredictedFrameNumber) {
        _lastVerifiedFrameNumber = verified;
        _lastPredictedFrameNumber = predicted;
        const double seconds = session->LastUpdateTime();
        if (seconds > 0) _simMs.Add(static_cast<float>(seconds * 1000));
    }

    const auto& relay = session->Arguments().Relay;
    // Without a relay, the traffic stays at the zeros set by `Start`.
    if (!relay) return;
    const Traffic total{relay->Traffic().ReliableSent, relay->Traffic().ReliableResent};
    // The first totals seen after `Start` are the baseline, so earlier traffic doesn't count. With
    // 120 messages sent at that point and 150 now, 30 are reported.
    if (!_netBaseline) _netBaseline = total;
    _netReliable = {total.Sent - _netBaseline->Sent, total.Resent - _netBaseline->Resent};
}

// A number above the highest so far is a new frame; others are repeated. Among those, a number
// that isn't above the previous one starts a rollback, and a higher one continues it. After 10,
// 11, 12, the frames 11 and 12 are one rollback of depth 2, and 13 is new again.
void PerfMonitor::OnFrameSimulated(int frameNumber, bool isPredicted) {
    if (!_active || !isPredicted) return;
    if (frameNumber > _maxSimulatedFrame) {
        _maxSimulatedFrame = frameNumber;
    } else {
        ++_rollbackFrames;
        const bool goesOn = frameNumber > _lastSimulatedFrame;
        if (!goesOn) ++_rollbackCount;
        // The depth needs no reset at a new frame: that frame is also the highest, so the next
        // repeated one can't be above it and starts again at 1.
        _currentResimDepth = goesOn ? _currentResimDepth + 1 : 1;
        _maxResimDepth = std::max(_maxResimDepth, _currentResimDepth);
    }
    // Updated for new and repeated frames alike, because the next call compares with whichever
    // came last.
    _lastSimulatedFrame = frameNumber;
}

PerfStats PerfMonitor::GetPerfStats() const {
    PerfStats s;
    const auto fill = [](const Histogram& histogram, float& avg, float& min, float& max, float& p90,
                         float& p99, int32_t& count) {
        avg = histogram.AvgValue();
        min = histogram.MinValue();
        max = histogram.MaxValue();
        p90 = histogram.P90();
        p99 = histogram.P99();
        count = histogram.ValueCount();
    };
    // Swap minimum and maximum, because the longest frame time gives the lowest frame rate.
    fill(_cpuMs, s.FpsAvg, s.FpsMax, s.FpsMin, s.FpsP90, s.FpsP99, s.FpsCount);
    // Converted after the statistics are taken, so the average is the rate of the average frame
    // time: 10 ms and 30 ms give 50, not the mean of 100 and 33. A 90th percentile of 25 ms
    // becomes 40, a rate that about nine of ten frames reach.
    for (float* value : {&s.FpsAvg, &s.FpsMax, &s.FpsMin, &s.FpsP90, &s.FpsP99}) {
        *value = FramesPerSecond(*value);
    }
    fill(_memory, s.MemAvg, s.MemMin, s.MemMax, s.MemP90, s.MemP99, s.MemCount);
    fill(_gpuMs, s.GpuAvg, s.GpuMin, s.GpuMax, s.GpuP90, s.GpuP99, s.GpuCount);
    fill(_rgRecordMs, s.RGRecordAvg, s.RGRecordMin, s.RGRecordMax, s.RGRecordP90, s.RGRecordP99,
         s.RGRecordCount);
    fill(_rgExecuteMs, s.RGExecuteAvg, s.RGExecuteMin, s.RGExecuteMax, s.RGExecuteP90,
         s.RGExecuteP99, s.RGExecuteCount);
    fill(_rgSubmitMs, s.RGSubmitAvg, s.RGSubmitMin, s.RGSubmitMax, s.RGSubmitP90, s.RGSubmitP99,
         s.RGSubmitCount);
    fill(_uiToolkitMs, s.UITKAvg, s.UITKMin, s.UITKMax, s.UITKP90, s.UITKP99, s.UITKCount);
    fill(_thermal, s.ThermAvg, s.ThermMin, s.ThermMax, s.ThemP90, s.ThemP99, s.ThermCount);
    fill(_simMs, s.SimAvg, s.SimMin, s.SimMax, s.SimP90, s.SimP99, s.SimCount);
    s.SimP50 = _simMs.ValueAtPercentile(50);
    s.SimP10 = _simMs.ValueAtPercentile(10);

    s.RollbackCount = _rollbackCount;
    s.RollbackFrames = _rollbackFrames;
    s.ResimDepthMax = _maxResimDepth;
    // The average number of repeated frames for each rollback, such as 4 / 2 = 2. Without
    // rollbacks the field keeps its default.
    if (_rollbackCount) s.ResimDepthAvg = static_cast<float>(_rollbackFrames) / _rollbackCount;
    s.NetReliableSent = _netReliable.Sent;
    s.NetReliableResent = _netReliable.Resent;
    // `100.f` makes this a floating-point division, so 3 resent of 200 sent give 1.5 percent.
    // Skipped if nothing was sent, to avoid dividing by zero.
    if (_netReliable.Sent) s.NetResendPct = _netReliable.Resent * 100.f / _netReliable.Sent;
    return s;
}

std::string PerfMonitor::DebugString(const std::string& title) const {
    const auto asRate = [](float ms) {
        return base::CompositeFormat("{0:F2}", FramesPerSecond(ms));
    };
    const auto asTime = [](float ms) { return base::CompositeFormat("{0:F2}ms", ms); };
    const auto plain = [](float value) { return base::CompositeFormat("{0:F2}", value); };
    // Holds references to avoid copying the histograms. The order of the entries is their order in
    // the text.
    const struct {
        const char* Name;
        const Histogram& Values;
        std::function<std::string(float)> ToText;
    } series[] = {{"Fps", _cpuMs, asRate},
                  {"Gpu", _gpuMs, asTime},
                  {"Memory", _memory, FormatBytes},
                  {"Thermal", _thermal, plain},
                  {"RG Record", _rgRecordMs, asTime},
                  {"RG Execute", _rgExecuteMs, asTime},
                  {"RG Submit", _rgSubmitMs, asTime},
                  {"UITK", _uiToolkitMs, asTime},
                  {"Sim", _simMs, asTime}};
    std::string text = title;
    for (const auto& [name, values, toText] : series) {
        text += std::string("\n") + name + " Histogram - " + DebugHistogramString(values, toText);
    }
    return text +
           base::CompositeFormat("\nRollbacks - Count:{0} Frames:{1} DepthMax:{2}", _rollbackCount,
                                 _rollbackFrames, _maxResimDepth) +
           base::CompositeFormat("\nNet Reliable - Sent:{0} Resent:{1}", _netReliable.Sent,
                                 _netReliable.Resent);
}

}  // namespace game
