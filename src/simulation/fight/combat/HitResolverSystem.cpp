/*
 * Decides which of the hits pending in a tick count, and in what order. `Update` turns the events
 * into results, lets signal handlers respond, sets the flags again and sorts the results by
 * priority and start frame. It then cuts outranked hits off the end of the list, marks trades, and
 * passes the rest to `ProcessHitResult`. Missed throws and the effects of a trade follow last,
 * because they depend on what the applied hits did.
 */
#include "simulation/fight/combat/HitResolution.h"
#include "simulation/fight/effects/HitEventEffectData.h"
#include "simulation/fight/fighters/FightingUtils.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/scripts/runtime/TimelineSystem.h"
#include "simulation/variables/VariableArray.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {

namespace Vars = VariableConstants;

int32_t HitResolverSystem::GetAttackTypePriority(AttackType type, bool surge) {
    // Replaces the rank of the type altogether. Even a special move gets 2 then and loses to the 1
    // of an ordinary special move.
    if (surge) return 2;
    switch (type) {
        case AttackType::Special:
            return 1;
        case AttackType::TagIn:
            return 3;
        case AttackType::Throw:
            return 4;
        case AttackType::Launcher:
            return 5;
        case AttackType::Medium:
            return 6;
        default:
            return 7;
    }
}

// Gathers everything about the hit in one result, so that later steps no longer need the event.
// The flags set here are provisional; they let the handlers of `OnPreHit` see the expected
// outcome.
PotentialHitResult HitResolverSystem::GenerateHitResult(Frame& f, const HitEvent& hit) {
    const EntityRef attacker = hit.Attacker;
    const EntityRef defender = FightingUtils::GetEnemyTeamMainFighter(f, attacker);
    const EntityRef attackerTeam = FightingUtils::GetTeamEntity(f, attacker);

    PotentialHitResult potential{
        .HitResult = {
            .FrameNumber = f.Number(),
            .HitEntity = hit.HitEntity,
            .Attacker = attacker,
            .AttackSource = hit.AttackSource,
            .Defender = defender,
            .AttackerTeam = attackerTeam,
            .DefenderTeam = FightingUtils::GetTeamEntity(f, defender),
            .HitData = hit.HitData,
            .AttackType = hit.AttackType,
            .AttackIndex = hit.AttackIndex,
            .AttackStartFrame = hit.AttackStartFrame,
            .Priority = GetAttackTypePriority(
                hit.AttackType, Variables(f).GetBool(f, attackerTeam, Vars::synergy_surge)),
            .AbilityInstanceID = hit.AbilityInstanceID,
        }};
    HitResult& result = potential.HitResult;
    for (const TrovVariable& tag : VariableArray::Resolve(f, hit.HitData.DamageTags.GetPointer())) {
        // The result has a fixed number of slots, and surplus tags are dropped.
        if (result.DamageTagCount == result.DamageTags.Length) break;
        result.DamageTags[result.DamageTagCount++] = AssetRef<Tag>(tag.GetAsset());
    }
    // A hit that bypasses the range check uses the defender's own position and therefore counts as
    // touching, wherever the fighters stand.
    const auto touched = hit.HitData.BypassRangeCheck
                             ? f.Get<Transform3D>(defender).Position.XY()
                             : HitBoxSystem::HitBoxTest(f, defender, hit.HitBox);
    potential.HitboxIntersects = touched.has_value();
    result.HitPosition = touched.value_or(FPVector2());
    SetHitResultFlags(f, potential);
    return potential;
}

// Assigns the flags anew instead of adding to them, so it can run a second time on the same
// result. Invulnerability is checked before contact, and a block only matters once there is
// contact.
void HitResolverSystem::SetHitResultFlags(Frame& f, PotentialHitResult& potential) {
    HitResult& result = potential.HitResult;
    const EntityRef defender = result.Defender;
    VariablesService& variables = Variables(f);
    // The immunity cancels invulnerability: a defender with both variables can be hit.
    if (!variables.GetBool(f, defender, Vars::invulnerable_immune) &&
        variables.GetBool(f, defender, Vars::invulnerable)) {
        result.Flags = HitResultFlags::Invulnerable | HitResultFlags::Missed;
        return;
    }
    if (!potential.HitboxIntersects) {
        result.Flags = HitResultFlags::Missed;
        return;
    }
    // Stays set when the hit is blocked or the throw is escaped. Code that wants a clean hit must
    // check those flags too.
    result.Flags = HitResultFlags::Hit;
    if (result.AttackType == AttackType::Throw &&
        variables.GetBool(f, defender, Vars::tech_throw_window)) {
        result.Flags |= HitResultFlags::Teched;
    }
    if (result.HitData.Unblockable ||
        FightingUtils::IsUnblockableStatusActive(f, result.Attacker) ||
        !FightingUtils::IsBlocking(f, defender)) {
        return;
    }
    result.Flags |= HitResultFlags::Blocked;
    // A parry is a special case of a block, so an open window means nothing unless the defender is
    // blocking.
    if (FightingUtils::IsParryWindowOpen(f, defender)) result.Flags |= HitResultFlags::Parried;
}

