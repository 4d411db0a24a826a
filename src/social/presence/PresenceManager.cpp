/*
 * Keeps one subject per player and feeds it from three sides: the full fetch after a login, the
 * server's pushes, and a regular check that turns overdue players offline. Update drives all calls
 * that are due, one at a time, and does nothing outside of a login. The local player's presence
 * goes the other way: a change is stored and flagged, and the next free update sends it.
 */
#include "social/presence/PresenceManager.h"

#include <unordered_set>

#include "base/Exception.h"
#include "platform/core/ClockManager.h"
#include "platform/core/Root.h"
#include "social/assets/presence/common/presence.pb.h"
#include "social/services/presence/game/v1/presence.pb.h"

namespace social {

using namespace assets::presence::common;
using namespace services::presence::game::v1;

namespace {

constexpr base::Ticks expiryInterval = std::chrono::seconds(5);

// Stands for a player about whom nothing is known: the id is set and the status stays unspecified.
PresencePtr NoPresence(const std::string& playerId) {
    PlayerPresence presence;
    presence.set_player_id(playerId);
    return std::make_shared<const PlayerPresence>(std::move(presence));
}

}  // namespace

PresenceManager::PresenceManager(platform::Root& root)
    : Manager(root, "presence"),
      _client{root.CallInvoker()},
      _richPresence(std::make_unique<RichPresence>()) {}

void PresenceManager::Init() {
    _feed.Follow<PlayerPresence>([this](const PlayerPresence& push) { Set(push); });
}

base::Task<> PresenceManager::Shut() {
    _ready = false;
    _feed.End();
    co_return;
}

base::Task<> PresenceManager::OnLogin() {
    _feed.Begin();
    // The fetch itself is left to Update, so the login doesn't wait for it.
    _needsFetch = true;
    _ready = true;
    co_return;
}

base::Task<> PresenceManager::OnLogout() {
    const auto hold = Hold();
    // Stops Update from starting another call while this waits.
    _ready = false;
    _feed.End();
    // An "online" still under way could otherwise reach the server after the "offline" and undo
    // it.
    if (_operation) co_await _operation.Ended();
    co_await Announce(ONLINE_STATUS_OFFLINE).Ended();
}

// Presences carry timestamps in server time, so their age can't be measured with the device's
// clock.
base::UtcTime PresenceManager::ServerNow() const {
    return Root().MustGetManagerOfType<platform::ClockManager>().ServerNow();
}

void PresenceManager::Update() {
    if (!_ready) return;
    if (_operation) {
        // A call in progress holds up everything below, including the expiry.
        if (!_operation.IsDone()) return;
        if (const auto error = std::exchange(_operation, {}).Error()) {
            Logger().Logf(platform::LogLevel::Warn, "Presence isn't up to date: {0}", error);
        }
    }
    const base::UtcTime now = ServerNow();
    if (_nextEntryUpdate < now) {
        _nextEntryUpdate = now + expiryInterval;
        ExpirePresences();
        // Expiring notifies subscribers, and one of them may have logged out or shut the client
        // down.
        if (!_ready) return;
    }
    // The fetch also reports the local player as online, so no announcement is needed in the same
    // frame.
    if (std::exchange(_needsFetch, false)) {
        _operation = Fetch();
    } else if (_isRichPresenceNew || _nextUpdate < now) {
        // Set when the call starts, so a failed announcement is repeated after the interval and
        // not in each frame.
        _nextUpdate = now + _presenceUpdateInterval;
        _operation = Announce(ONLINE_STATUS_ONLINE);
    }
}

// --- Other players.

base::Observable<PresencePtr> PresenceManager::ObservePresence(const std::string& playerId) {
    // Creates the entry on first use. Entries are never erased, so a stream stays valid through
    // logouts and later logins.
    return _presences.try_emplace(playerId, NoPresence(playerId)).first->second;
}

base::Task<> PresenceManager::Fetch() {
    // The request carries the rich presence. Cleared before the call, so that a change made during
    // it is flagged again and sent afterwards.
    _isRichPresenceNew = false;
    InitFetchPresenceRequest request;
    request.set_status(ONLINE_STATUS_ONLINE);
    *request.mutable_rich_presence() = *_richPresence;
    return _feed.Fetch(_client.InitAndFetch(std::move(request)).Response(),
                       [this](const InitFetchPresenceResponse& all) { Replace(all); });
}

void PresenceManager::Replace(const InitFetchPresenceResponse& all) {
    // Checked before anything is changed, so an incomplete response leaves the known presences
    // alone.
    if (!all.has_ttl() || !all.has_refresh_interval()) {
        throw base::Exception("the server's response lacks the duration of a presence");
    }
    _presenceTTL = base::ToTicks(all.ttl());
    _presenceUpdateInterval = base::ToTicks(all.refresh_interval());
    _nextUpdate = ServerNow() + _presenceUpdateInterval;

    std::unordered_set<std::string> present;
    for (const PlayerPresence& presence : all.player_presences()) {
        present.insert(presence.player_id());
    }
    // Players whom the response leaves out are reset. The loop uses a copy of the map, because
    // subscribers may observe further players and so add entries.
    for (const auto& [id, subject] : std::map(_presences)) {
        if (!present.contains(id)) subject.SetValue(NoPresence(id));
    }
    for (const PlayerPresence& presence : all.player_presences()) Set(presence);
}

void PresenceManager::Set(PlayerPresence presence) {
    // Without a time, the age would be counted from 1970 and the player would expire at the next
    // check.
    if (presence.status() == ONLINE_STATUS_ONLINE && !presence.has_last_updated()) {
        *presence.mutable_last_updated() = base::ToTimestamp(ServerNow());
    }
    auto next = std::make_shared<const PlayerPresence>(std::move(presence));
    const auto subject = _presences.try_emplace(next->player_id()).first->second;
    subject.SetValue(std::move(next));
}

void PresenceManager::ExpirePresences() {
    const base::UtcTime now = ServerNow();
    for (const auto& [id, subject] : std::map(_presences)) {
        const PresencePtr presence = subject.Value();
        // With the initial 6 minutes, a presence from 12:00:00 still holds at 12:06:00 and ends at
        // the first check after that. Checks are about 5 seconds apart.
        if (presence->status() != ONLINE_STATUS_ONLINE ||
            now - base::ToUtcTime(presence->last_updated()) <= _presenceTTL) {
            continue;
        }
        // Changes a copy, because subscribers may hold the emitted object.
        auto expired = std::make_shared<PlayerPresence>(*presence);
        expired->set_status(ONLINE_STATUS_OFFLINE);
        subject.OnNext(std::move(expired));
    }
}

void PresenceManager::Clear() {
    *_richPresence = RichPresence();
    // Resets the subjects but keeps them, so present subscribers hear of it.
    for (const auto& [id, subject] : std::map(_presences)) subject.SetValue(NoPresence(id));
}

// --- The local player.

void PresenceManager::SetRichPresence(const RichPresence& richPresence) {
    *_richPresence = richPresence;
    // Makes Update send it without waiting for the interval to pass.
    _isRichPresenceNew = true;
}

// Leaves the regular schedule as it is.
base::Task<> PresenceManager::UpdatePresence() { return Announce(ONLINE_STATUS_ONLINE); }

base::Task<> PresenceManager::Announce(int status) {
    _isRichPresenceNew = false;
    UpdatePresenceRequest request;
    request.set_status(static_cast<OnlineStatus>(status));
    *request.mutable_rich_presence() = *_richPresence;
    co_await _client.UpdatePresence(std::move(request));
}

}  // namespace social
