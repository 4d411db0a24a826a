/*
 * Registers the login, creation and token handlers for alliances. All of them build their token
 * through the lambda tokenOf, which reads the alliance id from the player's state, so creating an
 * alliance has to store the id before it asks for the token.
 */
#include "localserver/AlliancesService.h"

#include "base/Guid.h"
#include "localserver/Server.h"
#include "social/services/alliances/game/v1/alliances.methods.h"

namespace localserver {

using namespace social::services::alliances::game::v1;

AlliancesService::AlliancesService(Server& server) {
    using social::services::alliances::game::v1::LoginRequest;
    using social::services::alliances::game::v1::LoginResponse;
    // Only the alliance's id is stored with the player. Each answer contains a new token.
    const auto tokenOf = [&server](Player& player) {
        // This must be a copy: the token and expiry set below would otherwise end up in the
        // player's state.
        GetAllianceTokenResponse token = player.State<GetAllianceTokenResponse>();
        if (token.alliance_id().empty()) throw BadRequest("the player is in no alliance");
        token.set_token(server.Players.Admit(token.alliance_id()));
        *token.mutable_expires_at() = base::ToTimestamp(server.Now() + std::chrono::hours(1));
        return token;
    };
    server.Handle(AlliancesServiceMethods::Login, [tokenOf](const LoginRequest&, Player& player) {
        LoginResponse response;
        // A player without an alliance can log in, too. tokenOf would throw for them, so the id is
        // tested first and the response then carries no alliance token.
        if (!player.State<GetAllianceTokenResponse>().alliance_id().empty()) {
            *response.mutable_alliance_token() = tokenOf(player);
        }
        return response;
    });
    server.Handle(AlliancesServiceMethods::CreateAlliance,
                  [tokenOf](const CreateAllianceRequest& request, Player& player) {
                      if (request.name().empty() || request.tag().empty()) {
                          throw BadRequest("an alliance needs a name and a tag");
                      }
                      player.State<GetAllianceTokenResponse>().set_alliance_id(base::NewGuid());
                      return tokenOf(player);
                  });
    server.Handle(
        AlliancesServiceMethods::GetAllianceToken,
        [tokenOf](const GetAllianceTokenRequest&, Player& player) { return tokenOf(player); });
}

}  // namespace localserver
