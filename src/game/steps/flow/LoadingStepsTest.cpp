/*
 * Drives the loading-screen step by hand and checks the status that each tick returns and the
 * texts that it publishes to the context. The tests play the part of the downloader: they change a
 * handle's fields and state between ticks, so no real transfer is involved.
 */
#include "game/steps/flow/LoadingSteps.h"

#include <gtest/gtest.h>

#include "downloads/DownloadManager.h"
#include "engine/core/World.h"
#include "game/flow/GameStateContext.h"
#include "game/flow/GameStateManager.h"

namespace game {
namespace {

using enum BehaviourStatus;

TEST(LoadScreen, ShowsTheProgressOfADownload) {
    engine::World world;
    GameStateContext context(GameStateManager::GetOrCreateInstance());
    const auto job = std::make_shared<downloads::DownloadHandle>(
        "Home", downloads::DownloadPriority::Foreground, std::vector<std::string>{"k"},
        downloads::DownloadState::Downloading);
    // Reads both subjects anew at each call, so it gives the text as of the latest tick.
    const auto told = [&] {
        const auto& [share, details] = context.LoadingProgressSubject.Value();
        return context.LoadingStepSubject.Value() + details;
    };
    const base::TaskCompletionSource<Behaviour_LoadScreen::Handle> found;
    Behaviour_LoadScreen step(found.Task());
    EXPECT_EQ(step.Tick(context), Running);
    found.SetResult(job);
    // 4 << 20 is 4194304 bytes and is expected as 4.0 MB, so the units are powers of 1024. With
    // nothing received yet, the text has just the total.
    job->TotalBytes = 4 << 20;
    EXPECT_EQ(step.Tick(context), Running);
    EXPECT_EQ(told(), "Downloading Home (4.0 MB)");
    job->DownloadedBytes = 1 << 20;
    job->BytesPerSecond = 512 << 10;
    EXPECT_EQ(step.Tick(context), Running);
    EXPECT_EQ(told(), "Downloading Home (1.0 MB/4.0 MB @ 512.0 KB/s)");
    job->SetState(downloads::DownloadState::Succeeded);
    EXPECT_EQ(step.Tick(context), Succeeded);

    // A failed lookup ends the step as Succeeded, so it doesn't stop the loading.
    const base::TaskCompletionSource<Behaviour_LoadScreen::Handle> lost;
    lost.SetError(std::make_exception_ptr(base::Exception("no such content")));
    EXPECT_EQ(Behaviour_LoadScreen(lost.Task()).Tick(context), Succeeded);
}

TEST(LoadScreen, RetriesFailedBackgroundDownloads) {
    using namespace downloads;
    engine::World world;
    GameStateContext context(GameStateManager::GetOrCreateInstance());
    const auto manager = std::make_shared<DownloadManager>();
    manager->RegisterAsCurrent();
    for (const auto end : {DownloadState::Failed, DownloadState::Cancelled}) {
        const auto job =
            std::make_shared<DownloadHandle>("Home", DownloadPriority::Background,
                                             std::vector<std::string>{"k"}, DownloadState::Queued);
        Behaviour_LoadScreen step(job);
        EXPECT_EQ(step.Tick(context), Running);
        job->SetState(end);
        job->Complete();
        // A failed download keeps the step running with a new attempt, but a cancelled one ends
        // it.
        const bool isRepeated = end == DownloadState::Failed;
        EXPECT_EQ(step.Tick(context), isRepeated ? Running : Succeeded);
        if (!isRepeated) continue;
        // The new attempt is found under the same name and has the same keys, but its priority has
        // risen from Background to Foreground.
        const auto next = manager->TryGetLatest("Home");
        ASSERT_TRUE(next);
        EXPECT_EQ(next->Priority, DownloadPriority::Foreground);
        EXPECT_EQ(next->Keys, job->Keys);
    }
}

}  // namespace
}  // namespace game
