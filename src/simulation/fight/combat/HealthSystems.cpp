/*
 * Carries out what follows from hits and lost health. Hits give energy to teams and gauge to
 * fighters, damage reported through OnDamage can become white health, and fighters marked with
 * BufferedDeathComponent are turned into dead ones, which may start the knockout. The systems keep
 * no members of their own: their state lives in variables and components of the frame, so a
 * delayed death or a running pause simply waits there for the next tick.
 */
#include "simulation/fight/combat/CombatInfo.h"
#include "simulation/fight/combat/Health.h"
#include "simulation/fight/effects/HitEventEffectData.h"
#include "simulation/fight/fighters/RoundResultUtils.h"
#include "simulation/fight/fighters/TeamUtils.h"
#include "simulation/fight/fighters/WorldStateMachine.h"
#include "simulation/model/Events.h"
#include "simulation/model/NodeComponents.h"
#include "simulation/scripts/messages/GameMessageConstants.h"
#include "simulation/scripts/messages/GameMessageService.h"
#include "simulation/variables/VariableArray.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {

namespace {

namespace Vars = VariableConstants;

/// Converts a percentage variable to a factor. Returns 1 if the entity doesn't have the variable.
FP FactorOf(const Frame& f, EntityRef entity, AssetRef<VariableDef> percentage) {
    const auto value = Variables(f).TryGetVariable(f, entity, percentage);
    return value ? value->GetFP() / 100 : FP(1);
}

/// `wanted` is a tag, or an array of tags that must all be present. Any other value accepts
/// everything.
bool HasTags(const Frame& f, VariableArrayPtr tags, const TrovVariable& wanted) {
    if (wanted.Type == VariableType::Asset_Ref) {
        return TagUtils::Contains(f, tags, AssetRef<Tag>(wanted.GetAsset()));
    }
    if (wanted.Type != VariableType::ArrayPtr) return true;
    // An empty array asks for nothing and accepts any tags.
    for (const TrovVariable& tag : VariableArray::Resolve(f, wanted.GetPointer())) {
        if (!TagUtils::Contains(f, tags, AssetRef<Tag>(tag.GetAsset()))) return false;
    }
    return true;
}

}  // namespace

void EnergySystem::OnHitResult(Frame& f, const HitResult& result, const DamageBreakdown&) {
    const EntityRef attacker = result.Attacker;
    const EntityRef defender = result.Defender;
    if (!result.Has(HitResultFlags::Hit) || !f.Has<FighterComponent>(attacker)) return;
    // Hits that scripts create have no attack data and gain nothing.
    const HitEventEffectData* data = f.FindAsset(result.HitData.OriginalStaticData);
    if (!data) return;

    const HitGains gains = CombatInfo::GetHitGains(
        f, attacker, result.AttackType, result.AttackIndex, result.Has(HitResultFlags::Blocked));
    // Energy goes to the team entities but is scaled by a variable of the fighter involved. Gauge
    // is both stored and scaled on the fighter.
    const struct {
        EntityRef Entity;
        AssetRef<VariableDef> Variable;
        FP Gain;
        FP Factor;
    } all[] = {
        {result.AttackerTeam, Vars::energy, gains.EnergyOnHit,
         FactorOf(f, attacker, Vars::energy_gain_modifier)},
        {result.DefenderTeam, Vars::energy, gains.EnergyOnStruck,
         FactorOf(f, defender, Vars::energy_gain_modifier)},
        {attacker, Vars::gauge, gains.GaugeOnHit, FactorOf(f, attacker, Vars::GaugeGainModifier)},
        {defender, Vars::gauge, gains.GaugeOnStruck,
         FactorOf(f, defender, Vars::GaugeGainModifier)},
    };
    for (const auto& [entity, variable, gain, factor] : all) {
        // For example, a gain of 4 from a hit with a DamagePercent of 0.5, at a modifier of 50
        // percent, adds 0.5 * (0.5 * 4) = 1.
        Variables(f).SetVariable(
            f, entity, variable,
            Variables(f).GetFloat(f, entity, variable) + factor * (data->DamagePercent * gain));
    }
}

void WhiteHealthSystem::OnDamage(Frame& f, const HitResult& result, VariableArrayPtr tags,
                                 const DamageBreakdown& damage) {
    const EntityRef fighter = result.Defender;
    FP gain;
    // Several nodes may target the same fighter, and their gains add up.
    for (auto [entity, node] : f.Filter<ActiveWhiteHealthGainStateNodeComponent>()) {
        if (node.Target == fighter && HasTags(f, tags, node.DamageTypeTags)) {
            gain += node.Multiplier * damage.Final;
        }
    }
    // Without a gain the pause isn't renewed either, so other damage doesn't hold up the decay.
    if (gain <= 0) return;
    VariablesService& variables = Variables(f);
    // Unlike the gain modifiers above, the limit is a fraction and not a percentage: 0.1 of 1000
    // health allows 100 white health.
    const FP most = variables.GetFloat(f, fighter, Vars::max_hp) *
                    variables.GetFloat(f, fighter, Vars::Stat_WhiteHealth_MaxPct);
    const FP white = variables.GetFloat(f, fighter, Vars::Resource_WhiteHealth) + gain;
    variables.SetVariable(f, fighter, Vars::Resource_WhiteHealth, Min(white, most));
    // Each gain sets the pause back to its full length instead of adding to what is left.
    f.Add<WhiteHealthDecayPausedComponent>(fighter).PauseRemaining =
        variables.GetFloat(f, fighter, Vars::Stat_WhiteHealth_DecayPause);
}

