#include "localserver/BuffsService.h"

#include <algorithm>

#include "base/Guid.h"
#include "localserver/Server.h"
#include "zek/services/buffs/common/errors.pb.h"
#include "zek/services/buffs/diagnostic/buffs.methods.h"
#include "zek/services/buffs/game/v1/buffs.methods.h"

namespace localserver {

using namespace zek::services::buffs::diagnostic;
using namespace zek::services::buffs::game::v1;
using zek::services::buffs::common::ActivateBuffsError;

BuffsService::BuffsService(Server& server) {
    server.Handle(BuffsServiceMethods::GetActiveBuffs, [](const auto&, Player& player) {
        GetActiveBuffsResponse response;
        *response.mutable_active_buffs() = player.State<ActiveBuffs>();
        return response;
    });

    server.Handle(DebugBuffsServiceMethods::DebugActivateBuffs,
                  [this, &server](const DebugActivateBuffsRequest& request, Player& player) {
                      const std::string& container =
                          request.activatable_buff_templates_container_i_d();
                      if (container.empty()) {
                          throw Error(grpc::StatusCode::NOT_FOUND, "No buffs to activate")
                              .With(ActivateBuffsError());
                      }
                      ActiveBuffs buffs = player.State<ActiveBuffs>();
                      auto& buff = *buffs.add_activated_buff_instances();
                      buff.mutable_buff_instance()->set_template_i_d(container);
                      buff.mutable_buff_instance()->set_instance_i_d(base::NewGuid());
                      buff.set_target_i_d(request.buff_target().i_d());
                      buff.set_target_type(request.buff_target().type());
                      *buff.mutable_target_extras() = request.buff_target().extras();
                      *buff.mutable_activation_time() = base::ToTimestamp(server.Now());
                      buff.mutable_duration()->mutable_endless();
                      Set(player, buffs);

                      DebugActivateBuffsResponse response;
                      *response.mutable_active_buffs() = buffs;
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

void BuffsService::Set(Player& player, const ActiveBuffs& buffs) {
    player.State<ActiveBuffs>() = buffs;
    player.Push(buffs);
}

}  // namespace localserver
