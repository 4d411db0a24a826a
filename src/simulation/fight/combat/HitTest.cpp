/*
 * Checks how hits are resolved, using small fights between two fighters. Several tests place
 * `HitEvent`s by hand through `HitFight`, run the box and resolver systems once without advancing
 * the simulation, and read the outcome from the emitted events. Others play real attacks or start
 * an ability to check staggers, throw escapes and ability IDs. In the tests with a table, each
 * case builds its own fight, so no state carries over.
 */
#include <gtest/gtest.h>

#include "simulation/fight/combat/HitResolution.h"
#include "simulation/fight/combat/Throws.h"
#include "simulation/fight/effects/HitEventEffectData.h"
#include "simulation/fight/fighters/FighterStateAbilityBase.h"
#include "simulation/fight/fighters/FightingUtils.h"
#include "simulation/fight/fighters/GameplayTuning.h"
#include "simulation/fight/movement/AnimConstants.h"
#include "simulation/fight/movement/MapService.h"
#include "simulation/model/Events.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/model/MovementComponents.h"
#include "simulation/scripts/runtime/TimelineSystem.h"
#include "simulation/testing/TestSimulation.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {
namespace {

namespace Vars = VariableConstants;
using enum HitResultFlags;

/// Two fighters face to face, and hits that no attack has caused.
struct HitFight : TestFight {
    // The main fighters of teams 1 and 2. The base class is constructed first, so the fight
    // already exists when these are read.
    EntityRef Left = Main(1);
    EntityRef Right = Main(2);

