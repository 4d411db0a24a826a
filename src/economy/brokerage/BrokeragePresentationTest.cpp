/*
 * Tests conversion, merging and aggregation with a small fake provider. `Items` plays the part of
 * a feature: special ids make it fail, decline, hide or wait. The fixture registers it for the
 * type "itm", and `Text` turns results into strings with index, icon and quantity, so that one
 * comparison checks order, merging and amounts. Where results arrive by callback or from an
 * aggregation, the tests call `Pump` before they compare.
 */
#include <google/protobuf/text_format.h>
#include <gtest/gtest.h>

#include "base/Exception.h"
#include "base/MainThread.h"
#include "base/Operators.h"
#include "economy/brokerage/BrokerageManager.h"
#include "economy/brokerage/BrokeragePresentationAggregation.h"
#include "economy/brokerage/BrokeragePresentationManager.h"
#include "economy/brokerage/BrokerageSequence.h"
#include "economy/brokerage/SimpleBrokerage.h"
#include "platform/assets/Curves.h"
#include "platform/services/WorkflowsManager.h"
#include "platform/testing/TestClient.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"
#include "zek/assets/brokerage/common/presentables/presentables.pb.h"
#include "zek/assets/curves/common/curves.pb.h"
#include "zek/assets/temporal/common/workflow.pb.h"
#include "zek/services/brokerage/common/brokerage.pb.h"

namespace economy {
namespace {

using platform::CreateManager;

BrokerageEntryPtr Entry(const std::string& type, const std::string& id, double q) {
    return std::make_shared<const SimpleBrokerageEntry>(type, id, q);
}

BrokerageListPtr List(std::vector<BrokerageEntryPtr> entries) {
    return std::make_shared<const BrokerageList>(std::move(entries));
}

// Writes "none" for nullopt but nothing for an empty list, so that the tests can tell them apart.
// An entry looks like "3:s*2 ": index 3, icon "s", quantity 2.
std::string Text(const std::optional<PresentationEntries>& entries) {
    if (!entries) return "none";
    std::string text;
    for (const auto& entry : *entries) {
        text += std::to_string(entry->IndexInBrokerageList) + ":" + entry->Icon + "*" +
                std::to_string(entry->Quantity) + " ";
    }
    return text;
}

/// Presents an item as an icon named after the first letter of its id. Throws for "bad", returns
/// nullopt for "none", hides "hidden", and waits for `Gate` to present "slow".
class Items : public IBrokeragePresentationProvider, public IBrokerageParameterProvider {
public:
    base::Task<std::optional<PresentationEntries>> TryGetPresentationEntry(
        BrokerageEntryPtr entry, double quantity) override {
        const std::string id = entry->ID();
        // Thrown inside a coroutine, so the error is kept in the task and appears where that is
        // awaited.
        if (id == "bad") throw base::InvalidOperationError("no such item");
        if (id == "none") co_return std::nullopt;
        if (id == "slow") co_await Gate.Task();
        // An empty icon alone doesn't hide an entry; its quantity must be 0 as well.
        const std::string icon = id == "hidden" ? "" : id.substr(0, 1);
        co_return PresentationEntries{
            std::make_shared<StandardPresentationEntry>(entry, icon, quantity)};
    }

    std::optional<double> TryGetQuantity(const IBrokerageEntry& entry,
                                         const BrokerageContext& context,
                                         const std::string&) override {
        const auto level = context.find("level");
        if (level == context.end()) return std::nullopt;
        return Calculate(*entry.QCurve(), std::stof(level->second));
    }

    base::TaskCompletionSource<> Gate;
};

class BrokeragePresentationTest : public testing::Test {
protected:
    BrokeragePresentationTest() { manager.RegisterBrokeragePresentationProvider("itm", items); }

