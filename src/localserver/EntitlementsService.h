#pragma once

#include <map>
#include <string>

#include "player/services/entitlements/common/v1/entitlements.fwd.h"

namespace localserver {

class AssetsService;
class Player;
class Server;

/// Manages the players' entitlements. Everybody has those that the config data defines as
/// `EntitlementInfo` assets. Brokerage entries of the type "ent" grant and revoke others, either
/// for the time span in the extra "expi" or permanently.
class EntitlementsService {
public:
    explicit EntitlementsService(Server& server);

    /// True if the player has the entitlement. Call within a step of the player.
    bool Has(Player& player, const std::string& id) const;

private:
    using Info = player::services::entitlements::common::v1::EntitlementInfo;
    std::map<std::string, Info> Of(Player& player) const;

    Server& _server;
    AssetsService& _assets;
};

}  // namespace localserver
