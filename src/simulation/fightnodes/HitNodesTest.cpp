/*
 * Feeds scripted hit sequences to both hit-counting systems and compares the trace of when each
 * node ends. A sequence is a string with one character per tick, and an expected trace such as "4
 * End" means that the End node ran in tick 4. The systems are called directly with hand-made
 * results, so no real attacks are needed.
 */
#include <gtest/gtest.h>

#include "simulation/fight/effects/HitEventEffectData.h"
#include "simulation/fightnodes/HitNodes.h"
#include "simulation/model/Signals.h"
#include "simulation/testing/ScriptTrace.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {
namespace {

// Only Strike has the light attack tag. Kick has no tags, which lets the filter test tell the two
// apart.
constexpr char kContent[] = R"([
    {"class": "HitEventEffectData", "path": "Strike", "Tags": {"Values": [
        "Lattix/DB/Strings/Tags/Tag_AttackType_Light"]}},
    {"class": "HitEventEffectData", "path": "Kick"}])";

/// Hits the script's owner once per tick, as given by a string: b is a blocked strike, h a strike
/// that hits, m a strike that misses, and H a kick that hits.
struct Sparring : TestFight {
    Sparring() : TestFight({}, kContent) {}

    // Runs the script for as many ticks as there are characters in hits.
    std::string Trace(const std::string& nodes, const char* start, std::string_view hits) {
        const ScriptCase script{nodes.c_str(), start, nodes.c_str(), static_cast<int>(hits.size()),
                                ""};
        return TraceScript(*this, script, Main(1), [&](int tick) {
            using enum HitResultFlags;
            // Ticks start at 1, string positions at 0.
            const char hit = hits[tick - 1];
            HitResult result{.Attacker = Main(2), .Defender = Main(1)};
            // A blocked strike gets both flags, as IsCounted expects. Both h and H end up as plain
            // Hit and differ only in their static data.
            result.Flags = hit == 'b' ? Hit | Blocked : hit == 'm' ? Missed : Hit;
            result.HitData.OriginalStaticData =
                F.FindAsset<HitEventEffectData>(hit == 'H' ? "Kick" : "Strike");
            WaitForXHitResultsSystem().OnHitResult(F, result, {});
            // The owner is the defender for the first system and the attacker for the second,
            // which counts hits landed by its target. Without the swap, the modifier case would
            // never reach its limit.
            std::swap(result.Attacker, result.Defender);
            VariableModifierHitsRemainingSystem().OnHitResult(F, result, {});
        });
    }
};

// Each case pairs a category and limit with the tick in which the last needed result arrives. An
// empty trace means that the node is still active after the last hit.
TEST(HitNodes, LastForANumberOfHits) {
    const std::string owner = ", 'Owner': {'class': 'GetEntityNode', 'Option': 'Owner'}}";
    // Builds a script that waits for hits against the owner; the cases only add the limit and the
    // category.
    const auto wait = [&owner](const std::string& settings) {
        return "{'Wait': {'class': 'WaitForXHitResultsAsDefenderStateNode',"
               "          'Defender': 'Owner.Output', 'OnEnd': ['End.In'], " +
               settings + "}" + owner;
    };
    const struct {
        std::string Nodes;
        const char* Start;
        const char* Hits;
        const char* Trace;
    } cases[] = {
        {wait("'NumResults': '2', 'HitType': 'Block'"), "Wait.Begin", "bhmbh", "4 End"},
        {wait("'NumResults': '2', 'HitType': 'Hit'"), "Wait.Begin", "bhmbh", "5 End"},
        {wait("'NumResults': '1', 'HitType': 'Miss'"), "Wait.Begin", "bhmbh", "3 End"},
        {wait("'NumResults': '3'"), "Wait.Begin", "bhmbh", "3 End"},
        {wait("'HitType': 'Hit'"), "Wait.Begin", "bhmbh", ""},
        {"{'Wait': {'class': 'WaitForXHitResultsStateNode', 'Attacker': 'Owner.Output',"
         "          'NumResults': '1', 'OnEnd': ['End.In']}" +
             owner,
         "Wait.Begin", "hhh", ""},
        {"{'Modify': {'class': 'ApplyVariableModifierStateNode', 'Target': 'Owner.Output',"
         "            'AdditiveModifier': '2', 'MaxHitCount': '2', 'OnEnd': ['End.In'],"
         "            'Variable': 'Lattix/DB/Strings/Variables/slide_distance'}" +
             owner,
         "Modify.Begin", "bhmbhh", "5 End"},
    };
    for (const auto& each : cases) {
        // A new fight for each case keeps nodes and counts from carrying over.
        Sparring sparring;
        EXPECT_EQ(sparring.Trace(each.Nodes, each.Start, each.Hits), each.Trace) << each.Nodes;
    }
}

// The filter reads the hit's tags from the arguments entity and checks for the light tag. In
// "hHHhH" the strikes are in ticks 1 and 4, so the wait ends in tick 4; if the kicks counted too,
// it would end in tick 2.
TEST(HitNodes, CountOnlyHitsThatMatchTheFilter) {
    Sparring sparring;
    const char* nodes =
        "{'Wait': {'class': 'WaitForXHitResultsAsDefenderStateNode', 'Defender': 'Owner.Output',"
        "          'Filter': 'IsLight.Output', 'NumResults': '2', 'OnEnd': ['End.In']},"
        " 'Owner': {'class': 'GetEntityNode', 'Option': 'Owner'},"
        " 'Args': {'class': 'GetEntityNode', 'Option': 'Args'},"
        " 'Tags': {'class': 'GetVariableNode', 'Entity': 'Args.Output',"
        "          'VariableName': 'Lattix/DB/Strings/Arguments/ARG_OnHit_Tags'},"
        " 'Light': {'class': 'ConstantNode', 'Value': {'VariableType': 'ArrayPtr', 'ArrayValue': ["
        "           {'VariableType': 'Asset_Ref',"
        "            'AssetRefValue': 'Lattix/DB/Strings/Tags/Tag_AttackType_Light'}]}},"
        " 'IsLight': {'class': 'ArrayOperationsNode', 'Operation': 'ContainsAny',"
        "             'A': 'Tags.Output', 'B': 'Light.Output'}}";
    EXPECT_EQ(sparring.Trace(nodes, "Wait.Begin", "hHHhH"), "4 End");
}

}  // namespace
}  // namespace simulation
