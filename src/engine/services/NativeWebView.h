#pragma once

#include <functional>
#include <memory>
#include <string>

namespace engine {

/// A web page that the phone shows on top of the app until this object is destroyed. Main thread
/// only.
class NativeWebView {
public:
    /// Callbacks for the page's events. Each gets a URL or a message.
    struct Events {
        std::function<void(const std::string&)> Message, Error, HttpError, Loaded;
        std::function<void(const std::string&)> Started;  ///< the page navigates to another URL
        /// Called instead of navigating to a hooked URL.
        std::function<void(const std::string&)> Hooked;
    };
    using Factory = std::function<std::unique_ptr<NativeWebView>(Events)>;

    virtual ~NativeWebView() = default;

    /// Returns whether the device can show web pages. A desktop can't.
    static bool IsAvailable();
    /// Throws if the device can't show web pages.
    static std::unique_ptr<NativeWebView> Create(Events events);
    /// Replaces the device's own implementation. Passing null restores it.
    static void SetFactory(Factory factory);

    /// URLs that match the pattern are reported to `Hooked` and not opened.
    virtual void SetHookPattern(const std::string& pattern) = 0;
    virtual void SetTextZoom(int percent) = 0;
    virtual void SetVisible(bool visible) = 0;
    virtual void LoadUrl(const std::string& url) = 0;
    /// Sets the page's distances from the edges of the screen, in pixels.
    virtual void SetMargins(int left, int top, int right, int bottom) = 0;
    virtual void Reload() = 0;
    virtual void GoBack() = 0;
    virtual void GoForward() = 0;
};

}  // namespace engine
