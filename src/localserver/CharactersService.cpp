/*
 * Keeps each player's heroes in the player's state and changes them in two ways: through handlers
 * for client requests, and through callbacks that the brokerage runs for its entries. Feeding XP
 * combines both: the request becomes an exchange, and the brokerage calls back to apply the XP to
 * the hero. Upgrades are also counted towards objectives, before the new level is stored where the
 * count needs the old one. After a change, the player is pushed a partial hero with its id and the
 * part that changed; a new hero is pushed whole.
 */
#include "localserver/CharactersService.h"

#include <algorithm>

#include "base/Guid.h"
#include "economy/assets/inventory/client/inventory.pb.h"
#include "localserver/AssetsService.h"
#include "localserver/BrokerageService.h"
#include "localserver/MissionMessages.h"
#include "localserver/ObjectivesService.h"
#include "localserver/Server.h"
#include "localserver/XP.h"
#include "localserver/heroes.pb.h"
#include "pursuits/assets/battlepasses/client/battlepasses.pb.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "trov/assets/characters/common/objectives/objectives.pb.h"
#include "trov/assets/trovpresentables/client/trovpresentables.pb.h"
#include "trov/services/characters/common/v1/errors.pb.h"
#include "trov/services/characters/game/v1/characters.methods.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"
#include "zek/services/brokerage/common/brokerage.pb.h"

