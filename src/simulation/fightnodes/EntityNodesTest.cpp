/*
 * Runs small scripts in a test fight and checks what the entity and hit nodes do to it. Aviary
 * wraps a node description into a full script, starts it at the given port for the first main
 * fighter and calls back while the ticks run. The entity tests use that callback to move birds or
 * to note positions, counts or pets, and compare the notes with an expected sequence. The hit test
 * compares the opponent's health before and after instead.
 */
#include <gtest/gtest.h>

#include "simulation/fight/effects/HitEventEffectData.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/model/HitComponents.h"
#include "simulation/model/ScriptComponents.h"
#include "simulation/testing/ScriptTrace.h"
#include "simulation/variables/VariableArray.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {
namespace {

// Crow is spawned directly, while Owl is reached through the name Bird in Birds. Peck isn't a pet
// name, which the spawn test uses for its failing case.
constexpr char kContent[] = R"([
    {"class": "EntityPrototype", "path": "Crow", "Components": {"Transform3D": {}}},
    {"class": "EntityPrototype", "path": "Owl", "Components": {"Transform3D": {}}},
    {"class": "PetName", "path": "Bird"},
    {"class": "PetOwnerInfo", "path": "Birds", "Pets": [{"Name": "Bird", "Pet": "Owl"}]},
    {"class": "HitEventEffectData", "path": "Peck"}])";

// Starts with a comma and ends with the script's outer brace, so it must follow at least one node.
const std::string kEntities =
    ", 'Owner': {'class': 'GetEntityNode'},"
    " 'Ahead': {'class': 'ComposeVectorNode', 'X': '0', 'Y': '0', 'Z': '6'},"
    " 'Zero': {'class': 'ComposeVectorNode', 'X': '0', 'Y': '0', 'Z': '0'},"
    " 'Six': {'class': 'ComposeVectorNode', 'X': '6', 'Y': '0', 'Z': '0'}}";

struct Aviary : TestFight {
    Aviary() : TestFight({}, kContent) {}

    std::string Use(const std::string& node, const char* port, int ticks,
                    const std::function<void(int)>& duringTick) {
        // The caller leaves the node X open. A test can close it and add more nodes, as long as it
        // leaves the last one open for the brace added here.
        const std::string nodes = "{'X': {" + node + "}" + kEntities;
        return TraceScript(*this, {"", port, nodes.c_str(), ticks}, Main(1), duringTick);
    }
    EntityRef AddBird(FP x) {
        const EntityRef bird = F.Create();
        F.Set(bird, Transform3D{{x, 0, 0}, {}});
        // FindTargetsStateNode looks only at active entities, so a bird without this would not be
        // found.
        F.Add<IsActiveComponent>(bird);
        return bird;
    }
};

TEST(EntityNodes, MoveToAPositionInATimeOrAtASpeed) {
    // At 60 ticks a second, a speed of 120 gives steps of 2. With the Duration, the way from 0 to
    // 6 takes four steps of about 1.5, shown rounded. Without either, one step covers it all.
    const struct {
        const char* Settings;
        const char* Way;  // the position after each tick
        const char* Trace;
    } cases[] = {
        {"'Duration': '0.1'", "1 0 1 3 4 6 6 6 6", "6 Near"},
        {"'Speed': '120'", "1 0 2 4 6 6 6 6 6", "5 Near"},
        {"'Speed': '120', 'RemainActiveWhenFinished': true", "1 0 2 4 6 6 6 6 6", ""},
        {"'RemainActiveWhenFinished': false", "1 0 6 6 6 6 6 6 6", "3 Near"},
    };
    for (const auto& each : cases) {
        Aviary f;
        const EntityRef bird = f.Main(2);
        // The script finds the moved fighter through this variable, which the node Bird reads from
        // the owner.
        Variables(f.F).SetVariable(f.F, f.Main(1), VariableConstants::Attacker, bird);
        for (const auto variable :
             {VariableConstants::disable_char_collision, VariableConstants::disable_char_leash}) {
            Variables(f.F).SetVariable(f.F, bird, variable, true);
        }
        std::string way;
        const std::string trace = f.Use(
            "'class': 'MoveEntityNode', 'MoveEntity': 'Bird.Output', 'StartLocation': "
            "'Zero.Output',"
            " 'TargetLocation': 'Six.Output', 'Padding': '0.1', 'OnFinished': ['Near.In'], " +
                std::string(each.Settings) +
                "}, 'Bird': {'class': 'GetVariableNode', 'Entity': 'Owner.Output',"
                "            'VariableName': 'Lattix/DB/Strings/Variables/Attacker'",
            "X.Begin", 9, [&](int) {
                // The first entry is where the fighter stands before the move to StartLocation
                // shows.
                way += (way.empty() ? "" : " ") +
                       std::to_string(RoundToInt(f.F.Get<Transform3D>(bird).Position.X));
            });
        EXPECT_EQ(way, each.Way) << each.Settings;
        EXPECT_EQ(trace, each.Trace) << each.Settings;
    }
}

