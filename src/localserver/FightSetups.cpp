/*
 * Builds the complete description of a fight from the heroes of players or from an encounter.
 * TeamOf and OpponentsIn both describe a hero as a FightEncounterCharacter and hand it to Fighter,
 * which works out stats, special moves and scripts; Make then joins two teams. Stats are
 * fixed-point numbers with 16 fraction bits, split into a base and a bonus. The order of the steps
 * in Fighter matters, since later ones multiply what earlier ones have added.
 */
#include "localserver/FightSetups.h"

#include <algorithm>
#include <cmath>

#include "base/AssetGuid.h"
#include "base/Guid.h"
#include "economy/assets/inventory/client/inventory.pb.h"
#include "lattix/assets/visual_scripts/common/visual_scripts.pb.h"
#include "localserver/AssetsService.h"
#include "localserver/BuffsService.h"
#include "localserver/CharactersService.h"
#include "localserver/GearsService.h"
#include "localserver/MissionMessages.h"
#include "localserver/Server.h"
#include "localserver/fights.pb.h"
#include "trov/assets/ai_profiles/client/ai_profiles.pb.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "trov/assets/characters/common/characters_codegen.pb.h"
#include "trov/assets/cosmetics/common/presentables/cosmetics.pb.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"
#include "trov/assets/gears/client/gears.pb.h"
#include "trov/services/characters/common/v1/characters.pb.h"
#include "trov/services/fighting/common/v1/fighting.pb.h"
#include "trov/services/gears/common/v1/gears.pb.h"
#include "zek/services/buffs/common/buffs.pb.h"