void HitResolverSystem::Update(Frame& f) {
    _potential.clear();
    _results.clear();
    _missedThrows.clear();
    // Hits that are frozen stay pending and are resolved in a later tick.
    for (auto [entity, hit] : f.Filter<HitEvent>(Without<FreezeComponent>{})) {
        // In solo practice there is no opponent.
        if (!f.Exists(FightingUtils::GetEnemyTeamMainFighter(f, hit.Attacker))) continue;
        // The reference is valid only until the next `emplace_back`, which may move the list's
        // elements.
        const PotentialHitResult& potential = _potential.emplace_back(GenerateHitResult(f, hit));
        f.Signal(&IOnPreHit::OnPreHit, potential.HitResult);
    }
    for (PotentialHitResult& potential : _potential) {
        // The signal's handlers may have made the defender block or become invulnerable.
        SetHitResultFlags(f, potential);
        const HitResult& result = potential.HitResult;
        const auto isBefore = [](const HitResult& a, const HitResult& b) {
            return std::tie(a.Priority, a.AttackStartFrame) <
                   std::tie(b.Priority, b.AttackStartFrame);
        };
        // Inserting behind equal elements keeps hits with the same priority and start frame in the
        // order of their events.
        _results.insert(std::upper_bound(_results.begin(), _results.end(), result, isBefore),
                        result);
    }

    // One more than the index of the last hit that wasn't outranked; everything behind it is cut
    // off after the loop.
    size_t kept = 0;
    std::optional<Trade> trade;
    for (size_t i = 0; i < _results.size(); ++i) {
        HitResult& hit = _results[i];
        // The first hit in the order has no rival ahead of it, and a hit that doesn't connect
        // can't compete.
        const bool isRival = i > 0 && hit.Has(HitResultFlags::Hit);
        if (isRival && IsHitLowerPriority(f, hit)) continue;
        kept = i + 1;
        const int partner = isRival ? GetHitTradeIndex(f, hit) : -1;
        if (partner < 0) continue;
        HitResult& other = _results[partner];
        // Both sides need the flag, since it suppresses the normal reaction and selects the clash
        // freeze for each of them.
        hit.Flags |= HitResultFlags::Trade;
        other.Flags |= HitResultFlags::Trade;
        const FPVector2 place = f.Get<Transform3D>(hit.AttackSource).Position.XY();
        const FPVector2 otherPlace = f.Get<Transform3D>(other.AttackSource).Position.XY();
        // Only the last trade found is remembered, so a tick shows at most one clash.
        trade = {other.AttackType, hit.AttackSource, hit.Defender, (place + otherPlace) * 0.5_fp};
    }
    _results.resize(kept);

    // A separate pass, because applying a hit reads the defender's attack phase to tell a punish
    // from a counter. All phases must be up to date before that.
    for (const HitResult& result : _results) UpdateFighterAttackPhase(f, result);
    for (HitResult& result : _results) ProcessHitResult(f, result);
    for (const HitResult& miss : _missedThrows) {
        if (FightingUtils::IsHitReacting(f, miss.Attacker)) continue;
        FightingUtils::ThrowMiss(f, miss.Attacker, miss);
    }
    if (!trade) return;
    // Two throws that meet push the fighters apart instead of showing a clash.
    if (trade->PartnerType == AttackType::Throw) {
        f.Set(trade->Defender, ThrowEscapeTempComponent{.Attacker = trade->Source});
    } else {
        TimelineSystem::PlayTimelineOneShot(f, trade->Source, trade->Source,
                                            TimelineEventConstants::vfx_clash, trade->Midpoint,
                                            f.Context().OriginalDT);
    }
}

// Tells whether the fighter behind this hit is being struck by a better attack. Only hits made
// directly by fighters are compared; any other source met on the way ends the search.
bool HitResolverSystem::IsHitLowerPriority(const Frame& f, const HitResult& hit) const {
    if (!f.Has<FighterComponent>(hit.AttackSource)) return false;
    const bool isFirstMedium = hit.AttackType == AttackType::Medium && hit.AttackIndex == 0;
    for (const HitResult& other : _results) {
        if (!f.Has<FighterComponent>(other.AttackSource)) return false;
        if (other.Defender != hit.AttackSource) continue;
        // A medium attack, with priority 6, yields to a special move with priority 1.
        if (hit.Priority > other.Priority) return true;
        // Of two dash attacks, the one that started earlier wins.
        if (isFirstMedium && other.AttackIndex == 0 && hit.Priority == other.Priority &&
            hit.AttackStartFrame > other.AttackStartFrame) {
            return true;
        }
    }
    return false;
}

// Two hits trade if each one strikes the source of the other. `Update` calls this only after
// `IsHitLowerPriority` has returned false, so light attacks that started in frames 0 and 5 still
// trade.
int HitResolverSystem::GetHitTradeIndex(const Frame& f, const HitResult& hit) const {
    if (!f.Has<FighterComponent>(hit.AttackSource)) return -1;
    for (size_t i = 0; i < _results.size(); ++i) {
        const HitResult& other = _results[i];
        if (!f.Has<FighterComponent>(other.AttackSource)) return -1;
        if (other.Defender == hit.AttackSource && hit.Defender == other.AttackSource &&
            hit.AttackerTeam != hit.DefenderTeam) {
            return static_cast<int>(i);
        }
    }
    return -1;
}

void HitResolverSystem::UpdateFighterAttackPhase(Frame& f, const HitResult& result) {
    auto* machine = f.TryGet<FighterStateMachineComponent>(result.Attacker);
    const HitEventEffectData* data = f.FindAsset(result.HitData.OriginalStaticData);
    // The IDs must match, so that a late hit of an earlier ability doesn't change the phase of the
    // current attack.
    if (!machine || !data || machine->Context.AbilityInstanceID != result.AbilityInstanceID ||
        !machine->Context.Context.TryAs<FighterStateAttackContext>()) {
        return;
    }
    FighterStateAttackContext& attack = machine->Context.Context.Attack();
    // An earlier hit of the attack must not bring it back from recovery to its active phase.
    if (!data->IsLastHit && attack.Phase == AttackPhase::Recovery) return;
    FightingUtils::SetFighterAttackPhase(
        f, result.Attacker, attack, data->IsLastHit ? AttackPhase::Recovery : AttackPhase::Active,
        false);
}

}  // namespace simulation
