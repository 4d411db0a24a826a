/*
 * Counts blocked hits, clean hits and combos on fighters and their teams, and tracks which attacks
 * make up a fighter's combo. Hit callbacks raise or remove counter components, and the Update
 * methods of the three counting systems raise the recorded maxima to the counters present at that
 * moment. Hit streaks and combo counters share one set of templates. Combo progression keeps its
 * own component, reports through EndCombo and is cleared in Update once the fighter's attacks are
 * over.
 */
#include "simulation/fight/statistics/StreakSystems.h"

#include "simulation/fight/fighters/FightingUtils.h"
#include "simulation/fight/fighters/TeamUtils.h"
#include "simulation/fight/statistics/StatTracking.h"
#include "simulation/model/Events.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {

namespace {

bool IsCleanHit(const HitResult& result) {
    return result.Has(HitResultFlags::Hit) && !result.Has(HitResultFlags::Blocked);
}

// Raises the maximum of each counting entity and of the whole game. An unchanged counter has no
// further effect, so this can run in each Update: with a maximum of 4, a streak of 3 leaves 4 and
// a streak of 5 makes it 5.
template <class C>
void RaiseMaximum(Frame& f, int32_t C::*present, int32_t TrackedStats::*maximum) {
    for (auto [entity, streak, tracking] : f.Filter<C, StatTrackingComponent>()) {
        for (TrackedStats* stats : {&tracking.Stats, &StatTracking::GetGameStats(f)}) {
            stats->*maximum = std::max(stats->*maximum, streak.*present);
        }
    }
}

// Picks the component, event and fields for the templates below. The fields are pointers to
// members, so one function body serves both kinds of counter.
struct HitStreak {
    using Component = HitStreakComponent;
    using Event = EventHitStreakChanged;
    static constexpr auto Count = &HitStreakComponent::Streak;
    static constexpr auto FighterCount = &EventHitStreakChanged::FighterStreak;
    static constexpr auto TeamCount = &EventHitStreakChanged::TeamStreak;
};

struct ComboCounter {
    using Component = ComboCounterComponent;
    using Event = EventComboCounterChanged;
    static constexpr auto Count = &ComboCounterComponent::Counter;
    static constexpr auto FighterCount = &EventComboCounterChanged::FighterCombo;
    static constexpr auto TeamCount = &EventComboCounterChanged::TeamCombo;
};

template <class Streak>
void Announce(Frame& f, EntityRef fighter, EntityRef team, int32_t fighterCount,
              int32_t teamCount) {
    auto* event = f.Event<typename Streak::Event>();
    if (!event) return;
    event->Fighter = fighter;
    event->Team = team;
    event->*Streak::FighterCount = fighterCount;
    event->*Streak::TeamCount = teamCount;
}

template <class Streak>
void End(Frame& f, EntityRef fighter, EntityRef team) {
    // The team's counter decides: without one nothing was running, so no event announces a zero.
    // Callers can therefore try to end a streak as often as they like.
    if (!f.Remove<typename Streak::Component>(team)) return;
    f.Remove<typename Streak::Component>(fighter);
    Announce<Streak>(f, fighter, team, 0, 0);
}

template <class Streak>
void CountHit(Frame& f, const HitResult& result) {
    if (!IsCleanHit(result)) return;
    // The hit breaks the defending side's streak before the attacker's grows, so the event with
    // zeros comes first.
    End<Streak>(f, result.Defender, result.DefenderTeam);
    const auto add = [&f](EntityRef entity) {
        return ++(f.Add<typename Streak::Component>(entity).*Streak::Count);
    };
    const int32_t fighterCount = add(result.Attacker);
    const int32_t teamCount = add(result.AttackerTeam);
    Announce<Streak>(f, result.Attacker, result.AttackerTeam, fighterCount, teamCount);
}

}  // namespace

