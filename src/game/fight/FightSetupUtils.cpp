/*
 * Converts the server's fight setup into the data from which the simulation starts, and strips
 * setups for online fights. The conversion goes from the fight to its two teams and on to their
 * fighters, and variables are kept apart on these three levels. Buffs are different: those of the
 * fight and the team are copied into each fighter, together with his own. Values for the same
 * variable are summed within a list, and variable references that are null are dropped.
 */
#include "game/fight/FightSetupUtils.h"

#include <algorithm>
#include <map>

#include "base/Exception.h"
#include "engine/device/Log.h"
#include "heroes/roster/CharacterUtils.h"
#include "heroes/roster/CharactersManager.h"
#include "lattix/assets/visual_scripts/common/visual_scripts.pb.h"
#include "platform/assets/Fixed.h"
#include "platform/buffs/Buffs.h"
#include "simulation/core/Prototypes.h"
#include "simulation/fight/fighters/GameplayTuning.h"
#include "simulation/setup/FightData.h"
#include "simulation/setup/ServerMappings.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "trov/services/fighting/common/v1/fighting.pb.h"

namespace game {
namespace {

using namespace lattix::assets::visual_scripts::common;
using namespace trov::services::fighting::common::v1;
using simulation::AssetGuid;
using simulation::AssetRef;
using simulation::InitialFPVariable;
using simulation::VariableDef;
using zek::assets::buffs::common::BuffInstancesContainer;
using zek::assets::buffs::common::BuffsOfType;

using Fixed = zek::assets::fixedpoint::common::Fixed;
using Buffs = std::vector<const BuffInstancesContainer*>;
using VariableList = std::vector<InitialFPVariable>;

/// Adds a variable. If it is already in the list, the values are added up.
void Add(VariableList& variables, AssetRef<VariableDef> variable, base::FP value) {
    // Callers pass on the results of their lookups unchecked and rely on this to skip null
    // references.
    if (!variable) return;
    // Keeps one entry per variable: adding 5 and later 3 gives a single entry of 8, at the
    // position of the first.
    const auto known = std::ranges::find(variables, variable, &InitialFPVariable::Variable);
    if (known == variables.end()) {
        variables.push_back({variable, value});
    } else {
        known->Value += value;
    }
}

AssetRef<VariableDef> VariableOf(const std::string& guid) {
    return AssetRef<VariableDef>(AssetGuid::Parse(guid));
}

/// Adds the variables sorted by key, because their order must be the same on all devices.
void Add(VariableList& variables, const google::protobuf::Map<std::string, Fixed>& activityVars) {
    // A protobuf map has no defined iteration order, so its entries are copied into an ordered map
    // first. The order matters even though sums don't depend on it, because new variables are
    // appended as they come.
    const std::map<std::string, Fixed> sorted(activityVars.begin(), activityVars.end());
    for (const auto& [guid, value] : sorted) Add(variables, VariableOf(guid), ToFP(value));
}

// Holds the inputs of one conversion by reference, so it must not outlive them. Creating it throws
// if the simulation lacks one of the two server mappings, before any fighter is converted.
class Converter {
public:
    Converter(const FightSetup& setup, simulation::AssetDatabase& assets,
              const heroes::CharactersManager& heroes)
        : _setup(setup), _assets(assets), _heroes(heroes) {}

