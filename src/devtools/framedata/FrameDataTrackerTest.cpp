/*
 * Plays scripted attacks and blocks in a simulated training fight and checks what the tracker
 * reports. Play applies the steps of a tick, runs the simulation, passes the frame to the tracker
 * and records both fighters' phases. The Tell functions then turn timelines, phases and advantages
 * into short strings, so that a case is a row of readable text. Each case has its own fight and
 * its own tracker, so nothing carries over to the next one.
 */
#include "devtools/framedata/FrameDataTracker.h"

#include <gtest/gtest.h>

#include "base/Text.h"
#include "simulation/fight/fighters/FightingUtils.h"
#include "simulation/model/HitComponents.h"
#include "simulation/testing/TestSimulation.h"

namespace devtools {
namespace {

using simulation::AttackType;
namespace FightingUtils = simulation::FightingUtils;

/// The moves that the fighters' buttons start.
constexpr const char* kMoves = R"([
    {"class": "AttributeEffectData", "path": "Test/Window12", "Variable": "Lattix/DB/Strings/Variables/attack_window", "Duration": 12},
    {"class": "AttributeEffectData", "path": "Test/Window30", "Variable": "Lattix/DB/Strings/Variables/attack_window", "Duration": 30},
    {"class": "HitEventEffectData", "path": "Test/Jab", "StartTime": 4, "Duration": 2, "Range": 3, "HitStunTime": 20, "BlockStunTime": 6, "ReactionAnimName": "hit_react_left"},
    {"class": "HitEventEffectData", "path": "Test/Far", "StartTime": 4, "Duration": 2, "Range": 0.1, "HitStunTime": 20, "BlockStunTime": 6, "ReactionAnimName": "hit_react_left"},
    {"class": "HitEventEffectData", "path": "Test/Second", "StartTime": 12, "Range": 3, "HitStunTime": 16, "BlockStunTime": 8, "ReactionAnimName": "hit_react_right"},
    {"class": "SpawnProjectileEffectData", "path": "Test/Stone", "StartTime": 12, "HitData": "Test/Jab"},
    {"class": "AbilityData", "path": "Test/JabMove", "Duration": 16, "EffectData": ["Test/Window12", "Test/Jab"]},
    {"class": "AbilityData", "path": "Test/FarMove", "Duration": 16, "EffectData": ["Test/Window12", "Test/Far"]},
    {"class": "AbilityData", "path": "Test/DoubleMove", "Duration": 31.3, "EffectData": ["Test/Second", "Test/Jab", "Test/Window30"]},
    {"class": "AbilityData", "path": "Test/ThrowingMove", "Duration": 30, "EffectData": ["Test/Second", "Test/Stone", "Test/Window30"]},
    {"class": "AbilityData", "path": "Test/Taunt", "Duration": 9.5, "EffectData": ["Test/Window12"]},
    {"class": "CombatInfo", "path": "Test/Combat", "Mapping": [
        {"AnimName": "attack_light_1", "AbilityData": "Test/JabMove"},
        {"AnimName": "attack_light_2", "AbilityData": "Test/FarMove"},
        {"AnimName": "attack_light_3", "AbilityData": "Test/DoubleMove"},
        {"AnimName": "attack_light_4", "AbilityData": "Test/ThrowingMove"},
        {"AnimName": "attack_medium_2", "AbilityData": "Test/Taunt"}]}])";

/// A training fight between two fighters that have these moves and stand face to face.
struct TrainingFight : simulation::TestFight {
    // Marks the fight as training before the first tick, because the tracker is active in training
    // fights alone. The cast is needed to write to the config.
    TrainingFight() : TestFight({}, kMoves) {
        const_cast<simulation::RuntimeConfig&>(
            F.Context().RuntimeConfig<simulation::RuntimeConfig>())
            .IsTraining = true;
        for (const int team : {1, 2}) {
            // The attack's type and index then pick an entry of this mapping: Light with index 0
            // starts attack_light_1, Medium with index 1 starts attack_medium_2.
            F.Get<simulation::CombatComponent>(Main(team)).Info.Id =
                Content.Assets.IdOf("Test/Combat");
        }
    }