void BlockStreakSystem::Update(Frame& f) {
    RaiseMaximum(f, &BlockStreakComponent::Streak, &TrackedStats::MaxBlockStreak);
}

void BlockStreakSystem::OnHitResult(Frame& f, const HitResult& result, const DamageBreakdown&) {
    if (!result.Has(HitResultFlags::Hit)) return;
    // A block raises and a clean hit resets the counters of team and defender alike.
    for (const EntityRef entity : {result.DefenderTeam, result.Defender}) {
        if (result.Has(HitResultFlags::Blocked)) {
            ++f.Add<BlockStreakComponent>(entity).Streak;
        } else {
            f.Remove<BlockStreakComponent>(entity);
        }
    }
}

void HitStreakSystem::Update(Frame& f) {
    RaiseMaximum(f, HitStreak::Count, &TrackedStats::MaxHitStreak);
}

void HitStreakSystem::OnHitPreDamage(Frame& f, const HitResult& result) {
    CountHit<HitStreak>(f, result);
}

void ComboCounterSystem::Update(Frame& f) {
    if (!f.Count<ComboCounterComponent>()) return;
    for (auto [entity, fighter] : f.Filter<FighterComponent>()) {
        if (!fighter.Enabled) {
            // A disabled fighter loses just its own counter. The team's combo can go on through a
            // teammate, so the event still carries the team's count.
            if (!f.Remove<ComboCounterComponent>(entity)) continue;
            const auto* counter = f.TryGet<ComboCounterComponent>(fighter.Team);
            Announce<ComboCounter>(f, entity, fighter.Team, 0, counter ? counter->Counter : 0);
        } else if (!Variables(f).GetBool(f, entity, VariableConstants::hit_stun)) {
            // This fighter is out of hit stun, so the combo against its side is over. End does
            // nothing unless the enemy team has a counter.
            const EntityRef enemyTeam = TeamUtils::GetEnemyTeam(f, fighter.Team);
            End<ComboCounter>(f, TeamUtils::GetMainFighter(f, enemyTeam), enemyTeam);
        }
    }
    RaiseMaximum(f, ComboCounter::Count, &TrackedStats::MaxCombo);
}

void ComboCounterSystem::OnHitResult(Frame& f, const HitResult& result, const DamageBreakdown&) {
    CountHit<ComboCounter>(f, result);
}

namespace {

void UpdateComboStats(Frame& f, EntityRef fighter, const ComboProgressionTrackerComponent& combo) {
    static constexpr int32_t TrackedStats::*counts[] = {
        &TrackedStats::OneHitCombos, &TrackedStats::TwoHitCombos, &TrackedStats::ThreeHitCombos,
        &TrackedStats::FourHitCombos, &TrackedStats::FiveHitCombos};
    // Throws and tag-ins don't count here. Three lights and two mediums make 5 and raise
    // counts[4], FiveHitCombos, whereas a lone throw makes 0 and is left out.
    const int32_t hits = combo.LightAttacks + combo.MediumAttacks;
    if (hits < 1 || hits > std::ssize(counts)) return;
    const bool isGreat = hits == 5 && ComboProgressionTrackerSystem::IsGreatCombo(combo);
    StatTracking::Update(f, fighter, FightingUtils::GetTeamEntity(f, fighter),
                         [&](TrackedStats& stats) {
                             ++(stats.*counts[hits - 1]);
                             stats.GreatCombos += isGreat;
                         });
}

void EndCombo(Frame& f, EntityRef fighter, const ComboProgressionTrackerComponent& combo) {
    UpdateComboStats(f, fighter, combo);
    auto* event = f.Event<EventComboProgressionEnded>();
    if (!event) return;
    event->Fighter = fighter;
    event->NumLightAttacks = combo.LightAttacks;
    event->NumMediumAttacks = combo.MediumAttacks;
    event->DidHeavy = combo.DidHeavy;
    event->DidTagIn = combo.DidTagIn;
}

}  // namespace

