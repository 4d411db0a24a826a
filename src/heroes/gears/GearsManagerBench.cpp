/*
 * Compares how long two numbers of gears take to show up once their templates load. Each run
 * builds its own client and server, logs in while no template is known, and times just the step
 * that adds and loads the templates. The medians of both sizes then form a ratio, so the result
 * depends little on the speed of the machine.
 */
#include "base/Bench.h"
#include "heroes/gears/GearsManager.h"
#include "platform/buffs/BuffsManager.h"
#include "platform/core/Root.h"
#include "platform/testing/TestClient.h"
#include "trov/services/gears/common/v1/gears.pb.h"
#include "trov/services/gears/game/v1/gears.methods.h"

namespace heroes {
namespace {

using namespace trov::services::gears::game::v1;
using platform::CreateManager;

/// Measures how much longer 3,000 gears take to appear than 300 if their config arrives after them.
/// They use 100 templates.
void GearsWhoseConfigComesLate(benchmark::State& state) {
    const auto appear = [](int count) {
        GetGearsResponse all;
        for (int i = 0; i < count; ++i) {
            auto& gear = *all.add_gears();
            gear.set_i_d("gear/" + std::to_string(i));
            gear.set_template_i_d("template/" + std::to_string(i % 100));
            // Integer division puts four gears on each hero: gears 0 to 3 go to "hero/0".
            gear.mutable_equip()->set_equip_i_d("hero/" + std::to_string(i / 4));
        }
        platform::TestClient client(
            {CreateManager<platform::NotificationsManager>, CreateManager<platform::BuffsManager>,
             CreateManager<platform::StatTypesManager>, CreateManager<GearsManager>});
        client.Server.Handle(GearsServiceMethods::GetGears,
                             [&all](const auto&, localserver::Call&) { return all; });
        auto& gears = client.Get<GearsManager>();
        gears.OnLogin().Get();
        size_t seen = 0;
        const auto sub = gears.ObserveGearsBySocketTag("m").Subscribe(
            [&seen](const GearsManager::Gears& list) { seen = list.size(); });
        return base::MedianSeconds(1, [&] {
            for (int i = 0; i < 100; ++i) {
                GearsManager::Template config;
                config.set_i_d("template/" + std::to_string(i));
                config.set_socket_tag("m");
                client.Assets.Put("gears", config.i_d(), config);
            }
            client.LoadAssets();
            // Without this check, a run in which the gears stayed hidden would count as a fast
            // one. It also requires that the list has been emitted by the time loading returns.
            if (seen != static_cast<size_t>(count)) std::abort();
        });
    };
    const auto median = [&appear](int count) {
        std::vector<double> seconds;
        for (int i = 0; i < 15; ++i) seconds.push_back(appear(count));
        std::ranges::nth_element(seconds, seconds.begin() + 7);
        return seconds[7];
    };
    for (auto _ : state) {
        const double few = median(300), many = median(3'000);
        state.counters["ms_for_300"] = few * 1e3;
        // With ten times the gears, linear work gives a ratio near 10 and quadratic work one near
        // 100, so 20 tells the two apart.
        base::Goal(state, many / few, 20);
    }
}
BENCHMARK(GearsWhoseConfigComesLate)->Iterations(1);

}  // namespace
}  // namespace heroes
