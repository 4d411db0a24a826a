/*
 * Tests terms, client strings and number formats together, in a client that loads its assets from
 * the fixture. Further tests cover the fallbacks for missing strings, the search for terms in a
 * format string, and the clean-up after a failed start. The string manager, the format provider
 * and the setting for missing strings are shared by the whole process, so the tests must restore
 * what they change.
 */
#include "platform/localization/LocalizationManager.h"

#include <google/protobuf/text_format.h>
#include <gtest/gtest.h>

#include "platform/assets/LocalizedFormatting.h"
#include "platform/localization/ClientStringsAssetManager.h"
#include "platform/localization/LocalizationUtil.h"
#include "platform/testing/TestClient.h"
#include "zek/assets/client_strings/common/client_strings.pb.h"
#include "zek/assets/localization/common/localization.pb.h"

namespace platform {
namespace {

using namespace zek::assets::localization::common;
using google::protobuf::TextFormat;

template <class T>
T Parse(const std::string& text) {
    T message;
    // A malformed text is reported but doesn't stop the test, which goes on with whatever the
    // message contains.
    EXPECT_TRUE(TextFormat::ParseFromString(text, &message)) << text;
    return message;
}

class LocalizationManagerTest : public testing::Test {
protected:
    LocalizationManagerTest() {
        // "days" has two variants for 2 arguments, of which the first must be used, and none for
        // 1. "pair" needs two values.
        for (const char* term : {"i_d: 'days' default {translated: '{0} days'}"
                                 " variants {arguments: 2 variant {translated: '{0} to {1} days'}}"
                                 " variants {arguments: 2 variant {translated: 'never'}}"
                                 " variants {arguments: 3}",
                                 "i_d: 'pair' default {translated: '{0} and {1}'}"}) {
            const auto message = Parse<Term>(term);
            client.Assets.Put("localize", message.i_d(), message);
        }
        // "ID_EMPTY" has a value with an empty text, so it must be found as "". The second
        // "ID_WIN" has no value and must not replace "Win!".
        client.Assets.Put("client_strings", "bank",
                          Parse<zek::assets::client_strings::common::StringForLookupBank>(
                              "strings {lookup: 'ID_WIN' value {translated: 'Win!'}}"
                              "strings {lookup: 'ID_EMPTY' value {}}"
                              "strings {lookup: 'ID_WIN'}"));
        client.LoadAssets();
    }
    // `ClientStringsAssetManager` creates this singleton but doesn't dispose of it in `Shut`, so
    // its strings would otherwise carry over to the next test.
    ~LocalizationManagerTest() override { ClientStringsManager::Instance().Dispose(); }

