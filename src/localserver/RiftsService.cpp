#include "localserver/RiftsService.h"

#include "localserver/AssetsService.h"
#include "localserver/MissionsService.h"
#include "localserver/Server.h"
#include "localserver/trials.pb.h"
#include "trov/services/rifts/game/v1/rifts.methods.h"

namespace localserver {

using namespace trov::services::rifts::game::v1;

RiftsService::RiftsService(Server& server) {
    server.Handle(
        RiftsServiceMethods::BackfillRifts,
        [&server, &assets = server.Get<AssetsService>(), &missions = server.Get<MissionsService>()](
            const auto&, Player& player) {
            BackfillRiftsResponse reply;
            const auto schedule = assets.Find<RiftSchedule>("rifts");
            if (!schedule || schedule->mission_i_ds().empty() || schedule->every_minutes() <= 0) {
                return reply;
            }
            using std::chrono::minutes;
            const base::Ticks every = minutes(schedule->every_minutes());
            const base::UtcTime now = server.Now();
            const base::UtcTime epoch = base::ToUtcTime(google::protobuf::Timestamp());
            const int64_t turn = (now - epoch) / every;
            const base::UtcTime begin = epoch + every * turn;
            const base::UtcTime end = begin + minutes(schedule->open_minutes());
            if (now < end) {
                const auto& ids = schedule->mission_i_ds();
                const std::string& mission = ids[static_cast<int>(turn % ids.size())];
                auto& saved = player.State<SavedRifts>();
                if (saved.turn() != turn) missions.Activate(player, mission, end);
                saved.set_turn(turn);
                reply.add_active_rift_mission_ids(mission);
            }
            *reply.mutable_next_rift_available_at() = base::ToTimestamp(begin + every);
            return reply;
        });
}

}  // namespace localserver
