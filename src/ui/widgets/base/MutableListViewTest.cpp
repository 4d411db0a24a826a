/*
 * Replaces the contents of a `MutableListView` several times and compares the labels under the
 * parent with the expected text. The first callback gives each item its key, the second counts new
 * elements, and the third writes the name and price into a label.
 */
#include "ui/widgets/base/MutableListView.h"

#include <gtest/gtest.h>

#include "toolkit/controls/Label.h"
#include "ui/foundation/InterfaceTesting.h"

namespace ui {
namespace {

TEST(MutableListView, KeepsTheElementsOfRemainingItems) {
    using Prices = std::vector<std::pair<std::string, int>>;
    TestInterface test{{{"Price.xml", "<ui:Document><ui:Label/></ui:Document>"}}};
    toolkit::Element parent;
    int made = 0;
    MutableListView<std::string, Prices::value_type, toolkit::Label> list(
        parent, "Price", [](const auto& price) { return price.first; },
        [&](auto&, auto&, auto&) { ++made; },
        [](toolkit::Label& label, const auto& price) {
            label.SetText(price.first + std::to_string(price.second));
        });
    // In the second step, "a" and "c" keep their labels and their places, and only "d" adds one,
    // so `made` goes from 3 to 4. The new price still reaches the kept labels.
    const struct {
        Prices Items;
        const char* Shown;
        int Made;
    } steps[] = {{{{"a", 1}, {"b", 1}, {"c", 1}}, "a1 b1 c1 ", 3},
                 {{{"d", 2}, {"c", 2}, {"a", 2}}, "a2 c2 d2 ", 4},
                 {{{"e", 3}}, "e3 ", 5},
                 {{}, "", 5}};
    for (const auto& step : steps) {
        list.ReplaceWith(step.Items);
        std::string shown;
        for (auto* const label : parent.All<toolkit::Label>()) shown += label->Text() + " ";
        EXPECT_EQ(shown, step.Shown);
        EXPECT_EQ(made, step.Made);
    }
}

}  // namespace
}  // namespace ui