namespace localserver {

using namespace trov::services::characters::common::v1;
using namespace trov::services::characters::game::v1;
using namespace trov::assets::characters::common::objectives;
using pursuits::assets::battlepasses::client::Battlepass;
using trov::assets::characters::common::LevelProfile;
using trov::assets::characters::common::Rank;
using trov::assets::characters::common::Template;
using zek::assets::proto2any::common::Any;

namespace {

/// True if the hero can wear this cosmetic item.
bool Fits(const economy::assets::inventory::client::Item& look, const Template& hero) {
    using trov::assets::trovpresentables::client::CharacterConstraintPresentable;
    // An item can have several sources, and one that names this hero is enough. A source without a
    // variant fits all variants of the hero; sources of other types are skipped.
    return std::ranges::any_of(look.presentables().sources(), [&](const auto& source) {
        const auto wearer = UnpackAny<CharacterConstraintPresentable>(source.data());
        return wearer && wearer->name() == hero.name_key() &&
               (wearer->variant().empty() || wearer->variant() == hero.variant_key());
    });
}

/// True if the objective is about heroes like this one. Empty filters match every hero.
template <class Goal>
bool Counts(const Goal& goal, const Template& hero) {
    // The goal holds the rarity as text, so a hero of rarity 3 matches "3".
    return (goal.fighter_i_d().empty() || goal.fighter_i_d() == hero.i_d()) &&
           (goal.rarity().empty() || goal.rarity() == std::to_string(hero.rarity())) &&
           (goal.has_tag().empty() || Has(hero.tags(), goal.has_tag()));
}

}  // namespace

// The callbacks registered here capture this object, so it has to stay alive and in place for as
// long as the brokerage, the objectives and the server can call them.
CharactersService::CharactersService(Server& server)
    : _server(server),
      _assets(server.Get<AssetsService>()),
      _brokerage(server.Get<BrokerageService>()),
      _objectives(server.Get<ObjectivesService>()) {
    // XP and special move levels are used up by a hero at once, so the player has no balance of
    // them.
    const auto none = [](Player&, const Entry&) { return 0.0; };
    _brokerage.Register(
        {"chr"}, {.Balance =
                      [this](Player& player, const Entry& entry) {
                          // This is normally 0 or 1, since Give turns a second hero of the same
                          // template into an upgrade.
                          return static_cast<double>(
                              std::ranges::count(Of(player), entry.i_d(), &Hero::template_i_d));
                      },
                  .Apply = [this](Player& player, const Entry& entry,
                                  LedgerResult& line) { Give(player, entry, line); }});
    _brokerage.Register(
        {"cxp"},
        {.Balance = none, .Apply = [this](Player& player, const Entry& entry, LedgerResult& line) {
             Feed(player, entry, line.q());
         }});
    _brokerage.Register(
        {"csm", "smal"},
        {.Balance = none, .Apply = [this](Player& player, const Entry& entry, LedgerResult& line) {
             RaiseMove(player, entry, line);
         }});
    _objectives.BeforeIssue([this](Player& player) {
        // The next season resets its objectives, so don't complete them between two seasons. The
        // player would receive their rewards twice.
        if (!_assets.All<Battlepass>().empty()) CompleteImpossibleObjectives(player);
    });
    _brokerage.RegisterParameter("clvl", [this](Player& player, const Entry& entry) {
        return Find(player, entry).level().level();
    });
    _brokerage.RegisterParameter("csmlvl", [this](Player& player, const Entry& entry) {
        const auto* const move = ExtraOf(entry, "smid");
        if (!move) throw Error(grpc::INTERNAL, "the price doesn't name a special move");
        const auto& levels = Find(player, entry).special_moves().progression();
        const auto level = levels.find(move->string_value());
        // A move that the hero has no entry for counts as level 0, the same as a locked one.
        return level == levels.end() ? 0 : level->second;
    });

    server.Handle(CharactersServiceMethods::GetCharacters,
                  [this](const GetCharactersRequest&, Player& player) {
                      // An update may have given a hero another look.
                      for (Hero& hero : Of(player)) GiveLook(player, hero);
                      GetCharactersResponse response;
                      *response.mutable_characters() = Of(player);
                      return response;
                  });
    server.Handle(
        CharactersServiceMethods::UseXPItems,
        [this](const UseXPItemsRequest& request, Player& player) { return Use(player, request); });
    server.Handle(CharactersServiceMethods::RankupCharacters,
                  [this](const RankupCharactersRequest& request, Player& player) {
                      return RankUp(player, request);
                  });
    server.Handle(CharactersServiceMethods::EquipCosmetic,
                  [this](const EquipCosmeticRequest& request, Player& player) {
                      Dress(player, request);
                      return EquipCosmeticResponse();
                  });
    server.Handle(CharactersServiceMethods::EquipSpecialMoves,
                  [this](const EquipSpecialMovesRequest& request, Player& player) {
                      EquipMoves(player, request);
                      return ExchangeResult();
                  });
}

// Creates the starting heroes on first use. The flag, not an empty list, tells whether that has
// happened, so a player without heroes isn't given them again. They are made without pushes or
// extra gifts; their costumes follow when the client asks for its heroes.
CharactersService::Heroes& CharactersService::Of(Player& player) {
    auto& state = player.State<localserver::Heroes>();
    if (!state.has_begun()) {
        state.set_has_begun(true);
        if (const auto start = _assets.Find<BrokerageService::Entries>("new-player")) {
            for (const Entry& entry : start->entries()) {
                if (entry.type() == "chr") Make(*state.mutable_heroes(), entry);
            }
        }
    }
    return *state.mutable_heroes();
}

Character& CharactersService::Find(Player& player, const std::string& id) {
    auto& heroes = Of(player);
    const auto found = std::ranges::find(heroes, id, &Hero::i_d);
    if (found == heroes.end()) throw BadRequest("there is no such hero: " + id);
    // Nearly all changes to a hero pass through here, so a hero that is switched off can't be fed,
    // ranked up or dressed.
    if (TemplateOf(*found)->killswitched()) {
        throw Error(grpc::FAILED_PRECONDITION, "the hero is switched off")
            .With(CharacterKillswitchedError());
    }
    return *found;
}

// For entries, the hero isn't the entry's own id, which may name a special move, but the one in
// the extra "cid".
Character& CharactersService::Find(Player& player, const Entry& entry) {
    const auto* const id = ExtraOf(entry, "cid");
    if (!id) throw BadRequest("the entry doesn't name a hero");
    return Find(player, id->string_value());
}

std::shared_ptr<const Template> CharactersService::TemplateOf(const Hero& hero) {
    auto config = _assets.Find<Template>(hero.template_i_d());
    if (!config) throw BadRequest("there is no such hero: " + hero.template_i_d());
    return config;
}

// Any entry of another type makes the result false, as does a hero whom the player lacks or can
// still raise. An empty list gives true.
bool CharactersService::HasAllAtMax(Player& player, const BrokerageService::Entries& goods) {
    return std::ranges::all_of(goods.entries(), [&](const Entry& entry) {
        if (entry.type() != "chr") return false;
        const auto& heroes = Of(player);
        const auto known = std::ranges::find(heroes, entry.i_d(), &Hero::template_i_d);
        return known != heroes.end() &&
               known->sig_ability_level() >=
                   TemplateOf(*known)->level_profile().max_oversurge_level();
    });
}

// Adds the hero to the list and returns a reference to the stored one. Nothing is pushed, so
// callers that need the client to know have to do that themselves.
Character& CharactersService::Make(Heroes& heroes, const Entry& entry) {
    Hero& hero = *heroes.Add();
    hero.set_i_d(base::NewGuid());
    hero.set_template_i_d(entry.i_d());
    *hero.mutable_acquired_at() = base::ToTimestamp(_server.Now());
    const auto config = TemplateOf(hero);
    const auto* const level = ExtraOf(entry, "lvl");
    hero.mutable_level()->set_level(level ? static_cast<int32_t>(level->number_value()) : 1);
    // Picks the first rank whose gate isn't below the level, which needs ranks in ascending order.
    // With gates 10, 20 and 30, level 15 gets gate 20, and level 35 keeps the last one, 30. RankUp
    // later finds the current rank by this exact value.
    for (const Rank& rank : config->level_profile().ranks()) {
        hero.mutable_level()->set_level_gate(rank.level_gate());
        if (rank.level_gate() >= hero.level().level()) break;
    }
    hero.mutable_cosmetic()->set_cosmetic_i_d(config->default_cosmetic_item());
    hero.set_sig_ability_level(1);
    // The first two moves are unlocked from the beginning; the others have to be won.
    auto& moves = *hero.mutable_special_moves();
    for (const auto& move : config->special_moves()) {
        if (!move.ownable()) continue;
        const std::string& id = move.special_move_i_d();
        (*moves.mutable_progression())[id] = !moves.has_equipped_special_move_2();
        // The slots are filled after the level is set. For the second move, slot 2 is still empty
        // at that point, so it starts at level 1; a third move finds both slots taken and starts
        // at 0, which means locked.
        if (!moves.has_equipped_special_move_1()) {
            moves.set_equipped_special_move_1(id);
        } else if (!moves.has_equipped_special_move_2()) {
            moves.set_equipped_special_move_2(id);
        }
    }
    return hero;
}

// Adds a new hero or upgrades the one the player has. Both ways end with the gifts and the
// practiced moves, which come back through the brokerage to RaiseMove, so the hero must already be
// stored by then.
void CharactersService::Give(Player& player, const Entry& entry, LedgerResult& line) {
    if (line.q() != 1) throw BadRequest("heroes can only be added one at a time, and not removed");
    auto& heroes = Of(player);
    const auto known = std::ranges::find(heroes, entry.i_d(), &Hero::template_i_d);
    if (known == heroes.end()) {
        Hero& hero = Make(heroes, entry);
        // The client has to know the hero before the gifts below push changes to its special
        // moves. The reference stays valid even if those add heroes, because the repeated field
        // holds pointers to its messages.
        player.Push(hero);
        GiveLook(player, hero);
        GiveAlong(player, hero, "new-hero/" + entry.i_d());
        Practice(player, hero, entry);
        return;
    }
    auto& extra = *line.mutable_extra()->mutable_fields();
    // The ledger line tells the client that this was a duplicate, and the Oversurge level before
    // and after, even if it didn't rise.
    extra["dupe"].set_bool_value(true);
    const LevelProfile& profile = TemplateOf(*known)->level_profile();
    const int32_t before = known->sig_ability_level();
    // The inner limit stops at the maximum, and the outer one keeps a hero who is already above it
    // from losing levels. With an increment of 1 and a maximum of 6, level 5 becomes 6, 6 stays 6,
    // and 7 stays 7.
    const int32_t after =
        std::max(before, std::min(before + profile.merge_oversurge_level_increment(),
                                  profile.max_oversurge_level()));
    extra["prevOsg"].set_number_value(before);
    extra["newOsg"].set_number_value(after);
    if (after != before) {
        known->set_sig_ability_level(after);
        Hero push;
        push.set_i_d(known->i_d());
        push.set_sig_ability_level(after);
        player.Push(push);
    }
    // A list for this very hero replaces the general one. It does so even if it is empty, because
    // only a missing list makes GiveAlong return false.
    if (!GiveAlong(player, *known, "duplicate-hero/" + entry.i_d())) {
        GiveAlong(player, *known, "duplicate-hero");
    }
    Practice(player, *known, entry);
}

void CharactersService::GiveLook(Player& player, Hero& hero) {
    // Looks the template up without TemplateOf, which would throw: a hero whose template is gone
    // is skipped here, so the player can still load the others.
    const auto config = _assets.Find<Template>(hero.template_i_d());
    const std::string look = config ? config->default_cosmetic_item() : "";
    // Owning the costume already also means that the hero keeps whatever the player has chosen to
    // wear.
    if (look.empty() || _brokerage.Balance(player, "itm", look) >= 1) return;
    BrokerageService::Entries own;
    own.add_entries()->set_type("itm");
    own.mutable_entries(0)->set_i_d(look);
    own.mutable_entries(0)->set_quantity("1");
    _brokerage.Give(player, own);
    hero.mutable_cosmetic()->set_cosmetic_i_d(look);
}

bool CharactersService::GiveAlong(Player& player, const Hero& hero, const std::string& list) {
    const auto config = _assets.Find<BrokerageService::Entries>(list);
    if (config) GiveTo(player, hero, *config);
    return config != nullptr;
}

// Takes the list by value, because it marks the special moves with the hero's id and the config
// data must stay unchanged. RaiseMove reads that id from "cid".
void CharactersService::GiveTo(Player& player, const Hero& hero, BrokerageService::Entries along) {
    for (Entry& entry : *along.mutable_entries()) {
        if (entry.type() != "smal") continue;
        auto& whose = *entry.add_extras();
        whose.set_key("cid");
        whose.mutable_value()->set_string_value(hero.i_d());
    }
    _brokerage.Give(player, along);
}

// Goes through the template's moves rather than the names in the extra, so unknown names are
// ignored and a name given twice still raises the move by one level.
void CharactersService::Practice(Player& player, const Hero& hero, const Entry& entry) {
    const auto* const practiced = ExtraOf(entry, "moves");
    if (!practiced) return;
    const auto& levels = hero.special_moves().progression();
    BrokerageService::Entries raised;
    for (const auto& move : TemplateOf(hero)->special_moves()) {
        const std::string& id = move.special_move_i_d();
        const auto level = levels.find(id);
        // RaiseMove throws for a level above the maximum, so a move that is already there has to
        // be left out.
        const bool isAtMax =
            level != levels.end() && level->second >= move.buff_track().max_level();
        const auto isThis = [&id](const auto& each) { return each.string_value() == id; };
        if (isAtMax || !move.ownable() ||
            std::ranges::none_of(practiced->list_value().values(), isThis)) {
            continue;
        }
        Entry& raise = *raised.add_entries();
        raise.set_type("smal");
        raise.set_i_d(id);
        raise.set_quantity("1");
    }
    // The moves are raised after the loop, since RaiseMove changes the same progression map that
    // the loop reads.
    GiveTo(player, hero, raised);
}

void CharactersService::CompleteImpossibleObjectives(Player& player) {
    // Heroes missing from the config data don't stand in the way, since they can't be upgraded. A
    // player without heroes has not reached the maximum of anything.
    const auto areAll = [&](auto isAtMax) {
        const Heroes& heroes = Of(player);
        return !heroes.empty() && std::ranges::all_of(heroes, [&](const Hero& hero) {
            const auto config = _assets.Find<Template>(hero.template_i_d());
            return !config || isAtMax(hero, *config);
        });
    };
    const auto complete = [&](const char* type) {
        constexpr int32_t steps = 1'000'000;  // more than any objective needs
        // The count ignores the objective's data, so filters for a rarity, a tag or a certain hero
        // don't matter here.
        _objectives.Count(player, type, [](const Any&) { return steps; });
    };
    // The last rank's gate is taken as the highest level. With a last gate of 30, a hero at 29
    // keeps these objectives open. A template without ranks gives no maximum, so it does the same.
    if (areAll([](const Hero& hero, const Template& config) {
            const auto& ranks = config.level_profile().ranks();
            return !ranks.empty() && hero.level().level() >= ranks.rbegin()->level_gate();
        })) {
        complete("characters:level_up");
        complete("characters:rank_up");
    }
    if (areAll([](const Hero& hero, const Template& config) {
            const auto& levels = hero.special_moves().progression();
            // A move without an entry is still locked and so isn't at its maximum. Moves that
            // can't be owned are passed over, as RaiseMove refuses them.
            return std::ranges::all_of(config.special_moves(), [&levels](const auto& move) {
                const auto level = levels.find(move.special_move_i_d());
                return !move.ownable() ||
                       (level != levels.end() && level->second >= move.buff_track().max_level());
            });
        })) {
        complete("characters:special_move_level_up");
    }
}

// Works out the new level and remaining XP from the level curve, with the current rank's gate
// passed along, then counts the levels gained and stores the result.
void CharactersService::Feed(Player& player, const Entry& entry, double xp) {
    Hero& hero = Find(player, entry);
    Level& level = *hero.mutable_level();
    const auto config = TemplateOf(hero);
    const Progress next = Gain({level.level(), level.x_p()}, xp,
                               config->level_profile().level_curve(), level.level_gate());
    // Must run before the new level is stored: `level` refers to the hero itself, so afterwards
    // the difference would be lost.
    _objectives.Count(player, "characters:level_up", [&](const Any& data) {
        const auto goal = UnpackAny<LevelUpObjective>(data);
        if (!goal || !Counts(*goal, *config)) return 0;
        if (!goal->class_().empty() && goal->class_() != config->class_()) return 0;
        const int32_t last =
            goal->max_level() ? std::min(next.Level, goal->max_level()) : next.Level;
        // Counts only the gained levels within the goal's range. From level 4 to 7 with a minimum
        // of 6, this is 7 - max(4, 5) = 2, for levels 6 and 7; a maximum of 6 leaves 1. A maximum
        // of 0 means no limit.
        return last - std::max(level.level(), goal->min_level() - 1);
    });
    level.set_level(next.Level);
    level.set_x_p(next.XP);
    Hero push;
    push.set_i_d(hero.i_d());
    *push.mutable_level() = level;
    player.Push(push);
}

// Raises one special move by the line's quantity. Raising it from 0 to 1 is what unlocks it, so
// winning a move and upgrading it take the same path.
void CharactersService::RaiseMove(Player& player, const Entry& entry, LedgerResult& line) {
    Hero& hero = Find(player, entry);
    const auto config = TemplateOf(hero);
    const auto move = std::ranges::find_if(config->special_moves(), [&entry](const auto& one) {
        return one.special_move_i_d() == entry.i_d() && one.ownable();
    });
    if (move == config->special_moves().end()) {
        throw Error(grpc::FAILED_PRECONDITION, "the hero can't have this special move")
            .With(SpecialMoveNotOwnableError());
    }
    // A move without an entry is inserted with level 0 here. The reference points into the map, so
    // the old level has to be reported and counted before it is overwritten below.
    int32_t& level = (*hero.mutable_special_moves()->mutable_progression())[entry.i_d()];
    const int32_t next = level + static_cast<int32_t>(line.q());
    // Refuses steps that don't raise the level, including negative quantities and fractions below
    // 1, which the cast turns into 0. With a maximum of 10, level 9 can take 1 but not 2.
    if (next <= level || next > move->buff_track().max_level()) {
        throw BadRequest("the special move can't reach this level");
    }
    auto& extra = *line.mutable_extra()->mutable_fields();
    extra["prevSMLevel"].set_number_value(level);
    extra["newSMLevel"].set_number_value(next);
    _objectives.Count(player, "characters:special_move_level_up", [&](const Any& data) {
        const auto goal = UnpackAny<LevelUpSpecialMoveObjective>(data);
        const int32_t cost = move->energy_cost();
        // Empty filters match everything, and a highest energy cost of 0 means that there is no
        // upper limit.
        const bool isThis =
            goal && (goal->special_i_d().empty() || goal->special_i_d() == entry.i_d()) &&
            (goal->fighter_i_ds().empty() || Has(goal->fighter_i_ds(), config->i_d())) &&
            cost >= goal->energy_cost_min() &&
            (goal->energy_cost_max() == 0 || cost <= goal->energy_cost_max());
        return isThis ? next - level : 0;
    });
    level = next;
    Hero push;
    push.set_i_d(hero.i_d());
    (*push.mutable_special_moves()->mutable_progression())[entry.i_d()] = level;
    player.Push(push);
}

// Turns the items into one exchange: their costs are paid, and their total XP is given as a single
// "cxp" entry. The brokerage passes that entry to Feed, so the level isn't changed here directly.
CharactersService::ExchangeResult CharactersService::Use(Player& player,
                                                         const UseXPItemsRequest& request) {
    const Level& level = Find(player, request.character_i_d()).level();
    // At the gate, XP can't raise the level any further until RankUp has moved the gate.
    if (level.level() >= level.level_gate()) {
        throw BadRequest("the hero has to rank up first");
    }
    Meal meal;
    for (const auto& item : request.items()) {
        AddFood(meal, _assets, "cxp/", item.i_d(), item.quantity());
    }
    BrokerageService::Entries given;
    Entry& xp = *given.add_entries();
    xp.set_type("cxp");
    xp.set_quantity(std::to_string(meal.XP));
    auto& hero = *xp.add_extras();
    hero.set_key("cid");
    hero.mutable_value()->set_string_value(request.character_i_d());
    auto result = _brokerage.Exchange(player, meal.Costs, given);
    // Runs after the exchange, when the hero's level already includes the XP.
    MustBe(request, Find(player, request.character_i_d()).level());
    return result;
}

// Ranks up all the heroes in the request and adds up their costs, which are then taken in one
// exchange.
CharactersService::ExchangeResult CharactersService::RankUp(
    Player& player, const RankupCharactersRequest& request) {
    BrokerageService::Entries costs;
    for (const std::string& id : request.character_i_ds()) {
        Hero& hero = Find(player, id);
        Level& level = *hero.mutable_level();
        const auto config = TemplateOf(hero);
        const auto& ranks = config->level_profile().ranks();
        // The current rank is the one with the hero's gate, and the rank after it supplies the
        // price and the new gate. With gates 10, 20 and 30, a hero at level 10 and gate 10 pays
        // the price of the second rank and gets gate 20. At level 9, or with gate 30, the request
        // is refused. The check for a missing rank has to come before the increment.
        auto next = std::ranges::find(ranks, level.level_gate(), &Rank::level_gate);
        if (next == ranks.end() || ++next == ranks.end() || level.level() < level.level_gate()) {
            throw BadRequest("this hero can't rank up now");
        }
        costs.MergeFrom(next->rankup_cost());
        level.set_level_gate(next->level_gate());
        _objectives.Count(player, "characters:rank_up", [&](const Any& data) {
            const auto goal = UnpackAny<RankUpObjective>(data);
            const auto rank = static_cast<uint32_t>(next->rank());
            // A rank of 0 in the goal means that this filter isn't set.
            return goal && Counts(*goal, *config) && (!goal->rank() || goal->rank() == rank) &&
                   rank >= goal->min_rank() && (!goal->max_rank() || rank <= goal->max_rank());
        });
        Hero push;
        push.set_i_d(id);
        *push.mutable_level() = level;
        player.Push(push);
    }
    return _brokerage.Take(player, costs);
}

// Accepts a costume only if the player owns it and it is made for this hero, then stores it and
// pushes just the cosmetic part.
void CharactersService::Dress(Player& player, const EquipCosmeticRequest& request) {
    Hero& hero = Find(player, request.character_i_d());
    if (_brokerage.Balance(player, "itm", request.cosmetic_item_i_d()) < 1) {
        throw BadRequest("the player doesn't own this skin");
    }
    const auto look =
        _assets.Find<economy::assets::inventory::client::Item>(request.cosmetic_item_i_d());
    // The item's config data must exist too, since it alone tells which hero the costume belongs
    // to.
    if (!look || !Fits(*look, *TemplateOf(hero)))
        throw BadRequest("this skin belongs to another hero");
    hero.mutable_cosmetic()->set_cosmetic_i_d(request.cosmetic_item_i_d());
    Hero push;
    push.set_i_d(hero.i_d());
    *push.mutable_cosmetic() = hero.cosmetic();
    player.Push(push);
}

// Replaces both slots at once. All checks come before the first change, so a refused request
// leaves the equipped moves as they were.
void CharactersService::EquipMoves(Player& player, const EquipSpecialMovesRequest& request) {
    Hero& hero = Find(player, request.character_i_d());
    auto& moves = *hero.mutable_special_moves();
    for (const std::string& id : {request.special_move_1(), request.special_move_2()}) {
        const auto known = moves.progression().find(id);
        // An empty id is allowed and leaves the slot empty. Otherwise the move needs a level above
        // 0, because Make also lists locked moves, with level 0.
        if (id.empty() || (known != moves.progression().end() && known->second > 0)) continue;
        throw Error(grpc::FAILED_PRECONDITION, "the hero doesn't have this special move")
            .With(SpecialMoveIsLockedError());
    }
    // Two empty slots are equal as well, but that isn't a conflict.
    if (!request.special_move_1().empty() && request.special_move_1() == request.special_move_2()) {
        throw Error(grpc::FAILED_PRECONDITION, "a special move can be equipped in only one slot")
            .With(SameSpecialMovesEquippedError());
    }
    moves.set_equipped_special_move_1(request.special_move_1());
    moves.set_equipped_special_move_2(request.special_move_2());
    // Only the slots are sent, without the progression, which hasn't changed.
    Hero push;
    push.set_i_d(hero.i_d());
    push.mutable_special_moves()->set_equipped_special_move_1(request.special_move_1());
    push.mutable_special_moves()->set_equipped_special_move_2(request.special_move_2());
    player.Push(push);
}

}  // namespace localserver