    // The side's name serves as the player's nickname and identifies the team in the error.
    simulation::RuntimePlayer Player(const FightSetupTeam& team, const char* name) const {
        if (!team.has_main()) {
            throw base::ArgumentError("The fight setup has no main hero for the side " +
                                      std::string(name));
        }
        simulation::RuntimePlayer player;
        player.NickName = name;
        Add(player.TeamVariables, team.activity_vars());
        player.MainCharacter = Character(team.main(), team);
        // The bench is optional. It counts as empty if its asset has no GUID, even if the setup
        // contains a bench message. The main hero gets no such leniency: without a known
        // prototype, his conversion throws.
        if (!team.bench().character_q_asset().guid().empty()) {
            player.BenchCharacter = Character(team.bench(), team);
        }
        return player;
    }

private:
    // Builds the start data of one fighter. The team is needed as well, because its buffs and its
    // AI profile apply to each of its fighters.
    simulation::CharacterSetupData Character(const FightSetupCharacter& character,
                                             const FightSetupTeam& team) const {
        simulation::CharacterSetupData data;
        data.Identifier = character.identifier();
        data.Template = character.template_i_d();
        data.CharacterPrototype =
            _assets.FindByGuid<simulation::EntityPrototype>(character.character_q_asset().guid());
        if (!data.CharacterPrototype) {
            throw base::ArgumentError("Nobody knows how " + character.template_i_d() + " fights");
        }
        // Goes from the fight's buffs to the team's, the fighter's and those of his signature
        // ability. Scripts are appended in this order, while variables of all four sources end up
        // in one list: 10 from a team buff and 5 from the fighter's own give 15.
        for (const auto* buffs : {&_setup.fight_buffs(), &team.team_buffs(),
                                  &character.character_buffs(), &character.sig_ability_buffs()}) {
            for (const auto& script : ScriptsOf(*buffs)) data.Scripts.push_back(script);
            for (const auto& buff : BuffsOfType<LattixVariablesInstance>(buffs->buffs())) {
                for (const VisualScriptVariable& variable : buff.variables()) {
                    // The list takes fixed-point numbers only, so variables of another kind are
                    // passed over here. Scripts, in contrast, also accept booleans.
                    if (!variable.has_fixed_value()) continue;
                    Add(data.InitialVariables, VariableOf(variable.q_asset().guid()),
                        ToFP(variable.fixed_value()));
                }
            }
        }
        data.ServerCharacterTags.Values = TagsOf(character);
        data.Special1 = Special(character.special_move1());
        data.Special2 = Special(character.special_move2());
        // Level, stats and activity variables are added on top of the values from the buffs. A
        // fighter without an identifier starts with the buffs' variables alone.
        if (!character.identifier().empty()) AddStats(character, data.InitialVariables);
        // An unset protobuf message reads as its default value, which would be a factor of zero.
        // Hence presence is checked, and a missing factor becomes 1, which changes nothing.
        const auto orOne = [](bool isThere, const Fixed& value) {
            return isThere ? ToFP(value) : base::FP(1);
        };
        data.HealthModifiers = {
            .StartingHealthPercent =
                orOne(character.has_starting_health(), character.starting_health()),
            .MaxHPMultiplier = orOne(character.has_max_health_mult(), character.max_health_mult())};
        // Reading the difficulty without a profile is allowed, since protobuf then returns the
        // default message. Whether there is an AI depends on the presence of the profile.
        data.AISettings = {.HasAI = team.has_ai_profile(),
                           .Difficulty = ToFP(team.ai_profile().difficulty())};
        return data;
    }

    // Collects the visual scripts among the buffs, with the values for their variables. GUIDs that
    // can't be parsed are logged, but their entries stay in the lists with a null reference, so
    // the results match the buffs one to one.
    std::vector<simulation::ServerScript> ScriptsOf(const BuffInstancesContainer& buffs) const {
        std::vector<simulation::ServerScript> scripts;
        for (const auto& buff : BuffsOfType<VisualScriptInsance>(buffs.buffs())) {
            simulation::ServerScript& script = scripts.emplace_back();
            script.Script =
                AssetRef<simulation::TrovGraph>(AssetGuid::Parse(buff.q_asset().guid()));
            if (!script.Script) {
                engine::Log::Error("Cannot parse guid " + buff.q_asset().guid() +
                                   " for server visual script");
            }
            for (const VisualScriptVariable& variable : buff.variables()) {
                auto& assignment = script.Variables.emplace_back();
                assignment.Name = VariableOf(variable.q_asset().guid());
                if (!assignment.Name) {
                    engine::Log::Error("Cannot parse guid " + variable.q_asset().guid() +
                                       " for server variable " + variable.q_asset().asset());
                }
                // A variable with neither kind of value keeps the default of the new assignment.
                if (variable.has_fixed_value()) {
                    assignment.Value = ToFP(variable.fixed_value());
                } else if (variable.has_bool_value()) {
                    assignment.Value = variable.bool_value();
                }
            }
        }
        return scripts;
    }

    // Gear buffs go with the move instead of into the fighter's own scripts. A socket without an
    // asset gives empty data.
    simulation::SpecialSetupData Special(const FightSetupSocket& move) const {
        if (!move.has_q_asset()) return {};
        return {
            .SpecialAttackId = _assets.FindByGuid<simulation::SpecialAttack>(move.q_asset().guid()),
            .Scripts = ScriptsOf(move.gear_buffs())};
    }

