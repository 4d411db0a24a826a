/*
 * Keeps one entry per player, with the latest profile and a subject that publishes it. Profiles
 * come from pushes, subscribed in Init, and from lookups, which a login, GetPlayerAsync or
 * ObservePlayer starts; both end in Notify. A push takes its number from _lastNews when it arrives
 * and a request when it is sent, and Notify drops a profile whose number is lower than the stored
 * one.
 */
#include "platform/notifications/PlayerProfileManager.h"

#include "platform/core/Root.h"
#include "platform/notifications/NotificationsManager.h"
#include "zek/assets/profile/common/playerprofile.pb.h"
#include "zek/services/profile/game/v1/playerprofile.pb.h"

namespace platform {

using zek::assets::profile::common::PlayerProfileChanged;

PlayerProfileManager::PlayerProfileManager(platform::Root& root)
    : Manager(root, "player"), _client{root.CallInvoker()} {}

void PlayerProfileManager::Init() {
    _subs.Add(Root()
                  .MustGetManagerOfType<NotificationsManager>()
                  .ObserveNotification<PlayerProfileChanged>()
                  .ObserveOnMainThread()
                  .Subscribe([this](const PlayerProfileChanged& changed) {
                      if (changed.has_profile()) Notify(changed.profile(), ++_lastNews);
                  }));
}

base::Task<> PlayerProfileManager::Shut() {
    _subs.Clear();
    _players.clear();
    co_return;
}

base::Task<> PlayerProfileManager::OnLogin() {
    const auto* const login = Root().GetManagerOfType<ILocalEntityProvider>();
    if (!login) throw base::InvalidOperationError("LoginManager is null");
    // Set before the lookup, because Notify compares each profile with it to decide whether to
    // publish to _localPlayer as well.
    _localId = login->LocalEntityID();
    // The known profiles of other players may have changed since the last login, too.
    std::vector<std::string> ids{_localId};
    for (const auto& [id, player] : _players) {
        if (id != _localId) ids.push_back(id);
    }
    co_await LookupPlayers(std::move(ids), true);
}

PlayerProfileManager::ProfilePtr PlayerProfileManager::GetPlayer(
    const std::string& playerId) const {
    const auto found = _players.find(playerId);
    return found == _players.end() ? nullptr : found->second.Profile;
}

base::Task<PlayerProfileManager::ProfilePtr> PlayerProfileManager::GetPlayerAsync(
    std::string playerId, bool force) {
    const auto hold = Hold();
    co_await LookupPlayers({playerId}, force);
    co_return GetPlayer(playerId);
}

base::Task<> PlayerProfileManager::LookupPlayers(std::vector<std::string> playerIds, bool force) {
    const auto hold = Hold();
    zek::services::profile::game::v1::LookupRequest request;
    for (std::string& id : playerIds) {
        // GetPlayer reads the id before it is moved. An entry that ObservePlayer made has no
        // profile yet, so it counts as unknown and is asked for.
        if (force || !GetPlayer(id)) request.add_entity_i_ds(std::move(id));
    }
    if (request.entity_i_ds().empty()) co_return;

    // Taken before the call: if this is 5 and a push arrives meanwhile as 6, the reply's profile
    // for that player is dropped.
    const int asked = ++_lastNews;
    const auto response = co_await _client.Lookup(std::move(request));
    for (const PlayerProfile& profile : response.profiles()) Notify(profile, asked);
}

base::Observable<PlayerProfileManager::ProfilePtr> PlayerProfileManager::ObservePlayer(
    const std::string& playerId, bool force) {
    (void)GetPlayerAsync(playerId, force);  // if this fails, the profile may still arrive later
    // Creates the entry if there is none, so a subscriber can wait for a profile that comes later,
    // and the next OnLogin asks for that player too.
    return _players[playerId].Updates;
}

void PlayerProfileManager::Notify(const PlayerProfile& profile, int news) {
    PlayerState& player = _players[profile.entity_i_d()];
    if (news < player.News) return;
    const auto latest = std::make_shared<const PlayerProfile>(profile);
    player.Profile = latest;
    player.News = news;
    const auto updates = player.Updates;  // a subscriber may shut the client down
    if (profile.entity_i_d() == _localId) _localPlayer.OnNext(latest);
    updates.OnNext(latest);
}

}  // namespace platform
