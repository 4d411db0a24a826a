#pragma once

#include "simulation/fight/fighters/WorldStateMachine.h"

/// The states of a match. Times are in seconds.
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

/// Until everybody has loaded.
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

/// Lasts as long as an ability of the fighter who drives it, or until it is skipped.
class WorldStateCinematic : public WorldState<WorldStateCinematicContextComponent> {
public:
    std::string TimelineName;  // the animation whose ability is the cinematic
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

/// The winner's moment.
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

/// The teams show themselves; then the bench fighters leave.
class WorldStateCountdown : public WorldState<WorldStateCountdownContextComponent> {
public:
    FP CountdownTime;
    FP BenchedHeroTagOutDelay;
    FPVector3 BenchedStartingPositionOffset{-1, 0, FP::FromRaw(0x599A)};
    OBJECT_FIELDS(WorldStateCountdown, WorldState<WorldStateCountdownContextComponent>,
                  CountdownTime, BenchedHeroTagOutDelay, BenchedStartingPositionOffset)

    /// A dead one isn't shown.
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

/// Until the dead fighter lies still. If its team isn't dead, the partner takes its place.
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
    /// Both main fighters died.
    void Separate(Frame& f, EntityRef fighter, EntityRef other) const;
};

/// The time is up; whoever has more health left wins.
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

/// The end; the simulation only waits to be shut down.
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