    // The default range of 3 reaches the opponent from the starting positions. The source is the
    // attacker itself, so the hit can compete and trade with others.
    EntityRef AddHit(EntityRef attacker, AttackType type, const HitData& data = {.Range = 3},
                     int32_t startFrame = 0) {
        const EntityRef entity = F.Create();
        F.Set(entity, HitEvent{.HitEntity = entity,
                               .Attacker = attacker,
                               .AttackSource = attacker,
                               .AttackType = type,
                               .AttackStartFrame = startFrame,
                               .HitData = data});
        // Set after the data is copied, so it replaces whatever the caller passed. The resolver
        // takes the damage factor and the last-hit mark from this asset.
        F.Get<HitEvent>(entity).HitData.OriginalStaticData =
            F.FindAsset<HitEventEffectData>("Lattix/DB/Fighters/Hits/rockfall");
        return entity;
    }
    /// Resolves all pending hits and returns their results in the order in which they were applied.
    std::vector<HitResult> Resolve() {
        // Removes the events of earlier calls, which would otherwise be returned again.
        F.Context().Events.clear();
        // Has to run first, because `AddHit` leaves the hit box empty.
        HitBoxSystem().Update(F);
        HitResolverSystem().Update(F);
        // Carries out the pending removals, so that `Exists` is false for a hit that has
        // connected.
        F.CommitDestroyed();
        return EventsOf<EventHitResult, HitResult>([](const auto& event) { return event.Result; });
    }
    // Collects one value from each event of type `E`, in the order of emission. The parameter is a
    // function pointer, so only lambdas without captures can be passed, and the template arguments
    // must be given explicitly.
    template <class E, class T>
    std::vector<T> EventsOf(T (*read)(const E&)) {
        std::vector<T> found;
        for (const auto& event : F.Context().Events) {
            if (const auto* each = dynamic_cast<const E*>(event.get()))
                found.push_back(read(*each));
        }
        return found;
    }
    void Set(EntityRef entity, AssetRef<VariableDef> variable, const TrovVariable& value) {
        Variables(F).SetVariable(F, entity, variable, value);
    }
    /// Returns the distance by which the entity will be pushed back, rounded to a hundredth.
    double Pushed(EntityRef entity) {
        const auto* push = F.TryGet<KnockbackMovementComponent>(entity);
        // An entity that was never pushed counts as moved by 0.
        if (!push) return 0;
        const FP speed = push->KnockbackCurrentSpeed;
        // The stopping distance under constant deceleration is v² / 2a: a speed of 4 slowed by 4
        // per second gives 16 / 8 = 2.
        const FP distance = speed * speed / (push->KnockbackDeceleration * 2);
        return std::round(distance.ToDouble() * 100) / 100;
    }
};

TEST(HitResolverSystem, DeterminesTheResultOfAHit) {
    const auto with = [](AssetRef<VariableDef> variable, const TrovVariable& value = true) {
        // Captures copies, since the returned function is called after the parameters are gone.
        return [=](HitFight& fight) { fight.Set(fight.Right, variable, value); };
    };
    const auto attacking = [](AttackPhase phase) {
        return [phase](HitFight& fight) {
            FightingUtils::Attack(fight.F, fight.Right, AttackType::Light, 0);
            // Sets the phase directly, so no ticks have to pass until the attack reaches it.
            fight.F.Get<FighterStateMachineComponent>(fight.Right).Context.Context.Attack().Phase =
                phase;
        };
    };
    const auto block = [](HitFight& fight) { FightingUtils::Block(fight.F, fight.Right); };
    const auto nothing = [](HitFight&) {};
    // Too short to reach the opponent from the starting position.
    const HitData near{.Range = 1};
    // Lifts the flat box of a light attack above the defender. The box of a special move extends 5
    // up and down from its center, so it still reaches 2 below the middle of the body.
    const HitData high{.HeightOffset = 3, .Range = 3};
    // The knockdown reaction staggers only together with a punish or counter, so this data is used
    // against both an attacking and an idle defender.
    const HitData throwDown{.Range = 3, .ReactAnimName = AnimConstants::hit_react_knockdown};

    // Each case prepares the fight, adds one hit from the left, and expects exactly the given
    // flags. Omitted columns mean a light attack with a range of 3.
    const struct {
        const char* Defender;
        std::function<void(HitFight&)> Change;
        HitResultFlags Flags;
        AttackType Type = AttackType::Light;
        HitData Data = {.Range = 3};
    } cases[] = {
        {"stands there", nothing, Hit},
        {"is too far away", nothing, Missed, AttackType::Light, near},
        {"is hit nevertheless", nothing, Hit, AttackType::Light, {.BypassRangeCheck = true}},
        {"is below", nothing, Missed, AttackType::Light, high},
        {"is below the target of a special move", nothing, Hit, AttackType::Special, high},
        {"is invulnerable", with(Vars::invulnerable), Invulnerable | Missed},
        {"is vulnerable again",
         [&](HitFight& fight) {
             with(Vars::invulnerable)(fight);
             // With both variables set, the immunity wins and the hit connects.
             with(Vars::invulnerable_immune)(fight);
         },
         Hit},
        {"blocks", block, Hit | Blocked},
        {"blocks an unblockable attack",
         block,
         Hit,
         AttackType::Light,
         {.Range = 3, .Unblockable = true}},
        {"parries",
         [&](HitFight& fight) {
             // The press has to be recorded as well; blocking alone gives no parry.
             FightingUtils::TryStampBlockPress(fight.F, fight.Right);
             block(fight);
         },
         Hit | Blocked | Parried},
        {"gets away", with(Vars::tech_throw_window), Hit | Teched, AttackType::Throw},
        {"attacks", attacking(AttackPhase::Active), Hit | Counter},
        {"attacks and is thrown down", attacking(AttackPhase::Active), Hit | Counter | Staggered,
         AttackType::Medium, throwDown},
        {"is thrown down", nothing, Hit, AttackType::Medium, throwDown},
        {"meets prowess", [](HitFight& fight) { fight.Set(fight.Left, Vars::prowess, true); },
         Hit | Staggered},
        {"blocks prowess",
         [&](HitFight& fight) {
             fight.Set(fight.Left, Vars::prowess, true);
             // A block prevents the stagger that `prowess` would cause.
             block(fight);
         },
         Hit | Blocked},
        {"attacked", attacking(AttackPhase::Recovery), Hit | Punish},
        {"is lifted", nothing, Hit | KnockedUp, AttackType::Light, {.Knockup = 1, .Range = 3}},
        {"goes on", with(Vars::unstoppable, FP(1)), Hit | Unstoppable},
    };
    for (const auto& each : cases) {
        HitFight fight;
        each.Change(fight);
        const EntityRef hit = fight.AddHit(fight.Left, each.Type, each.Data);
        const auto results = fight.Resolve();
        // Stops the test on a failure, because the lines below access the first result.
        ASSERT_EQ(results.size(), 1u) << each.Defender;
        // Compares the complete set of flags, so an unexpected extra flag fails too.
        EXPECT_EQ(static_cast<int>(results[0].Flags), static_cast<int>(each.Flags))
            << each.Defender;
        // The hit must survive exactly when it missed.
        EXPECT_EQ(fight.F.Exists(hit), results[0].Has(Missed)) << "a hit must connect only once";
        // The defender must be in the stagger state exactly when the flag is set. A flag without
        // the state, or the reverse, fails.
        EXPECT_EQ(FightingUtils::GetState(fight.F, fight.Right) == FightingEntityState::Stagger,
                  results[0].Has(Staggered));
    }
}

// With `prowess`, even a plain light attack staggers. When the attacker reaches recovery, normal
// attacks are no longer possible but a launcher is, and the defender must still be stunned at that
// moment.
TEST(FighterStateStagger, LastsLongEnoughForALauncher) {
    HitFight fight;
    Frame& f = fight.F;
    fight.Set(fight.Left, Vars::prowess, true);
    FightingUtils::Attack(f, fight.Left, AttackType::Light, 0);
    while (FightingUtils::TryGetAttackPhase(f, fight.Left) != AttackPhase::Recovery) fight.Run();
    EXPECT_TRUE(FightingUtils::IsNormalAttackWindowClosed(f, fight.Left));
    EXPECT_TRUE(FightingUtils::CanLaunch(f, fight.Left));
    EXPECT_TRUE(FightingUtils::IsHitStunned(f, fight.Right));
    // Long enough for the stagger to run out, after which the defender must be idle again.
    fight.Run(180);
    EXPECT_EQ(FightingUtils::GetState(f, fight.Right), FightingEntityState::Idle);
    EXPECT_FALSE(FightingUtils::IsStaggered(f, fight.Right));
}

TEST(FighterStateStagger, EndsWithAFallToTheGround) {
    HitFight fight;
    Frame& f = fight.F;
    fight.Set(fight.Left, Vars::prowess, true);
    FightingUtils::Attack(f, fight.Left, AttackType::Light, 0);
    const auto state = [&] { return FightingUtils::GetState(f, fight.Right); };
    // Advances tick by tick, because the landing state may be brief. The limit of 180 ticks makes
    // the test fail instead of running forever if the fall never happens.
    for (int tick = 0; tick < 180 && state() != FightingEntityState::HitReactFallLand; ++tick) {
        fight.Run();
    }
    EXPECT_EQ(state(), FightingEntityState::HitReactFallLand);
    // The defender must be near the ground by then, not merely in the landing state.
    EXPECT_LT(f.Get<Transform3D>(fight.Right).Position.Y, FP(1) / 2);
}

// A hit in the first frame of an attack must also get the ID of the attack's ability.
TEST(HitEventEffectData, HasTheIdOfItsAbility) {
    // The ability lasts 20 and lists a single hit effect that names no start time, so the hit
    // arises while the ability is being started.
    TestFight fight({}, R"([
        {"class": "HitEventEffectData", "path": "Early", "Duration": 5, "Range": 0.1},
        {"class": "AbilityData", "path": "Quick", "Duration": 20, "EffectData": ["Early"]}])");
    Frame& f = fight.F;
    // A reference into the component, so the checks below see the ID that starting the ability has
    // put there.
    uint32_t& id = f.Get<FighterStateMachineComponent>(fight.Main(1)).Context.AbilityInstanceID;
    StateAbilities::Start(f, fight.Main(1),
                          AssetRef<AbilityData>(fight.Content.Assets.IdOf("Quick")), false, id);
    // No tick has run yet; the hit must exist already.
    ASSERT_EQ(f.Count<HitEvent>(), 1);
    // Without this check, two IDs that were both left at 0 would pass as equal.
    EXPECT_NE(id, 0u);
    EXPECT_EQ(f.GetSingleton<HitEvent>().AbilityInstanceID, id);
}

