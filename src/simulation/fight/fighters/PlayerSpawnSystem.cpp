/*
 * Turns the data of the players into one team entity each, with up to two fighters. Joining
 * players are first recorded as spawner entities; once their number matches the player count, a
 * single pass creates teams and fighters, links the teams, then equips specials and starts
 * scripts. The order matters, because later steps look up what earlier ones created. Variables are
 * layered too: base stats first, then values from the setup, then health computed from the result.
 * Health decides whether a fighter gets the alive or the dead component, which the lifecycle
 * system at the end mirrors into variables.
 */
#include "simulation/fight/fighters/PlayerSpawnSystem.h"

#include "base/Exception.h"
#include "base/Text.h"
#include "simulation/core/Log.h"
#include "simulation/fight/combat/CombatInfo.h"
#include "simulation/fight/fighters/FightingConstants.h"
#include "simulation/fight/fighters/FightingUtils.h"
#include "simulation/fight/fighters/GameplayTuning.h"
#include "simulation/fight/fighters/MatchSystems.h"
#include "simulation/fight/fighters/TeamUtils.h"
#include "simulation/fight/messages/EnergyBarListener.h"
#include "simulation/fight/opponent/AISystem.h"
#include "simulation/model/ActionComponents.h"
#include "simulation/model/EffectComponents.h"
#include "simulation/model/EntityUtils.h"
#include "simulation/model/HitComponents.h"
#include "simulation/model/MovementComponents.h"
#include "simulation/model/SimulationConfig.h"
#include "simulation/setup/RuntimeConfig.h"
#include "simulation/variables/DamageTypeVariable.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {

namespace {

// Null can mean that the entity has no base stats component or that the component's asset can't be
// found; callers can't tell the two apart.
const CharacterStats* FindStats(const Frame& f, EntityRef entity) {
    const auto* component = f.TryGet<BaseStatsComponent>(entity);
    return component ? f.FindAsset(component->BaseStats) : nullptr;
}

/// Throws if the variable doesn't exist.
void SetInitialVariable(Frame& f, EntityRef entity, const InitialFPVariable& initial) {
    const VariableDef* definition = f.FindAsset(initial.Variable);
    if (!definition) {
        throw base::InvalidOperationError("No variable " + initial.Variable.ToString());
    }
    // With ModifyBase, the initial value becomes the variable's base; with any other behavior, it
    // is set on the variable itself.
    if (definition->SetBehavior == VariableSetBehavior::ModifyBase) {
        Variables(f).SetVariableBase(f, entity, initial.Variable, initial.Value);
    } else {
        Variables(f).SetVariable(f, entity, initial.Variable, initial.Value);
    }
}

// Compares the addresses of type descriptors, so a component counts only if its exact type is
// listed in the prototype. The fold demands a match for each type in the pack.
template <class... Cs>
bool HasAll(const EntityPrototype& prototype) {
    const auto has = [&](const base::TypeInfo* type) {
        return std::ranges::any_of(prototype.Components.Items,
                                   [=](const auto& each) { return &each.Type() == type; });
    };
    return (has(base::TypeOf<Cs>) && ...);
}

/// Returns why the character can't fight, or an empty string if it can.
std::string FindFault(const Frame& f, const CharacterSetupData& setup) {
    const EntityPrototype* prototype = f.FindAsset(setup.CharacterPrototype);
    // A missing prototype is no fault: CreateCharacter then makes no fighter, which is how an
    // empty bench slot works. A player whose main slot is empty forfeits at the end of
    // SpawnPlayers.
    if (!prototype) return "";
    // Spawning relies on these components; without BaseStatsComponent, for example,
    // InitFighterBaseStats throws. A component that spawning comes to depend on belongs in this
    // list too, or bad PvP data would end in an exception instead of a fault.
    if (!HasAll<Transform3D, FighterComponent, FighterStateMachineComponent, MovementComponent,
                AnimComponent, CombatComponent, BaseStatsComponent, AbilityComponent,
                EffectComponent>(*prototype)) {
        return prototype->Path + " is no fighter";
    }
    // Gathers the variables that setup would write; a missing one among InitialVariables would
    // make SetInitialVariable throw. Whether the scripts themselves exist isn't checked, since
    // setup logs and skips those it can't find.
    std::vector<AssetRef<VariableDef>> variables;
    for (const auto& each : setup.InitialVariables) variables.push_back(each.Variable);
    for (const auto* scripts : {&setup.Scripts, &setup.Special1.Scripts, &setup.Special2.Scripts}) {
        for (const ServerScript& script : *scripts) {
            for (const auto& each : script.Variables) variables.push_back(each.Name);
        }
    }
    for (const AssetRef<VariableDef> variable : variables) {
        if (!f.FindAsset(variable)) return "there is no variable " + variable.ToString();
    }
    return "";
}

/// Returns the player's data. In PvP, the other device may have sent invalid data; the player then
/// gets no fighters. Otherwise, invalid data causes an exception later, which shows where it comes
/// from.
RuntimePlayer GetData(const Frame& f, PlayerRef player) {
    const auto* data = f.Context().RuntimePlayer<RuntimePlayer>(player);
    if (!data) return {};
    if (f.Context().RuntimeConfig<RuntimeConfig>().GameMode != TrovGameMode::PvP) return *data;
    // A fault in either character or in the team variables rejects the player as a whole, so a bad
    // bench character also costs the player a valid main one.
    std::string fault = FindFault(f, data->MainCharacter);
    if (fault.empty()) fault = FindFault(f, data->BenchCharacter);
    for (const InitialFPVariable& each : data->TeamVariables) {
        if (!f.FindAsset(each.Variable)) fault = "there is no variable " + each.Variable.ToString();
    }
    if (fault.empty()) return *data;
    Log::Error("Player " + std::to_string(player) + " can't fight: " + fault);
    // With this empty data the player still gets a team, but no fighters, and SpawnPlayers then
    // makes the player forfeit.
    return {};
}

}  // namespace

