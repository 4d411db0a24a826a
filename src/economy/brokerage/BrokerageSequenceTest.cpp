/*
 * Tests how lines are grouped, how steps are made from the groups, and how a sequence plays, grows
 * and restarts. Exchanges are written as protobuf text, and results are flattened into short
 * strings, so that one comparison covers both content and order. Player does this for the
 * callbacks: "1x" is the step with line x at index 1, and "end." is the completed transaction.
 */
#include "economy/brokerage/BrokerageSequence.h"

#include <google/protobuf/text_format.h>
#include <gtest/gtest.h>

#include "zek/services/brokerage/common/brokerage.pb.h"

namespace economy {
namespace {

ExchangeResultPtr Parse(const std::string& text) {
    ExchangeResult::Message message;
    EXPECT_TRUE(google::protobuf::TextFormat::ParseFromString(text, &message)) << text;
    return std::make_shared<const ExchangeResult>(message);
}

/// Returns a step with a single line that has the given id.
BrokerageStepPtr Step(const std::string& id) {
    const auto line = std::make_shared<LedgerResult::Message>();
    line->set_i_d(id);
    return std::make_shared<const BrokerageTransactionList>(
        std::vector{std::make_shared<const LedgerResult>(line)});
}

std::string Ids(const BrokerageList& list) {
    std::string ids;
    for (const auto& entry : list.BrokerageEntries()) ids += entry->ID();
    return ids;
}

/// Starts a sequence and records its callbacks in `Seen`.
class Player {
public:
    // The callbacks capture this object, so it must stay alive for as long as the sequence can
    // still call them.
    explicit Player(BrokerageSequence& sequence) : _sequence(sequence) {}

    void Start(std::function<void()> atEnd = [] {}) {
        _sequence.Start(
            [this](int index, const BrokerageStepPtr& step) {
                Seen += std::to_string(index) + Ids(*step) + " ";
            },
            [this, atEnd = std::move(atEnd)](const ExchangeResultPtr& transaction) {
                Seen += transaction->TransactionID() + ". ";
                atEnd();
            });
    }

    std::string Seen;

private:
    BrokerageSequence& _sequence;
};

TEST(BrokerageSequence, GroupsLinesByOperationAndOptionallyByLayerAndParents) {
    const std::string lines = R"(
        ledger { i_d: "a" op: OP_GIVE }
        ledger { i_d: "b" op: OP_GIVE layer: 2 parents: "p" parents: "missing" }
        ledger { i_d: "c" op: OP_TAKE }
        ledger { i_d: "d" op: OP_GIVE no_presentation: true }
        ledger { i_d: "e" op: OP_GIVE layer: 2 parents: "p" parents: "missing" }
        ledger { i_d: "f" op: OP_GIVE layer: 2 parents: "p" }
        ledger { i_d: "g" op: 7 }
        ledger { i_d: "h" op: OP_GIVE parents: "ignored" } )";
    // Line d is left out because it isn't to be presented. Layers and parents play no part, so all
    // other given lines share one group.
    const std::string flat = "Give-flatten:abefh Take-flatten:c Unknown-flatten:g ";
    // Groups follow their first lines, which puts the taken c between two groups of given lines.
    // Line f has other parents than b and e and so stands alone, while h is in layer 0, where
    // parents don't count and it joins a. The operation 7 of g has no name.
    const std::string layered = "Give-0:ah Give-2@p,missing:be Take-0:c Give-2@p:f Unknown-0:g ";
    // A grouping that the code doesn't know, such as "other", is treated as layered.
    const std::pair<const char*, const std::string&> cases[] = {
        {"", flat}, {"aggregate", flat}, {"layered", layered}, {"other", layered}};
    for (const auto& [grouping, expected] : cases) {
        std::string groups;
        const auto cue = "presentation_cue { grouping: \"" + std::string(grouping) + "\" }";
        for (const auto& group : GroupForPresentation(*Parse(lines + cue))) {
            groups += group.Key + ":" + Ids(BrokerageTransactionList(group.Entries)) + " ";
        }
        EXPECT_EQ(groups, expected) << grouping;
    }
}

TEST(BrokerageSequence, CreatesItsStepsWithTheFactoryForEachGroup) {
    struct Factory : IBrokerageSequenceStepFactory {
        base::Task<std::vector<BrokerageStepPtr>> CreateStepsFromGroup(
            int index, BrokerageGroup group) override {
            // This group has index 1 but yields no step. The expected steps below therefore go
            // from 0 to 2, which shows that the index counts groups.
            if (group.Key == "Check-flatten") co_return {};
            co_return {Step(group.Key), Step(std::to_string(index))};
        }
    };
    const auto result = Parse(R"(transaction_i_d: "end"
        ledger { op: OP_GIVE } ledger { op: OP_CHECK } ledger { op: OP_TAKE })");
    const auto sequence = BrokerageSequence::CreateBrokerageSequence(
                              result, std::make_shared<Factory>(), {Step("title")})
                              .Get();
    std::string steps;
    for (const auto& step : sequence->Steps()) steps += Ids(*step) + " ";
    EXPECT_EQ(steps, "title Give-flatten 0 Take-flatten 2 ");
    EXPECT_EQ(BrokerageSequence::CreateBrokerageSequence(nullptr).Get(), nullptr);
}

TEST(BrokerageSequence, PlaysInsertedStepsBeforeTheRemainingOnes) {
    BrokerageSequence sequence(Parse("transaction_i_d: \"end\""), {Step("a"), Step("b")});
    Player player(sequence);
    // Nothing has been started, so this step must be dropped, not merely delayed. Otherwise it
    // would turn up in the record below.
    sequence.StepComplete({Step("too early")});
    player.Start();
    sequence.StepComplete({Step("x"), Step("y")});
    sequence.AddStepsToEnd({Step("z")});
    // The first three calls play y, b and z, the fourth completes the sequence, and the last two
    // must do nothing.
    for (int i = 0; i < 6; ++i) sequence.StepComplete();
    EXPECT_EQ(player.Seen, "0a 1x 2y 3b 4z end. ");
}

TEST(BrokerageSequence, CanRestartFromItsCompletionCallback) {
    BrokerageSequence sequence(Parse("transaction_i_d: \"end\""), {Step("a")});
    Player player(sequence);
    // The inner Start replaces the callbacks while the completion callback is still running. It
    // passes no action of its own, so the second run ends without a third.
    player.Start([&] { player.Start(); });
    sequence.StepComplete();
    EXPECT_EQ(player.Seen, "0a end. 0a ");
    sequence.StepComplete();
    EXPECT_EQ(player.Seen, "0a end. 0a end. ");
}

}  // namespace
}  // namespace economy
