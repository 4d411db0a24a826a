#pragma once

#include <concepts>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "base/DisposableCollection.h"
#include "base/Observable.h"
#include "platform/core/Manager.h"
#include "zek/assets/profile/common/playerprofile.fwd.h"
#include "zek/services/profile/game/v1/playerprofile.client.h"

namespace platform {

/// A type that a feature reads from the details of a profile.
template <class T>
concept ITypedPlayerProfile = requires(T typed,
                                       const zek::assets::profile::common::PlayerProfile& profile) {
    typed.FromPlayerProfile(profile);
};

/// Provides the public profiles of players. A profile is fetched once and then kept up to date by
/// the server. Main thread only.
class PlayerProfileManager : public Manager, public LoginCallbacks {
public:
    using PlayerProfile = zek::assets::profile::common::PlayerProfile;
    using ProfilePtr = std::shared_ptr<const PlayerProfile>;

    explicit PlayerProfileManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override { co_return; }

    /// Publishes the profile of the current player, or of the last one after a logout.
    base::Observable<ProfilePtr> LocalPlayer() const { return _localPlayer; }

    /// Returns null if the profile hasn't been fetched yet.
    ProfilePtr GetPlayer(const std::string& playerId) const;
    /// Returns a player's profile. Fetches it if it isn't known yet, or always if `force` is true.
    /// Returns null if the server doesn't know the player.
    base::Task<ProfilePtr> GetPlayerAsync(std::string playerId, bool force = false);
    /// Fetches the profiles that aren't known yet, or all if `force` is true, in a single call.
    base::Task<> LookupPlayers(std::vector<std::string> playerIds, bool force = false);

    /// Publishes the latest profile and each change. The profile is fetched like in
    /// `GetPlayerAsync`.
    base::Observable<ProfilePtr> ObservePlayer(const std::string& playerId, bool force = false);

    template <ITypedPlayerProfile T>
    base::Observable<T> ObserveTypedPlayer(const std::string& playerId, bool force = false) {
        return ObservePlayer(playerId, force).Select(MapValue<T>);
    }
    template <ITypedPlayerProfile T>
    base::Observable<T> GetLocalTypedPlayer() const {
        return LocalPlayer().Select(MapValue<T>);
    }

private:
    struct PlayerState {
        ProfilePtr Profile;
        int News = 0;  ///< the number of the request or push from which the profile is
        base::ReplaySubject<ProfilePtr> Updates;
    };

    template <class T>
    static T MapValue(const ProfilePtr& profile) {
        T typed;
        typed.FromPlayerProfile(*profile);
        return typed;
    }

    /// Publishes the profile, unless a newer one is known. Pushes and requests are numbered in a
    /// common order, since a reply may arrive after a newer push.
    void Notify(const PlayerProfile& profile, int news);

    const zek::services::profile::game::v1::ProfileServiceClient _client;
    const base::ReplaySubject<ProfilePtr> _localPlayer;

    std::map<std::string, PlayerState> _players;
    int _lastNews = 0;
    std::string _localId;

    base::DisposableCollection _subs;
};

}  // namespace platform
