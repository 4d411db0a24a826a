#pragma once

#include "zek/services/buffs/common/buffs.fwd.h"

namespace localserver {

class Player;
class Server;

/// Keeps the players' active buffs. Developers' calls change them, which pushes the new set.
class BuffsService {
public:
    using ActiveBuffs = zek::services::buffs::common::ActiveBuffs;

    explicit BuffsService(Server& server);

    /// Within a step of the player's: replaces the set and pushes it.
    void Set(Player& player, const ActiveBuffs& buffs);
};

}  // namespace localserver
