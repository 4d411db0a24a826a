/*
 * Checks the UI store from the outside: the tests dispatch actions, or call the helpers for fight
 * rewards and messages, and compare the resulting state, selector results or callback logs. Tests
 * on the fixture use the store of the GameUIManager singleton, which is destroyed after each test,
 * while the last test builds a small store of its own from the TestState reducers. Within a test
 * the order of dispatches matters, since each step starts from the state that the previous one
 * left.
 */
#include <gtest/gtest.h>

#include "base/MainThread.h"
#include "economy/brokerage/ExchangeResult.h"
#include "platform/testing/Parse.h"
#include "player/services/level_rewards/common/v1/level_rewards.pb.h"
#include "pursuits/leaderboards/LeaderboardPayouts.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/PendingFightTransactions.h"
#include "ui/core/store/RootReducers.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/core/store/testing/TestState.h"
#include "zek/services/brokerage/common/brokerage.pb.h"

namespace ui {
namespace {

using Names = std::vector<std::string>;

class StoreTest : public testing::Test {
protected:
    // The manager is a singleton, so without this the state left by one test could reach the next.
    ~StoreTest() override { GameUIManager::Destroy(); }

    template <class T>
    void Dispatch(T action) {
        _store.Dispatch(std::move(action));
    }
    const RootState& State() {
        // Keeps the snapshot in a member so that the returned reference outlives this call. The
        // next call replaces the snapshot, so don't hold a reference across two calls.
        _state = _store.State();
        return *_state;
    }

