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
    /// How its events begin: that a page can't be shown, and that it is gone.
    static constexpr const char *kErrUrl = "error://", *kCloseUrl = "close://";

    WebView();
    ~WebView() override;

    /// Addresses that match the pattern are published and not gone to; an empty one matches none.
    void StartWebView(const std::string& url, const std::string& hookPattern = {});
    void Close();

    /// Those addresses, others that are no web pages, the app's deep links, and the events above.
    base::Observable<std::string> Urls() const { return _urls; }

private:
    void OnDispose() override;
    void SetRect(const engine::Rect& rect);

    std::unique_ptr<engine::NativeWebView> _view;
    const base::Subject<std::string> _urls;
    base::DisposableCollection _subs;
};

}  // namespace game
