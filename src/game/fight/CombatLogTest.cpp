/*
 * Tests the combat log in two ways. The first test calls the combat log system directly on a test
 * frame, collects the raised events with `Read` and compares the exact JSON. The second plays a
 * whole fight between computers through the runners and checks that nothing is added to the log
 * once the fight is decided.
 */
#include "game/fight/CombatLog.h"

#include <gtest/gtest.h>

#include "simulation/fight/commands/FightCommands.h"
#include "simulation/fight/statistics/CombatLog.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/model/StatisticsComponents.h"
#include "simulation/session/Runners.h"
#include "simulation/setup/FightData.h"
#include "simulation/testing/TestSimulation.h"

namespace game {
namespace {

using namespace simulation;

struct LoggedFight : TestSimulation {
    // Creates an entity with just the two components from which the log builds a name such as
    // "Team 1 Borin".
    EntityRef Fighter(const char* name, int team) {
        const EntityRef fighter = F.Create();
        F.Add<DebugNameComponent>(fighter).Name = name;
        F.Add<TeamMember>(fighter).TeamID = team;
        return fighter;
    }
    /// Adds the events since the last call to the log.
    void Read() {
        for (const auto& event : F.Context().Events) {
            if (const auto* record = dynamic_cast<const EventCombatLog*>(event.get())) {
                Log.Add(F, *record);
            }
        }
        // Without this, the next call would add the same events again.
        F.Context().Events.clear();
    }
    CombatLog Log;
};

TEST(CombatLogs, AreWrittenInTheServersFormat) {
    LoggedFight fight;
    fight.Read();
    CombatLog log;
    EXPECT_EQ(log.ToJson(), "{ \"events\" : []}");

    Frame& f = fight.F;
    // The quotes in the name check that text is escaped in the JSON but not in the summary.
    const EntityRef aska = fight.Fighter("Aska \"Tide\"", 0), borin = fight.Fighter("Borin", 1);
    CombatLogSystem system;
    HitResult hit{.Attacker = aska, .AttackSource = aska, .Defender = borin};
    // This is the largest value below 1, and 21845 below is just under a third. They check that
    // fractions are shortened to "0.99998" and "0.33333".
    hit.Damage = base::FP::FromRaw(65535);
    hit.Flags = HitResultFlags::Hit | HitResultFlags::Crit;
    system.OnHitResult(
        f, hit, {.Base = 10, .Final = hit.Damage, .PreMitigation = base::FP::FromRaw(21845)});
    fight.Read();
    // Neither the entity nor attack type 10 has a name, so the log shows "Unknown Entity" and the
    // quoted number. The expected text has no "Tags", as this type can't have any.
    system.OnAttackStarted(f, EntityRef(), static_cast<AttackType>(10), 2);
    fight.Read();
    system.ModifyHealthTicked(f, aska, borin, 1, HealthModificationType::Damage, {}, {}, {});
    fight.Read();
    // The simulation doesn't advance between the three events, so they share one tick.
    const std::string tick = std::to_string(fight.Log.Records()[0].Tick);
    EXPECT_EQ(fight.Log.ToJson(),
              "{ \"events\" : [{\"Tick\": " + tick +
                  ",\"EventType\": \"HitResolved\",\"Source\":\"Team 0 Aska \\\"Tide\\\"\","
                  "\"Target\":\"Team 1 Borin\",\"Damage\":0.99998,\"HitFlags\":\"Hit, Crit\","
                  "\"BaseDamage\":10,\"PreMitigationDamage\":0.33333,\"Tags\": []},{\"Tick\": " +
                  tick +
                  ",\"EventType\": \"AttackStarted\",\"Source\":\"Unknown Entity\","
                  "\"AttackType\":\"10\",\"AttackIndex\":2},{\"Tick\": " +
                  tick +
                  ",\"EventType\": \"ModifyHealth\",\"Source\":\"Team 0 Aska \\\"Tide\\\"\","
                  "\"Target\":\"Team 1 Borin\",\"Damage\":1,\"Script\":\"Unkown Asset\","
                  "\"BaseDamage\":0,\"PreMitigationDamage\":0,\"Tags\": []}]}");
    EXPECT_EQ(SummaryOf(fight.Log.Records()[0]),
              "Team 0 Aska \"Tide\" hit Team 1 Borin for 0.99998");
}

// Events after the end of the fight, while the winners cheer, aren't logged.
TEST(CombatLogs, EndWithTheFight) {
    const auto content = std::make_shared<TestContent>();
    AssetDatabase& assets = content->Assets;
    const auto& fight = *assets.FindByPath<FightData>("Lattix/DB/Fights/Computers");
    const auto config = std::make_shared<RuntimeConfig>();
    config->Map.Id = assets.IdOf("Lattix/DB/Maps/Courtyard");
    config->SimulationConfig.Id = assets.IdOf("Lattix/DB/Configs/SimulationConfig");
    config->PlayerCount = 2;
    config->Seed = 6;  // with this seed the loser is soaked at the end
    config->SkipIntros = true;
    auto& runners = Runners::Instance();
    const auto log = std::make_shared<CombatLog>();
    const auto following = CombatLog::Follow(log);
    int end = 0;
    const auto over = runners.OnEvent<EventGameOver>(
        [&](const EventGameOver& event, const Session&) { end = event.Tick; });
    const auto session = runners.Start({.Id = FIGHT_RUNNER,
                                        .Rules = {content, &content->Rules},
                                        .Assets = {content, &content->Assets},
                                        .RuntimeConfig = config,
                                        .PlayerCount = 2});
    session->AddPlayer(0, fight.Left);
    session->AddPlayer(1, fight.Right);
    // Allows at most 6000 steps of 1/60 second, or 100 seconds, and stops as soon as the end is
    // reported.
    for (int tick = 0; tick < 100 * 60 && !end; ++tick) {
        runners.Update(1.0 / 60);
        // The ready commands are sent once, a few steps after the players were added. The
        // `continue` still evaluates the loop's condition, so the end isn't missed.
        if (tick != 5) continue;
        for (const PlayerRef player : {0, 1}) {
            session->SendCommand(player, std::make_shared<CommandPlayerReady>());
        }
    }
    // If the fight didn't end, the comparison below would prove nothing.
    ASSERT_GT(end, 0);
    const size_t count = log->Records().size();
    // Runs the session beyond the end, where the soaked loser could still cause events.
    runners.Update(10);
    runners.Shutdown(FIGHT_RUNNER);
    EXPECT_EQ(log->Records().size(), count);
}

}  // namespace
}  // namespace game