// Each join leaves a spawner entity behind, and the number of these decides when to begin. With
// two players, the first call raises the count to 1 and waits; the second raises it to 2 and
// spawns both. A repeated join is refused because it would add another spawner for a player who
// was already counted.
void PlayerSpawnSystem::OnPlayerAdded(Frame& f, PlayerRef player, bool firstTime) {
    if (!firstTime) throw base::InvalidOperationError("PlayerRefs should never be reassigned");
    Log::Info("OnPlayerAdded " + std::to_string(player));
    f.Add<PlayerSpawnerComponent>(EntityUtils::Create(f)).Player = player;
    if (f.Count<PlayerSpawnerComponent>() == f.PlayerCount()) SpawnPlayers(f);
}

void PlayerSpawnSystem::SpawnPlayers(Frame& f) {
    // The spawner component is swapped for a loading flag on the same entity, so a later call
    // won't spawn these players again.
    for (auto [entity, spawner] : f.Filter<PlayerSpawnerComponent>()) {
        SpawnPlayer(f, spawner.Player);
        f.Set(entity, PlayerLoadingFlagComponent{spawner.Player});
        f.Remove<PlayerSpawnerComponent>(entity);
    }
    // If this runs before everyone has joined, some players have no spawner. They are recognized
    // by their missing team and are spawned here, without a loading flag.
    for (PlayerRef player = 0; player < f.PlayerCount(); ++player) {
        if (!TeamUtils::GetTeamByID(f, PlayerRefToTeamID(player))) SpawnPlayer(f, player);
    }
    // Needs both teams to exist, so it can't be part of the loops above.
    SetUpEnemyTeams(f);
    // Scripts start here, when the fighters of both teams exist and the teams know each other.
    PostInitPlayers(f);
    // Comes last so that a forfeit meets fully set up teams. In an early spawn, the connection
    // check can also catch players who never joined.
    for (PlayerRef player = 0; player < f.PlayerCount(); ++player) {
        const EntityRef team = TeamUtils::GetTeamByID(f, PlayerRefToTeamID(player));
        if (!TeamUtils::GetMainFighter(f, team) || !f.IsPlayerConnected(player)) {
            PlayerDisconnectedSystem::ForfeitPlayer(f, player);
        }
    }
}

void PlayerSpawnSystem::SpawnPlayer(Frame& f, PlayerRef player) {
    const RuntimePlayer data = GetData(f, player);
    const int32_t teamID = PlayerRefToTeamID(player);
    const EntityRef team = CreateTeam(f, teamID, data);
    // The team has to exist first, because each character enters itself into the team's main or
    // bench slot.
    CreateCharacter(f, data.MainCharacter, teamID, team, true);
    CreateCharacter(f, data.BenchCharacter, teamID, team, false);
    // PostInitPlayers finds the team through this link and uses it to look up the player's data
    // again.
    f.Set(team, PlayerLink{player});
    f.Add<InputBuffer>(team);
}