    platform::TestClient client{{CreateManager<BrokerageManager>,
                                 CreateManager<BrokeragePresentationManager>,
                                 CreateManager<platform::WorkflowsManager>}};
    BrokeragePresentationManager& manager = client.Get<BrokeragePresentationManager>();
    Items items;
};

TEST_F(BrokeragePresentationTest, OmitsEntriesThatFailOrHaveNoPresentation) {
    const auto list =
        List({Entry("itm", "bad", 1), Entry("itm", "none", 1), Entry("itm", "hidden", 0),
              Entry("itm", "sword", 2.9), Entry("itm", "axe", -2.9), Entry("itm", "gold", 1e12)});
    // The first three are dropped but still count, so the sword has index 3. Fractions are cut
    // towards zero, 2.9 to 2 and -2.9 to -2, and 1e12 is limited to the largest int32.
    EXPECT_EQ(Text(manager.ConvertToPresentation(list).Get()), "3:s*2 4:a*-2 5:g*2147483647 ");
    // 2.9 * 2 is 5.8, so the 5 shows that the multiplier applies before truncation.
    EXPECT_EQ(Text(manager.ConvertToPresentation(list, {}, 2).Get()),
              "3:s*5 4:a*-5 5:g*2147483647 ");
    EXPECT_EQ(Text(manager.ConvertToPresentation(List({})).Get()), "none");

    const auto unknown = manager.ConvertToPresentation(Entry("new", "x", 3)).Get();
    EXPECT_EQ(unknown->at(0)->Title, "new-x");
    manager.UnregisterBrokeragePresentationProvider(items);
    // The type is still known but has no provider left, so there is no placeholder.
    EXPECT_EQ(Text(manager.ConvertToPresentation(list->BrokerageEntries()[3]).Get()), "none");
}

TEST_F(BrokeragePresentationTest, CallsBackUnlessTheConversionFails) {
    std::string seen;
    for (const char* id : {"sword", "bad", "none"}) {
        manager.ConvertToPresentationCallback(
            Entry("itm", id, 1), [&](const auto& entries) { seen += Text(entries) + "| "; });
    }
    base::MainThread::Pump();
    // "bad" leaves no trace because its callback isn't called, while "none" is a valid result. The
    // index is -1, since only the conversion of a list sets it.
    EXPECT_EQ(seen, "-1:s*1 | none| ");

    const auto observe = [&](const char* id) {
        return base::FirstAsync(manager.ConvertToPresentationObservable(Entry("itm", id, 1)));
    };
    EXPECT_EQ(Text(observe("sword").Get()), "-1:s*1 ");
    // Unlike the callback, the stream passes the error on.
    EXPECT_THROW(observe("bad").Get(), base::InvalidOperationError);
}

TEST_F(BrokeragePresentationTest, UsesParameterProvidersIfThereIsAContext) {
    const auto message = std::make_shared<BrokerageEntryAsset::Message>();
    ASSERT_TRUE(google::protobuf::TextFormat::ParseFromString(
        R"(type: "itm" i_d: "x" quantity: "7" parameter_provider: "level"
           quantity_curve { segments { polynomial { d: 10 } } })",
        message.get()));
    const BrokerageEntryPtr entry = std::make_shared<BrokerageEntryAsset>(message);
    const auto quantity = [&](const std::optional<BrokerageContext>& context) {
        return manager.ConvertToPresentation(entry, context).Get()->at(0)->Quantity;
    };
    const BrokerageContext level{{"level", "3"}};
    // With a context but no provider yet, the result is 0 and not the fixed 7.
    EXPECT_EQ(quantity(level), 0);
    manager.RegisterParameterProvider("level", items);
    // `{}` makes an empty optional, that is, no context, so the curve isn't used.
    EXPECT_EQ(quantity({}), 7);
    EXPECT_EQ(quantity(level), 30);
    // This context exists but lacks "level": the provider is asked and returns nullopt, which
    // becomes 0.
    EXPECT_EQ(quantity(BrokerageContext()), 0);
}

TEST_F(BrokeragePresentationTest, SplitsALayeredExchangeIntoSteps) {
    ExchangeResult::Message message;
    ASSERT_TRUE(google::protobuf::TextFormat::ParseFromString(
        R"(presentation_cue { grouping: "layered" }
           ledger { type: "itm" i_d: "chest" op: OP_GIVE q: 1 exchange_entry_i_d: "1" }
           ledger { type: "itm" i_d: "key" op: OP_TAKE q: -1 exchange_entry_i_d: "2" }
           ledger { type: "itm" i_d: "sword" op: OP_GIVE q: 3 layer: 1 parents: "1" }
           ledger { type: "itm" i_d: "axe" op: OP_GIVE q: 1 layer: 1 parents: "1" }
           ledger { type: "itm" i_d: "spear" op: OP_GIVE q: 4 layer: 1 parents: "1" }
           ledger { type: "itm" i_d: "lost" op: OP_GIVE q: 1 layer: 1 parents: "9" })",
        &message));
    const auto sequence =
        BrokerageSequence::CreateBrokerageSequence(std::make_shared<const ExchangeResult>(message))
            .Get();
    std::string steps;
    for (const auto& step : sequence->Steps()) {
        steps += Text(manager.ConvertStepToPresentation(step).Get()) + "| ";
    }
    // The chest and the key each form a step. The three entries with parent "1" share one, in
    // which sword and spear merge to 3 + 4 = 7 because both have the icon "s". The parent "9"
    // doesn't occur, and "lost" gets a step of its own.
    EXPECT_EQ(steps, "-1:c*1 | -1:k*-1 | -1:s*7 -1:a*1 | -1:l*1 | ");
}

