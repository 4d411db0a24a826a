/*
 * Measures two costs as ratios, so that the goals depend less on the machine. The first benchmark
 * resolves 5000 stat buffs through a real `BuffsManager` and compares this with merely unpacking
 * and packing the same payloads. The second queries the buffs of one target among many others and
 * among none.
 */
#include "base/Bench.h"
#include "base/Clock.h"
#include "platform/assets/Fixed.h"
#include "platform/buffs/ActiveBuffs.h"
#include "platform/buffs/BuffsTestUtils.h"
#include "platform/core/Config.h"
#include "platform/core/Root.h"
#include "platform/data/AssetManager.h"
#include "trov/assets/characters/common/characters_codegen.pb.h"

namespace platform {
namespace {

using trov::assets::characters::common::StatBuff;
using trov::assets::characters::common::StatBuffValue;

/// Determines the values of a stat buff's curves.
class StatProvider : public BuffProvider<StatBuff> {
protected:
    StatBuff Resolve(const BuffTemplateResolutionContext& context, const StatBuff& data,
                     std::vector<std::exception_ptr>& errors) const override {
        StatBuff resolved = data;
        // The pointers lead into the copy, so `data` stays as it is. In the assignment the right
        // side is evaluated first, so the curve is read before `mutable_fixed_value` changes the
        // value.
        for (StatBuffValue* value : {resolved.mutable_damage(), resolved.mutable_health()}) {
            *value->mutable_fixed_value() = zek::assets::fixedpoint::common::ToFixed(
                ResolveCurve(context, value->curve_value()));
        }
        return resolved;
    }
};

void ResolvingAgainstUnpackingAndPacking(benchmark::State& state) {
    Config config;
    config.URL = "https://127.0.0.1:1";
    config.ManagerTypes = {CreateManager<AssetManager>, CreateManager<BuffsManager>};
    const auto root = Root::Create(std::move(config));
    auto& buffs = root->MustGetManagerOfType<BuffsManager>();
    BuffsTestUtils::RegisterTestProviders(buffs);
    buffs.TryRegisterBuffProvider("stat", std::make_shared<StatProvider>());

    // The vector gets its full size at once, because `pointers` keeps the addresses of its
    // elements.
    std::vector<BuffsManager::BuffTemplate> templates(5000);
    BuffsManager::Templates pointers;
    for (size_t i = 0; i < templates.size(); ++i) {
        StatBuff data;
        for (StatBuffValue* value : {data.mutable_damage(), data.mutable_health()}) {
            // The remainder gives 100 different payloads, each shared by 50 templates: number 137
            // has the same one as number 37.
            auto& curve = *value->mutable_curve_value();
            *curve.mutable_curve()->add_segments()->mutable_polynomial()->mutable_d() =
                zek::assets::fixedpoint::common::ToFixed(base::FP(i % 100));
            // All 10000 curves name the same source and key, so the cost measured is that of the
            // templates and not of many sources.
            curve.mutable_source_for_x()->set_source("buffs:source:test");
            curve.mutable_source_for_x()->set_key("level");
        }
        // This must be the name under which `StatProvider` was registered above.
        templates[i].mutable_buff_data()->set_type("stat");
        *templates[i].mutable_buff_data()->mutable_type_data()->mutable_data() =
            zek::assets::proto2any::common::Pack(data);
        pointers.push_back(&templates[i]);
    }
    const auto resolve = [&] {
        // A new context for each run keeps requirements and values from piling up.
        BuffTemplateResolutionContext context;
        benchmark::DoNotOptimize(buffs.ResolveBuffTemplatesToBuffInstances(context, pointers));
    };
    // The first run isn't timed, so work that is done only once doesn't count.
    resolve();
    for (auto _ : state) {
        const double times = base::TimesOf(15, resolve, [&] {
            for (const auto& buff : templates) {
                const auto& payload = buff.buff_data().type_data().data();
                benchmark::DoNotOptimize(zek::assets::proto2any::common::Pack(
                    zek::assets::proto2any::common::Unpack<StatBuff>(payload)));
            }
        });
        base::Goal(state, times, 2.5);
    }
    root->Shutdown().Get();
}
BENCHMARK(ResolvingAgainstUnpackingAndPacking)->Iterations(1);

// Ten buffs belong to the target of the queries. The others are spread over up to 200 targets:
// with 1990 others, "other150" gets the ten from number 150 to number 1950.
double SecondsOfQueries(int others) {
    auto message = std::make_shared<ActiveBuffs::Message>();
    for (int i = 0; i < 10 + others; ++i) {
        auto& buff = *message->add_activated_buff_instances();
        buff.mutable_duration()->mutable_endless();
        buff.set_target_i_d(i < 10 ? "hero" : "other" + std::to_string(i % 200));
    }
    const ActiveBuffs buffs({.Now = [] { return base::Clock::Now(); },
                             .Limit = [](const std::string&) { return 0u; },
                             .EntityID = "me"},
                            message);
    // One fixed time serves all queries, so reading the clock isn't measured.
    const base::UtcTime now = base::Clock::Now();
    return base::MedianSeconds(15, [&] {
        for (int i = 0; i < 10000; ++i) {
            benchmark::DoNotOptimize(buffs.GetBuffsForTarget("hero", now, true));
        }
    });
}

void QueryAmongManyBuffsAgainstAmongFew(benchmark::State& state) {
    // The first set has 2000 buffs and the second 10. A query that scanned them all would look at
    // 200 times as many, far beyond the goal of 1.5.
    for (auto _ : state) base::Goal(state, SecondsOfQueries(1990) / SecondsOfQueries(0), 1.5);
}
BENCHMARK(QueryAmongManyBuffsAgainstAmongFew)->Iterations(1);

}  // namespace
}  // namespace platform