void WhiteHealthSystem::Update(Frame& f) {
    // Pauses are counted down first, so the decay starts in the same tick in which a pause runs
    // out.
    for (auto [entity, pause] : f.Filter<WhiteHealthDecayPausedComponent>()) {
        pause.PauseRemaining -= f.DeltaTime();
        if (pause.PauseRemaining <= 0) f.Remove<WhiteHealthDecayPausedComponent>(entity);
    }
    VariablesService& variables = Variables(f);
    for (auto [entity, fighter] :
         f.Filter<FighterComponent>(Without<WhiteHealthDecayPausedComponent>{})) {
        const auto white = variables.TryGetVariable(f, entity, Vars::Resource_WhiteHealth);
        if (!white || white->GetFP() == 0) continue;
        // The rate is in points per second: at 60 ticks per second, a rate of 60 takes 1 point per
        // tick.
        const FP loss =
            f.DeltaTime() * variables.GetFloat(f, entity, Vars::Stat_WhiteHealth_DecayRate);
        variables.SetVariable(f, entity, Vars::Resource_WhiteHealth, Max(0, white->GetFP() - loss));
    }
}

void BufferedDeathSystem::Update(Frame& f) {
    if (f.Count<BufferedDeathComponent>() == 0) return;
    const WorldStateType world = WorldStateMachine::GetWorldState(f);
    // In other states the deaths stay buffered.
    if (world != WorldStateType::Fight && world != WorldStateType::KO) return;

    std::vector<EntityRef> victims;
    for (auto [entity, component] : f.Filter<BufferedDeathComponent>()) {
        // The component stays, so the death is tried again in the next tick.
        if (Variables(f).GetBool(f, entity, Vars::buffer_death)) continue;
        // The copy keeps the attacker and the defender available whatever the handlers below do to
        // the component.
        const BufferedDeathComponent death = component;
        // The markers change first, so the receivers of the message and the signal already find
        // the fighter dead.
        f.Remove<IsAliveComponent>(entity);
        f.Add<IsDeadComponent>(entity);
        GameMessages(f).Send(f, entity, GameMessageConstants::OnDeath);
        f.Signal(&IOnDeath::OnDeath, death.Attacker, entity);
        if (auto* event = f.Event<EventDeathEvent>()) {
            event->Attacker = death.Attacker;
            event->Target = entity;
        }
        // Removed only after the handlers have run, because until then it keeps `Damage` and
        // `Kill` from starting another death.
        f.Remove<BufferedDeathComponent>(entity);
        victims.push_back(death.Defender);
    }
    if (RoundResultUtils::IsRoundOver(f)) return;

    // The death of a benched fighter only matters if nobody on the team is left.
    WorldStateKOContextComponent knockOut;
    std::array<bool, 2> isTeamDead{};
    // Runs once all deaths of this tick are complete. Two teams that lose their last fighters
    // together therefore give a double knockout, and the order of the victims within a team
    // doesn't change whether it counts as dead.
    for (const EntityRef victim : victims) {
        const auto* fighter = f.TryGet<FighterComponent>(victim);
        const auto* team = fighter ? f.TryGet<TeamComponent>(fighter->Team) : nullptr;
        if (!team) continue;
        const bool isDead = TeamUtils::IsDead(f, fighter->Team);
        if (victim == team->BenchFighter && !isDead) continue;
        knockOut.Victim = victim;
        knockOut.VictimTeam = fighter->Team;
        isTeamDead[team->TeamID == 1 ? 0 : 1] = isDead;
    }
    // No victim is set, for example, if only a benched fighter died whose partner is still alive.
    // The fight then goes on.
    if (!knockOut.Victim) return;
    knockOut.GameOver = isTeamDead[0] || isTeamDead[1];
    knockOut.DoubleKO = isTeamDead[0] && isTeamDead[1];
    WorldStateMachine::SwitchState(f, WorldStateType::KO, knockOut);
}

void ModifyHealthSyncedTimerSystem::Update(Frame& f, EntityRef entity,
                                           ModifyHealthSyncedTimerComponent& timer) {
    // The flag set at the end of the previous update is still there unless a script has cleared
    // it, so a timer that nobody needs goes away one update later. The return matters because
    // `timer` must not be touched after its removal.
    if (timer.DoDelete) {
        f.Remove<ModifyHealthSyncedTimerComponent>(entity);
        return;
    }
    timer.TimeElapsed += f.DeltaTime();
    timer.DoDelete = true;
}

}  // namespace simulation