// Both fighters strike each other in the same tick. The cases cover a win by priority, a win by an
// earlier start, and the two kinds of trade.
TEST(HitResolverSystem, ResolvesSimultaneousHits) {
    const struct {
        const char* What;
        AttackType Left, Right;
        int32_t RightStart;
        const char* Results;  // the attackers; * marks a trade
        int Clashes;
        bool IsEscape = false;
    } cases[] = {
        {"a special move has priority", AttackType::Medium, AttackType::Special, 0, "R ", 0},
        {"an earlier dash has priority", AttackType::Medium, AttackType::Medium, 5, "L ", 0},
        {"equals trade", AttackType::Light, AttackType::Light, 5, "L* R* ", 1},
        {"simultaneous throws separate the fighters", AttackType::Throw, AttackType::Throw, 5,
         "L* R* ", 0, true},
    };
    for (const auto& each : cases) {
        HitFight fight;
        // The right hit is created first, so an expected "L* R* " shows that the start frame
        // decides the order, not the creation. The left hit starts at frame 0.
        fight.AddHit(fight.Right, each.Right, {.Range = 3}, each.RightStart);
        fight.AddHit(fight.Left, each.Left);
        std::string results;
        for (const HitResult& result : fight.Resolve()) {
            results += result.Attacker == fight.Left ? "L" : "R";
            results += result.Has(HitResultFlags::Trade) ? "* " : " ";
        }
        EXPECT_EQ(results, each.Results) << each.What;
        const auto timelines = fight.EventsOf<EventPlayTimeline, AssetGuid>(
            [](const auto& event) { return event.EventName; });
        // A clash must appear for traded strikes, but not for traded throws or when one side wins.
        EXPECT_EQ(std::ranges::count(timelines, TimelineEventConstants::vfx_clash.Id), each.Clashes)
            << each.What;
        // The count is compared with a bool, so it must be exactly 1 for an escape and 0
        // otherwise.
        EXPECT_EQ(fight.F.Count<ThrowEscapeTempComponent>(), each.IsEscape) << each.What;
    }
}

