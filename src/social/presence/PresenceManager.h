#pragma once

#include <map>
#include <string>

#include "base/UtcTime.h"
#include "platform/core/Manager.h"
#include "platform/notifications/PlayerFeed.h"
#include "social/presence/IPresenceManager.h"
#include "social/services/presence/game/v1/presence.client.h"

namespace social {

/// Presence as the platform's own server knows it. It hears of the player at an interval that it
/// says itself, and whoever isn't heard of for too long counts as offline. Main thread.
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
    /// Nothing: this server takes no activities.
    void SetActivity(const Activity*) override {}
    base::Task<> UpdatePresence() override;
    /// Asks for everybody's presence in the next frame.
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
    bool _isRichPresenceNew = false;  ///< and no call has carried it yet
    bool _needsFetch = false;
    bool _ready = false;  ///< from login to logout
    base::Task<> _operation;
    platform::PlayerFeed _feed{*this, [this] { Clear(); }};
};

}  // namespace social
