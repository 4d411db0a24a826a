#pragma once

#include <functional>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "base/DisposableCollection.h"
#include "base/Task.h"
#include "platform/core/Manager.h"
#include "platform/notifications/NotificationsManager.h"

namespace platform {

/// Provides a manager with the server's data about the player: all of it at each login, then the
/// changes that are pushed. The data arrives in an order in which the manager can simply apply it.
/// Pushes during a fetch are delivered after its reply or failure, and nothing is delivered between
/// a logout and the next login. Use it as a member of the manager. Main thread only.
///
///     _feed.Follow<Gear>([this](const Gear& gear) { ... });  // in Init
///     return _feed.Fetch(_client.GetGears({}).Response(),    // in OnLogin
///                        [this](const GetGearsResponse& all) { ... });
///     _feed.End();                                           // in OnLogout and Shut
class PlayerFeed {
public:
    /// `forget` discards the manager's data about a player. It is called by `End`, and when another
    /// player logs in without a preceding logout. If the same player logs in again, the data is
    /// kept until the reply arrives.
    explicit PlayerFeed(Manager& owner, std::function<void()> forget = {});

    /// Calls `apply` with each T that is pushed to the player.
    template <class T, class F>
    void Follow(F apply) {
        _subs.Add(Notifications().ObserveNotification<T>().ObserveOnMainThread().Subscribe(
            [this, apply = std::move(apply)](const T& push) {
                Take([apply, push] { apply(push); });
            }));
    }

    /// Call this after a login. `replace` receives the reply, which replaces all earlier data. It
    /// isn't called if there has been a logout or another login in the meantime.
    template <class Reply, class F>
    base::Task<> Fetch(base::Task<Reply> call, F replace) {
        const auto hold = _owner.Hold();
        const Fetching fetching(*this);
        const int asked = NextNews();
        const Reply reply = co_await std::move(call);
        if (!fetching.IsCurrent()) co_return;
        _news.clear();
        _oldest = asked;
        replace(reply);
    }

    /// Call this instead of `Fetch` if the data comes only from pushes.
    void Begin() { const Fetching nothing(*this); }

    /// Handles a request between two fetches. `apply` receives the reply as if it had been pushed,
    /// unless there has been a logout in the meantime.
    template <class Reply, class F>
    base::Task<> Ask(base::Task<Reply> call, F apply) {
        const auto hold = _owner.Hold();
        const int logouts = _logouts;
        Reply reply = co_await std::move(call);
        if (logouts == _logouts) Take([apply, reply = std::move(reply)] { apply(reply); });
    }

    // Replies may arrive in a different order than they were requested, or after a newer push. For
    // each thing, the reply to the latest request counts, and a push counts more than the replies
    // to all earlier requests.
    /// Returns a sequence number for a request that is being sent or a push that has arrived.
    int NextNews() { return ++_lastNews; }
    /// Returns true if nothing newer is known about the thing. In that case, `news` becomes the
    /// latest information about it.
    bool IsNews(const std::string& thing, int news);

    void End();

private:
    /// Pushes are held back while this object exists.
    class Fetching {
    public:
        explicit Fetching(PlayerFeed& feed) : _feed(feed), _login(feed.OnLogin()) {}
        Fetching(const Fetching&) = delete;
        Fetching& operator=(const Fetching&) = delete;
        ~Fetching();

        bool IsCurrent() const { return _feed._login == _login; }

    private:
        PlayerFeed& _feed;
        const int _login;
    };

    const NotificationsManager& Notifications() const;
    int OnLogin();
    void Take(std::function<void()> change);

    Manager& _owner;
    const std::function<void()> _forget;
    std::string _player;
    int _login = 0;  ///< changes at each login and logout
    int _logouts = 0;
    enum { LoggedOut, Waiting, Following } _state = LoggedOut;
    std::vector<std::function<void()>> _waiting;
    int _lastNews = 0;
    int _oldest = 0;                   ///< older information is outdated for all things
    std::map<std::string, int> _news;  ///< latest sequence number for each thing
    base::DisposableCollection _subs;
};

}  // namespace platform
