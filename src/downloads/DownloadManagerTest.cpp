/*
 * Tests the manager with real transfers from a local test server into a cache on disk, and then
 * the ledger, speed tracker, size texts and failure classification on their own. The `Downloads`
 * fixture stands for the app: its `Frame` runs pending main-thread work and then ticks the
 * manager, without which no job advances. The manager tests set up a fault, a full disk or a
 * cancellation, drive frames until the jobs complete, and compare states, retry counts, cached
 * files and the events that the fixture collected.
 */
#include "downloads/DownloadManager.h"

#include <gtest/gtest.h>

#include "base/Clock.h"
#include "base/Crypto.h"
#include "base/Encoding.h"
#include "base/Files.h"
#include "base/testing/Waiting.h"
#include "downloads/DownloadSize.h"
#include "downloads/DownloadWorker.h"
#include "engine/assets/ContentTesting.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"

namespace downloads {
namespace {

using engine::Content;
using localserver::Fault;
using enum DownloadPriority;
using enum DownloadState;
constexpr std::int64_t MiB = 1 << 20;

// Returns random text that can't be compressed to less than 200,000 bytes.
std::string Bulk() { return base::ToHex(base::RandomBytes(200'000)); }

/// A device with a download manager, and a server with two bundles.
class Downloads {
public:
    // Subscribes before any job exists, so `Ended` and `Failures` count from the first one.
    Downloads() {
        _subs.Add(Manager->JobCompleted().Subscribe(
            [this](const DownloadJobStats& stats) { Ended.push_back(stats); }));
        _subs.Add(Manager->JobFailures().Subscribe([this] { ++Failures; }));
        base::Await(Assets.Manager().EnsureInitializationStarted());
        // `DownloadBundle` and `DownloadBundleGroup` look bundles up in this model, so it has to
        // be filled before a test calls them.
        base::Await(Manager->BundleStatus().RefreshAsync());
    }

    // Coroutines resume first, so a worker that finishes in this frame is collected by the tick of
    // the same frame.
    void Frame() {
        base::MainThread::RunFrame();
        Manager->Tick();
    }
    template <class Condition>
    void RunUntil(Condition condition) {
        while (!condition()) Frame();
    }
    DownloadManager::Handle Run(DownloadManager::Handle job) {
        // Waits for the completion and not for a final state, which is set earlier. The manager
        // completes a job and reports its stats in the same call, so `Ended` includes the job when
        // this returns.
        RunUntil([&, done = job->Completion()] { return done.IsDone(); });
        return job;
    }
    /// Returns the file in which a folder's bundle is cached.
    std::filesystem::path FileOf(const std::string& folder) const {
        // Internal IDs are full URLs here, while `BundleOf` returns the path on the server, so
        // only the end is compared.
        for (const engine::AssetLocation* bundle : Assets.Catalog().Bundles()) {
            if (bundle->InternalId.ends_with(Served.BundleOf(folder))) {
                return Assets.Cache().PathOf(*bundle->Options);
            }
        }
        return {};
    }

    // The order of the members matters: the asset system takes its settings from the served
    // content, and the manager is created after both. They are destroyed in reverse.
    Content Served{{{"small/a.txt", "hello"}, {"large/b.txt", Bulk()}}};
    engine::AssetSystem Assets{Served.Settings()};
    std::shared_ptr<DownloadManager> Manager = std::make_shared<DownloadManager>();
    std::vector<DownloadJobStats> Ended;
    int Failures = 0;

private:
    // Declared last and so destroyed first, while the members that the callbacks write to still
    // exist.
    base::DisposableCollection _subs;
};

// Runs one job over both bundles for each fault, which always hits the large one.
TEST(DownloadManager, ReportsThePhaseAndKindOfEachFailure) {
    struct Case {
        const char* Name;
        std::function<void(Downloads&, const std::string& bundle)> Break;
        DownloadState State;
        const char *Phase, *Kind;
        int Retries;
    };
    // Keeps the first `size` bytes and flips the lowest bit of the last one. `npos` keeps the full
    // length, so only the content is wrong; 1000 also makes the bundle too short.
    const auto altered = [](Downloads& d, const std::string& bundle, size_t size) {
        std::string bytes = d.Served.Read(bundle).substr(0, size);
        bytes.back() ^= 1;
        d.Served.Server.Put(bundle, bytes);
    };
    // One retry is allowed. A fault limited to one occurrence is overcome by it, while a lasting
    // one spoils both runs, so `Retries` is 1 either way.
    const Case cases[] = {
        {"nothing wrong", [](auto&, auto&) {}, Succeeded, "", "", 0},
        {"broken off once",
         [](Downloads& d, auto& b) { d.Served.Server.SetFault(b, Fault::Cut, 1); }, Succeeded,
         "download", "network", 1},
        {"broken off", [](Downloads& d, auto& b) { d.Served.Server.SetFault(b, Fault::Cut); },
         Failed, "download", "network", 1},
        {"not there", [](Downloads& d, auto& b) { d.Served.Server.SetFault(b, Fault::NotFound); },
         Failed, "download", "network", 1},
        {"altered", [&](Downloads& d, auto& b) { altered(d, b, std::string::npos); }, Failed,
         "download", "integrity", 1},
        {"cut on the server", [&](Downloads& d, auto& b) { altered(d, b, 1000); }, Failed,
         "download", "integrity", 1},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.Name);
        // A new fixture for each case keeps cached bundles, faults and retry counts from leaking
        // into the next.
        Downloads downloads;
        each.Break(downloads, downloads.Served.BundleOf("large"));
        const auto job =
            downloads.Run(downloads.Manager->Download("Home", Background, {"small/a", "large/b"}));
        EXPECT_EQ(job->State(), each.State);
        // A job that succeeds on its retry keeps the phase and kind of the failure before it, as
        // the case "broken off once" expects.
        EXPECT_EQ(job->FailurePhase, each.Phase);
        EXPECT_EQ(job->FailureKind, each.Kind);
        EXPECT_EQ(job->RetryCount, each.Retries);
        const bool succeeded = each.State == Succeeded;
        // The small bundle has no fault, so it remains cached even when the job as a whole fails.
        EXPECT_EQ(downloads.Served.CachedBundles(), succeeded ? 2 : 1);
        EXPECT_EQ(downloads.Manager->BundleStatus().BundlesCached(), succeeded ? 2 : 1);
        EXPECT_EQ(downloads.Manager->AreDownloaded(job->Keys), succeeded);
        EXPECT_EQ(downloads.Manager->AnyFailed(job->Keys), !succeeded);
        EXPECT_EQ(downloads.Ended.size(), 1);
        // Only a final failure is announced. "Broken off once" yields none, and "broken off"
        // yields one although both of its runs failed.
        EXPECT_EQ(downloads.Failures, !succeeded);
    }
}

// The first job caches the small bundle, and the second needs both. Its large bundle breaks off
// once, which forces a retry and with it the repair of the cache.
TEST(DownloadManager, RetriesWithoutTheBundlesThatAreIntact) {
    for (const bool isDamaged : {false, true}) {
        Downloads downloads;
        const std::string small = downloads.Served.BundleOf("small");
        downloads.Run(downloads.Manager->Download("Home", Background, {"small/a"}));
        if (isDamaged) {
            std::string bytes = downloads.Served.Read(small);
            bytes.back() ^= 1;
            // The length stays the same and only one bit differs, so the repair has to look at the
            // content to find the damage.
            base::WriteFile(downloads.FileOf("small"), bytes);
        } else {
            // The server no longer has the small bundle, so the job can succeed only if the retry
            // keeps the cached copy.
            downloads.Served.Server.SetFault(small, Fault::NotFound);
        }
        downloads.Served.Server.SetFault(downloads.Served.BundleOf("large"), Fault::Cut, 1);
        const auto job =
            downloads.Run(downloads.Manager->Download("Home", Background, {"small/a", "large/b"}));
        EXPECT_EQ(job->State(), Succeeded);
        EXPECT_EQ(job->RetryCount, 1);
        // In the damaged round this shows that the bundle was downloaded again, in the other that
        // it was left alone.
        EXPECT_EQ(base::ReadFile(downloads.FileOf("small")), downloads.Served.Read(small));
    }
}

TEST(DownloadManager, KeepsNoPartialBundleIfTheDiskIsFull) {
    Downloads downloads;
    const auto job = downloads.Manager->Download("Home", Foreground, {"large/b"});
    {
        // The large bundle takes at least 200,000 bytes, so the disk fills up in the middle of it.
        // The disk is full only within this block, which lets the retry below succeed.
        const base::FullDisk full(50'000);
        downloads.Run(job);
    }
    EXPECT_EQ(job->State(), Failed);
    EXPECT_EQ(downloads.Served.CachedBundles(), 0);

    const auto again = downloads.Manager->Retry(job->InstanceID);
    EXPECT_EQ(downloads.Run(again)->State(), Succeeded);
    // Only failed jobs can be retried, and this one succeeded.
    EXPECT_EQ(downloads.Manager->Retry(again->InstanceID), nullptr);
}

TEST(DownloadManager, StartsOnlyJobsThatFitOnTheDisk) {
    Downloads downloads;
    // A reference to the device's own function, which the test replaces and puts back at the end
    // for the tests that follow.
    auto& getFreeBytes = engine::Device::Current().GetFreeBytes;
    const auto before = getFreeBytes;
    const std::int64_t size =
        static_cast<std::int64_t>(downloads.Served.Read(downloads.Served.BundleOf("large")).size());
    // A job needs twice its download size plus 128 MiB. For 200,000 bytes that is 400,000 +
    // 134,217,728 = 134,617,728 bytes. One byte less must make it fail.
    const std::int64_t needed = 2 * size + 128 * MiB;
    getFreeBytes = [&](const auto&) { return needed - 1; };
    const auto job = downloads.Run(downloads.Manager->Download("Home", Foreground, {"large/b"}));
    EXPECT_EQ(job->State(), Failed);
    EXPECT_EQ(job->FailureKind, "storage");
    // Storage failures are exempt from the automatic retry.
    EXPECT_EQ(job->RetryCount, 0);
    EXPECT_EQ(job->FailureDetail, "storage failure: needs ~" + DownloadSize::Format(needed, 1) +
                                      " free (" + DownloadSize::Format(size, 1) +
                                      " download), device has " +
                                      DownloadSize::Format(needed - 1, 1));
    // Exactly the needed space is enough, and a reported −1 doesn't hold the job back either.
    for (const std::int64_t free : {needed, std::int64_t{-1}}) {
        getFreeBytes = [&](const auto&) { return free; };
        // Without this the second round would find the bundle in the cache and have nothing to
        // download. In the first round there is no file yet, which `remove` tolerates.
        std::filesystem::remove(downloads.FileOf("large"));
        const auto fits =
            downloads.Run(downloads.Manager->Download("Home", Foreground, {"large/b"}));
        EXPECT_EQ(fits->State(), Succeeded);
    }
    getFreeBytes = before;
}

TEST(DownloadManager, ForegroundWorkInterruptsBackgroundWork) {
    Downloads downloads;
    auto& manager = *downloads.Manager;
    // The first transfer of the large bundle hangs, which keeps `back` downloading until the
    // foreground job arrives. The fault occurs once, so the resumed job gets through.
    downloads.Served.Server.SetFault(downloads.Served.BundleOf("large"), Fault::Stall, 1);
    const auto back = manager.Download("Home", Background, {"large/b"});
    const auto later = manager.Download("Home", Background, {"small/a", "large/b"});
    // The same keys in another order find the open job, even though the priority differs. `back`
    // doesn't match because it has one key fewer.
    EXPECT_EQ(manager.Download("Home", Foreground, {"large/b", "small/a"}), later);
    downloads.RunUntil([&] { return back->State() == Downloading && back->DownloadedBytes > 0; });

    std::vector<std::string> trace;
    base::DisposableCollection subs;
    const auto follow = [&](const std::string& name, const DownloadManager::Handle& job) {
        // A new subscriber is first told the current state; `Skip(1)` drops that, so the trace
        // holds changes only.
        subs.Add(job->StateChanged().Skip(1).Subscribe([&trace, name](DownloadState state) {
            if (state != Resolving && state != Downloading) {
                trace.push_back(name + std::to_string(static_cast<int>(state)));
            }
        }));
    };
    const auto front = manager.Download("Fight", Foreground, {"small/a"});
    follow("back", back);
    follow("later", later);
    follow("front", front);
    // After the interruption the job counts its bytes from 0 again. The skipped first notification
    // is the state before the pause, when bytes had already arrived.
    subs.Add(back->StateChanged().Skip(1).Subscribe([&](DownloadState state) {
        if (state == Downloading) EXPECT_EQ(back->DownloadedBytes, 0);
    }));
    // `later` is the last in line, so the other two have ended when it completes. In the trace,
    // `back` resumes ahead of it because a paused job returns to the front.
    downloads.Run(later);
    // The digits are states: 3 is `Paused`, 0 `Queued`, 4 `Succeeded`.
    EXPECT_EQ(trace, (std::vector<std::string>{"back3", "back0", "front4", "back4", "later4"}));
    EXPECT_EQ(back->PausedCount, 1);
    // `front` has cached the small bundle and `back` the large one, so nothing was left to
    // download.
    EXPECT_TRUE(later->CacheHit());

    manager.PauseBackground();
    const auto held = manager.Download("Home", Background, {"small/a"});
    downloads.Run(manager.Download("Fight", Foreground, {"small/a"}));
    // One more tick with no foreground work left gives the manager the chance to start `held`,
    // which it must not take.
    downloads.Frame();
    EXPECT_EQ(held->State(), Queued);
    manager.ResumeBackground();
    EXPECT_EQ(downloads.Run(held)->State(), Succeeded);
}

TEST(DownloadManager, CancelledJobsNeverRunAgain) {
    Downloads downloads;
    auto& manager = *downloads.Manager;
    downloads.Served.Server.SetFault(downloads.Served.BundleOf("large"), Fault::Stall);
    const auto active = manager.Download("Home", Foreground, {"large/b"});
    const auto queued = manager.Download("Home", Foreground, {"small/a"});
    manager.Cancel(queued->InstanceID);
    // A waiting job is reported within `Cancel` itself, without a frame.
    EXPECT_EQ(downloads.Ended.size(), 1);
    downloads.RunUntil([&] { return active->State() == Downloading; });
    manager.Cancel(active->InstanceID);
    EXPECT_EQ(downloads.Run(active)->State(), Cancelled);
    // The transfer deletes its partial file only once it notices.
    downloads.RunUntil([&] { return downloads.Served.CachedBundles() == 0; });

    // Cancel while the cache is being checked for a retry.
    downloads.Served.Server.SetFault(downloads.Served.BundleOf("large"), Fault::Cut);
    const auto retried = manager.Download("Home", Foreground, {"large/b"});
    while (retried->RetryCount == 0) downloads.Frame();
    manager.Cancel(retried->InstanceID);
    downloads.Run(manager.Download("Fight", Foreground, {"small/a"}));
    // Extra frames let a repair that is still running finish, and would expose the job if it were
    // queued after all.
    for (int i = 0; i < 5; ++i) downloads.Frame();
    EXPECT_EQ(retried->State(), Cancelled);
    // The four are `queued`, `active`, `retried` and the "Fight" job, each reported once.
    EXPECT_EQ(downloads.Ended.size(), 4);
}

// Cancels from within the notification of each state in turn. In the `Failed` round the job would
// otherwise be retried, as its transfer breaks off only once.
TEST(DownloadManager, SubscribersMayCancelAJobDuringANotification) {
    for (const DownloadState heard : {Queued, Resolving, Downloading, Failed}) {
        SCOPED_TRACE(static_cast<int>(heard));
        Downloads downloads;
        auto& manager = *downloads.Manager;
        if (heard == Failed) {
            downloads.Served.Server.SetFault(downloads.Served.BundleOf("large"), Fault::Cut, 1);
        }
        // A prepared job waits for approval, so the test can subscribe before it becomes `Queued`.
        // With `Download` that change would be over already.
        const auto job = base::Await(manager.PrepareDownload("Home", Foreground, {"large/b"}));
        const auto cancel = job->StateChanged().Subscribe([&](DownloadState state) {
            if (state == heard) manager.Cancel(job->InstanceID);
        });
        manager.StartPrepared(job);
        downloads.Run(job);
        for (int i = 0; i < 5; ++i) downloads.Frame();
        EXPECT_EQ(job->State(), Cancelled);
        EXPECT_EQ(downloads.Served.CachedBundles(), 0);
        EXPECT_EQ(downloads.Ended.size(), 1);
        // Holds for the `Failed` round too: the cancelled job ends before its failure is recorded
        // or announced.
        EXPECT_EQ(downloads.Failures, 0);
    }
}

TEST(DownloadManager, PreparedJobsWaitForApproval) {
    Downloads downloads;
    auto& manager = *downloads.Manager;
    const auto size = [&](DownloadManager::Keys keys) {
        return base::Await(manager.EstimateDownloadSizeAsync(std::move(keys)));
    };
    // One unknown key doesn't spoil the job as long as another is known. It adds nothing to the
    // size, as the comparison with "large/b" alone shows.
    const auto job = base::Await(manager.PrepareDownload("Boot", Foreground, {"large/b", "?"}));
    EXPECT_EQ(job->State(), PendingApproval);
    EXPECT_EQ(job->TotalBytes, size({"large/b"}));
    EXPECT_GT(job->TotalBytes, 200'000);
    // Ticks alone must not start the job.
    for (int i = 0; i < 3; ++i) downloads.Frame();
    EXPECT_EQ(job->State(), PendingApproval);
    EXPECT_TRUE(manager.StartPrepared(job));
    // The first call has already moved the job out of `PendingApproval`, so it can't be queued
    // twice.
    EXPECT_FALSE(manager.StartPrepared(job));
    EXPECT_EQ(downloads.Run(job)->State(), Succeeded);
    // The bundle is cached by now, so nothing remains to be downloaded.
    EXPECT_EQ(size({"large/b"}), 0);

    EXPECT_EQ(size({"?"}), -1);
    const auto unknown = base::Await(manager.PrepareDownload("Boot", Foreground, {"?"}));
    EXPECT_EQ(unknown->State(), Failed);
    EXPECT_EQ(unknown->FailurePhase, "resolve");
    EXPECT_THROW(manager.Download("", Foreground, {"?"}), base::ArgumentError);
}

TEST(DownloadManager, DownloadsSingleBundlesAndGroups) {
    Downloads downloads;
    auto& manager = *downloads.Manager;
    const auto job = manager.DownloadBundleGroup("small", Foreground);
    const std::string id = downloads.Served.Server.Url(downloads.Served.BundleOf("small"));
    // The group consists of this one bundle, so both requests have the same key and share a job
    // despite their different priorities.
    EXPECT_EQ(manager.DownloadBundle(id, Background), job);
    EXPECT_EQ(manager.DownloadBundle("?", Background), nullptr);
    EXPECT_EQ(manager.DownloadBundleGroup("?", Background), nullptr);
    downloads.Run(job);
    EXPECT_EQ(downloads.Served.CachedBundles(), 1);
}

TEST(DownloadManager, LogsItsRequests) {
    Downloads downloads;
    std::vector<std::string> lines;
    const auto listening = engine::Log::Listen([&](const auto& message) {
        // Drops whatever the log puts before the tracer's own text, and ignores messages of other
        // origin.
        const auto found = message.Text.find("WebRequest");
        if (found != std::string::npos) lines.push_back(message.Text.substr(found));
    });
    downloads.Manager->EnableRequestLogging();
    // Enabling twice must not log twice: one request still gives two lines, one for its start and
    // one for its end.
    downloads.Manager->EnableRequestLogging();
    downloads.Run(downloads.Manager->Download("Home", Foreground, {"small/a"}));
    const std::string name = downloads.Served.BundleOf("small").substr(1);
    ASSERT_EQ(lines.size(), 2);
    EXPECT_EQ(lines[0], "WebRequest (bundle) " + name);
    // The duration in the middle varies from run to run, so only the text around it is compared.
    EXPECT_TRUE(lines[1].starts_with("WebRequest done (bundle) " + name + " — 0.00 MB in "));
    EXPECT_TRUE(lines[1].ends_with("(Success)"));
}

TEST(DownloadLedger, CountsRetriesOfEachKey) {
    DownloadLedger ledger;
    const auto consume = [&](std::vector<std::string> keys) {
        return ledger.TryConsumeRetry(keys, 1);
    };
    EXPECT_TRUE(consume({"a", "b"}));
    EXPECT_FALSE(consume({"a", "b"}));
    EXPECT_TRUE(consume({"a", "c"}));
    const std::vector<std::string> a{"a"};
    // The three calls have counted "a" three times. Forgetting them makes the next retry the first
    // again.
    ledger.BeginFreshAttempt(a);
    EXPECT_TRUE(consume(a));
}

TEST(DownloadSpeedTracker, AveragesTheLastThreeSeconds) {
    base::TestClock clock;
    DownloadSpeedTracker speed;
    // Each row holds the time since the previous sample in milliseconds, the total bytes so far
    // and the expected speed. After 50 ms no speed is given yet. At 4 s the window covers 3 MiB in
    // 3 s, so 1 MiB/s. At 8 s no bytes have arrived for 4 s, so the speed is 0, where an average
    // over the whole time would still give 0.5 MiB/s.
    const std::tuple<int, std::int64_t, std::int64_t> samples[] = {
        {0, 0, 0}, {50, 1000, 0}, {950, MiB, MiB}, {3000, 4 * MiB, MiB}, {4000, 4 * MiB, 0}};
    for (const auto& [milliseconds, bytes, expected] : samples) {
        clock.Advance(std::chrono::milliseconds(milliseconds));
        speed.Sample(bytes);
        EXPECT_NEAR(speed.BytesPerSecond(), expected, 100) << bytes;
    }
}

TEST(DownloadSize, ChoosesTheUnit) {
    // Units are steps of 1024, so 1536 bytes are 1.5 KB. Zero and negative sizes both read "0 MB",
    // and TB is the largest unit, however big the number gets.
    const std::tuple<std::int64_t, int, const char*> cases[] = {{0, 1, "0 MB"},
                                                                {-5, 1, "0 MB"},
                                                                {1023, 0, "1023 B"},
                                                                {1536, 1, "1.5 KB"},
                                                                {MiB * 3 / 2, 2, "1.50 MB"},
                                                                {MiB * MiB * 5120, 0, "5120 TB"}};
    for (const auto& [bytes, decimals, text] : cases) {
        EXPECT_EQ(DownloadSize::Format(bytes, decimals), text);
    }
    EXPECT_EQ(DownloadSize::Format(MiB * 3 / 2, 1, base::Culture::Of("fr-FR")), "1,5 Mo");
    // A hundredth of a megabyte is 10,485.76 bytes: 10,000 lies below it and gets the "<" form,
    // while 10,486 is the first whole number above it.
    EXPECT_EQ(DownloadSize::FormatMegabytes(10'000), "<0.01MB");
    EXPECT_EQ(DownloadSize::FormatMegabytes(10'486), "0.01 MB");
}

TEST(ClassifyFailure, UsesTheFirstMatchingKeyword) {
    // The first message fits two kinds. Integrity wins although the connection error comes first
    // in the text, so the order of the keywords decides and not their position.
    const std::pair<const char*, const char*> cases[] = {{"ConnectionError, bad CRC", "integrity"},
                                                         {"HASH mismatch", "integrity"},
                                                         {"it timed out", "network"},
                                                         {"something else", "unknown"}};
    for (const auto& [message, kind] : cases) EXPECT_EQ(ClassifyFailure(message), kind);
}

}  // namespace
}  // namespace downloads
