#pragma once

#include "fight/core/Frames.h"
#include "fight/timelines/TimelineBindings.h"
#include "fight/visuals/states/BehaviourStateMachine.h"

namespace fight {

class VisualFighter;
class VisualWorld;

/// What a state of the match is entered with.
struct WorldStateContext {
    std::string TimelineName;      ///< of a cinematic
    EntityRef Driver;              ///< whose cinematic it is
    EntityRef Attacker, Defender;  ///< of a wall that breaks
};

using VisualWorldState = BehaviourState<VisualWorld, WorldStateContext>;
using VisualWorldStateMachine = BehaviourStateMachine<VisualWorld, WorldStateContext>;

/// All of them.
std::span<const VisualWorldStateMachine::Factory> VisualWorldStates();

/// Plays a timeline of its driver, who stands where it wants him as long as it runs.
class VisualWorldStateCinematic : public VisualWorldState {
public:
    using VisualWorldState::VisualWorldState;
    void OnEnter(const WorldStateContext& context) override;
    void OnExit() override;

protected:
    const WorldStateContext& Context() const { return _context; }
    /// Null unless a fighter drives it.
    VisualFighter* MainFighter() const;
    VisualFighter* Opponent() const;

    virtual bool IsMirrored() const;
    /// Whether the state's timeline goes on when the state ends.
    virtual bool HoldsTimeline() const { return false; }
    virtual bool HidesOpponent() const { return false; }
    /// Names more than the driver.
    virtual void Bind(TimelineBindingTable&) const {}

private:
    WorldStateContext _context;
};

/// Of either team, and of the strongest special attack.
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

/// The winner stays until the fight is left.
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