    // Prefers the template of the character with this identifier and falls back to the setup's
    // template ID, for example for fighters who aren't in the roster. If neither is found, the
    // fighter has no tags.
    std::vector<AssetRef<simulation::Tag>> TagsOf(const FightSetupCharacter& character) const {
        const auto own = _heroes.TryGetCharacter(character.identifier());
        const auto hero =
            own ? own->Template() : _heroes.TemplateMap().Find(character.template_i_d());
        std::vector<AssetRef<simulation::Tag>> tags;
        if (!hero) return tags;
        for (const std::string& tag : hero->tags()) tags.push_back(_tags.GetGameplayTag(tag));
        tags.push_back(_variables.GetClassTag(hero->class_()));
        // Removes the null references, so that the simulation gets a list of real tags.
        std::erase(tags, AssetRef<simulation::Tag>());
        return tags;
    }

    // Adds to the list that already holds the buffs' values, so equal variables are summed instead
    // of replaced.
    void AddStats(const FightSetupCharacter& character, VariableList& variables) const {
        Add(variables, _variables.OversurgeLevelVariable, character.sig_ability_level());
        Add(variables, _variables.CharacterLevelVariable, character.level());
        const auto addTotal = [&](std::string_view key, base::FP value) {
            constexpr std::string_view total = "Total";
            // Only totals count. A key such as PowerTotal would set the variable mapped to Power,
            // and a key without this ending is skipped so that partial values aren't added as
            // well.
            if (!key.ends_with(total)) return;
            key.remove_suffix(total.size());
            Add(variables, _variables.GetVariable(key), value);
        };
        heroes::CharacterUtils::WalkStats(character.stats(), addTotal);
        Add(variables, character.activity_vars());
    }

    // Returns a reference into the asset database, or throws if there is no such asset of this
    // type at the path.
    template <class T>
    const T& MapAt(const char* path) const {
        if (const T* map = _assets.FindByPath<T>(path)) return *map;
        throw base::NotFoundError("The simulation has no " + std::string(path));
    }

    const FightSetup& _setup;
    simulation::AssetDatabase& _assets;
    const heroes::CharactersManager& _heroes;
    // Both maps are found through the database reference. Members are initialized in the order of
    // their declaration, so they must stay below it.
    const simulation::ServerGameplayTagMap& _tags =
        MapAt<simulation::ServerGameplayTagMap>("Lattix/ServerMappings/TagMap");
    const simulation::ServerGameplayVariableMap& _variables =
        MapAt<simulation::ServerGameplayVariableMap>("Lattix/ServerMappings/VariableMap");
};

}  // namespace

std::shared_ptr<const FightSetup> FightSetupUtils::ForRelay(const FightSetup& setup) {
    // Edits a copy, so the caller's setup keeps its buffs and variables.
    const auto bare = std::make_shared<FightSetup>(setup);
    bare->clear_fight_buffs();
    bare->clear_activity_vars();
    for (FightSetupTeam* const team : {bare->mutable_left(), bare->mutable_right()}) {
        // The fighters inside the team aren't touched, which keeps their own buffs, stats and
        // variables.
        team->clear_team_buffs();
        team->clear_activity_vars();
    }
    return bare;
}

std::shared_ptr<simulation::FightData> FightSetupUtils::ToFightData(
    const FightSetup& setup, simulation::AssetDatabase& assets,
    const heroes::CharactersManager& heroes) {
    const Converter converter(setup, assets, heroes);
    auto fight = std::make_shared<simulation::FightData>();
    fight->FightID = setup.fight_i_d();
    fight->SkipIntros = setup.skip_intros();
    fight->TimeLimitSeconds = ToFP(setup.time_limit_seconds());
    // These belong to the fight as a whole and aren't added to the teams' or fighters' lists.
    Add(fight->WorldVariables, setup.activity_vars());
    fight->Left = converter.Player(setup.left(), "Left");
    fight->Right = converter.Player(setup.right(), "Right");
    // Without a value from the server, the default of the fight data stays in force.
    if (setup.has_checksum_interval()) fight->ChecksumInterval = setup.checksum_interval();
    return fight;
}

}  // namespace game
