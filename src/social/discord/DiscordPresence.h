#pragma once

#include <memory>
#include <string>

#include "base/Subscription.h"
#include "base/Task.h"
#include "base/UtcTime.h"
#include "social/discordclient/DiscordUser.h"
#include "social/presence/IPresenceManager.h"

namespace social {

class DiscordManager;

/// Shows on Discord what the player is doing, with regular updates, and tells what others are doing
/// there. Main thread only.
class DiscordPresence {
public:
    using Activity = IPresenceManager::Activity;
    using RichPresence = IPresenceManager::RichPresence;
    using PlayerPresence = assets::presence::common::PlayerPresence;

    explicit DiscordPresence(DiscordManager& manager);
    ~DiscordPresence();

    base::Observable<PresencePtr> ObservePresence(const std::string& playerId);
    void SetRichPresence(const RichPresence& richPresence);
    void SetActivity(const Activity* activity);
    /// Does nothing while nobody is signed in.
    base::Task<> UpdatePresence();
    /// Queues the same update after all pending operations.
    void SyncUpdatePresence();

    void SetInterval(base::Ticks interval) { _interval = interval; }
    /// Sets since when the player has been playing, which is shown to others.
    void SetLoginTime(base::UtcTime time) { _loginTime = time; }
    // Suspend the regular updates while the account changes.
    void Pause();
    void Resume();
    /// Stops the updates and clears the presence, so that it isn't shown for the next player.
    void Stop();

    /// Returns the user's presence. Details are included only if the user is playing this game.
    PlayerPresence PresenceOf(const std::string& playerId, const DiscordUser& user) const;

private:
    DiscordActivity Describe(uint64_t appId) const;

    DiscordManager& _manager;
    std::unique_ptr<const RichPresence> _richPresence;
    std::unique_ptr<const Activity> _activity;
    base::UtcTime _loginTime;
    base::Ticks _interval = std::chrono::seconds(30);
    bool _isPaused = false;
    base::Subscription _timer;
};

}  // namespace social
