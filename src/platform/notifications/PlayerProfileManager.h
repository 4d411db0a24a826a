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

/// What a feature reads out of a profile's details.
template <class T>
concept ITypedPlayerProfile =
    requires(T typed, const zek::assets::profile::common::PlayerProfile& profile) {
        typed.FromPlayerProfile(profile);
    };

/// What players show of themselves, fetched once for each player and kept up to date by the server.
/// Main thread.
class PlayerProfileManager : public Manager, public LoginCallbacks {
public:
    using PlayerProfile = zek::assets::profile::common::PlayerProfile;
    using ProfilePtr = std::shared_ptr<const PlayerProfile>;

    explicit PlayerProfileManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override { co_return; }

    /// Whoever is logged in, or was last.
    base::Observable<ProfilePtr> LocalPlayer() const { return _localPlayer; }

    /// Null while it isn't known here.
    ProfilePtr GetPlayer(const std::string& playerId) const;
    /// Asks the server if need be, or always with `force`. Null for a player whom it doesn't know.
    base::Task<ProfilePtr> GetPlayerAsync(std::string playerId, bool force = false);
    /// Fetches those that aren't known yet, or all with `force`, in one call.
    base::Task<> LookupPlayers(std::vector<std::string> playerIds, bool force = false);

    /// The latest profile, then each change. It is fetched as for `GetPlayerAsync`.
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
        base::ReplaySubject<ProfilePtr> Updates;
    };

    template <class T>
    static T MapValue(const ProfilePtr& profile) {
        T typed;
        typed.FromPlayerProfile(*profile);
        return typed;
    }

    void Notify(const PlayerProfile& profile);

    const zek::services::profile::game::v1::ProfileServiceClient _client;
    const base::ReplaySubject<ProfilePtr> _localPlayer;

    std::map<std::string, PlayerState> _players;
    std::string _localId;

    base::DisposableCollection _subs;
};

}  // namespace platform
