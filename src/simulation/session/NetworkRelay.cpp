/*
 * Turns packets from the relay into callbacks, and calls into requests. After Connect, the packet
 * host reports the connection, a login is sent, and the relay answers with its region; only then
 * can a room be requested. Service drives all of this: it checks for silence, takes the waiting
 * packets and finally delivers the queued callbacks. Each way in which a running connection ends,
 * apart from destruction, goes through End, which resets the state and queues OnDisconnected.
 */
#include "simulation/session/NetworkRelay.h"

#include <algorithm>
#include <cmath>

#include "base/Clock.h"
#include "localserver/relay.pb.h"

namespace simulation {

namespace relay = localserver::relay;
using namespace std::chrono_literals;

namespace {

// Both are shorter than the ten seconds after which other players treat this device as gone, and
// vice versa.
constexpr base::Ticks kLongestSilence = 7s;
constexpr base::Ticks kLongestPause = 9s;

// Silence means a timeout if the relay had already accepted the login, and a failed attempt to
// connect otherwise.
DisconnectCause CauseOf(uint32_t reason, bool isKnown) {
    using enum DisconnectCause;
    switch (reason) {
        case relay::SILENCE:
            return isKnown ? ClientTimeout : ExceptionOnConnect;
        case relay::CLOSING:
            return DisconnectByServerLogic;
        case relay::TOO_MUCH:
            return DisconnectByOperationLimit;
        case relay::UNKNOWN_TOKEN:
            return CustomAuthenticationFailed;
        default:
            return DisconnectByServerReasonUnknown;
    }
}

RelayPlayer Read(const relay::Player& player) { return {player.actor(), player.nick_name()}; }

}  // namespace

NetworkRelayClient::~NetworkRelayClient() {
    // Unlike End, this only notifies the relay: no callback could be delivered any more.
    if (_peer) _packets->Disconnect(*_peer, relay::LEAVING);
}

void NetworkRelayClient::Service() {
    // Comes before the packets are read, so a pause that was too long ends the connection even if
    // packets are waiting.
    PassTime();
    // Taking an event can end the connection, so the peer is checked again each time.
    while (_peer) {
        const auto event = _packets->Receive();
        if (!event) break;
        Take(*event);
    }
    // Comes last, so that callbacks which connect or disconnect can't disturb the loop above.
    _callbacks.Deliver();
}

void NetworkRelayClient::PassTime() {
    // After this device was suspended, messages from the relay may still be on their way. Therefore
    // a single call counts at most this much time as silence.
    constexpr base::Ticks kMostAtOnce = 100ms;
    // This clock has to go on while the device sleeps, or the check against kLongestPause would
    // miss a suspension.
    const base::Ticks now = base::Clock::UptimeWithSleep();
    const base::Ticks passed = now - std::exchange(_lastService, now);
    if (!_peer) return;
    const uint32_t answer = base::PacketHost::QualityOf(*_peer).LastAnswer;
    const bool isSilent = answer == std::exchange(_lastAnswer, answer);
    // Any new answer since the last call sets the silence back to zero. Otherwise it grows by at
    // most 100 ms, even if a second has passed.
    _silence = isSilent ? _silence + std::min(passed, kMostAtOnce) : 0s;
    if (_silence >= kLongestSilence || passed >= kLongestPause) {
        End(CauseOf(relay::SILENCE, _isKnown));
    }
}

bool NetworkRelayClient::Connect(const RelaySettings& settings) {
    if (_peer) return false;
    _settings = settings;
    _isKnown = _asksForRegions = false;
    _traffic = {};
    _lost = 0;
    // Replaces the previous packet host and thereby destroys it, which is only possible because no
    // peer of it is in use here.
    _packets.emplace();
    _peer = _packets->Connect(_host, _port);
    _lastService = base::Clock::UptimeWithSleep();
    _silence = 0s;
    // The failure is reported by callback, and the result is still true because the attempt was
    // made.
    if (!_peer) {
        Tell([](IRelayCallbacks& c) { c.OnDisconnected(DisconnectCause::DnsExceptionOnConnect); });
    }
    return true;
}

bool NetworkRelayClient::RequestRegions(const RelaySettings& settings) {
    if (!Connect(settings)) return false;
    // Must follow Connect, which resets the flag.
    _asksForRegions = true;
    return true;
}

bool NetworkRelayClient::JoinOrCreateRoom(const std::string& name,
                                          const RelayRoomOptions& options) {
    // _roomName is set from the request until it is refused or the connection ends, so it blocks a
    // second request while the first is unanswered.
    if (!_isKnown || _room || !_roomName.empty()) return false;
    _roomName = name;
    relay::Request request;
    relay::Join& join = *request.mutable_join();
    join.set_room(name);
    join.set_max_players(options.MaxPlayers);
    join.set_player_ttl(options.PlayerTtl);
    join.set_empty_room_ttl(options.EmptyRoomTtl);
    Send(request);
    return true;
}

void NetworkRelayClient::Disconnect(DisconnectCause cause) {
    // Only a requested disconnection drops the waiting callbacks; otherwise they are kept ahead of
    // OnDisconnected. Without the check, a second call would drop the OnDisconnected of the first.
    if (_peer) _callbacks.Clear();
    End(cause);
}

void NetworkRelayClient::End(DisconnectCause cause) {
    if (!_peer) return;
    // _peer becomes null in the same step, so a repeated call returns at once.
    _packets->Disconnect(*std::exchange(_peer, nullptr), relay::LEAVING);
    _isKnown = false;
    _room.reset();
    _roomName.clear();
    Tell([cause](IRelayCallbacks& c) { c.OnDisconnected(cause); });
}

std::string NetworkRelayClient::ConnectionSummary() const {
    return _host + ":" + std::to_string(_port) + ", " + (_peer ? "connected" : "disconnected") +
           ", round trip " + std::to_string(std::lround(_traffic.RoundTripTime)) + " ms, " +
           std::to_string(_traffic.ReliableSent) + " reliable messages sent, " +
           std::to_string(_traffic.ReliableResent) + " again";
}

void NetworkRelayClient::Send(std::span<const uint8_t> bytes, bool isReliable) {
    if (!_room) return;
    // Counts only the message itself, not the request around it.
    _traffic.BytesOut += std::ssize(bytes);
    relay::Request request;
    request.set_message(bytes.data(), bytes.size());
    Send(request, isReliable);
}

void NetworkRelayClient::Send(const relay::Request& request, bool isReliable) {
    if (!_peer) return;
    // Logins and join requests count here as well, not just messages.
    _traffic.ReliableSent += isReliable;
    _packets->Send(*_peer, request.SerializeAsString(), isReliable);
}

void NetworkRelayClient::Tell(RelayCallbacks::Delivery what) {
    // Notices get their arrival time from the same simulated network as reliable messages.
    _callbacks.Expect(*_arrivals.Next(true), true, std::move(what));
}

void NetworkRelayClient::Take(const base::PacketHost::Event& event) {
    using enum base::PacketHost::EventKinds;
    if (event.Kind == Disconnected) return End(CauseOf(event.Reason, _isKnown));
    const auto quality = base::PacketHost::QualityOf(*_peer);
    _traffic.RoundTripTime = quality.RoundTripTime;
    _traffic.RoundTripVariance = quality.RoundTripVariance;
    // The host gives a running total, so only the increase is added: from 3 to 5 adds 2. A lower
    // total adds nothing.
    _traffic.ReliableResent += std::max(0, quality.Lost - std::exchange(_lost, quality.Lost));
    if (event.Kind == Received) {
        relay::Notice notice;
        // A packet that can't be parsed is ignored.
        if (notice.ParseFromString(event.Packet)) Take(notice, event.IsReliable);
        return;
    }
    // Neither a loss nor a packet, so the connection has just been made. Token and nickname are
    // read now; setting them later doesn't change this login.
    relay::Request request;
    relay::Login& login = *request.mutable_login();
    const auto token = _authentication.Parameters.find("token");
    if (token != _authentication.Parameters.end()) login.set_token(token->second);
    login.set_app_version(_settings.AppVersion);
    login.set_nick_name(_nickName);
    Send(request);
}

void NetworkRelayClient::Take(const relay::Notice& notice, bool isReliable) {
    switch (notice.kind_case()) {
        case relay::Notice::kRegion:
            return OnWelcome(notice.region());
        case relay::Notice::kJoined:
            return OnJoined(notice.joined());
        case relay::Notice::kRefusal:
            // Allows another room to be requested.
            _roomName.clear();
            return Tell(
                [why = notice.refusal()](IRelayCallbacks& c) { c.OnJoinRoomFailed(1, why); });
        case relay::Notice::kEntered:
            if (!_room) return;
            _room->Players.push_back(Read(notice.entered()));
            return Tell([player = Read(notice.entered())](IRelayCallbacks& c) {
                c.OnPlayerEnteredRoom(player);
            });
        case relay::Notice::kLeft: {
            if (!_room) return;
            const auto player =
                std::ranges::find(_room->Players, notice.left(), &RelayPlayer::ActorNumber);
            if (player == _room->Players.end()) return;
            // Must come before the erasure, which invalidates the iterator. The player list
            // changes at once, the callback follows later.
            Tell([left = *player](IRelayCallbacks& c) { c.OnPlayerLeftRoom(left); });
            _room->Players.erase(player);
            return;
        }
        case relay::Notice::kMessage: {
            const std::string& bytes = notice.message().bytes();
            _traffic.BytesIn += std::ssize(bytes);
            // Asked for even if there is no room, so such a message also uses up an arrival.
            // BytesIn includes messages that are lost here.
            const auto arrival = _arrivals.Next(isReliable);
            if (!_room || !arrival) return;
            _callbacks.Expect(*arrival, isReliable,
                              [sender = notice.message().sender(),
                               copy = std::vector<uint8_t>(bytes.begin(), bytes.end())](
                                  IRelayCallbacks& c) { c.OnMessage(sender, copy); });
            return;
        }
        default:
            return;
    }
}

void NetworkRelayClient::OnWelcome(const std::string& region) {
    if (_asksForRegions) {
        // A round trip of 0.3 ms would round to 0, so at least 1 is reported.
        const int ping = std::max(1, static_cast<int>(std::lround(_traffic.RoundTripTime)));
        const std::vector<RelayRegion> regions{{region, ping}};
        Tell([regions](IRelayCallbacks& c) { c.OnRegionListReceived(regions); });
        // End keeps the queued callbacks, so the region list still arrives before OnDisconnected.
        return End(DisconnectCause::DisconnectByClientLogic);
    }
    if (!_settings.FixedRegion.empty() && _settings.FixedRegion != region) {
        return End(DisconnectCause::InvalidRegion);
    }
    _isKnown = true;
    _region = region;
    Tell([](IRelayCallbacks& c) { c.OnConnected(); });
    Tell([](IRelayCallbacks& c) { c.OnConnectedToMaster(); });
}

void NetworkRelayClient::OnJoined(const relay::Joined& joined) {
    _actor = joined.actor();
    // The name comes from the request. _roomName stays set, as End clears it later.
    _room = {_roomName, joined.max_players(), {}};
    for (const relay::Player& player : joined.players()) _room->Players.push_back(Read(player));
    if (joined.is_new()) Tell([](IRelayCallbacks& c) { c.OnCreatedRoom(); });
    Tell([](IRelayCallbacks& c) { c.OnJoinedRoom(); });
}

}  // namespace simulation
