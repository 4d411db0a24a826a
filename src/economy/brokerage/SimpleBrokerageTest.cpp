/*
 * Checks how entries are merged by type and id, and how an entry is copied. `Text` writes each
 * entry as "type/id quantity,", so one comparison covers order, grouping and sums.
 */
#include "economy/brokerage/SimpleBrokerage.h"

#include <gtest/gtest.h>

#include "zek/assets/brokerage/common/brokerage.pb.h"
#include "zek/assets/brokerage/common/presentables/presentables.pb.h"

namespace economy {
namespace {

BrokerageEntryPtr Entry(const std::string& type, const std::string& id, double q) {
    return std::make_shared<const SimpleBrokerageEntry>(type, id, q);
}

std::string Text(const BrokerageList& list) {
    std::string text;
    for (const auto& entry : list.BrokerageEntries()) {
        text += entry->Type() + "/" + entry->ID() + " " + entry->Quantity() + ",";
    }
    return text;
}

TEST(SimpleBrokerageList, MergesEntriesOfTheSameKind) {
    const auto sword = Entry("itm", "a", 2);
    SimpleBrokerageList list({sword, Entry("rss", "a", 5), Entry("itm", "a", 3)});
    EXPECT_EQ(Text(list), "itm/a 5,rss/a 5,");
    // The sum of 5 sits in a new entry; the one passed in still has 2.
    EXPECT_EQ(sword->Q(), 2);

    list.AddWithoutAggregation(sword);
    list.AddWithoutAggregation(nullptr);
    list.AddEntries({Entry("itm", "a", 1)});
    // The 1 goes to the first itm/a, 5 + 1 = 6, and the separately added 2 stays apart.
    EXPECT_EQ(Text(list), "itm/a 6,rss/a 5,itm/a 2,");

    const auto other = std::make_shared<const BrokerageList>(std::vector{Entry("rss", "a", -1)});
    // Merging joins the two itm/a entries, 6 + 2 = 8, and a negative quantity lowers the sum, 5 -
    // 1 = 4.
    EXPECT_EQ(Text(*MergeBrokerageLists({std::make_shared<SimpleBrokerageList>(list), other})),
              "itm/a 8,rss/a 4,");
    EXPECT_EQ(Text(BrokerageList(DedupBrokerageEntries({sword, Entry("itm", "b", 1), sword}))),
              "itm/a 4,itm/b 1,");
}

TEST(SimpleBrokerageEntry, ACopyKeepsItsSourcesPresentablesAndAddsItsOwn) {
    using namespace zek::assets::brokerage::common::presentables;
    const auto source = std::make_shared<SimpleBrokerageEntry>("itm", "a", 1);
    source->AddPresentables(BrokerageHighlightPresentable());
    // The reference to the base type selects the constructor that takes an `IBrokerageEntry`, not
    // the class's own copy constructor.
    const IBrokerageEntry& original = *source;
    SimpleBrokerageEntry copy(original);
    copy.AddPresentables(BrokerageClaimedPresentable());
    EXPECT_TRUE(copy.TryGetPresentable<BrokerageHighlightPresentable>());
    EXPECT_FALSE(source->TryGetPresentable<BrokerageClaimedPresentable>());
}

}  // namespace
}  // namespace economy
