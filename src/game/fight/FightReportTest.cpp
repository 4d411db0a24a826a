/*
 * Fills a test fight with known statistics for team 2 and its main fighter, then checks the two
 * summaries made from that frame: the formatted text values and the structured game over report.
 * Both are asked for from the view of team 2, so its numbers must appear on the left of the
 * report. The checks share one frame, and the time set last in the loop is the one that the report
 * sees.
 */
#include "game/fight/FightReport.h"

#include <google/protobuf/struct.pb.h>
#include <gtest/gtest.h>

#include "platform/assets/Fixed.h"
#include "simulation/fight/statistics/Telemetry.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/model/MatchComponents.h"
#include "simulation/model/StatisticsComponents.h"
#include "simulation/model/VariableComponents.h"
#include "simulation/testing/TestSimulation.h"
#include "simulation/variables/VariablesService.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"

namespace game {
namespace {

using namespace simulation;

TEST(FightReport, SummarizesTheLastFrame) {
    TestFight fight;
    Frame& f = fight.F;
    const auto stats = [&](EntityRef entity) -> TrackedStats& {
        return f.Get<StatTrackingComponent>(entity).Stats;
    };
    const EntityRef team = fight.Team(2), fighter = fight.Main(2);
    stats(team).DamageDealt = FP::FromDouble(1234.25);
    stats(team).DamageTaken = 10;
    stats(team).MaxHitStreak = 7;
    stats(team).TotalHits = 31;
    stats(fighter).Dodges = 3;
    const FP most = Variables(f).TryGetVariable(f, fighter, VariableConstants::max_hp)->GetFP();
    // A quarter of the maximum makes the main fighter's health share 0.25. The untouched bench
    // hero stays at 1, so the team's share is (0.25 + 1) / 2 = 0.625.
    Variables(f).SetVariable(f, fighter, VariableConstants::hp, most / 4);
    // The player is on the right, and his benched hero has come into play.
    f.Remove<IsBenchedComponent>(fight.Bench(2));
    f.Add<IsBenchedComponent>(fighter);

    // The times lie on both sides of the hour: 3599 seconds still fit into minutes and seconds,
    // while 3600 need a third field.
    const struct {
        int Seconds;
        const char* Text;
    } times[] = {{59, "00:59"}, {3599, "59:59"}, {3600, "01:00:00"}};
    for (const auto& [seconds, text] : times) {
        stats(fight.World()).TimeAlive = seconds;
        std::string lines;
        for (const auto& [label, value] : FightReport::GetGameStats(f, team.Index)) {
            lines += value + " ";
        }
        // Damage of 1234.25 must be rounded up, since rounding to the nearest number would give
        // 1,234.
        EXPECT_EQ(lines, std::string("1,235 10 7 31 ") + text + " ");
    }

    const auto report = FightReport::ExtractGameOverStats(f, team.Index);
    const auto number = [](const google::protobuf::Struct& from, const char* name) {
        return from.fields().at(name).number_value();
    };
    // The last pass of the loop left 3600 seconds, which the report states in milliseconds.
    EXPECT_EQ(number(report.fight_stats(), "MatchTime"), 3'600'000);
    EXPECT_EQ(number(report.left().stats(), "TotalHits"), 31);
    EXPECT_EQ(number(report.right().stats(), "TotalHits"), 0);
    EXPECT_EQ(number(report.left().main().stats(), "Dodges"), 3)
        << "counted for the position in which he started";
    EXPECT_NEAR(zek::assets::fixedpoint::common::AsFloat(report.left().main().health()), 0.25,
                0.01);
    EXPECT_NEAR(zek::assets::fixedpoint::common::AsFloat(report.left().bench().health()), 1, 0.01);
    EXPECT_NEAR(number(report.left().stats(), "Health"), 0.625, 0.01);
    EXPECT_TRUE(report.right().has_bench());
}

}  // namespace
}  // namespace game
