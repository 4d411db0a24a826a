/*
 * Checks that the stats which the config data raises matter in fights. The first test plays each
 * hero's usual fight next to one with a single stat raised and looks for a tick at which their
 * states differ. The second doesn't play at all: it collects the hits reachable from a hero's
 * combat data and checks that raising a damage stat increases their total. Both gather stat names
 * with AddRaisedStats and turn them into variables with VariableOf. The first relies on fights
 * being deterministic, since any other difference would count as an effect.
 */
#include <gtest/gtest.h>

#include "base/Files.h"
#include "base/Json.h"
#include "simulation/fight/combat/CombatInfo.h"
#include "simulation/fight/effects/HitEventEffectData.h"
#include "simulation/fight/fighters/FightingUtils.h"
#include "simulation/fight/fighters/TeamUtils.h"
#include "simulation/fight/opponent/AISystem.h"
#include "simulation/model/EffectComponents.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/setup/ServerMappings.h"
#include "simulation/testing/TestSimulation.h"
#include "simulation/variables/DamageTypeVariable.h"
#include "simulation/variables/VariableConstants.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {
namespace {

using base::Json;
using StatNames = std::set<std::string>;

Json ReadConfig(const std::string& name) {
    return base::ParseJson(base::ReadFile("content/config/" + name + ".json"));
}

Json Heroes() { return ReadConfig("characters")["trov.assets.characters.common.Template"]; }

/// Adds the stats that the buffs in this part of the config data raise.
void AddRaisedStats(const Json& config, StatNames& stats) {
    if (!config.is_structured()) return;
    const bool isBuff = config.is_object() && config.contains("@type") &&
                        config["@type"] == "trov.assets.characters.common.StatBuff";
    // Buffs can be nested at any depth, so every value is searched, including those inside a buff.
    // For arrays the keys are indices, which never count as stats because only objects can be
    // buffs.
    for (const auto& [key, value] : config.items()) {
        if (isBuff && key != "@type") stats.insert(key);
        AddRaisedStats(value, stats);
    }
}

/// Returns the variable for a stat such as "special_1_damage", or null.
AssetRef<VariableDef> VariableOf(AssetDatabase& assets, std::string_view stat) {
    // The server raises "damage" by "percent_damage", so both have the same effect in a fight.
    constexpr std::string_view percent = "percent_";
    if (stat.starts_with(percent)) stat.remove_prefix(percent.size());
    std::string key;
    // Turns the config's spelling into that of the variable map by dropping underscores and
    // raising the letter after each. For example, "percent_special_1_damage" loses its prefix and
    // becomes "special1Damage"; the digit stays as it is.
    for (size_t i = 0; i < stat.size(); ++i) {
        if (stat[i] == '_') continue;
        const bool startsWord = i > 0 && stat[i - 1] == '_';
        key += startsWord ? static_cast<char>(std::toupper(stat[i])) : stat[i];
    }
    return assets.FindByPath<ServerGameplayVariableMap>("Lattix/ServerMappings/VariableMap")
        ->GetVariable(key);
}

/// A fight of a hero against Aska, both with partners. The computer controls all of them.
class HeroFight : public TestFight {
public:
    explicit HeroFight(const Json& hero, const std::vector<InitialFPVariable>& variables = {})
        : TestFight([&](RuntimePlayer& player) {
              // The config names assets by path, while the player's data needs their ids.
              const auto at = [this](const Json& config) {
                  return Content.Assets.IdOf(config["q_asset"]["asset"].get<std::string>());
              };
              CharacterSetupData& main = player.MainCharacter;
              main.CharacterPrototype.Id = at(hero);
              main.Special1.SpecialAttackId.Id = at(hero["special_moves"][0]);
              main.Special2.SpecialAttackId.Id = at(hero["special_moves"][1]);
              main.InitialVariables = variables;
          }) {
        for (const int team : {1, 2}) {
            for (const EntityRef fighter : {Main(team), Bench(team)}) {
                AISystem::InitializeAI(F, fighter, 0.9_fp);
            }
        }
    }

