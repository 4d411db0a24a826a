/*
 * Shoots one projectile per case in a small fight and checks how its flight ends: at a fighter, at
 * a wall or after its duration. Range places the fighters, lets a test alter the spawn data and
 * then spawns the projectile, after which Until runs the simulation tick by tick up to a
 * condition. Two ends are told apart: the projectile can become inactive while its entity still
 * exists, or the entity can be gone.
 */
#include <gtest/gtest.h>

#include "simulation/fight/effects/FighterEffects.h"
#include "simulation/fight/fighters/FightingUtils.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/model/HitComponents.h"
#include "simulation/model/ScriptComponents.h"
#include "simulation/testing/TestSimulation.h"

namespace simulation {
namespace {

constexpr const char* kContent = R"([
    {"class": "EntityPrototype", "path": "Ball", "Components": {"Transform3D": {}}},
    {"class": "HitEventEffectData", "path": "BallHit", "Range": 1, "DamagePercent": 1},
    {"class": "SpawnProjectileEffectData", "path": "Fire", "Projectile": "Ball",
     "HitData": "BallHit", "PositionOffset": {"Z": 1, "Y": 1}, "Speed": {"Z": 12}}])";

/// The left fighter shoots at the right one from a distance of 4.
struct Range : TestFight {
    explicit Range(const std::function<void(SpawnProjectileEffectData&)>& change = {})
        : TestFight({}, kContent) {
        F.Get<Transform3D>(Main(1)).Position.X = -2;
        F.Get<Transform3D>(Main(2)).Position.X = 2;
        // This is a copy, so a change made by a test leaves the asset in the frame as it was.
        SpawnProjectileEffectData fire = *F.FindAsset<SpawnProjectileEffectData>("Fire");
        if (change) change(fire);
        Ball = fire.Spawn(F, Main(1), 0);
    }
    /// Returns the number of ticks until `isOver` returns true, at most 99.
    int Until(const std::function<bool()>& isOver) {
        // The condition is checked before each tick, so the result is 0 if it already holds. A
        // result of 99 means that it may never have held.
        int ticks = 0;
        for (; ticks < 99 && !isOver(); ++ticks) Run();
        return ticks;
    }
    void BlockOnTheRight() { _input.Players[1].Buttons = InputButtons::Block; }
    bool Flies() const { return F.Has<IsActiveComponent>(Ball); }

    EntityRef Ball;
};

TEST(Projectiles, EndWhenTheyHitUnlessTheyPierce) {
    const struct {
        bool Piercing, Blocked, KeepsVisible;
        bool Flies, IsHidden;  // after the hit
    } cases[] = {{false, false, false, false, false},
                 {true, false, false, true, false},
                 {false, true, false, false, true},
                 {false, true, true, false, false},
                 {true, true, false, true, false}};
    // The projectile is hidden only in the case where it is blocked, does not pierce and is not
    // told to stay visible.
    for (const auto& each : cases) {
        Range range([&](SpawnProjectileEffectData& fire) {
            fire.Piercing = each.Piercing;
            fire.KeepVisibilityOnBlock = each.KeepsVisible;
        });
        if (each.Blocked) range.BlockOnTheRight();
        const int ticks = range.Until([&] {
            const auto& combat = range.F.Get<CombatComponent>(range.Main(1));
            // The blocked cases wait for this flag too, so a blocked hit also counts as Hit.
            return combat.LastHitResult.Has(HitResultFlags::Hit);
        });
        // The projectile starts 1 in front of the shooter and has 3 left to the target. At a speed
        // of 12 that takes about 15 ticks, less if the hit range counts.
        EXPECT_GT(ticks, 5);
        EXPECT_LT(ticks, 30);
        EXPECT_EQ(range.Flies(), each.Flies);
        EXPECT_EQ(range.F.Has<DisableViewFlagComponent>(range.Ball), each.IsHidden);
        EXPECT_EQ(range.F.Count<HitEvent>(), 0) << "the projectile must hit only once";
    }
}

TEST(Projectiles, EndAtAWallOrAfterTheirDuration) {
    Range missing([](SpawnProjectileEffectData& fire) {
        fire.PositionOffset = {0, 1, -1};
        fire.Speed.Z = -12;
    });
    const auto isGone = [&missing] { return !missing.F.Exists(missing.Ball); };
    const int ticks = missing.Until(isGone);
    // It starts at X = -3 and flies backwards. The expected 45 ticks at 12 per second are a way of
    // 9.
    EXPECT_NEAR(ticks, 9 * 60 / 12, 3) << "must end when it reaches the wall";

    Range late([](SpawnProjectileEffectData& fire) {
        fire.Speed = {};
        fire.LifeTimeInSeconds = 0.5_fp;
    });
    // With no speed it can reach neither fighter nor wall, so just the lifetime of 0.5 seconds, or
    // 30 ticks, can end it.
    EXPECT_NEAR(late.Until([&] { return !late.Flies(); }), 30, 1);
    EXPECT_EQ(late.F.Count<HitEvent>(), 0);
    EXPECT_TRUE(late.F.Exists(late.Ball)) << "must stay visible for its final effect";
    late.Run(123);
    EXPECT_FALSE(late.F.Exists(late.Ball));
}

}  // namespace
}  // namespace simulation
