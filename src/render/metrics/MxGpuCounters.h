#pragma once

#include <bitset>
#include <optional>

#include "base/Fields.h"
#include "engine/graphics/RenderBackend.h"
#include "render/metrics/MxRenderingPlugin.h"

namespace render {

/// The parts of a frame whose GPU time is measured.
enum class MxPassId {
    FrameBegin,
    AdditionalLightsShadow,
    OnscreenObjects,
    MainLightShadow,
    ScreenSpaceMask,
    ScreenSpaceUi,
    PostProcessing,
    OffscreenPlanarReflect,
    ReflectionsBlur,
    DepthPrepass,
    CopyDepth,
    CopyColor,
    FinalBlit,
    CameraEnd0,
    CameraEnd1,
    CameraEnd2,
    CameraEnd3,
    CameraEnd4,
    CameraEnd5,
    CameraEnd6,
    CameraEnd7,
    FrameEnd,
    Count,  ///< stands for "not measured"
};
ENUM_NAMES(MxPassId, FrameBegin, AdditionalLightsShadow, OnscreenObjects, MainLightShadow,
           ScreenSpaceMask, ScreenSpaceUi, PostProcessing, OffscreenPlanarReflect, ReflectionsBlur,
           DepthPrepass, CopyDepth, CopyColor, FinalBlit, CameraEnd0, CameraEnd1, CameraEnd2,
           CameraEnd3, CameraEnd4, CameraEnd5, CameraEnd6, CameraEnd7, FrameEnd, Count)

struct MxGpuCounterConfig {
    bool enableTimestmaps = false;
    FIELDS(MxGpuCounterConfig, enableTimestmaps)
};

/// GPU times and statistics of the latest frame for which the device has reported them. If the
/// device measures at all, the time of the whole frame is always known, but those of its passes
/// only while the config enables them. Main thread only.
class MxGpuCounters {
public:
    static MxGpuCounters& Instance();

    /// Takes precedence over the config if set.
    static inline std::optional<bool> EnabledOverride;
    bool IsEnabled() const { return _isEnabled; }

    /// Call these around everything that a frame draws.
    void BeginFrame(engine::CommandList& commands, engine::RenderBackend& backend,
                    const MxGpuCounterConfig& config);
    void EndFrame(engine::CommandList& commands);
    /// Attributes everything recorded since the previous call, for any pass, to `pass`. Only the
    /// first call for each pass in a frame counts.
    void EndPass(engine::CommandList& commands, MxPassId pass);

    /// Also available while passes aren't measured.
    std::int64_t GetDeviceFrameNs() const { return _deviceFrameNs; }

    std::int64_t GetFrameNs() const;
    std::int64_t GetDurationNs(MxPassId pass) const { return _durations[Index(pass)]; }
    std::int64_t GetUnaccountedNs() const;
    std::int64_t GetUnlabelledNs() const { return _unlabelledNs; }
    std::uint64_t GetStat(MxPassId pass, MxGpuStat stat) const {
        return _stats[Index(pass)][static_cast<size_t>(stat)];
    }
    std::uint64_t GetFrameStat(MxGpuStat stat) const {
        return _frameStats[static_cast<size_t>(stat)];
    }
    const MxGpuFrameSummary& GetFrameSummary() const { return _summary; }
    int RegionCount() const { return static_cast<int>(_regions.size()); }

private:
    static constexpr size_t Passes = static_cast<size_t>(MxPassId::Count);
    static size_t Index(MxPassId pass) { return static_cast<size_t>(pass); }

    void ResolveTimes(engine::RenderBackend& backend);
    void ResolveRegions();
    void ReportMissing() const;

    bool _isEnabled = false;
    bool _isOpen = false;
    std::bitset<Passes> _ended;  // in the open frame

    std::vector<engine::RenderBackend::GpuTime> _times;
    std::int64_t _begin = 0, _last = 0;  // of the frame whose times are being read
    std::array<std::int64_t, Passes> _pending{}, _resolved{};

    std::int64_t _deviceFrameNs = 0;
    std::array<std::int64_t, Passes> _durations{};
    std::array<MxGpuStats, Passes> _stats{};
    MxGpuStats _frameStats{};
    std::int64_t _regionNs = 0, _unlabelledNs = 0;
    MxGpuFrameSummary _summary;
    std::vector<MxGpuRegion> _regions;
};

/// Ends the pass at the end of its scope.
class MxGpuCounterScope {
public:
    MxGpuCounterScope(MxPassId pass, engine::CommandList& commands)
        : _pass(pass), _commands(commands) {}
    ~MxGpuCounterScope() { MxGpuCounters::Instance().EndPass(_commands, _pass); }
    MxGpuCounterScope(const MxGpuCounterScope&) = delete;

private:
    MxPassId _pass;
    engine::CommandList& _commands;
};

}  // namespace render
