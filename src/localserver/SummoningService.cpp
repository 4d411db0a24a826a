/*
 * Serves the player's channel counters and performs summons. A summon looks up its price, draws
 * the heroes one by one, then exchanges the price for all of them at once and pushes the channel.
 * The counter lives in the player's state and decides when a draw is guaranteed, while the rarity
 * of earlier heroes decides whether the last draw is restricted. Draw first picks a group of odds
 * by weight and then a hero evenly from within that group.
 */
#include "localserver/SummoningService.h"

#include <algorithm>

#include "drop/assets/weightedpick/client/weightedpick.pb.h"
#include "drop/assets/wishlists/client/wishlists.pb.h"
#include "drop/services/wishlists/game/v1/wishlists.pb.h"
#include "localserver/AssetsService.h"
#include "localserver/BrokerageService.h"
#include "localserver/CharactersService.h"
#include "localserver/MissionMessages.h"
#include "localserver/Server.h"
#include "localserver/WishlistsService.h"
#include "trov/assets/summoning/client/summoning.pb.h"
#include "trov/services/summoning/common/v1/errors.pb.h"
#include "trov/services/summoning/game/v1/summoning.methods.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"
#include "zek/assets/presentables/common/presentables/standard.pb.h"
#include "zek/services/brokerage/common/brokerage.pb.h"

