#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "simulation/core/Frame.h"
#include "simulation/model/AssetClasses.h"

namespace devtools {

/// What a fighter is doing in a tick.
enum class FramePhase { Neutral, Startup, Active, Recovery, HitStun, BlockStun };
ENUM_NAMES(FramePhase, Neutral, Startup, Active, Recovery, HitStun, BlockStun)

/// A range of frames in which a move can hit.
struct ActiveBand {
    int Start = 0, EndExclusive = 0;
};

/// The frame data of one move, in ticks from its start. Moves that can't hit have no bands, and
/// only a name and a length.
struct MoveTimeline {
    std::string MoveName;
    int TotalFrames = 0;
    int StunAxisFrames = 0;   ///< `TotalFrames`, or the end of the last hit's stun if that is later
    int AttackWindowEnd = 0;  ///< when the next move can start; 0 if the move doesn't define it
    int StartupFrames = 0;
    int RecoveryFrames = 0;  ///< from the last hit until the next move can start
    /// The frame advantage: how much earlier than the opponent the attacker can act again.
    int OnHit = 0, OnBlock = 0;
    int LastHitHitStun = 0, LastHitBlockStun = 0;
    bool LastHitIsProjectile = false;
    std::vector<ActiveBand> Bands;  ///< sorted by `Start`

    bool HasHits() const { return !Bands.empty(); }
    FramePhase PhaseAt(int frame) const;
};

/// Continues the frame count of a move or stun, at the fight's speed, after the simulation has
/// stopped counting it.
class FrameCount {
public:
    void Stop() { _lastFrame = -1; }
    /// Sets the count to `elapsed`. Call it in each tick in which the simulation still counts.
    void Follow(const simulation::Frame& f, simulation::FP elapsed);
    /// Advances the count to this tick and returns it. Starts at `elapsed` if the count was
    /// stopped.
    int Advance(const simulation::Frame& f, int elapsed, bool isPaused = false);

private:
    simulation::FP _elapsed;
    int _lastFrame = -1;  // negative while stopped
};

/// The state of one team's active fighter.
struct SideState {
    simulation::EntityRef Entity;
    int TeamID = 0;
    bool Valid = false;  ///< whether the fighter exists
    FramePhase Phase = FramePhase::Neutral;

    /// The current or latest move; null before the first one.
    const MoveTimeline* Timeline = nullptr;
    bool MoveActive = false;
    int ElapsedFrames = 0;

    // The current or latest stun.
    /// The frame of the opponent's move at which it began; -1 if there is none.
    int StunStartElapsed = -1;
    int StunFrames = 0;
    int StunElapsedFrames = 0;
    bool StunIsBlock = false;

    bool Busy = false;
    // During the current or latest exchange.
    bool AttackedThisExchange = false;
    bool WasBusyThisExchange = false;
    /// How many frames earlier than the opponent the fighter could act again after the latest
    /// exchange in which it attacked. Empty if the opponent wasn't busy in that exchange.
    std::optional<int> LastMeasuredAdvantage;

    // Used only by the tracker.
    int BecameFreeFrame = 0;  ///< tick in which `Busy` became false
    bool WasStunned = false;
    uint32_t StunEffectId = 0;
    int StunEffectStartTick = -1;  ///< -1 for a stun without an effect
    FrameCount StunCount, MoveCount;
};

/// Computes the frame data of a training fight: how long moves take to start, hit and recover, and
/// which fighter can act first after an exchange. An exchange lasts as long as at least one fighter
/// is busy. Only reads the simulation. Main thread.
class FrameDataTracker {
public:
    static FrameDataTracker& Instance();

    /// Call it after each tick with the fight's latest frame, or with null if there is no fight.
    void Update(const simulation::Frame* frame);
    void Reset();

    /// True during a training fight.
    bool IsActive() const { return _isActive; }
    /// Changes with each exchange.
    int ExchangeId() const { return _exchangeId; }
    bool ExchangeInProgress() const { return _exchangeInProgress; }
    const SideState& Left() const { return _left; }
    const SideState& Right() const { return _right; }

private:
    using MoveKey = std::pair<simulation::AssetGuid, simulation::AssetGuid>;

    void UpdateSide(const simulation::Frame& f, SideState& side, simulation::EntityRef fighter);
    /// Updates the elapsed frames of the fighter's current move and returns the move. Null if there
    /// is no move, or none with frame data.
    const MoveTimeline* FollowMove(const simulation::Frame& f, SideState& side);
    const MoveTimeline* TimelineOf(const simulation::Frame& f, simulation::EntityRef fighter,
                                   simulation::AssetRef<simulation::AnimString> animation);
    void UpdateExchange(const simulation::Frame& f);

    bool _isActive = false;
    bool _exchangeInProgress = false;
    int _exchangeId = 0;
    SideState _left, _right;
    /// By combat info and animation. Empty for moves without frame data.
    std::map<MoveKey, std::optional<MoveTimeline>> _timelines;
};

}  // namespace devtools
