#pragma once

#include <array>
#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "simulation/core/Simulation.h"
#include "simulation/session/EventLedger.h"
#include "simulation/session/InputHistory.h"
#include "simulation/session/PeerExchange.h"
#include "simulation/session/ReplayRecord.h"
#include "simulation/session/SessionSettings.h"

namespace simulation {

class Session;

/// What a session tells its surroundings, from inside `Session::Update` or the relay's `Service`.
class ISessionObserver {
public:
    virtual ~ISessionObserver() = default;
    /// Before the first tick: the time to add the local players.
    virtual void OnStarted(Session&) {}
    virtual void OnSimulateFinished(Session&, int /*tick*/, bool /*isPredicted*/) {}
    virtual void OnEvent(Session&, const EventNotice&) {}
    /// The checksums of all players, by slot; in a replay the recorded one and the present one.
    virtual void OnChecksumError(Session&, int /*tick*/, const std::vector<uint64_t>&) {}
    /// After the first such error, from each player: the frame in which they part, as text.
    virtual void OnFrameDump(Session&, int /*actor*/, int /*tick*/, const std::string&) {}
    virtual void OnPluginDisconnect(Session&, const std::string& /*reason*/) {}
    virtual void OnShutdown(Session&, ShutdownCause) {}
};

/// How a session keeps together with the others. Alone all is 0.
struct SessionStatistics {
    int Ping = 0;             // milliseconds until the slowest of them can have answered
    int Offset = 0;           // ticks that this device is ahead of them
    int Predicted = 0;        // ticks after the last final one
    int Repeated = 0;         // of those, how many the latest update ran again
    bool IsStalling = false;  // no more may be predicted
};

struct SessionArguments {
    std::string Id;
    SessionMode Mode = SessionMode::Local;
    std::shared_ptr<const GameRules> Rules;
    std::shared_ptr<AssetDatabase> Assets;
    std::shared_ptr<const RuntimeConfigBase> RuntimeConfig;
    SessionSettings Settings;
    int PlayerCount = 0;
    bool IsRecorded = false;  // inputs and checksums

    // Online.
    std::string ClientId;
    std::shared_ptr<RelayClient> Relay;  // in a room
    /// What the other player brings, if it is known from elsewhere; else the other's word counts.
    std::shared_ptr<const RuntimePlayerBase> Opponent;
    bool DisconnectsAtEnd = true;

    std::shared_ptr<const ReplayRecord> Replay;
};

/// Runs one simulation in real time. Alone or in a replay all input is known, and every tick runs
/// once, as a final one. Online it goes on with guesses where the others' input isn't there yet;
/// final ticks follow behind, and after a wrong guess the predicted ones run again. Main thread.
///
/// Whoever looks at its frames keeps nothing of them beyond the next `Update`.
class Session {
public:
    Session(SessionArguments arguments, ISessionObserver& observer);
    ~Session();
    Session(const Session&) = delete;

    /// Once. Where others must come first, it begins in a later `Update`.
    void Start();

    const std::string& Id() const { return _arguments.Id; }
    SessionMode Mode() const { return _arguments.Mode; }
    bool IsOnline() const { return _exchange != nullptr; }
    const SessionArguments& Arguments() const { return _arguments; }
    bool IsStarted() const { return _verified.Frame != nullptr; }

    /// Passes time. An error of a tick leaves by this call: shut the session down then.
    void Update(double seconds);
    bool IsUpdateDisabled = false;

    /// These are null before the start.
    const Frame* VerifiedFrame() const { return _verified.Frame.get(); }
    const Frame* PredictedFrame() const { return Newest().Frame.get(); }
    /// The predicted frame of the tick before.
    const Frame* PreviousPredictedFrame() const { return _previous.get(); }
    /// How far the present moment lies between the two, 0 to 1.
    double InterpolationFactor() const { return _time * _arguments.Settings.UpdateRate; }
    SessionStatistics Statistics() const;
    /// Seconds that the latest update with a tick took.
    double LastUpdateTime() const { return _lastUpdateTime; }

    int PlayerCount() const { return _playerCount; }
    const std::vector<PlayerRef>& LocalPlayers() const { return _localPlayers; }
    bool IsLocalPlayer(PlayerRef player) const;
    /// -1 without a relay.
    int ActorOf(PlayerRef player) const;

    /// Asked once for each new tick and local player.
    std::function<InputButtons(PlayerRef)> PollInput;
    /// Goes out with the next tick that has no command of this player yet.
    void SendCommand(std::shared_ptr<const Command> command);
    void SendCommand(PlayerRef player, std::shared_ptr<const Command> command);
    /// The player joins with the next tick. `slot` counts the local players.
    void AddPlayer(int slot, const RuntimePlayerBase& player);

    /// Null unless it is recorded.
    std::unique_ptr<ReplayRecord> CreateReplay() const;
    /// Compares with the checksums of a replay as its ticks come.
    void VerifyChecksums(std::vector<RecordedChecksum> checksums);

    /// For developers: makes this device's final frame differ from the others'.
    void SetDesyncTestVar(FP value);

    /// A session that is only dropped ends too, without telling its observer.
    void Shutdown(ShutdownCause cause);
    bool IsShutDown() const { return _isShutDown; }

private:
    /// A frame with what the simulation remembers beside it.
    struct Line {
        std::unique_ptr<Simulation> Running;
        std::unique_ptr<simulation::Frame> Frame;
    };
    struct Outgoing {
        std::deque<std::vector<uint8_t>> Commands;
        std::optional<std::string> Player;
    };

    bool Leave();
    const Line& Newest() const { return _predicted.Frame ? _predicted : _verified; }
    Line MakeLine() const;
    void Begin();
    void Connect();
    void BeginOnline();
    void AddLocalInputs();
    void RunLocal(int target);
    void RunOnline(int target);
    void RunVerified();
    void RunPredicted();
    void PredictAnew();
    void Tick(Line& line, const TickInput& input, bool isVerified);
    bool IsKnown(int tick);
    void Deliver();

    void CheckVerified();
    void TakeChecksum(int slot, int tick, uint64_t value);
    void DumpFrame(int tick);

    SessionArguments _arguments;
    ISessionObserver& _observer;
    InputHistory _inputs;
    std::unique_ptr<PeerExchange> _exchange;
    std::shared_ptr<const RuntimeConfigBase> _config;
    int _playerCount = 0;
    std::vector<PlayerRef> _localPlayers;
    std::array<Outgoing, PLAYER_COUNT> _outgoing;

    Line _verified;
    Line _predicted;  // online only
    std::unique_ptr<Frame> _previous;
    std::deque<TickInput> _guesses;  // of the predicted ticks after the last final one
    double _time = 0;                // since the newest tick
    double _lastUpdateTime = 0;
    int _repeated = 0;
    int _failed = -1;  // the last tick after which a prediction failed
    bool _isStalling = false;
    bool _isLost = false;
    bool _isShutDown = false;

    EventLedger _ledger;
    std::vector<EventNotice> _notices;

    struct Snapshot {
        int Tick;
        std::vector<std::byte> Bytes;
    };
    std::deque<Snapshot> _snapshots;
    std::map<int, std::map<int, uint64_t>> _checksums;  // by tick and slot
    std::vector<RecordedChecksum> _recorded;
    std::vector<RecordedChecksum> _expected;  // of a replay
    bool _hasDumped = false;
};

}  // namespace simulation
