/*
 * Measures how the cost of a pushed mail grows with the size of the inbox. A notification passes
 * through BulletinManager, whose published list is connected to a Redux store, and the clock stops
 * when the store has the expected number of mails. The same measurement runs with 100 and 1,000
 * mails, and the ratio of the two is compared with a goal, which depends less on the machine than
 * absolute times do.
 */
#include "engagement/bulletins/BulletinManager.h"

#include "base/Bench.h"
#include "base/MainThread.h"
#include "messaging/assets/bulletin/client/bulletin.pb.h"
#include "messaging/services/bulletin/game/v1/bulletin.methods.h"
#include "platform/assets/Any.h"
#include "platform/statestore/StandardEntityConnector.h"
#include "platform/testing/TestClient.h"
#include "zek/services/notifications/common/v1/notifications.pb.h"

namespace engagement {
namespace {

using namespace messaging::services::bulletin::game::v1;
using namespace messaging::assets::bulletin::client;

struct State {
    platform::EntityState<std::string, BulletinWithState> Bulletins;
};

const platform::StandardEntityConnector<State, BulletinWithState> connector(
    &State::Bulletins, [](const BulletinWithState& bulletin) { return bulletin.ID(); });

/// The time until a pushed mail has reached the store with 1,000 mails, relative to 100 mails.
void PushOfOneMail(benchmark::State& state) {
    const auto push = [](int count) {
        platform::TestClient client({platform::CreateManager<platform::NotificationsManager>,
                                     platform::CreateManager<BulletinManager>});
        BulletinTemplate shown;
        shown.set_i_d("t");
        // The mails need a template and a subtemplate, because Publish leaves out those that
        // aren't ready, and the store would never reach the expected size.
        shown.mutable_data()->set_type("bulletin:simple");
        client.Assets.Put("bulletin", "t", shown);
        BulletinSubtemplate subtemplate;
        subtemplate.set_i_d("s");
        subtemplate.set_template_i_d("t");
        client.Assets.Put("bulletin", "s", subtemplate);
        client.LoadAssets();

        BulletinWithState::Bulletin bulletin;
        bulletin.mutable_definition()->set_subtemplate_i_d("s");
        *bulletin.mutable_definition()->mutable_expires_at() =
            base::ToTimestamp(client.Server.Now() + std::chrono::hours(1));
        GetBulletinsAtLoginResponse all;
        for (int i = 0; i < count; ++i) {
            bulletin.set_bulletin_i_d(std::to_string(i));
            *all.add_bulletins() = bulletin;
        }
        client.Server.Handle(BulletinServiceMethods::GetBulletinsAtLogin,
                             [all](const auto&, localserver::Call&) { return all; });
        auto& inbox = client.Get<BulletinManager>();
        platform::ReduxStore<State> store(connector.CreateReducers());
        const auto sub = connector.RegisterForAddAll(store, inbox.BulletinsAsObservable());
        // Fills the inbox through the handler above, after the store has been connected.
        inbox.OnLogin().Get();

        auto& notifications = client.Get<platform::NotificationsManager>();
        size_t expected = count;
        // Add the mail, and delete it again.
        return base::MedianSeconds(101, [&] {
            bulletin.set_bulletin_i_d("new");
            for (const bool deleted : {false, true}) {
                bulletin.set_deleted(deleted);
                // The size is unsigned, so adding -1 wraps around to the right result: 101 becomes
                // 100 again. The inbox thus has its initial size before each sample.
                expected += deleted ? -1 : 1;
                zek::services::notifications::common::v1::Notification notification;
                *notification.mutable_payload() = zek::assets::proto2any::common::Pack(bulletin);
                notifications.InternalNotify(notification);
                base::MainThread::PumpUntil(
                    [&] { return store.State()->Bulletins.Entities().size() == expected; });
            }
        });
    };
    for (auto _ : state) {
        const double few = push(100), many = push(1'000);
        state.counters["us_among_100"] = few * 1e6;
        // Publish walks through the whole list, so ten times the mails may cost about ten times as
        // much. Quadratic work would come near 100, far above 20.
        base::Goal(state, many / few, 20);
    }
}
// One iteration is enough, as it already takes medians over many samples.
BENCHMARK(PushOfOneMail)->Iterations(1);

}  // namespace
}  // namespace engagement