// One bird is always in range, one leaves in tick 3, and one arrives in tick 4.
TEST(EntityNodes, FindEntitiesInRange) {
    // The search is centred at 101 with radius 3, so the birds at 100 and 102 are in range. With
    // the delay, the bird that left is dropped by the fourth scan it fails, in tick 7. With the
    // Medium period, the arrival shows in tick 7 instead of tick 5.
    const struct {
        const char* Settings;
        const char* Counts;  // after each tick
    } cases[] = {
        {"'Filter': 'true'", "2 2 2 2 3 3 3 3 3"},
        {"'Filter': 'true', 'AllowTargetsToBeRemoved': true", "2 2 2 1 2 2 2 2 2"},
        {"'Filter': 'true', 'AllowTargetsToBeRemoved': true, 'DelayBeforeRemoval': 0.06",
         "2 2 2 2 3 3 2 2 2"},
        {"'Filter': 'true', 'UpdatePeriod': 'Medium'", "2 2 2 2 2 2 3 3 3"},
        {"'Filter': 'false'", "0 0 0 0 0 0 0 0 0"},
    };
    for (const auto& each : cases) {
        Aviary f;
        f.AddBird(100);
        const EntityRef leaving = f.AddBird(102);
        const EntityRef coming = f.AddBird(200);
        std::string counts;
        // The result lies in a variable of the script entity, while the callback reads the
        // fighter's. Keep therefore copies it to the owner, and Fork starts the search before the
        // copying.
        f.Use(
            "'class': 'FindTargetsStateNode', 'Position': 'Place.Output', 'Radius': '3',"
            " 'OutVariable': 'Lattix/DB/Strings/Variables/tags', " +
                std::string(each.Settings) +
                "}, 'Place': {'class': 'ComposeVectorNode', 'X': '101', 'Y': '0', 'Z': '0'},"
                " 'Keep': {'class': 'SetVariableNode', 'Entity': 'Owner.Output',"
                "          'Value': 'Found.Output',"
                "          'VariableName': 'Lattix/DB/Strings/Variables/tags'},"
                " 'Found': {'class': 'GetVariableNode', 'Entity': 'Script.Output',"
                "           'VariableName': 'Lattix/DB/Strings/Variables/tags'},"
                " 'Script': {'class': 'GetEntityNode', 'Option': 'Script'},"
                " 'Often': {'class': 'TickingStateNode', 'PeriodFrames': '1',"
                "           'OnTick': ['Keep.In']},"
                " 'Fork': {'class': 'ForEachActionNode', 'Out': ['X.Begin', 'Often.Begin']",
            "Fork.In", 9, [&](int tick) {
                // The count read below still comes from the scan before this move; the next tick
                // is the first to show it.
                if (tick == 3) f.F.Get<Transform3D>(leaving).Position.X = 300;
                if (tick == 4) f.F.Get<Transform3D>(coming).Position.X = 101;
                const auto found =
                    Variables(f.F).GetVariable(f.F, f.Main(1), VariableConstants::tags);
                counts += (counts.empty() ? "" : " ") +
                          std::to_string(VariableArray::Resolve(f.F, found.GetPointer()).Count());
            });
        EXPECT_EQ(counts, each.Counts) << each.Settings;
    }
}

TEST(EntityNodes, SpawnAndDestroyPets) {
    Aviary f;
    // The name Bird is looked up through this component, which leads to Owl.
    f.F.Set(f.Main(1), PetOwnerComponent{AssetRef<PetOwnerInfo>(f.Content.Assets.IdOf("Birds"))});
    const auto spawn = [&](const char* settings) {
        std::string pets;
        f.Use(
            "'class': 'SpawnEntityActionNode', 'SpawnPosition': 'Six.Output',"
            " 'Owner': 'Owner.Output', 'Out': ['Go.In'],"
            " 'OutEntity': 'Lattix/DB/Strings/Variables/Attacker', " +
                std::string(settings) +
                "}, 'Go': {'class': 'DestroyEntityNode', 'Entity': 'Pet.Output'},"
                " 'Pet': {'class': 'GetVariableNode', 'Entity': 'Script.Output',"
                "         'VariableName': 'Lattix/DB/Strings/Variables/Attacker'},"
                " 'Script': {'class': 'GetEntityNode', 'Option': 'Script'",
            "X.In", 2, [&](int) {
                // Notes the X of each pet and then a bar for the tick. "6 | | " is a pet at 6 in
                // the first tick that is gone in the second, after DestroyEntityNode marked it.
                for (auto [entity, pet, transform] : f.F.Filter<PetComponent, Transform3D>()) {
                    pets += transform.Position.X.ToString() + " ";
                }
                pets += "| ";
            });
        return pets;
    };
    EXPECT_EQ(spawn("'EntityPrototype': 'Crow'"), "6 | | ");
    EXPECT_EQ(spawn("'EntityName': 'Bird'"), "6 | | ");
    // No pet has this name and no prototype is given, so nothing spawns.
    EXPECT_EQ(spawn("'EntityName': 'Peck'"), "| | ");
}

TEST(HitEffectNodes, CauseHitsWithoutAnAttack) {
    // A Range of 0.1 falls short of the opponent and 5 reaches it. The projectile has to fly
    // first, so it gets 40 ticks instead of 2.
    const struct {
        const char* Node;
        int Ticks;
        int Loss;
    } cases[] = {
        {"'class': 'TriggerHitEffectNode'", 2, 70},
        {"'class': 'TriggerHitEffectNode', 'Range': '0.1'", 2, 0},
        {"'class': 'TriggerHitEffectNode', 'Range': '5'", 2, 70},
        {"'class': 'SpawnProjectileNode', 'Range': '0.5', 'Speed': 'Ahead.Output',"
         " 'Projectile': 'Crow'",
         40, 70},
    };
    for (const auto& each : cases) {
        Aviary f;
        const auto health = [&f] {
            return Variables(f.F).GetFloat(f.F, f.Main(2), VariableConstants::hp);
        };
        const FP before = health();
        f.Use("'StaticData': 'Peck', 'Instigator': 'Owner.Output', 'Damage': '70', " +
                  std::string(each.Node),
              "X.In", each.Ticks, {});
        EXPECT_EQ(RoundToInt(before - health()), each.Loss) << each.Node;
    }
}

}  // namespace
}  // namespace simulation