EntityRef PlayerSpawnSystem::CreateTeam(Frame& f, int32_t teamID, const RuntimePlayer& player) {
    VariablesService& variables = Variables(f);
    const EntityRef entity =
        EntityUtils::Create(f, f.Context().SimulationConfig<SimulationConfig>().TeamTemplate);
    auto& team = f.Add<TeamComponent>(entity);
    team.TeamEntity = entity;
    team.TeamID = teamID;
    // Unlike a fighter, a team may lack base stats; max_energy is then not set here.
    if (const CharacterStats* stats = FindStats(f, entity)) {
        variables.SetVariable(f, entity, VariableConstants::max_energy, stats->MaxEnergy);
    }
    variables.SetVariable(f, entity, VariableConstants::TeamID, FP(teamID));
    // The listener is registered before the player's variables are written, so it is already in
    // place if one of them is energy.
    variables.AddListener(f, entity, VariableConstants::energy,
                          &DynamicListener<EnergyBarChangedVariableListener>(f));
    // Comes after the stats, so a player's own max_energy replaces the one set above.
    for (const InitialFPVariable& variable : player.TeamVariables) {
        variables.SetVariable(f, entity, variable.Variable, variable.Value);
    }
    // The team is a member of itself, so its ID and entity can be read from TeamMember just as
    // they can for its fighters.
    f.Set(entity, TeamMember{teamID, entity});
    return entity;
}

void PlayerSpawnSystem::CreateCharacter(Frame& f, const CharacterSetupData& setup, int32_t teamID,
                                        EntityRef team, bool isMain) {
    const EntityPrototype* prototype = f.FindAsset(setup.CharacterPrototype);
    if (!prototype) return;
    const EntityRef fighter = EntityUtils::Create(f, prototype);
    f.Set(fighter,
          FighterIdentifierComponent{base::CutUtf8(setup.Identifier, QStringUtf8_128::kCapacity),
                                     base::CutUtf8(setup.Template, QStringUtf8_64::kCapacity)});
    // Must come before the setup's variables, which adjust or replace these defaults.
    InitFighterBaseStats(f, fighter);
    for (const InitialFPVariable& variable : setup.InitialVariables) {
        SetInitialVariable(f, fighter, variable);
    }
    if (!setup.ServerCharacterTags.Values.empty()) {
        Variables(f).SetVariable(f, fighter, VariableConstants::tags,
                                 setup.ServerCharacterTags.LoadInvalidParent(f));
    }
    // Reads max_hp, so it must follow the base stats and initial variables that can change it. It
    // also overwrites hp: an initial hp from the setup doesn't last, and only max_hp and the
    // health modifiers count.
    InitHealth(f, fighter, setup, isMain);

    auto& component = f.Get<FighterComponent>(fighter);
    component.Entity = fighter;
    component.Team = team;
    component.EPA = setup.CharacterPrototype;
    f.Set(fighter, TeamMember{teamID, team});
    if (isMain) {
        f.Get<TeamComponent>(team).MainFighter = fighter;
    } else {
        f.Get<TeamComponent>(team).BenchFighter = fighter;
        f.Add<IsBenchedComponent>(fighter);
    }
    // The main fighter enters the Bench state as well, but only the bench fighter carries
    // IsBenchedComponent.
    FightingUtils::SwitchState(f, fighter, FightingEntityState::Bench);
    if (auto* transform = f.TryGet<Transform3D>(fighter)) {
        // The place depends on the team ID alone, so both fighters of a team start at the same
        // position with the same rotation.
        const int32_t place = FightingEntityConfig::TeamIDToStartingInfoIndex(teamID);
        transform->Position = FightingEntityConfig::StartPosition[place];
        transform->Rotation = FightingEntityConfig::StartRotation[place];
    }
    if (const auto* collider = f.TryGet<ColliderComponent>(fighter)) {
        Variables(f).SetVariable(f, fighter, VariableConstants::CODE_ColliderRadius,
                                 collider->Radius);
    }
    // Runs last, when the fighter already has its variables, team, state and position.
    if (setup.AISettings.HasAI) AISystem::InitializeAI(f, fighter, setup.AISettings.Difficulty);
}

