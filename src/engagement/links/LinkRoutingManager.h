#pragma once

#include <functional>
#include <list>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "base/SingletonWithObservable.h"
#include "base/Subscription.h"
#include "base/Url.h"

namespace engagement {

/// Opens links. The app's own links name a route as their host, with parameters in the query or the
/// path: "game://store?storeTabId=gold". `game/scenes/LinkRoutes` defines the routes. Other links
/// are web addresses, which are opened outside the app. Main thread.
class LinkRoutingManager
    : public base::SingletonWithObservable<LinkRoutingManager, std::string,
                                           std::function<void(const std::string&)>,
                                           std::vector<std::string>> {
public:
    /// Receives the original link and its parts. Returns true if it has handled the link.
    using Handler = std::function<bool(const std::string& link, const base::Url& url)>;
    using LogAction = std::function<void(const std::string&)>;

    /// The app's own schemes are its identifier and `extraSchemes`.
    LinkRoutingManager(std::string bundleIdentifier, LogAction log,
                       const std::vector<std::string>& extraSchemes);

    /// Handles links with this host until the subscription ends. Replaces an earlier handler for
    /// it.
    [[nodiscard]] base::Subscription AddLinkHandler(const std::string& host, Handler handler);
    /// Handles web addresses. These handlers are called in the order of their registration, until
    /// one of them returns true.
    [[nodiscard]] base::Subscription AddHttpHandler(Handler handler);

    /// Follows a link without its scheme, such as "inventory" or "store?storeTabId=gold".
    bool ProcessForBundle(const std::string& bundleLink);
    /// Opens a link. If that isn't possible yet, because the link leads to a screen of the home
    /// menus and home isn't open, keeps the link for `ProcessKept`. That function returns whether
    /// there was a kept link that could be opened.
    void ProcessOrKeep(const std::string& bundleLink);
    bool ProcessKept();
    void ForgetKept() { _kept.clear(); }
    /// Returns false if no handler has accepted the link. Exceptions thrown by handlers are passed
    /// on.
    bool ProcessURL(const std::string& link);
    /// True for web addresses, except those of the app itself.
    bool IsExternal(const std::string& link) const;

private:
    using HandlerPtr = std::shared_ptr<const Handler>;
    struct Handlers {
        std::map<std::string, HandlerPtr> ByHost;
        std::list<HandlerPtr> Http;
    };

    bool IsOwn(const std::string& scheme) const;

    const std::string _bundleIdentifier;
    const LogAction _log;
    std::vector<std::string> _schemes;
    std::string _kept;
    /// Shared, because registrations can outlive this object.
    const std::shared_ptr<Handlers> _handlers = std::make_shared<Handlers>();
};

}  // namespace engagement
