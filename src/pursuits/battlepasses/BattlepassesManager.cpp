/*
 * Keeps one object per battlepass id and feeds it from two sides: config data through Activate,
 * and server messages through OnState, whether they come from the login reply, a push or a debug
 * reset. Either side can create the object, so their order doesn't matter. The config data alone
 * decides which battlepass is active, and claims are checked against that one before a request
 * goes out. A claim only returns the exchange result; the unclaimed levels change when OnState
 * handles a later message.
 */
#include "pursuits/battlepasses/BattlepassesManager.h"

#include <algorithm>

#include "economy/brokerage/BrokeragePresentationManager.h"
#include "platform/core/Root.h"
#include "pursuits/assets/battlepasses/client/battlepasses.pb.h"
#include "pursuits/services/battlepasses/common/v1/battlepasses.pb.h"
#include "pursuits/services/battlepasses/common/v1/errors.pb.h"
#include "pursuits/services/battlepasses/diagnostic/battlepasses.pb.h"
#include "pursuits/services/battlepasses/game/v1/battlepasses.pb.h"
#include "zek/services/brokerage/common/brokerage.pb.h"
#include "zek/services/framework/common/richerror.pb.h"

namespace pursuits {

using namespace services::battlepasses::common::v1;
using namespace services::battlepasses::diagnostic;
using namespace services::battlepasses::game::v1;
using namespace BattlepassConstants;
using economy::ExchangeResult;
using economy::ExchangeResultPtr;

NoRewardsToClaimException::NoRewardsToClaimException(const std::string& battlepassId)
    : CustomException("No rewards to claim for battlepass " + battlepassId + ".") {}

NoRewardsToClaimException::NoRewardsToClaimException(const std::string& battlepassId,
                                                     uint32_t level)
    : CustomException("No rewards to claim at level " + std::to_string(level) + " for battlepass " +
                      battlepassId + ".") {}

BattlepassMismatchException::BattlepassMismatchException(const std::string& expected,
                                                         const std::string& given)
    : CustomException("Battlepass ID mismatch: expected " + expected + ", got " + given) {}

BattlepassesManager::BattlepassesManager(platform::Root& root)
    : Manager(root, "battlepasses"),
      _client{root.CallInvoker()},
      _debugClient{root.CallInvoker()} {}

void BattlepassesManager::Init() {
    // Turns two of the server's errors into the exceptions that the local checks throw as well, so
    // callers can handle both cases alike.
    Root().RegisterException<NoActiveBattlepassError>(
        [](const auto&, const auto&) { return NoActiveBattlepassException(); });
    Root().RegisterException<NoRewardsToClaimError>(
        [](const auto&, const auto&) { return NoRewardsToClaimException(""); });
    _feed.Follow<StateMessage>([this](const StateMessage& push) { OnState(push); });
    _assets.emplace(*this);
    _subs.Add(_assets->All().Subscribe([this](const Assets& assets) {
        _config = assets;
        Activate();
    }));
    // The presentation manager is optional. Without it nothing is registered, and Shut makes the
    // same check.
    if (auto* const presentation =
            Root().GetManagerOfType<economy::BrokeragePresentationManager>()) {
        presentation->RegisterBrokeragePresentationProvider(BattlepassXPBrokerType, *this);
        presentation->RegisterBrokeragePresentationProvider(BattlepassPremiumBrokerType, *this);
    }
}

base::Task<> BattlepassesManager::Shut() {
    _subs.Clear();
    _feed.End();
    if (auto* const presentation =
            Root().GetManagerOfType<economy::BrokeragePresentationManager>()) {
        // Names the provider and not a type, so one call covers both registrations made in Init.
        presentation->UnregisterBrokeragePresentationProvider(*this);
    }
    co_return;
}

base::Task<> BattlepassesManager::OnLogin() {
    return _feed.Fetch(_client.GetActiveBattlepass({}).Response(),
                       [this](const GetActiveBattlepassResponse& reply) {
                           // A reply with 0 leaves the limit as it was.
                           if (reply.max_levels_for_claim_all() > 0) {
                               _maxLevelsForClaimAll = reply.max_levels_for_claim_all();
                           }
                           if (reply.has_battlepass()) OnState(reply.battlepass());
                       });
}

base::Task<> BattlepassesManager::OnLogout() {
    _feed.End();
    co_return;
}

std::shared_ptr<BattlepassWithState> BattlepassesManager::GetOrCreate(const std::string& id) {
    // For an unknown id this inserts a null pointer, which the next line fills at once:
    // TryGetPresentationEntry dereferences what it finds in the map without a check. Callers get
    // their own shared pointer, so the object stays alive for them whatever happens to the map.
    auto& battlepass = _battlepasses[id];
    if (!battlepass) battlepass = std::make_shared<BattlepassWithState>(id);
    return battlepass;
}

void BattlepassesManager::Activate() {
    // Exactly one battlepass must be configured. With none, or with two or more, there is no
    // active one.
    if (_config.size() != 1) return _active.SetValue(nullptr);
    const auto battlepass = GetOrCreate(_config[0].Value->i_d());
    // OnData publishes, and a subscriber can run code that changes _player before it returns. The
    // copy reveals that, and the active battlepass is then left alone. OnData still has to come
    // first, so that whoever observes the active battlepass finds its config data in place.
    const int player = _player;
    battlepass->OnData(_config[0]);
    if (player == _player) _active.SetValue(battlepass);
}

void BattlepassesManager::OnState(const StateMessage& state) {
    // The battlepass needn't be the active one: messages that arrive before the config data are
    // kept in its object until Activate picks it.
    const auto battlepass = GetOrCreate(state.battlepass_i_d());
    const bool before = battlepass->PremiumUnlocked();
    const int player = _player;
    battlepass->OnState(state);
    // As in Activate, subscribers may have changed _player during the update. Otherwise only a
    // real change of the premium state is announced, in either direction; a message that repeats
    // or omits it ends here.
    if (player != _player || battlepass->PremiumUnlocked() == before) return;
    Root().MustGetManagerOfType<platform::AssetManager>().NotifyValueChanged(
        "battlepass.premium", before, battlepass->PremiumUnlocked());
}

uint32_t BattlepassesManager::NumLevelsForClaimAll() const {
    const auto active = ActiveBattlepass();
    // Counts distinct levels, so one that waits on both tracks counts once. With a limit of 10, 12
    // waiting levels give 10, while 9 levels, or no active battlepass, give 0.
    const bool isLimited =
        active && active->UnclaimedLevels().Levels().size() >= _maxLevelsForClaimAll;
    return isLimited ? _maxLevelsForClaimAll : 0;
}

void BattlepassesManager::CheckActive(const std::string& battlepassId) const {
    const auto active = ActiveBattlepass();
    if (!active) throw NoActiveBattlepassException();
    if (active->BattlepassID() != battlepassId) {
        throw BattlepassMismatchException(active->BattlepassID(), battlepassId);
    }
}

base::Task<ExchangeResultPtr> BattlepassesManager::ClaimRewards(std::string battlepassId,
                                                                Levels freeLevels,
                                                                Levels premiumLevels) {
    // Runs inside the coroutine, so a failed check reaches the caller through the task, before
    // anything is sent.
    CheckActive(battlepassId);
    // One empty track is fine; only a claim with no level at all is refused. Whether the given
    // levels are really waiting isn't checked here.
    if (freeLevels.empty() && premiumLevels.empty()) throw NoRewardsToClaimException(battlepassId);
    ClaimRewardsRequest request;
    // The id is moved only now because the checks above still need it for their messages.
    request.set_battlepass_i_d(std::move(battlepassId));
    request.mutable_free_levels()->Assign(freeLevels.begin(), freeLevels.end());
    request.mutable_premium_levels()->Assign(premiumLevels.begin(), premiumLevels.end());
    const auto result = co_await _client.ClaimRewards(std::move(request));
    co_return std::make_shared<const ExchangeResult>(result);
}

base::Task<ExchangeResultPtr> BattlepassesManager::ClaimRewardsAtLevel(std::string battlepassId,
                                                                       uint32_t level) {
    const auto active = ActiveBattlepass();
    if (!active) throw NoActiveBattlepassException();
    // Gives the level alone if it is waiting on that track, otherwise an empty list. For level 5
    // with free {3, 5} and premium {7}, the claim contains {5} for the free track and nothing for
    // the premium one.
    const auto pick = [level](const Levels& waiting) {
        return std::ranges::find(waiting, level) == waiting.end() ? Levels() : Levels{level};
    };
    const Levels free = pick(active->UnclaimedLevels().FreeLevels);
    const Levels premium = pick(active->UnclaimedLevels().PremiumLevels);
    if (free.empty() && premium.empty()) throw NoRewardsToClaimException(battlepassId, level);
    // ClaimRewards compares the id with the active battlepass; up to here the levels came from the
    // active one, whatever id was given.
    co_return co_await ClaimRewards(std::move(battlepassId), free, premium);
}

base::Task<ExchangeResultPtr> BattlepassesManager::ClaimAllRewards(std::string battlepassId) {
    // Nothing checks here whether any level is waiting. That is up to the server, whose
    // NoRewardsToClaimError becomes the exception registered in Init.
    CheckActive(battlepassId);
    ClaimAllRewardsRequest request;
    request.set_battlepass_i_d(std::move(battlepassId));
    const auto result = co_await _client.ClaimAll(std::move(request));
    co_return std::make_shared<const ExchangeResult>(result);
}

// Like the other two debug calls that return an exchange result, this makes no local check for an
// active battlepass and doesn't touch the local state.
base::Task<ExchangeResultPtr> BattlepassesManager::DebugAddXP(uint32_t xp) {
    DebugAddXPRequest request;
    request.set_x_p(xp);
    const auto result = co_await _debugClient.DebugAddXP(std::move(request));
    co_return std::make_shared<const ExchangeResult>(result);
}

base::Task<ExchangeResultPtr> BattlepassesManager::DebugAddLevels(uint32_t levels) {
    DebugAddLevelsRequest request;
    request.set_levels(levels);
    const auto result = co_await _debugClient.DebugAddLevels(std::move(request));
    co_return std::make_shared<const ExchangeResult>(result);
}

base::Task<ExchangeResultPtr> BattlepassesManager::DebugUnlockPremium() {
    const auto result = co_await _debugClient.DebugUnlockPremium({});
    co_return std::make_shared<const ExchangeResult>(result);
}

base::Task<> BattlepassesManager::DebugReset() {
    // The reply carries the battlepass itself, so it is applied through OnState just like a push,
    // and observers of the existing object see the reset.
    return _feed.Ask(_debugClient.DebugReset({}).Response(),
                     [this](const DebugResetResponse& reply) {
                         if (reply.has_battlepass()) OnState(reply.battlepass());
                     });
}

base::Task<std::optional<economy::PresentationEntries>>
BattlepassesManager::TryGetPresentationEntry(economy::BrokerageEntryPtr entry, double quantity) {
    const bool isXP = entry->Type() == BattlepassXPBrokerType;
    const auto found = _battlepasses.find(entry->ID());
    // Any battlepass in the map will do, active or not. An unknown id or a foreign type gives no
    // entry instead of an error.
    if (found == _battlepasses.end() || (!isXP && entry->Type() != BattlepassPremiumBrokerType)) {
        co_return std::nullopt;
    }
    // The coroutine doesn't suspend after this point, so the reference into the map stays valid
    // until the entry is built.
    const BattlepassWithState& battlepass = *found->second;
    const auto& own = battlepass.Data()->xp_presentable();
    // The pointer refers to the XP presentable but shares ownership of the whole config message
    // that contains it, so nothing is copied.
    const platform::NameDescriptionIcon xp({battlepass.Data(), &own});
    // Chooses for each field separately. XP with a name but no icon of its own is shown with that
    // name and the battlepass's icon; the premium type takes all three from the battlepass.
    const auto either = [isXP](std::string own, std::string fallback) {
        return isXP && !own.empty() ? own : fallback;
    };
    co_return economy::PresentationEntries{std::make_shared<economy::StandardPresentationEntry>(
        entry, either(xp.Icon(), battlepass.Icon()), quantity, either(xp.Name(), battlepass.Name()),
        either(xp.Description(), battlepass.Description()))};
}

}  // namespace pursuits
