/*
 * Builds a test network with one player and a given number of friends, then changes one friend's
 * status repeatedly and times how long the presence takes to follow. The result is the ratio
 * between 1,000 and 100 friends, so the speed of the machine largely cancels out.
 */
#include "base/Bench.h"
#include "social/assets/lists/common/lists.pb.h"
#include "social/assets/presence/common/presence.pb.h"
#include "social/discord/DiscordTesting.h"

namespace social {
namespace {

using Network = localserver::DiscordNetwork;

/// Measures how much longer it takes among 1,000 friends than among 100 until one of them is seen
/// to be online.
void OneFriendComesOnline(benchmark::State& state) {
    const auto come = [](size_t count) {
        TestDiscord test;
        auto& me = test.LogIn("me");
        const uint64_t self = me.Discord.LocalUserDiscordId();
        std::vector<uint64_t> friends;
        for (size_t i = 0; i < count; ++i) friends.push_back(test.Users.Add(std::to_string(i)));
        for (const uint64_t id : friends) test.Users.Befriend(id, Network::Request, self);
        for (const uint64_t id : friends) test.Users.Befriend(self, Network::Accept, id);
        const auto list = me.Discord.GetList(assets::lists::common::LIST_TYPE_EXTERNAL_FRIENDS);
        // Waits for idle too, so that work left from the setup isn't timed.
        test.RunUntil([&] { return list->Members().size() == count && me.Discord.IsIdle(); });

        const auto member = list->Members().front();
        const uint64_t id = member->ExternalAccount()->Id;
        int status = 0;
        return base::MedianSeconds(51, [&] {
            // Alternates between 0 and 1, where 0 is seen as online, so each run has a real change
            // to wait for.
            status = status == 0 ? 1 : 0;
            test.Users.Edit(id, [&](auto& account) { account.mutable_user()->set_status(status); });
            test.RunUntil([&] {
                const auto presence = base::FirstAsync(member->Presence()).Get();
                const bool isOnline =
                    presence->status() == assets::presence::common::ONLINE_STATUS_ONLINE;
                return isOnline == (status == 0);
            });
        });
    };
    for (auto _ : state) {
        const double few = come(100), many = come(1'000);
        state.counters["us_among_100"] = few * 1e6;
        base::Goal(state, many / few, 20);
    }
}
// One iteration is enough, as the median of 51 runs is taken within.
BENCHMARK(OneFriendComesOnline)->Iterations(1);

}  // namespace
}  // namespace social
