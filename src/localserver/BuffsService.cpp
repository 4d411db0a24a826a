#include "localserver/BuffsService.h"

#include <algorithm>

#include "localserver/NotificationsService.h"
#include "localserver/Server.h"
#include "zek/services/buffs/common/errors.pb.h"
#include "zek/services/buffs/diagnostic/buffs.pb.h"
#include "zek/services/buffs/game/v1/buffs.pb.h"

namespace localserver {

using namespace zek::services::buffs;

BuffsService::BuffsService(Server& server, NotificationsService& notifications)
    : _notifications(notifications) {
    server.Handle<game::v1::GetActiveBuffsRequest, game::v1::GetActiveBuffsResponse>(
        "zek.services.buffs.game.v1.BuffsService", "GetActiveBuffs", [this](const auto&, Call&) {
            game::v1::GetActiveBuffsResponse response;
            const std::lock_guard guard(_lock);
            *response.mutable_active_buffs() = _buffs;
            return response;
        });

    const std::string debug = "zek.services.buffs.diagnostic.DebugBuffsService";
    server.Handle<diagnostic::DebugActivateBuffsRequest, diagnostic::DebugActivateBuffsResponse>(
        debug, "DebugActivateBuffs",
        [this, &server](const diagnostic::DebugActivateBuffsRequest& request, Call&) {
            if (request.activatable_buff_templates_container_i_d().empty()) {
                throw Error(grpc::StatusCode::NOT_FOUND, "No buffs to activate")
                    .With(common::ActivateBuffsError());
            }
            // The server has no config data of its own: the buff names the container as its
            // template.
            diagnostic::DebugActivateBuffsResponse response;
            *response.mutable_active_buffs() = Change([&](ActiveBuffs& buffs) {
                auto& buff = *buffs.add_activated_buff_instances();
                const std::string& container = request.activatable_buff_templates_container_i_d();
                buff.mutable_buff_instance()->set_template_i_d(container);
                buff.mutable_buff_instance()->set_instance_i_d(std::to_string(++_lastInstance));
                buff.set_target_i_d(request.buff_target().i_d());
                buff.set_target_type(request.buff_target().type());
                *buff.mutable_target_extras() = request.buff_target().extras();
                *buff.mutable_activation_time() = base::ToTimestamp(server.Now());
                buff.mutable_duration()->mutable_endless();
            });
            return response;
        });
    server
        .Handle<diagnostic::DebugDeactivateBuffsRequest, diagnostic::DebugDeactivateBuffsResponse>(
            debug, "DebugDeactivateBuffs",
            [this](const diagnostic::DebugDeactivateBuffsRequest& request, Call&) {
                diagnostic::DebugDeactivateBuffsResponse response;
                *response.mutable_active_buffs() = Change([&](ActiveBuffs& buffs) {
                    auto& all = *buffs.mutable_activated_buff_instances();
                    const auto& ids = request.buff_instance_i_ds();
                    all.erase(std::remove_if(all.begin(), all.end(),
                                             [&](const auto& buff) {
                                                 return std::ranges::find(
                                                            ids,
                                                            buff.buff_instance().instance_i_d()) !=
                                                        ids.end();
                                             }),
                              all.end());
                });
                return response;
            });
}

void BuffsService::Set(ActiveBuffs buffs) {
    Change([&](ActiveBuffs& present) { present = std::move(buffs); });
}

BuffsService::ActiveBuffs BuffsService::Change(const std::function<void(ActiveBuffs&)>& change) {
    ActiveBuffs changed;
    {
        const std::lock_guard guard(_lock);
        change(_buffs);
        changed = _buffs;
    }
    _notifications.Push(changed);
    return changed;
}

}  // namespace localserver
