/*
 * Checks the counters kept during a fight: streaks, combos, shares of an attack, sums over a whole
 * fight and telemetry. Most tests make hit results by hand and pass them to a system of their own,
 * often calling its Update in place of a tick; others let the simulation run. Since changes go to
 * the fighter, the team and the match together, expectations are often repeated for these three
 * entities. Events are read through Take, which empties the queue.
 */
#include <gtest/gtest.h>

#include "simulation/fight/effects/HitEventEffectData.h"
#include "simulation/fight/fighters/FightingUtils.h"
#include "simulation/fight/opponent/AISystem.h"
#include "simulation/fight/statistics/HitTrackingSystem.h"
#include "simulation/fight/statistics/StatTracking.h"
#include "simulation/fight/statistics/StreakSystems.h"
#include "simulation/fight/statistics/Telemetry.h"
#include "simulation/model/Events.h"
#include "simulation/model/HitComponents.h"
#include "simulation/testing/TestSimulation.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {
namespace {

using HitResultFlags::Blocked, HitResultFlags::Hit, HitResultFlags::Missed;

struct CountedFight : TestFight {
    using TestFight::TestFight;

    HitResult Result(int attacker, HitResultFlags flags, AttackType type = AttackType::Light) {
        // Sides are numbered 1 and 2, so 3 - attacker is the opponent: 3 - 1 = 2 and 3 - 2 = 1.
        HitResult result{.Attacker = Main(attacker), .Defender = Main(3 - attacker)};
        result.AttackerTeam = Team(attacker);
        result.DefenderTeam = Team(3 - attacker);
        result.AttackType = type;
        result.Flags = flags;
        return result;
    }
    TrackedStats& Stats(EntityRef entity) { return F.Get<StatTrackingComponent>(entity).Stats; }
    /// Returns the events of this type since the last call, converted to text by `read`.
    template <class E>
    std::string Take(std::string (*read)(const E&)) {
        std::string text;
        for (const auto& event : F.Context().Events) {
            // Each event's text is followed by a space, so counting the spaces can count the
            // events.
            if (const auto* each = dynamic_cast<const E*>(event.get())) text += read(*each) + " ";
        }
        F.Context().Events.clear();
        return text;
    }
};

TEST(Statistics, HitStreaksLastUntilTheOtherSideHits) {
    CountedFight fight;
    HitStreakSystem system;
    fight.F.Context().Events.clear();
    // In each round the other side also lands a blocked hit, which must neither end the streak nor
    // start one.
    for (const int attacker : {1, 1, 1, 2}) {
        system.OnHitPreDamage(fight.F, fight.Result(attacker, Hit));
        system.OnHitPreDamage(fight.F, fight.Result(3 - attacker, Hit | Blocked));
        system.Update(fight.F);
    }
    // The fourth round sends two events: 0/0 as side 1 loses its streak of 3, then 1/1 for side 2.
    EXPECT_EQ(fight.Take<EventHitStreakChanged>([](const auto& event) {
        return std::to_string(event.FighterStreak) + "/" + std::to_string(event.TeamStreak);
    }),
              "1/1 2/2 3/3 0/0 1/1 ");
    for (const EntityRef entity : {fight.Main(1), fight.Team(1), fight.World()}) {
        EXPECT_EQ(fight.Stats(entity).MaxHitStreak, 3);
    }
    EXPECT_EQ(fight.Stats(fight.Team(2)).MaxHitStreak, 1);
}

TEST(Statistics, AnUnblockedHitEndsABlockStreak) {
    CountedFight fight;
    BlockStreakSystem system;
    // Two blocks make a streak of 2, the unblocked hit ends it, and the last block starts again at
    // 1.
    for (const HitResultFlags flags : {Hit | Blocked, Hit | Blocked, Missed, Hit, Hit | Blocked}) {
        system.OnHitResult(fight.F, fight.Result(1, flags), {});
        system.Update(fight.F);
    }
    EXPECT_EQ(fight.F.Get<BlockStreakComponent>(fight.Main(2)).Streak, 1);
    for (const EntityRef entity : {fight.Main(2), fight.Team(2), fight.World()}) {
        EXPECT_EQ(fight.Stats(entity).MaxBlockStreak, 2);
    }
}

TEST(Statistics, CombosLastAsLongAsTheVictimIsStunned) {
    CountedFight fight;
    ComboCounterSystem system;
    const auto hit = [&](bool isStunned) {
        // Set before the hit, since the victim's stun decides whether the combo goes on.
        Variables(fight.F).SetVariable(fight.F, fight.Main(2), VariableConstants::hit_stun,
                                       isStunned);
        system.OnHitResult(fight.F, fight.Result(1, Hit), {});
        system.Update(fight.F);
    };
    fight.F.Context().Events.clear();
    // The third hit still takes the counter to 3, but without stun it falls to 0 and the fourth
    // hit starts at 1. The recorded maximum is 2.
    hit(true);
    hit(true);
    hit(false);
    hit(true);
    EXPECT_EQ(fight.Take<EventComboCounterChanged>(
                  [](const auto& event) { return std::to_string(event.TeamCombo); }),
              "1 2 3 0 1 ");
    EXPECT_EQ(fight.Stats(fight.World()).MaxCombo, 2);
}

TEST(Statistics, CombosAreCountedByTheirLength) {
    // Combos lists one to five hits and then great ones. LLLLM counts under four and five and
    // sends two end events; LLLMM counts under five and great but sends one; in LT the throw isn't
    // counted as a second hit.
    const struct {
        const char* Hits;    // L: light, M: medium, T: throw, I: tag-in
        const char* Combos;  // the number of combos of one to five hits, and of great ones
        int Ends;
    } cases[] = {
        {"LLLM", "0 0 0 1 0 0", 1},  {"LLLL", "0 0 0 1 0 0", 1}, {"LLLLM", "0 0 0 1 1 0", 2},
        {"LLLMM", "0 0 0 0 1 1", 1}, {"LT", "1 0 0 0 0 0", 1},   {"LLLLI", "0 0 0 2 0 0", 2},
        {"L", "1 0 0 0 0 0", 1},
    };
    for (const auto& each : cases) {
        CountedFight fight;
        ComboProgressionTrackerSystem system;
        auto& fighter = fight.F.Get<FighterComponent>(fight.Main(1));
        fight.F.Context().Events.clear();
        for (const char hit : std::string(each.Hits)) {
            fighter.LightAttackIndex += hit == 'L';
            fighter.MediumAttackIndex += hit == 'M';
            const auto type = hit == 'L'   ? AttackType::Light
                              : hit == 'M' ? AttackType::Medium
                              : hit == 'T' ? AttackType::Throw
                                           : AttackType::TagIn;
            system.OnHitPreDamage(fight.F, fight.Result(1, Hit, type));
            system.Update(fight.F);
        }
        // Both indexes are set back before the last Updates, so a chain left open by the string,
        // such as L alone, is over when the counts are read.
        fighter.LightAttackIndex = fighter.MediumAttackIndex = -1;
        system.Update(fight.F);
        system.Update(fight.F);
        for (const EntityRef entity : {fight.Main(1), fight.Team(1), fight.World()}) {
            const TrackedStats& stats = fight.Stats(entity);
            std::string combos;
            for (const int32_t count :
                 {stats.OneHitCombos, stats.TwoHitCombos, stats.ThreeHitCombos, stats.FourHitCombos,
                  stats.FiveHitCombos, stats.GreatCombos}) {
                combos += (combos.empty() ? "" : " ") + std::to_string(count);
            }
            EXPECT_EQ(combos, each.Combos) << each.Hits;
        }
        const std::string ends =
            fight.Take<EventComboProgressionEnded>([](const auto&) { return std::string("end"); });
        EXPECT_EQ(std::ranges::count(ends, ' '), each.Ends) << each.Hits;
    }
}

TEST(Statistics, AnAttackIsSplitByTheWeightsOfItsHits) {
    // The first case totals 0.25 + 0.75 = 1, and Hit | Blocked counts as blocked. In the second
    // the weights are 0, so the two hits get 1 / 2 each. In the third both parts are misses and
    // add up to 1. In the last no flag is set, so nothing is shared out although the attempt
    // counts.
    const struct {
        FP FirstWeight, SecondWeight;
        HitResultFlags First, Second;
        const char* Shares;  // hit, blocked, missed
    } cases[] = {
        {0.25_fp, 0.75_fp, Hit | Blocked, Hit, "0.75 0.25 0"},
        {0, 0, Hit | Blocked, Hit, "0.5 0.5 0"},
        {0.5_fp, 0.5_fp, Missed, Missed, "0 0 1"},
        {1, 1, {}, {}, "0 0 0"},
    };
    for (const auto& each : cases) {
        CountedFight fight;
        // It just collects the hits. The entries lie in the frame, where the fight's own system
        // closes them during Run.
        HitTrackingSystem system;
        const auto hit = [&](const char* path, FP weight, HitResultFlags flags) {
            auto data = std::make_unique<HitEventEffectData>();
            data->DamagePercent = weight;
            HitResult result = fight.Result(1, flags, AttackType::Medium);
            result.HitData.OriginalStaticData =
                &fight.F.Context().Assets.Add(std::move(data), path);
            result.AbilityInstanceID = 77;
            system.OnHitResult(fight.F, result, {});
        };
        hit("First", each.FirstWeight, each.First);
        hit("Second", each.SecondWeight, each.Second);

        // An attack isn't finished while an entity still belongs to its ability.
        const EntityRef projectile = fight.F.Create();
        fight.F.Set(projectile, AbilityEntityComponent{.AbilityInstanceID = 77});
        // 70 ticks at 60 per second are more than the one second between checks, so at least one
        // check takes place.
        fight.Run(70);
        EXPECT_EQ(fight.Stats(fight.World()).MediumAttacks.Attempted, 0);
        // Now no entity or fighter has ID 77, so the next check closes the attack.
        fight.F.Destroy(projectile);
        fight.Run(70);
        for (const EntityRef entity : {fight.Main(1), fight.Team(1), fight.World()}) {
            const AttackTypeData& data = fight.Stats(entity).MediumAttacks;
            EXPECT_EQ(data.Attempted, 1);
            EXPECT_EQ(
                data.Hit.ToString() + " " + data.Blocked.ToString() + " " + data.Missed.ToString(),
                each.Shares);
        }
    }
}

TEST(Statistics, AreConsistentAfterAWholeFight) {
    CountedFight fight;
    for (const int team : {1, 2}) AISystem::InitializeAIForTeam(fight.F, fight.Team(team), 1);
    FightingUtils::Dash(fight.F, fight.Main(1));  // strong opponents rarely dash by themselves
    // 1500 ticks / 60 per second = 25 seconds, which TimeAlive is compared with below.
    fight.Run(1500);
    const TrackedStats& world = fight.Stats(fight.World());
    // Without this a fight in which nothing happens would pass the sums below, as 0 + 0 = 0.
    EXPECT_GT(world.TotalHits, 10);
    EXPECT_GT(world.Dashes, 0);
    EXPECT_NEAR(world.TimeAlive.ToDouble(), 25, 1);
    const auto addsUp = [&](auto TrackedStats::*count, bool onFighters = true) {
        const auto of = [&](EntityRef entity) { return fight.Stats(entity).*count; };
        EXPECT_EQ(of(fight.Team(1)) + of(fight.Team(2)), world.*count);
        if (!onFighters) return;
        for (const int team : {1, 2}) {
            EXPECT_EQ(of(fight.Main(team)) + of(fight.Bench(team)), of(fight.Team(team)));
        }
    };
    addsUp(&TrackedStats::TotalHits);
    addsUp(&TrackedStats::NumAttacksBlocked);
    addsUp(&TrackedStats::Dashes);
    addsUp(&TrackedStats::Dodges);
    addsUp(&TrackedStats::DamageDealt);
    addsUp(&TrackedStats::DamageTaken);
    addsUp(&TrackedStats::TimeSpentBlocking);
    EXPECT_EQ(fight.Stats(fight.Team(1)).DamageDealt, fight.Stats(fight.Team(2)).DamageTaken);
}

TEST(Telemetry, AddsStatisticsToAllParentsUpToTheMatch) {
    CountedFight fight;
    Frame& f = fight.F;
    const TelemetryUtils::Stat stat(AssetGuid{1});
    const EntityRef projectile = f.Create();
    f.Set(projectile, ProjectileComponent{.Owner = fight.Main(1)});
    // The projectile's owner links it to the fighter, so a change made to it can pass through four
    // entities.
    const EntityRef chain[] = {projectile, fight.Main(1), fight.Team(1), fight.World()};

    // The -3 reaches the whole chain, then the team gets 1 and stands at -2. MaxStat starts at the
    // fighter, so fighter, team and match end at -2 and the projectile below keeps -3.
    TelemetryUtils::IncrementStat(f, projectile, stat, -3, true);
    TelemetryUtils::IncrementStat(f, fight.Team(1), stat, 1, false);
    TelemetryUtils::MaxStat(f, fight.Main(1), stat, -2, true);
    std::string counts;
    for (const EntityRef entity : chain) {
        counts += TelemetryUtils::GetStat(f, entity, stat).ToString() + " ";
    }
    EXPECT_EQ(counts, "-3 -2 -2 -2 ");
    // The other fighter isn't in the chain and has no value, which reads as 0.
    EXPECT_EQ(TelemetryUtils::GetStat(f, fight.Main(2), stat), 0);
}

}  // namespace
}  // namespace simulation
