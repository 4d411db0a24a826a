#pragma once

#include <string>

#include "zek/services/buffs/common/buffs.fwd.h"
#include "zek/services/buffs/diagnostic/buffs.fwd.h"

namespace localserver {

class AssetsService;
class Player;
class Server;

/// Stores the players' active buffs, and pushes each change to the player's clients.
class BuffsService {
public:
    using ActiveBuffs = zek::services::buffs::common::ActiveBuffs;
    using Target = zek::services::buffs::diagnostic::BuffTarget;

    explicit BuffsService(Server& server);

    /// Activates all buffs of the `ActivatableBuffTemplatesContainer` with this id. Call within a
    /// step of the player.
    void Activate(Player& player, const std::string& containerID, const Target& target);
    /// Replaces the player's active buffs and pushes them. Call within a step of the player.
    void Set(Player& player, const ActiveBuffs& buffs);

private:
    Server& _server;
    AssetsService& _assets;
};

}  // namespace localserver
