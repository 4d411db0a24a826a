#pragma once

#include "zek/services/buffs/common/buffs.fwd.h"

namespace localserver {

class Player;
class Server;

/// Stores the players' active buffs. Developer tools can change them, which pushes the new set to
/// the player's clients.
class BuffsService {
public:
    using ActiveBuffs = zek::services::buffs::common::ActiveBuffs;

    explicit BuffsService(Server& server);

    /// Replaces the player's active buffs and pushes them. Call within a step of the player.
    void Set(Player& player, const ActiveBuffs& buffs);
};

}  // namespace localserver
