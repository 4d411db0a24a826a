/*
 * Puts a native web view into an overlay of the game and reports what happens there as strings on
 * `_urls`. The overlay gets callbacks for its buttons and its rectangle, and these act on `_view`;
 * the view gets callbacks that log and, for some events, emit. A failure to open a page takes the
 * same path as an error of the view, so listeners need to watch only one stream. `_view` is null
 * before the first page, after closing and after disposal, and the callbacks of the overlay must
 * cope with that.
 */
#include "game/login/WebView.h"

#include <algorithm>

#include "base/CompositeFormat.h"
#include "base/MainThread.h"
#include "base/Unhandled.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"
#include "engine/services/NativeWebView.h"
#include "game/client/ZEK.h"
#include "game/util/Extensions.h"
#include "screens/boot/WebViewData.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace game {
namespace {

constexpr const char* Overlay = "WebViewModal";

void LogEvent(const char* event, const std::string& url) {
    engine::Log::Information(std::string(event).append("[").append(WithoutQuery(url)) + "]");
}

}  // namespace

WebView::WebView() {
    // When the current `ZEK` changes, the switch moves to the deep links of the new one. `_subs`
    // keeps the subscription until `OnDispose`.
    _subs.Add(
        ZEK::AsObservable()
            .SelectSwitch([](const engine::Ref<ZEK>& zek) { return zek->DeepLinkObservable(); })
            .ForwardTo(_urls));
}

WebView::~WebView() = default;

void WebView::StartWebView(const std::string& url, const std::string& hookPattern) {
    // The former view goes first, so two pages never exist side by side in `_view`.
    _view.reset();
    const auto data = std::make_shared<ui::WebViewData>();
    data->ShowClose = true;
    data->SetWebViewRect = [this](const engine::Rect& rect) { SetRect(rect); };
    data->OnClose = [this] { Close(); };
    // The overlay is shown before the view is created, and creation can fail, so the navigation
    // buttons check `_view` on each press.
    data->OnBack = [this] {
        if (_view) _view->GoBack();
    };
    data->OnForward = [this] {
        if (_view) _view->GoForward();
    };
    data->OnReload = [this] {
        if (_view) _view->Reload();
    };
    if (auto* const screens = ui::ScreenManager::Instance()) screens->ShowOverlay(Overlay, data);

    // The inner lambda keeps only the pointer to the event name, which works because the names
    // passed here are string literals.
    const auto log = [](const char* event) {
        return [event](const std::string& url) { LogEvent(event, url); };
    };
    try {
        _view = engine::NativeWebView::Create({.Message = log("CallFromJS"),
                                               .Error =
                                                   [urls = _urls](const std::string& message) {
                                                       LogEvent("CallOnError", message);
                                                       urls.OnNext(kErrUrl + message);
                                                   },
                                               .HttpError = log("CallOnHttpError"),
                                               .Loaded = log("CallOnLoaded"),
                                               .Started =
                                                   [urls = _urls](const std::string& url) {
                                                       LogEvent("CallOnStarted", url);
                                                       // Ordinary web pages are only logged here. Another
                                                       // scheme, as in "mailto:a", goes to the listeners.
                                                       if (url.starts_with("http://") ||
                                                           url.starts_with("https://"))
                                                           return;
                                                       urls.OnNext(url);
                                                   },
                                               .Hooked =
                                                   [urls = _urls](const std::string& url) {
                                                       LogEvent("CallOnHooked", url);
                                                       urls.OnNext(url);
                                                   }});
        // The pattern and the zoom are set before `LoadUrl`, so they already apply to the first
        // page.
        if (!hookPattern.empty()) _view->SetHookPattern(hookPattern);
        _view->SetTextZoom(100);
        _view->SetVisible(true);
        _view->LoadUrl(url);
    } catch (...) {
        engine::Log::Exception(std::current_exception(), "Can't show a web page");
        // The caller gets no exception from here; the failure arrives as an event instead.
        _urls.OnNext(kErrUrl + base::MessageOf(std::current_exception()));
    }
}

void WebView::SetRect(const engine::Rect& rect) {
    // A size of exactly zero counts as one pixel, while a negative size leaves the margins as they
    // were.
    const float width = rect.width == 0 ? 1 : rect.width;
    const float height = rect.height == 0 ? 1 : rect.height;
    if (!_view || width < 0 || height < 0) return;
    const engine::Device& device = engine::Device::Current();
    // The view takes distances from the screen's edges, not a size. On a screen 1080 wide, a
    // rectangle with x 40 and width 1000 gives a right margin of 1080 - (1000 + 40) = 40.
    _view->SetMargins(
        static_cast<int>(rect.x), static_cast<int>(rect.y),
        static_cast<int>(static_cast<float>(device.ScreenWidth) - (width + rect.x)),
        static_cast<int>(static_cast<float>(device.ScreenHeight) - (height + rect.y)));
}

void WebView::Close() {
    // Destroy the view later, because this may be called by one of its callbacks.
    if (_view) base::MainThread::Post([view = std::move(_view)] {});
    // `_view` is null from here on, so the overlay's buttons do nothing. The event is emitted even
    // if there was no view to destroy.
    _urls.OnNext(kCloseUrl);
    if (auto* const screens = ui::ScreenManager::Instance()) screens->CloseOverlay(Overlay);
}

void WebView::OnDispose() {
    // Unlike `Close`, this destroys the view at once and emits no event.
    _subs.Clear();
    _view.reset();
}

}  // namespace game
