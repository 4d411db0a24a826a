/*
 * Checks the lookup of texts and the formatting of numbers with a strings manager that is filled
 * with single translations. The manager, the preferences and the remembered debug setting outlive
 * a test, so the fixture clears them after each one. A test therefore starts without a manager and
 * sees English texts until its first `Translate`.
 */
#include <gtest/gtest.h>

#include "engine/device/Preferences.h"
#include "platform/localization/ClientStringsManager.h"
#include "ui/core/strings/HeroStrings.h"
#include "ui/core/strings/MissionStrings.h"
#include "ui/core/strings/SocialStrings.h"
#include "ui/core/utils/CountdownLabelController.h"
#include "zek/assets/client_strings/common/client_strings.pb.h"

namespace ui {
namespace {

using platform::ClientStringsManager;

class StringsTest : public testing::Test {
protected:
    ~StringsTest() override {
        engine::Preferences::DeleteAll();
        StringsBase::ResetShowMissingStrings();
        // A test that translates nothing may leave no manager to dispose of.
        if (ClientStringsManager::IsInitialized()) ClientStringsManager::Instance().Dispose();
    }

    // Afterwards the manager counts as initialized, which also changes how ids without any text
    // are shown.
    static void Translate(const std::string& id, const std::string& text) {
        ClientStringsManager::StringForLookupBank bank;
        bank.add_strings()->set_lookup(id);
        bank.mutable_strings(0)->mutable_value()->set_translated(text);
        ClientStringsManager::Get().AddStringsFromBank(bank);
    }
};

TEST_F(StringsTest, PrefersTranslationsOverFallbacks) {
    const auto show = [](const char* id, const char* fallback) {
        return StringsBase::GetString(id, fallback);
    };
    EXPECT_EQ(show("ID_A", "a"), "a");
    // Without a manager and a fallback, the id itself comes back.
    EXPECT_EQ(show("ID_A", ""), "ID_A");
    Translate("ID_A", "translated");
    EXPECT_EQ(show("ID_A", "a"), "translated");
    EXPECT_EQ(show("A name", "a"), "A name");
    // The first call in this test that reads the debug preference, so the setting is now
    // remembered as off.
    EXPECT_EQ(show("ID_B", "b"), "b");
    EXPECT_EQ(show("ID_B", ""), "MISSING: ID_B");
    engine::Preferences::SetInt("debug_show_missing_strings", 1);
    // Still the fallback, as the remembered value holds until the reset below.
    EXPECT_EQ(show("ID_B", "b"), "b");
    StringsBase::ResetShowMissingStrings();
    EXPECT_EQ(show("ID_B", "b"), "MISSING: ID_B");
}

TEST_F(StringsTest, TrimsPrefixesAndSuffixes) {
    using namespace StringUtils;
    EXPECT_EQ(TrimPrefix("icon-coin", "icon-"), "coin");
    EXPECT_EQ(TrimPrefix("coin", "icon-"), "coin");
    EXPECT_EQ(TrimSuffix("coin_big", "_big"), "coin");
    EXPECT_EQ(TrimSuffix("big", "_big"), "big");
}

TEST_F(StringsTest, ReadsTheTablesInThePlayersLanguage) {
    // Converted before the first `Translate`, so both come from the compiled-in English.
    const std::string back = CommonStrings::BackText, levels = CommonStrings::LVLWithValue;
    EXPECT_EQ(back, "BACK");
    EXPECT_EQ(levels, "LVL {0}");
    Translate("ID_COMMON_BUTTONS_BASE_EQUIP", "Anlegen");
    Translate("ID_COMMON_BUTTONS_BASE_RANK_UP", "Aufsteigen");
    Translate("ID_COMMON_TIMING_BASE_HOURS_ABRV", "{0}STD");
    // "AUFSTEIGEN" shows that capitals are applied to a translation, not only to English. 53 hours
    // are 2 days and 5 hours, and only the unit for hours is translated, hence "2D 5STD".
    const std::pair<std::string, const char*> cases[] = {
        {CommonStrings::EquipText, "Anlegen"},
        {CommonStrings::RankUpText, "AUFSTEIGEN"},
        {ErrorStrings::UnexpectedErrorTitle, "UNEXPECTED ERROR"},
        {ZEKErrorStrings::RpcErrorTitle, "UH OH!"},
        {InboxStrings::TimerPrefix, "Expires In"},
        {DuelsStrings::PvPHubSubStateTitle("ranked"), "RANKED"},
        {CommonStrings::GetClassStringFor("might"), "Might"},
        {CountdownLabelController::FormatTimeRemaining(
             std::chrono::hours(53), CountdownLabelController::FormatSpecificity::Detailed),
         "2D 5STD"},
        {CommonStrings::ScreenTitle("ID_COMMON_BUTTONS_BASE_EQUIP", "Ada"), "Anlegen / Ada"},
    };
    for (const auto& [text, expected] : cases) EXPECT_EQ(text, expected);
}

TEST_F(StringsTest, FormatsNumbersForThePlayer) {
    Translate("ID_FORMAT", "{0}: {1}, {2}, {3}");
    Translate("ID_NAME", "Ada");
    // `Format` localizes `int32_t` and `float` arguments but passes an `int64_t` through as it is,
    // hence "1,500" and "1500". The id given as a name is looked up.
    EXPECT_EQ(StringUtils::Format("ID_FORMAT", "ID_NAME", 1500, 2.5f, int64_t{1500}),
              "Ada: 1,500, 2.50, 1500");
    // Digits are cut off towards zero, so 999,999 stays "999K" and doesn't become "1M".
    struct {
        int64_t Number;
        const char *Short, *Thousands;
    } const cases[] = {
        {999, "999", "999"},
        {1999, "1K", "1K"},
        {-1500, "-1K", "-1K"},
        {999'999, "999K", "999K"},
        {1'130'000, "1.13M", "1,130K"},
        {1'234'567, "1.23M", "1,234K"},
        {2'000'000, "2M", "2,000K"},
        {-1'999'999, "-1.99M", "-1,999K"},
        {1'234'567'890'123, "1,234,567.89M", "1,234,567,890K"},
        {INT64_MAX, "9,223,372,036,854.77M", "9,223,372,036,854,775K"},
        {INT32_MIN, "-2,147,483,648", "-2,147,483,648"},
        {INT64_MIN, "-9,223,372,036,854,775,808", "-9,223,372,036,854,775,808"},
    };
    for (const auto& [number, abbreviated, thousands] : cases) {
        EXPECT_EQ(StringUtils::FormatNumberAbbreviated(number), abbreviated);
        EXPECT_EQ(StringUtils::FormatNumberAbbreviatedThousands(number), thousands);
    }
}

}  // namespace
}  // namespace ui
