#include "localserver/FerroxService.h"

#include "base/Guid.h"
#include "localserver/Server.h"
#include "multiplayer/services/ferrox/game/v1/services.methods.h"

namespace localserver {

using namespace multiplayer::services::ferrox::game::v1;

FerroxService::FerroxService(Server& server) {
    server.Handle(FerroxServiceMethods::GetMultiplayerToken,
                  [](const GetMultiplayerTokenRequest&, Player&) {
                      GetMultiplayerTokenResponse response;
                      response.set_token(base::NewGuid());
                      return response;
                  });
}

}  // namespace localserver
