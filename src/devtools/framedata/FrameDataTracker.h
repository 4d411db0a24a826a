#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "simulation/core/Frame.h"
#include "simulation/model/AssetClasses.h"

namespace devtools {

/// What a fighter is busy with in a tick.
enum class FramePhase { Neutral, Startup, Active, Recovery, HitStun, BlockStun };
ENUM_NAMES(FramePhase, Neutral, Startup, Active, Recovery, HitStun, BlockStun)

/// A stretch of a move in which it can hit.
struct ActiveBand {
    int Start = 0, EndExclusive = 0;
};

/// The frame data of one move, in ticks from its beginning. Without bands it has only a name and a
/// length.
struct MoveTimeline {
    std::string MoveName;
    int TotalFrames = 0;
    int StunAxisFrames = 0;   ///< until the stun of its last hit is over, too
    int AttackWindowEnd = 0;  ///< when the next move may follow; 0 if it doesn't say so
    int StartupFrames = 0;
    int RecoveryFrames = 0;      ///< from its last hit until the next move
    int OnHit = 0, OnBlock = 0;  ///< how much earlier than who is hit its fighter is free again
    int LastHitHitStun = 0, LastHitBlockStun = 0;
    bool LastHitIsProjectile = false;
    std::vector<ActiveBand> Bands;  ///< by their start

    bool HasHits() const { return !Bands.empty(); }
    FramePhase PhaseAt(int frame) const;
};

/// Counts on from where the simulation has stopped counting, at the fight's speed.
class FrameCount {
public:
    void Stop() { _lastFrame = -1; }
    /// The simulation still counts: it is at `elapsed`.
    void Follow(const simulation::Frame& f, simulation::FP elapsed);
    /// Goes on from `elapsed` if it hasn't counted before.
    int Advance(const simulation::Frame& f, int elapsed, bool isPaused = false);

private:
    simulation::FP _elapsed;
    int _lastFrame = -1;  // less than 0: it doesn't count
};

/// One team's fighter on the field.
struct SideState {
    simulation::EntityRef Entity;
    int TeamID = 0;
    bool Valid = false;  ///< there is such a fighter
    FramePhase Phase = FramePhase::Neutral;

    /// Of the present or latest move; null before the first one.
    const MoveTimeline* Timeline = nullptr;
    bool MoveActive = false;
    int ElapsedFrames = 0;

    // The present or latest stun.
    int StunStartElapsed = -1;  ///< on the opponent's timeline; -1 for none
    int StunFrames = 0;
    int StunElapsedFrames = 0;
    bool StunIsBlock = false;

    bool Busy = false;
    // In the present or latest exchange.
    bool AttackedThisExchange = false;
    bool WasBusyThisExchange = false;
    /// How many frames earlier than the opponent it was free again after the latest exchange in
    /// which it attacked. None if the opponent wasn't busy at all.
    std::optional<int> LastMeasuredAdvantage;

    // Only the tracker needs these.
    int BecameFreeFrame = 0;  ///< the tick
    bool WasStunned = false;
    uint32_t StunEffectId = 0;
    int StunEffectStartTick = -1;  ///< -1 for a stun without an effect
    FrameCount StunCount, MoveCount;
};

/// Derives from a training fight what developers call frame data: how long moves take to start, to
/// hit and to recover, and who is free first after an exchange, which lasts as long as at least one
/// fighter is busy. It only reads the simulation. Main thread.
class FrameDataTracker {
public:
    static FrameDataTracker& Instance();

    /// After each tick, with the fight's newest frame; null without a fight.
    void Update(const simulation::Frame* frame);
    void Reset();

    /// There is a training fight.
    bool IsActive() const { return _isActive; }
    /// Another number for each exchange.
    int ExchangeId() const { return _exchangeId; }
    bool ExchangeInProgress() const { return _exchangeInProgress; }
    const SideState& Left() const { return _left; }
    const SideState& Right() const { return _right; }

private:
    using MoveKey = std::pair<simulation::AssetGuid, simulation::AssetGuid>;

    void UpdateSide(const simulation::Frame& f, SideState& side, simulation::EntityRef fighter);
    /// The move that it is in; null if there is none, or none with frame data.
    const MoveTimeline* FollowMove(const simulation::Frame& f, SideState& side);
    const MoveTimeline* TimelineOf(const simulation::Frame& f, simulation::EntityRef fighter,
                                   simulation::AssetRef<simulation::AnimString> animation);
    void UpdateExchange(const simulation::Frame& f);

    bool _isActive = false;
    bool _exchangeInProgress = false;
    int _exchangeId = 0;
    SideState _left, _right;
    /// By combat info and animation; none for what has no frame data.
    std::map<MoveKey, std::optional<MoveTimeline>> _timelines;
};

}  // namespace devtools
