/*
 * Measures how far the time to process pushed requirement results depends on the number of other
 * missions that are loaded. Each measurement builds a client with its own books, logs in, then
 * alternates between pushing unmet and met results and waits for the locks to follow. The ratio of
 * the two times is compared with a goal.
 */
#include "missions/campaigns/CampaignManager.h"

#include "base/Bench.h"
#include "base/MainThread.h"
#include "localserver/CampaignsService.h"
#include "localserver/MissionsService.h"
#include "missions/assets/campaigns/client/campaigns.pb.h"
#include "missions/services/missions/game/v1/events.pb.h"
#include "missions/state/MissionManager.h"
#include "platform/assets/Any.h"
#include "platform/buffs/BuffsManager.h"
#include "platform/data/AssetManager.h"
#include "platform/testing/TestClient.h"
#include "zek/services/notifications/common/v1/notifications.pb.h"

namespace missions::campaigns {
namespace {

/// The time to process the results of 200 missions among 2,000, relative to 200 missions without
/// others. The number of results is the same in both cases, so that the processor's cache affects
/// both alike.
void EvaluationPushes(benchmark::State& state) {
    constexpr int Pushed = 200;
    const auto push = [](int count) {
        using platform::CreateManager;
        platform::TestClient client(
            {CreateManager<platform::NotificationsManager>, CreateManager<platform::BuffsManager>,
             CreateManager<CampaignManager>, CreateManager<MissionManager>});
        client.Server.Get<localserver::CampaignsService>();
        assets::campaigns::client::Campaign campaign;
        campaign.set_i_d("c");
        auto& volume = *campaign.add_volumes();
        /// One push in which no requirement is met, and one in which all are.
        std::vector<zek::services::notifications::common::v1::Notification> pushes[2];
        // Each book has 20 missions, so 200 missions make 10 books and 2,000 make 100.
        for (int i = 0; i < count; i += 20) {
            assets::campaigns::client::Book book;
            book.set_i_d("book" + std::to_string(i));
            volume.add_books(book.i_d());
            for (int j = i; j < i + 20; ++j) {
                auto& mission = *book.add_missions();
                mission.set_mission_i_d("mission" + std::to_string(j));
                mission.mutable_requirements()->add_requirement_data()->set_type("r");
                services::missions::game::v1::MissionRequirementEvaluationEvent event;
                event.set_mission_id(mission.mission_i_d());
                event.mutable_result()->set_mission_i_d(mission.mission_i_d());
                auto& result = *event.mutable_result()->add_results();
                result.set_requirement_type("r");
                // Missions from number 200 on are loaded but get no results.
                if (j >= Pushed) continue;
                // The first pass packs the event while `satisfied` still has its default, false.
                // Setting it afterwards affects the second list only.
                for (auto& list : pushes) {
                    *list.emplace_back().mutable_payload() =
                        zek::assets::proto2any::common::Pack(event);
                    result.set_satisfied(true);
                }
            }
            client.Assets.Put("campaigns", "book/" + book.i_d(), book);
        }
        client.Assets.Put("campaigns", "campaign/c", campaign);
        client.LoadAssets();
        auto& campaigns = client.Get<CampaignManager>();
        campaigns.OnLogin().Get();
        client.LoadAssets();

        auto& notifications = client.Get<platform::NotificationsManager>();
        // This mission's result is pushed last in each round, so the change of its lock serves as
        // the sign that the round is done.
        const MissionPtr last =
            campaigns.TryGetMissionDetails("mission" + std::to_string(Pushed - 1));
        // Has to be even. Round 0 locks the missions and round 19 opens them, so the next sample
        // starts with open ones again. With an odd number, its first wait would end at once.
        const int rounds = 20;
        return base::MedianSeconds(11,
                                   [&] {
                                       for (int i = 0; i < rounds; ++i) {
                                           for (const auto& each : pushes[i % 2])
                                               notifications.InternalNotify(each);
                                           base::MainThread::PumpUntil(
                                               [&] { return last->IsLocked() == (i % 2 == 0); });
                                       }
                                   }) /
               rounds;
    };
    for (auto _ : state) {
        const double alone = push(Pushed), amongMany = push(10 * Pushed);
        state.counters["ms_alone"] = alone * 1e3;
        // If each push went through all missions, having ten times as many would move the ratio
        // towards 10.
        base::Goal(state, amongMany / alone, 3);
    }
}
// One iteration is enough, since `push` does its own repeating and timing.
BENCHMARK(EvaluationPushes)->Iterations(1);

}  // namespace
}  // namespace missions::campaigns