namespace localserver {

using namespace trov::services::fighting::common::v1;
using namespace trov::assets::fighting::common::encounters;
using lattix::assets::lattix::common::QAsset;
using trov::assets::characters::common::StatProfile2;
using trov::assets::characters::common::Template;
using trov::assets::fighting::common::CharacterLoadout;
using trov::assets::fighting::common::GearLoadout;
using trov::services::characters::common::v1::Stat;
using trov::services::characters::common::v1::Stats;
using zek::assets::buffs::common::BuffTemplatesContainer;

// Finds the first segment that reaches beyond the level and evaluates its polynomial of fourth
// degree there. The segments must be in ascending order for this to pick the right one. The result
// is a fixed-point number like the coefficients.
int64_t ValueAt(const zek::assets::curves::common::FixedCurve& curve, int32_t level) {
    const auto accepts = [x = int64_t{level} << 16](const auto& segment) {
        // Ends are exclusive and fixed-point, hence the shifted level. If a segment ends at 10,
        // stored as 655360, level 9 belongs to it and level 10 to the next one.
        return !segment.has_end() || x < segment.end().value();
    };
    const auto segment = std::ranges::find_if(curve.segments(), accepts);
    // A curve without segments, or a level past the last end, gives 0.
    if (segment == curve.segments().end()) return 0;
    const auto& p = segment->polynomial();
    // The level stays a plain number while the coefficients stay raw, so the sum needs no shift.
    // With d = 2.0 (131072), e = 1.0 (65536) and the others 0, level 3 gives 458752, which is 7.0.
    const double x = level;
    const auto value = [](const auto& fixed) { return static_cast<double>(fixed.value()); };
    return std::llround(
        (((value(p.a()) * x + value(p.b())) * x + value(p.c())) * x + value(p.d())) * x +
        value(p.e()));
}

namespace {

/// Adds the asset's GUID if it is missing. Config data names simulation assets by path only, but
/// fighters are looked up by GUID.
QAsset Identified(QAsset asset) {
    if (asset.guid().empty()) {
        asset.set_guid(base::AssetGuid::FromPath(asset.asset()).ToString());
    }
    return asset;
}

/// Returns all stats of the profile at this level. Both messages use the same field names.
Stats StatsAt(const StatProfile2& profile, int32_t level) {
    Stats stats;
    const auto* const all = stats.GetDescriptor();
    // Going through the descriptor picks up new stats without a change here. Each field of type
    // Stat needs a namesake in StatProfile2, because the lookup below relies on finding one.
    for (int i = 0; i < all->field_count(); ++i) {
        const auto* const field = all->field(i);
        if (field->message_type() != Stat::descriptor()) continue;
        auto& stat = static_cast<Stat&>(*stats.GetReflection()->MutableMessage(&stats, field));
        const auto& growth = static_cast<const trov::assets::characters::common::Stat&>(
            profile.GetReflection()->GetMessage(
                profile, profile.GetDescriptor()->FindFieldByName(field->name())));
        stat.mutable_base()->set_value(ValueAt(growth.level_curve(), level));
        // Creates the bonus with the value 0, so that it is present even if nothing adds to it.
        stat.mutable_bonus();
    }
    return stats;
}

/// Returns null for stats that fights don't have, such as the ratings that make up a hero's power.
Stat* StatOf(Stats& stats, const std::string& id) {
    const auto* const field = stats.GetDescriptor()->FindFieldByName(id);
    if (!field || field->message_type() != Stat::descriptor()) return nullptr;
    // The pointer leads into `stats` itself, so callers change the message directly.
    return static_cast<Stat*>(stats.GetReflection()->MutableMessage(&stats, field));
}

/// Returns the level that a buff depends on: the hero's, its Oversurge's, the rune's or a special
/// move's.
int32_t LevelOf(const std::string& source, const CharacterLoadout& hero, int32_t runeLevel) {
    if (source == "character_level") return hero.level();
    if (source == "sig_ability_level") return hero.sig_ability_level();
    if (source == "gear_level") return runeLevel;
    for (const auto* const move :
         {&hero.equipped_special_move_1(), &hero.equipped_special_move_2()}) {
        if (move->i_d() == source) return move->level();
    }
    // For an unknown source or a move that isn't equipped, the curve is read at level 0.
    return 0;
}

// Adds the stat changes among these buffs to the bonuses and skips buffs of other kinds. The base
// is left alone, so the order of buffs doesn't matter and multiplicative ones don't compound: two
// of 10% on a base of 100 add 20, not 21.
void AddBuffs(const BuffTemplatesContainer& buffs, const CharacterLoadout& hero, int32_t runeLevel,
              Stats& stats) {
    using namespace trov::assets::characters::common;
    for (const auto& buff : buffs.templates()) {
        const auto changes = UnpackAny<StatBuff>(buff.buff_data().type_data().data());
        if (!changes) continue;
        std::vector<const google::protobuf::FieldDescriptor*> fields;
        // ListFields returns just the fields that are set, so stats that the buff doesn't mention
        // cost nothing. The cast below requires each of them to be a StatBuffValue.
        changes->GetReflection()->ListFields(*changes, &fields);
        for (const auto* const field : fields) {
            const auto& change = static_cast<const StatBuffValue&>(
                changes->GetReflection()->GetMessage(*changes, field));
            const auto& curve = change.curve_value();
            int64_t value =
                change.has_curve_value()
                    ? ValueAt(curve.curve(), LevelOf(curve.source_for_x().key(), hero, runeLevel))
                    : change.fixed_value().value();
            Stat* const stat = StatOf(stats, field->name());
            if (!stat) continue;
            if (change.type() == STAT_BUFF_TYPE_MULTIPLICATIVE) {
                // Both factors have 16 fraction bits, so the product has 32 and is shifted back;
                // adding half a unit first rounds to nearest. A base of 100.0 and a value of 0.25
                // (16384) give 25.0 (1638400).
                value = (stat->base().value() * value + (1 << 15)) >> 16;
            }
            stat->mutable_bonus()->set_value(stat->bonus().value() + value);
        }
    }
}

/// Raises damage, health and defense by the hero's percentages, for which the simulation has no
/// variables.
void ApplyPercentages(Stats& stats) {
    // Percentages apply to base and bonus together, unlike multiplicative buffs, which use the
    // base alone.
    const auto total = [](const Stat& stat) { return stat.base().value() + stat.bonus().value(); };
    for (const std::string id :
         {"damage", "physical_damage", "elemental_damage", "health", "defense"}) {
        // The names in the list and their "percent_" counterparts must be stats of the message,
        // since the pointers are used unchecked.
        Stat& stat = *StatOf(stats, id);
        // A value of 1.0 means one percent here. Health of 2000.0 with a percentage of 15.0 gains
        // 300.0: the division by 100 handles the percent and the shift removes the extra fraction
        // bits.
        const int64_t percent = total(*StatOf(stats, "percent_" + id));
        stat.mutable_bonus()->set_value(stat.bonus().value() +
                                        ((total(stat) * percent / 100) >> 16));
    }
}

void SetMove(const Template& hero, const std::string& move, int32_t level,
             FightSetupSocket& socket) {
    const auto found = std::ranges::find(hero.special_moves(), move,
                                         [](const auto& each) { return each.special_move_i_d(); });
    // A move that the hero doesn't have, which includes an empty slot, leaves the socket unfilled.
    if (found == hero.special_moves().end()) return;
    socket.set_template_i_d(move);
    *socket.mutable_q_asset() = Identified(found->q_asset());
    socket.set_gear_level(level);
}

}  // namespace

FightSetups::FightSetups(Server& server)
    : _assets(server.Get<AssetsService>()),
      _buffs(server.Get<BuffsService>()),
      _characters(server.Get<CharactersService>()),
      _gears(server.Get<GearsService>()) {}

FightSetup FightSetups::Make(FightSetupTeam left, FightSetupTeam right,
                             const std::string& environment) {
    FightSetup setup;
    // Each call makes a new id, so two fights with the same teams can be told apart.
    setup.set_fight_i_d(base::NewGuid());
    setup.set_environment(environment.empty() ? "courtyard" : environment);
    *setup.mutable_left() = std::move(left);
    *setup.mutable_right() = std::move(right);
    return setup;
}

FightSetup FightSetups::Make(FightSetupTeam left, const FightEncounter& encounter) {
    FightSetup setup = Make(std::move(left), OpponentsIn(encounter), encounter.environment());
    setup.set_skip_intros(encounter.skip_intros());
    setup.set_hide_h_u_d(encounter.hide_h_u_d());
    // The limit is copied only if it is set, so that a fight without one differs from a fight with
    // a limit of zero.
    if (encounter.has_time_limit_seconds()) {
        *setup.mutable_time_limit_seconds() = encounter.time_limit_seconds();
    }
    return setup;
}

// Builds a team from heroes in the player's state. The first id becomes the main fighter and the
// second the bench, so their order matters. Each hero is first written down as a loadout, the same
// form that encounters use, so that Fighter treats both alike.
FightSetupTeam FightSetups::TeamOf(Player& player, std::span<const std::string> heroIDs,
                                   const Adapt& adapt) {
    if (heroIDs.empty() || heroIDs.size() > 2)
        throw BadRequest("a team must have one or two heroes");
    FightSetupTeam team;
    for (const std::string& id : heroIDs) {
        const auto& hero = _characters.Find(player, id);
        FightEncounterCharacter character;
        CharacterLoadout& loadout = *character.mutable_character_loadout();
        loadout.set_i_d(id);
        loadout.set_template_(hero.template_i_d());
        loadout.set_cosmetic(hero.cosmetic().cosmetic_i_d());
        loadout.set_level(hero.level().level());
        loadout.set_sig_ability_level(hero.sig_ability_level());
        const auto equip = [&moves = hero.special_moves()](const std::string& move,
                                                           GearLoadout& slot) {
            const auto level = moves.progression().find(move);
            slot.set_i_d(move);
            // A move without an entry in the progression gets level 0.
            slot.set_level(level == moves.progression().end() ? 0 : level->second);
        };
        // Calling the mutable accessor marks the slot as set even if no move is equipped. Fighter
        // then leaves the socket empty instead of filling in a default move.
        equip(hero.special_moves().equipped_special_move_1(),
              *loadout.mutable_equipped_special_move_1());
        equip(hero.special_moves().equipped_special_move_2(),
              *loadout.mutable_equipped_special_move_2());
        // The worn runes are fetched once per hero and kept in the lambda for the four sockets.
        const auto wear = [runes = _gears.WornBy(player, id)](const char* socket,
                                                              GearLoadout& slot) {
            const auto rune = runes.find(socket);
            if (rune == runes.end()) return;
            slot.set_i_d(rune->second->template_i_d());
            slot.set_level(rune->second->level().level());
        };
        wear("might", *loadout.mutable_might_rune());
        wear("resilience", *loadout.mutable_resilience_rune());
        wear("agility", *loadout.mutable_agility_rune());
        wear("tactics", *loadout.mutable_tactics_rune());
        // The adaptation has to run on the finished loadout but before Fighter, which derives the
        // stats from it. It may change levels, moves and runes; an empty function means no change.
        if (adapt) adapt(loadout);
        *(team.has_main() ? team.mutable_bench() : team.mutable_main()) =
            Fighter(character, ActiveBuffsOf(player, hero));
    }
    return team;
}

// Collects the player's unexpired buffs that concern this hero. They are copied into the result,
// so a buff that runs out later still counts for a fight that has been set up.
BuffTemplatesContainer FightSetups::ActiveBuffsOf(Player& player,
                                                  const CharactersService::Hero& hero) {
    const auto config = _characters.TemplateOf(hero);
    BuffTemplatesContainer buffs;
    for (const auto* const active : _buffs.Unexpired(player)) {
        const std::string& target = active->target_i_d();
        // A buff without a target applies to every hero. Otherwise the target may name the player,
        // this one hero, or a tag that the hero's template carries.
        if (target.empty() || target == player.Id() || target == hero.i_d() ||
            Has(config->tags(), target)) {
            *buffs.add_templates()->mutable_buff_data() = active->buff_instance().buff_data();
        }
    }
    return buffs;
}

FightSetupTeam FightSetups::OpponentsIn(const FightEncounter& encounter) {
    // The character is taken by value because the override changes its levels and the encounter
    // must stay as it is. An override applies to main and bench fighters alike and replaces both
    // levels.
    const auto fighter = [&](FightEncounterCharacter character) {
        if (encounter.has_recipe_override()) {
            const auto& levels = encounter.recipe_override();
            CharacterLoadout& loadout = *character.mutable_character_loadout();
            loadout.set_level(levels.level());
            loadout.set_sig_ability_level(levels.sig_ability_level());
        }
        return Fighter(character);
    };
    FightSetupTeam team;
    *team.mutable_main() = fighter(encounter.main_character());
    // A bench character without a template means that there is none; passing it on would make
    // Fighter throw.
    if (!encounter.bench_character().character_loadout().template_().empty()) {
        *team.mutable_bench() = fighter(encounter.bench_character());
    }
    auto& opponent = *team.mutable_ai_profile();
    opponent = encounter.ai_profile();
    // A difficulty in the encounter takes precedence. Otherwise it comes from the named profile,
    // or from "medium" if none is named, and falls back to 32768 if that profile doesn't exist.
    if (!opponent.has_difficulty()) {
        if (opponent.i_d().empty()) opponent.set_i_d("medium");
        const auto profile =
            _assets.Find<trov::assets::ai_profiles::client::AIProfile>(opponent.i_d());
        opponent.mutable_difficulty()->set_value(profile ? profile->difficulty().value() : 32768);
    }
    return team;
}

FightSetupCharacter FightSetups::Fighter(const FightEncounterCharacter& character) {
    // Encounter opponents come this way, so no player's active buffs reach them.
    return Fighter(character, {});
}

// Turns one loadout into a fighter. The template must exist, whereas a missing stat profile,
// prototype override or move slot has a fallback.
FightSetupCharacter FightSetups::Fighter(const FightEncounterCharacter& character,
                                         const BuffTemplatesContainer& buffs) {
    const CharacterLoadout& loadout = character.character_loadout();
    const auto hero = _assets.Find<Template>(loadout.template_());
    if (!hero) throw BadRequest("there is no such hero: " + loadout.template_());

    FightSetupCharacter fighter;
    fighter.set_template_i_d(loadout.template_());
    // Loadouts without an id of their own, as encounters may have, are identified by their
    // template.
    fighter.set_identifier(loadout.i_d().empty() ? loadout.template_() : loadout.i_d());
    *fighter.mutable_character_q_asset() =
        Identified(character.has_character_q_asset() ? character.character_q_asset()
                                                     : PrototypeOf(*hero, loadout.cosmetic()));
    if (character.has_max_health()) *fighter.mutable_max_health_mult() = character.max_health();
    if (character.has_starting_health()) {
        *fighter.mutable_starting_health() = character.starting_health();
    }
    *fighter.mutable_activity_vars() = character.activity_vars();
    // A loadout that leaves out the level has 0, which is raised to 1 for the stat curves.
    fighter.set_level(std::max(1, loadout.level()));
    fighter.set_sig_ability_level(loadout.sig_ability_level());
    // Without a profile, the curves are empty and the stats start at 0.
    const auto profile = _assets.Find<StatProfile2>(hero->stat_profile_i_d());
    *fighter.mutable_stats() = StatsAt(profile ? *profile : StatProfile2(), fighter.level());

    // Runes and buffs can raise the "percent_" stats too, so the percentages must be applied after
    // both. Applied earlier, they would miss those increases and everything added afterwards.
    AddStrength(*hero, loadout, *fighter.mutable_stats());
    // These buffs don't belong to a rune, hence the rune level 0.
    AddBuffs(buffs, loadout, 0, *fighter.mutable_stats());
    ApplyPercentages(*fighter.mutable_stats());

    // A slot that is set wins, even if it is empty. For an unset one, the hero's move at the same
    // position is used at level 1; a hero with a single move thus gets no default for the second
    // socket.
    const auto move = [&](bool isSet, const GearLoadout& equipped, int index,
                          FightSetupSocket& socket) {
        if (isSet) {
            SetMove(*hero, equipped.i_d(), equipped.level(), socket);
        } else if (hero->special_moves_size() > index) {
            SetMove(*hero, hero->special_moves(index).special_move_i_d(), 1, socket);
        }
    };
    move(loadout.has_equipped_special_move_1(), loadout.equipped_special_move_1(), 0,
         *fighter.mutable_special_move1());
    move(loadout.has_equipped_special_move_2(), loadout.equipped_special_move_2(), 1,
         *fighter.mutable_special_move2());
    AddScripts(fighter);
    return fighter;
}

// Returns the look of the costume, taken from the first of its presentables that has an asset. An
// unknown costume, or one without such a presentable, falls back to the hero's own look.
QAsset FightSetups::PrototypeOf(const Template& hero, const std::string& costume) {
    using trov::assets::cosmetics::common::presentables::CosmeticPresentable;
    if (const auto item = _assets.Find<economy::assets::inventory::client::Item>(costume)) {
        for (const auto& source : item->presentables().sources()) {
            const auto look = UnpackAny<CosmeticPresentable>(source.data());
            if (look && look->has_q_asset()) return look->q_asset();
        }
    }
    return hero.q_asset();
}

void FightSetups::AddScripts(FightSetupCharacter& fighter) {
    auto own = _assets.Find<FighterScripts>(fighter.template_i_d());
    // The default list stands in for a missing one and isn't merged with the hero's own, so a hero
    // with a list must name the default scripts that it still needs.
    if (!own) own = _assets.Find<FighterScripts>("default");
    if (!own) return;
    for (const std::string& path : own->scripts()) {
        lattix::assets::visual_scripts::common::VisualScriptInsance script;
        script.mutable_q_asset()->set_asset(path);
        *script.mutable_q_asset() = Identified(script.q_asset());
        // Scripts travel as buffs of the fighter. They are added to its list of buffs after the
        // stats are done, and so don't affect them.
        auto& buff = *fighter.mutable_character_buffs()->add_buffs();
        *buff.mutable_buff_data()->mutable_type_data()->mutable_data() = PackAny(script);
    }
}

// Adds what the hero and its equipment contribute permanently: rune stats, set bonuses, overrides
// for particular heroes, the hero's own buffs, and those unlocked by levels. It expects `stats` to
// hold the values for the hero's level already.
void FightSetups::AddStrength(const Template& hero, const CharacterLoadout& loadout, Stats& stats) {
    using trov::assets::gears::common::LevelProfile;
    const GearLoadout* const runes[] = {&loadout.might_rune(), &loadout.resilience_rune(),
                                        &loadout.agility_rune(), &loadout.tactics_rune()};
    const auto configOf = [this](const GearLoadout& rune) {
        return _assets.Find<trov::assets::gears::client::Template>(rune.i_d());
    };
    // Add the runes' stats first, because percentages apply to everything that the hero and its
    // runes have by themselves.
    for (const GearLoadout* const rune : runes) {
        const auto config = configOf(*rune);
        const auto profile =
            config ? _assets.Find<LevelProfile>(config->level_profile_i_d()) : nullptr;
        // Sockets without a known rune add nothing.
        if (!profile) continue;
        for (const std::string& id : GearsService::StatsBetween(*profile, 0, rune->level())) {
            const auto own = _assets.Find<trov::assets::gears::common::Stat>(id);
            Stat* const stat = own ? StatOf(stats, own->stat_type()) : nullptr;
            if (!stat) continue;
            auto& base = *stat->mutable_base();
            // Rune stats go into the base, not the bonus, because multiplicative buffs are
            // calculated from the base.
            base.set_value(base.value() + ValueAt(own->level_curve(), rune->level()));
        }
    }
    std::map<std::string, int> pieces;  // per gear set
    for (const GearLoadout* const rune : runes) {
        const auto config = configOf(*rune);
        if (!config) continue;
        if (config->has_gear_set()) {
            // The count includes the current rune, so it runs through 1, 2, 3 and 4 as runes of
            // one set turn up.
            const int worn = ++pieces[config->gear_set().i_d()];
            for (const auto& tier : config->gear_set().tiers()) {
                // Testing for equality adds each tier once, at the moment its count is reached.
                // With tiers at 2 and 4, three runes give the first tier and the fourth rune adds
                // the second. Accepting higher counts would add the first tier again with every
                // further rune.
                if (tier.pieces() == worn) AddBuffs(tier.buffs(), loadout, 0, stats);
            }
        }
        // The first override that matches the hero's id or name key wins, so the order in the
        // config data decides between several.
        for (const auto& own : config->equip_override_profile().overrides()) {
            if (own.character_match() != hero.i_d() && own.character_match() != hero.name_key()) {
                continue;
            }
            // The real rune level is passed here because these buffs may follow a "gear_level"
            // curve.
            AddBuffs(own.buffs(), loadout, rune->level(), stats);
            break;
        }
    }
    AddBuffs(hero.buffs(), loadout, 0, stats);
    for (const auto& gate : hero.sig_ability_profile().sig_ability_level_gates()) {
        // Gates add up: at level 3, the buffs of gates 1, 2 and 3 are all granted.
        if (gate.level() > loadout.sig_ability_level()) continue;
        AddBuffs(gate.buffs_granted(), loadout, 0, stats);
    }
    for (const auto* const equipped :
         {&loadout.equipped_special_move_1(), &loadout.equipped_special_move_2()}) {
        for (const auto& move : hero.special_moves()) {
            if (move.special_move_i_d() != equipped->i_d()) continue;
            for (const auto& milestone : move.buff_track().milestones()) {
                // Milestones add up in the same way: a move at level 5 with milestones at 3, 5 and
                // 8 grants the first two.
                if (milestone.level() > equipped->level()) continue;
                AddBuffs(milestone.buffs(), loadout, 0, stats);
            }
        }
    }
}

}  // namespace localserver
