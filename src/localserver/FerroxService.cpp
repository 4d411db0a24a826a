#include "localserver/FerroxService.h"

#include "base/Guid.h"
#include "localserver/Server.h"
#include "multiplayer/services/ferrox/game/v1/services.pb.h"

namespace localserver {

using namespace multiplayer::services::ferrox::game::v1;

FerroxService::FerroxService(Server& server) {
    server.Handle<GetMultiplayerTokenRequest, GetMultiplayerTokenResponse>(
        "multiplayer.services.ferrox.game.v1.FerroxService", "GetMultiplayerToken",
        [](const GetMultiplayerTokenRequest&, Player&) {
            GetMultiplayerTokenResponse response;
            response.set_token(base::NewGuid());
            return response;
        });
}

}  // namespace localserver
