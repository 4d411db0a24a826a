/*
 * Answers requests about push notifications. A registration is not stored but emitted to the
 * subscribers of `Registered`, while the muted categories are kept in the player's state. The
 * state has the type of the response, so reading it needs no conversion.
 */
#include "localserver/PushNotificationsService.h"

#include "localserver/Server.h"
#include "zek/services/push_notifs/game/v1/push_notifs.methods.h"

namespace localserver {

using namespace zek::services::push_notifs::game::v1;

PushNotificationsService::PushNotificationsService(Server& server) {
    server.Handle(PushNotificationsServiceMethods::Register,
                  [this](const RegisterRequest& request, Call&) {
                      _registered.OnNext(request.device_token() + "/" + request.from_id());
                      return RegisterResponse();
                  });
    server.Handle(PushNotificationsServiceMethods::GetMutedCategories,
                  [](const GetMutedCategoriesRequest&, Player& player) {
                      return player.State<GetMutedCategoriesResponse>();
                  });
    server.Handle(PushNotificationsServiceMethods::SetMutedCategories,
                  [](const SetMutedCategoriesRequest& request, Player& player) {
                      // The new list replaces the stored one instead of being merged with it, so
                      // an empty list unmutes everything.
                      SetMutedCategoriesResponse response;
                      *response.mutable_muted_category_ids() = request.muted_category_ids();
                      *player.State<GetMutedCategoriesResponse>().mutable_muted_category_ids() =
                          request.muted_category_ids();
                      return response;
                  });
}

}  // namespace localserver
