#pragma once

#include <memory>
#include <string>

#include "downloads/DownloadManager.h"
#include "game/flow/TrovBehaviour.h"

namespace game {

/// Shows the logo screen for a fixed time, which can't be shortened by tapping.
class Behaviour_LogoScreen : public TrovTimedBehaviour {
public:
    static inline base::Ticks SplashTime = std::chrono::seconds(3);  ///< tests set it to 0
    Behaviour_LogoScreen() : TrovTimedBehaviour("Behaviour_LogoScreen") {}

protected:
    void OnInitialize(GameStateContext& context) override;
    BehaviourStatus OnUpdate(GameStateContext& context) override;

private:
    std::shared_ptr<bool> _isFlowComplete;
    base::Subscription _timer;
};

/// Replaces all screens by the loading screen, which displays the subjects of the context. If there
/// is a download, waits for it and shows its progress. When a download fails, waits for its retry.
class Behaviour_LoadScreen : public TrovTimedBehaviour {
public:
    using Handle = downloads::DownloadManager::Handle;

    explicit Behaviour_LoadScreen(Handle download = nullptr)
        : Behaviour_LoadScreen(base::Task<Handle>::FromResult(std::move(download))) {}
    explicit Behaviour_LoadScreen(base::Task<Handle> download)
        : TrovTimedBehaviour("Behaviour_LoadScreen"), _downloadTask(std::move(download)) {}

protected:
    void OnInitialize(GameStateContext& context) override;
    BehaviourStatus OnUpdate(GameStateContext& context) override;

private:
    /// Returns true while the step must wait for the download.
    bool FollowDownload(GameStateContext& context);
    bool FollowNext();

    const base::Task<Handle> _downloadTask;
    Handle _download;
    bool _isDownloading = true;
    base::BehaviorSubject<int64_t> _downloadModeSubject{0};
    std::shared_ptr<bool> _isLoadScreenShowing;
};

class Behaviour_CloseLoadScreen : public TrovTimedBehaviour {
public:
    Behaviour_CloseLoadScreen() : TrovTimedBehaviour("Behaviour_CloseLoadScreen") {}

protected:
    BehaviourStatus OnUpdate(GameStateContext& context) override;
};

}  // namespace game