    /// Fills up health and energy now and then, so that the fight goes on and special moves are
    /// used, and brings the hero back if he was tagged out. The computer rarely dodges, so the
    /// first fighter does it here for part of the time.
    void Step() {
        using State = FightingEntityState;
        // Runs before the tick, at 0, 300, 600 and so on. The hero is brought back first, so that
        // the fighter with the raised stat doesn't stay on the bench for long.
        if (F.Number() % 300 == 0) {
            if (Main(1) != _hero) TeamUtils::TagIn(F, Team(1), TagInType::Defensive, true);
            for (auto [entity, team] : F.Filter<TeamComponent>()) {
                Variables(F).SetVariable(F, entity, VariableConstants::energy, FP(300));
                for (const EntityRef fighter : {team.MainFighter, team.BenchFighter}) {
                    Variables(F).SetVariable(F, fighter, VariableConstants::hp, FP(1000));
                }
            }
        }
        const auto stateOf = [this](int team) {
            return F.Get<FighterStateMachineComponent>(Main(team)).State;
        };
        // Dodges only in the first 100 of every 300 ticks, so in the other 200 attacks meet
        // whatever the computer does. The states are read anew each tick because tagging changes
        // who the main fighter is.
        if (F.Number() % 300 < 100 && stateOf(1) == State::Idle && stateOf(2) == State::Attack) {
            FightingUtils::Dodge(F, Main(1));
        }
        Run();
    }

    /// Returns what decides the fight.
    std::vector<FP> State() const {
        using namespace VariableConstants;
        VariablesService& variables = Variables(F);
        std::vector<FP> state;
        for (auto [entity, team] : F.Filter<TeamComponent>()) {
            state.push_back(variables.GetFloat(F, entity, energy));
            state.push_back(variables.GetFloat(F, entity, remaining_tag_team_cd));
            for (const EntityRef fighter : {team.MainFighter, team.BenchFighter}) {
                state.push_back(variables.GetFloat(F, fighter, hp));
                state.push_back(variables.GetFloat(F, fighter, attack_damage_multiplier));
                state.push_back(variables.GetBool(F, fighter, invulnerable) ? 1 : 0);
                state.push_back(F.Resolve(F.Get<EffectComponent>(fighter).Effects).Count());
            }
        }
        return state;
    }

private:
    // Set once after the base class has created the fight and before any tick, so it still names
    // the hero after he was tagged out.
    const EntityRef _hero = Main(1);
};

/// The course of a hero's fight without any upgrades.
class UsualFight {
public:
    // The hero's config is kept by reference and used again for each comparison, so it must
    // outlive this object.
    explicit UsualFight(const Json& hero) : _hero(hero), _fight(hero) {}