namespace localserver {

using namespace trov::services::summoning::game::v1;
using drop::assets::weightedpick::client::Odds;
using drop::assets::weightedpick::client::Pick;
using drop::services::wishlists::game::v1::GetWishlistsResponse;
using trov::assets::summoning::common::Pricing;
using trov::services::summoning::common::v1::Channel;
using zek::assets::presentables::common::presentables::RarityPresentable;

SummoningService::SummoningService(Server& server)
    : _assets(server.Get<AssetsService>()), _brokerage(server.Get<BrokerageService>()) {
    server.Get<CharactersService>();
    server.Get<WishlistsService>();
    server.Handle(SummoningServiceMethods::GetChannels,
                  [](const GetChannelsRequest&, Player& player) {
                      return player.State<GetChannelsResponse>();
                  });
    // The handler captures `this`, so the service must exist for as long as the server can call
    // it.
    server.Handle(
        SummoningServiceMethods::Summon,
        [this](const SummonRequest& request, Player& player) { return Pull(player, request); });
}

template <class List>
const auto& SummoningService::OneOf(const List& list) {
    if (list.empty()) throw Error(grpc::INTERNAL, "the odds list is empty");
    // Both bounds are inclusive, so a list of 3 gives an index from 0 to 2. An empty list would
    // make the upper bound -1, which the check above rules out.
    return list[std::uniform_int_distribution<int>(0, list.size() - 1)(_random)];
}

SummonResponse SummoningService::Pull(Player& player, const SummonRequest& request) {
    const auto summon = _assets.Find<Summon>(request.summon_id());
    if (!summon) {
        throw Error(grpc::NOT_FOUND, "there is no such summon")
            .With(trov::services::summoning::common::v1::SummonNotFoundError());
    }
    const auto pricing = std::ranges::find(summon->pricings(), request.pricing_id(), &Pricing::id);
    if (pricing == summon->pricings().end()) throw BadRequest("there is no such price");

    auto& channels = *player.State<GetChannelsResponse>().mutable_channels();
    const auto known = std::ranges::find(channels, summon->channel(), &Channel::channel_i_d);
    // This refers to the entry inside the player's state, so the new count is kept for the next
    // summon. Summons with the same channel share one count.
    Channel& channel = known == channels.end() ? *channels.Add() : *known;
    channel.set_channel_i_d(summon->channel());

    BrokerageService::Entries price, heroes;
    *price.add_entries() = pricing->price();
    bool lacksRare = pricing->num_picks() > 1;  // multiple pulls guarantee a rare hero
    for (int i = 0; i < pricing->num_picks(); ++i) {
        channel.set_count(channel.count() + 1);
        // With a maximum of 80 and a stored count of 79, this pull reaches 80, is guaranteed, and
        // sets the count back to 0. A maximum of 0 turns the guarantee off.
        const bool isGuaranteed =
            summon->channel_max() > 0 && channel.count() >= summon->channel_max();
        if (isGuaranteed) channel.set_count(0);
        const bool isLast = i + 1 == pricing->num_picks();
        // The reference points at the entry stored in `heroes`, so the moves added below are part
        // of what is exchanged.
        Entry& hero = *heroes.add_entries() =
            Draw(player, *summon, isGuaranteed, isLast && lacksRare);
        // In a summon of 10, the first nine draws are free. Only if none of them was rare is the
        // tenth limited to rare odds.
        if (lacksRare) lacksRare = !IsRare(*summon, hero);
        AddMoves(*summon, hero);
    }
    SummonResponse response;
    *response.mutable_exchange_result() = _brokerage.Exchange(player, price, heroes);
    player.Push(channel);
    return response;
}

/// True for the third of the five rarities and above.
static bool IsRare(const Odds& odds) {
    for (const auto& source : odds.presentables().sources()) {
        // The first source that holds a rarity decides; odds without one are not rare.
        const auto presentable = UnpackAny<RarityPresentable>(source.data());
        if (presentable) return presentable->rarity() >= 3;
    }
    return false;
}

bool SummoningService::IsRare(const Summon& summon, const Entry& hero) const {
    // A drawn entry doesn't say which odds it came from, so its id is looked up in the rare ones.
    // The pick is used unchecked here and in AddMoves, which relies on Draw having thrown if it is
    // missing.
    const auto pick = _assets.Find<Pick>(summon.classify_i_d());
    const auto has = [&hero](const Odds& odds) {
        return localserver::IsRare(odds) &&
               std::ranges::count(odds.possible_picks(), hero.i_d(), &Entry::i_d) > 0;
    };
    return std::ranges::any_of(pick->odds(), has) ||
           std::ranges::any_of(pick->featured_odds(), has);
}

/// Adds the special moves that the summon's heroes can learn, as the extra "moves".
void SummoningService::AddMoves(const Summon& summon, Entry& hero) const {
    constexpr std::string_view prefix = "move/";
    auto& moves = *hero.add_extras();
    moves.set_key("moves");
    auto& ids = *moves.mutable_value()->mutable_list_value();
    for (const Entry& entry : _assets.Find<Pick>(summon.classify_i_d())->secondaries()) {
        if (!entry.i_d().starts_with(prefix)) continue;
        // An entry "move/abc" is added as "abc". Each hero of a summon gets the same list, since
        // it depends on the summon alone.
        ids.add_values()->set_string_value(entry.i_d().substr(prefix.size()));
    }
}

SummoningService::Entry SummoningService::Draw(Player& player, const Summon& summon,
                                               bool isGuaranteed, bool mustBeRare) {
    const auto pick = _assets.Find<Pick>(summon.classify_i_d());
    if (!pick || pick->odds().empty()) throw Error(grpc::INTERNAL, "the summon has no odds");
    if (isGuaranteed && !summon.has_featured_picks()) {
        const std::string& id = summon.wishlist().wishlist_i_d();
        const auto config = _assets.Find<drop::assets::wishlists::client::Wishlist>(id);
        for (const auto& wishlist : player.State<GetWishlistsResponse>().wishlists()) {
            const auto& wishes = wishlist.slots().slots();
            // Only a completely filled wishlist counts: with a capacity of 5, four wishes are
            // passed over and the guaranteed draw falls back to the odds below.
            if (wishlist.wishlist_i_d() != id || wishes.empty() || !config ||
                wishes.size() != config->slot_capacity()) {
                continue;
            }
            Entry hero;
            hero.set_type("chr");
            hero.set_i_d(OneOf(wishes));
            hero.set_quantity("1");
            return hero;
        }
    }
    // Featured heroes are drawn together with all others, or alone if one is guaranteed. If there
    // are none, the guaranteed hero is one of the rarest.
    std::vector<const Odds*> odds;
    for (const Odds& one : pick->featured_odds()) odds.push_back(&one);
    if (!isGuaranteed) {
        for (const Odds& one : pick->odds()) odds.push_back(&one);
    } else if (odds.empty()) {
        // Taking the minimum is valid because empty odds were rejected at the start. On a tie the
        // first one is taken.
        odds.push_back(&*std::ranges::min_element(pick->odds(), {}, &Odds::probability));
    }
    if (mustBeRare &&
        std::ranges::any_of(odds, [](auto* one) { return localserver::IsRare(*one); })) {
        // Erasing happens only if at least one rare group exists, so the list can't become empty.
        std::erase_if(odds, [](const Odds* one) { return !localserver::IsRare(*one); });
    }
    std::vector<uint32_t> weights;
    for (const Odds* const one : odds) weights.push_back(one->probability());
    // Weights are relative and need no fixed sum: 30 and 10 give chances of 75% and 25%. The
    // remaining groups therefore keep their proportions after others have been erased.
    const auto drawn = std::discrete_distribution<int>(weights.begin(), weights.end())(_random);
    return OneOf(odds[drawn]->possible_picks());
}

}  // namespace localserver
