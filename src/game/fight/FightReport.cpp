/*
 * Turns the state of a simulation frame into a report for the server and into the lines of
 * statistics shown to the player. ExtractGameOverStats fills the part about the fight first, then
 * the heroes, then the teams, whose health is averaged from the heroes already in the report. The
 * Add helpers write into protobuf structs that refuse a repeated name, so statistics that share a
 * struct need distinct names. Teams are told apart by the entity index of the left one.
 */
#include "game/fight/FightReport.h"

#include <cmath>

#include "base/CompositeFormat.h"
#include "game/diagnostics/PerfMonitor.h"
#include "platform/assets/Fixed.h"
#include "platform/core/net/ProtobufUtils.h"
#include "simulation/core/Frame.h"
#include "simulation/fight/statistics/Telemetry.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/model/MatchComponents.h"
#include "simulation/model/StatisticsComponents.h"
#include "simulation/model/VariableComponents.h"
#include "simulation/setup/RuntimeConfig.h"
#include "simulation/variables/VariablesService.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"
#include "ui/core/strings/FightStrings.h"
#include "ui/core/strings/StringUtils.h"

namespace game {
namespace {

using namespace simulation;
using namespace trov::assets::fighting::common::encounters;
using google::protobuf::Struct;

using Vars = google::protobuf::Map<std::string, zek::assets::fixedpoint::common::Fixed>;

/// Adds a value to the struct. Throws if the name is already taken.
template <class T>
void Add(Struct& stats, std::string_view name, const T& value) {
    platform::StructUtils::Add(stats, name, *base::TypeOf<T>, &value);
}
// As a plain overload it is preferred to the template for FP values. They are stored as floats, so
// some precision of the fixed-point number can be lost.
void Add(Struct& stats, std::string_view name, FP value) {
    Add(stats, name, static_cast<float>(value.ToDouble()));
}

/// Adds the statistics that visual scripts have counted.
void AddDynamicStats(const Frame& f, EntityRef entity, Struct& stats) {
    const auto* const telemetry = f.TryGet<TelemetryComponent>(entity);
    if (!telemetry) return;
    for (const auto& [next, key, value] : f.Resolve(telemetry->Stats)) {
        // These names come from assets and land in the same struct as the fixed statistics.
        // Because Add throws on a taken name, a definition for a hero must not be called
        // TotalHits, for example.
        if (const auto* const definition = f.FindAsset(key)) Add(stats, definition->Value, value);
    }
}

/// Adds the variables that persist after the fight.
void AddPersistentVars(const Frame& f, EntityRef entity, Vars& vars) {
    const auto* const registry = f.TryGet<VariableRegistryComponent>(entity);
    if (!registry) return;
    for (const auto& [next, variable, holder] : f.Resolve(registry->Variables)) {
        const auto* const definition = f.FindAsset(variable);
        if (!definition || !definition->IsPersistent) continue;
        const auto value = Variables(f).TryGetVariable(f, entity, variable);
        // The key is the variable's id in 16 hexadecimal digits, so 255 becomes 00000000000000FF.
        // A registered variable without a value is reported as 0 instead of being left out.
        vars[base::CompositeFormat("{0:X16}", variable.Id.Value)] =
            zek::assets::fixedpoint::common::ToFixed(value ? value->GetFP() : FP());
    }
}

// Joins the kind and a suffix to form the names, so HeavyAttacks yields HeavyAttacksAttempted,
// HeavyAttacksHit and so on. Each kind may be added only once per struct.
void AddAttacks(Struct& stats, const std::string& kind, const AttackTypeData& attacks) {
    Add(stats, kind + "Attempted", attacks.Attempted);
    Add(stats, kind + "Hit", attacks.Hit);
    Add(stats, kind + "Missed", attacks.Missed);
    Add(stats, kind + "Blocked", attacks.Blocked);
    Add(stats, kind + "TotalDamage", attacks.TotalDamage);
}

// Health isn't part of the tracked statistics, so the caller passes the share of the maximum that
// HealthOf computes.
void AddCharacterStats(Struct& stats, const TrackedStats& tracked, FP health) {
    Add(stats, "TotalHits", tracked.TotalHits);
    Add(stats, "MaxHitStreak", tracked.MaxHitStreak);
    Add(stats, "MaxCombo", tracked.MaxCombo);
    Add(stats, "DamageDealt", tracked.DamageDealt);
    Add(stats, "DamageTaken", tracked.DamageTaken);
    Add(stats, "AliveTime", tracked.TimeAlive);
    Add(stats, "ActiveTime", tracked.ActiveTime);
    Add(stats, "EnergyTimeSpentFull", tracked.TimeWithFullEnergy);
    Add(stats, "Health", health);
    Add(stats, "BlockingTime", tracked.TimeSpentBlocking);
    Add(stats, "BlockingNumAttackedBlocked", tracked.NumAttacksBlocked);
    Add(stats, "HeavyEscaped", tracked.HeavyEscaped);
    Add(stats, "TagInsOffensive", tracked.OffensiveTagIns);
    Add(stats, "TagInsNeutral", tracked.NeutralTagIns);
    Add(stats, "ComboTags", tracked.ComboTags);
    Add(stats, "ComboTagTotalDamage", tracked.ComboTagTotalDamage);
    Add(stats, "SuperTags", tracked.SuperTags);
    Add(stats, "Dodges", tracked.Dodges);
    Add(stats, "Dashes", tracked.Dashes);
    AddAttacks(stats, "HeavyAttacks", tracked.HeavyAttacks);
    AddAttacks(stats, "LightAttacks", tracked.LightAttacks);
    AddAttacks(stats, "MediumAttacks", tracked.MediumAttacks);
    AddAttacks(stats, "AerialAttacks", tracked.AerialAttacks);
    AddAttacks(stats, "Specials", tracked.Specials);
    Add(stats, "OneHitCombos", tracked.OneHitCombos);
    Add(stats, "TwoHitCombos", tracked.TwoHitCombos);
    Add(stats, "ThreeHitCombos", tracked.ThreeHitCombos);
    Add(stats, "FourHitCombos", tracked.FourHitCombos);
    Add(stats, "FiveHitCombos", tracked.FiveHitCombos);
    Add(stats, "GreatCombos", tracked.GreatCombos);
    Add(stats, "FullAerialCombos", tracked.FullAerialCombos);
}

void AddTeamStats(Struct& stats, const TrackedStats& tracked, float health) {
    Add(stats, "DamageDealt", tracked.DamageDealt);
    Add(stats, "DamageTaken", tracked.DamageTaken);
    Add(stats, "MaxHitStreak", tracked.MaxHitStreak);
    Add(stats, "MaxBlockStreak", tracked.MaxBlockStreak);
    Add(stats, "TotalHits", tracked.TotalHits);
    Add(stats, "Health", health);
    Add(stats, "ComboTags", tracked.ComboTags);
    Add(stats, "ComboTagTotalDamage", tracked.ComboTagTotalDamage);
    Add(stats, "SuperTags", tracked.SuperTags);
}

/// Returns true if the hero began the fight on the bench. Heroes swap places during a fight, but
/// the server identifies them by their initial positions.
bool StartedOnBench(const Frame& f, EntityRef fighter, const FighterComponent& component,
                    const FighterIdentifierComponent& identity) {
    const auto* const link = f.TryGet<PlayerLink>(component.Team);
    const auto* const player =
        link ? f.Context().RuntimePlayer<RuntimePlayer>(link->Player) : nullptr;
    // Ids can only tell the heroes apart if they differ; otherwise, or if neither matches, the
    // current bench state decides. With main A and bench B, B still counts as bench after a tag,
    // although it is now the one fighting.
    if (player && player->MainCharacter.Identifier != player->BenchCharacter.Identifier) {
        const std::string id = identity.Identifier.ToString();
        if (!id.empty() && id == player->MainCharacter.Identifier) return false;
        if (!id.empty() && id == player->BenchCharacter.Identifier) return true;
    }
    return f.Has<IsBenchedComponent>(fighter);
}

// Returns the share of the maximum that is left: 450 of 600 gives 0.75. A missing or zero maximum
// gives 0, which avoids a division by zero.
FP HealthOf(const Frame& f, EntityRef fighter) {
    const auto read = [&](AssetRef<VariableDef> variable) {
        const auto value = Variables(f).TryGetVariable(f, fighter, variable);
        return value ? value->GetFP() : FP();
    };
    const FP most = read(VariableConstants::max_hp);
    return most == 0 ? FP() : read(VariableConstants::hp) / most;
}

/// Returns the average health of the team's heroes.
float HealthOf(const FightResolveTeam& team) {
    // A knocked-out bench hero still counts: 0.8 and 0 give 0.4. Without a bench hero the main
    // one's health is used as it is, not halved.
    const float main = AsFloat(team.main().health());
    return team.has_bench() ? (main + AsFloat(team.bench().health())) / 2 : main;
}

void AddFightStats(const Frame& f, EntityRef world, Struct& stats) {
    const auto* const killed = f.TryGet<KilledByAttackComponent>(world);
    // Whole milliseconds, rounded down: 1.2345 seconds become 1234.
    Add(stats, "MatchTime", static_cast<int32_t>(std::floor(FightReport::GetMatchTime(f) * 1000)));
    Add(stats, "FinisherWasSpecial",
        int32_t{killed && killed->AttackType == AttackType::Special ? 1 : 0});
    // Both capacity entries get this fixed product, and the free count is what the used entities
    // leave of it.
    constexpr int32_t capacity = kMaxChunks * kChunkSize;
    Add(stats, "EntityCapacity", capacity);
    Add(stats, "EntityCapacityActual", capacity);
    Add(stats, "EntityUsedCount", int32_t{f.EntityCount()});
    Add(stats, "EntityFreeCount", capacity - f.EntityCount());
    AddDynamicStats(f, world, stats);
}

}  // namespace

// The time alive tracked for the world entity serves as the length of the match. It is 0 if the
// world has no tracked statistics.
double FightReport::GetMatchTime(const Frame& frame) {
    const auto* const tracked =
        frame.TryGet<StatTrackingComponent>(frame.SingletonEntity<WorldComponent>());
    return tracked ? tracked->Stats.TimeAlive.ToDouble() : 0;
}

std::vector<ui::GameStat> FightReport::GetGameStats(const Frame& frame, std::uint32_t leftTeam) {
    std::vector<ui::GameStat> lines;
    for (const auto [entity, tracked, team] :
         frame.Filter<StatTrackingComponent, TeamComponent>()) {
        // At most one team has this index; if none does, the result holds just the match time.
        if (static_cast<std::uint32_t>(entity.Index) != leftTeam) continue;
        const TrackedStats& stats = tracked.Stats;
        // Rounds up, so a small remainder of damage isn't hidden: 12.1 is shown as 13 and 0.2 as
        // 1.
        const auto whole = [](FP value) {
            return ui::StringUtils::FormatNumber(static_cast<int64_t>(std::ceil(value.ToDouble())));
        };
        lines = {{ui::BannerStrings::DamageGiven, whole(stats.DamageDealt)},
                 {ui::BannerStrings::DamageReceived, whole(stats.DamageTaken)},
                 {ui::BannerStrings::MaxStreak, ui::StringUtils::FormatNumber(stats.MaxHitStreak)},
                 {ui::BannerStrings::TotalHits, ui::StringUtils::FormatNumber(stats.TotalHits)}};
    }
    const int seconds = static_cast<int>(GetMatchTime(frame));
    // Fractions of a second were cut off above. 3725 seconds give 1 hour and 02:05, shown as
    // 01:02:05, while 125 seconds have no full hour and show 02:05.
    const int hours = seconds / 3600;
    const std::string minutes =
        base::CompositeFormat("{0:00}:{1:00}", seconds / 60 % 60, seconds % 60);
    lines.push_back({ui::BannerStrings::MatchTime,
                     hours > 0 ? base::CompositeFormat("{0:00}:{1}", hours, minutes) : minutes});
    return lines;
}

FightEncounterResolveData FightReport::ExtractGameOverStats(const Frame& frame,
                                                            std::uint32_t leftTeam) {
    FightEncounterResolveData report;
    const EntityRef world = frame.SingletonEntity<WorldComponent>();
    AddFightStats(frame, world, *report.mutable_fight_stats());
    AddPersistentVars(frame, world, *report.mutable_mission_scoped_activity_vars());
    *report.mutable_perf_stats() =
        platform::StructUtils::ConvertToStruct(PerfMonitor::Fight().GetPerfStats());
    // Every team other than the left one is written to the right side, so a wrong index would put
    // both teams there.
    const auto sideOf = [&](EntityRef team) {
        return static_cast<std::uint32_t>(team.Index) == leftTeam ? report.mutable_left()
                                                                  : report.mutable_right();
    };

    for (const auto [entity, fighter, identity] :
         frame.Filter<FighterComponent, FighterIdentifierComponent>()) {
        FightResolveTeam& side = *sideOf(fighter.Team);
        // Only the chosen branch calls its mutable accessor, so a team without a bench hero keeps
        // has_bench false, which the average of the team's health relies on.
        FightResolveCharacter& hero = StartedOnBench(frame, entity, fighter, identity)
                                          ? *side.mutable_bench()
                                          : *side.mutable_main();
        // If two fighters map to the same slot, the later one replaces the earlier. Without
        // clearing, Add would throw on the repeated names.
        hero.Clear();
        const FP health = HealthOf(frame, entity);
        hero.set_character(identity.Template.ToString());
        *hero.mutable_health() = zek::assets::fixedpoint::common::ToFixed(health);
        if (const auto* const tracked = frame.TryGet<StatTrackingComponent>(entity)) {
            AddCharacterStats(*hero.mutable_stats(), tracked->Stats, health);
        }
        AddDynamicStats(frame, entity, *hero.mutable_stats());
        AddPersistentVars(frame, entity, *hero.mutable_mission_scoped_activity_vars());
    }
    // Must follow the loop over the heroes, since HealthOf reads their health from the report;
    // before it, each team would get 0.
    for (const auto [entity, tracked, team] :
         frame.Filter<StatTrackingComponent, TeamComponent>()) {
        FightResolveTeam& side = *sideOf(entity);
        AddTeamStats(*side.mutable_stats(), tracked.Stats, HealthOf(side));
        AddDynamicStats(frame, entity, *side.mutable_stats());
        AddPersistentVars(frame, entity, *side.mutable_mission_scoped_activity_vars());
    }
    return report;
}

}  // namespace game
