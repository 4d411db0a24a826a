/*
 * Checks the cost of hero stats and of roster updates by ratios of CPU times, which depend less on
 * the machine than the times themselves. One benchmark compares a full stat calculation with the
 * bare level curves. The other sends pushes through a test client with real managers and a store,
 * once with a small roster and once with a large one. Both take medians, so that single slow runs
 * don't count.
 */
#include <ctime>

#include "base/Bench.h"
#include "base/MainThread.h"
#include "heroes/gears/GearsManager.h"
#include "heroes/roster/Characters.h"
#include "heroes/roster/CharactersManager.h"
#include "platform/assets/Curves.h"
#include "platform/buffs/BuffsManager.h"
#include "platform/core/Root.h"
#include "platform/testing/TestClient.h"
#include "trov/assets/characters/common/characters_codegen.pb.h"
#include "trov/services/characters/common/v1/characters.pb.h"
#include "trov/services/characters/game/v1/characters.methods.h"

namespace heroes {
namespace {

using namespace trov::services::characters::game::v1;
using platform::CreateManager;
using trov::assets::characters::common::PowerIndexProfile;
using trov::assets::characters::common::StatProfile2;

StatProfile2 Profile() {
    StatProfile2 profile;
    profile.set_i_d("profile");
    for (const HeroStat& stat : HeroStats()) {
        // The field is looked up by the stat's Id, so each Id must name a field of type Stat in
        // the profile; the static cast relies on it.
        auto& value = static_cast<trov::assets::characters::common::Stat&>(
            *profile.GetReflection()->MutableMessage(
                &profile, profile.GetDescriptor()->FindFieldByName(std::string(stat.Id))));
        auto& segment = *value.mutable_level_curve()->add_segments()->mutable_polynomial();
        segment.mutable_d()->set_value(65536);
        segment.mutable_e()->set_value(655360);
    }
    return profile;
}

/// Returns the CPU time of the calling thread in seconds.
double Worked() {
    timespec time;
    // Counts only while this thread runs. Time that it spends waiting, and work on other threads,
    // is left out.
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

/// Measures how much longer it takes to calculate all stats of a hero without buffs than to
/// evaluate only their level curves.
void StatsOfAHero(benchmark::State& state) {
    const StatProfile2 profile = Profile();
    const PowerIndexProfile powerIndex;
    for (auto _ : state) {
        constexpr int times = 2'000;
        // Alternate between both, because the speed of the machine varies.
        std::vector<double> ratios, seconds;
        for (int run = 0; run < 21; ++run) {
            const double start = Worked();
            for (int i = 0; i < times; ++i) {
                for (const HeroStat& stat : HeroStats()) {
                    benchmark::DoNotOptimize(
                        Calculate((profile.*stat.InProfile)().level_curve(), base::FP(i)));
                }
            }
            const double middle = Worked();
            // Uses the same levels as the loop above, 0 to 1999, so that both halves evaluate the
            // same points of the curves.
            for (int i = 0; i < times; ++i) {
                benchmark::DoNotOptimize(CalculateStats(i, profile, powerIndex, {}, {}));
            }
            seconds.push_back(Worked() - middle);
            ratios.push_back(seconds.back() / (middle - start));
        }
        // Of 21 values, the one at index 10 is the median. Both medians are found separately, so
        // they may come from different runs.
        std::ranges::nth_element(seconds, seconds.begin() + 10);
        std::ranges::nth_element(ratios, ratios.begin() + 10);
        // Seconds for 2000 calculations become microseconds for one: 0.004 s / 2000 * 1e6 = 2.
        state.counters["us"] = seconds[10] / times * 1e6;
        base::Goal(state, ratios[10], 2);
    }
}
// One iteration is enough, because the body repeats the measurement itself.
BENCHMARK(StatsOfAHero)->Iterations(1);

/// Measures how much longer a push for one hero takes among 500 heroes than among 10, including the
/// hero's stats and a store that follows the roster.
void PushForOneOfManyHeroes(benchmark::State& state) {
    // Sets up a client with `count` heroes and returns the median CPU time in seconds that one
    // push takes.
    const auto push = [](int count) {
        platform::TestClient client(
            {CreateManager<platform::NotificationsManager>, CreateManager<platform::BuffsManager>,
             CreateManager<platform::StatTypesManager>, CreateManager<GearsManager>,
             CreateManager<CharactersManager>});
        CharactersManager::Template config;
        config.set_i_d("hero");
        // Must match the id that Profile() sets. Without a stat profile, the heroes would not be
        // ready and would never be published to the store.
        config.set_stat_profile_i_d("profile");
        client.Assets.Put("characters", "hero", config);
        client.Assets.Put("characters", "profile", Profile());
        client.LoadAssets();
        GetCharactersResponse all;
        for (int i = 0; i < count; ++i) {
            auto& hero = *all.add_characters();
            hero.set_i_d("hero/" + std::to_string(i));
            hero.set_template_i_d("hero");
        }
        client.Server.Handle(CharactersServiceMethods::GetCharacters,
                             [&all](const auto&, localserver::Call&) { return all; });
        struct State {
            platform::EntityState<std::string, ICharacter> Heroes;
        };
        const Characters<State> connector(&State::Heroes);
        platform::ReduxStore<State> store(connector.CreateReducers());
        auto& heroes = client.Get<CharactersManager>();
        const auto sub = connector.RegisterForAddAll(
            store,
            heroes.CharactersAsObservable().DistinctUntilChanged().Select([](const auto& list) {
                return std::vector<ICharacterPtr>(list.begin(), list.end());
            }));
        client.Get<platform::NotificationsManager>().OnLogin().Get();
        heroes.OnLogin().Get();
        // Stats are recalculated within a frame after a change. The second frame gives a turn to
        // what follows from them.
        const auto frames = [] {
            base::MainThread::RunFrame();
            base::MainThread::RunFrame();
        };
        frames();

        // Ids start at "hero/0", so this one exists even among 10 heroes.
        const auto hero = heroes.TryGetCharacter("hero/7");
        std::vector<double> seconds;
        for (int level = 1; level <= 101; ++level) {
            // Carries only the id and a level. The hero keeps its template, as missing values
            // leave the current ones unchanged.
            CharactersManager::CharacterMessage message;
            message.set_i_d(hero->ID());
            message.mutable_level()->set_level(level);
            client.Pushes.Push(message);
            const double start = Worked();
            // Each level differs from the previous one, so from the second push on, this can't end
            // before the push has been applied.
            base::MainThread::PumpUntil([&] { return hero->Level() == level; });
            frames();
            seconds.push_back(Worked() - start);
        }
        std::ranges::nth_element(seconds, seconds.begin() + 50);
        return seconds[50];
    };
    for (auto _ : state) {
        const double few = push(10), many = push(500);
        state.counters["us_among_10"] = few * 1e6;
        state.counters["us_among_500"] = many * 1e6;
        // If a push takes 30 us among 10 heroes and 90 us among 500, the ratio is 3, although the
        // roster is 50 times as large.
        base::Goal(state, many / few, 4);
    }
}
BENCHMARK(PushForOneOfManyHeroes)->Iterations(1);

}  // namespace
}  // namespace heroes
