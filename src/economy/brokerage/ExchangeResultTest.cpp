#include "economy/brokerage/ExchangeResult.h"

#include <google/protobuf/text_format.h>
#include <gtest/gtest.h>

#include "zek/services/brokerage/common/brokerage.pb.h"

namespace economy {
namespace {

using namespace zek::services::brokerage::common;

economy::ExchangeResult Parse(const std::string& text) {
    economy::ExchangeResult::Message message;
    EXPECT_TRUE(google::protobuf::TextFormat::ParseFromString(text, &message)) << text;
    return economy::ExchangeResult(message);
}

std::string Ids(const std::vector<LedgerResultPtr>& lines) {
    std::string ids;
    for (const auto& line : lines) ids += line->ID();
    return ids;
}

TEST(ExchangeResult, KeepsTheLinesOfOneOperation) {
    const auto result = Parse(R"(transaction_i_d: "t" presentation_cue { grouping: "layered" }
        ledger { i_d: "a" op: OP_GIVE q: 2.5 extra { fields {
            key: "x" value { string_value: "5" } } } }
        ledger { i_d: "b" op: OP_TAKE }
        ledger { i_d: "c" op: 7 }
        ledger { i_d: "d" op: OP_GIVE })");
    const auto gives = result.Gives();
    EXPECT_EQ(Ids(gives->TransactionEntries()), "ad");
    EXPECT_EQ(Ids(result.Takes()->TransactionEntries()), "b");
    EXPECT_EQ(gives->TransactionID() + gives->Grouping(), "tlayered");
    EXPECT_EQ(gives->BrokerageEntries()[0], result.BrokerageEntries()[0]);
    EXPECT_EQ(gives->BrokerageEntries()[0]->Quantity(), "2.5");
    EXPECT_EQ(gives->BrokerageEntries()[0]->GetExtraAsString("x"), "5");
}

TEST(ExchangeResult, FindsWhatFollowsFromALineOnce) {
    const auto result = Parse(R"(
        ledger { i_d: "A" op: OP_GIVE exchange_entry_i_d: "1" parents: "4" }
        ledger { i_d: "B" op: OP_GIVE exchange_entry_i_d: "2" parents: "1" }
        ledger { i_d: "C" op: OP_GIVE exchange_entry_i_d: "3" parents: "1" parents: "1" }
        ledger { i_d: "D" op: OP_GIVE exchange_entry_i_d: "4" parents: "2" parents: "3" }
        ledger { i_d: "E" op: OP_GIVE exchange_entry_i_d: "5" parents: "1" }
        ledger { i_d: "F" op: OP_TAKE exchange_entry_i_d: "6" parents: "1" }
        ledger { i_d: "G" op: OP_GIVE exchange_entry_i_d: "7" parents: "missing" })");
    const auto children = BuildChildrenByParentMap(result, OP_GIVE);
    EXPECT_EQ(Ids(children.at("1")), "BCCE");
    EXPECT_EQ(Ids(CollectDescendantLedgers(children, *result.TransactionEntries()[0])), "BCED");
    EXPECT_EQ(Ids(CollectDescendantLedgers(children, *result.TransactionEntries()[6])), "");
}

}  // namespace
}  // namespace economy