    /// Returns whether the fight takes another course if the hero has more of the stat.
    bool ChangesWith(const std::string& stat) {
        const AssetRef<VariableDef> variable = VariableOf(_fight.Content.Assets, stat);
        if (!variable) return false;
        const FP value = Variables(_fight.F).GetFloat(_fight.F, _fight.Main(1), variable);
        // Only the starting value differs between the two fights: a stat at 0 starts at 50 here.
        HeroFight other(_hero, {{variable, value + 50}});
        for (size_t tick = 0; tick < 7200; ++tick) {
            // The usual fight is only played as far as a comparison needs it, and its states are
            // kept for later stats. If one stat shows a difference at tick 40, 41 states are
            // stored, and the next stat plays only its own fight up to there.
            if (tick == _states.size()) {
                _states.push_back(_fight.State());
                _fight.Step();
            }
            // The state is compared before each step, so a difference at the very start counts
            // too. The first difference settles the answer.
            if (other.State() != _states[tick]) return true;
            other.Step();
        }
        return false;
    }

private:
    const Json& _hero;
    HeroFight _fight;
    std::vector<std::vector<FP>> _states;  // by tick
};

TEST(Stats, ThatContentRaisesChangeFights) {
    const Json heroes = Heroes();
    const Json gears = ReadConfig("gears");
    StatNames stats;
    for (const Json& config : {heroes, gears, ReadConfig("buffs")}) AddRaisedStats(config, stats);
    // Gears also name stats directly in a field, outside of any buff, so these are added
    // separately.
    for (const Json& stat : gears["trov.assets.gears.common.Stat"]) {
        stats.insert(stat["stat_type"].get<std::string>());
    }
    // Shared by all stats, so each hero's usual fight is set up once at most.
    std::map<std::string, UsualFight> fights;
    for (const std::string& stat : stats) {
        // One hero whose fight changes is enough, and the search stops there. A stat fails only if
        // it changes nothing for any hero, which is also the slowest case, as up to 7200 ticks are
        // played for each of them.
        const bool hasEffect = std::ranges::any_of(heroes.items(), [&](const auto& hero) {
            return fights.try_emplace(hero.key(), hero.value()).first->second.ChangesWith(stat);
        });
        EXPECT_TRUE(hasEffect) << "Fights ignore " << stat;
    }
}

/// Adds the tags of all hits that can be reached from the asset.
void AddHits(AssetDatabase& assets, const AssetObject& asset,
             std::map<const AssetObject*, std::vector<AssetRef<Tag>>>& hits) {
    // The map also serves as the list of visited assets. Adding the asset before following its
    // references ends the recursion when assets refer to each other in a circle. Assets that
    // aren't hits keep an empty list of tags.
    if (!hits.try_emplace(&asset).second) return;
    if (const auto* hit = dynamic_cast<const HitEventEffectData*>(&asset)) {
        hits[&asset] = hit->Tags.Values;
    }
    std::vector<AssetGuid> references;
    AssetDatabase::AddReferences(asset.Class(), &asset, references);
    for (const AssetGuid reference : references) {
        if (const auto* next = assets.Find(AssetRef<>(reference))) AddHits(assets, *next, hits);
    }
}

TEST(Stats, OfDamageApplyToAHitOfTheHeroWhoRaisesThem) {
    const Json heroes = Heroes();
    for (const auto& [id, hero] : heroes.items()) {
        HeroFight fight(hero);
        Frame& f = fight.F;
        const EntityRef fighter = fight.Main(1);
        std::map<const AssetObject*, std::vector<AssetRef<Tag>>> hits;
        AddHits(fight.Content.Assets, *CombatUtils::GetCombatInfo(f, fighter), hits);
        // Adds up the stat over everything that was reached, so a raise shows in the total even if
        // it applies to a single hit.
        const auto damage = [&] {
            FP total;
            for (const auto& [hit, tags] : hits) {
                total += DamageTypeVariable::AccumulateStatForDamageTags(
                    f, fighter, DamageTypeVariableConstants::Stat_Damage, tags);
            }
            return total;
        };
        StatNames stats;
        AddRaisedStats(hero, stats);
        for (const std::string& stat : stats) {
            const AssetRef<VariableDef> variable = VariableOf(fight.Content.Assets, stat);
            const auto& types =
                f.FindAsset(DamageTypeVariableConstants::Stat_Damage)->VariablesPerDamageType;
            // Stats that aren't mapped to a damage type, such as those for health, can't show in
            // this total and are skipped.
            if (!std::ranges::count(types, variable, &DamageTypeMapping::Value)) continue;
            // Measured again for each stat, because the raises of earlier stats stay in the fight.
            // If the first brings the total from 0 to 50, the second has to exceed 50.
            const FP before = damage();
            Variables(f).ModifyVariable(f, fighter, variable, 50, 0);
            EXPECT_GT(damage(), before) << id << " has no hit for " << stat;
        }
    }
}

}  // namespace
}  // namespace simulation
