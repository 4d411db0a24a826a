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

/// Takes the player where a link says. Those of the app itself name a route as their host, with its
/// parameters in the query or the path: "game://store?storeTabId=gold". The routes are those of
/// `game/scenes/LinkRoutes`. Other links are web addresses, which leave the app. Main thread.
class LinkRoutingManager
    : public base::SingletonWithObservable<LinkRoutingManager, std::string,
                                           std::function<void(const std::string&)>,
                                           std::vector<std::string>> {
public:
    /// Gets the link as it was given and its parts; true says that it has been taken.
    using Handler = std::function<bool(const std::string& link, const base::Url& url)>;
    using LogAction = std::function<void(const std::string&)>;

    /// The app's own schemes are its identifier and the extra ones.
    LinkRoutingManager(std::string bundleIdentifier, LogAction log,
                       const std::vector<std::string>& extraSchemes);

    /// For links with this host, until the subscription ends, in place of an earlier handler.
    [[nodiscard]] base::Subscription AddLinkHandler(const std::string& host, Handler handler);
    /// For web addresses. They are asked in the order of their coming, until one takes the link.
    [[nodiscard]] base::Subscription AddHttpHandler(Handler handler);

    /// Follows a link without its scheme, such as "inventory" or "store?storeTabId=gold".
    bool ProcessForBundle(const std::string& bundleLink);
    /// Follows a link, or keeps one that leads to a screen of home while there is no home, which
    /// follows it later by `ProcessKept`; that tells whether there was one that led anywhere.
    void ProcessOrKeep(const std::string& bundleLink);
    bool ProcessKept();
    void ForgetKept() { _kept.clear(); }
    /// False if nobody has taken it. What a handler throws reaches the caller.
    bool ProcessURL(const std::string& link);
    /// A web address that isn't the app's own.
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
    /// Registrations may outlive this object.
    const std::shared_ptr<Handlers> _handlers = std::make_shared<Handlers>();
};

}  // namespace engagement
