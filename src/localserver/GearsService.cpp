/*
 * Keeps each player's gears in the player's state and changes them in two ways: through handlers
 * for client requests and through brokers that the brokerage service calls for "ger" and "gxp"
 * entries. Feeding a gear links the two, as Use pays the food in an exchange whose "gxp" entry
 * comes back to Feed. The methods reach the gears through Of, which fills in the starting gears on
 * first access, and edit them in place. Changes made after that are pushed to the player.
 */
#include "localserver/GearsService.h"

#include <algorithm>

#include "base/Guid.h"
#include "localserver/AssetsService.h"
#include "localserver/BrokerageService.h"
#include "localserver/BulletinService.h"
#include "localserver/CharactersService.h"
#include "localserver/Server.h"
#include "localserver/XP.h"
#include "localserver/heroes.pb.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "trov/assets/gears/client/gears.pb.h"
#include "trov/services/characters/common/v1/characters.pb.h"
#include "trov/services/gears/common/v1/errors.pb.h"
#include "trov/services/gears/game/v1/gears.methods.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"
#include "zek/services/brokerage/common/brokerage.pb.h"

namespace localserver {

using namespace trov::services::gears::common::v1;
using namespace trov::services::gears::game::v1;
using trov::assets::gears::client::Config;
using trov::assets::gears::client::Template;
using trov::assets::gears::common::LevelProfile;
using trov::assets::gears::common::Socket;

namespace {

// Appends the stats without looking for those already there, so the caller must pass a range of
// levels that the gear hasn't gained before.
void GainStats(Gear& gear, const LevelProfile& profile, int32_t above, int32_t upTo) {
    for (std::string& id : GearsService::StatsBetween(profile, above, upTo)) {
        gear.mutable_stats()->add_stats()->set_stat_i_d(std::move(id));
    }
}

}  // namespace

std::vector<std::string> GearsService::StatsBetween(const LevelProfile& profile, int32_t above,
                                                    int32_t upTo) {
    std::vector<std::string> stats;
    for (const auto& event : profile.levels()) {
        // The lower bound is excluded and the upper one included, so consecutive ranges neither
        // repeat nor skip a level: Make uses 0 to 1, and a later rise from 1 to 3 yields the stats
        // of levels 2 and 3.
        if (event.level() <= above || event.level() > upTo) continue;
        for (const auto& entry : event.brokerage().entries()) {
            if (entry.type() == "gst") stats.push_back(entry.i_d());
        }
    }
    return stats;
}

// The pointers lead into the player's stored list, so they mustn't be kept after a gear is
// removed. `hero` is compared with the id that Equip stores from its request, not with the name
// key that Bind uses.
std::map<std::string, const Gear*> GearsService::WornBy(Player& player, const std::string& hero) {
    std::map<std::string, const Gear*> worn;
    for (const Gear& gear : Of(player)) {
        if (gear.equip().equip_i_d() == hero) worn[gear.equip().socket_i_d()] = &gear;
    }
    return worn;
}

GearsService::GearsService(Server& server)
    : _server(server),
      _assets(server.Get<AssetsService>()),
      _brokerage(server.Get<BrokerageService>()),
      _characters(server.Get<CharactersService>()) {
    server.Get<BulletinService>();  // sends the runes for which there is no room
    using LedgerResult = Broker::LedgerResult;
    _brokerage.Register(
        {"ger"}, {.Balance =
                      [this](Player& player, const Entry& entry) {
                          // The balance of a template is the number of gears made from it,
                          // whatever their levels and whether or not they are worn.
                          return static_cast<double>(
                              std::ranges::count(Of(player), entry.i_d(), &Gear::template_i_d));
                      },
                  .Apply =
                      [this](Player& player, const Entry& entry, LedgerResult& line) {
                          if (line.q() >= 0) return Give(player, entry, line);
                          // The extra "gid" names a single gear, so an entry that removes two or
                          // more couldn't say which ones to take.
                          if (line.q() != -1)
                              throw BadRequest("gear can only be removed one at a time");
                          Take(player, entry);
                      }});
    // XP is never held as a balance. It goes straight into the gear that the entry names, and so
    // the balance is always 0.
    _brokerage.Register({"gxp"},
                        {.Balance = [](Player&, const Entry&) { return 0.0; },
                         .Apply = [this](Player& player, const Entry& entry,
                                         LedgerResult& line) { Feed(player, entry, line.q()); }});
    // Throws if the entry has no "gid", so a price that depends on this parameter needs the gear
    // in its context.
    _brokerage.RegisterParameter("glvl", [this](Player& player, const Entry& entry) {
        return Find(player, entry).level().level();
    });

    server.Handle(GearsServiceMethods::GetGears, [this](const GetGearsRequest&, Player& player) {
        GetGearsResponse response;
        *response.mutable_gears() = Of(player);
        return response;
    });
    server.Handle(
        GearsServiceMethods::UseXPItems,
        [this](const UseXPItemsRequest& request, Player& player) { return Use(player, request); });
    server.Handle(GearsServiceMethods::EquipGear,
                  [this](const EquipGearRequest& request, Player& player) {
                      Equip(player, request);
                      return ExchangeResult();
                  });
    server.Handle(GearsServiceMethods::UnequipGear,
                  [this](const UnequipGearRequest& request, Player& player) {
                      Gear& gear = Find(player, request.gear_i_d());
                      // The binding is left alone: a gear that was taken off still belongs to its
                      // hero, and another hero has to pay to wear it.
                      gear.mutable_equip()->clear_equip_i_d();
                      gear.mutable_equip()->clear_socket_i_d();
                      player.Push(gear);
                      return UnequipGearResponse();
                  });
}

GearsService::Gears& GearsService::Of(Player& player) {
    auto& state = player.State<localserver::Gears>();
    // The flag, rather than an empty list, marks a new player. Otherwise somebody who gave away
    // their last gear would receive the starting gears again.
    if (!state.has_begun()) {
        state.set_has_begun(true);
        if (const auto start = _assets.Find<BrokerageService::Entries>("new-player")) {
            for (const Entry& entry : start->entries()) {
                // Make takes the list instead of the player so that it can be used here without
                // calling Of again.
                if (entry.type() == "ger") Make(*state.mutable_gears(), entry.i_d());
            }
        }
    }
    return *state.mutable_gears();
}

Gear& GearsService::Find(Player& player, const std::string& id) {
    auto& gears = Of(player);
    // Returns a reference into the stored list, through which the callers change the gear
    // directly. It becomes invalid when that gear is erased.
    const auto found = std::ranges::find(gears, id, &Gear::i_d);
    if (found == gears.end()) throw BadRequest("there is no such gear: " + id);
    return *found;
}

Gear& GearsService::Find(Player& player, const Entry& entry) {
    const auto* const gear = ExtraOf(entry, "gid");
    if (!gear) throw BadRequest("the entry doesn't name a gear");
    return Find(player, gear->string_value());
}

// Creates a gear at level 1 and appends it to the list without pushing it, which is left to the
// caller. An unknown template throws before anything is added.
Gear& GearsService::Make(Gears& gears, const std::string& templateId) {
    const auto config = _assets.Find<Template>(templateId);
    if (!config) throw BadRequest("there is no such gear: " + templateId);
    Gear& gear = *gears.Add();
    gear.set_i_d(base::NewGuid());
    gear.set_template_i_d(templateId);
    *gear.mutable_acquired_at() = base::ToTimestamp(_server.Now());
    gear.mutable_level()->set_level(1);
    // Calling the mutable accessors marks these submessages as present, even if they stay empty.
    gear.mutable_stats();
    gear.mutable_equip();
    if (const auto profile = _assets.Find<LevelProfile>(config->level_profile_i_d())) {
        // Level 1 can bring stats of its own, so the range starts from 0. A gear without a level
        // profile simply gets none.
        GainStats(gear, *profile, 0, 1);
    }
    return gear;
}

// Only runes are limited, and without a config there is no limit at all. The runes of all
// templates count together: with a capacity of 100, a player with 99 has room for one more and a
// player with 100 has none.
bool GearsService::HasRoom(Player& player, const std::string& templateId) {
    const auto isRune = [this](const std::string& id) {
        const auto config = _assets.Find<Template>(id);
        return config && config->category() == "rune";
    };
    const auto limits = _assets.All<Config>();
    return limits.empty() || !isRune(templateId) ||
           std::ranges::count_if(Of(player), isRune, &Gear::template_i_d) <
               limits.begin()->second->rune_capacity();
}

void GearsService::Give(Player& player, const Entry& entry, Broker::LedgerResult& line) {
    int left = static_cast<int>(line.q());
    // The room is checked again for every gear, because each rune made here uses up a place.
    for (; left > 0 && HasRoom(player, entry.i_d()); --left) {
        player.Push(Make(Of(player), entry.i_d()));
    }
    if (left == 0) return;
    // An entry that came from the mail can't be sent back there, or it would go round in circles
    // while the player has no room. The claim fails instead.
    if (BulletinService::IsFromMail(entry)) {
        throw Error(grpc::FAILED_PRECONDITION, "there is no room for more gears")
            .With(GearsRunesFullError());
    }
    // The line is reduced to what really arrived. With 5 runes and room for 2, `left` is 3: the
    // line says 2 and the mail gets 3. If nothing arrived, the line isn't presented.
    line.set_q(line.q() - left);
    line.set_no_presentation(line.q() == 0);
    BrokerageService::Entries mail;
    *mail.add_entries() = BulletinService::MailOf(entry, left);
    _brokerage.Give(player, mail);
}

void GearsService::Take(Player& player, const Entry& entry) {
    Gear& gear = Find(player, entry);
    // The entry's id says which template is being paid with, and "gid" says which gear. They have
    // to agree, or a gear of one template could pay for a price that asks for another.
    if (gear.template_i_d() != entry.i_d()) throw BadRequest("the gear is of another type");
    // The notice is built before the removal, because `gear` refers to the element that is erased.
    // From then on the id is read from `gone`.
    Gear gone;
    gone.set_i_d(gear.i_d());
    gone.set_event(GEAR_EVENT_DELETED);
    auto& gears = Of(player);
    gears.erase(std::ranges::find(gears, gone.i_d(), &Gear::i_d));
    player.Push(gone);
}

void GearsService::Feed(Player& player, const Entry& entry, double xp) {
    Gear& gear = Find(player, entry);
    const auto config = _assets.Find<Template>(gear.template_i_d());
    const auto profile = config ? _assets.Find<LevelProfile>(config->level_profile_i_d()) : nullptr;
    if (!profile) throw BadRequest("this gear can't gain levels");
    Level& level = *gear.mutable_level();
    const Progress next =
        Gain({level.level(), level.x_p()}, xp, profile->level_curve(), profile->max_level());
    // This must come before the new level is stored, since `level` refers to the gear's own field
    // and still holds the old value here. A rise from 3 to 5 adds the stats of levels 4 and 5, and
    // XP that doesn't complete a level adds none.
    GainStats(gear, *profile, level.level(), next.Level);
    level.set_level(next.Level);
    level.set_x_p(next.XP);
    player.Push(gear);
}

GearsService::ExchangeResult GearsService::Use(Player& player, const UseXPItemsRequest& request) {
    const Gear& eater = Find(player, request.gear_i_d());
    const auto config = _assets.Find<Template>(eater.template_i_d());
    const auto profile = config ? _assets.Find<LevelProfile>(config->level_profile_i_d()) : nullptr;
    // Refused before the exchange, so that no food is spent on a gear that is already at its
    // highest level.
    if (!profile || eater.level().level() >= profile->max_level()) {
        throw BadRequest("this gear can't gain levels");
    }
    const std::string& tag = config->socket_tag();
    // Gears with one of these four tags share the food list "gxp/rune". Any other tag has a list
    // of its own, named after it.
    const bool isRune = tag == "m" || tag == "r" || tag == "a" || tag == "t";
    Meal meal;
    for (const auto& item : request.items()) {
        AddFood(meal, _assets, isRune ? "gxp/rune" : "gxp/" + tag, item.i_d(), item.quantity());
    }
    BrokerageService::Entries given;
    Entry& xp = *given.add_entries();
    xp.set_type("gxp");
    // Feed doesn't read this id. It finds the gear by the extra "gid" that is added below.
    xp.set_i_d(tag);
    xp.set_quantity(std::to_string(meal.XP));
    auto& gear = *xp.add_extras();
    gear.set_key("gid");
    gear.mutable_value()->set_string_value(request.gear_i_d());
    // Takes the food and gives the XP in one exchange. The brokerage service passes the "gxp"
    // entry to the broker registered in the constructor, which calls Feed.
    auto result = _brokerage.Exchange(player, meal.Costs, given);
    // The gear is looked up again after the exchange, so that the request is compared with the
    // level it has now.
    MustBe(request, Find(player, request.gear_i_d()).level());
    return result;
}

void GearsService::Bind(Player& player, Gear& gear, const std::string& hero, bool pays) {
    const auto config = _assets.Find<Template>(gear.template_i_d());
    const auto profile = config ? _assets.Find<LevelProfile>(config->level_profile_i_d()) : nullptr;
    auto& equip = *gear.mutable_equip();
    // Without a bind price the gear can be worn by anyone in turn, and the hero it is bound to
    // already puts it on again for free. Neither case raises the count.
    if (!profile || !profile->has_bind_price() || equip.bind_tag() == hero) return;
    // The first binding is free. If A wears the gear first, the count becomes 1; if B takes it
    // over later, B's player pays the price and the count becomes 2.
    if (!equip.bind_tag().empty()) {
        if (!pays) throw BadRequest("this gear is bound to another hero");
        _brokerage.Take(player, profile->bind_price());
    }
    equip.set_bind_tag(hero);
    equip.set_bind_count(equip.bind_count() + 1);
}

void GearsService::Equip(Player& player, const EquipGearRequest& request) {
    Gear& gear = Find(player, request.gear_i_d());
    const auto config = _assets.Find<Template>(gear.template_i_d());
    const auto sockets = _assets.All<Socket>();
    const auto socket = sockets.find(request.socket_i_d());
    if (!config || socket == sockets.end() || socket->second->tag() != config->socket_tag()) {
        throw BadRequest("the gear doesn't fit into this slot");
    }
    const auto hero = _characters.TemplateOf(_characters.Find(player, request.equip_i_d()));
    const std::string& tag = config->tag_requirement();
    // A tag in either of the hero's lists is enough, and an empty requirement suits every hero.
    if (!tag.empty() && std::ranges::count(hero->tags(), tag) == 0 &&
        std::ranges::count(hero->hidden_tags(), tag) == 0) {
        GearsEquipError error;
        error.set_reason(GearsEquipError::REASON_TAG_REQUIREMENT_NOT_MET);
        throw Error(grpc::FAILED_PRECONDITION, "this hero can't wear it").With(error);
    }
    for (Gear& other : Of(player)) {
        // The gear itself is skipped, so it can move to another socket of the same hero. Its old
        // place is overwritten at the end.
        if (&other == &gear || other.equip().equip_i_d() != request.equip_i_d()) continue;
        const auto place = sockets.find(other.equip().socket_i_d());
        if (place == socket) {  // replaced by the new gear
            other.mutable_equip()->clear_equip_i_d();
            other.mutable_equip()->clear_socket_i_d();
            player.Push(other);
        } else if (!socket->second->locked() && other.template_i_d() == gear.template_i_d()) {
            GearsEquipError error;
            error.set_reason(GearsEquipError::REASON_CANNOT_EQUIP_DUPLICATE);
            throw Error(grpc::FAILED_PRECONDITION, "the hero already wears a gear of this type")
                .With(error);
        }
    }
    // Comes after all the checks, so that the bind price isn't charged for a gear that can't be
    // worn. The binding uses the hero's name key, while the place is stored under the id from the
    // request.
    Bind(player, gear, hero->name_key(), request.pay_bind_cost());
    gear.mutable_equip()->set_equip_i_d(request.equip_i_d());
    gear.mutable_equip()->set_socket_i_d(request.socket_i_d());
    player.Push(gear);
}

}  // namespace localserver