// Checks who moves how far, for free, blocked, walled-in and immune defenders.
TEST(HitResolverSystem, SplitsTheKnockbackAtAWall) {
    // The defender is 5 or 0.5 away from the wall.
    const auto block = [](HitFight& fight) { FightingUtils::Block(fight.F, fight.Right); };
    const auto nothing = [](HitFight&) {};
    const struct {
        const char* What;
        FP Wall;
        std::function<void(HitFight&)> Change;
        HitData Data;
        // The attacker's distance is given before the tuning's factor is applied: 0.9 against 0.5
        // of free space leaves 0.4.
        double Defender, Attacker;
    } cases[] = {
        {"free", 5, nothing, {.Knockback = 2}, 2, 0},
        {"blocked", 5, block, {.Knockback = 2}, 1.5, 0},
        {"blocked, with its own distance",
         5,
         block,
         {.Knockback = 2, .KnockbackOnBlock = FP(1)},
         1,
         0},
        {"the attacker is pushed back", 0.5_fp, nothing, {.Knockback = 0.9_fp}, 0.5, 0.4},
        {"immune",
         5,
         [](HitFight& fight) { fight.Set(fight.Right, Vars::knockback_immune, true); },
         {.Knockback = 0.8_fp},
         0,
         0.8},
    };
    for (const auto& each : cases) {
        HitFight fight;
        Frame& f = fight.F;
        const GameplayTuning& tuning = GameplayTuning::Get(f);
        const FP radius = f.Get<FighterComponent>(fight.Right).Radius;
        // The radius is subtracted because the free space is measured from the edge of the body,
        // not from its center.
        const FP x = MapService::GetMapData(f).Bounds.Max().X - radius - each.Wall;
        f.Get<Transform3D>(fight.Right).Position.X = x;
        // A distance of 2 is within the range of 3 that is set below for all cases.
        f.Get<Transform3D>(fight.Left).Position.X = x - 2;
        each.Change(fight);
        HitData data = each.Data;
        data.Range = 3;
        fight.AddHit(fight.Left, AttackType::Light, data);
        fight.Resolve();
        EXPECT_NEAR(fight.Pushed(fight.Right), each.Defender, 0.02) << each.What;
        // Only the immune case expects the defender to stay in place, so a 0 selects the factor
        // for immunity. For cases without a push on the attacker the choice doesn't matter, as the
        // product is 0.
        const double factor = each.Defender == 0
                                  ? tuning.KnockbackImmune_ReverseKnockbackFactor.ToDouble()
                                  : tuning.OpeningHits_ReverseKnockbackFactor.ToDouble();
        // The expectation leaves out the tuning's upper limits, so the distances in the table must
        // stay small enough not to reach them.
        EXPECT_NEAR(fight.Pushed(fight.Left), each.Attacker * factor, 0.02) << each.What;
    }
}

