/*
 * Plays small scripts in a test simulation, sends messages from a callback that runs in each tick,
 * and compares the trace of the nodes that ran with the expected one. The first test puts
 * listeners with different scopes and receiver types into a script on a pet, then sends to the
 * owner and to the pet. The second checks that a listener inside a subgraph falls silent when the
 * subgraph ends.
 */
#include <gtest/gtest.h>

#include "simulation/model/FighterComponents.h"
#include "simulation/scripts/commands/GameMessageCommandBuilder.h"
#include "simulation/scripts/messages/GameMessageService.h"
#include "simulation/testing/ScriptTrace.h"

namespace simulation {
namespace {

using namespace GameMessageConstants;

// Builds the definition of a listener called `name`. The node it leads to, such as ToPet, has no
// definition of its own, but its entry in the trace shows that the condition let the flow through.
std::string Listener(const std::string& name, const std::string& settings) {
    return "'" + name + "': {'class': 'OnGameMessageNode', " + settings +
           ", 'GameMessageType': 'Lattix/DB/GameMessages/OnFTEEvent',"
           " 'ArgumentToVariableMappings': [{"
           "     'Argument': 'Lattix/DB/Strings/Arguments/ARG_OnFTEEvent_Context',"
           "     'Variable': 'Lattix/DB/Strings/Variables/EntityDistance'}],"
           " 'Condition': 'Context.Output', 'Out': ['To" +
           name + ".In']}";
}

// The condition of each listener reads the value that was copied from the message. All listeners
// must be able to read it, even those of the pet itself, which come last.
TEST(GameMessages, ReachListenersOfTheEntityAndOfItsPets) {
    TestSimulation simulation({}, "Lattix/DB/Configs/FESimulationConfig");
    Frame& f = simulation.F;
    const EntityRef owner = f.Create();
    const EntityRef pet = f.Create();
    f.Add<PetComponent>(pet).Owner = owner;
    const std::string nodes =
        "{" + Listener("Pet", "'Scope': 'Owner', 'ReceiverType': 'ThisEntityOnly'") + "," +
        Listener("Both", "'Scope': 'PetOwner', 'ReceiverType': 'IncludePets'") + "," +
        Listener("OfPets", "'Scope': 'PetOwner', 'ReceiverType': 'PetsOnly'") + "," +
        Listener("Self", "'Scope': 'PetOwner', 'ReceiverType': 'ThisEntityOnly'") +
        ", 'Context': {'class': 'GetVariableNode', 'Entity': 'Script.Output',"
        "              'VariableName': 'Lattix/DB/Strings/Variables/EntityDistance'},"
        " 'Script': {'class': 'GetEntityNode', 'Option': 'Script'}}";
    // In tick 2 the scope is the owner, so Both and Self react while OfPets and Pet don't. In tick
    // 3 it is the pet, which reaches Both, OfPets and Pet but not Self. In tick 4 the value 0
    // makes the condition false: the same listeners are traced, but not their To nodes.
    const std::string trace =
        TraceScript(simulation, {"", "Begin.In", nodes.c_str(), 5}, pet, [&](int tick) {
            if (tick == 2)
                GameMessages(f).Send(f, owner, OnFTEEvent, {{ARG_OnFTEEvent_Context, FP(1)}});
            if (tick == 3)
                GameMessages(f).Send(f, pet, OnFTEEvent, {{ARG_OnFTEEvent_Context, FP(1)}});
            if (tick == 4)
                GameMessages(f).Send(f, pet, OnFTEEvent, {{ARG_OnFTEEvent_Context, FP(0)}});
        });
    EXPECT_EQ(trace,
              "1 Begin, 2 Both, 2 ToBoth, 2 Self, 2 ToSelf, 3 Both, 3 ToBoth, 3 OfPets, "
              "3 ToOfPets, 3 Pet, 3 ToPet, 4 Both, 4 OfPets, 4 Pet");
}

TEST(GameMessages, ReachAStateNodeOnlyWhileItIsActive) {
    TestSimulation simulation({}, "Lattix/DB/Configs/FESimulationConfig");
    Frame& f = simulation.F;
    const ScriptCase script{
        "", "Wait.Begin",
        "{'Wait': {'class': 'WaitForFramesNode', 'WaitDurationInFrames': '2',"
        "          'Subgraph': ['Hear.Begin']},"
        " 'Hear': {'class': 'GameMessageStateNode', 'Scope': 'World', 'Out': ['Heard.In'],"
        "          'GameMessageType': 'Lattix/DB/GameMessages/OnScreenChange'}}",
        5};
    // The callback ignores the tick, so a message goes out in every one. Wait begins in tick 1 and
    // ends two frames later, so in tick 3 Hear is no longer there to receive it.
    const std::string trace = TraceScript(simulation, script, simulation.World(), [&](int) {
        GameMessageCommandBuilder(OnScreenChange)
            .AddArg(ARG_OnScreenChange_ScreenID, FP(3))
            .Build()
            ->Execute(f);
    });
    EXPECT_EQ(trace, "1 Hear, 1 Heard, 2 Hear, 2 Heard");
}

}  // namespace
}  // namespace simulation
