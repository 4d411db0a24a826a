#include "localserver/BuffsService.h"

#include <algorithm>

#include "base/Guid.h"
#include "localserver/AssetsService.h"
#include "localserver/Server.h"
#include "localserver/players.pb.h"
#include "zek/assets/buffs/common/buffs.pb.h"
#include "zek/services/buffs/common/errors.pb.h"
#include "zek/services/buffs/diagnostic/buffs.methods.h"
#include "zek/services/buffs/game/v1/buffs.methods.h"

namespace localserver {

using namespace zek::assets::buffs::common;
using namespace zek::services::buffs::diagnostic;
using namespace zek::services::buffs::game::v1;
using zek::services::buffs::common::ActivateBuffsError;

BuffsService::BuffsService(Server& server) : _server(server), _assets(server.Get<AssetsService>()) {
    server.Handle(BuffsServiceMethods::GetActiveBuffs, [](const auto&, Player& player) {
        GetActiveBuffsResponse response;
        *response.mutable_active_buffs() = player.State<ActiveBuffs>();
        return response;
    });

    server.Handle(DebugBuffsServiceMethods::DebugActivateBuffs,
                  [this](const DebugActivateBuffsRequest& request, Player& player) {
                      Activate(player, request.activatable_buff_templates_container_i_d(),
                               request.buff_target());
                      DebugActivateBuffsResponse response;
                      *response.mutable_active_buffs() = player.State<ActiveBuffs>();
                      return response;
                  });
    server.Handle(DebugBuffsServiceMethods::DebugDeactivateBuffs,
                  [this](const DebugDeactivateBuffsRequest& request, Player& player) {
                      ActiveBuffs buffs = player.State<ActiveBuffs>();
                      auto& all = *buffs.mutable_activated_buff_instances();
                      const auto isNamed = [&](const auto& buff) {
                          const auto& ids = request.buff_instance_i_ds();
                          return std::ranges::find(ids, buff.buff_instance().instance_i_d()) !=
                                 ids.end();
                      };
                      all.erase(std::remove_if(all.begin(), all.end(), isNamed), all.end());
                      Set(player, buffs);

                      DebugDeactivateBuffsResponse response;
                      *response.mutable_active_buffs() = buffs;
                      return response;
                  });
}

void BuffsService::Activate(Player& player, const std::string& containerID, const Target& target) {
    const auto container = _assets.Find<ActivatableBuffTemplatesContainer>(containerID);
    if (!container) {
        throw Error(grpc::StatusCode::NOT_FOUND, "there are no such buffs: " + containerID)
            .With(ActivateBuffsError());
    }
    ActiveBuffs buffs = player.State<ActiveBuffs>();
    for (const std::string& id : container->template_i_ds()) {
        const auto buff = _assets.Find<BuffTemplate>(id, player.State<Account>().language());
        if (!buff) continue;
        auto& active = *buffs.add_activated_buff_instances();
        BuffInstance& instance = *active.mutable_buff_instance();
        instance.set_template_i_d(buff->template_i_d());
        instance.set_instance_i_d(base::NewGuid());
        *instance.mutable_presentable() = buff->presentable();
        *instance.mutable_presentables() = buff->presentables();
        instance.set_is_visible(buff->is_visible());
        instance.set_origin(buff->origin());
        *instance.mutable_buff_data() = buff->buff_data();
        active.set_target_i_d(target.i_d());
        active.set_target_type(target.type());
        *active.mutable_target_extras() = target.extras();
        *active.mutable_activation_time() = base::ToTimestamp(_server.Now());
        active.mutable_duration()->mutable_endless();
        active.set_stack_group_i_d(container->stack_group_i_d());
    }
    Set(player, buffs);
}

void BuffsService::Set(Player& player, const ActiveBuffs& buffs) {
    player.State<ActiveBuffs>() = buffs;
    player.Push(buffs);
}

}  // namespace localserver