TEST_F(BrokeragePresentationTest, AggregatesListsAndDropsOutdatedResults) {
    BrokeragePresentationAggregation aggregation(manager);
    std::string seen;
    const auto subscription = aggregation.PresentationEntries().Subscribe(
        [&](const auto& entries) { seen += Text(entries) + "| "; });
    // Takes what has arrived since the last check and clears it, so each expectation covers only
    // new results.
    const auto expect = [&](const char* expected) {
        base::MainThread::Pump();
        EXPECT_EQ(std::exchange(seen, ""), expected);
    };

    const base::Subject<double> amount;
    const auto swords = aggregation.AddList(List({Entry("itm", "sword", 3)}));
    expect("none| -1:s*3 | ");
    aggregation.AddListWithID("more", List({Entry("itm", "spear", 1), Entry("itm", "axe", 1)}), {},
                              amount);
    // `amount` has no value yet, so nothing is converted and the old result stands.
    expect("");
    amount.OnNext(2);
    // Sword and spear share an icon: 3 * 1 + 1 * 2 = 5.
    expect("-1:s*5 -1:a*2 | ");

    // The conversion with "slow" ends after the one that follows it.
    aggregation.AddListWithID(swords, List({Entry("itm", "slow", 1)}), {});
    amount.OnNext(3);
    // Replaces the list while its conversion still waits at the gate. `Rebuild` cancels that one,
    // so no result with the multiplier 3 appears. The bow takes over the first position.
    aggregation.AddListWithID(swords, List({Entry("itm", "bow", 1)}), {});
    amount.OnNext(4);
    items.Gate.SetResult();
    expect("-1:b*1 -1:s*4 -1:a*4 | ");

    EXPECT_TRUE(aggregation.RemoveByID("more"));
    expect("-1:b*1 | ");
    EXPECT_EQ(aggregation.AddEntry(nullptr), "");
    // The swords took number 1 and the failed call above used up number 2.
    EXPECT_EQ(aggregation.AddEntry(Entry("itm", "axe", 1)), "entry-3");
    EXPECT_EQ(aggregation.AddEntries({Entry("itm", "axe", 2)}), "list-4");
    expect("-1:b*1 -1:a*1 | -1:b*1 -1:a*3 | ");
    for (const char* id : {"entry-3", "list-4"}) EXPECT_TRUE(aggregation.RemoveByID(id));
    expect("-1:b*1 -1:a*2 | -1:b*1 | ");
    EXPECT_TRUE(aggregation.RemoveByID(swords));
    EXPECT_FALSE(aggregation.RemoveByID(swords));
    // Without lists the result is an empty list, not nullopt. The failed second removal publishes
    // nothing.
    expect("| ");
}

TEST_F(BrokeragePresentationTest, PresentsWorkflowsByTheirTypes) {
    platform::WorkflowsManager::WorkflowType type;
    type.set_workflow_name("build");
    type.set_lookup("*");
    // The message is reused: this asset is stored before a name is set, the next one with it.
    client.Assets.Put("temporal", "hidden", type);
    type.set_lookup("house");
    type.mutable_presentable()->mutable_name_localized()->set_translated("House");
    client.Assets.Put("temporal", "build", type);
    client.LoadAssets();
    const auto shown = manager.ConvertToPresentation(Entry("workstart", "build.house", 2)).Get();
    ASSERT_TRUE(shown);
    EXPECT_EQ(shown->at(0)->Title + Text(shown), "House-1:icon-workflow*2 ");
    // No asset has the lookup "tower", and the one with "*" has no name to show.
    EXPECT_FALSE(manager.ConvertToPresentation(Entry("workstart", "build.tower", 2)).Get());
}

}  // namespace
}  // namespace economy
