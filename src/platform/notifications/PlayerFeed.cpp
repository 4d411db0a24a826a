/*
 * Holds back, applies or drops the changes for a player, depending on one state. OnLogin switches
 * to waiting and returns a number that marks its fetch as the current one; a later login or End
 * changes that number. When the current Fetching object is destroyed, the queue is replayed
 * through Take.
 */
#include "platform/notifications/PlayerFeed.h"

#include <algorithm>

#include "platform/core/Root.h"

namespace platform {

PlayerFeed::PlayerFeed(Manager& owner, std::function<void()> forget)
    : _owner(owner), _forget(std::move(forget)) {}

const NotificationsManager& PlayerFeed::Notifications() const {
    return _owner.Root().MustGetManagerOfType<NotificationsManager>();
}

void PlayerFeed::Take(std::function<void()> change) {
    if (_state == Waiting) _waiting.push_back(std::move(change));
    if (_state == Following) change();
}

bool PlayerFeed::IsNews(const std::string& thing, int news) {
    int& latest = _news[thing];
    // An equal number passes, so one reply may report the same thing twice.
    if (news < std::max(latest, _oldest)) return false;
    latest = news;
    return true;
}

void PlayerFeed::End() {
    ++_login;
    ++_logouts;
    _state = LoggedOut;
    _waiting.clear();
    _news.clear();
    _player.clear();
    if (_forget) _forget();
}

int PlayerFeed::OnLogin() {
    const auto* const login = _owner.Root().GetManagerOfType<ILocalEntityProvider>();
    std::string player = login ? login->LocalEntityID() : "";
    if (_state != LoggedOut && player != _player) End();
    _player = std::move(player);
    _state = Waiting;
    return ++_login;
}

PlayerFeed::Fetching::~Fetching() {
    if (!IsCurrent()) return;
    _feed._state = Following;
    for (const auto& change : std::exchange(_feed._waiting, {})) {
        // If one change fails, still apply the others.
        try {
            // Going through Take again matters if a change calls End: the state is then LoggedOut
            // and the rest is dropped.
            _feed.Take(change);
        } catch (...) {
            _feed._owner.Logger().Logf(LogLevel::Error, "Failed to apply a push: {0}",
                                       std::current_exception());
        }
    }
}

}  // namespace platform
