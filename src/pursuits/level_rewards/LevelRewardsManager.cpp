/*
 * Keeps the player's level from the login reply and from later pushes, and publishes it to
 * observers. It also answers for costs that require a level, by comparing the quantity with the
 * current level. Pushes additionally report the old and new level to the assets, while the login
 * reply only sets the value.
 */
#include "pursuits/level_rewards/LevelRewardsManager.h"

#include "platform/core/Root.h"
#include "platform/data/AssetManager.h"
#include "player/services/level_rewards/common/v1/level_rewards.pb.h"
#include "player/services/level_rewards/game/v1/level_rewards.pb.h"

namespace player::services::level_rewards::common::v1 {

float PercentageComplete(const PlayerLevelInfo& level) {
    // Calculated as double, so that no fraction is lost: 150 between 100 and 200 gives 0.5. The
    // result isn't clamped.
    const double span = static_cast<double>(level.level_end_x_p()) - level.level_start_x_p();
    // The last level has no XP range, which would otherwise mean a division by zero.
    if (span == 0) return 0;
    return static_cast<float>((static_cast<double>(level.x_p()) - level.level_start_x_p()) / span);
}

}  // namespace player::services::level_rewards::common::v1

namespace pursuits {

using LevelRewardsConstants::PlayerLevelUpBrokerType;

LevelRewardsManager::LevelRewardsManager(platform::Root& root)
    : Manager(root, "level_rewards"), _client{root.CallInvoker()} {}

void LevelRewardsManager::Init() {
    _feed.Follow<PlayerLevelInfo>([this](const PlayerLevelInfo& push) { OnPush(push); });
    Root().MustGetManagerOfType<economy::BrokerageManager>().RegisterVerifier(
        *this, {PlayerLevelUpBrokerType});
}

base::Task<> LevelRewardsManager::Shut() { return OnLogout(); }

base::Task<> LevelRewardsManager::OnLogin() {
    return _feed.Fetch(_client.GetPlayerLevelInfo({}).Response(),
                       [this](const PlayerLevelInfo& reply) {
                           _level.OnNext(std::make_shared<const PlayerLevelInfo>(reply));
                       });
}

base::Task<> LevelRewardsManager::OnLogout() {
    // Ending the feed also resets the level to null.
    _feed.End();
    co_return;
}

void LevelRewardsManager::OnPush(const PlayerLevelInfo& push) {
    // Levels start at 1, so such a push carries no level and must not replace the known one.
    if (push.level() < 1) return;
    const PlayerLevelPtr before = PlayerLevel();
    _level.OnNext(std::make_shared<const PlayerLevelInfo>(push));
    // Without an earlier level there is no change to report.
    if (!before) return;
    Root().MustGetManagerOfType<platform::AssetManager>().NotifyValueChanged(
        "player.level", static_cast<float>(before->level()), static_cast<float>(push.level()));
}

LevelRewardsManager::Answer LevelRewardsManager::CanTake(const economy::IBrokerageEntry& entry) {
    const PlayerLevelPtr level = PlayerLevel();
    // Without a level, or for another type, only a quantity of 0 or less can be met.
    if (!level || entry.Type() != PlayerLevelUpBrokerType) return {entry.Q() <= 0, {}};
    return {entry.Q() <= level->level(),
            economy::SimpleBrokerageTakeBalance(entry, level->level())};
}

std::optional<economy::SimpleBrokerageBalance> LevelRewardsManager::GetBalance(
    const economy::IBrokerageEntry& entry) {
    if (entry.Type() != PlayerLevelUpBrokerType) return std::nullopt;
    const PlayerLevelPtr level = PlayerLevel();
    // Before the login the balance is 0, not empty, because the type is still one of this
    // manager's.
    return economy::SimpleBrokerageBalance{level ? static_cast<double>(level->level()) : 0, {}};
}

}  // namespace pursuits
