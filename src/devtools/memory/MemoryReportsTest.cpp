/*
 * Tests the files written beside memory snapshots, the capture of a snapshot and the leak test
 * screens. The first two groups work in temporary folders, so nothing remains between runs. The
 * last one drives the real screens by pressing their buttons and running frames, and compares the
 * text that a developer would see.
 */
#include <gtest/gtest.h>

#include "base/Files.h"
#include "base/TestFolder.h"
#include "base/testing/Waiting.h"
#include "devtools/memory/MemoryLeakScreens.h"
#include "devtools/memory/MemorySnapshotCapture.h"
#include "engine/device/Device.h"
#include "toolkit/controls/Label.h"
#include "ui/foundation/UserInterface.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/ScreenTesting.h"

namespace devtools {
namespace {

TEST(SnapshotContexts, CanBeReadBackAndTolerateDamagedFiles) {
    const base::TestFolder folder;
    const auto path = folder / "boss.context.json";
    EXPECT_FALSE(SnapshotContext::ReadJson(path));
    SnapshotContext context{.scenario = "The \"loop\"\x01", .iteration = 3};
    context.secondsInPlayMode = 812.25f;
    // 3 is 1 + 2, so exactly the first two flag names are expected, joined by the default "|".
    context.captureFlags = SnapshotContext::FlagsToString(3);
    context.WriteJson(path);
    const std::string text = base::ReadFile(path);
    EXPECT_TRUE(
        text.starts_with("{\n  \"scenario\": \"The \\\"loop\\\"\\u0001\",\n  \"iteration\": 3,"))
        << text;
    // 812.25 is exact in binary, so the three decimals in the file don't depend on rounding.
    EXPECT_NE(text.find("\n  \"secondsInPlayMode\": 812.250,\n"), std::string::npos) << text;
    EXPECT_NE(text.find("\n  \"captureFlags\": \"ManagedObjects|NativeObjects\",\n"),
              std::string::npos);
    EXPECT_TRUE(text.ends_with("\n  \"editorWindowsOpen\": null\n}\n")) << text;
    EXPECT_EQ(base::TextOf(*SnapshotContext::ReadJson(path)), base::TextOf(context));

    // Truncated, and with a value of the wrong type.
    base::WriteFile(path, "{\n  \"iteration\": \"third\",\n  \"playMode\": true,\n  \"sce");
    // The text isn't valid JSON as a whole, so it is read line by line: `playMode` is taken, the
    // text "third" can't become a number and leaves `iteration` at 0, and the cut-off last line is
    // dropped.
    const auto damaged = SnapshotContext::ReadJson(path);
    EXPECT_TRUE(damaged->playMode);
    EXPECT_EQ(damaged->iteration, 0);
}

TEST(MemorySnapshots, FailIfTheAllocatorHasNoStatistics) {
    // The space and the "#" are adjacent and become a single underscore.
    EXPECT_EQ(MemorySnapshotCaptureRuntime::Sanitize("Boss Fight #2"), "Boss_Fight_2");
    EXPECT_EQ(MemorySnapshotCaptureRuntime::Sanitize("??"), "");
    const base::TestFolder folder;
    engine::Device::Current().DataPath = folder.Path();
    // The blank label is valid and becomes "snap", so the error comes from the snapshot itself.
    // This expects a test program without the profiling allocator.
    EXPECT_THROW(base::Await(MemorySnapshotCaptureRuntime::CaptureAsync(" ")), base::IoError);
    EXPECT_TRUE(base::ListFiles(MemorySnapshotCaptureRuntime::SnapshotsDir()).empty());
}

class MemoryLeakScreens : public ui::ScreenTest {};

TEST_F(MemoryLeakScreens, ReportWhetherAClosedScreenWasDestroyed) {
    RegisterMemoryElements(ui::UserInterface::Current().Documents().Registry());
    const auto report = [&] {
        Press("memory-leak-test-screen__update-logs");
        // The update needs four frames before it sets the report, so six are enough.
        Test.Application.Run(6);
        return ui::MustQ<toolkit::Label>(*Screens->CurrentScreen(),
                                         "memory-leak-test-screen__logs-label")
            .Text();
    };
    Show<MemoryLeakTestScreen>();
    OpenMemoryLeakTest();
    Test.RunSeconds(1);
    // No sample screen has been opened yet, so the report has no entries.
    EXPECT_EQ(report(), "");
    Press("memory-leak-test-screen__open-screen1");
    Test.RunSeconds(1);
    EXPECT_EQ(Screens->CurrentScreen()->Id(), "MemoryLeakSampleScreen");
    Screens->GoBack();
    Test.RunSeconds(1);
    // The data comes first because it is tracked before the screen is shown, and the screen tracks
    // itself only in `OnInit`.
    EXPECT_EQ(report(),
              "Tracked Objects: 2 - alive: 0 dead: 2\n(DEAD) MemoryLeakSampleScreenData\n"
              "(DEAD) MemoryLeakSampleScreen\n");
}

}  // namespace
}  // namespace devtools
