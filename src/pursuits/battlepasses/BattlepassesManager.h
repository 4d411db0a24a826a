#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/DisposableCollection.h"
#include "economy/brokerage/BrokeragePresentation.h"
#include "economy/brokerage/ExchangeResult.h"
#include "platform/core/Errors.h"
#include "platform/core/Manager.h"
#include "platform/data/TypedAssetBehaviorSubject.h"
#include "platform/notifications/PlayerFeed.h"
#include "pursuits/battlepasses/BattlepassWithState.h"
#include "pursuits/services/battlepasses/diagnostic/battlepasses.client.h"
#include "pursuits/services/battlepasses/game/v1/battlepasses.client.h"

namespace pursuits {

class NoActiveBattlepassException : public platform::CustomException {
public:
    using Base = CustomException;
    NoActiveBattlepassException() : CustomException("No active battlepass found.") {}
};

class NoRewardsToClaimException : public platform::CustomException {
public:
    using Base = CustomException;
    explicit NoRewardsToClaimException(const std::string& battlepassId);
    NoRewardsToClaimException(const std::string& battlepassId, uint32_t level);
};

class BattlepassMismatchException : public platform::CustomException {
public:
    using Base = CustomException;
    BattlepassMismatchException(const std::string& expected, const std::string& given);
};

/// The types of brokerage entries for battle passes. The entries' ids are those of the battle
/// passes.
namespace BattlepassConstants {
inline constexpr const char* BattlepassXPBrokerType = "bpx";
inline constexpr const char* BattlepassAddLevelBrokerType = "bpl";
inline constexpr const char* BattlepassPremiumBrokerType = "bpp";
inline constexpr const char* BattlepassClaimBrokerType = "bpc";
}  // namespace BattlepassConstants

/// The battle pass: a season of levels with rewards on a free and a premium track. The config data
/// determines which one is active; if it contains several, none is. The server sends the player's
/// state at each login and pushes every change, including those made through this class. Main
/// thread.
class BattlepassesManager : public platform::Manager,
                            public platform::LoginCallbacks,
                            public economy::IBrokeragePresentationProvider {
public:
    using Levels = std::vector<uint32_t>;

    explicit BattlepassesManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;

    /// Null if there is none.
    BattlepassPtr ActiveBattlepass() const { return _active.Value(); }
    base::Observable<BattlepassPtr> ActiveBattlepassAsObservable() const { return _active; }
    /// The number of levels at which `ClaimAllRewards` stops; 0 if fewer levels have unclaimed
    /// rewards.
    uint32_t NumLevelsForClaimAll() const;

    // These fail without a request to the server if the battle pass isn't the active one.
    base::Task<economy::ExchangeResultPtr> ClaimRewards(std::string battlepassId, Levels freeLevels,
                                                        Levels premiumLevels);
    base::Task<economy::ExchangeResultPtr> ClaimRewardsAtLevel(std::string battlepassId,
                                                               uint32_t level);
    base::Task<economy::ExchangeResultPtr> ClaimAllRewards(std::string battlepassId);

    // For developers.
    base::Task<economy::ExchangeResultPtr> DebugAddXP(uint32_t xp);
    base::Task<economy::ExchangeResultPtr> DebugAddLevels(uint32_t levels);
    base::Task<economy::ExchangeResultPtr> DebugUnlockPremium();
    base::Task<> DebugReset();

    base::Task<std::optional<economy::PresentationEntries>> TryGetPresentationEntry(
        economy::BrokerageEntryPtr entry, double quantity) override;

private:
    using StateMessage = services::battlepasses::common::v1::Battlepass;
    using Assets = std::vector<platform::TypedAsset<BattlepassWithState::Asset>>;

    std::shared_ptr<BattlepassWithState> GetOrCreate(const std::string& id);
    void Activate();
    void OnState(const StateMessage& state);
    void CheckActive(const std::string& battlepassId) const;

    const services::battlepasses::game::v1::BattlepassesServiceClient _client;
    const services::battlepasses::diagnostic::DebugBattlepassesServiceClient _debugClient;
    std::optional<platform::TypedAssetBehaviorSubject<BattlepassWithState::Asset>> _assets;
    Assets _config;
    std::map<std::string, std::shared_ptr<BattlepassWithState>> _battlepasses;
    const base::BehaviorSubject<BattlepassPtr> _active;
    uint32_t _maxLevelsForClaimAll = 0;
    /// Changes when the player's data is cleared, which a subscriber can cause during a
    /// notification.
    int _player = 0;
    platform::PlayerFeed _feed{*this, [this] {
                                   ++_player;
                                   _battlepasses.clear();
                                   Activate();
                               }};
    base::DisposableCollection _subs;
};

}  // namespace pursuits
