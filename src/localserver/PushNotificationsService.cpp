#include "localserver/PushNotificationsService.h"

#include "localserver/Server.h"
#include "zek/services/push_notifs/game/v1/push_notifs.pb.h"

namespace localserver {

using namespace zek::services::push_notifs::game::v1;

PushNotificationsService::PushNotificationsService(Server& server) {
    const std::string service = "zek.services.push_notifs.game.v1.PushNotificationsService";
    server.Handle<RegisterRequest, RegisterResponse>(
        service, "Register", [this](const RegisterRequest& request, Call&) {
            _registered.OnNext(request.device_token() + "/" + request.from_id());
            return RegisterResponse();
        });
    server.Handle<GetMutedCategoriesRequest, GetMutedCategoriesResponse>(
        service, "GetMutedCategories", [this](const GetMutedCategoriesRequest&, Call&) {
            GetMutedCategoriesResponse response;
            const std::lock_guard lock(_lock);
            response.mutable_muted_category_ids()->Assign(_muted.begin(), _muted.end());
            return response;
        });
    server.Handle<SetMutedCategoriesRequest, SetMutedCategoriesResponse>(
        service, "SetMutedCategories", [this](const SetMutedCategoriesRequest& request, Call&) {
            SetMutedCategoriesResponse response;
            *response.mutable_muted_category_ids() = request.muted_category_ids();
            const std::lock_guard lock(_lock);
            _muted.assign(request.muted_category_ids().begin(), request.muted_category_ids().end());
            return response;
        });
}

}  // namespace localserver
