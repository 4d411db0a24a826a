#pragma once

#include "simulation/fight/fighters/WorldStateMachine.h"

/// The phases of a match. All times are in seconds.
namespace simulation {

template <class T>
class WorldState : public FSMStateBase<T> {
public:
    WorldStateType StateType{};
    bool IsIdleState = false;
    FIELDS_DERIVED(WorldState, FSMStateBase<T>, StateType, IsIdleState)

    int32_t State() const override { return static_cast<int32_t>(StateType); }
    bool IsIdle() const override { return IsIdleState; }
};

/// Waits until all players have finished loading.
class WorldStateWaitForPlayers : public WorldState<WorldStateWaitForPlayersContextComponent> {
public:
    FP WaitTime = FP::FromRaw(0x199A);  // 0.1
    OBJECT_FIELDS(WorldStateWaitForPlayers, WorldState<WorldStateWaitForPlayersContextComponent>,
                  WaitTime)

protected:
    bool OnUpdate(Frame& f, FSMComponent& fsm,
                  WorldStateWaitForPlayersContextComponent& context) const override;
};

enum class WorldStateCinematicDriverType : int32_t { LeftMain, RightMain, WinnerMain, Environment };
ENUM_NAMES(WorldStateCinematicDriverType, LeftMain, RightMain, WinnerMain, Environment)

/// Lasts until an ability of the fighter who drives it ends, or until it is skipped.
class WorldStateCinematic : public WorldState<WorldStateCinematicContextComponent> {
public:
    std::string TimelineName;  // the animation state whose ability is the cinematic
    WorldStateType NextState{};
    WorldStateType OverrideSkipState{};
    WorldStateCinematicDriverType DriverType{};
    OBJECT_FIELDS(WorldStateCinematic, WorldState<WorldStateCinematicContextComponent>,
                  TimelineName, NextState, OverrideSkipState, DriverType)

protected:
    void OnEnter(Frame& f, FSMComponent& fsm,
                 WorldStateCinematicContextComponent& context) const override;
    void OnExit(Frame& f, FSMComponent& fsm,
                WorldStateCinematicContextComponent& context) const override;
    bool OnUpdate(Frame& f, FSMComponent& fsm,
                  WorldStateCinematicContextComponent& context) const override;

private:
    void Start(Frame& f, EntityRef world, WorldStateCinematicContextComponent& context) const;
};

/// Shows the winner.
class WorldStateOutro : public WorldStateCinematic {
public:
    OBJECT_FIELDS(WorldStateOutro, WorldStateCinematic)

protected:
    void OnEnter(Frame& f, FSMComponent& fsm,
                 WorldStateCinematicContextComponent& context) const override;
};

class WorldStateWallBreak : public WorldStateCinematic {
public:
    OBJECT_FIELDS(WorldStateWallBreak, WorldStateCinematic)
};

/// Presents both teams; then the benched fighters leave.
class WorldStateCountdown : public WorldState<WorldStateCountdownContextComponent> {
public:
    FP CountdownTime;
    FP BenchedHeroTagOutDelay;
    FPVector3 BenchedStartingPositionOffset{-1, 0, FP::FromRaw(0x599A)};
    OBJECT_FIELDS(WorldStateCountdown, WorldState<WorldStateCountdownContextComponent>,
                  CountdownTime, BenchedHeroTagOutDelay, BenchedStartingPositionOffset)

    /// Returns false if the benched fighter doesn't exist or has no health left.
    static bool ShouldShowBenchCharacter(Frame& f, EntityRef team);

protected:
    void OnEnter(Frame& f, FSMComponent& fsm,
                 WorldStateCountdownContextComponent& context) const override;
    bool OnUpdate(Frame& f, FSMComponent& fsm,
                  WorldStateCountdownContextComponent& context) const override;
};

class WorldStateFight : public WorldState<WorldStateContextComponent> {
public:
    OBJECT_FIELDS(WorldStateFight, WorldState<WorldStateContextComponent>)

protected:
    void OnEnter(Frame& f, FSMComponent& fsm, WorldStateContextComponent& context) const override;
    bool OnUpdate(Frame&, FSMComponent&, WorldStateContextComponent&) const override {
        return true;
    }
};

/// Waits until the dead fighter lies still. If the team has a partner left, the partner then tags
/// in.
class WorldStateKO : public WorldState<WorldStateKOContextComponent> {
public:
    FP KOWaitTime = 0.75_fp;
    FP DoubleKOSeperationDistance = 3;
    FP FallbackKOMaxTime = 10;
    OBJECT_FIELDS(WorldStateKO, WorldState<WorldStateKOContextComponent>, KOWaitTime,
                  DoubleKOSeperationDistance, FallbackKOMaxTime)

protected:
    void OnEnter(Frame& f, FSMComponent& fsm, WorldStateKOContextComponent& context) const override;
    bool OnUpdate(Frame& f, FSMComponent& fsm,
                  WorldStateKOContextComponent& context) const override;

private:
    /// Moves the main fighters apart after both have died.
    void Separate(Frame& f, EntityRef fighter, EntityRef other) const;
};

/// The time limit was reached. In PvP, the team with more health left wins; otherwise the second
/// team does.
class WorldStateTimeOver : public WorldState<WorldStateTimeOverContextComponent> {
public:
    FP WaitTime = 3;
    OBJECT_FIELDS(WorldStateTimeOver, WorldState<WorldStateTimeOverContextComponent>, WaitTime)

protected:
    void OnEnter(Frame& f, FSMComponent& fsm,
                 WorldStateTimeOverContextComponent& context) const override;
    bool OnUpdate(Frame& f, FSMComponent& fsm,
                  WorldStateTimeOverContextComponent& context) const override;
};

/// The end of the match. The simulation waits to be shut down.
class WorldStatePostFight : public WorldState<WorldStateContextComponent> {
public:
    OBJECT_FIELDS(WorldStatePostFight, WorldState<WorldStateContextComponent>)

protected:
    void OnEnter(Frame& f, FSMComponent& fsm, WorldStateContextComponent& context) const override;
    bool OnUpdate(Frame&, FSMComponent&, WorldStateContextComponent&) const override {
        return true;
    }
};

}  // namespace simulation
