/*
 * Combines the configured offers of each store tab with what is saved for the player, and sells
 * from the result. Requests reach a group through Find or TabsOf, and both go through StateOf,
 * which first brings expired timers up to date. GroupOf then builds the group as the player sees
 * it, and Check tests purchases against that same view, so display and sale follow the same rules.
 * A purchase runs through Check, FindPricing, the brokerage exchange and Count, in this order.
 * Clients learn of later changes by push messages, which Follow sends after exchanges and
 * RefreshAt at a set time.
 */
#include "localserver/OffersService.h"

#include <algorithm>

#include "localserver/AssetsService.h"
#include "localserver/BrokerageService.h"
#include "localserver/CharactersService.h"
#include "localserver/InventoryService.h"
#include "localserver/MissionMessages.h"
#include "localserver/Server.h"
#include "localserver/economy.pb.h"
#include "localserver/players.pb.h"
#include "monetization/assets/offers/client/offers.pb.h"
#include "monetization/services/offers/game/v1/offers.methods.h"
#include "zek/assets/presentables/common/presentables/standard.pb.h"
#include "zek/services/brokerage/common/brokerage.pb.h"
#include "zek/services/errors/common/v1/errors.pb.h"

namespace localserver {

using namespace monetization::services::offers::game::v1;
using monetization::assets::offers::client::OfferPurchasedNotification;
using monetization::assets::offers::client::OfferRefreshedNotification;
using monetization::assets::offers::client::OfferSoldOutError;
using zek::assets::presentables::common::presentables::LockTextPresentable;

namespace {

// The brokerage type whose balance is compared with the levels that unlock offers. A gain of it
// makes Follow announce the tabs that have such levels.
constexpr const char* playerLevel = "plu";

const std::string& LanguageOf(Player& player) { return player.State<Account>().language(); }

// Sources can hold different message types; one is a lock exactly if its data unpacks as a lock
// text.
bool IsLock(const zek::assets::providers::common::ProviderTypeData& source) {
    return UnpackAny<LockTextPresentable>(source.data()).has_value();
}

/// Returns the text that says why the offer is locked, or an empty string if the player can buy it.
std::string LockOf(const OffersService::OfferInstance& offer) {
    const auto& sources = offer.presentables().sources();
    const auto lock = std::ranges::find_if(sources, IsLock);
    if (lock == sources.end()) return {};
    return UnpackAny<LockTextPresentable>(lock->data())->lock_text_localized().translated();
}

// Removes all lock texts and keeps the other sources in their order. Since LockOf then finds
// nothing, this also lets the offer pass the lock test in Check.
void Unlock(OffersService::OfferInstance& offer) {
    auto& sources = *offer.mutable_presentables()->mutable_sources();
    sources.erase(std::remove_if(sources.begin(), sources.end(), IsLock), sources.end());
}

}  // namespace

// A group together with the player's state in it. Offers points into the tab, so Tab must be held
// along with it to keep it alive. State refers to the player's own data, so a Place must not
// outlast the step that it was found in.
struct OffersService::Place {
    std::string TabId;
    std::shared_ptr<const StoreTabOffers> Tab;
    const GroupOffers& Offers;
    GroupState& State;
};

OffersService::OffersService(Server& server)
    : _server(server),
      _assets(server.Get<AssetsService>()),
      _brokerage(server.Get<BrokerageService>()),
      _inventory(server.Get<InventoryService>()),
      _characters(server.Get<CharactersService>()) {
    _brokerage.Follow(
        [this](Player& player, const ExchangeResult& result) { Follow(player, result); });
    server.Handle(
        OffersServiceMethods::GetOffers, [this](const GetOffersRequest& request, Player& player) {
            return TabsOf(player, {request.store_tab_ids().begin(), request.store_tab_ids().end()});
        });
    server.Handle(OffersServiceMethods::PurchaseOffer, [this](const PurchaseOfferRequest& request,
                                                              Player& player) {
        // This copy must live as long as pricing, which refers into it.
        const OfferInstance offer = Check(player, request);
        const Pricing& pricing = FindPricing(offer, request.pricing_id());
        if (pricing.price().type() == "rmt")
            throw BadRequest("offers for real money can't be purchased here");
        BrokerageService::Entries price;
        // An offer without a price leaves the list empty and so costs nothing.
        if (pricing.has_price()) *price.add_entries() = pricing.price();
        PurchaseOfferResponse response;
        *response.mutable_exchange_result() = _brokerage.Exchange(
            player, Times(price, request.quantity()), Times(offer.items(), request.quantity()));
        // Counted only after the exchange, so that an exchange that throws doesn't use up any of
        // the available number.
        Count(player, request);
        return response;
    });
    // Serves both saving and unsaving, which differ only in whether the id is set again at the
    // end.
    const auto save = [this](const PurchaseOfferRequest& request, Player& player, bool isSaved) {
        const Place place = Find(player, request.activation_id());
        // Searching the built group instead of the configured one means that only an offer the
        // player is shown now can be saved.
        const OfferGroup group = GroupOf(player, place.Offers);
        const auto offer = std::ranges::find(group.offers(), request.offer_instance_id(),
                                             &OfferInstance::offer_instance_id);
        if (offer == group.offers().end() || !offer->can_be_saved()) {
            throw BadRequest("this offer can't be saved");
        }
        // This clears the requested group as well, so it has to come before the new id is set.
        for (const GroupOffers& other : place.Tab->groups()) {  // one saved offer per tab
            StateOf(player, other).clear_saved_offer();
        }
        if (isSaved) place.State.set_saved_offer(request.offer_instance_id());
        return TabsOf(player, {place.TabId});
    };
    server.Handle(OffersServiceMethods::SaveOffer,
                  [save](const PurchaseOfferRequest& request, Player& player) {
                      return save(request, player, true);
                  });
    server.Handle(OffersServiceMethods::UnsaveOffer,
                  [save](const PurchaseOfferRequest& request, Player& player) {
                      return save(request, player, false);
                  });
    server.Handle(OffersServiceMethods::GroupRefresh,
                  [this](const GroupRefreshRequest& request, Player& player) {
                      const Place place = Find(player, request.group_id());
                      // The configured group is used because GroupOf already subtracts the paid
                      // refreshes. With 3 configured and 2 paid, 2 >= 3 is false and the last
                      // refresh is allowed; against the reduced number 1 it would be refused.
                      const OfferGroup& group = place.Offers.group();
                      if (place.State.paid_refreshes() >= group.refreshes_available()) {
                          throw BadRequest("there are no refreshes left");
                      }
                      BrokerageService::Entries price;
                      if (group.has_refresh_cost()) *price.add_entries() = group.refresh_cost();
                      // Payment comes first: if it throws, neither the count nor the offers have
                      // changed.
                      _brokerage.Take(player, price);
                      place.State.set_paid_refreshes(place.State.paid_refreshes() + 1);
                      // The refresh time stays as it is, so a paid refresh doesn't delay the next
                      // one by time.
                      Activate(place.State);
                      return TabsOf(player, {place.TabId});
                  });
}

GetOffersResponse OffersService::TabsOf(Player& player, const std::vector<std::string>& ids) {
    GetOffersResponse response;
    for (const std::string& id : ids) {
        const auto offers = _assets.Find<StoreTabOffers>(id, LanguageOf(player));
        // Unknown tabs are left out of the response instead of failing the whole request.
        if (!offers) continue;
        auto& tab = *response.add_tabs();
        tab.set_store_tab_id(id);
        for (const GroupOffers& group : offers->groups()) {
            *tab.add_offer_groups() = GroupOf(player, group);
        }
    }
    return response;
}

OffersService::OfferGroup OffersService::GroupOf(Player& player, const GroupOffers& offers) {
    // Must come first, since it may start a new activation, which changes the purchases and paid
    // refreshes that are read below.
    const GroupState& state = StateOf(player, offers);
    OfferGroup group = offers.group();
    group.set_refreshes_available(group.refreshes_available() - state.paid_refreshes());
    if (state.has_refresh_time()) *group.mutable_refresh_time() = state.refresh_time();
    // The copy serves for the group's other fields; its offers are added again one by one from the
    // configured group.
    group.clear_offers();
    const int all = offers.group().offers_size();
    // A number of zero or less, or one above the group's size, shows all offers.
    const int shown = offers.shown() > 0 ? std::min(offers.shown(), all) : all;
    for (int i = 0; i < all; ++i) {
        // Each activation shows the offers that follow those of the previous one. A saved offer
        // stays.
        const OfferInstance& one = offers.group().offers(i);
        // The offer's position counted from the start of the current window, wrapping at the end
        // of the list. With 5 offers, 2 shown and activation 2, the window starts at 4: offer 4
        // gets place 0 and offer 0 gets (0 - 4) % 5 + 5 = 1, so both are shown. Adding all is
        // needed because % keeps the sign of a negative number.
        const int place = ((i - state.activation() * shown) % all + all) % all;
        // A saved offer outside the window comes on top of the others, so the group can have one
        // more than shown.
        if (place >= shown && one.offer_instance_id() != state.saved_offer()) continue;
        OfferInstance& offer = *group.add_offers();
        offer = one;
        // Clients send this id back with their requests, and TryFind compares it with the group's
        // id.
        offer.set_activation_id(group.id());
        offer.set_is_saved(one.offer_instance_id() == state.saved_offer());
        const auto bought = state.bought().find(one.offer_instance_id());
        if (IsPointless(player, one)) {
            // The lock goes too, because Check tests locks first and would otherwise report the
            // offer as locked instead of sold out.
            offer.set_num_available(0);
            Unlock(offer);
        } else if (one.num_available() >= 0 && bought != state.bought().end()) {
            // A negative number available means no limit, so the result must not fall below 0. If
            // 2 were bought and the config now allows 1, the plain difference of -1 would lift the
            // limit.
            offer.set_num_available(std::max(0, one.num_available() - bought->second));
        }
        if (const auto level = offers.levels().find(one.offer_instance_id());
            level != offers.levels().end() &&
            _brokerage.Balance(player, playerLevel, "") >= level->second) {
            Unlock(offer);
        }
        // StateOf has stored an end for each of these ids, so the lookup finds one.
        if (offers.ending().contains(one.offer_instance_id())) {
            *offer.mutable_end_time() = state.ends().at(one.offer_instance_id());
            RefreshAt(player, group.id(), base::ToUtcTime(offer.end_time()));
        }
    }
    return group;
}

void OffersService::RefreshAt(const Player& player, const std::string& groupId,
                              base::UtcTime time) {
    // GroupOf asks for this each time it builds the group. The set lets only the first request for
    // the same player, group and time through, so clients get one message.
    if (!_refreshes.emplace(player.Id(), groupId, time).second) return;
    // Runs in a later step, so it captures copies and uses the player that it is given then, not
    // the one from the outer call.
    _server.Players.After(time - _server.Now(), player.Id(), [this, groupId, time](Player& late) {
        _refreshes.erase({late.Id(), groupId, time});
        OfferRefreshedNotification push;
        push.set_activation_id(groupId);
        late.Push(push);
    });
}

GroupState& OffersService::StateOf(Player& player, const GroupOffers& offers) {
    // Creates an empty state when the player first meets the group.
    GroupState& state = (*player.State<StoreState>().mutable_groups())[offers.group().id()];
    const base::UtcTime now = _server.Now();
    for (const auto& [id, minutes] : offers.ending()) {
        const base::Ticks lifetime = std::chrono::minutes(minutes);
        // Ends lie on a fixed grid of whole lifetimes, the same for all players. With 60 minutes,
        // 10:25 gives 11:00, and 11:00 sharp gives 12:00, so the end is always ahead of now.
        const auto end = base::UtcTime::FromTicks((now.SinceYearOne() / lifetime + 1) * lifetime);
        auto& known = (*state.mutable_ends())[id];
        // While the end is unchanged the offer is still the same one, and its purchases must be
        // kept. A new entry differs from the computed end and so gets stored.
        if (base::ToUtcTime(known) == end) continue;
        known = base::ToTimestamp(end);
        state.mutable_bought()->erase(id);  // the next offer can be bought again
    }
    // Groups without a duration have no timer; their window moves only by paid refreshes.
    if (offers.minutes() <= 0) return state;
    const base::Ticks span = std::chrono::minutes(offers.minutes());
    const base::UtcTime last = base::ToUtcTime(state.refresh_time());
    // The first visit only starts the timer, counted from this moment. Later the time moves on by
    // whole spans, however many were missed: with 60 minutes, a last time of 10:00 and now 12:30,
    // 150 / 60 + 1 = 3 spans lead to 13:00.
    if (!state.has_refresh_time()) {
        *state.mutable_refresh_time() = base::ToTimestamp(now + span);
    } else if (last <= now) {
        *state.mutable_refresh_time() = base::ToTimestamp(last + ((now - last) / span + 1) * span);
        // A refresh by time gives back all paid refreshes. It activates once even if several spans
        // have passed, so the window moves on by one step.
        state.clear_paid_refreshes();
        Activate(state);
    }
    return state;
}

// Moves the window on and forgets the purchases, so an offer that stays or returns has its full
// number again. The saved offer is kept. Paid refreshes are left to the callers, since one of them
// adds to the count and the other clears it.
void OffersService::Activate(GroupState& state) {
    state.set_activation(state.activation() + 1);
    state.clear_bought();
}

void OffersService::Follow(Player& player, const ExchangeResult& result) {
    const auto has = [&result](const std::string& type, const std::string& id) {
        return std::ranges::any_of(result.ledger(), [&](const auto& line) {
            // Lines with a positive quantity are gains; what the player paid doesn't count.
            return line.q() > 0 && line.type() == type && line.i_d() == id;
        });
    };
    // Requires that the exchange brought one of the offer's items. Otherwise offers that had been
    // pointless for long would cause a message after each exchange.
    const auto becamePointless = [&](const OfferInstance& offer) {
        return std::ranges::any_of(
                   offer.items().entries(),
                   [&has](const auto& item) { return has(item.type(), item.i_d()); }) &&
               IsPointless(player, offer);
    };
    const bool hasRisen = has(playerLevel, "");
    for (const auto& [id, tab] : _assets.All<StoreTabOffers>()) {
        const bool isOther = std::ranges::any_of(tab->groups(), [&](const GroupOffers& offers) {
            // A gained level announces every tab that has level locks, without testing whether a
            // lock really opened.
            return (hasRisen && !offers.levels().empty()) ||
                   std::ranges::any_of(offers.group().offers(), becamePointless);
        });
        if (!isOther) continue;
        OfferRefreshedNotification push;
        // Names the whole tab, unlike RefreshAt, which names a single group.
        push.set_store_tab_id(id);
        player.Push(push);
    }
}

bool OffersService::IsPointless(Player& player, const OfferInstance& offer) {
    // The size test keeps an offer without items from counting as maxed out, whatever HasAllAtMax
    // returns for an empty list.
    return _inventory.HasAlready(player, offer.items()) ||
           (offer.items().entries_size() > 0 && _characters.HasAllAtMax(player, offer.items()));
}

std::optional<OffersService::Place> OffersService::TryFind(Player& player,
                                                           const std::string& activationId) {
    for (const auto& [id, tab] : _assets.All<StoreTabOffers>(LanguageOf(player))) {
        for (const GroupOffers& offers : tab->groups()) {
            if (offers.group().id() == activationId) {
                // Looking a group up isn't passive: StateOf may replace its offers here. The tab's
                // pointer is copied along because the group is part of that tab.
                return Place{id, tab, offers, StateOf(player, offers)};
            }
        }
    }
    return std::nullopt;
}

OffersService::Place OffersService::Find(Player& player, const std::string& activationId) {
    if (auto place = TryFind(player, activationId)) return *std::move(place);
    throw BadRequest("there are no such offers: " + activationId);
}

OffersService::OfferInstance OffersService::Check(Player& player,
                                                  const PurchaseOfferRequest& request) {
    const Place place = Find(player, request.activation_id());
    // Taken from the player's view, so purchases made so far, opened locks and pointless items are
    // already accounted for.
    const OfferGroup group = GroupOf(player, place.Offers);
    const auto offer = std::ranges::find(group.offers(), request.offer_instance_id(),
                                         &OfferInstance::offer_instance_id);
    // The error carries the number left, so that a client can correct its display.
    const auto soldOut = [&](int32_t left) {
        OfferSoldOutError details;
        details.set_offer_instance_id(request.offer_instance_id());
        details.set_activation_id(request.activation_id());
        details.set_store_tab_id(place.TabId);
        details.set_num_available(left);
        return Error(grpc::FAILED_PRECONDITION, "sold out").With(details);
    };
    // The group may have got new offers while the player was looking at this one.
    if (offer == group.offers().end()) throw soldOut(0);
    if (const std::string lock = LockOf(*offer); !lock.empty()) {
        zek::services::errors::common::v1::LocalizedErrorDetails details;
        details.set_localized_message(lock);
        throw Error(grpc::FAILED_PRECONDITION, "the offer is locked").With(details);
    }
    // Rejecting quantities below 1 also matters to Count, where a negative one would lower the
    // number bought.
    if (request.quantity() < 1 || (request.quantity() > 1 && !offer->allow_multiple_purchases())) {
        throw BadRequest("the offer can't be purchased in this quantity");
    }
    // Asking for 3 when 2 are left fails as a whole and reports 2; there are no partial purchases.
    if (offer->num_available() >= 0 && offer->num_available() < request.quantity()) {
        throw soldOut(offer->num_available());
    }
    // Returned as a copy, since the group it belongs to ends with this call.
    return *offer;
}

// The result refers into the offer that was passed, so the caller must keep that offer while using
// the price.
const OffersService::Pricing& OffersService::FindPricing(const OfferInstance& offer,
                                                         const std::string& pricingId) {
    const auto pricing = std::ranges::find(offer.pricings(), pricingId, &Pricing::id);
    if (pricing == offer.pricings().end()) throw BadRequest("there is no such price");
    return *pricing;
}

void OffersService::Count(Player& player, const PurchaseOfferRequest& request) {
    // Purchases of unlimited offers are recorded too, but GroupOf ignores them.
    const auto place = TryFind(player, request.activation_id());
    if (!place) return;
    (*place->State.mutable_bought())[request.offer_instance_id()] += request.quantity();
    OfferPurchasedNotification push;
    push.set_activation_id(request.activation_id());
    push.set_offer_instance_id(request.offer_instance_id());
    // Sends one message per unit, so a quantity of 3 gives three.
    for (int i = 0; i < request.quantity(); ++i) player.Push(push);
}

}  // namespace localserver
