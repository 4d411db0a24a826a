#include "game/fight/CombatLog.h"

#include <gtest/gtest.h>

#include "simulation/fight/statistics/CombatLog.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/model/StatisticsComponents.h"
#include "simulation/testing/TestSimulation.h"

namespace game {
namespace {

using namespace simulation;

struct LoggedFight : TestSimulation {
    EntityRef Fighter(const char* name, int team) {
        const EntityRef fighter = F.Create();
        F.Add<DebugNameComponent>(fighter).Name = name;
        F.Add<TeamMember>(fighter).TeamID = team;
        return fighter;
    }
    /// Takes what the simulation has told since the last time.
    void Read() {
        for (const auto& event : F.Context().Events) {
            if (const auto* record = dynamic_cast<const EventCombatLog*>(event.get())) {
                Log.Add(F, *record);
            }
        }
        F.Context().Events.clear();
    }
    CombatLog Log;
};

TEST(CombatLogs, AreWrittenAsTheServerKeepsThem) {
    LoggedFight fight;
    fight.Read();
    CombatLog log;
    EXPECT_EQ(log.ToJson(), "{ \"events\" : []}");

    Frame& f = fight.F;
    const EntityRef aska = fight.Fighter("Aska \"Tide\"", 0), borin = fight.Fighter("Borin", 1);
    CombatLogSystem system;
    HitResult hit{.Attacker = aska, .AttackSource = aska, .Defender = borin};
    hit.Damage = base::FP::FromRaw(65535);
    hit.Flags = HitResultFlags::Hit | HitResultFlags::Crit;
    system.OnHitResult(
        f, hit, {.Base = 10, .Final = hit.Damage, .PreMitigation = base::FP::FromRaw(21845)});
    fight.Read();
    system.OnAttackStarted(f, EntityRef(), static_cast<AttackType>(10), 2);
    fight.Read();
    const std::string tick = std::to_string(fight.Log.Records()[0].Tick);
    EXPECT_EQ(fight.Log.ToJson(),
              "{ \"events\" : [{\"Tick\": " + tick +
                  ",\"EventType\": \"HitResolved\",\"Source\":\"Team 0 Aska \\\"Tide\\\"\","
                  "\"Target\":\"Team 1 Borin\",\"Damage\":0.99998,\"HitFlags\":\"Hit, Crit\","
                  "\"BaseDamage\":10,\"PreMitigationDamage\":0.33333,\"Tags\": []},{\"Tick\": " +
                  tick +
                  ",\"EventType\": \"AttackStarted\",\"Source\":\"Unknown Entity\","
                  "\"AttackType\":\"10\",\"AttackIndex\":2}]}");
    EXPECT_EQ(SummaryOf(fight.Log.Records()[0]),
              "Team 0 Aska \"Tide\" hit Team 1 Borin for 0.99998");
}

}  // namespace
}  // namespace game
