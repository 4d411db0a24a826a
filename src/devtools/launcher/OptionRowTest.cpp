/*
 * Checks which option a drop-down row selects as the offered list changes: the saved one, else the
 * default, else the first.
 */
#include "devtools/launcher/OptionRow.h"

#include <gtest/gtest.h>

#include "base/Text.h"
#include "screens/ScreensTesting.h"
#include "toolkit/controls/DropDown.h"

namespace devtools {
namespace {

TEST(OptionRow, RestoresTheSelectionWhenItsOptionsReturn) {
    ui::TestInterface test;
    const base::BehaviorSubject<std::vector<std::string>> options;
    std::string told;
    // The saved form differs from the option, so matching has to go through `ValueOf`: "Docks" is
    // saved as "docks".
    const auto lower = [](const std::string& text) { return base::ToLowerAscii(text); };
    AddDropDown<std::string>(test.Interface.PanelOf({}).Root(), "Arena",
                             {"Arena",
                              {{"arena", lower}},
                              options,
                              [](const std::string& text) { return text; },
                              [&told](const std::string& option, bool isUserSelection) {
                                  told += option + (isUserSelection ? "! " : " ");
                              },
                              "Roof"});
    auto& list = *test.Interface.PanelOf({}).Root().Q<toolkit::DropDown>();
    const auto offer = [&](const std::vector<std::string>& texts) {
        options.OnNext(texts);
        return list.Value();
    };
    EXPECT_EQ(offer({"Docks", "Cellar"}), "Docks");
    EXPECT_EQ(offer({"Docks", "Roof"}), "Roof") << "uses the default option";
    EXPECT_FALSE(engine::Preferences::HasKey("arena"))
        << "only the developer's own choice is saved";
    list.SetValue("Docks");
    EXPECT_EQ(engine::Preferences::GetString("arena"), "docks");
    // The default steps in while "Docks" is missing, but the saved "docks" stays as it was.
    EXPECT_EQ(offer({"Cellar", "Roof"}), "Roof");
    EXPECT_EQ(offer({}), "");
    EXPECT_EQ(offer({"Cellar", "Roof", "Docks"}), "Docks") << "the saved option is available again";
    // An exclamation mark stands for a user's choice. The empty list adds nothing, as it has no
    // option to report.
    EXPECT_EQ(told, "Docks Roof Docks! Roof Docks ");
    // A key left behind would break the `HasKey` check in another run with the same preferences.
    engine::Preferences::DeleteKey("arena");
}

}  // namespace
}  // namespace devtools
