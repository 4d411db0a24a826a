/*
 * Runs a session in lockstep with remote peers while predicting ahead of them. Connect creates the
 * exchange that carries inputs and checksums, and BeginOnline uses it to build the shared start
 * settings, so it has to come later. RunOnline then advances two simulations: a verified one,
 * which only takes ticks whose inputs are all known, and a predicted one, which runs on to the
 * target with guessed inputs and is reset to the verified frame when a guess was wrong. Checksums
 * of verified ticks are compared between peers, and the first mismatch that still has a snapshot
 * produces a frame dump.
 */
#include <algorithm>
#include <cmath>
#include <random>

#include "base/Encoding.h"
#include "base/FieldsJson.h"
#include "base/Gzip.h"
#include "base/Json.h"
#include "simulation/core/Log.h"
#include "simulation/core/Rules.h"
#include "simulation/session/Session.h"

namespace simulation {

void Session::Connect() {
    // If the settings have no seed, choose one at random.
    const int32_t seed = _arguments.RuntimeConfig->Seed;
    _exchange = std::make_unique<PeerExchange>(
        _arguments.Relay, _inputs,
        PeerExchange::Hello{_arguments.ClientId,
                            seed ? seed : static_cast<int32_t>(std::random_device()()),
                            _arguments.Rules->Components().LayoutHash(),
                            _arguments.Mode == SessionMode::Multiplayer},
        _arguments.PlayerCount);
    // Checksums arrive by actor but are filed by slot, the actor's index in the exchange's list.
    // For an unknown actor the search ends at the list's size, and the checksum is dropped.
    _exchange->OnChecksum = [this](int actor, const PeerExchange::Checksum& checksum) {
        const auto& actors = _exchange->Actors();
        const auto slot = std::ranges::find(actors, actor) - actors.begin();
        if (slot < std::ssize(actors)) {
            TakeChecksum(static_cast<int>(slot), checksum.Tick, checksum.Value);
        }
    };
    _exchange->OnFrameDump = [this](int actor, const PeerExchange::FrameDump& dump) {
        // The unpacked text may take up to 4 << 20 = 4194304 bytes, however small the compressed
        // message is.
        constexpr size_t kLargestDump = 4 << 20;
        _observer.OnFrameDump(*this, actor, dump.Tick, base::Gunzip(dump.Text, kLargestDump));
    };
    _exchange->OnPluginReason = [this](const std::string& reason) {
        _observer.OnPluginDisconnect(*this, reason);
    };
    _exchange->OnLost = [this](DisconnectCause) { _isLost = true; };
}

void Session::BeginOnline() {
    // Every device gets its own settings from the server. Only the seed comes from another player.
    const RuntimeConfigBase& own = *_arguments.RuntimeConfig;
    std::shared_ptr<RuntimeConfigBase> config = _arguments.Rules->CreateRuntimeConfig();
    // The round trip through JSON makes a separate copy, so the seed and player count set below
    // don't change the caller's settings.
    base::ReadJson(base::ToJson(own.Class(), &own), config->Class(), config.get());
    config->Seed = _exchange->Seed();
    config->PlayerCount = _playerCount = _arguments.PlayerCount;
    _config = std::move(config);
    const PlayerRef local = _exchange->LocalPlayer();
    // A negative number means that this device has no player. The list of local players then isn't
    // set here, and the loop below fills in the opponent's data for every player.
    if (local >= 0) _localPlayers = {local};
    for (PlayerRef player = 0; player < _playerCount; ++player) {
        if (player == local || !_arguments.Opponent) continue;
        const RuntimePlayerBase& opponent = *_arguments.Opponent;
        _inputs.SetPlayer(player, base::WriteJson(base::ToJson(opponent.Class(), &opponent)));
    }
    Begin();
}

void Session::RunOnline(int target) {
    // Prediction may lead the verified frame by the rollback window at most. With frame 100
    // verified and a window of 8, a target of 112 is cut to 108 and the session counts as
    // stalling.
    const int most = _verified.Frame->Number() + _arguments.Settings.RollbackWindow;
    _isStalling = target > most;
    target = std::min(target, most);
    const int predicted = _predicted.Frame->Number();
    // After a failed prediction, some of the input has already been added.
    const int known = _localPlayers.empty() ? target : _inputs.Count(_localPlayers.front());
    // One input is added for each tick that has none yet. Without a local player the count starts
    // at the target, so nothing is added.
    for (int tick = known; tick < target; ++tick) AddLocalInputs();
    _exchange->SendInputs(target);

    // Simulate final ticks as long as the input of all players is known.
    bool wasWrong = false;
    while (_verified.Frame->Number() < target && IsKnown(_verified.Frame->Number() + 1)) {
        // Keeps the state one tick before the target, copied before the run overwrites it. The
        // prediction loop does the same, because either simulation can be the one that reaches the
        // target.
        if (_verified.Frame->Number() == target - 1) _previous->CopyFrom(*_verified.Frame);
        RunVerified();
        if (_guesses.empty()) {
            wasWrong = true;  // the tick was never predicted
            continue;
        }
        // The front guess belongs to the tick that was just verified, since the queue covers the
        // ticks from the one after the verified frame up to the predicted frame. Removing one
        // guess per verified tick keeps the two aligned.
        const TickInput truth = _inputs.InputOf(_verified.Frame->Number(), _playerCount);
        wasWrong = wasWrong || !InputHistory::IsSame(_guesses.front(), truth);
        _guesses.pop_front();
    }
    // Counts the predicted ticks that have to run again. If 108 was predicted and 103 is verified
    // when a guess proves wrong, 5 are repeated. The result is 0 if verification has overtaken the
    // prediction.
    _repeated = wasWrong ? std::max(0, predicted - _verified.Frame->Number()) : 0;
    if (wasWrong) PredictAnew();
    while (_predicted.Frame->Number() < target) {
        const int tick = _predicted.Frame->Number();
        if (tick == target - 1) _previous->CopyFrom(*_predicted.Frame);
        try {
            RunPredicted();
        } catch (const std::exception& error) {
            // The prediction may be wrong, and the tick may succeed with the true input. Wait until
            // that arrives.
            if (std::exchange(_failed, tick) != tick) {
                Log::Warn("Predicting tick " + std::to_string(tick + 1) +
                          " failed: " + error.what());
            }
            // Lowering the target ends the loop before the failing tick. If the step from 105
            // fails with 102 verified, the reset below discards the half-run frame, and the loop
            // predicts 103 to 105 again and stops.
            target = tick;
            _isStalling = true;
            PredictAnew();
        }
    }
}

void Session::PredictAnew() {
    _predicted.Frame->CopyFrom(*_verified.Frame);
    // The frame is replaced first, so that the running simulation is told of the rollback with the
    // restored state. The guesses go too, as they belong to ticks that are no longer predicted.
    _predicted.Running->RolledBack(*_predicted.Frame);
    _guesses.clear();
}

SessionStatistics Session::Statistics() const {
    if (!_exchange || !IsStarted()) return {};
    const int tick = _predicted.Frame->Number();
    // Converts ticks to milliseconds: 6 ticks at 60 updates per second give 6 * 1000 / 60 = 100.
    return {_exchange->RoundTrip(tick) * 1000 / _arguments.Settings.UpdateRate,
            static_cast<int>(std::lround(_exchange->Ahead(tick))), tick - _verified.Frame->Number(),
            _repeated, _isStalling};
}

void Session::RunPredicted() {
    _guesses.push_back(_inputs.InputOf(_predicted.Frame->Number() + 1, _playerCount));
    // Cleared in the stored guess itself, so the predicted tick runs without any added player
    // data.
    for (auto& player : _guesses.back().Players) player.Added = nullptr;
    Tick(_predicted, _guesses.back(), false);
}

void Session::CheckVerified() {
    const int tick = _verified.Frame->Number();
    const int interval = _arguments.Settings.ChecksumInterval;
    const auto expected = std::ranges::find(_expected, tick, &RecordedChecksum::Tick);
    // The test for a positive interval comes first because it also protects the remainder from a
    // division by zero. An interval of 60 makes ticks 60, 120 and so on due.
    const bool isDue = interval > 0 && tick % interval == 0 && (_exchange || _arguments.IsRecorded);
    if (!isDue && expected == _expected.end()) return;

    const uint64_t checksum = _verified.Frame->Checksum();
    if (expected != _expected.end() && expected->Value != checksum) {
        _observer.OnChecksumError(*this, tick, {expected->Value, checksum});
    }
    if (!isDue) return;
    if (_arguments.IsRecorded) _recorded.push_back({tick, checksum});
    if (!_exchange) return;

    const FP history = _verified.Running->Context()
                           .SimulationConfig<SimulationConfigBase>()
                           .ChecksumSnapshotHistoryLengthSeconds;
    const auto bytes = _verified.Frame->Bytes();
    // Stored before the checksum is compared below, because a mismatch makes DumpFrame look up the
    // snapshot of this very tick.
    _snapshots.push_back({tick, {bytes.begin(), bytes.end()}});
    // With a history of 3 seconds at 60 updates per second, snapshots more than 180 ticks old are
    // dropped. The one just added stops the loop before the queue is empty.
    while (_snapshots.front().Tick < tick - (history * _arguments.Settings.UpdateRate).ToInt()) {
        _snapshots.pop_front();
    }
    _exchange->Send(PeerExchange::Checksum{tick, checksum});
    if (!_localPlayers.empty()) TakeChecksum(_localPlayers.front(), tick, checksum);
}

void Session::TakeChecksum(int slot, int tick, uint64_t value) {
    // The ticks of two peers can't differ by more than this.
    const int window = 2 * _arguments.Settings.RollbackWindow;
    if (tick < 1 || std::abs(tick - _predicted.Frame->Number()) > window + 600) return;
    auto& checksums = _checksums[tick];
    // A second checksum for the same slot and tick is ignored, as emplace keeps the first.
    checksums.emplace(slot, value);
    if (std::ssize(checksums) < _playerCount) return;
    std::vector<uint64_t> all;
    for (const auto& [player, each] : checksums) all.push_back(each);
    // The values were copied because this erases the entry that the reference points to. Older
    // ticks go as well, even if some players' checksums for them never came.
    _checksums.erase(_checksums.begin(), _checksums.upper_bound(tick));
    if (std::ranges::count(all, all.front()) == std::ssize(all)) return;
    _observer.OnChecksumError(*this, tick, all);
    DumpFrame(tick);
}

void Session::DumpFrame(int tick) {
    const auto snapshot = std::ranges::find(_snapshots, tick, &Snapshot::Tick);
    // The flag is only set once a snapshot is found, so a mismatch without one doesn't use up the
    // session's single dump.
    if (snapshot == _snapshots.end() || std::exchange(_hasDumped, true)) return;
    Frame frame(_verified.Running->Context());
    frame.SetBytes(snapshot->Bytes);
    const std::string text = frame.Dump();
    _observer.OnFrameDump(*this, _arguments.Relay->ActorNumber(), tick, text);
    _exchange->Send(PeerExchange::FrameDump{tick, base::Gzip(text)});
}

// Replaces the list against which CheckVerified compares each tick as it is verified. Ticks that
// have already passed aren't checked again.
void Session::VerifyChecksums(std::vector<RecordedChecksum> checksums) {
    _expected = std::move(checksums);
}

}  // namespace simulation
