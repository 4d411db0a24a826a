#pragma once

#include <functional>
#include <memory>
#include <string>

namespace engine {

/// A web page that the phone draws over the app, until this is destroyed. Main thread.
class NativeWebView {
public:
    /// What happens to the page; each takes the address, or a message.
    struct Events {
        std::function<void(const std::string&)> Message, Error, HttpError, Loaded;
        std::function<void(const std::string&)> Started;  ///< the page leads elsewhere
        std::function<void(const std::string&)> Hooked;   ///< in place of going there
    };
    using Factory = std::function<std::unique_ptr<NativeWebView>(Events)>;

    virtual ~NativeWebView() = default;

    /// Whether the device can show pages; a desktop can't.
    static bool IsAvailable();
    /// Throws where there is none.
    static std::unique_ptr<NativeWebView> Create(Events events);
    /// Puts another in the place of the device's own, until it is given none.
    static void SetFactory(Factory factory);

    /// Addresses that match the pattern are told and not gone to.
    virtual void SetHookPattern(const std::string& pattern) = 0;
    virtual void SetTextZoom(int percent) = 0;
    virtual void SetVisible(bool visible) = 0;
    virtual void LoadUrl(const std::string& url) = 0;
    /// Where the page is shown: its distance from the screen's edges, in pixels.
    virtual void SetMargins(int left, int top, int right, int bottom) = 0;
    virtual void Reload() = 0;
    virtual void GoBack() = 0;
    virtual void GoForward() = 0;
};

}  // namespace engine
