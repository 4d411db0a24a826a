#pragma once

#include "fight/core/Frames.h"
#include "fight/timelines/TimelineBindings.h"
#include "fight/visuals/states/BehaviourStateMachine.h"

namespace fight {

class VisualFighter;
class VisualWorld;

/// The parameters for entering a state of the match.
struct WorldStateContext {
    std::string TimelineName;      ///< of a cinematic
    EntityRef Driver;              ///< the entity that the cinematic is about
    EntityRef Attacker, Defender;  ///< for a breaking wall
};

using VisualWorldState = BehaviourState<VisualWorld, WorldStateContext>;
using VisualWorldStateMachine = BehaviourStateMachine<VisualWorld, WorldStateContext>;

/// Returns the table of all states.
std::span<const VisualWorldStateMachine::Factory> VisualWorldStates();

/// Plays a timeline of its driver. While the timeline runs, it controls the driver's position.
class VisualWorldStateCinematic : public VisualWorldState {
public:
    using VisualWorldState::VisualWorldState;
    void OnEnter(const WorldStateContext& context) override;
    void OnExit() override;

protected:
    const WorldStateContext& Context() const { return _context; }
    /// These return null unless the driver is a fighter.
    VisualFighter* MainFighter() const;
    VisualFighter* Opponent() const;

    virtual bool IsMirrored() const;
    /// Returns whether the timeline continues after the state has ended.
    virtual bool HoldsTimeline() const { return false; }
    virtual bool HidesOpponent() const { return false; }
    /// Binds further nodes besides the driver's.
    virtual void Bind(TimelineBindingTable&) const {}

private:
    WorldStateContext _context;
};

/// The intro of either team or of the strongest special.
class VisualWorldStateIntro final : public VisualWorldStateCinematic {
public:
    using VisualWorldStateCinematic::VisualWorldStateCinematic;

protected:
    bool HidesOpponent() const override { return true; }
};

class VisualWorldStateWallBreak final : public VisualWorldStateCinematic {
public:
    using VisualWorldStateCinematic::VisualWorldStateCinematic;

protected:
    bool IsMirrored() const override;
    void Bind(TimelineBindingTable& bindings) const override;
};

/// The timeline continues until the fight is left, so that the winner remains visible.
class VisualWorldStateOutro final : public VisualWorldStateCinematic {
public:
    using VisualWorldStateCinematic::VisualWorldStateCinematic;

protected:
    bool HoldsTimeline() const override { return true; }
    bool HidesOpponent() const override { return true; }
};

class VisualWorldStateCountdown final : public VisualWorldState {
public:
    using VisualWorldState::VisualWorldState;
    void OnEnter(const WorldStateContext& context) override;
};

class VisualWorldStateFight final : public VisualWorldState {
public:
    using VisualWorldState::VisualWorldState;
    void OnEnter(const WorldStateContext& context) override;
};

class VisualWorldStatePostFight final : public VisualWorldState {
public:
    using VisualWorldState::VisualWorldState;
};

}  // namespace fight
