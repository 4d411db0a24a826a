/*
 * Tests the diagnostics: cutting of event values, histogram percentiles, rollback counting, crash
 * reports and log files. The tests for reports and logs point the shared `Device` at another data
 * folder before they create anything that writes there, so that order must be kept.
 */
#include <gtest/gtest.h>

#include <thread>

#include "base/Files.h"
#include "base/TestFolder.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"
#include "engine/services/CrashReporter.h"
#include "game/config/GameConfig.h"
#include "game/diagnostics/CrashBreadcrumbs.h"
#include "game/diagnostics/CrashReportInitializer.h"
#include "game/diagnostics/PerfMonitor.h"
#include "game/services/LogService.h"

namespace game {
namespace {

// The limit is 100 UTF-16 units, so 99 letters leave room for one more unit. The accented letter
// takes two bytes in UTF-8 but one unit, and so it fits.
TEST(CrashBreadcrumbs, CutsLongValuesBetweenCharacters) {
    const std::string ninetyNine(99, 'a');
    const std::pair<std::string, std::string> cases[] = {
        {ninetyNine + "b", ninetyNine + "b"},
        {ninetyNine + "bc", ninetyNine + "b"},
        {ninetyNine + "\u00e9c", ninetyNine + "\u00e9"},
        {ninetyNine + "\U0001F600", ninetyNine},  // two UTF-16 code units
    };
    for (const auto& [value, cut] : cases) EXPECT_EQ(CrashBreadcrumbs::Truncate(value), cut);
}

TEST(Histogram, SplitsASampleBetweenTheNearestBuckets) {
    Histogram histogram(Histogram::Mode::Linear, 0, 10, 10);
    // Without samples, the fallback of 0 is returned.
    EXPECT_EQ(histogram.P90(), 0);
    for (const float value : {2.5f, -1.f, 10.f}) histogram.Add(value);
    // The buckets 2 and 3 get half a sample each, the first and the last bucket one each.
    const std::pair<float, float> percentiles[] = {{0, -1}, {40, 2.5f}, {66, 2.5f}, {90, 10}};
    // With three samples, the percentiles ask for weights of 0, 1.2, 1.98 and 2.7. The running
    // sums are 1 after the first bucket, 1.5 and 2 after the buckets 2 and 3, and 3 at the end.
    for (const auto& [percentile, value] : percentiles) {
        EXPECT_FLOAT_EQ(histogram.ValueAtPercentile(percentile), value) << percentile;
    }
    EXPECT_THROW(histogram.ValueAtPercentile(100.5f), base::ArgumentError);
    // A minimum of 0 has no logarithm.
    EXPECT_THROW(Histogram(Histogram::Mode::Exponential, 0, 10, 4), base::ArgumentError);
}

TEST(PerfMonitor, CountsRollbacks) {
    PerfMonitor monitor;
    monitor.Start();
    // The first rollback repeats 11 and 12, then 13 is new. The second one repeats 12 and 13. That
    // makes two rollbacks with four frames, each two frames deep.
    for (const int frame : {10, 11, 12, 11, 12, 13, 12, 13}) monitor.OnFrameSimulated(frame, true);
    // A verified frame must not count, although its number is below the latest one.
    monitor.OnFrameSimulated(5, false);
    const PerfStats stats = monitor.GetPerfStats();
    EXPECT_EQ(stats.RollbackCount, 2);
    EXPECT_EQ(stats.RollbackFrames, 4);
    EXPECT_EQ(stats.ResimDepthMax, 2);
    EXPECT_EQ(stats.ResimDepthAvg, 2);
}

TEST(CrashReports, IncludeTheLatestLogMessages) {
    const base::TestFolder folder;
    engine::Device::Current().DataPath = folder.Path();
    engine::GameServices services;
    CrashReportInitializer reports;
    reports.Initialize(services);
    // Logs from another thread, because the handler has to work on any thread. `join` makes sure
    // that the warning comes before the exceptions.
    std::thread([] { engine::Log::Warning("The tide comes in"); }).join();
    // Two more than the reporter keeps, so the number of files shows that the limit holds.
    for (size_t i = 0; i < engine::DesktopCrashReporter::MostReports + 2; ++i) {
        engine::Log::Exception(std::make_exception_ptr(base::Exception("The boat has sunk")));
    }
    reports.Shutdown();
    engine::Log::Exception(std::make_exception_ptr(base::Exception("Nobody hears it")));
    const auto files = base::ListFiles(folder.Path());
    ASSERT_EQ(files.size(), engine::DesktopCrashReporter::MostReports);
    const std::string report = base::ReadFile(files[0].Path);
    EXPECT_TRUE(report.starts_with("The boat has sunk")) << report;
    EXPECT_NE(report.find("\n[Warning] The tide comes in\n"), std::string::npos) << report;
}

TEST(CrashReports, DoNotThrowIfTheyCannotBeWritten) {
    // Linux doesn't let programs create entries in `/proc`, so the report can't be written there.
    engine::Device::Current().DataPath = "/proc/nowhere";
    engine::DesktopCrashReporter reporter;
    EXPECT_NO_THROW(
        reporter.RecordException(std::make_exception_ptr(base::Exception("The boat has sunk"))));
}

TEST(LogService, KeepsTheLogsOfTheLatestRunsAndReportsTheLatestLines) {
    const base::TestFolder folder;
    engine::Device::Current().DataPath = folder.Path();
    for (const char* name : {"ZAVO_2020_01_01_00_00_00.log", "ZAVO_2020_01_02_00_00_00.log"}) {
        base::WriteFile(folder / name, "");
    }
    // Together with the two files from 2020 this makes ten old logs. The service adds its own, and
    // the oldest must go to get back to ten.
    for (int i = 10; i < 18; ++i) {
        base::WriteFile(folder / ("ZAVO_2021_01_" + std::to_string(i) + "_00_00_00.log"), "");
    }
    engine::GameServices services;
    services.AddService(std::make_shared<LogService>());
    services.Initialize(std::make_shared<GameConfig>());
    for (int i = 1; i <= 1003; ++i) engine::Log::Information("line " + std::to_string(i));

    const std::string report = services.GetService<LogService>().BuildLog();
    EXPECT_TRUE(report.starts_with("SYSTEM INFO\nDevice Model"));
    EXPECT_NE(report.find("\nZEK\nUrl  : " + ZEKConfig::DefaultDevUrl + "\n"), std::string::npos);
    EXPECT_NE(report.find("\nLOG (LAST 1000 LINES)\n...\nline 4\n"), std::string::npos);
    EXPECT_TRUE(report.ends_with("\nline 1003\n"));
    // Read before the shutdown, while the service can still be asked.
    const auto log = services.GetService<LogService>().LogPath();
    services.Shutdown();

    EXPECT_EQ(base::ListFiles(folder.Path()).size(), 10);
    EXPECT_FALSE(std::filesystem::exists(folder / "ZAVO_2020_01_01_00_00_00.log"));
    // Only the owner may read and write the log.
    EXPECT_EQ(std::filesystem::status(log).permissions(), std::filesystem::perms(0600));
}

}  // namespace
}  // namespace game
