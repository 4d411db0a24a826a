/*
 * Tests the generic state machine with states that write each enter and exit to a shared log,
 * together with the switch in progress. The expected strings therefore check the order of the
 * calls and the contents of the transition component at once. The fixture builds a machine of
 * three states and one entity whose state is still 0, and the tests drive it by explicit switches
 * and updates.
 */
#include "simulation/fight/fighters/FSMStateMachine.h"

#include <gtest/gtest.h>

#include "simulation/model/MatchComponents.h"
#include "simulation/tables/Components.h"
#include "simulation/testing/TestSimulation.h"

namespace simulation {
namespace {

// Shared by all state instances, so the fixture clears it before each test.
std::string log;

/// Logs the calls it receives and the state switch in progress.
template <class T>
class LoggedState : public FSMStateBase<T> {
public:
    int32_t Id = 0;
    OBJECT_FIELDS(LoggedState, FSMStateBase<T>, Id)
    int32_t State() const override { return Id; }
    // This makes both 1 and 2 idle, which exercises the rule that the first registered idle state
    // is used.
    bool IsIdle() const override { return Id < 3; }

protected:
    void OnEnter(Frame& f, FSMComponent& fsm, T&) const override { Write(f, fsm, "+"); }
    void OnExit(Frame& f, FSMComponent& fsm, T&) const override { Write(f, fsm, "-"); }

private:
    void Write(Frame& f, FSMComponent& fsm, const char* what) const {
        // Reading the component here also requires it to be present during both enter and exit.
        const auto& transition = f.Get<FSMTransitionTempComponent>(fsm.Owner);
        log += what + std::to_string(Id) + "(" + std::to_string(transition.FromState) + ">" +
               std::to_string(transition.ToState) + ") ";
    }
};
using Timed = WorldStateTimeOverContextComponent;
using Plain = WorldStateContextComponent;

class TestMachine : public FSMStateMachine {
public:
    OBJECT_FIELDS(TestMachine, FSMStateMachine)
    void SwitchToIdleState(Frame& f, EntityRef entity) const override {
        SwitchState(f, entity, IdleState()->State(), Plain());
    }
};

class FSMTest : public testing::Test {
protected:
    FSMTest() {
        log.clear();
        auto machine = std::make_unique<TestMachine>();
        // State 3 has another data type than the idle states, so tests can see the data component
        // come and go and can pass data of the wrong type.
        machine->States = {AddState<Plain>(1), AddState<Plain>(2), AddState<Timed>(3)};
        Machine = &F.Context().Assets.Add(std::move(machine), "Machine");
        F.Set(_entity, FSMComponent{.StateMachine = Machine, .Owner = _entity});
    }
    template <class T>
    AssetRef<FSMState> AddState(int32_t id) {
        auto state = std::make_unique<LoggedState<T>>();
        state->Id = id;
        return &F.Context().Assets.Add(std::move(state), "State" + std::to_string(id));
    }
    void Update() { Machine->DoUpdate(F, _entity, F.Get<FSMComponent>(_entity)); }

    TestSimulation _simulation;
    // The order of these members matters: the frame comes from the simulation, and the entity is
    // created from the frame before the constructor's body uses it.
    Frame& F = _simulation.F;
    const TestMachine* Machine;
    EntityRef _entity = F.Create();
};

TEST_F(FSMTest, GoesThroughItsStates) {
    Update();
    EXPECT_EQ(log, "+1(0>1) ") << "the first of two idle states";
    Machine->SwitchState(F, _entity, 3, Timed{.Time = 7});
    EXPECT_EQ(F.Get<Timed>(_entity).Time, 7);
    // Switching to the current state is a full switch: it exits and enters again, which gives
    // "-3(3>3) +3(3>3)" and replaces the data.
    Machine->SwitchState(F, _entity, 3, Timed{.Time = 8});
    EXPECT_EQ(F.Get<Timed>(_entity).Time, 8);
    // `LoggedState` doesn't override `OnUpdate`, whose default returns false, so one update ends
    // state 3 and leads back to idle state 1.
    Update();
    EXPECT_EQ(log, "+1(0>1) -1(1>3) +3(1>3) -3(3>3) +3(3>3) -3(3>1) +1(3>1) ");
    EXPECT_FALSE(F.Has<FSMTransitionTempComponent>(_entity));
    EXPECT_FALSE(F.Has<Timed>(_entity));
}

TEST_F(FSMTest, RejectsSwitchesToUnknownStates) {
    Machine->SwitchState(F, _entity, 3, Timed{.Time = 7});
    // No state has the ID 4. State 1 in the next line exists, but its data is `Plain`, so the cast
    // to a `Timed` state fails. Neither call may touch the current state or its data.
    Machine->SwitchState(F, _entity, 4, Timed());
    Machine->SwitchState(F, _entity, 1, Timed());
    EXPECT_EQ(log, "+3(0>3) ");
    EXPECT_EQ(F.Get<FSMComponent>(_entity).State, 3);
    EXPECT_EQ(F.Get<Timed>(_entity).Time, 7);
}

}  // namespace
}  // namespace simulation
