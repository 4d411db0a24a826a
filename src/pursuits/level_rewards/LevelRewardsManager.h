#pragma once

#include <memory>

#include "economy/brokerage/BrokerageManager.h"
#include "platform/core/Manager.h"
#include "platform/notifications/PlayerFeed.h"
#include "player/services/level_rewards/common/v1/level_rewards.fwd.h"
#include "player/services/level_rewards/game/v1/level_rewards.client.h"

namespace player::services::level_rewards::common::v1 {

/// Returns the progress towards the next level, from 0 to 1.
float PercentageComplete(const PlayerLevelInfo& level);

}  // namespace player::services::level_rewards::common::v1

namespace pursuits {

/// The type of brokerage entries for the player's level, and the keys of their data about a new
/// level.
namespace LevelRewardsConstants {
inline constexpr const char* PlayerLevelUpBrokerType = "plu";
inline constexpr const char* BrokerExtraDataPreviousLevel = "previous";
inline constexpr const char* BrokerExtraDataLevel = "level";
}  // namespace LevelRewardsConstants

/// The player's own level. The server sends it at each login and after each change. As a cost, it
/// is a minimum level that the player must have reached. Main thread.
class LevelRewardsManager : public platform::Manager,
                            public platform::LoginCallbacks,
                            public economy::IBrokerageEntryTakeVerifier {
public:
    using PlayerLevelInfo = player::services::level_rewards::common::v1::PlayerLevelInfo;
    using PlayerLevelPtr = std::shared_ptr<const PlayerLevelInfo>;

    explicit LevelRewardsManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;

    /// Null while nobody is logged in.
    PlayerLevelPtr PlayerLevel() const { return _level.Value(); }
    base::Observable<PlayerLevelPtr> PlayerLevelAsObservable() const { return _level; }

    Answer CanTake(const economy::IBrokerageEntry& entry) override;
    std::optional<economy::SimpleBrokerageBalance> GetBalance(
        const economy::IBrokerageEntry& entry) override;

private:
    void OnPush(const PlayerLevelInfo& push);

    const player::services::level_rewards::game::v1::LevelRewardsServiceClient _client;
    const base::BehaviorSubject<PlayerLevelPtr> _level;
    platform::PlayerFeed _feed{*this, [this] { _level.OnNext(nullptr); }};
};

}  // namespace pursuits
