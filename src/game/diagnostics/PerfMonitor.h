/*
 * Collects performance samples over a period in histograms and counters, and hands the summary out
 * by value as `PerfStats`. A caller runs `Start`, then `Update` once a frame, then `Stop`, and
 * reads the result with `GetPerfStats` or `DebugString`. `UIPerformanceManager` uses a monitor of
 * its own in this way for visits to screens, while `Fight` returns a shared one, so their samples
 * don't mix.
 */
#pragma once

#include <optional>
#include <string>

#include "base/Fields.h"
#include "game/diagnostics/Histogram.h"

namespace game {

/// Performance statistics of the device. The members have the names that the server expects,
/// including misspelled ones.
struct PerfStats {
    // All members start at 0, so the average of a metric without samples looks like a real 0. Look
    // at the metric's count to tell the two apart.
    float FpsAvg = 0, FpsMin = 0, FpsMax = 0, FpsP90 = 0, FpsP99 = 0;
    int32_t FpsCount = 0;
    float MemAvg = 0, MemMin = 0, MemMax = 0, MemP90 = 0, MemP99 = 0;
    int32_t MemCount = 0;
    float GpuAvg = 0, GpuMin = 0, GpuMax = 0, GpuP90 = 0, GpuP99 = 0;
    int32_t GpuCount = 0;
    float RGRecordAvg = 0, RGRecordMin = 0, RGRecordMax = 0, RGRecordP90 = 0, RGRecordP99 = 0;
    int32_t RGRecordCount = 0;
    float RGExecuteAvg = 0, RGExecuteMin = 0, RGExecuteMax = 0, RGExecuteP90 = 0, RGExecuteP99 = 0;
    int32_t RGExecuteCount = 0;
    float RGSubmitAvg = 0, RGSubmitMin = 0, RGSubmitMax = 0, RGSubmitP90 = 0, RGSubmitP99 = 0;
    int32_t RGSubmitCount = 0;
    float UITKAvg = 0, UITKMin = 0, UITKMax = 0, UITKP90 = 0, UITKP99 = 0;
    int32_t UITKCount = 0;
    // `ThemP90` and `ThemP99` lack the "r" of the other names in this group. Renaming them would
    // break the match with the server.
    float ThermAvg = 0, ThermMin = 0, ThermMax = 0, ThemP90 = 0, ThemP99 = 0;
    int32_t ThermCount = 0;
    float SimAvg = 0, SimMin = 0, SimMax = 0, SimP90 = 0, SimP99 = 0, SimP50 = 0, SimP10 = 0;
    int32_t SimCount = 0;
    int32_t RollbackCount = 0, RollbackFrames = 0, ResimDepthMax = 0;
    float ResimDepthAvg = 0;
    int32_t NetReliableSent = 0, NetReliableResent = 0;
    float NetResendPct = 0;
    // Repeats every member declared above. Add a new member here as well, or it won't belong to
    // the type's listed fields.
    FIELDS(PerfStats, FpsAvg, FpsMin, FpsMax, FpsP90, FpsP99, FpsCount, MemAvg, MemMin, MemMax,
           MemP90, MemP99, MemCount, GpuAvg, GpuMin, GpuMax, GpuP90, GpuP99, GpuCount, RGRecordAvg,
           RGRecordMin, RGRecordMax, RGRecordP90, RGRecordP99, RGRecordCount, RGExecuteAvg,
           RGExecuteMin, RGExecuteMax, RGExecuteP90, RGExecuteP99, RGExecuteCount, RGSubmitAvg,
           RGSubmitMin, RGSubmitMax, RGSubmitP90, RGSubmitP99, RGSubmitCount, UITKAvg, UITKMin,
           UITKMax, UITKP90, UITKP99, UITKCount, ThermAvg, ThermMin, ThermMax, ThemP90, ThemP99,
           ThermCount, SimAvg, SimMin, SimMax, SimP90, SimP99, SimP50, SimP10, SimCount,
           RollbackCount, RollbackFrames, ResimDepthMax, ResimDepthAvg, NetReliableSent,
           NetReliableResent, NetResendPct)
};

/// Measures the device's performance over a period: frame times, memory, and the simulation of the
/// fight with its rollbacks and network traffic. Metrics that aren't available on the device stay
/// empty. Main thread only.
class PerfMonitor {
public:
    /// Returns the monitor for fights.
    static PerfMonitor& Fight();

    void Start();
    // Only clears the flag and keeps the samples. `RecordVisit` in `UIPerformanceManager` relies
    // on this, since it reads the statistics after the stop.
    void Stop() { _active = false; }
    bool Active() const { return _active; }

    /// Takes one sample of each metric. Call it once a frame.
    void Update();
    void OnFrameSimulated(int frameNumber, bool isPredicted);

    PerfStats GetPerfStats() const;
    std::string DebugString(const std::string& title) const;

private:
    void UpdateSimulation();

    bool _active = false;
    // An exponential scale suits times that span several orders of magnitude: short ones keep fine
    // steps, while very long ones still fit.
    Histogram _cpuMs{Histogram::Mode::Exponential, 1, 2000, 256};
    Histogram _gpuMs{Histogram::Mode::Exponential, 1, 2000, 256};
    Histogram _rgRecordMs{Histogram::Mode::Exponential, 0.1f, 2000, 256};
    Histogram _rgExecuteMs{Histogram::Mode::Exponential, 0.1f, 2000, 256};
    Histogram _rgSubmitMs{Histogram::Mode::Exponential, 0.1f, 2000, 256};
    Histogram _uiToolkitMs{Histogram::Mode::Exponential, 0.1f, 2000, 256};
    Histogram _memory{Histogram::Mode::Exponential, 8e6f, 32e9f, 256};
    // The only linear scale here, because values between 0 and 1 need equal steps.
    Histogram _thermal{Histogram::Mode::Linear, 0, 1, 256};
    Histogram _simMs{Histogram::Mode::Exponential, 0.1f, 2000, 256};

    int _lastVerifiedFrameNumber = 0, _lastPredictedFrameNumber = 0;
    int _maxSimulatedFrame = 0, _lastSimulatedFrame = 0;
    int _rollbackCount = 0, _rollbackFrames = 0, _maxResimDepth = 0, _currentResimDepth = 0;

    struct Traffic {
        int Sent = 0, Resent = 0;
    };
    // Optional, so that a missing baseline can be told from a baseline of zero traffic.
    std::optional<Traffic> _netBaseline;
    Traffic _netReliable;
};

}  // namespace game
