#pragma once

#include "base/UtcTime.h"
#include "engine/assets/AssetHandle.h"
#include "screens/boot/LoadingTips.h"
#include "ui/foundation/screens/Screen.h"

namespace engine {
class BytesAsset;
}

namespace ui {

class DownloadProgressBarData;
class ScreenLoader;

/// The code that loads the game reports its progress through the subjects. Texts may be
/// localization IDs.
struct GameLoadingData : ScreenData {
    using Progress = std::pair<float, std::string>;

    GameLoadingData()
        : GameLoadingData(base::BehaviorSubject(Progress()),
                          base::BehaviorSubject<std::string>("")) {}
    GameLoadingData(base::BehaviorSubject<Progress> progress,
                    base::BehaviorSubject<std::string> step,
                    base::BehaviorSubject<int64_t> downloadMode = base::BehaviorSubject<int64_t>(0))
        : LoadProgressSubject(std::move(progress)),
          LoadStringSubject(std::move(step)),
          DownloadModeSubject(std::move(downloadMode)) {
        BgType = "NONE";
    }

    /// The progress from 0 to 1, with the details of the current download.
    base::BehaviorSubject<Progress> LoadProgressSubject;
    base::BehaviorSubject<std::string> LoadStringSubject;
    /// The size in bytes of the current download, or 0 if there is none.
    base::BehaviorSubject<int64_t> DownloadModeSubject;
    base::BehaviorSubject<std::string> LoadErrorSubject{""};
    std::function<void()> OnPressContinueCallback;
    bool IncludeTapToContinue = false;
    UI_PROP(ui::LoadingTips, LoadingTips)
};

/// Shown while the game loads. Its document contains a `ScreenLoader`, "continue-container" with
/// the button "button-continue", the labels "version-label" and "debug-loading-label",
/// "download-container" with a `DownloadProgressBar`, and a `LoadingTipView`.
class GameLoadingScreen : public Screen<GameLoadingData> {
protected:
    void OnInit() override;
    void Bind() override;
    void AnimateIn() override;

private:
    void LoadTips();
    void OnProgress(const GameLoadingData::Progress& progress);
    void OnStep(const std::string& step);
    void OnError(const std::string& error);
    bool IsDownloading() const { return Data()->DownloadModeSubject.Value() != 0; }
    void SetLoaderText(const std::string& text);

    std::shared_ptr<DownloadProgressBarData> _downloadData;
    base::Ticks _earliestNextDetailsAssignment{0};
    engine::DisposableOperationHandleWrapper<engine::BytesAsset> _tips;
};

}  // namespace ui
