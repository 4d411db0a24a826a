/*
 * Measures GPU time for each pass from timestamps recorded in the command list, and adds the
 * regions of the rendering plugin if that is present. `BeginFrame` first takes in the results that
 * have arrived, then opens the new frame with a mark. `EndPass` adds a mark after each pass, and
 * `EndFrame` the closing one. The getters therefore describe an earlier frame than the one being
 * recorded.
 */
#include "render/metrics/MxGpuCounters.h"

#include <algorithm>

#include "base/Text.h"
#include "engine/core/World.h"
#include "engine/device/Log.h"

namespace render {

using engine::CommandList;

MxGpuCounters& MxGpuCounters::Instance() {
    static MxGpuCounters counters;
    return counters;
}

void MxGpuCounters::BeginFrame(CommandList& commands, engine::RenderBackend& backend,
                               const MxGpuCounterConfig& config) {
    _isEnabled = EnabledOverride.value_or(config.enableTimestmaps);
    // Done even when disabled, since the marks of the frame's begin and end are recorded
    // regardless.
    ResolveTimes(backend);
    _durations = _isEnabled ? _resolved : decltype(_durations){};
    ResolveRegions();
    // `EndPass` refuses marks while the frame is closed or the pass has already ended, so both
    // states are reset before the first mark.
    _isOpen = true;
    _ended.reset();
    EndPass(commands, MxPassId::FrameBegin);
}

void MxGpuCounters::EndFrame(CommandList& commands) {
    EndPass(commands, MxPassId::FrameEnd);
    _isOpen = false;
    static bool hasReported = false;
    // The flag is exchanged last, so it isn't used up before the other conditions hold.
    if (_isEnabled && engine::Time().frame > 1500 && !std::exchange(hasReported, true)) {
        ReportMissing();
    }
}

void MxGpuCounters::EndPass(CommandList& commands, MxPassId pass) {
    const bool isFrame = pass == MxPassId::FrameBegin || pass == MxPassId::FrameEnd;
    if (pass == MxPassId::Count || !_isOpen || !(_isEnabled || isFrame)) return;
    if (_ended.test(Index(pass))) return;
    _ended.set(Index(pass));
    commands.Add(CommandList::MarkTime{static_cast<int>(pass)});
}

void MxGpuCounters::ResolveTimes(engine::RenderBackend& backend) {
    _times.clear();
    backend.TakeGpuTimes(_times);
    for (const auto& [pass, time] : _times) {
        if (pass == static_cast<int>(MxPassId::FrameBegin)) {
            _pending = {};
            _begin = _last = time;
        }
        // A pass gets the time since the previous mark, whichever pass that was. Marks at 1000,
        // 4000 and 6000 give 3000 and 2000.
        _pending[static_cast<size_t>(pass)] = time - std::exchange(_last, time);
        if (pass == static_cast<int>(MxPassId::FrameEnd)) {
            // Published at the end mark, so a partly received frame doesn't show in the results.
            _resolved = _pending;
            _deviceFrameNs = time - _begin;
        }
    }
}

void MxGpuCounters::ResolveRegions() {
    _stats = {};
    _frameStats = {};
    _regionNs = _unlabelledNs = 0;
    _summary = {};
    _regions.clear();
    if (!_isEnabled || !MxRenderingPlugin::ResolveFrameRegions) return;
    if (!MxRenderingPlugin::ResolveFrameRegions(_summary, _regions)) {
        _summary = {};
        _regions.clear();
    }
    for (const MxGpuRegion& region : _regions) {
        const bool hasPass = region.label < Passes;
        if (region.flags & MxGpuRegion::TimingValid) {
            const auto time = static_cast<std::int64_t>(region.endNs - region.beginNs);
            _regionNs += time;
            if (!hasPass) _unlabelledNs += time;
        }
        if (!(region.flags & MxGpuRegion::StatsValid)) continue;
        for (size_t stat = 0; stat < region.stats.size(); ++stat) {
            // Regions without a valid label count towards the frame but not towards a pass.
            _frameStats[stat] += region.stats[stat];
            if (hasPass) _stats[region.label][stat] += region.stats[stat];
        }
    }
}

// Prefers the plugin's frame times, and falls back to the timestamps if they are invalid or have
// no end.
std::int64_t MxGpuCounters::GetFrameNs() const {
    if (_summary.flags & MxGpuFrameSummary::Valid && _summary.frameEndNs != 0) {
        return static_cast<std::int64_t>(_summary.frameEndNs - _summary.frameBeginNs);
    }
    return _isEnabled ? _deviceFrameNs : 0;
}

std::int64_t MxGpuCounters::GetUnaccountedNs() const {
    // The regions may add up to more than the frame, which would give a negative rest.
    return std::max<std::int64_t>(0, GetFrameNs() - _regionNs);
}

// Reads `_ended`, which keeps the passes of the current frame until the next `BeginFrame`.
void MxGpuCounters::ReportMissing() const {
    std::vector<std::string> missing;
    for (size_t pass = 0; pass < Index(MxPassId::FrameEnd); ++pass) {
        if (!_ended.test(pass)) missing.push_back(base::TextOf(static_cast<MxPassId>(pass)));
    }
    engine::Log::Information(missing.empty() ? "[MxGpuCounters] every MxPassId got its own EndPass "
                                               "this frame; none fell back to the "
                                               "FrameEnd catch-up."
                                             : "[MxGpuCounters] MxPassId(s) with no explicit "
                                               "EndPass this frame, falling back to the "
                                               "FrameEnd catch-up (reporting ~0): " +
                                                   base::Join(missing, ", "));
}

}  // namespace render
