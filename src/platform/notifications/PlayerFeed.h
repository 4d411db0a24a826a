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

/// Feeds a manager with what the server knows of the player: everything at each login, and from
/// then on what is pushed. It comes in an order in which the manager can simply apply it: what is
/// pushed during a fetch follows its reply, or its failure, and nothing comes between a logout and
/// the next login, however late it is. A member of its manager. Main thread.
///
///     _feed.Follow<Gear>([this](const Gear& gear) { ... });  // in Init
///     return _feed.Fetch(_client.GetGears({}).Response(),    // in OnLogin
///                        [this](const GetGearsResponse& all) { ... });
///     _feed.End();                                           // in OnLogout and Shut
class PlayerFeed {
public:
    /// `forget` drops what the manager holds of a player: at `End`, and when another player logs in
    /// without a logout. A login of the same player keeps it until the reply is there.
    explicit PlayerFeed(Manager& owner, std::function<void()> forget = {});

    /// Calls `apply` with each T that is pushed to the player.
    template <class T, class F>
    void Follow(F apply) {
        _subs.Add(Notifications().ObserveNotification<T>().ObserveOnMainThread().Subscribe(
            [this, apply = std::move(apply)](const T& push) {
                Take([apply, push] { apply(push); });
            }));
    }

    /// The player has logged in. `replace` gets the reply, in which what is missing is gone, unless
    /// a logout or another login has come first.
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

    /// In place of `Fetch`, where only pushes tell what there is.
    void Begin() { const Fetching nothing(*this); }

    /// Something that was asked for in between: `apply` gets the reply as if it had been pushed,
    /// unless a logout has come first.
    template <class Reply, class F>
    base::Task<> Ask(base::Task<Reply> call, F apply) {
        const auto hold = _owner.Hold();
        const int logouts = _logouts;
        Reply reply = co_await std::move(call);
        if (logouts == _logouts) Take([apply, reply = std::move(reply)] { apply(reply); });
    }

    // Replies may come in another order than they were asked for, and after a newer push. Of what
    // is known of one thing, the latest question counts, and a push more than all older questions.
    /// The number of a question that is being asked, or of a push that has come.
    int NextNews() { return ++_lastNews; }
    /// Whether nothing newer has been told about the thing. If so, it is what `news` says.
    bool IsNews(const std::string& thing, int news);

    void End();

private:
    /// While it lives, pushes wait.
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
    int _login = 0;  ///< another number after each login and logout
    int _logouts = 0;
    enum { LoggedOut, Waiting, Following } _state = LoggedOut;
    std::vector<std::function<void()>> _waiting;
    int _lastNews = 0;
    int _oldest = 0;                   ///< since then it is news of anything
    std::map<std::string, int> _news;  ///< the latest of each thing
    base::DisposableCollection _subs;
};

}  // namespace platform
