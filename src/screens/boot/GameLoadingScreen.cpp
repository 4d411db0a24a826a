/*
 * Shows the progress of loading the game, as reported through the subjects in GameLoadingData.
 * OnInit hides the optional parts, creates the data of the download bar and starts loading the
 * tips; Bind then connects the subjects to OnProgress, OnStep and OnError. Whether
 * DownloadModeSubject holds 0 decides where progress goes: to the download bar during a download,
 * otherwise to the loader's label. An error replaces both with a label.
 */
#include "screens/boot/GameLoadingScreen.h"

#include "base/Clock.h"
#include "engine/assets/AddressableManager.h"
#include "engine/assets/ReadAsset.h"
#include "engine/device/Log.h"
#include "screens/boot/DownloadProgressBar.h"
#include "toolkit/controls/Button.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/core/strings/Text.h"
#include "ui/core/utils/Loaders.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/foundation/tween/MarbolenTween.h"
#include "zek/services/login/game/v1/login.pb.h"

namespace ui {

using namespace std::chrono_literals;

void GameLoadingScreen::OnInit() {
    SetLoaderText("ID_COMMON_BOOT_BASE_LOADING");
    ui::Hide(Q("continue-container"));
    ui::Hide(Q("debug-loading-label"));
    // OnProgress writes to this data without a null check during a download, so it must exist
    // before Bind subscribes to the progress.
    _downloadData = std::make_shared<DownloadProgressBarData>();
    if (auto* const bar = Q<DownloadProgressBar>()) bar->SetDataSource(_downloadData);
    LoadTips();
    // Keeps the screen invisible until AnimateIn fades it from 0 to 1.
    InlineStyle().SetOpacity(0);
}

void GameLoadingScreen::AnimateIn() {
    // Start slowly, so that a short load causes little more than a brief dimming.
    MarbolenTween::FadeFromTo(*this, 0, 1, 0.35f, engine::Ease::InQuad);
}

void GameLoadingScreen::Bind() {
    if (auto* const button = Q<toolkit::Button>("button-continue")) {
        AddSubscription(button->OnClicked(WithClickSound([this] {
            if (Data() && Data()->OnPressContinueCallback) Data()->OnPressContinueCallback();
        })));
    }
    // LoadTips sets this property once its asset has loaded. The view expects a
    // LoadingTipViewData, so each new list is wrapped in one.
    RegisterPropertyChangeCallback("LoadingTips", [this](GameLoadingData& data) {
        auto* const view = Q<LoadingTipView>();
        if (!view) return;
        const auto tips = std::make_shared<LoadingTipViewData>();
        tips->SetLoadingTips(data.LoadingTips());
        view->SetDataSource(tips);
    });
    if (!Data()) return;

    if (auto* const version = Q<toolkit::Label>("version-label")) {
        auto& store = GameUIManager::Instance().Store;
        AddSubscription(
            base::CombineLatest(
                [](const std::string& number, const auto& server) {
                    // With the number "1.4.0" and the label "EU" the text is "1.4.0 EU". Without a
                    // server, with the flag off or with an empty label it stays "1.4.0".
                    const bool hasLabel = server && server->include_on_load_screen() &&
                                          !server->load_screen_label().empty();
                    return hasLabel ? number + " " + server->load_screen_label() : number;
                },
                store.Select(RootSelectors::SelectAppVersion),
                store.Select(RootSelectors::SelectServerInfo))
                .Subscribe([version](const std::string& text) { version->SetText(text); }));
    }
    const GameLoadingData& data = *Data();
    AddSubscription(data.DownloadModeSubject.Subscribe(
        [this](int64_t bytes) { SetVisible(Q("download-container"), bytes > 0); }));
    AddSubscription(
        data.LoadStringSubject.Subscribe([this](const std::string& step) { OnStep(step); }));
    AddSubscription(
        data.LoadProgressSubject.Subscribe([this](const auto& progress) { OnProgress(progress); }));
    // Subscribed last: a behavior subject passes its current value to a new subscriber, so an
    // error that is already present hides the download container after the handler above may have
    // shown it.
    AddSubscription(
        data.LoadErrorSubject.Subscribe([this](const std::string& error) { OnError(error); }));
}

void GameLoadingScreen::LoadTips() {
    // The load can finish at a time when the screen is gone, so the callback, which uses the
    // screen, is wrapped in WhileAlive. The handle is kept in a member for as long as the screen
    // exists.
    _tips = engine::AddressableManager::Instance().LoadManagedAssetAsync<engine::BytesAsset>(
        "LoadingTips", WhileAlive(*this, [this](const engine::BytesAsset* text) {
            if (!text) return;
            Data()->SetLoadingTips(LoadingTipList::Parse(text->Bytes));
            engine::Log::Information("[GameLoadingScreen] Got " +
                                     std::to_string(Data()->LoadingTips().size()) +
                                     " loading tips.");
        }));
}

void GameLoadingScreen::SetLoaderText(const std::string& text) {
    if (auto* const loader = Q<ScreenLoader>()) loader->SetLabel(Text{text});
}

void GameLoadingScreen::OnProgress(const GameLoadingData::Progress& progress) {
    const auto& [share, details] = progress;
    if (IsDownloading()) {
        _downloadData->SetDownloadingTitle(Text{Data()->LoadStringSubject.Value()});
        // The limit starts at 0, so the first details appear at once. Details shown at 10.0 s move
        // the limit to 11.0 s: those arriving at 10.4 s are dropped, and those at 11.2 s are shown
        // and move it to 12.2 s. The bar itself is updated on every call.
        const base::Ticks now = base::Clock::Uptime();
        if (now >= _earliestNextDetailsAssignment) {  // update once a second, to stay readable
            _earliestNextDetailsAssignment = now + 1s;
            _downloadData->SetDownloadingDescription(details);
        }
        // The share is already a fraction, so the total is 1: a share of 0.42 fills 42% of the
        // bar.
        _downloadData->SetDownloadTotal(1);
        _downloadData->SetDownloadProgress(share);
        _downloadData->SetIsDownloading(share < 1);
    } else if (share >= 1) {
        SetLoaderText("ID_COMMON_BOOT_BASE_LOAD_COMPLETE");
    }
    // Applies with or without a download. Unless the data asks for a tap, the loader stays visible
    // at the end and no button appears.
    if (share >= 1 && Data()->IncludeTapToContinue) {
        ui::Show(Q("continue-container"));
        ui::Hide(Q<ScreenLoader>());
    }
}

void GameLoadingScreen::OnStep(const std::string& step) {
    // During a download the loader's label is emptied, because OnProgress shows the step as the
    // title of the download bar instead.
    SetLoaderText(IsDownloading() ? "" : step);
}

void GameLoadingScreen::OnError(const std::string& error) {
    // The subject starts with an empty text, which stands for no error.
    if (error.empty()) return;
    ui::Hide(Q<ScreenLoader>());
    ui::Hide(Q("download-container"));
    if (auto* const label = Q<toolkit::Label>("debug-loading-label")) {
        ui::Show(label);
        label->SetText(Text{error});
    }
}

}  // namespace ui