bool ComboProgressionTrackerSystem::RegularComboEnded(
    const ComboProgressionTrackerComponent& combo) {
    return combo.LightAttacks == 4 || combo.MediumAttacks == 2 || combo.DidTagIn || combo.DidHeavy;
}

// The flags add 1 each. Three lights, a medium and a heavy reach 5 and qualify; four lights and a
// medium also reach 5, but fail the second condition.
bool ComboProgressionTrackerSystem::IsGreatCombo(const ComboProgressionTrackerComponent& combo) {
    return combo.LightAttacks + combo.MediumAttacks + combo.DidHeavy + combo.DidTagIn >= 5 &&
           (combo.MediumAttacks == 2 || combo.DidHeavy || combo.DidTagIn);
}

void ComboProgressionTrackerSystem::Update(Frame& f) {
    for (auto [entity, fighter, active] : f.Filter<FighterComponent, IsActiveComponent>()) {
        auto& combo = f.Add<ComboProgressionTrackerComponent>(entity);
        if (!combo.Progression || fighter.LightAttackIndex != -1 ||
            fighter.MediumAttackIndex != -1 || FightingUtils::IsTaggingIn(f, entity)) {
            continue;
        }
        // OnHitPreDamage has already reported a combo that meets RegularComboEnded, so just one
        // that stopped short is reported here, before the reset clears its numbers.
        if (!RegularComboEnded(combo)) EndCombo(f, entity, combo);
        combo = {};
    }
}

void ComboProgressionTrackerSystem::OnHitPreDamage(Frame& f, const HitResult& result) {
    if (!result.Has(HitResultFlags::Hit)) return;
    const EntityRef attacker = result.Attacker;
    if ((result.AttackType == AttackType::AirMedium && result.AttackIndex == 0) ||
        (result.AttackType == AttackType::AirLight && result.AttackIndex == 3)) {
        StatTracking::Update(f, attacker, result.AttackerTeam,
                             [](TrackedStats& stats) { ++stats.FullAerialCombos; });
    }
    const auto& fighter = f.Get<FighterComponent>(attacker);
    auto& combo = f.Add<ComboProgressionTrackerComponent>(attacker);
    const int32_t before = combo.Progression;
    // Indices start at 0: a light index of 2 gives 3 lights. A later index of -1 gives 0, and max
    // keeps the count from falling back to it.
    combo.LightAttacks = std::max(combo.LightAttacks, fighter.LightAttackIndex + 1);
    combo.MediumAttacks = std::max(combo.MediumAttacks, fighter.MediumAttackIndex + 1);
    combo.DidHeavy = combo.DidHeavy || result.AttackType == AttackType::Throw;
    combo.DidTagIn = combo.DidTagIn || result.AttackType == AttackType::TagIn;
    combo.Progression = combo.LightAttacks + combo.MediumAttacks + combo.DidHeavy + combo.DidTagIn;
    // Another hit of the same attack changes nothing, so it neither sends an event nor ends the
    // combo again.
    if (combo.Progression == before) return;
    if (auto* event = f.Event<EventComboProgressionChanged>()) {
        event->Fighter = attacker;
        event->Progression = combo.Progression;
    }
    if (RegularComboEnded(combo)) EndCombo(f, attacker, combo);
}

void ComboProgressionTrackerSystem::OnTagOut(Frame& f, EntityRef, EntityRef tagInEntity,
                                             EntityRef tagOutEntity, TagInType) {
    const auto* combo = f.TryGet<ComboProgressionTrackerComponent>(tagOutEntity);
    if (!combo) return;
    // Passes a copy, so Set doesn't depend on the storage that the pointer refers to. Removing the
    // old component keeps Update from ending the same combo for the fighter who left.
    f.Set(tagInEntity, ComboProgressionTrackerComponent(*combo));
    f.Remove<ComboProgressionTrackerComponent>(tagOutEntity);
}

}  // namespace simulation
