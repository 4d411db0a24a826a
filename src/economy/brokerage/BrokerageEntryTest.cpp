/*
 * Pins down how quantities are written and read, how extras are looked up, what multiplying an
 * entry keeps, and how lists map to JSON and back. Most tests loop over a table of inputs and
 * expected results, and several print the input on failure to identify the row. Writing and
 * reading JSON are tested apart, because a round trip loses data: the writer includes extras, but
 * the reader drops them.
 */
#include "economy/brokerage/BrokerageEntry.h"

#include <google/protobuf/text_format.h>
#include <gtest/gtest.h>

#include "base/Exception.h"
#include "platform/assets/Curves.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"
#include "zek/assets/brokerage/common/presentables/presentables.pb.h"
#include "zek/assets/curves/common/curves.pb.h"

namespace economy {
namespace {

// Builds a list from protobuf text. A parse error is reported but doesn't stop the test, as
// gtest's `ASSERT` macros can't be used in a function that returns a value.
BrokerageListPtr List(const std::string& text) {
    const auto message = std::make_shared<BrokerageListAsset::Message>();
    EXPECT_TRUE(google::protobuf::TextFormat::ParseFromString(text, message.get())) << text;
    return std::make_shared<const BrokerageListAsset>(message);
}

// The sum 0.1 + 0.2 is slightly more than 0.3 as a double, and 15 digits round that away.
// 9007199254740991 has 16 digits and keeps them all because it is a whole number below 2^53; 1e20
// lies above that limit and gets an exponent.
TEST(BrokerageEntry, FormatsQuantitiesExactlyWithADecimalPoint) {
    const std::pair<double, const char*> cases[] = {{2.5, "2.5"},
                                                    {-2.5, "-2.5"},
                                                    {-0.0, "0"},
                                                    {0.1 + 0.2, "0.3"},
                                                    {1.0 / 3, "0.333333333333333"},
                                                    {9007199254740991, "9007199254740991"},
                                                    {1e20, "1E+20"}};
    for (const auto& [quantity, text] : cases) EXPECT_EQ(QuantityText(quantity), text);
}

// The curve yields 3, so a result of 3 shows that the text was rejected, as for "2,5" with its
// comma and for "nan". "1e999" is too large for a double and has no curve here, which leaves 0.
TEST(BrokerageEntry, ParsesItsQuantityTextWithTheCurveAsFallback) {
    using zek::assets::curves::common::NewConstantCurve;
    const auto curve = NewConstantCurve(3.0);
    const std::tuple<const char*, bool, double> cases[] = {
        {"12.5", true, 12.5}, {" -1 ", true, -1}, {"1E+3", false, 1000}, {"", true, 3},
        {"2,5", true, 3},     {"nan", true, 3},   {"1e999", false, 0},   {"", false, 0}};
    for (const auto& [text, withCurve, q] : cases) {
        const auto message = std::make_shared<BrokerageEntryAsset::Message>();
        message->set_quantity(text);
        // Set only on demand, since the mere presence of the field decides whether the entry has a
        // curve.
        if (withCurve) *message->mutable_quantity_curve() = curve;
        const BrokerageEntryAsset entry(message);
        EXPECT_EQ(entry.Q(), q) << text;
        // The sign comes from the parsed quantity: " -1 " is a take although its curve is
        // positive.
        EXPECT_EQ(entry.IsTake(), q < 0) << text;
    }
}

TEST(BrokerageEntry, UsesTheFirstExtraWithAName) {
    const auto list = List(R"(entries {
        extras { key: "picks" value { number_value: 2 } }
        extras { key: "picks" value { string_value: "x" } }
        extras { key: "on" value { bool_value: true } } })");
    const IBrokerageEntry& entry = *list->BrokerageEntries()[0];
    EXPECT_EQ(entry.GetExtraAsNumber("picks"), 2);
    // The second "picks" does hold a string, but the search ends at the first, which holds a
    // number.
    EXPECT_EQ(entry.TryGetExtraAsString("picks"), std::nullopt);
    EXPECT_TRUE(entry.GetExtraAsBool("on"));
    try {
        entry.GetExtraAsString("none");
        // Reached only if nothing was thrown. The `try` block is there to check the message as
        // well as the type of the exception.
        FAIL();
    } catch (const base::ArgumentError& error) {
        EXPECT_STREQ(error.what(), "'none' does not exist in extras.");
    }
}

TEST(BrokerageEntry, MultiplyingDropsTheCurveAndKeepsThePresentables) {
    const auto message = std::make_shared<BrokerageEntryAsset::Message>(
        zek::assets::brokerage::common::NewBrokerageEntry("itm", "sword", 10));
    const auto entry = std::make_shared<BrokerageEntryAsset>(message);
    using zek::assets::brokerage::common::presentables::BrokerageHighlightPresentable;
    // Has to come before `Mult`, which takes over the presentables when it creates the wrapper.
    entry->AddPresentables(BrokerageHighlightPresentable());
    // Makes sure that there is a curve to drop; otherwise the check for null below would prove
    // nothing.
    ASSERT_TRUE(entry->QCurve());

    const auto more = Mult(entry, 2.5);
    // The quantity is 10 * 2.5 = 25, written without decimals because it is whole.
    EXPECT_EQ(more->Type() + more->ID() + more->Quantity(), "itmsword25");
    EXPECT_EQ(more->QCurve(), nullptr);
    EXPECT_TRUE(more->TryGetPresentable<BrokerageHighlightPresentable>());
}

// Quantities keep their configured text, such as "2.50", whereas a numeric extra of 1 is written
// as 1.0. Of two extras with the same key, the last value wins but stays in the first one's place,
// unlike in the lookup by name. Extras that hold a list or no value are left out. An entry without
// extras gets null, and one whose extras were all left out gets an empty object.
TEST(BrokerageList, FormatsAsMinifiedJson) {
    const std::pair<const char*, const char*> cases[] = {
        {"", R"({"entries":[]})"},
        {R"(entries { type: "itm" i_d: "a\"\n\303\274" quantity: "2.50" })",
         R"({"entries":[{"t":"itm","id":"a\"\nü","q":"2.50","e":null}]})"},
        {R"(entries { extras { key: "n" value { number_value: 1 } }
                      extras { key: "s" value { string_value: "x" } }
                      extras { key: "b" value { bool_value: true } }
                      extras { key: "l" value { list_value {} } }
                      extras { key: "n" value { number_value: 0.1 } } })",
         R"({"entries":[{"t":"","id":"","q":"","e":{"n":0.1,"s":"x","b":true}}]})"},
        {R"(entries { extras { key: "n" value { number_value: 1 } } }
            entries { extras { key: "l" } })",
         R"({"entries":[{"t":"","id":"","q":"","e":{"n":1.0}},{"t":"","id":"","q":"","e":{}}]})"}};
    for (const auto& [text, json] : cases) EXPECT_EQ(ToMinifiedJSON(*List(text)), json);
}

