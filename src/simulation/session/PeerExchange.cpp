#include "simulation/session/PeerExchange.h"

#include <algorithm>

#include "base/Clock.h"
#include "base/Exception.h"
#include "simulation/core/BitStream.h"
#include "simulation/core/Log.h"

namespace simulation {

namespace {

constexpr int kCallsBetweenHellos = 10;
constexpr int kMostInputsInAMessage = 64;
/// Limits how far a peer's input may be ahead of this device.
constexpr int kMostInputsAhead = 600;
constexpr size_t kLargestMessage = 64 << 10;
constexpr int kLastTick = 100'000'000;
// In seconds. A peer that plays at half speed or faster never reaches this limit.
constexpr double kLongestSilence = 10;
constexpr double kSilenceEndedByAnInput = 1.0 / 30;
// Slightly less than that, so that a device disconnects before the others continue without it.
constexpr double kLongestAbsence = 9;

}  // namespace

PeerExchange::PeerExchange(std::shared_ptr<RelayClient> relay, InputHistory& history, Hello hello,
                           int playerCount)
    : _relay(std::move(relay)), _history(history), _playerCount(playerCount) {
    _hellos[_relay->ActorNumber()] = std::move(hello);
    _relay->AddCallbacks(*this);
}

PeerExchange::~PeerExchange() { _relay->RemoveCallbacks(*this); }

template <class Message>
void PeerExchange::SendMessage(Kinds kind, Message message, bool isReliable) {
    BitStream stream;
    auto number = static_cast<uint8_t>(kind);
    stream.Serialize(number);
    stream.Serialize(message);
    _relay->Send(stream.Bytes(), isReliable);
}

bool PeerExchange::TryBegin() {
    if (_untilHello-- == 0) {
        _untilHello = kCallsBetweenHellos;
        SendMessage(Kinds::Hello, _hellos.at(_relay->ActorNumber()), true);
    }
    std::vector<int> players;
    for (const auto& [actor, hello] : _hellos) {
        if (hello.IsPlayer) players.push_back(actor);
    }
    if (std::ssize(players) < _playerCount) return false;
    players.resize(_playerCount);
    _actors = std::move(players);
    for (const auto& [actor, hello] : _hellos) {
        if (hello.Layout != _hellos.at(_relay->ActorNumber()).Layout) {
            throw base::InvalidOperationError(hello.ClientId + " runs a different build");
        }
        _peers.try_emplace(actor);
    }
    return true;
}

PlayerRef PeerExchange::SlotOf(int actor) const {
    const auto found = std::ranges::find(_actors, actor);
    return found == _actors.end() ? -1 : static_cast<PlayerRef>(found - _actors.begin());
}

void PeerExchange::PassTime(double seconds) {
    // After this device was suspended, messages from the others may still be on their way.
    // Therefore a single call counts at most this much time as silence.
    constexpr double kMostAtOnce = 0.1;
    // Shorter pauses don't count as absence, because they only mean that the device is slow. Time
    // in which the game runs is subtracted again, after a long frame twice, as the peers count it.
    constexpr double kShortestAbsence = 0.5;
    const base::Ticks now = base::Clock::UptimeWithSleep();
    const auto passed = std::chrono::duration<double>(now - _lastUpdate.value_or(now)).count();
    _lastUpdate = now;
    const bool wasAway = passed > kShortestAbsence;
    if (wasAway) _absence += passed;
    if (_absence >= kLongestAbsence && LocalPlayer() >= 0) {
        _relay->Disconnect(DisconnectCause::ClientTimeout);
    }
    _absence = std::max(0.0, _absence - (wasAway ? 2 * seconds : passed));

    for (auto& [actor, peer] : _peers) {
        if (actor == _relay->ActorNumber() || SlotOf(actor) < 0 || peer.HasLeft) continue;
        peer.Silence += std::min(seconds, kMostAtOnce);
        if (peer.Silence < kLongestSilence) continue;
        Log::Warn("Actor " + std::to_string(actor) +
                  " sends no inputs and is treated as disconnected");
        peer.HasLeft = true;
    }
}

double PeerExchange::Ahead(int tick) const {
    double most = 0;
    for (const auto& [actor, peer] : _peers) {
        if (actor == _relay->ActorNumber() || peer.HasLeft || !peer.Tick) continue;
        // The time that messages take affects both sides equally, so it cancels out.
        most = std::max(most, (tick - peer.Tick - peer.Advantage) / 2.0);
    }
    return most;
}

int PeerExchange::RoundTrip(int tick) const {
    int longest = 0;
    for (const auto& [actor, peer] : _peers) {
        if (actor == _relay->ActorNumber() || peer.HasLeft || !peer.Tick) continue;
        // Each side sees the other as it was one trip ago, so the sum is the round trip.
        longest = std::max(longest, tick - peer.Tick + peer.Advantage);
    }
    return longest;
}

void PeerExchange::SendInputs(int tick) {
    Inputs inputs{.Tick = tick};
    for (PlayerRef player = 0; player < _playerCount; ++player) {
        inputs.Known.push_back(_history.Count(player));
    }
    const PlayerRef local = LocalPlayer();
    const int count = local < 0 ? 0 : _history.Count(local);
    int known = count;  // received by all peers
    int knownByPlayers = count;
    for (const auto& [actor, peer] : _peers) {
        if (actor == _relay->ActorNumber() || peer.HasLeft) continue;
        known = std::min(known, peer.Known);
        if (SlotOf(actor) >= 0) knownByPlayers = std::min(knownByPlayers, peer.Known);
        inputs.Advantage = std::max(inputs.Advantage, tick - peer.Tick);
    }
    // A spectator who lags behind must not hold up the players.
    if (known + kMostInputsInAMessage < count && known < knownByPlayers) {
        SendInputs(inputs, knownByPlayers + 1);
    }
    SendInputs(std::move(inputs), known + 1);
}

void PeerExchange::SendInputs(Inputs inputs, int first) {
    const PlayerRef local = LocalPlayer();
    inputs.First = first;
    for (int i = 0; i < kMostInputsInAMessage && local >= 0; ++i) {
        if (first + i > _history.Count(local)) break;
        inputs.Records.push_back(_history.RecordOf(local, first + i));
    }
    SendMessage(Kinds::Inputs, std::move(inputs), false);
}

void PeerExchange::Send(const Checksum& checksum) { SendMessage(Kinds::Checksum, checksum, true); }
void PeerExchange::Send(const FrameDump& dump) { SendMessage(Kinds::FrameDump, dump, true); }

void PeerExchange::OnMessage(int sender, std::span<const uint8_t> bytes) {
    try {
        if (bytes.size() > kLargestMessage) throw base::FormatError("it is too long");
        BitStream stream(bytes);
        uint8_t kind = 0;
        stream.Serialize(kind);
        const auto read = [&stream]<class Message>(Message message) {
            stream.Serialize(message);
            return message;
        };
        switch (static_cast<Kinds>(kind)) {
            case Kinds::Hello:
                if (!_hellos.emplace(sender, read(Hello())).second && !_actors.empty()) {
                    // The peer is still sending hellos, so it hasn't received the one of this
                    // device.
                    SendMessage(Kinds::Hello, _hellos.at(_relay->ActorNumber()), true);
                }
                break;
            case Kinds::Inputs:
                Take(sender, read(Inputs()));
                break;
            case Kinds::Checksum:
                OnChecksum(sender, read(Checksum()));
                break;
            case Kinds::FrameDump: {
                const auto peer = _peers.find(sender);
                if (peer == _peers.end() || std::exchange(peer->second.HasDumped, true)) break;
                OnFrameDump(sender, read(FrameDump()));
                break;
            }
            default:
                throw base::FormatError("unknown kind");
        }
    } catch (const base::FormatError& error) {
        Log::Warn("A message of actor " + std::to_string(sender) + " was dropped: " + error.what());
    }
}

void PeerExchange::Take(int sender, const Inputs& inputs) {
    const PlayerRef player = SlotOf(sender);
    const PlayerRef local = LocalPlayer();
    const auto found = _peers.find(sender);
    if (found == _peers.end() || player == local) return;
    Peer& peer = found->second;
    if (peer.HasLeft) return;
    if (inputs.Tick < 0 || inputs.Tick > kLastTick ||
        std::abs(int64_t{inputs.Advantage}) > kLastTick || inputs.First < 1 ||
        std::ssize(inputs.Known) != _playerCount ||
        std::ssize(inputs.Records) > kMostInputsInAMessage) {
        throw base::FormatError("it contains values out of range");
    }
    if (inputs.Tick >= peer.Tick) {  // otherwise a newer message has overtaken it
        peer.Tick = inputs.Tick;
        peer.Advantage = inputs.Advantage;
    }
    if (local >= 0) peer.Known = std::clamp(inputs.Known[local], peer.Known, _history.Count(local));

    if (player < 0) return;
    const int next = _history.Count(player) + 1;
    const int most = (local >= 0 ? _history.Count(local) : next) + kMostInputsAhead;
    for (int64_t i = int64_t{next} - inputs.First; i >= 0 && i < std::ssize(inputs.Records); ++i) {
        if (_history.Count(player) >= most) break;
        _history.Add(player, inputs.Records[i]);
        peer.Silence = std::max(0.0, peer.Silence - kSilenceEndedByAnInput);
    }
}

void PeerExchange::OnPlayerLeftRoom(const RelayPlayer& player) {
    _hellos.erase(player.ActorNumber);
    const auto found = _peers.find(player.ActorNumber);
    if (found != _peers.end()) found->second.HasLeft = true;
}

}  // namespace simulation
