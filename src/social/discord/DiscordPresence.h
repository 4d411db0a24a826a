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

/// Shows on Discord what the player does, again after each pause, and knows from there what others
/// do. Main thread.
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
    /// The same, after what else is to be done.
    void SyncUpdatePresence();

    void SetInterval(base::Ticks interval) { _interval = interval; }
    /// Since when the player plays, as others see it.
    void SetLoginTime(base::UtcTime time) { _loginTime = time; }
    // While the account changes, nothing is shown by itself.
    void Pause();
    void Resume();
    /// Until somebody else is signed in, who does something else.
    void Stop();

    /// What the user does, if it is this game.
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