    // Refers to the manager's own store and must not be used once the manager is destroyed.
    platform::ReduxStore<RootState>& _store = GameUIManager::Instance().Store;

private:
    platform::StatePtr<RootState> _state;
};

TEST_F(StoreTest, HidesPartsOfTheHud) {
    Dispatch(SetHudVisibility(false));
    // Hiding single elements is expected to switch the HUD as a whole back on. The empty name and
    // the second "A" are dropped, which leaves A and B.
    Dispatch(SetHudElementVisibility(false, {"A", "", "B", "A"}));
    EXPECT_TRUE(State().HudVisibility);
    EXPECT_EQ(State().HiddenHudElements, Names({"A", "B"}));
    Dispatch(SetHudElementVisibility(true, {"A"}));
    EXPECT_EQ(State().HiddenHudElements, Names({"B"}));
    // An empty list names no element and changes nothing, whereas nullopt below stands for all
    // elements and clears the list.
    Dispatch(SetHudElementVisibility(false, {}));
    EXPECT_EQ(State().HiddenHudElements, Names({"B"}));
    Dispatch(SetHudElementVisibility(true, std::nullopt));
    EXPECT_EQ(State().HiddenHudElements, Names());

    Dispatch(SetHudElementVisibility(false, {"X", "Y"}));
    // X moves from the hidden list to the visible one, while Y stays hidden.
    Dispatch(SetHudInvisibleExcept({"X"}));
    EXPECT_EQ(State().HiddenHudElements, Names({"Y"}));
    EXPECT_EQ(State().VisibleHudElements, Names({"X"}));
    Dispatch(SetHudVisibility(true));
    EXPECT_EQ(State().HiddenHudElements, Names());
    EXPECT_EQ(State().VisibleHudElements, Names());
}

TEST_F(StoreTest, CollectsTheDataOfEachFighter) {
    int maps = 0;
    // Counts how often the selector emits. Delivery on the current thread lets the count be read
    // right after a dispatch.
    const auto subscription =
        _store.Select(RootSelectors::SelectInWorldMap, {.OnCurrentThread = true}).Subscribe([&] {
            ++maps;
        });
    Dispatch(SetEntityHealth(5, 80));
    Dispatch(SetEntityPresentables(6, "Ada", "red"));
    Dispatch(SetEntityMaxHealth(5, 100));
    // Entity 6 was added last and comes first. The later change to entity 5 updates its entry
    // without adding another.
    EXPECT_EQ(State().InWorld.Ids(), std::vector<uint32_t>({6, 5}));
    const auto five = State().InWorld.Find(5);
    EXPECT_EQ(five->EntityHealth, 80);
    EXPECT_EQ(five->MaxHealth, 100);
    Dispatch(SetCountry("CH"));
    // One call on subscribing and one for each of the three entity changes make 4. The country is
    // not part of the selected data, so it adds none.
    EXPECT_EQ(maps, 4);
    Dispatch(ClearDataFromSim());
    EXPECT_TRUE(State().InWorld.Ids().empty());
}

TEST_F(StoreTest, RemembersTheHeroesOfEachCategoryOfMissions) {
    Dispatch(SetSelectedCharacterIds("Missions", {"a"}));
    // Categories ignore case, so this replaces "a" with "b" instead of adding a category.
    Dispatch(SetSelectedCharacterIds("missions", {"b"}));
    // A blank category counts as "uncategorized", which is why both "" and "uncategorized" find
    // "c" below. A category that was never set gives an empty list.
    Dispatch(SetSelectedCharacterIds(" ", {"c"}));
    const std::pair<const char*, Names> cases[] = {
        {"MISSIONS", {"b"}}, {"", {"c"}}, {"uncategorized", {"c"}}, {"trials", {}}};
    for (const auto& [category, ids] : cases) {
        EXPECT_EQ(RootSelectors::SelectSelectedCharacterIDsByCategory.Apply(State(), category), ids)
            << category;
    }
}

TEST_F(StoreTest, ClearsThePlayersDataAtLogout) {
    using platform::Parse;
    const auto setLevel = [&](const char* level) {
        using Level = SetPlayerDataFromPlayerLevel::PlayerLevelInfo;
        Dispatch(SetPlayerDataFromPlayerLevel(std::make_shared<const Level>(Parse<Level>(level))));
    };
    pursuits::TrovPlayerProfile profile;
    profile.Name = "Ann";
    profile.SetFrame("gold");
    Dispatch(SetPlayerProfile(profile));
    setLevel("level: 3 x_p: 250 level_start_x_p: 200 level_end_x_p: 300");
    // XP counts from the start of the level: 250 - 200 = 50 gained out of 300 - 200 = 100. The
    // name and frame from the profile survive the level update.
    const PlayerData expected{.Level = 3, .Name = "Ann", .Frame = "gold", .XP = 50, .MaxXP = 100};
    EXPECT_EQ(State().LocalPlayerData, expected);
    // The span of this level exceeds 32 bits and is clamped rather than wrapped. The last seen
    // level becomes the one held before this update, 3.
    setLevel("level: 4 level_end_x_p: 9000000000000");
    EXPECT_EQ(State().LocalPlayerData.MaxXP, INT32_MAX);
    EXPECT_EQ(State().LastSeenLevel, 3);
    // A null level means logout, and it resets the name and frame from the profile too.
    Dispatch(SetPlayerDataFromPlayerLevel(nullptr));
    EXPECT_EQ(State().LocalPlayerData, PlayerData());
    EXPECT_EQ(State().LastSeenLevel, std::nullopt);
}

TEST_F(StoreTest, ShowsTheMilestonesOfEachLeaderboardInTheirOrder) {
    for (const auto& [board, threshold] :
         {std::pair("a", 1), std::pair("b", 2), std::pair("a", 3)}) {
        Dispatch(EnqueueMilestoneReward(std::make_shared<const pursuits::MilestoneReached>(
            pursuits::MilestoneReached{board, threshold, nullptr})));
    }
    // Removes just the oldest milestone of board "a", threshold 1, and leaves 2 and 3 in their
    // order. Board "c" has none, so the next call changes nothing.
    Dispatch(DequeueMilestoneReward("a"));
    Dispatch(DequeueMilestoneReward("c"));
    ASSERT_EQ(State().PendingMilestoneRewards.size(), 2);
    EXPECT_EQ(State().PendingMilestoneRewards[0]->ScoreThreshold, 2);
}

std::shared_ptr<const economy::ExchangeResult> MakeTransaction() {
    economy::ExchangeResult::Message message;
    // One ledger entry is enough for the transaction to count as non-empty.
    message.add_ledger()->set_i_d("gold");
    return std::make_shared<const economy::ExchangeResult>(message);
}

TEST_F(StoreTest, PresentsEachRewardOfAFightOnceAndInOrder) {
    std::string presented;
    const auto note = [&](const PendingFightTransaction& pending) {
        presented += pending.FightType;
    };
    PendingFightTransactions::Enqueue("clear", "a", MakeTransaction());
    PendingFightTransactions::Enqueue("clear", "b", MakeTransaction());
    PendingFightTransactions::Enqueue("other", "c", MakeTransaction());
    // This one, the null transaction and the one without a ledger must not reach the consumers of
    // "clear".
    PendingFightTransactions::Enqueue("", "d", MakeTransaction());
    PendingFightTransactions::Enqueue("clear", "e", nullptr);
    PendingFightTransactions::Enqueue(
        "clear", "f",
        std::make_shared<const economy::ExchangeResult>(economy::ExchangeResult::Message()));
    // Two consumers share one key, yet each reward must be presented once in total: "ab", not
    // "aabb".
    auto first = PendingFightTransactions::Consume("clear", note);
    const auto second = PendingFightTransactions::Consume("clear", note);
    base::MainThread::Pump();
    EXPECT_EQ(presented, "ab");
    // The consumers stay registered, so a reward that is enqueued later reaches them as well.
    PendingFightTransactions::Enqueue("clear", "g", MakeTransaction());
    base::MainThread::Pump();
    EXPECT_EQ(presented, "abg");

    // The consumers have already taken everything under "clear", but "c" still waits under its own
    // key.
    EXPECT_EQ(PendingFightTransactions::TryTake("clear"), nullptr);
    const auto other = PendingFightTransactions::TryTake("other");
    ASSERT_NE(other, nullptr);
    const auto before = _store.State();
    // Taking the same transaction again fails and must leave the store with the very state it had.
    EXPECT_FALSE(PendingFightTransactions::TryTake(*other));
    EXPECT_EQ(_store.State(), before);
}

struct Wave : IUIMessage {
    explicit Wave(int times) : Times(times) {}
    int Times;
};

TEST_F(StoreTest, PassesMessagesWithTheirCallbacks) {
    std::string log;
    const auto commands = GameUIManager::OnUIMessage().Subscribe([](const UICommand& command) {
        // The message is dereferenced only when a callback is set, which matters for the default
        // command sent at the end of the test.
        if (command.OnComplete) command.OnComplete(*command.Message);
        if (command.OnError) command.OnError(*command.Message, nullptr);
    });
    const auto waves = GameUIManager::OnUIMessage<Wave>().Subscribe(
        [&](const Wave& wave) { log += "wave" + std::to_string(wave.Times); });
    GameUIManager::SendUIMessage(Wave(1));
    GameUIManager::SendUIMessage(
        Wave(2), [&](const Wave& wave) { log += " done" + std::to_string(wave.Times); },
        [&](const Wave& wave, const std::exception_ptr&) {
            log += " failed" + std::to_string(wave.Times) + " ";
        });
    // A command without a message must not reach the subscriber for Wave, so the log gains
    // nothing.
    GameUIManager::SendUIMessage(UICommand());
    // The callbacks of the second message run before its "wave2" because the command subscriber
    // was registered first.
    EXPECT_EQ(log, "wave1 done2 failed2 wave2");
}

TEST(TestState, DistinguishesAMissingValueFromADefaultOne) {
    platform::ReduxStore<TestState> store(TestReducers::CreateReducers());
    std::string log;
    const auto longs = store.Select(TestSelectors::SelectTestLong, {.OnCurrentThread = true})
                           .Subscribe([&](const std::optional<int64_t>& value) {
                               log += value ? std::to_string(*value) + " " : "none ";
                           });
    store.Dispatch(SetTestLong(0));
    // Changes the state but not the selected value, so the subscriber isn't called.
    store.Dispatch(SetTestFloat(1));
    // Without an argument the action carries nullopt, which must be told apart from the 0 before
    // it.
    store.Dispatch(SetTestLong());
    EXPECT_EQ(log, "none 0 none ");
}

}  // namespace
}  // namespace ui