    TestClient client{
        {CreateManager<LocalizationManager>, CreateManager<ClientStringsAssetManager>}};
};

TEST_F(LocalizationManagerTest, FormatsTextsWithValues) {
    const std::string range = "list_value {values {number_value: 2} values {number_value: 3.5}}";
    struct Case {
        std::string text, value, result;
    };
    // A `number_value` is a `double`, which the manager leaves to the general formatting: "1234.5"
    // keeps its single decimal, and "N0", which is no term, rounds it to "1,235". A width of 5
    // aligns to the right and -5 to the left. "ID_WIN" is looked up in a plain item but not within
    // a term.
    const Case cases[] = {
        {"{0}", "number_value: 1234.5", "1234.5"},
        {"{0:N0}", "number_value: 1234.5", "1,235"},
        {"[{0,5}] [{0,-5}]", "number_value: 7", "[    7] [7    ]"},
        {"{0} {{0}}", "bool_value: true", "True {0}"},
        {"{0}", "string_value: 'plain'", "plain"},
        {"{0}", "string_value: 'ID_WIN'", "Win!"},
        {"{0}", "string_value: 'ID_EMPTY'", ""},
        {"{0}", "string_value: 'ID_NO'", "MISSING: ID_NO"},
        {"{0}", "null_value: NULL_VALUE", ""},
        {"in {0:days}", "number_value: 3", "in 3 days"},
        {"in {0:days}", "string_value: 'ID_WIN'", "in ID_WIN days"},
        {"in {0:days}", range, "in 2 to 3.5 days"},
        {"in {0:days}", "list_value {values {number_value: 4}}", "in 4 days"},
    };
    for (const auto& [text, value, result] : cases) {
        // This is the free function, called without a provider, so the expected terms and strings
        // appear only if `Init` has installed the manager's.
        EXPECT_EQ(Format(text, Parse<LocalizedFormatting>("fields {value {" + value + "}}")),
                  result)
            << text << " with " << value;
    }
    // A single number fills only "{0}" of "{0} and {1}", so the second item has no value.
    EXPECT_THROW(Format("{0:pair}", Parse<LocalizedFormatting>("fields {value {number_value: 1}}")),
                 base::FormatError);

    const auto& manager = client.Get<LocalizationManager>();
    // Unlike the `double` values above, an `int32_t` and a `float` go through `FormatNumber`,
    // which adds the separators and the second decimal.
    EXPECT_EQ(manager.Format("{0} {1}", {1234567, 1.5f}), "1,234,567 1.50");
    EXPECT_EQ(manager.GetTerm("days", 2), "{0} to {1} days");
    EXPECT_EQ(manager.GetTerm("days", -1), "{0} days");
    EXPECT_EQ(manager.GetTerm("unknown", 0), std::nullopt);
}

TEST_F(LocalizationManagerTest, FallsBackWhereATextIsMissing) {
    using LocalizationUtil::GetString;
    EXPECT_EQ(GetString("ID_WIN", "other"), "Win!");
    EXPECT_EQ(GetString("ID_NO", "other"), "other");
    LocalizationUtil::SetShowMissingStrings(true);
    // The setting takes precedence over the fallback that was returned just before.
    EXPECT_EQ(GetString("ID_NO", "other"), "MISSING: ID_NO");
    // The setting would otherwise stay on for the tests that follow.
    LocalizationUtil::SetShowMissingStrings(false);
    ClientStringsManager::Instance().Dispose();
    // Without a manager, the id itself is returned, not a "MISSING: " text.
    EXPECT_EQ(GetString("ID_WIN"), "ID_WIN");
    // The destructor of the fixture disposes of the instance, so there has to be one again.
    ClientStringsManager::Initialize();
}

TEST(LocalizationUtil, FindsTheTermsInAFormatString) {
    // Nothing is reported for a missing or non-numeric index, an empty term, an item without its
    // closing brace or an escaped brace. A brace after the colon belongs to the term, as in "A{B".
    // 99999999999 is larger than the `int32_t` maximum of 2147483647, so it isn't an index.
    const std::pair<const char*, const char*> cases[] = {
        {"{0:A} or {12:B}", "0A 12B "}, {"{:A} {0:} {x:A} {0:A", ""}, {"{{0:A}}", ""},
        {"{0:A{B}", "0A{B "},           {"{99999999999:A}", ""},
    };
    for (const auto& [text, expected] : cases) {
        std::string found;
        LocalizationUtil::ParseFormatString(text, [&](int32_t argument, const std::string& term) {
            found += std::to_string(argument) + term + " ";
        });
        EXPECT_EQ(found, expected) << text;
    }
}

struct Failing : Manager {
    explicit Failing(platform::Root& root) : Manager(root, "failing") {}
    void Init() override { throw base::IoError("cannot load"); }
};

// The provider is process-wide and would outlive the client whose constructor throws, unless the
// manager withdraws it.
TEST(LocalizationManager, RemovesItsFormatProviderIfTheClientCannotStart) {
    EXPECT_THROW(TestClient({CreateManager<LocalizationManager>, CreateManager<Failing>}),
                 base::IoError);
    EXPECT_EQ(FormatProvider(), nullptr);
}

}  // namespace
}  // namespace platform
