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

/// Receives the notifications of a session, from within `Session::Update` or the relay's `Service`.
class ISessionObserver {
public:
    virtual ~ISessionObserver() = default;
    /// Called before the first tick. This is the time to add the local players.
    virtual void OnStarted(Session&) {}
    virtual void OnSimulateFinished(Session&, int /*tick*/, bool /*isPredicted*/) {}
    virtual void OnEvent(Session&, const EventNotice&) {}
    /// Called with the checksums of all players, by slot. In a replay, it is called with the
    /// recorded checksum and the current one.
    virtual void OnChecksumError(Session&, int /*tick*/, const std::vector<uint64_t>&) {}
    /// Called for each player after the first checksum error, with a text dump of the frame in
    /// which the states differ.
    virtual void OnFrameDump(Session&, int /*actor*/, int /*tick*/, const std::string&) {}
    virtual void OnPluginDisconnect(Session&, const std::string& /*reason*/) {}
    virtual void OnShutdown(Session&, ShutdownCause) {}
};

/// Describes how well a session keeps pace with the other players. In a local session, all values
/// are 0.
struct SessionStatistics {
    int Ping = 0;             // in milliseconds; the round trip to the slowest player
    int Offset = 0;           // how many ticks this device is ahead of the others
    int Predicted = 0;        // how many ticks are predicted beyond the last final one
    int Repeated = 0;         // how many of those the latest update simulated again
    bool IsStalling = false;  // no more ticks may be predicted
};

struct SessionArguments {
    std::string Id;
    SessionMode Mode = SessionMode::Local;
    std::shared_ptr<const GameRules> Rules;
    std::shared_ptr<AssetDatabase> Assets;
    std::shared_ptr<const RuntimeConfigBase> RuntimeConfig;
    SessionSettings Settings;
    int PlayerCount = 0;
    bool IsRecorded = false;  // whether to record inputs and checksums

    // Only used online.
    std::string ClientId;
    std::shared_ptr<RelayClient> Relay;  // must be in a room
    /// The data of the other player, if it is known from another source. Otherwise the data sent by
    /// the other player's device is used.
    std::shared_ptr<const RuntimePlayerBase> Opponent;
    bool DisconnectsAtEnd = true;

    std::shared_ptr<const ReplayRecord> Replay;
};

/// Runs a simulation in real time. In a local session or a replay, all input is known, and every
/// tick runs once as a final one. Online, the session predicts ticks for which the input of other
/// players hasn't arrived yet. Final ticks follow when it arrives, and after a wrong prediction the
/// predicted ticks are simulated again. Must be used on the main thread.
///
/// The contents of its frames may only be used until the next `Update`.
class Session {
public:
    Session(SessionArguments arguments, ISessionObserver& observer);
    ~Session();
    Session(const Session&) = delete;

    /// Must be called once. If other players have to arrive first, the session begins in a later
    /// `Update`.
    void Start();

    const std::string& Id() const { return _arguments.Id; }
    SessionMode Mode() const { return _arguments.Mode; }
    bool IsOnline() const { return _exchange != nullptr; }
    const SessionArguments& Arguments() const { return _arguments; }
    bool IsStarted() const { return _verified.Frame != nullptr; }

    /// Advances the session by this time. Exceptions thrown in a tick are passed on to the caller,
    /// who must then shut the session down.
    void Update(double seconds);
    bool IsUpdateDisabled = false;

    /// The frames are null until the session has started.
    const Frame* VerifiedFrame() const { return _verified.Frame.get(); }
    const Frame* PredictedFrame() const { return Newest().Frame.get(); }
    /// The predicted frame of the previous tick.
    const Frame* PreviousPredictedFrame() const { return _previous.get(); }
    /// Returns where the current time lies between these two frames, from 0 to 1.
    double InterpolationFactor() const { return _time * _arguments.Settings.UpdateRate; }
    SessionStatistics Statistics() const;
    /// Returns how long the latest update that simulated a tick took, in seconds.
    double LastUpdateTime() const { return _lastUpdateTime; }

    int PlayerCount() const { return _playerCount; }
    const std::vector<PlayerRef>& LocalPlayers() const { return _localPlayers; }
    bool IsLocalPlayer(PlayerRef player) const;
    /// Returns the player's actor number, or -1 without a relay.
    int ActorOf(PlayerRef player) const;

    /// Called once for each new tick and local player.
    std::function<InputButtons(PlayerRef)> PollInput;
    /// Sends the command with the next tick for which this player has no other command.
    void SendCommand(std::shared_ptr<const Command> command);
    void SendCommand(PlayerRef player, std::shared_ptr<const Command> command);
    /// Lets a player join in the next tick. `slot` is an index into `LocalPlayers`.
    void AddPlayer(int slot, const RuntimePlayerBase& player);

    /// Returns null if the session isn't recorded or hasn't started.
    std::unique_ptr<ReplayRecord> CreateReplay() const;
    /// Compares the checksums of a replay with those of the upcoming ticks.
    void VerifyChecksums(std::vector<RecordedChecksum> checksums);

    /// For developers: makes the final frame of this device differ from that of the others.
    void SetDesyncTestVar(FP value);

    /// Ends the session and notifies the observer. Destroying a session also ends it, but without
    /// notifying the observer.
    void Shutdown(ShutdownCause cause);
    bool IsShutDown() const { return _isShutDown; }

private:
    /// A frame and its simulation, which keeps further state outside the frame.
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
    std::deque<TickInput> _guesses;  // input of the ticks predicted after the last final one
    double _time = 0;                // in seconds, since the newest tick
    double _lastUpdateTime = 0;
    int _repeated = 0;
    int _failed = -1;  // the tick before the last one whose prediction failed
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
    std::vector<RecordedChecksum> _expected;  // the checksums of a replay
    bool _hasDumped = false;
};

}  // namespace simulation
