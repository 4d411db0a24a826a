/*
 * Measures how the cost of one pushed state and of a login grows from 100 to 1,000 objectives.
 * Each benchmark builds a Game for both sizes, which loads assets, connects a store and logs in
 * before the timing starts. The medians are then divided, so the result depends on growth rather
 * than on the speed of the machine; purely linear growth would give about 10.
 */
#include "economy/objectives/ObjectivesManager.h"

#include "base/Bench.h"
#include "base/MainThread.h"
#include "economy/brokerage/BrokerageManager.h"
#include "economy/objectives/ObjectivesStore.h"
#include "platform/assets/Any.h"
#include "platform/testing/TestClient.h"
#include "zek/assets/objectives/client/objectives.pb.h"
#include "zek/assets/objectives/common/objectives.pb.h"
#include "zek/services/notifications/common/v1/notifications.pb.h"
#include "zek/services/objectives/game/v1/objectives.methods.h"

namespace economy::objectives {
namespace {

using namespace zek::services::objectives::game::v1;

struct State {
    platform::EntityState<std::string, ObjectiveWithState> Objectives;
};
// Supplies both the store's reducers and the subscription that feeds it, so the two work on the
// same part of the state.
const Objectives<State> connector(&State::Objectives);

/// A player with `count` objectives, a tenth of which are links in chains of ten.
struct Game {
    explicit Game(int count) {
        zek::assets::objectives::client::Category category;
        category.set_name("c");
        client.Assets.Put("objectives", "c", category);
        for (int i = 0; i < count; ++i) {
            // In each hundred, 0 is the head of a chain, 1 to 10 are its links and 11 to 99 stand
            // alone. For example, 205 becomes "200#5", a link of "200".
            const bool isLink = i % 100 > 0 && i % 100 <= 10;
            zek::assets::objectives::common::Objective objective;
            objective.set_category("c");
            objective.set_name(isLink
                                   ? std::to_string(i / 100 * 100) + "#" + std::to_string(i % 100)
                                   : std::to_string(i));
            if (i % 100 == 0) {
                auto& chain = *objective.mutable_multi_objective();
                chain.set_ordered(true);
                for (int link = 0; link < 10; ++link) chain.add_sub_objective_i_ds();
            }
            client.Assets.Put("objectives", objective.name(), objective);
            // Must equal the id that the manager builds from category, group and name; no group is
            // set here.
            all.mutable_update()->add_objective_states()->set_objective_i_d("c/" +
                                                                            objective.name());
        }
        client.Server.Handle(ObjectivesServiceMethods::GetObjectiveStates,
                             [this](const auto&, localserver::Call&) { return all; });
        client.LoadAssets();
        // Connected before the login, so that the store also receives the first list of
        // objectives.
        sub = connector.RegisterForAddAll(store, objectives.ObjectivesAsObservable());
        objectives.OnLogin().Get();
    }

    platform::TestClient client{{platform::CreateManager<platform::NotificationsManager>,
                                 platform::CreateManager<BrokerageManager>,
                                 platform::CreateManager<ObjectivesManager>}};
    GetObjectiveStatesResponse all;
    // Initialized from the client, which must therefore be declared first.
    ObjectivesManager& objectives = client.Get<ObjectivesManager>();
    platform::ReduxStore<State> store{connector.CreateReducers()};
    // Declared after the store, so that it is destroyed first and the subscription ends while the
    // store still exists.
    base::Subscription sub;
};

/// Measures how much longer a pushed state takes among 1,000 objectives than among 100.
void PushOfOneState(benchmark::State& state) {
    const auto push = [](int count) {
        Game game(count);
        ObjectivesUpdate update;
        auto& link = *update.add_objective_states();
        // The fifth link of the first chain exists in both sizes.
        link.set_objective_i_d("c/0#5");
        const auto objective = game.objectives.TryGetObjective(link.objective_i_d());
        auto& notifications = game.client.Get<platform::NotificationsManager>();
        return base::MedianSeconds(101, [&] {
            // Each run needs a new number of steps; otherwise the condition below would hold at
            // once and nothing would be measured.
            link.set_num_completed_steps(link.num_completed_steps() + 1);
            zek::services::notifications::common::v1::Notification push;
            *push.mutable_payload() = zek::assets::proto2any::common::Pack(update);
            notifications.InternalNotify(push);
            // The objective is updated in place, so the pointer fetched before the runs shows the
            // new steps.
            base::MainThread::PumpUntil(
                [&] { return objective->CompletedSteps() == link.num_completed_steps(); });
        });
    };
    for (auto _ : state) {
        const double few = push(100), many = push(1'000);
        state.counters["us_among_100"] = few * 1e6;
        base::Goal(state, many / few, 20);
    }
}
// One iteration is enough, because the median already covers 101 runs.
BENCHMARK(PushOfOneState)->Iterations(1);

/// Measures how much longer a login takes with 1,000 objectives than with 100.
void Login(benchmark::State& state) {
    const auto login = [](int count) {
        Game game(count);
        // Game has already logged in once, so these are repeated logins with objectives in place.
        return base::MedianSeconds(21, [&] { game.objectives.OnLogin().Get(); });
    };
    for (auto _ : state) {
        const double few = login(100), many = login(1'000);
        state.counters["ms_for_100"] = few * 1e3;
        base::Goal(state, many / few, 20);
    }
}
BENCHMARK(Login)->Iterations(1);

}  // namespace
}  // namespace economy::objectives
