#pragma once

#include "simulation/model/Records.h"

/// Components of game messages, tutorials and the generic state machine.
namespace simulation {

struct GameMessageComponent {
    AssetRef<GameMessage> MessageType;
    FIELDS(GameMessageComponent, MessageType)
};

struct TutorialListenerComponent {
    TutorialMessageType MessageType{};
    FIELDS(TutorialListenerComponent, MessageType)
};

/// The current state of a generic state machine, such as that of the world.
struct FSMComponent {
    int32_t State{};
    AssetRef<FSMStateMachine> StateMachine;
    EntityRef Owner;
    FIELDS(FSMComponent, State, StateMachine, Owner)
};

/// A state transition made in the current tick.
struct FSMTransitionTempComponent {
    int32_t FromState{};
    int32_t ToState{};
    FIELDS(FSMTransitionTempComponent, FromState, ToState)
};

}  // namespace simulation
