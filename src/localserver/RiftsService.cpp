/*
 * Tells a player which rift is open by dividing time into equal periods counted from 1970. The
 * rifts of the schedule take turns, one for each period, and are open from its start. No turn is
 * stored, because the clock and the schedule determine it. If a rift is open, its missions are
 * activated for the player before the answer lists them.
 */
#include "localserver/RiftsService.h"

#include <set>

#include "localserver/AssetsService.h"
#include "localserver/MissionsService.h"
#include "localserver/Server.h"
#include "localserver/trials.pb.h"
#include "missions/assets/missions/common/mission_map.pb.h"
#include "trov/services/rifts/game/v1/rifts.methods.h"

namespace localserver {

using missions::assets::missions::common::Mission;
using namespace trov::services::rifts::game::v1;

namespace {

/// Returns the missions of a rift, one for each difficulty.
std::set<std::string> DifficultiesOf(const std::string& rift, AssetsService& assets) {
    // The rift itself is included even if its mission isn't found, and the set drops a variant
    // that repeats it.
    std::set<std::string> difficulties = {rift};
    const auto mission = assets.Find<Mission>("mission/" + rift);
    for (int i = 0; mission && i < mission->difficulty_variants_size(); ++i) {
        difficulties.insert(mission->difficulty_variants(i).mission_i_d());
    }
    return difficulties;
}

}  // namespace

RiftsService::RiftsService(Server& server) {
    server.Handle(
        RiftsServiceMethods::BackfillRifts,
        [&server, &assets = server.Get<AssetsService>(), &missions = server.Get<MissionsService>()](
            const auto&, Player& player) {
            BackfillRiftsResponse reply;
            const auto schedule = assets.Find<RiftSchedule>("rifts");
            // An empty list or a period of 0 minutes would lead to a division by zero below.
            if (!schedule || schedule->mission_i_ds().empty() || schedule->every_minutes() <= 0) {
                return reply;
            }
            using std::chrono::minutes;
            const base::Ticks every = minutes(schedule->every_minutes());
            const base::UtcTime now = server.Now();
            const base::UtcTime epoch = base::ToUtcTime(google::protobuf::Timestamp());
            // With periods of 60 minutes, 03:20 on the first day is in turn 3, which began at
            // 03:00. Of two rifts it is the second one's, as 3 % 2 is 1. If rifts open for 15
            // minutes, this one closed at 03:15 and the next opens at 04:00.
            const int64_t turn = (now - epoch) / every;
            const base::UtcTime begin = epoch + every * turn;
            const base::UtcTime end = begin + minutes(schedule->open_minutes());
            if (now < end) {
                const auto& ids = schedule->mission_i_ds();
                const std::string& rift = ids[static_cast<int>(turn % ids.size())];
                for (const std::string& id : DifficultiesOf(rift, assets)) {
                    missions.Activate(player, id, end);
                    reply.add_active_rift_mission_ids(id);
                }
            }
            *reply.mutable_next_rift_available_at() = base::ToTimestamp(begin + every);
            return reply;
        });
}

}  // namespace localserver
