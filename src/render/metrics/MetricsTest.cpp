/*
 * Checks the timing, callback, metric and histogram classes with fixed inputs, so that the
 * expected numbers can be worked out by hand. `TestClock` replaces real time where durations
 * matter, and `TimedBackend` simulates a GPU that needs the same time for each command. `GpuTest`
 * draws whole frames through `MxGpuCounters` and `MxMetrics`, which are shared by the tests of the
 * process. Its destructor therefore has to undo what a test has left in them.
 */
#include <gtest/gtest.h>

#include "base/Clock.h"
#include "engine/core/World.h"
#include "engine/services/AdaptivePerformance.h"
#include "render/metrics/Histogram.h"
#include "render/metrics/MXPerfContext.h"
#include "render/metrics/MxCallbacks.h"
#include "render/metrics/MxMetrics.h"

namespace render {
namespace {

using base::Ticks;

// A tick is 100 ns, so 10'000 ticks are 1 ms. "Wait" appears twice, since it is used both within
// "Draw" and outside of it.
TEST(MXPerfContext, ReportsACallTree) {
    base::TestClock clock;
    MXPerfContext context("");
    constexpr MXPerfMarker draw{"Draw"}, wait{"Wait"};
    for (const int ticks : {30'000, 10'000, 20'000}) {
        const MxPerfScope outer(context, draw);
        const MxPerfScope inner(context, wait);
        clock.Advance(Ticks(ticks));
    }
    // Still open when the report is made, so it is counted up to the last edge, which is the end
    // of `last`, 7 ms later. Its destructor then calls `EndEdge` on a cleared context, which
    // ignores it.
    const MxPerfScope open(context, wait);
    clock.Advance(Ticks(70'000));
    { const MxPerfScope last(context, draw); }
    EXPECT_EQ(context.GenerateReport().ToText(),
              "Perf Report: (unnamed)\n"
              "Draw  calls=3  total=6.000ms  avg=2.000ms  min=1.000ms  max=3.000ms\n"
              "  Wait  calls=3  total=6.000ms  avg=2.000ms  min=1.000ms  max=3.000ms\n"
              "Wait  calls=1  total=7.000ms  avg=7.000ms  min=7.000ms  max=7.000ms\n"
              "  Draw  calls=1  total=0.000ms  avg=0.000ms  min=0.000ms  max=0.000ms\n");
    EXPECT_EQ(context.GenerateReport().ToText(), "Perf Report: (unnamed)\n");
}

// Four edges hold the begins and ends of two scopes, so `third` is dropped. The gap is zero
// because it spans from the first dropped scope to the last, and here they are the same.
TEST(MXPerfContext, DropsEntriesWhenFull) {
    MXPerfContext context("small", 4);
    constexpr MXPerfMarker marker{"Step"};
    { const MxPerfScope first(context, marker), second(context, marker), third(context, marker); }
    const MXPerfReport report = context.GenerateReport();
    EXPECT_EQ(report.Entries.size(), 2u);
    EXPECT_EQ(report.Entries.back().Depth, 1);
    EXPECT_TRUE(report.ToText().starts_with("Perf Report: small\n  [dropped=1  gap=0.000ms]\n"));
    context.Enabled = false;
    { const MxPerfScope none(context, marker); }
    EXPECT_TRUE(context.IsEmpty());
}

// The first action drops the last outside reference to its own owner and registers another
// function while the list is being walked. The new function must not run in the same call, which
// gives "ab". Afterwards the first one is gone, and the reverse order gives "cb", even though "b"
// throws each time.
TEST(MxCallbacks, AreCalledWhileTheirOwnersExist) {
    MxCallbacks callbacks;
    std::string calls;
    auto first = std::make_shared<int>();
    const auto second = std::make_shared<int>();
    callbacks.Register(first, [&] {
        calls += "a";
        callbacks.Register(second, [&] { calls += "c"; });
        first.reset();
    });
    callbacks.Register(second, [&] {
        calls += "b";
        throw base::InvalidOperationError("fails");
    });
    callbacks.Invoke();
    EXPECT_EQ(std::exchange(calls, ""), "ab");
    callbacks.Invoke(true);
    EXPECT_EQ(calls, "cb");
}

/// Takes a microsecond for each command, and reports the times a frame later.
class TimedBackend final : public engine::RenderBackend {
public:
    // The clock advances for marks as well as for other commands, so a mark's time includes the
    // mark itself.
    void Submit(const engine::CommandList& list) override {
        for (const auto& command : list.Commands()) {
            _now += 1000;
            const auto* const mark = std::get_if<engine::CommandList::MarkTime>(&command);
            if (mark) _times.push_back({mark->Id, _now});
        }
    }
    // Hands over the times and empties the list, so that each mark is reported once.
    void TakeGpuTimes(std::vector<GpuTime>& times) override { times = std::exchange(_times, {}); }

private:
    std::int64_t _now = 0;
    std::vector<GpuTime> _times;
};

struct GpuTest : testing::Test {
    // The hooks are static and would reach into later tests. Two unmeasured frames are needed,
    // because the first still takes in the times of the test's last frame, and the second replaces
    // them with times that have no passes.
    ~GpuTest() override {
        MxRenderingPlugin::ResolveFrameRegions = nullptr;
        engine::AdaptivePerformance::GetThermalWarning = nullptr;
        DrawFrame(false);
        DrawFrame(false);
    }
    // `BeginFrame` takes in the marks of the previous frame, so `Update` has to follow it to see
    // them. The commands of this frame are submitted last, and show up in the metrics one call
    // later.
    void DrawFrame(bool isMeasured) {
        world.Clock.unscaledDelta = 0.5f;
        engine::CommandList commands;
        MxGpuCounters& counters = MxGpuCounters::Instance();
        counters.BeginFrame(commands, backend, {isMeasured});
        MxMetrics::Instance().Update();
        const engine::CommandList::Clear work{{}, true};
        {
            const MxGpuCounterScope pass(MxPassId::OnscreenObjects, commands);
            commands.Add(work);
            commands.Add(work);
        }
        for (int i = 0; i < 2; ++i) {
            const MxGpuCounterScope pass(MxPassId::PostProcessing, commands);
            commands.Add(work);
        }
        counters.EndFrame(commands);
        backend.Submit(commands);
    }
    static std::int64_t Time(MxTimeMetric metric) {
        return MxMetrics::Instance().GetNanoseconds(metric);
    }
    static std::uint64_t Stat(MxStatMetric metric) { return MxMetrics::Instance().GetStat(metric); }

    engine::World world;
    TimedBackend backend;
};

// Each check sees the frame before the latest. The unmeasured one has 4 clears and the end mark
// after its begin mark, which makes 5000 ns. The measured one adds 2 pass marks, which makes 7000.
// Of these, 3000 belong to two clears and a mark, and 2000 to one clear and a mark.
TEST_F(GpuTest, ReportsFrameTimes) {
    DrawFrame(false);
    DrawFrame(true);
    EXPECT_EQ(Time(MxTimeMetric::CpuFrameTime), 500'000'000);
    EXPECT_EQ(Time(MxTimeMetric::GpuFrameTime), 5000);
    EXPECT_EQ(Time(MxTimeMetric::OnscreenObjects), 0);
    DrawFrame(true);
    EXPECT_EQ(Time(MxTimeMetric::GpuFrameTime), 7000);
    EXPECT_EQ(Time(MxTimeMetric::OnscreenObjects), 3000);
    EXPECT_EQ(Time(MxTimeMetric::PostProcessing), 2000);  // only the first end of a pass counts
    // The override takes precedence over the frame's config. It is static, so it is reset right
    // after the frame.
    MxGpuCounters::EnabledOverride = false;
    DrawFrame(true);
    MxGpuCounters::EnabledOverride.reset();
    EXPECT_EQ(Time(MxTimeMetric::OnscreenObjects), 0);
    EXPECT_EQ(Time(MxTimeMetric::FrameTime), 0);
}

// One frame is enough here, as the regions are fetched within `BeginFrame` itself. Three regions
// of 2 ms in a frame of 9 ms leave 3 ms unaccounted for. `MxPassId::Count` isn't a valid label, so
// the last region counts as unlabelled: its 2 ms at 500'000 kHz are 1'000'000 cycles, and its 20
// pixels are in the frame's total of 100 but not in a pass.
TEST_F(GpuTest, ReportsTheMetricsOfTheRenderingPlugin) {
    MxRenderingPlugin::ResolveFrameRegions = [](MxGpuFrameSummary& summary,
                                                std::vector<MxGpuRegion>& regions) {
        summary.flags = MxGpuFrameSummary::Valid;
        summary.frameEndNs = 9'000'000;
        summary.dvfs = {.sampleCount = 1, .flags = MxGpuDvfsSample::HasClock};
        summary.dvfs.clockKhzMean = 500'000;
        const auto fragments = static_cast<size_t>(MxGpuStat::FragmentShaderInvocations);
        for (const auto& [label, pixels] : {std::pair{MxPassId::OnscreenObjects, 70u},
                                            {MxPassId::OnscreenObjects, 10u},
                                            {MxPassId::Count, 20u}}) {
            MxGpuRegion& region = regions.emplace_back();
            region.endNs = 2'000'000;
            region.stats[fragments] = pixels;
            region.label = static_cast<std::uint32_t>(label);
            region.flags = MxGpuRegion::TimingValid | MxGpuRegion::StatsValid;
        }
        return true;
    };
    DrawFrame(true);
    EXPECT_EQ(Time(MxTimeMetric::FrameTime), 9'000'000);
    EXPECT_EQ(Time(MxTimeMetric::GpuUnaccounted), 3'000'000);
    EXPECT_EQ(Time(MxTimeMetric::GpuUnlabelled), 2'000'000);
    EXPECT_EQ(Time(MxTimeMetric::GpuOtherPasses), 4'000'000);
    EXPECT_EQ(Stat(MxStatMetric::PixelsFrame), 100u);
    EXPECT_EQ(Stat(MxStatMetric::GpuFragmentsOnscreenObjects), 80u);
    EXPECT_EQ(Stat(MxStatMetric::GpuFragmentsOther), 20u);
    EXPECT_EQ(Stat(MxStatMetric::GpuCyclesUnlabelled), 1'000'000u);
    EXPECT_EQ(Stat(MxStatMetric::GpuCyclesOffscreenPlanarReflect), 0u);
}

// With ticks of 100 ns, presenting takes 100'000 ns, which is subtracted from the frame's
// 500'000'000. The two sampler scopes of 10 ticks add up to 2000 ns, and start again from 0 after
// the next update.
TEST_F(GpuTest, ReportsTheThermalStateAndWaitingTimes) {
    using Warning = engine::AdaptivePerformance::ThermalWarning;
    EXPECT_EQ(MxMetrics::Instance().GetThermalState(), MxThermalState::Undefined);
    engine::AdaptivePerformance::GetThermalWarning = [] { return Warning::ThrottlingImminent; };
    base::TestClock clock;
    MxMetrics::Instance().Update();  // discards the waiting times of other tests' frames
    MxMetrics::Watch(world.Loop);
    world.Loop.Set(engine::FrameLoop::Present, [&] { clock.Advance(Ticks(1000)); });
    world.Step();
    for (int i = 0; i < 2; ++i) {
        const MxRuntimeSamplerScope scope(MxRuntimeSamplers::UiRGRecord);
        clock.Advance(Ticks(10));
    }
    EXPECT_EQ(MxMetrics::Instance().GetNanoseconds(MxRuntimeSamplers::UiRGRecord), 2000);
    DrawFrame(false);
    EXPECT_EQ(Time(MxTimeMetric::CpuMainThreadPresentWaitTime), 100'000);
    EXPECT_EQ(Time(MxTimeMetric::CpuMainThreadFrameTime), 499'900'000);
    EXPECT_EQ(MxMetrics::Instance().GetThermalState(), MxThermalState::Serious);
    EXPECT_EQ(MxMetrics::Instance().GetNanoseconds(MxRuntimeSamplers::UiRGRecord), 0);
}

// A weight of 0.5 moves the smoothed value halfway from 10 to 20, while both maxima take the new
// peak at once.
TEST(MxExpSmoothedStat, TracksTheMinimumAndMaximum) {
    MxExpSmoothedStat stat;
    stat.Reset(10);
    stat.Update(20, 0.5);
    EXPECT_EQ(stat.smoothedCurrent, 15);
    EXPECT_EQ(stat.minimum, 10);
    EXPECT_EQ(stat.smoothedMaximum, 20);
    EXPECT_EQ(stat.maximum, 20);
}

// The buckets end at 30, 60, 90 and 100. The first gets -5, 0 and 30, the second 30.5, and the
// last 250 clamped to 100, while NaN isn't counted. The second `Setup` replaces all of them by a
// single bucket, though the range is smaller than its width.
TEST(Histogram, CountsSamplesInBuckets) {
    Histogram histogram;
    histogram.Setup(nullptr, 0, 100, 30, true);
    for (const float sample : {-5.f, 0.f, 30.f, 30.5f, 250.f, NAN}) histogram.AddDataPoint(sample);
    std::vector<int> counts;
    for (const auto& bucket : histogram.Buckets()) counts.push_back(bucket.dataPointCount);
    EXPECT_EQ(counts, (std::vector{3, 1, 0, 1}));
    EXPECT_EQ(histogram.Buckets().back().max, 100);
    EXPECT_EQ(histogram.Buckets().back().dataPoints, std::vector{100.f});
    histogram.Setup(nullptr, 0, 10, 30, false);
    EXPECT_EQ(histogram.Buckets().size(), 1u);
}

}  // namespace
}  // namespace render
