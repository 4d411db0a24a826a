/*
 * Keeps each player's presence in the player's own state and passes changes on to friends. Both
 * requests go through `Set`, which stores the new presence and pushes it to the friends who exist
 * as players. The first request also returns what the friends have stored, so a client starts with
 * a full picture and then follows the pushes.
 */
#include "localserver/PresenceService.h"

#include "localserver/ListsService.h"
#include "localserver/ProfileService.h"
#include "localserver/Server.h"
#include "social/assets/lists/common/lists.pb.h"
#include "social/assets/presence/common/presence.pb.h"
#include "social/services/presence/game/v1/presence.methods.h"

namespace localserver {

using namespace social::assets::presence::common;
using namespace social::services::presence::game::v1;
using social::assets::lists::common::LIST_TYPE_FRIENDS;

PresenceService::PresenceService(Server& server)
    : _server(server), _lists(server.Get<ListsService>()), _profiles(server.Get<ProfileService>()) {
    server.Handle(PresenceServiceMethods::InitAndFetch,
                  [this](const InitFetchPresenceRequest& request, Player& player) {
                      Set(player, request.status(), request.rich_presence());
                      InitFetchPresenceResponse response;
                      // With a refresh every 60 seconds, a client can be up to 30 seconds late
                      // before the 90 seconds run out.
                      response.mutable_ttl()->set_seconds(90);
                      response.mutable_refresh_interval()->set_seconds(60);
                      for (const std::string& id : _lists.Members(player, LIST_TYPE_FRIENDS)) {
                          Player* const other = _profiles.Find(id);
                          // An empty id means that the friend has never reported a presence,
                          // because `Set` fills in the id each time. Such a default message would
                          // tell the client nothing.
                          if (!other || other->State<PlayerPresence>().player_id().empty())
                              continue;
                          *response.add_player_presences() = other->State<PlayerPresence>();
                      }
                      return response;
                  });
    server.Handle(PresenceServiceMethods::UpdatePresence,
                  [this](const UpdatePresenceRequest& request, Player& player) {
                      Set(player, request.status(), request.rich_presence());
                      return UpdatePresenceResponse();
                  });
}

void PresenceService::Set(Player& player, int status, const RichPresence& richPresence) {
    PlayerPresence& presence = player.State<PlayerPresence>();
    presence.set_player_id(player.Id());
    presence.set_status(static_cast<OnlineStatus>(status));
    *presence.mutable_rich_presence() = richPresence;
    *presence.mutable_last_updated() = base::ToTimestamp(_server.Now());
    // Any status other than online, such as away, counts as not being in this game.
    presence.set_in_this_game(status == ONLINE_STATUS_ONLINE);
    for (const std::string& id : _lists.Members(player, LIST_TYPE_FRIENDS)) {
        // Friends are taken from this player's list. They get the presence on each call, even if
        // nothing has changed, and ids without a player are skipped.
        if (Player* const other = _profiles.Find(id)) other->Push(presence);
    }
}

}  // namespace localserver
