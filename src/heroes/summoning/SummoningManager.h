#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "economy/brokerage/ExchangeResult.h"
#include "platform/core/Errors.h"
#include "platform/core/Manager.h"
#include "platform/data/TypedAssetBehaviorSubject.h"
#include "platform/notifications/PlayerFeed.h"
#include "trov/assets/summoning/client/summoning.pb.h"
#include "trov/services/summoning/common/v1/summoning.fwd.h"
#include "trov/services/summoning/game/v1/summoning.client.h"

namespace heroes {

/// The summon that the player wanted is no longer offered.
class SummonNotFoundException : public platform::CustomException {
public:
    using Base = CustomException;
    using CustomException::CustomException;
};

/// A banner at which players summon heroes. Never changes: new config and new pulls make a new one.
struct SummonWithState {
    using Summon = trov::assets::summoning::client::Summon;

    std::shared_ptr<const Summon> Data;
    std::optional<base::UtcTime> EndDate;
    /// How often the player has pulled from the summon's channel, which others may share.
    int32_t Count = 0;

    const std::string& ID() const { return Data->i_d(); }
};

/// The summons that there are, and the player's pulls. The server draws. Main thread.
class SummoningManager : public platform::Manager, public platform::LoginCallbacks {
public:
    using SummonPtr = std::shared_ptr<const SummonWithState>;
    using SummonList = std::vector<SummonPtr>;

    explicit SummoningManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;

    // In the order of the config: now, and whenever that or the player's pulls change.
    SummonList Summons() const { return _summons.Value(); }
    base::Observable<SummonList> SummonsAsObservable() const { return _summons; }
    /// Nothing while there is no such summon.
    base::Observable<SummonPtr> ObserveSummonById(const std::string& summonId) const;
    /// Nothing while there are none.
    base::Observable<SummonList> ObserveSummonsByPrefix(const std::string& prefix) const;

    /// The pricing tells what it costs and how many heroes come. They and the pulls change with the
    /// pushes that follow.
    base::Task<economy::ExchangeResultPtr> Summon(std::string summonId, std::string pricingId);

    /// The ids of what may come besides a hero here and at no other summon, in their order.
    std::vector<std::string> GetExclusiveSecondaries(const SummonWithState& summon) const;
    /// Empty for an unknown summon.
    std::vector<std::string> GetExclusiveSecondaries(const std::string& summonId) const;

    /// The resource of an entry, if it is one that is given for a hero whom the player has already.
    std::optional<std::string> TryGetDupeCurrency(const economy::IBrokerageEntry& entry) const;

private:
    using SummonAssets = platform::TypedAssetBehaviorSubject<SummonWithState::Summon>;
    using Channel = trov::services::summoning::common::v1::Channel;

    void OnChannel(const Channel& channel);
    void Publish();

    const trov::services::summoning::game::v1::SummoningServiceClient _client;
    std::vector<platform::TypedAsset<SummonWithState::Summon>> _config;
    std::map<std::string, int32_t> _pulls;  ///< by channels
    const base::BehaviorSubject<SummonList> _summons;
    std::optional<SummonAssets> _summonAssets;
    platform::PlayerFeed _feed{*this, [this] { _pulls.clear(); }};
    base::Subscription _subscription;
};

}  // namespace heroes