// The resolver has to skip the hit before building a result, which requires an opponent.
TEST(HitResolverSystem, IgnoresHitsWithoutAnOpponent) {
    HitFight fight;
    // Without an enemy team, no main fighter can be found for the other side.
    fight.F.Get<TeamComponent>(fight.Team(1)).EnemyTeam = {};
    fight.AddHit(fight.Left, AttackType::Light);
    EXPECT_TRUE(fight.Resolve().empty());
}

// The same fight is used twice on purpose: the first hit gets the override's 3, and the second
// must be back at its own 1.
TEST(HitResolverSystem, AppliesAnOverrideToOneHit) {
    HitFight fight;
    Frame& f = fight.F;
    // Set on the left fighter because that is the source of the added hits.
    f.Set(fight.Left, OverrideHitPropertiesComponent{.Knockback = FP(3)});
    for (const FP knockback : {3, 1}) {
        fight.AddHit(fight.Left, AttackType::Light, {.Knockback = 1, .Range = 3});
        // Only the two systems run between the hits, so the fighters stay within range. `at`
        // throws if there is no result.
        EXPECT_EQ(fight.Resolve().at(0).HitData.Knockback, knockback);
    }
}

// Covers a defender with room behind and one who stands directly at the wall.
TEST(ThrowEscapeSystem, SeparatesTheFightersEvenAtAWall) {
    for (const FP wall : {FP(5), FP(0)}) {
        HitFight fight;
        Frame& f = fight.F;
        const FP radius = f.Get<FighterComponent>(fight.Right).Radius;
        const FP x = MapService::GetMapData(f).Bounds.Max().X - radius - wall;
        f.Get<Transform3D>(fight.Right).Position.X = x;
        f.Get<Transform3D>(fight.Left).Position.X = x - 1;
        // The component is placed on the fighter who escapes and names the one who threw.
        f.Set(fight.Right, ThrowEscapeTempComponent{.Attacker = fight.Left});
        ThrowEscapeSystem().Update(f);
        const double total = GameplayTuning::Get(f).ThrowEscapeTotalKnockback.ToDouble();
        // With free space each fighter moves half of the total. At the wall the defender can't
        // move, so the attacker takes all of it and the final gap is the same.
        EXPECT_NEAR(fight.Pushed(fight.Right), wall > 0 ? total / 2 : 0, 0.02);
        EXPECT_NEAR(fight.Pushed(fight.Left), wall > 0 ? total / 2 : total, 0.02);
        EXPECT_EQ(FightingUtils::GetState(f, fight.Left), FightingEntityState::ThrowFail);
        EXPECT_EQ(FightingUtils::GetState(f, fight.Right), FightingEntityState::ThrowFail);
        // The component must be gone, or the next update would separate the fighters again.
        EXPECT_FALSE(f.Has<ThrowEscapeTempComponent>(fight.Right));
    }
}

}  // namespace
}  // namespace simulation
