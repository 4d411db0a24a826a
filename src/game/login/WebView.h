#pragma once

#include <memory>
#include <string>

#include "base/DisposableCollection.h"
#include "base/Observable.h"
#include "base/SingletonWithObservable.h"

namespace engine {
class NativeWebView;
struct Rect;
}  // namespace engine

namespace game {

/// Shows one web page at a time on top of the game. Main thread.
class WebView : public base::SingletonWithObservable<WebView> {
public:
    /// Prefixes of the events for a page that can't be shown, and for the closed view.
    static constexpr const char *kErrUrl = "error://", *kCloseUrl = "close://";

    WebView();
    ~WebView() override;

    /// Opens a page. URLs that match `hookPattern` are emitted by `Urls` instead of being loaded.
    /// An empty pattern matches none.
    void StartWebView(const std::string& url, const std::string& hookPattern = {});
    void Close();

    /// Emits the intercepted URLs, other URLs that aren't web pages, the app's deep links, and the
    /// events above.
    base::Observable<std::string> Urls() const { return _urls; }

private:
    void OnDispose() override;
    void SetRect(const engine::Rect& rect);

    std::unique_ptr<engine::NativeWebView> _view;
    const base::Subject<std::string> _urls;
    base::DisposableCollection _subs;
};

}  // namespace game
