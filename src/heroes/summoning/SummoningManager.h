#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <utility>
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

/// Thrown when the requested summon is no longer offered.
class SummonNotFoundException : public platform::CustomException {
public:
    using Base = CustomException;
    using CustomException::CustomException;
};

/// A banner at which players summon heroes. Immutable; new config data or new pulls create a new
/// object.
struct SummonWithState {
    using Summon = trov::assets::summoning::client::Summon;

    std::shared_ptr<const Summon> Data;
    std::optional<base::UtcTime> EndDate;
    /// How often the player has pulled from the summon's channel, which other summons may share.
    int32_t Count = 0;

    const std::string& ID() const { return Data->i_d(); }
};

/// Provides the available summons together with the player's pulls. The server does the drawing.
/// Main thread only.
class SummoningManager : public platform::Manager, public platform::LoginCallbacks {
public:
    using SummonPtr = std::shared_ptr<const SummonWithState>;
    using SummonList = std::vector<SummonPtr>;

    explicit SummoningManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;

    // The summons in the order defined by the config. The stream emits the current list, and again
    // whenever the config or the player's pulls change.
    SummonList Summons() const { return _summons.Value(); }
    base::Observable<SummonList> SummonsAsObservable() const { return _summons; }
    /// Emits nothing while there is no such summon.
    base::Observable<SummonPtr> ObserveSummonById(const std::string& summonId) const;
    /// Emits nothing while there are no such summons.
    base::Observable<SummonList> ObserveSummonsByPrefix(const std::string& prefix) const;

    /// The pricing determines the price and the number of heroes. The player's heroes and pulls
    /// change with the pushes that follow. If there is no response, the server may still have
    /// executed the summon. The next equal summon then returns its result.
    base::Task<economy::ExchangeResultPtr> Summon(std::string summonId, std::string pricingId);

    /// Returns the sorted ids of what can be won here in addition to a hero, but at no other
    /// summon.
    std::vector<std::string> GetExclusiveSecondaries(const SummonWithState& summon) const;
    /// Returns an empty list if the summon is unknown.
    std::vector<std::string> GetExclusiveSecondaries(const std::string& summonId) const;

    /// Returns the id of the entry's resource if it is a currency given for duplicate heroes.
    std::optional<std::string> TryGetDupeCurrency(const economy::IBrokerageEntry& entry) const;

private:
    using SummonAssets = platform::TypedAssetBehaviorSubject<SummonWithState::Summon>;
    using Channel = trov::services::summoning::common::v1::Channel;

    void OnChannel(const Channel& channel);
    void Publish();

    const trov::services::summoning::game::v1::SummoningServiceClient _client;
    std::vector<platform::TypedAsset<SummonWithState::Summon>> _config;
    std::map<std::string, int32_t> _pulls;  ///< by channel
    /// The nonces of summons without a response, by summon and pricing.
    std::map<std::pair<std::string, std::string>, std::string> _unansweredNonces;
    const base::BehaviorSubject<SummonList> _summons;
    std::optional<SummonAssets> _summonAssets;
    platform::PlayerFeed _feed{*this, [this] {
                                   _pulls.clear();
                                   _unansweredNonces.clear();
                               }};
    base::Subscription _subscription;
};

}  // namespace heroes