// Fills the fighter's variables from its character stats, fixed defaults and the tuning data. Here
// hp and max_hp both start at the full Health value; InitHealth recomputes them after the setup's
// variables have been applied.
void PlayerSpawnSystem::InitFighterBaseStats(Frame& f, EntityRef fighter) {
    const CharacterStats* stats = FindStats(f, fighter);
    if (!stats) throw base::InvalidOperationError("A fighter has no base stats");
    const GameplayTuning& tuning = GameplayTuning::Get(f);
    // FP has 16 fractional bits, so the raw value 0x5555 in this table is 21845 / 65536, just
    // under a third.
    const std::pair<AssetRef<VariableDef>, FP> values[] = {
        {VariableConstants::max_hp, stats->Health},
        {VariableConstants::hp, stats->Health},
        {VariableConstants::health_regen_modifier, stats->HealthRegenModifier},
        {VariableConstants::block_defense, 50},
        {VariableConstants::parry_proficiency, stats->ParryProficiency},
        {VariableConstants::energy_gain_on_block, stats->EnergyGainOnBlockModifier},
        {VariableConstants::energy_gain_modifier, stats->EnergyGainModifier},
        {VariableConstants::max_energy, stats->MaxEnergy},
        {VariableConstants::special1_energy, stats->Special1Energy},
        {VariableConstants::special2_energy, stats->Special2Energy},
        {VariableConstants::special3_energy, stats->Special3Energy},
        {VariableConstants::attack_damage_multiplier, 1},
        {VariableConstants::crit_rate, 10},
        {VariableConstants::crit_damage, 100},
        {VariableConstants::crit_defense, 0},
        {VariableConstants::Stat_WhiteHealth_DecayPause, 0.5_fp},
        {VariableConstants::Stat_WhiteHealth_DecayRate, 1},
        {VariableConstants::Stat_WhiteHealth_MaxPct, FP::FromRaw(0x5555)},
        {VariableConstants::dash_speed, 1},
        {VariableConstants::max_gauge, stats->MaxGauge},
        {VariableConstants::charge_up_max_time, stats->ChargeUpMaxTime},
        {VariableConstants::tag_team_cd, tuning.TagTeamCooldown},
        {VariableConstants::tag_team_cd_enhanced, tuning.EnhancedTagTeamCooldown},
    };
    for (const auto& [variable, value] : values) {
        Variables(f).SetVariable(f, fighter, variable, value);
    }
    // These stats are reached through a damage type asset, which names the base variable to write.
    // If the asset can't be found, that stat is left alone.
    const std::pair<AssetRef<DamageTypeVariable>, FP> perDamageType[] = {
        {DamageTypeVariableConstants::Stat_Defense, 0},
        {DamageTypeVariableConstants::Stat_Damage, stats->Damage},
        {DamageTypeVariableConstants::Stat_Penetration, 0},
    };
    for (const auto& [stat, value] : perDamageType) {
        if (const DamageTypeVariable* variable = f.FindAsset(stat)) {
            Variables(f).SetVariableBase(f, fighter, variable->BaseVariable, value);
        }
    }
}

// Derives both health values from the current max_hp. StartingHealthPercent is a fraction, not a
// number out of 100: with a max_hp of 1000, a multiplier of 1.5 and a starting value of 0.5, the
// fighter gets 1500 max_hp and 750 hp.
void PlayerSpawnSystem::InitHealth(Frame& f, EntityRef fighter, const CharacterSetupData& setup,
                                   bool isMain) {
    VariablesService& variables = Variables(f);
    FP maxHealth = setup.HealthModifiers.MaxHPMultiplier *
                   variables.GetFloat(f, fighter, VariableConstants::max_hp);
    FP health = maxHealth * setup.HealthModifiers.StartingHealthPercent;
    // A main fighter has to start alive, so its health is raised to at least 1, and the maximum
    // follows if it would be lower than that. A bench fighter may have 0 health and then spawns
    // dead.
    if (isMain) {
        health = Max(health, 1);
        maxHealth = Max(maxHealth, health);
    }
    variables.SetVariable(f, fighter, VariableConstants::max_hp, maxHealth);
    variables.SetVariable(f, fighter, VariableConstants::hp, health);
    // A new fighter gets exactly one of the two components; EntityLifecycleVariableSystem reacts
    // to it by setting the matching variable.
    if (health > 0) {
        f.Add<IsAliveComponent>(fighter);
    } else {
        f.Add<IsDeadComponent>(fighter);
    }
}

// Links the teams only if there are exactly two; with any other number, EnemyTeam is left
// untouched.
void PlayerSpawnSystem::SetUpEnemyTeams(Frame& f) {
    std::vector<EntityRef> teams;
    for (auto [entity, team] : f.Filter<TeamComponent>()) teams.push_back(entity);
    if (teams.size() != 2) return;
    f.Get<TeamComponent>(teams[0]).EnemyTeam = teams[1];
    f.Get<TeamComponent>(teams[1]).EnemyTeam = teams[0];
}

