/*
 * Routes links to registered handlers. `ProcessURL` is the centre: the app's own schemes select
 * one handler by host, web addresses go through the list of HTTP handlers, and web addresses whose
 * host is one of the app's own names are rewritten as own links. The bundle functions add the
 * scheme and then call it, and one link that was not accepted can be kept for a later attempt.
 * Registrations live in a shared object, which their subscriptions refer to weakly.
 */
#include "engagement/links/LinkRoutingManager.h"

#include <algorithm>

namespace engagement {

namespace {

bool IsWebAddress(const base::Url& url) { return url.Scheme == "https" || url.Scheme == "http"; }

}  // namespace

LinkRoutingManager::LinkRoutingManager(std::string bundleIdentifier, LogAction log,
                                       const std::vector<std::string>& extraSchemes)
    : _bundleIdentifier(std::move(bundleIdentifier)),
      _log(log ? std::move(log) : [](const std::string&) {}),
      _schemes{_bundleIdentifier} {
    _schemes.insert(_schemes.end(), extraSchemes.begin(), extraSchemes.end());
}

base::Subscription LinkRoutingManager::AddLinkHandler(const std::string& host, Handler handler) {
    // The pointer also serves as the identity of this registration, since functions can't be
    // compared with each other.
    const auto added = std::make_shared<const Handler>(std::move(handler));
    _handlers->ByHost[host] = added;
    return base::Subscription([weak = std::weak_ptr(_handlers), host, added] {
        const auto handlers = weak.lock();
        if (!handlers) return;
        // Another handler may have replaced this one.
        const auto found = handlers->ByHost.find(host);
        if (found != handlers->ByHost.end() && found->second == added) {
            handlers->ByHost.erase(found);
        }
    });
}

base::Subscription LinkRoutingManager::AddHttpHandler(Handler handler) {
    const auto added = std::make_shared<const Handler>(std::move(handler));
    _handlers->Http.push_back(added);
    return base::Subscription([weak = std::weak_ptr(_handlers), added] {
        if (const auto handlers = weak.lock()) handlers->Http.remove(added);
    });
}

bool LinkRoutingManager::IsOwn(const std::string& scheme) const {
    return std::ranges::find(_schemes, scheme) != _schemes.end();
}

bool LinkRoutingManager::ProcessForBundle(const std::string& bundleLink) {
    return ProcessURL(_bundleIdentifier + "://" + bundleLink);
}

void LinkRoutingManager::ProcessOrKeep(const std::string& bundleLink) {
    // Any failure keeps the link, and success clears an older one. There is room for one link
    // only.
    _kept = ProcessForBundle(bundleLink) ? "" : bundleLink;
}

bool LinkRoutingManager::ProcessKept() {
    // Emptied before the handler runs, so a link that the handler keeps meanwhile survives. A link
    // that fails here isn't kept again.
    const std::string link = std::exchange(_kept, {});
    return !link.empty() && ProcessForBundle(link);
}

bool LinkRoutingManager::ProcessURL(const std::string& link) {
    if (link.empty()) return false;
    const auto url = base::Url::Parse(link);
    if (!url) {
        _log("Unknown scheme/protocol \"" + link + "\"");
        return false;
    }
    if (IsWebAddress(*url)) {
        if (IsOwn(url->Host)) {
            const std::string route = url->PathAndQuery();
            return ProcessForBundle(
                route.substr(std::min(route.find_first_not_of('/'), route.size())));
        }
        // A copy, because handlers may add or end registrations during the loop.
        const auto handlers = _handlers->Http;
        return std::ranges::any_of(
            handlers, [&](const HandlerPtr& handler) { return (*handler)(link, *url); });
    }
    if (!IsOwn(url->Scheme)) return false;
    const auto found = _handlers->ByHost.find(url->Host);
    if (found == _handlers->ByHost.end()) {
        _log("No handler registered for \"" + url->Host + "\" from \"" + link + "\"");
        return false;
    }
    // Keeps the handler alive even if it ends its own registration while running.
    const HandlerPtr handler = found->second;
    return (*handler)(link, *url);
}

bool LinkRoutingManager::IsExternal(const std::string& link) const {
    const auto url = base::Url::Parse(link);
    return url && IsWebAddress(*url) && !IsOwn(url->Host);
}

}  // namespace engagement
