#pragma once

#include <map>
#include <string>

#include "player/services/entitlements/common/v1/entitlements.fwd.h"

namespace localserver {

class AssetsService;
class Player;
class Server;

/// What the players may do. Everybody has what the config data tells in assets of the type
/// `EntitlementInfo`; entries of the type "ent" give and take more, for the time in the extra
/// "expi" or for ever.
class EntitlementsService {
public:
    explicit EntitlementsService(Server& server);

    /// Whether the player has the entitlement. Within a step of the player's.
    bool Has(Player& player, const std::string& id) const;

private:
    using Info = player::services::entitlements::common::v1::EntitlementInfo;
    std::map<std::string, Info> Of(Player& player) const;

    Server& _server;
    AssetsService& _assets;
};

}  // namespace localserver
