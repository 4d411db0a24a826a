/*
 * Follows one row through time with a fake purse: which balances it shows, which refill it counts
 * down to and when it asks again. The steps build on each other, since the clock moves forward and
 * later expectations rest on balances changed before, so their order matters. The lambda `shown`
 * turns the row into one string, with a "!" after a balance that falls short.
 */
#include "ui/widgets/items/CostsRow.h"

#include <gtest/gtest.h>

#include "economy/brokerage/BrokeragePresentationManager.h"
#include "economy/brokerage/SimpleBrokerage.h"
#include "platform/testing/TestClient.h"
#include "toolkit/controls/Label.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/InterfaceTesting.h"

namespace ui {
namespace {

using namespace std::chrono_literals;
using economy::SimpleBrokerageEntry;

/// The player's balances by id. The client has no presentation for "hidden".
struct Purse : economy::IBrokeragePresentationProvider, economy::IBrokerageEntryTakeVerifier {
    std::map<std::string, economy::SimpleBrokerageBalance> Balances;
    // Completed at first, so entries come without delay. The test swaps in an open task to hold
    // them back.
    base::Task<> Loaded = base::Task<>::FromResult();

    base::Task<std::optional<economy::PresentationEntries>> TryGetPresentationEntry(
        economy::BrokerageEntryPtr entry, double quantity) override {
        co_await Loaded;
        if (entry->ID() == "hidden") co_return std::nullopt;
        co_return economy::PresentationEntries{
            std::make_shared<economy::StandardPresentationEntry>(entry, entry->ID(), quantity)};
    }
    std::optional<economy::SimpleBrokerageBalance> GetBalance(
        const economy::IBrokerageEntry& entry) override {
        return Balances[entry.ID()];
    }
    Answer CanTake(const economy::IBrokerageEntry& entry) override {
        // The index operator adds an empty balance for an id that isn't in the map yet.
        const auto& [balance, growth] = Balances[entry.ID()];
        return {balance >= entry.Q(), economy::SimpleBrokerageTakeBalance(entry, balance, growth)};
    }
};

TEST(CostsRow, ShowsTheNextRefillOfAMissingResourceAndRefreshes) {
    TestInterface test;
    platform::TestClient client{{platform::CreateManager<economy::BrokerageManager>,
                                 platform::CreateManager<economy::BrokeragePresentationManager>}};
    GameUIManager::Instance().Store.Dispatch(SetZEKRoot(client.Root));
    Purse purse;
    client.Get<economy::BrokeragePresentationManager>().RegisterBrokeragePresentationProvider(
        "rss", purse);
    auto& brokerage = client.Get<economy::BrokerageManager>();
    brokerage.RegisterVerifier(purse, {"rss"});

    const auto growsIn = [&](base::Ticks time) {
        return economy::BrokerageGrowth{client.Server.Now() + time, 1};
    };
    // The refills in 1 and 2 minutes must not win: "hidden" isn't shown, and "enough" has 9 where
    // 5 are needed. Of the others, "soon" with 5 minutes comes before "slow" with 20.
    purse.Balances = {{"hidden", {9, growsIn(1min)}},
                      {"slow", {1, growsIn(20min)}},
                      {"soon", {4, growsIn(5min)}},
                      {"enough", {9, growsIn(2min)}}};
    std::vector<economy::BrokerageEntryPtr> entries;
    // Since "hidden" comes first, the shown items 0 to 2 belong to the balances 1 to 3. Looking
    // balances up by item would give 9, 1 and 4 instead of 1, 4 and 9.
    for (const char* const id : {"hidden", "slow", "soon", "enough"}) {
        entries.push_back(std::make_shared<const SimpleBrokerageEntry>("rss", id, 5));
    }
    const auto costs = std::make_shared<const economy::BrokerageList>(std::move(entries));

    const auto instance = test.Interface.Documents().Layout("CostsRow")->Instantiate();
    test.Interface.PanelOf({}).Root().Add(instance);
    auto& row = *instance->Q<CostsRow>();
    const auto shown = [&] {
        test.RunSeconds(0.1f);
        std::string text;
        for (auto* const owned : row.All<toolkit::Label>("cost-owned")) {
            text += owned->Text() + (owned->HasClass("cost-owned-sufficient") ? ", " : "!, ");
        }
        const bool refills =
            row.Q("timer-container")->ResolvedStyle().Display == toolkit::Display::Flex;
        return text + (refills ? row.Q<toolkit::Label>("timer-time")->Text() : "no refill");
    };
    row.SetData(costs, brokerage.CanTake(costs, false).Get().Balances);
    EXPECT_EQ(shown(), "Owned: 1!, Owned: 4!, Owned: 9, 5M");

    const base::TaskCompletionSource<> loading;
    purse.Loaded = loading.Task();
    // Both calls wait for the same task. If the first answer were still used, the costs would be
    // listed twice.
    for (int i = 0; i < 2; ++i) row.SetData(costs, brokerage.CanTake(costs, false).Get().Balances);
    loading.SetResult();
    EXPECT_EQ(shown(), "Owned: 1!, Owned: 4!, Owned: 9, 5M") << "the data was set twice in a row";

    // Attaching again runs `OnAttach`, which starts a new countdown to the stored refill time.
    instance->RemoveFromHierarchy();
    test.Interface.PanelOf({}).Root().Add(instance);
    EXPECT_EQ(shown(), "Owned: 1!, Owned: 4!, Owned: 9, 5M") << "after reattaching";

    // After five minutes "soon" is covered, and "slow", due at minute 20, has 15 minutes left. The
    // 1.1 seconds leave room for the one-second wait before the row asks again.
    purse.Balances["soon"] = {5, growsIn(10min)};
    client.Clock.Advance(5min);
    test.RunSeconds(1.1f);
    EXPECT_EQ(shown(), "Owned: 1!, Owned: 5, Owned: 9, 15M");

    instance->RemoveFromHierarchy();
    purse.Balances["slow"] = {5, growsIn(35min)};
    // The clock now stands at minute 21, past the refill of "slow" at minute 20. So the countdown
    // ends once the row is attached, and the new balances leave nothing to wait for.
    client.Clock.Advance(16min);
    test.Interface.PanelOf({}).Root().Add(instance);
    test.RunSeconds(1.1f);
    EXPECT_EQ(shown(), "Owned: 5, Owned: 5, Owned: 9, no refill")
        << "the resource was refilled while the row was detached";
    // The singleton was given the root of this test's client, so it is destroyed before the client
    // goes out of scope.
    GameUIManager::Destroy();
}

}  // namespace
}  // namespace ui
