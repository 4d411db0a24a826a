#pragma once

#include <string>
#include <vector>

#include "zek/assets/brokerage/common/brokerage.fwd.h"
#include "zek/assets/brokerage/common/buffs/buffs.fwd.h"
#include "zek/services/buffs/common/buffs.fwd.h"
#include "zek/services/buffs/diagnostic/buffs.fwd.h"

namespace localserver {

class AssetsService;
class Player;
class Server;

/// Stores the players' active buffs, and pushes each change to the player's clients. Entries of the
/// type "ab" activate buffs for the player as a whole. Brokerage buffs add to all rewards.
class BuffsService {
public:
    using ActiveBuff = zek::services::buffs::common::ActivatedBuffInstance;
    using ActiveBuffs = zek::services::buffs::common::ActiveBuffs;
    using Target = zek::services::buffs::diagnostic::BuffTarget;

    explicit BuffsService(Server& server);

    /// Activates all buffs of the `ActivatableBuffTemplatesContainer` with this id, for the time
    /// that it defines. Call within a step of the player.
    void Activate(Player& player, const std::string& containerID, const Target& target);
    /// Returns the player's buffs that haven't expired, for all targets. The pointers are valid
    /// until the buffs change. Call within a step of the player.
    std::vector<const ActiveBuff*> Unexpired(Player& player) const;
    /// Replaces the player's active buffs and pushes them. Call within a step of the player.
    void Set(Player& player, const ActiveBuffs& buffs);

private:
    void MakeRoom(ActiveBuffs& buffs, const std::string& target,
                  const std::string& stackGroup) const;

    Server& _server;
    AssetsService& _assets;
};

/// Returns how much a buff with this fixed-point value adds to `quantity` of the entry.
double BonusOf(const zek::assets::brokerage::common::buffs::BrokerageBuff& buff, int64_t value,
               const zek::assets::brokerage::common::BrokerageEntryAsset& entry, double quantity);

}  // namespace localserver