    // The last step of a script needs the highest tick, as Play takes the length of the run from
    // it.
    struct Step {
        int Tick;
        int Team;                              // 0 ends the script
        AttackType Attack = AttackType::None;  // `None`: the fighter blocks from now on
        int Index = 0;
    };
    void Play(const std::vector<Step>& script) {
        // Includes the last tick: a script that ends with {50, 0} gives 51 phases, the sum of the
        // lengths in an expected string.
        for (int tick = 0; script.back().Tick >= tick; ++tick) {
            for (const Step& step : script) {
                if (step.Tick != tick || step.Team == 0) continue;
                if (step.Attack == AttackType::None) {
                    _input.Players[step.Team - 1].Buttons = simulation::InputButtons::Block;
                } else {
                    // Comes before Run, so that the attack already counts in this tick. An attack
                    // in tick 2 leaves two neutral phases, those of ticks 0 and 1.
                    FightingUtils::Attack(F, Main(step.Team), step.Attack, step.Index);
                }
            }
            Run();
            Tracker.Update(&F);
            Phases[0].push_back(Tracker.Left().Phase);
            Phases[1].push_back(Tracker.Right().Phase);
        }
    }

    /// Lists the phases with their lengths, such as "Startup 4, Active 3".
    static std::string Tell(const std::vector<FramePhase>& phases) {
        std::string told;
        // Each pass consumes one run of equal phases, from its first entry up to the first that
        // differs or the end.
        for (auto from = phases.begin(); from != phases.end();) {
            const auto to = std::find_if(from, phases.end(), [&](auto p) { return p != *from; });
            if (!told.empty()) told += ", ";
            told += std::string(base::TextOf(*from)) + " " + std::to_string(to - from);
            from = to;
        }
        return told;
    }

    FrameDataTracker Tracker;
    std::array<std::vector<FramePhase>, 2> Phases;
};

// The second number of a band is exclusive: a hit that starts at 4 and has a duration of 2 reads
// "hits 4 to 7" and covers frames 4, 5 and 6.
std::string Tell(const MoveTimeline& move) {
    std::string told = std::to_string(move.TotalFrames) + " frames";
    for (const ActiveBand& band : move.Bands) {
        told += ", hits " + std::to_string(band.Start) + " to " + std::to_string(band.EndExclusive);
    }
    if (!move.HasHits()) return told;
    return told + ", recovers " + std::to_string(move.RecoveryFrames) + ", on hit " +
           std::to_string(move.OnHit) + ", on block " + std::to_string(move.OnBlock) +
           (move.LastHitIsProjectile ? ", throws" : "");
}

/// Describes where the stun lies on the timeline of the opponent's move.
std::string TellStun(const SideState& side) {
    return side.StunStartElapsed < 0 ? ""
                                     : "; " + std::to_string(side.StunFrames) + " from " +
                                           std::to_string(side.StunStartElapsed);
}

// The dash keeps a missing measurement apart from a measured 0.
std::string Tell(const std::optional<int>& advantage) {
    return advantage ? std::to_string(*advantage) : "-";
}