// Reads the players' data directly rather than through GetData. Players whose data was rejected
// cause no trouble here: they have no fighters, so the existence check skips both slots.
void PlayerSpawnSystem::PostInitPlayers(Frame& f) {
    for (auto [entity, team, link] : f.Filter<TeamComponent, PlayerLink>()) {
        const auto* data = f.Context().RuntimePlayer<RuntimePlayer>(link.Player);
        if (!data) continue;
        const RuntimePlayer& player = *data;
        const std::pair<EntityRef, const CharacterSetupData&> fighters[] = {
            {team.MainFighter, player.MainCharacter}, {team.BenchFighter, player.BenchCharacter}};
        for (const auto& [fighter, setup] : fighters) {
            if (!f.Exists(fighter)) continue;
            SetupSpecials(f, fighter, setup);
            SetupServerScripts(f, fighter, setup);
        }
    }
}

// Missing combat data or base stats throw, as the slots can't be filled without them. A special
// that can't be used merely leaves its slot empty.
void PlayerSpawnSystem::SetupSpecials(Frame& f, EntityRef fighter,
                                      const CharacterSetupData& setup) {
    const auto demand = [&setup](bool isThere, const char* what) {
        if (isThere) return;
        throw base::InvalidOperationError("Missing " + std::string(what) + " for character " +
                                          setup.Identifier);
    };
    demand(f.Has<CombatComponent>(fighter), "combat component");
    const CombatInfo* info = CombatUtils::GetCombatInfo(f, fighter);
    demand(info, "combat info");
    const CharacterStats* stats = FindStats(f, fighter);
    demand(stats, "base stats");

    struct Slot {
        AssetRef<VariableDef> Attack, Intro, Unified, Energy;
    };
    using namespace VariableConstants;
    constexpr Slot first{Anim_Attack_Special_1, Anim_Attack_Special_Intro_1,
                         Anim_Attack_Special_Unified_1, special1_energy};
    constexpr Slot second{Anim_Attack_Special_2, Anim_Attack_Special_Intro_2,
                          Anim_Attack_Special_Unified_2, special2_energy};
    // Fills one slot and returns the special's ID, or an empty reference if the asset is missing
    // or the fighter's combat info doesn't list the attack. In that case the slot's energy
    // variable keeps the value from the base stats; otherwise its base becomes the energy for the
    // attack's cost in bars. The script entities are handed back through the last parameter.
    const auto equip = [&](const Slot& slot, const SpecialSetupData& special,
                           QListPtr<EntityRef>& scripts) -> AssetRef<SpecialAttack> {
        const SpecialAttack* attack = f.FindAsset(special.SpecialAttackId);
        if (!attack || !info->HasSpecialAttack(special.SpecialAttackId)) return {};
        VariablesService& variables = Variables(f);
        variables.SetVariable(f, fighter, slot.Attack, attack->Attack);
        variables.SetVariable(f, fighter, slot.Intro, attack->Intro);
        variables.SetVariable(f, fighter, slot.Unified, attack->Unified);
        variables.SetVariableBase(f, fighter, slot.Energy,
                                  stats->GetSpecialEnergy(attack->CostInBars));
        scripts = SetupSpecialScripts(f, fighter, special, *attack);
        return special.SpecialAttackId;
    };
    // Filled locally and attached at the end, so the scripts that equip starts are initialized
    // before the fighter has these values.
    SpecialsComponent specials;
    specials.Special1 = equip(first, setup.Special1, specials.Special1Scripts);
    specials.Special2 = equip(second, setup.Special2, specials.Special2Scripts);
    f.Set(fighter, specials);
}

// Each variable follows its own component, and neither is derived from the other. When
// FighterStateDead swaps the components, CODE_IsAlive becomes false and CODE_IsDead true; code
// that changes just one component leaves the other variable as it was.
void EntityLifecycleVariableSystem::OnAdded(Frame& f, EntityRef entity, IsAliveComponent&) {
    Variables(f).SetVariable(f, entity, VariableConstants::CODE_IsAlive, true);
}

void EntityLifecycleVariableSystem::OnRemoved(Frame& f, EntityRef entity, IsAliveComponent&) {
    Variables(f).SetVariable(f, entity, VariableConstants::CODE_IsAlive, false);
}

void EntityLifecycleVariableSystem::OnAdded(Frame& f, EntityRef entity, IsDeadComponent&) {
    Variables(f).SetVariable(f, entity, VariableConstants::CODE_IsDead, true);
}

void EntityLifecycleVariableSystem::OnRemoved(Frame& f, EntityRef entity, IsDeadComponent&) {
    Variables(f).SetVariable(f, entity, VariableConstants::CODE_IsDead, false);
}

}  // namespace simulation
