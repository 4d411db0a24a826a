/*
 * Checks how exchange results are filtered, walked and split. Each test builds a result from
 * protobuf text and joins the ids of the entries it gets back into one string, so an expected
 * value such as "BCED" fixes the order and number of entries as well as their identity. Ledger
 * lines are linked by naming the exchange entry ids of their parents.
 */
#include "economy/brokerage/ExchangeResult.h"

#include <google/protobuf/text_format.h>
#include <gtest/gtest.h>

#include "platform/assets/Any.h"
#include "zek/assets/brokerage/common/presentables/presentables.pb.h"
#include "zek/assets/presentables/common/presentables.pb.h"
#include "zek/assets/proto2any/common/any.pb.h"
#include "zek/services/brokerage/common/brokerage.pb.h"

namespace economy {
namespace {

using namespace zek::services::brokerage::common;

// A text that doesn't parse marks the test as failed, but the test goes on with the message as it
// is.
economy::ExchangeResult::Message Parse(const std::string& text) {
    economy::ExchangeResult::Message message;
    EXPECT_TRUE(google::protobuf::TextFormat::ParseFromString(text, &message)) << text;
    return message;
}

std::string Ids(const BrokerageList& list) {
    std::string ids;
    for (const auto& entry : list.BrokerageEntries()) ids += entry->ID();
    return ids;
}

std::string Ids(const std::vector<LedgerResultPtr>& lines) {
    return Ids(BrokerageTransactionList(lines));
}

TEST(ExchangeResult, FiltersLinesByOperation) {
    const economy::ExchangeResult result(
        Parse(R"(transaction_i_d: "t" presentation_cue { grouping: "layered" }
        ledger { i_d: "a" op: OP_GIVE q: 2.5 extra { fields {
            key: "x" value { string_value: "5" } } } }
        ledger { i_d: "b" op: OP_TAKE }
        ledger { i_d: "c" op: 7 }
        ledger { i_d: "d" op: OP_GIVE })"));
    const auto gives = result.Gives();
    // Line "c" has operation 7 and turns up neither among the gives nor among the takes.
    EXPECT_EQ(Ids(gives->TransactionEntries()), "ad");
    EXPECT_EQ(Ids(result.Takes()->TransactionEntries()), "b");
    EXPECT_EQ(gives->TransactionID() + gives->Grouping(), "tlayered");
    // Both lists hold the same entry object, as filtering doesn't copy the lines.
    EXPECT_EQ(gives->BrokerageEntries()[0], result.BrokerageEntries()[0]);
    EXPECT_EQ(gives->BrokerageEntries()[0]->Quantity(), "2.5");
    EXPECT_EQ(gives->BrokerageEntries()[0]->GetExtraAsString("x"), "5");
}

TEST(ExchangeResult, ListsEachDescendantOfALineOnce) {
    const economy::ExchangeResult result(Parse(R"(
        ledger { i_d: "A" op: OP_GIVE exchange_entry_i_d: "1" parents: "4" }
        ledger { i_d: "B" op: OP_GIVE exchange_entry_i_d: "2" parents: "1" }
        ledger { i_d: "C" op: OP_GIVE exchange_entry_i_d: "3" parents: "1" parents: "1" }
        ledger { i_d: "D" op: OP_GIVE exchange_entry_i_d: "4" parents: "2" parents: "3" }
        ledger { i_d: "E" op: OP_GIVE exchange_entry_i_d: "5" parents: "1" }
        ledger { i_d: "F" op: OP_TAKE exchange_entry_i_d: "6" parents: "1" }
        ledger { i_d: "G" op: OP_GIVE exchange_entry_i_d: "7" parents: "missing" })"));
    const auto children = BuildChildrenByParentMap(result, OP_GIVE);
    // C names "1" twice and so is listed twice, while the take F is left out.
    EXPECT_EQ(Ids(children.at("1")), "BCCE");
    // From A, the direct children B, C and E come before D, which is reached through both B and C
    // but listed once. D is also the parent of A, and this loop must neither hang the walk nor put
    // A into the result.
    EXPECT_EQ(Ids(CollectDescendantLedgers(children, *result.TransactionEntries()[0])), "BCED");
    EXPECT_EQ(Ids(CollectDescendantLedgers(children, *result.TransactionEntries()[6])), "");
}

TEST(ExchangeResult, SeparatesFinalEntriesFromHiddenOnes) {
    economy::ExchangeResult::Message message = Parse(R"(
        ledger { i_d: "A" op: OP_GIVE exchange_entry_i_d: "1" }
        ledger { i_d: "B" op: OP_GIVE exchange_entry_i_d: "2" parents: "1" }
        ledger { i_d: "C" op: OP_TAKE exchange_entry_i_d: "3" parents: "2" }
        ledger { i_d: "D" op: OP_GIVE exchange_entry_i_d: "4" no_presentation: true })");
    const economy::ExchangeResult result(message);
    // A is not final because B names it as its parent. C, a take, doesn't count against B, and D
    // is held back by its no_presentation flag.
    EXPECT_EQ(Ids(*FlattenToFinalGives(result)), "B");
    EXPECT_EQ(Ids(*FlattenToFinalGives(result, true)), "BD");
    EXPECT_EQ(Ids(*FlattenToFinalEntries(result, OP_TAKE)), "C");

    // Without a match the first list is null, not empty.
    EXPECT_EQ(PartitionOnExtractName(result, "pull").first, nullptr);
    using zek::assets::brokerage::common::presentables::BrokerageExtractFromTransactionPresentable;
    BrokerageExtractFromTransactionPresentable mark;
    for (int i = 0; i < message.ledger_size(); ++i) {
        // Indices 0 and 2 get "pull", so A and C are extracted while B and D are the rest.
        mark.set_extract_name(i % 2 == 0 ? "pull" : "other");
        *message.mutable_ledger(i)->mutable_presentables()->add_sources()->mutable_data() =
            zek::assets::proto2any::common::Pack(mark);
    }
    const auto [extracted, rest] = PartitionOnExtractName(economy::ExchangeResult(message), "pull");
    EXPECT_EQ(Ids(*extracted) + " " + Ids(*rest), "AC BD");
}

}  // namespace
}  // namespace economy
