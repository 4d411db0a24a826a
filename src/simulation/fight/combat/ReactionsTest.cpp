/*
 * Tests how reactions are queued for a fighter and which events produce them. The first test works
 * on the list directly through AddReaction and RemoveReaction, while the others call the handlers
 * for attack starts and projectile moves. All three compare against the text that ReactionsOf
 * builds from the fighter's list.
 */
#include "simulation/fight/combat/Reactions.h"

#include <gtest/gtest.h>

#include "simulation/model/FighterComponents.h"
#include "simulation/model/HitComponents.h"
#include "simulation/model/MovementComponents.h"
#include "simulation/testing/TestSimulation.h"

namespace simulation {
namespace {

/// Returns the fighter's reactions in the order in which they are processed.
std::string ReactionsOf(const Frame& f, EntityRef fighter) {
    std::string names;
    const auto* owner = f.TryGet<ReactionsOwnerComponent>(fighter);
    // Without an owner component, the walk starts at a null reference and the result is an empty
    // string. Each name is followed by a space, so the expected strings end with one.
    for (EntityRef at = owner ? owner->NextReaction : EntityRef(); at;
         at = f.Get<ReactionComponent>(at).NextReaction) {
        names += f.FindAsset(f.Get<ReactionComponent>(at).Reaction)->Name + " ";
    }
    return names;
}

TEST(ReactionsSystem, KeepsReactionsByPriorityUntilTheyExpire) {
    TestFight fight;
    Frame& f = fight.F;
    const EntityRef fighter = fight.Main(1);
    using namespace ReactionConstants;
    // Added in an order unlike the expected one, so that insertion order alone can't pass.
    ReactionsSystem::AddReaction(f, fighter, AttackIncoming, 0);
    ReactionsSystem::AddReaction(f, fighter, ReactionConstants::FightStart, 0.05_fp);
    const EntityRef first = ReactionsSystem::AddReaction(f, fighter, ThrowEscapeWindowEntered, 0);
    ReactionsSystem::AddReaction(f, fighter, ProjectileIncoming, 0);
    EXPECT_EQ(ReactionsOf(f, fighter),
              "ThrowEscapeWindowEntered ProjectileIncoming AttackIncoming FightStart ");
    ReactionsSystem::RemoveReaction(f, first);
    // Only the reaction added with 0.05 runs out during this run. Those added with 0 stay.
    fight.Run(10);
    EXPECT_EQ(ReactionsOf(f, fighter), "ProjectileIncoming AttackIncoming ");
}

TEST(ReactionsSystem, ReportsAttacksInRangeToTheOpponent) {
    const struct {
        AttackType Type;
        FP Distance;
        const char* Reactions;
    } cases[] = {
        {AttackType::Light, 1, "AttackIncoming "},
        {AttackType::Light, 4, ""},
        {AttackType::Medium, 4, "AttackIncoming "},
        {AttackType::Throw, 1, "BlockBreakIncoming AttackIncoming "},
    };
    for (const auto& each : cases) {
        // A fresh fight for each case keeps the reactions of earlier cases out of the list.
        TestFight fight;
        fight.F.Get<Transform3D>(fight.Main(2)).Position.X =
            fight.F.Get<Transform3D>(fight.Main(1)).Position.X + each.Distance;
        ReactionsSystem().OnAttackStarted(fight.F, fight.Main(1), each.Type, 0);
        EXPECT_EQ(ReactionsOf(fight.F, fight.Main(2)), each.Reactions);
    }
}

TEST(ReactionsSystem, ReportsAProjectileOnce) {
    TestFight fight;
    Frame& f = fight.F;
    const EntityRef projectile = f.Create();
    f.Set(projectile, TeamMember(f.Get<TeamMember>(fight.Main(1))));
    f.Add<ProjectileComponent>(projectile);
    f.Set(projectile, KinematicComponent{.Speed = {0, 0, 10}});
    const FPVector3 target = f.Get<Transform3D>(fight.Main(2)).Position;
    std::string seen;
    // Six moves of 0.5 bring the projectile closer. The fourth, from 1.5 to 1 away from the
    // target, is the first to be reported.
    for (FP x = 3; x > 0; x -= 0.5_fp) {
        ReactionsSystem().OnMoveComplete(f, projectile, target - FPVector3{x, 0, 0},
                                         target - FPVector3{x - 0.5_fp, 0, 0}, false);
        // "ProjectileIncoming " has 19 characters, so the division counts the reports: 19 / 19 =
        // 1, and a second report would give 38 / 19 = 2.
        seen += std::to_string(ReactionsOf(f, fight.Main(2)).size() / 19) + " ";
    }
    EXPECT_EQ(seen, "0 0 0 1 1 1 ");
}

}  // namespace
}  // namespace simulation
