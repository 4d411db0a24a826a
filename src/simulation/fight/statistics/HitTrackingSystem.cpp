/*
 * Turns hit results into statistics for fighters, teams and the match. Damage, clean hits and
 * blocks are added as soon as a hit is reported, but the outcome of an attack is known only after
 * its last hit. So OnHitResult collects outcomes under the ability's instance ID, Update closes
 * the entries whose ability no longer runs, and OnGameEnd closes the rest. The second system adds
 * up damage dealt and taken and doesn't use the collected entries.
 */
#include "simulation/fight/statistics/HitTrackingSystem.h"

#include "simulation/fight/combat/Throws.h"
#include "simulation/fight/effects/HitEventEffectData.h"
#include "simulation/fight/fighters/FightingUtils.h"
#include "simulation/fight/statistics/StatTracking.h"
#include "simulation/model/EffectComponents.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {

namespace {

/// Returns null if no statistics are kept for this type of attack.
AttackTypeData* GetAttackData(TrackedStats& stats, AttackType type) {
    switch (type) {
        case AttackType::Light:
            return &stats.LightAttacks;
        case AttackType::Medium:
            return &stats.MediumAttacks;
        case AttackType::Throw:
            return &stats.HeavyAttacks;
        case AttackType::AirLight:
        case AttackType::AirMedium:
            return &stats.AerialAttacks;
        case AttackType::Special:
        case AttackType::AirSpecial:
            return &stats.Specials;
        default:
            return nullptr;
    }
}

void AddResult(Frame& f, const HitResult& result, InProgressMoveStats& move) {
    const HitEventEffectData* data = f.FindAsset(result.HitData.OriginalStaticData);
    // Without its asset a hit has weight 0 but is still counted, so TrackStat can fall back on the
    // counts.
    const FP weight = data ? data->DamagePercent : FP();
    const auto add = [&](FP& sum, int32_t& count) {
        move.Weight += weight;
        sum += weight;
        ++count;
    };
    // The order matters: a blocked hit may carry the Hit flag as well and must count as blocked.
    // The grab of a throw and results without an outcome add nothing.
    if (result.Has(HitResultFlags::Missed)) {
        add(move.Misses, move.MissResults);
    } else if (result.Has(HitResultFlags::Blocked)) {
        add(move.Blocked, move.BlockedResults);
    } else if (result.Has(HitResultFlags::Hit) &&
               !(result.AttackType == AttackType::Throw && HitResults::IsGrabHit(result))) {
        add(move.Hits, move.HitResults);
    }
}

/// Counts a finished attack as a single one, divided according to the outcomes of its hits.
void TrackStat(Frame& f, const InProgressMoveStats& move) {
    // Weights of 0.25 blocked and 0.75 hit give shares of 0.25 and 0.75. If both are 0, the counts
    // decide, and each gets 1 / 2.
    const bool isWeighted = move.Weight > 0;
    const FP total =
        isWeighted ? move.Weight : FP(move.HitResults + move.MissResults + move.BlockedResults);
    const auto share = [&](FP weight, int32_t count) {
        return (isWeighted ? weight : FP(count)) / total;  // 0 / 0 is 0 in fixed-point arithmetic
    };
    StatTracking::Update(f, move.Fighter, FightingUtils::GetTeamEntity(f, move.Fighter),
                         [&](TrackedStats& stats) {
                             AttackTypeData* data = GetAttackData(stats, move.AttackType);
                             if (!data) return;
                             ++data->Attempted;
                             data->Hit += share(move.Hits, move.HitResults);
                             data->Missed += share(move.Misses, move.MissResults);
                             data->Blocked += share(move.Blocked, move.BlockedResults);
                         });
}

}  // namespace

void HitTrackingSystem::Update(Frame& f, EntityRef, StatTrackingManager& manager) {
    manager.CleanOldMovesTimer -= f.DeltaTime();
    if (manager.CleanOldMovesTimer > 0) return;
    manager.CleanOldMovesTimer = CLEAR_MOVES_PERIOD;

    _running.clear();
    // An ability can outlast the fighter's move while an entity, such as a projectile, still
    // belongs to it, so both sources are needed.
    for (auto [entity, ability] : f.Filter<AbilityEntityComponent>()) {
        _running.push_back(ability.AbilityInstanceID);
    }
    for (auto [entity, machine] : f.Filter<FighterStateMachineComponent>()) {
        _running.push_back(machine.Context.AbilityInstanceID);
    }
    // The binary search below needs sorted IDs; duplicates do no harm.
    std::ranges::sort(_running);
    const auto moves = f.Resolve(manager.StatsByInstanceId);
    for (const auto& [link, id, move] : moves) {
        if (std::ranges::binary_search(_running, id)) continue;
        TrackStat(f, move);
        // The ID refers into the entry being removed, so Remove gets a copy.
        moves.Remove(uint32_t{id});
    }
}

void HitTrackingSystem::OnHitResult(Frame& f, const HitResult& result, const DamageBreakdown&) {
    // Hits without an instance ID can't be grouped into an attack, but still count below.
    if (result.AbilityInstanceID) {
        const auto moves = f.Resolve(f.GetSingleton<StatTrackingManager>().StatsByInstanceId);
        InProgressMoveStats& move = moves.GetOrAdd(result.AbilityInstanceID);
        // A new entry has no fighter yet; its first hit sets the attacker and the type for the
        // whole attack.
        if (!move.Fighter) {
            move.Fighter = result.Attacker;
            move.AttackType = result.AttackType;
        }
        AddResult(f, result, move);
    }
    if (result.Has(HitResultFlags::Blocked)) {
        // Counted per hit, so an attack with two blocked hits adds 2.
        StatTracking::Update(f, result.Defender, result.DefenderTeam,
                             [](TrackedStats& stats) { ++stats.NumAttacksBlocked; });
    }
    const bool isCleanHit = result.Has(HitResultFlags::Hit) && !result.Has(HitResultFlags::Blocked);
    StatTracking::Update(f, result.Attacker, result.AttackerTeam, [&](TrackedStats& stats) {
        stats.TotalHits += isCleanHit;
        AttackTypeData* data = GetAttackData(stats, result.AttackType);
        if (data) data->TotalDamage += result.Damage;
    });
}

void HitTrackingSystem::OnGameEnd(Frame& f) {
    // Closes attacks that are still running as well, which would otherwise be missing from the
    // final statistics.
    const auto moves = f.Resolve(f.GetSingleton<StatTrackingManager>().StatsByInstanceId);
    for (const auto& [link, id, move] : moves) {
        TrackStat(f, move);
        moves.Remove(uint32_t{id});
    }
}

void DamageTrackingSystem::OnHitResult(Frame& f, const HitResult& result, const DamageBreakdown&) {
    // Blocked hits pass if they carry the Hit flag too.
    if (!result.Has(HitResultFlags::Hit)) return;
    const bool isCombination =
        Variables(f).GetBool(f, result.AttackerTeam, VariableConstants::synergy_surge);
    StatTracking::Update(f, result.Attacker, result.AttackerTeam, [&](TrackedStats& stats) {
        stats.DamageDealt += result.Damage;
        if (isCombination) stats.ComboTagTotalDamage += result.Damage;
    });
    // The same amount goes to both sides, so what one team deals equals what the other takes.
    StatTracking::Update(f, result.Defender, result.DefenderTeam,
                         [&](TrackedStats& stats) { stats.DamageTaken += result.Damage; });
}

}  // namespace simulation
