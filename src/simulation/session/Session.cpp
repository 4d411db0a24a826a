/*
 * Turns elapsed time into whole ticks and runs them on a verified line, which only takes ticks
 * whose input is known for every player, and online also on a predicted one. Start must come
 * before Update. Update collects time in _time, derives a target tick and passes it to RunLocal or
 * RunOnline. In RunLocal, inputs enter _inputs first, then RunVerified reads them back and Tick
 * advances the frame. Events gather in _notices meanwhile and reach the observer after the ticks.
 */
#include "simulation/session/Session.h"

#include <algorithm>
#include <chrono>
#include <cmath>

#include "base/Exception.h"
#include "base/FieldsJson.h"
#include "base/Json.h"
#include "simulation/core/Commands.h"
#include "simulation/core/Rules.h"

namespace simulation {

Session::Session(SessionArguments arguments, ISessionObserver& observer)
    : _arguments(std::move(arguments)), _observer(observer), _inputs(*_arguments.Rules) {
    if (_arguments.Mode == SessionMode::Replay) {
        if (!_arguments.Replay) throw base::ArgumentError("A replay needs a recording");
        // MakeLine starts every line from a fresh frame, so there is no way to resume from a
        // stored one.
        if (_arguments.Replay->InitialTick || !_arguments.Replay->InitialFrameData.empty()) {
            throw base::ArgumentError("A replay can't begin in the middle of a session");
        }
        // The whole recording enters the history up front. A replay has no local players, so
        // nothing is polled or added to it later.
        _arguments.Replay->AddInputsTo(_inputs);
    }
}

void Session::Start() {
    if (_arguments.Mode == SessionMode::Multiplayer || _arguments.Mode == SessionMode::Spectating) {
        Connect();
    } else {
        _config = _arguments.RuntimeConfig;
        _playerCount = _config->PlayerCount;
        for (PlayerRef player = 0; player < _playerCount; ++player) {
            if (_arguments.Mode == SessionMode::Local) _localPlayers.push_back(player);
        }
        Begin();
    }
}

Session::~Session() { Leave(); }

Session::Line Session::MakeLine() const {
    Line line;
    // The frame is built on the simulation's context, so the simulation has to exist first.
    line.Running = std::make_unique<Simulation>(*_arguments.Rules, *_arguments.Assets, _config,
                                                _arguments.Settings.UpdateRate);
    line.Frame = std::make_unique<Frame>(line.Running->Context());
    line.Running->Start(*line.Frame);
    return line;
}

void Session::Begin() {
    _verified = MakeLine();
    if (_exchange) _predicted = MakeLine();
    _previous = std::make_unique<Frame>(_verified.Running->Context());
    // Before the first tick both frames are equal, so interpolating between them is already valid.
    _previous->CopyFrom(*_verified.Frame);
    _observer.OnStarted(*this);
}

void Session::Update(double seconds) {
    if (IsUpdateDisabled || _isShutDown) return;
    if (_isLost) {
        return Shutdown(IsStarted() ? ShutdownCause::NetworkError : ShutdownCause::StartFailed);
    }
    if (!IsStarted()) {
        // Returning before the time is added means that waiting for others doesn't cause a burst
        // of ticks at the start.
        if (!_exchange->TryBegin()) return;
        BeginOnline();
    }
    const auto start = std::chrono::steady_clock::now();
    const double length = 1.0 / _arguments.Settings.UpdateRate;

    // Tolerate rounding errors, because a caller may always pass exactly the length of one tick.
    constexpr double kTolerance = 1e-5;
    _time += seconds;
    if (_exchange) {
        _exchange->PassTime(seconds);
        // If this device is ahead of the others, slow down a little to let them catch up.
        const double ahead = _exchange->Ahead(Newest().Frame->Number());
        // Up to 0.5 ticks ahead nothing changes. At 1 tick ahead 5% of the time is dropped, and
        // from 1.5 ticks on 10%, which is the limit.
        _time -= std::clamp(ahead - 0.5, 0.0, 1.0) * 0.1 * seconds;
    }
    // At 60 ticks per second, a _time of 0.04 gives 2 ticks and leaves about 0.0067 s, an
    // interpolation factor of 0.4. The tolerance can round up to a tick that isn't quite complete,
    // hence the lower bound of 0 below.
    const int ticks = std::max(0, static_cast<int>(std::floor((_time + kTolerance) / length)));
    _time = std::max(0.0, _time - ticks * length);
    if (_time < kTolerance) _time = 0;

    const int target = Newest().Frame->Number() + ticks;
    _exchange ? RunOnline(target) : RunLocal(target);
    if (ticks) {
        // Taken before Deliver, so time spent in OnEvent doesn't count, while time spent in
        // OnSimulateFinished does.
        _lastUpdateTime =
            std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    }
    Deliver();
}

void Session::RunLocal(int target) {
    while (_verified.Frame->Number() < target) {
        AddLocalInputs();
        if (!IsKnown(_verified.Frame->Number() + 1)) {
            _time = 0;  // the end of a replay
            return;
        }
        // Must precede the tick, so that _previous stays exactly one tick behind.
        _previous->CopyFrom(*_verified.Frame);
        RunVerified();
        // CreateReplay needs the inputs from the first tick on, so only unrecorded sessions drop
        // those already used.
        if (!_arguments.IsRecorded) _inputs.Forget(_verified.Frame->Number());
    }
}

void Session::AddLocalInputs() {
    for (const PlayerRef player : _localPlayers) {
        InputRecord record;
        if (PollInput) record.Buttons = static_cast<uint8_t>(PollInput(player)) & 0x7F;
        Outgoing& outgoing = _outgoing[player];
        // A tick carries at most one command per player. Two commands sent together run in
        // consecutive ticks, in order.
        if (!outgoing.Commands.empty()) {
            record.Command = std::move(outgoing.Commands.front());
            outgoing.Commands.pop_front();
        }
        record.Player = std::exchange(outgoing.Player, std::nullopt);
        _inputs.Add(player, std::move(record));
    }
}

// Also fills in an absent record for a player who left. It adds one record per call, so `tick` may
// be at most one beyond that player's count: with 10 records, asking for tick 11 adds the
// eleventh.
bool Session::IsKnown(int tick) {
    for (PlayerRef player = 0; player < _playerCount; ++player) {
        if (_inputs.Count(player) >= tick) continue;
        if (!_exchange || !_exchange->HasLeft(player)) return false;
        _inputs.Add(player, {.Buttons = InputRecord::kNotPresent});
    }
    return true;
}

void Session::RunVerified() {
    const TickInput input = _inputs.InputOf(_verified.Frame->Number() + 1, _playerCount);
    Tick(_verified, input, true);
    for (PlayerRef player = 0; player < _playerCount; ++player) {
        // The player data lives in the context, not in the frame, so the predicted line has to be
        // told separately.
        if (input.Players[player].Added && _predicted.Frame) {
            _predicted.Running->Context().SetRuntimePlayer(player, input.Players[player].Added);
        }
    }
    CheckVerified();
}

void Session::Tick(Line& line, const TickInput& input, bool isVerified) {
    auto& events = line.Running->Context().Events;
    // A tick that threw may have left its events behind, and they must not count for this one.
    events.clear();
    line.Running->Tick(*line.Frame, input, isVerified);
    const int tick = line.Frame->Number();
    _ledger.Take(tick, isVerified, std::move(events), _notices);
    _observer.OnSimulateFinished(*this, tick, !isVerified);
}

void Session::Deliver() {
    // Taking the notices out first keeps the loop valid if a handler causes new ones.
    const std::vector<EventNotice> notices = std::exchange(_notices, {});
    for (const EventNotice& notice : notices) _observer.OnEvent(*this, notice);
}

bool Session::IsLocalPlayer(PlayerRef player) const {
    return std::ranges::find(_localPlayers, player) != _localPlayers.end();
}

int Session::ActorOf(PlayerRef player) const {
    return _exchange && IsStarted() ? _exchange->Actors().at(player) : -1;
}

void Session::SendCommand(std::shared_ptr<const Command> command) {
    // Without local players, as in a replay, the command is dropped silently.
    if (!_localPlayers.empty()) SendCommand(_localPlayers.front(), std::move(command));
}

void Session::SendCommand(PlayerRef player, std::shared_ptr<const Command> command) {
    if (!IsLocalPlayer(player)) {
        throw base::ArgumentError("Player " + std::to_string(player) + " isn't local");
    }
    // Serialize the command now, so that the local simulation gets exactly what the other devices
    // will read.
    _outgoing[player].Commands.push_back(_arguments.Rules->Commands().Write(*command));
}

void Session::AddPlayer(int slot, const RuntimePlayerBase& player) {
    // Unlike commands, joins don't queue: a second call before the next tick replaces the first.
    // An invalid slot throws.
    _outgoing[_localPlayers.at(slot)].Player =
        base::WriteJson(base::ToJson(player.Class(), &player));
}

std::unique_ptr<ReplayRecord> Session::CreateReplay() const {
    if (!_arguments.IsRecorded || !IsStarted()) return nullptr;
    auto record = std::make_unique<ReplayRecord>();
    record->LastTick = _verified.Frame->Number();
    record->SessionSettings = _arguments.Settings;
    record->SessionSettings.PlayerCount = _playerCount;
    record->Checksums = _recorded;
    record->ActorNumber = _arguments.Relay ? _arguments.Relay->ActorNumber() : 0;
    record->SetInputs(_inputs, _playerCount);
    record->SetRuntimeConfig(*_config);
    return record;
}

void Session::SetDesyncTestVar(FP value) {
    if (IsStarted()) _verified.Frame->Globals().DesyncTestVar = value;
}

void Session::Shutdown(ShutdownCause cause) {
    if (Leave()) _observer.OnShutdown(*this, cause);
}

bool Session::Leave() {
    // Only the first call returns true, so OnShutdown is sent at most once. The flag is set before
    // disconnecting, so a nested call has no effect.
    if (std::exchange(_isShutDown, true)) return false;
    if (_exchange && _arguments.DisconnectsAtEnd) _arguments.Relay->Disconnect();
    return true;
}

}  // namespace simulation
