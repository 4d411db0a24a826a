/*
 * Measures how opening the friend list and showing a new chat message slow down as the data grows.
 * Each benchmark takes a median time for a small and a large case and hands the ratio of the two
 * to the goal check. The player, the friends and the messages live in a test Discord network,
 * which is advanced together with the application.
 */
#include "base/Bench.h"
#include "screens/ScreensTesting.h"
#include "screens/social/ChatThread.h"
#include "screens/social/FriendsScreen.h"
#include "social/assets/lists/common/lists.pb.h"
#include "social/discord/DiscordTesting.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/items/ItemListView.h"
#include "ui/widgets/ScreenTesting.h"

namespace ui {
namespace {

using Network = localserver::DiscordNetwork;

/// A player with `count` friends on Discord.
struct Popular : TestScreens {
    // A friendship takes two steps here: the friend sends a request, then the local player accepts
    // it.
    explicit Popular(int count) {
        for (int i = 0; i < count; ++i) {
            Friends.push_back(Discord.Users.Add("Friend " + std::to_string(i)));
            Discord.Users.Befriend(Friends.back(), Network::Request, Self);
            Discord.Users.Befriend(Self, Network::Accept, Friends.back());
        }
        GameUIManager::Instance().Store.Dispatch(SetZEKRoot(Me.Root));
        const auto list =
            Me.Discord.GetList(social::assets::lists::common::LIST_TYPE_EXTERNAL_FRIENDS);
        // Waits until the whole list has arrived and the client is idle, so that this work does
        // not count towards the later measurements.
        RunUntil([&] { return list->Members().size() == Friends.size() && Me.Discord.IsIdle(); });
    }
    void RunUntil(const std::function<bool()>& condition) {
        // The application runs before each check, since the condition may depend on the interface
        // as well as on the network.
        Discord.RunUntil([&] {
            Test.Application.Run(1);
            return condition();
        });
    }

    // The order of these members matters: Me logs in to Discord, and Self is read from Me.
    social::TestDiscord Discord;
    social::TestDiscord::Person& Me = Discord.LogIn("me");
    const uint64_t Self = Me.Discord.LocalUserDiscordId();
    std::vector<uint64_t> Friends;
};

/// Measures the time until the list of friends is visible.
double SecondsToOpen(int friends) {
    Popular player(friends);
    const auto data = std::make_shared<FriendsScreenData>();
    auto& screen = player.Show<FriendsScreen>(data);
    return base::MedianSeconds(21, [&] {
        // Leaving the offline tab first makes the second selection a real change in every run.
        data->SelectTab(FriendsScreenState::BlockedPlayersTab);
        data->SelectTab(FriendsScreenState::OfflineFriendsTab);
        player.Test.Application.Run(2);
        const auto* const list = screen.Q<ItemListView>();
        // An incomplete list would give a time that is too short, so it ends the program instead
        // of being measured.
        if (!list || list->ItemCount() != friends) std::abort();
    });
}

/// Measures the time until a new message is visible in a chat with `messages` older ones.
double SecondsToShowAMessage(int messages) {
    Popular player(1);
    const uint64_t other = player.Friends.front();
    for (int i = 0; i < messages; ++i) {
        // Every third message comes from the local player: numbers 0 and 3 do, while 1, 2, 4 and 5
        // come from the friend.
        player.Discord.Users.Send(i % 3 ? other : player.Self, i % 3 ? player.Self : other,
                                  "Message number " + std::to_string(i));
    }
    const auto data = std::make_shared<FriendsScreenData>();
    // The screen opens this chat by itself once the chats have loaded.
    data->PendingChatMemberId = std::to_string(other);
    auto& screen = player.Show<FriendsScreen>(data);
    // A visible row shows that the chat exists, which the lookup of the thread below relies on.
    player.RunUntil([&] { return !screen.All<MessageRow>().empty(); });
    auto& chat = *MustQ<ChatThread>(screen).DataSourceOfType();
    chat.LoadEarlierHistory();
    player.RunUntil([&] { return static_cast<int>(chat.Messages().size()) >= messages; });
    player.Test.RunSeconds(0.5f);
    return base::MedianSeconds(21, [&] {
        // The count is taken before sending, so the wait ends with the arrival of this message.
        // Messages add up over the runs.
        const size_t before = chat.Messages().size();
        player.Discord.Users.Send(other, player.Self, "One more");
        player.RunUntil([&] { return chat.Messages().size() > before; });
        player.Test.Application.Run(1);
    });
}

void AThousandFriendsOpenAgainstAHundred(benchmark::State& state) {
    double ratio = 0;
    for (auto _ : state) {
        // The large case has ten times as many friends. For example, 2 ms and 30 ms give a ratio
        // of 15.
        const double few = SecondsToOpen(100), many = SecondsToOpen(1'000);
        state.counters["ms_for_100"] = few * 1e3;
        ratio = many / few;
    }
    base::Goal(state, ratio, 20);
}
// One iteration is enough, as the body already takes medians of repeated runs.
BENCHMARK(AThousandFriendsOpenAgainstAHundred)->Iterations(1);

void AMessageBelowAThousandAgainstFifty(benchmark::State& state) {
    double ratio = 0;
    for (auto _ : state) {
        // The large case has twenty times as many messages, so a ratio of 20 corresponds to time
        // that grows in proportion to them.
        const double few = SecondsToShowAMessage(50), many = SecondsToShowAMessage(1'000);
        state.counters["ms_below_50"] = few * 1e3;
        ratio = many / few;
    }
    base::Goal(state, ratio, 20);
}
BENCHMARK(AMessageBelowAThousandAgainstFifty)->Iterations(1);

}  // namespace
}  // namespace ui
