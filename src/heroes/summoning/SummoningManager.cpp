/*
 * Joins two sources into one list: the summons in the config and the player's pull counts by
 * channel. Either source writes its own member, _config or _pulls, and then calls Publish, which
 * rebuilds the list and emits it through _summons; the lookups by id, by prefix and by exclusive
 * item read that stream. Summon leaves the counts alone, as they come back through the feed.
 * Logout drops the player's part, while the config stays.
 */
#include "heroes/summoning/SummoningManager.h"

#include <algorithm>
#include <set>

#include "base/Guid.h"
#include "economy/drops/WeightedPickManager.h"
#include "economy/inventory/InventoryManager.h"
#include "platform/core/Root.h"
#include "trov/assets/summoning/common/presentables/summoningpresentables.pb.h"
#include "trov/services/summoning/common/v1/errors.pb.h"
#include "trov/services/summoning/game/v1/summoning.pb.h"
#include "zek/services/framework/common/richerror.pb.h"

namespace heroes {

using namespace trov::services::summoning::game::v1;
using economy::ExchangeResult;
using economy::ExchangeResultPtr;
using trov::assets::summoning::common::presentables::SummoningDupeCurrenencyPresentable;
using trov::services::summoning::common::v1::SummonNotFoundError;

SummoningManager::SummoningManager(platform::Root& root)
    : Manager(root, "summoning"), _client{root.CallInvoker()} {}

void SummoningManager::Init() {
    Root().RegisterException<SummonNotFoundError>(
        [](const auto& status, const SummonNotFoundError&) {
            return SummonNotFoundException(status.message());
        });
    _feed.Follow<Channel>([this](const Channel& channel) {
        OnChannel(channel);
        Publish();
    });
    _summonAssets.emplace(*this);
    _subscription = _summonAssets->All().Subscribe([this](const auto& assets) {
        _config = assets;
        // Without an id a summon could be neither looked up nor requested, so it is logged and
        // left out. The filter works on the copy in _config, not on the emitted assets.
        std::erase_if(_config, [log = _summonAssets->MissingIdLog()](const auto& asset) {
            if (!asset.Value->i_d().empty()) return false;
            log();
            return true;
        });
        Publish();
    });
}

base::Task<> SummoningManager::Shut() {
    _subscription.End();
    _feed.End();
    co_return;
}

base::Task<> SummoningManager::OnLogin() {
    return _feed.Fetch(_client.GetChannels({}).Response(),
                       [this](const GetChannelsResponse& response) {
                           // The response replaces all counts, so a channel that it doesn't list
                           // falls back to 0. Publishing once at the end spares observers a
                           // half-filled list.
                           _pulls.clear();
                           for (const Channel& channel : response.channels()) OnChannel(channel);
                           Publish();
                       });
}

base::Task<> SummoningManager::OnLogout() {
    // This must come before Publish: ending the feed resets the pulls, and the list published next
    // shows every count as 0.
    _feed.End();
    Publish();
    co_return;
}

void SummoningManager::OnChannel(const Channel& channel) {
    // The message carries the total and not an increment, so receiving it twice does no harm.
    _pulls[channel.channel_i_d()] = channel.count();
}

void SummoningManager::Publish() {
    SummonList summons;
    for (const auto& asset : _config) {
        const auto pulls = _pulls.find(asset.Value->channel());
        // A channel without an entry counts as 0. Summons with the same channel get the same
        // count: with x at 3, all summons of x show 3.
        summons.push_back(std::make_shared<const SummonWithState>(SummonWithState{
            asset.Value, asset.Metadata.EndDate, pulls == _pulls.end() ? 0 : pulls->second}));
    }
    summons = platform::ById(summons, [](const auto& summon) { return summon.ID(); }).Entities();
    // The stable sort keeps the previous order among summons of equal sort_order.
    std::ranges::stable_sort(summons, {}, [](const auto& s) { return s->Data->sort_order(); });
    _summons.OnNext(std::move(summons));
}

base::Observable<SummoningManager::SummonPtr> SummoningManager::ObserveSummonById(
    const std::string& summonId) const {
    return _summons
        .Select([summonId](const SummonList& summons) {
            const auto found = std::ranges::find(summons, summonId, &SummonWithState::ID);
            // The null is filtered out below, so when a summon disappears, subscribers aren't told
            // and keep the last one they received.
            return found == summons.end() ? nullptr : *found;
        })
        .WhereNotNull();
}

base::Observable<SummoningManager::SummonList> SummoningManager::ObserveSummonsByPrefix(
    const std::string& prefix) const {
    return _summons
        .Select([prefix](SummonList summons) {
            // The list is taken by value, so erasing here doesn't touch the list that other
            // subscribers see.
            std::erase_if(summons, [&](const auto& s) { return !s->ID().starts_with(prefix); });
            return summons;
        })
        .Where([](const SummonList& summons) { return !summons.empty(); });
}

base::Task<ExchangeResultPtr> SummoningManager::Summon(std::string summonId,
                                                       std::string pricingId) {
    const auto hold = Hold();
    // Copied before the ids are moved into the request, because the key is needed again after the
    // response.
    const std::pair summon(summonId, pricingId);
    // An existing nonce is kept, so repeating an unanswered summon sends the same one. Only a pair
    // without an open nonce gets the new Guid.
    const auto nonce = _unansweredNonces.try_emplace(summon, base::NewGuid()).first;
    platform::CallOptions options;
    options.Headers.Add("zek-nonce", nonce->second);
    SummonRequest request;
    request.set_summon_id(std::move(summonId));
    request.set_pricing_id(std::move(pricingId));
    const SummonResponse response = co_await _client.Summon(std::move(request), std::move(options));
    // Reached only if the call didn't throw; otherwise the nonce stays for the next attempt. It is
    // erased by key, since a logout during the wait may have cleared the map and invalidated the
    // iterator.
    _unansweredNonces.erase(summon);
    if (!response.has_exchange_result()) co_return nullptr;
    co_return std::make_shared<const ExchangeResult>(response.exchange_result());
}

std::vector<std::string> SummoningManager::GetExclusiveSecondaries(
    const SummonWithState& summon) const {
    const auto picks = Root().MustGetManagerOfType<economy::WeightedPickManager>().PickMap();
    const auto secondariesOf = [&picks](const SummonWithState& one) {
        std::vector<std::string> ids;
        if (const auto pick = picks.Find(one.Data->classify_i_d())) {
            for (const auto& entry : pick->secondaries()) ids.push_back(entry.i_d());
        }
        return ids;
    };
    std::set<std::string> elsewhere;
    for (const SummonPtr& other : Summons()) {
        // Compared by id and not by pointer, because the caller may hold an older object of the
        // same summon.
        if (other->ID() == summon.ID()) continue;
        for (std::string& id : secondariesOf(*other)) elsewhere.insert(std::move(id));
    }
    auto exclusive = secondariesOf(summon);
    // If this summon offers b, a, b and another one b, c, then only a is left.
    std::erase_if(exclusive, [&](const std::string& id) { return elsewhere.contains(id); });
    std::ranges::sort(exclusive);
    if (!elsewhere.empty()) {  // duplicates are kept if no other summon offers anything
        exclusive.erase(std::unique(exclusive.begin(), exclusive.end()), exclusive.end());
    }
    return exclusive;
}

std::vector<std::string> SummoningManager::GetExclusiveSecondaries(
    const std::string& summonId) const {
    const SummonList summons = Summons();
    const auto found = std::ranges::find(summons, summonId, &SummonWithState::ID);
    return found == summons.end() ? std::vector<std::string>() : GetExclusiveSecondaries(**found);
}

std::optional<std::string> SummoningManager::TryGetDupeCurrency(
    const economy::IBrokerageEntry& entry) const {
    // Without an inventory, or for an entry that isn't a known resource, there is no currency to
    // report.
    const auto* const inventory = Root().GetManagerOfType<economy::InventoryManager>();
    const auto resource = inventory ? inventory->GetResource(entry) : nullptr;
    if (!resource || !resource->TryGetPresentable<SummoningDupeCurrenencyPresentable>()) {
        return std::nullopt;
    }
    return resource->ID();
}

}  // namespace heroes