// Compares the advantage that the move data predicts with the one the fight shows. For the first
// hit, the stun starts at 4 and lasts 20, and the next move can start at 12, which predicts 4 + 20
// - 12 = 12. In the fight, the attacker is free from tick 13 and the opponent from tick 25, so 12
// is measured, too. They can differ: the projectile predicts 12 + 20 - 30 = 2, but the direct
// hit's stun of 16 leads to the measured -2.
TEST(FrameDataTracker, ReportsMovesPhasesAndAdvantages) {
    using enum AttackType;
    const struct {
        const char* What;
        std::vector<TrainingFight::Step> Script;
        const char* Move;  // of the left fighter
        // A gap between two bands counts as Startup again, as in the move with two hits.
        const char* Left;
        // The phases are followed by the latest stun: its length, and the frame of the left
        // fighter's move at which it began. With two hits, the second replaces the first there,
        // while HitStun runs on without a break.
        const char* Right;
        // The left fighter's measured advantage, then the right one's. If both attacked, they
        // mirror each other, such as -2 and 2.
        const char* Advantages;
    } cases[] = {
        {"a hit",
         {{2, 1, Light, 0}, {50, 0}},
         "16 frames, hits 4 to 7, recovers 8, on hit 12, on block -2",
         "Neutral 2, Startup 2, Active 3, Recovery 6, Neutral 38",
         "Neutral 4, HitStun 21, Neutral 26; 20 from 4",
         "12 -"},
        {"a blocked hit",
         {{0, 2}, {20, 1, Light, 0}, {50, 0}},
         "16 frames, hits 4 to 7, recovers 8, on hit 12, on block -2",
         "Neutral 20, Startup 2, Active 3, Recovery 6, Neutral 20",
         "Neutral 22, BlockStun 7, Neutral 22; 6 from 4",
         "-2 -"},
        {"a miss",
         {{2, 1, Light, 1}, {50, 0}},
         "16 frames, hits 4 to 7, recovers 8, on hit 12, on block -2",
         "Neutral 2, Startup 2, Active 3, Recovery 6, Neutral 38",
         "Neutral 51",
         "- -"},
        {"two hits",
         {{2, 1, Light, 2}, {60, 0}},
         "32 frames, hits 4 to 7, hits 12 to 13, recovers 18, on hit -2, on block -10",
         "Neutral 2, Startup 2, Active 3, Startup 5, Active 1, Recovery 18, Neutral 30",
         "Neutral 4, HitStun 25, Neutral 32; 16 from 12",
         "-2 -"},
        {"a hit and a projectile",
         {{2, 1, Light, 3}, {60, 0}},
         "30 frames, hits 12 to 13, hits 12 to 13, recovers 18, on hit 2, on block -12, throws",
         "Neutral 2, Startup 10, Active 1, Recovery 18, Neutral 30",
         "Neutral 12, HitStun 17, Neutral 32; 16 from 12",
         "-2 -"},
        {"no hit at all",
         {{2, 1, Medium, 1}, {30, 0}},
         "12 frames",
         "Neutral 2, Startup 8, Recovery 3, Neutral 18",
         "Neutral 31",
         "- -"},
        {"one is faster",
         {{2, 1, Light, 2}, {3, 2, Light, 0}, {50, 0}},
         "32 frames, hits 4 to 7, hits 12 to 13, recovers 18, on hit -2, on block -10",
         "Neutral 2, Startup 2, Active 3, Startup 5, Active 1, Recovery 18, Neutral 20",
         "Neutral 3, Startup 1, HitStun 25, Neutral 22; 16 from 12",
         "-2 2"},
    };
    for (const auto& c : cases) {
        TrainingFight fight;
        fight.Play(c.Script);
        const FrameDataTracker& tracker = fight.Tracker;
        // Ends the test if there is no timeline, as the next line dereferences it.
        ASSERT_TRUE(tracker.Left().Timeline) << c.What;
        EXPECT_EQ(Tell(*tracker.Left().Timeline), c.Move) << c.What;
        EXPECT_EQ(TrainingFight::Tell(fight.Phases[0]), c.Left) << c.What;
        EXPECT_EQ(TrainingFight::Tell(fight.Phases[1]) + TellStun(tracker.Right()), c.Right)
            << c.What;
        EXPECT_EQ(Tell(tracker.Left().LastMeasuredAdvantage) + " " +
                      Tell(tracker.Right().LastMeasuredAdvantage),
                  c.Advantages)
            << c.What;
        // A script makes up one exchange even if both fighters attack, and runs long enough for
        // both to become free again.
        EXPECT_EQ(tracker.ExchangeId(), 1) << c.What;
        EXPECT_FALSE(tracker.ExchangeInProgress()) << c.What;
    }
}

}  // namespace
}  // namespace devtools
