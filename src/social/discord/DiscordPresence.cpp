/*
 * Publishes the player's activity through the Discord client and translates other users' Discord
 * activity back into the game's presence. UpdatePresence sends what SetRichPresence and
 * SetActivity have stored, then starts a timer that queues the next update, so the updates form a
 * chain. Pause breaks the chain and Resume starts it again. Describe and PresenceOf are
 * counterparts: the status text and party written by one are read by the other.
 */
#include "social/discord/DiscordPresence.h"

#include "base/Operators.h"
#include "social/assets/presence/common/presence.pb.h"
#include "social/discord/DiscordInvites.h"
#include "social/discord/DiscordManager.h"

namespace social {

using namespace assets::presence::common;

namespace {

constexpr const char* productName = "Trov";

OnlineStatus StatusFromDiscordStatus(DiscordStatus status) {
    switch (status) {
        case DiscordStatus::Online:
            return ONLINE_STATUS_ONLINE;
        case DiscordStatus::Idle:
            return ONLINE_STATUS_IDLE;
        case DiscordStatus::Dnd:
            return ONLINE_STATUS_DND;
        case DiscordStatus::Invisible:
            return ONLINE_STATUS_INVISIBLE;
        case DiscordStatus::Streaming:
            return ONLINE_STATUS_STREAMING;
        // Statuses without a counterpart, and unknown ones, appear as offline.
        default:
            return ONLINE_STATUS_OFFLINE;
    }
}

}  // namespace

DiscordPresence::DiscordPresence(DiscordManager& manager)
    : _manager(manager), _richPresence(std::make_unique<RichPresence>()) {}

DiscordPresence::~DiscordPresence() = default;

base::Observable<PresencePtr> DiscordPresence::ObservePresence(const std::string& playerId) {
    const auto nothing = std::make_shared<PlayerPresence>();
    nothing->set_player_id(playerId);
    // Either a new Discord id or a new session restarts the selection, so nobody keeps watching a
    // member of an old session.
    return base::CombineLatest(
               [](uint64_t discordId, const DiscordSessionPtr& session) {
                   return std::pair(discordId, session);
               },
               _manager.Players().ObserveDiscordId(playerId), _manager.SessionObservable())
        .SelectSwitch([this, nothing](const std::pair<uint64_t, DiscordSessionPtr>& who) {
            const auto& [discordId, session] = who;
            if (!discordId || !session || session->IsOver) {
                return base::Return(PresencePtr(nothing));
            }
            return _manager.Players().GetMember(*session, discordId)->Presence();
        });
}

void DiscordPresence::SetRichPresence(const RichPresence& richPresence) {
    _richPresence = std::make_unique<RichPresence>(richPresence);
}

void DiscordPresence::SetActivity(const Activity* activity) {
    const auto before =
        std::exchange(_activity, activity ? std::make_unique<Activity>(*activity) : nullptr);
    // A missing activity counts as an empty join id. Going from "x" to none cancels the sent
    // invites; changing only the number of players doesn't.
    if (before && before->join_id() != (activity ? activity->join_id() : "")) {
        _manager.Invites().CancelSentInvites();
    }
}

DiscordActivity DiscordPresence::Describe(uint64_t appId) const {
    Activity activity;
    if (_activity) {
        activity = *_activity;
    } else {
        // Without an activity, the user gets a party of one whose id no other user shares.
        activity.set_activity_id("ingame:" + std::to_string(_manager.LocalUserDiscordId()));
        activity.set_state("In game");
        activity.set_current_players(1);
        activity.set_max_players(1);
    }
    const base::UtcTime start =
        activity.has_start_time() ? base::ToUtcTime(activity.start_time()) : _loginTime;
    return {
        .ApplicationId = appId,
        .Name = productName,
        .SupportedPlatforms =
            DiscordActivity::Desktop | DiscordActivity::IOS | DiscordActivity::Android,
        .Details = _richPresence->status(),
        .State = activity.state(),
        .Party = DiscordActivity::ActivityParty{activity.activity_id(), activity.current_players(),
                                                activity.max_players()},
        .JoinSecret = activity.join_id(),
        .Start = start.UnixSeconds()};
}

base::Task<> DiscordPresence::UpdatePresence() {
    const auto hold = _manager.Hold();
    const auto session = _manager.Session();
    if (!session || !session->IsReady || !session->AppId) co_return;
    // Ends the running timer, as Resume wouldn't replace it and this update starts the next
    // interval.
    _timer.End();
    const DiscordResult result =
        co_await session->Client->UpdateRichPresence(Describe(session->AppId));
    if (session->IsOver) co_return;
    _manager.Results().HandleResult("UpdateRichPresence", result);
    // The next interval starts after the result, even a failed one. If Pause was called during the
    // wait, the timer stays off until Resume.
    if (!_isPaused) Resume();
}

void DiscordPresence::SyncUpdatePresence() {
    _manager.RunAsyncTask([this] { return UpdatePresence(); });
}

void DiscordPresence::Stop() {
    _richPresence = std::make_unique<RichPresence>();
    _activity = nullptr;
    // A pause for this player's account mustn't hold back updates for the next one.
    _isPaused = false;
    _timer.End();
}

void DiscordPresence::Pause() {
    _isPaused = true;
    _timer.End();
}

void DiscordPresence::Resume() {
    _isPaused = false;
    // One running timer is enough; a second would double the updates. Since the interval is read
    // below, a new one applies from the next timer on.
    if (_timer) return;
    _timer = base::Timer(_interval).Subscribe([this] { SyncUpdatePresence(); });
}

PlayerPresence DiscordPresence::PresenceOf(const std::string& playerId,
                                           const DiscordUser& user) const {
    PlayerPresence presence;
    presence.set_player_id(playerId);
    presence.set_status(StatusFromDiscordStatus(user.Status));
    const auto session = _manager.Session();
    const auto& activity = user.GameActivity;
    // Details and party are read only if the same application has set them. Otherwise, or if the
    // user isn't known as a player, only the status is returned.
    if (!activity || playerId.empty() || !session || activity->ApplicationId != session->AppId) {
        return presence;
    }
    presence.set_in_this_game(true);
    presence.mutable_rich_presence()->set_status(activity->Details);
    if (activity->Party) {
        presence.mutable_activity()->set_activity_id(activity->Party->Id);
        presence.mutable_activity()->set_current_players(activity->Party->CurrentSize);
        presence.mutable_activity()->set_max_players(activity->Party->MaxSize);
    }
    return presence;
}

}  // namespace social
