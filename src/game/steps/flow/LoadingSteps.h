#pragma once

#include <memory>
#include <string>

#include "downloads/DownloadManager.h"
#include "game/flow/TrovBehaviour.h"

namespace game {

/// Shows whose game this is, for a while that no tap makes shorter.
class Behaviour_LogoScreen : public TrovTimedBehaviour {
public:
    static inline base::Ticks SplashTime = std::chrono::seconds(3);  ///< tests don't wait
    Behaviour_LogoScreen() : TrovTimedBehaviour("Behaviour_LogoScreen") {}

protected:
    void OnInitialize(GameStateContext& context) override;
    BehaviourStatus OnUpdate(GameStateContext& context) override;

private:
    std::shared_ptr<bool> _isFlowComplete;
    base::Subscription _timer;
};

/// Shows the loading screen in the place of all others, which the context's subjects feed from then
/// on. With a download it first waits for that, telling how far it is; a retry takes the place of
/// one that fails.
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
    /// Whether there is something to wait for.
    bool FollowDownload(GameStateContext& context);
    bool FollowNext();

    const base::Task<Handle> _downloadTask;
    Handle _download;
    bool _isDownloading = true;
    const base::BehaviorSubject<int64_t> _downloadModeSubject{0};
    std::shared_ptr<bool> _isLoadScreenShowing;
};

class Behaviour_CloseLoadScreen : public TrovTimedBehaviour {
public:
    Behaviour_CloseLoadScreen() : TrovTimedBehaviour("Behaviour_CloseLoadScreen") {}

protected:
    BehaviourStatus OnUpdate(GameStateContext& context) override;
};

}  // namespace game