// Keys are matched regardless of case, unknown ones such as "more" are skipped, and missing or
// null fields become empty text. A value of the wrong type, such as a number for "t", makes the
// whole list invalid. The JSON literal null is accepted as an empty list, but an object without
// entries is not.
TEST(BrokerageList, ParsesMinifiedJson) {
    const std::pair<const char*, const char*> cases[] = {
        {R"({"entries":[{"t":"itm","id":"a","q":"2.5","e":{"n":1.0}},{"t":"rss"}]})",
         "itm a 2.5 0,rss   0,"},
        {R"({"more":1,"Entries":[{"T":null,"ID":"x","q":"1"}]})", " x 1 0,"},
        {"null", ""},
        {"", "none"},
        {"{}", "none"},
        {"[]", "none"},
        {R"({"entries":{}})", "none"},
        {R"({"entries":["itm"]})", "none"},
        {R"({"entries":[{"t":5}]})", "none"},
        {R"({"entries":[)", "none"}};
    for (const auto& [json, expected] : cases) {
        const auto list = FromMinifiedJSON(json);
        // Tells a null result, "none", from a valid list without entries, which leaves the text
        // empty.
        std::string read = list ? "" : "none";
        for (const auto& entry :
             list ? list->BrokerageEntries() : std::vector<BrokerageEntryPtr>()) {
            // The last number counts the extras. It is 0 even for the first case, whose JSON
            // contains one.
            read += entry->Type() + " " + entry->ID() + " " + entry->Quantity() + " " +
                    std::to_string(entry->BrokerageExtras().size()) + ",";
        }
        EXPECT_EQ(read, expected) << json;
    }
}

}  // namespace
}  // namespace economy
