/*
 * Runs whole updates of `CollisionSystem` on a small fight and compares the x positions that
 * result. `Line` puts entities at a start position, gives them a desired one and reads back where
 * they ended. The cases cover the gap and the leash between fighters, separation at a wall, and
 * projectiles that meet.
 */
#include <gtest/gtest.h>

#include "simulation/fight/fighters/GameplayTuning.h"
#include "simulation/fight/movement/CollisionSystem.h"
#include "simulation/fight/movement/MapService.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/testing/TestSimulation.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {
namespace {

/// The main fighters on a line. Their bodies are 0.8 wide.
struct Line : TestFight {
    /// Moves both fighters from one position towards another, and returns the positions that they
    /// reach.
    std::string Move(FP from1, FP to1, FP from2, FP to2) {
        Place(Main(1), from1, to1);
        Place(Main(2), from2, to2);
        CollisionSystem().Update(F);
        return PlaceOf(Main(1)) + " " + PlaceOf(Main(2));
    }
    void Place(EntityRef entity, FP from, FP to) {
        F.Get<Transform3D>(entity).Position = {from, 0, 0};
        // An update removes this component again, so it has to be set anew before each one.
        F.Set(entity, MovementTempComponent{.DesiredPosition = {to, 0, 0}});
    }
    std::string PlaceOf(EntityRef entity) const {
        char text[20];
        // Two decimals hide the small rounding differences of fixed-point numbers.
        std::snprintf(text, sizeof(text), "%.2f", F.Get<Transform3D>(entity).Position.X.ToDouble());
        return text;
    }
};

TEST(CollisionSystem, LimitsTheDistanceBetweenFighters) {
    Line line;
    EXPECT_EQ(line.Move(-1, -0.9_fp, 1, 0.9_fp), "-0.90 0.90");
    // Both want the same place, so 0.8 is missing between them, and equal movements share it
    // equally.
    EXPECT_EQ(line.Move(-1, 0, 1, 0), "-0.40 0.40") << "both fighters are pushed back";
    // The second fighter stands still, so the first one gives back the full 0.8.
    EXPECT_EQ(line.Move(-1, 1, 1, 1), "0.20 1.00") << "only the fighter who moved is pushed back";
    EXPECT_EQ(line.Move(0, 0, 0.8_fp, 0.8_fp), "0.00 0.80");

    // The leash runs between the edges of the bodies, so the distance between the centres is
    // longer by two radii of 0.4.
    const FP length = GameplayTuning::Get(line.F).MaxDistanceBetweenPlayers + 0.8_fp;
    const std::string kept = line.Move(0, 0, length, length + 1);
    char expected[40];
    std::snprintf(expected, sizeof(expected), "0.00 %.2f", length.ToDouble());
    EXPECT_EQ(kept, expected) << "a retreating fighter stops at the maximum distance";

    // The variable stays set for this fight, so this case has to come last.
    Variables(line.F).SetVariable(line.F, line.Main(1), VariableConstants::disable_char_collision,
                                  true);
    EXPECT_EQ(line.Move(-1, 1, 1, 1), "1.00 1.00") << "without collisions, fighters may overlap";
}

TEST(CollisionSystem, SeparatesOverlappingFightersEvenAtAWall) {
    Line line;
    const FP wall = MapService::GetMapData(line.F).Bounds.Min().X + 0.4_fp;
    const FP step = line.F.DeltaTime() * GameplayTuning::Get(line.F).MaxSeparationSpeed;
    // Neither fighter moves, so only the gradual separation can change the overlap of 0.4.
    line.Move(wall, wall, wall + 0.4_fp, wall + 0.4_fp);
    const auto at = [&](int team) { return line.F.Get<Transform3D>(line.Main(team)).Position.X; };
    EXPECT_EQ(at(1), wall);
    // The wall holds the first fighter, so the second one moves the whole step instead of half,
    // but never more than the overlap.
    EXPECT_NEAR((at(2) - wall).ToDouble(), 0.4 + std::min(step.ToDouble(), 0.4), 0.001);
}

TEST(CollisionSystem, CollidingProjectilesDestroyEachOther) {
    // The projectiles swap the places 0 and 1. A stopped one ends at 0.45, where the boxes touch,
    // and one that wins or meets its own team reaches its goal.
    const struct {
        int32_t Left, Right;  // priorities
        int RightTeam;
        const char* Places;
    } cases[] = {{0, 0, 2, "0.45 0.45"},
                 {1, 0, 2, "1.00 0.45"},
                 {0, 1, 2, "0.45 0.00"},
                 {0, 0, 1, "1.00 0.00"}};
    for (const auto& each : cases) {
        Line line;
        Frame& f = line.F;
        const auto shoot = [&](int team, int32_t priority, FP from, FP to) {
            const EntityRef entity = f.Create();
            // Without a `FighterComponent`, the entity counts as a projectile in the collision
            // step.
            f.Set(entity, TeamMember{.TeamID = team, .TeamEntity = line.Team(team)});
            f.Add<Transform3D>(entity);
            f.Set(entity, ColliderComponent{.Priority = priority});
            f.Add<IsActiveComponent>(entity);
            line.Place(entity, from, to);
            return entity;
        };
        const EntityRef left = shoot(1, each.Left, 0, 1);
        const EntityRef right = shoot(each.RightTeam, each.Right, 1, 0);
        // The fighters stand far from the projectiles. This call runs the update for all entities,
        // including the two projectiles.
        line.Move(-3, -3, 3, 3);
        EXPECT_EQ(line.PlaceOf(left) + " " + line.PlaceOf(right), each.Places);
    }
}

}  // namespace
}  // namespace simulation
