#pragma once

#include <map>
#include <string>

#include "base/UtcTime.h"
#include "platform/core/Manager.h"
#include "platform/notifications/PlayerFeed.h"
#include "social/presence/IPresenceManager.h"
#include "social/services/presence/game/v1/presence.client.h"

namespace social {

/// Presence as known to the platform's own server. The local player's presence is sent at an
/// interval set by the server; players whose presence isn't renewed in time count as offline. Main
/// thread only.
class PresenceManager : public platform::Manager,
                        public platform::LoginCallbacks,
                        public platform::IUpdateable,
                        public IPresenceManager {
public:
    explicit PresenceManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;
    void Update() override;

    base::Observable<PresencePtr> ObservePresence(const std::string& playerId) override;
    void SetRichPresence(const RichPresence& richPresence) override;
    /// Does nothing, because this server doesn't support activities.
    void SetActivity(const Activity*) override {}
    base::Task<> UpdatePresence() override;
    /// Fetches all presences in the next frame.
    void QueueFetch() { _needsFetch = true; }

private:
    using PlayerPresence = assets::presence::common::PlayerPresence;
    using InitFetchPresenceResponse = services::presence::game::v1::InitFetchPresenceResponse;

    base::Task<> Fetch();
    void Replace(const InitFetchPresenceResponse& all);
    base::Task<> Announce(int status);
    void Set(PlayerPresence presence);
    void ExpirePresences();
    void Clear();
    base::UtcTime ServerNow() const;

    const services::presence::game::v1::PresenceServiceClient _client;
    std::map<std::string, base::BehaviorSubject<PresencePtr>> _presences;
    const std::unique_ptr<RichPresence> _richPresence;
    base::Ticks _presenceUpdateInterval = std::chrono::minutes(5);
    base::Ticks _presenceTTL = std::chrono::minutes(6);
    base::UtcTime _nextUpdate, _nextEntryUpdate;
    bool _isRichPresenceNew = false;  ///< set, but not sent yet
    bool _needsFetch = false;
    bool _ready = false;  ///< from login to logout
    base::Task<> _operation;
    platform::PlayerFeed _feed{*this, [this] { Clear(); }};
};

}  // namespace social
