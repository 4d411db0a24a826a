/*
 * Tests timelines at two levels. The first test calls TimelineSystem directly and records the tick
 * in which the timeline's entity disappears. The second plays timelines from script nodes and
 * compares which nodes ran in which tick.
 */
#include "simulation/scripts/runtime/TimelineSystem.h"

#include <gtest/gtest.h>

#include "simulation/model/FighterComponents.h"
#include "simulation/testing/ScriptTrace.h"

namespace simulation {
namespace {

TEST(TimelineSystem, ATimelineEndsAfterItsDurationOrWithItsSourceOrTarget) {
    // With a duration of 3/60, time must exceed it, which happens in tick 4. Two frozen ticks add
    // no time and move that to tick 6. In manual mode Update adds no time, so the same duration
    // never passes.
    const struct {
        const char* Case;
        TimelineOptions Options;
        int Freeze = 0;  // how many ticks the source is frozen
        int EndsIn;      // the tick, or 0 if it keeps playing
        bool LosesTarget = false;
    } cases[] = {
        {"until stopped", {}, 0, 0},
        {"until its duration has passed", {.Duration = 3_fp / 60}, 0, 4},
        {"paused while its source is frozen", {.Duration = 3_fp / 60}, 2, 6},
        {"set from outside", {.Duration = 3_fp / 60, .ManualUpdateMode = true}, 0, 0},
        {"without a target", {}, 0, 2, true},
    };
    for (const auto& each : cases) {
        TestSimulation simulation;
        Frame& f = simulation.F;
        const EntityRef source = f.Create();
        const EntityRef target = f.Create();
        const EntityRef timeline = TimelineSystem::PlayTimeline(
            f, source, target, TimelineEventConstants::vfx_ambient, each.Options);
        int end = 0;
        // An `end` of 0 means that the timeline survived all ten ticks.
        for (int tick = 1; tick <= 10; ++tick) {
            // The freeze is added again in each frozen tick and removed by hand afterwards, so
            // `Freeze` decides its length and not the duration of 9.
            if (tick <= each.Freeze) f.Add<FreezeComponent>(source).FreezeDuration = 9;
            if (tick == each.Freeze + 1) f.Remove<FreezeComponent>(source);
            // Destroyed before the tick runs, so the update of tick 2 already misses the target.
            if (tick == 2 && each.LosesTarget) f.Destroy(target);
            simulation.Run();
            if (!f.Exists(timeline) && !end) end = tick;
        }
        EXPECT_EQ(end, each.EndsIn) << each.Case;
    }
}

TEST(TimelineSystem, ScriptsCanPlayTimelines) {
    TestSimulation simulation({}, "Lattix/DB/Configs/FESimulationConfig");
    // A node called 'Never' must stay out of the expected trace. In the second case the script
    // sets the time itself, so OnEnd isn't reached although 0.05 seconds, or three ticks of 1/60,
    // pass within the six ticks. In the last case the node without a TimelineEvent is entered but
    // doesn't continue with its `Out`.
    const ScriptCase cases[] = {
        {"until it ends", "Play.Begin",
         "{'Play': {'class': 'PlayTimelineStateNode', 'Target': 'World.Output',"
         "          'Duration': '0.05', 'OnEnd': ['End.In'],"
         "          'TimelineEvent': 'Lattix/DB/Strings/TimelineEvents/on_start'},"
         " 'World': {'class': 'GetEntityNode', 'Option': 'World'}}",
         6, "5 End"},
        {"at a time that the script sets", "Play.Begin",
         "{'Play': {'class': 'PlayTimelineStateNode', 'Target': 'World.Output',"
         "          'Duration': '0.05', 'NormalizedTime': '0.5', 'OnEnd': ['Never.In'],"
         "          'TimelineEvent': 'Lattix/DB/Strings/TimelineEvents/on_start'},"
         " 'World': {'class': 'GetEntityNode', 'Option': 'World'}}",
         6, ""},
        {"once", "Play.In",
         "{'Play': {'class': 'PlayTimelineActionNode', 'Out': ['Unnamed.In'],"
         "          'TimelineEvent': 'Lattix/DB/Strings/TimelineEvents/on_start'},"
         " 'Unnamed': {'class': 'PlayTimelineActionNode', 'Out': ['Never.In']}}",
         1, "1 Play, 1 Unnamed"},
    };
    EXPECT_EQ(CheckScripts(simulation, cases), "");
    // No timeline may be left over, not even the one from the second case, which never reached its
    // end.
    EXPECT_EQ(simulation.F.Count<ActiveTimelineComponent>(), 0);
}

}  // namespace
}  // namespace simulation
