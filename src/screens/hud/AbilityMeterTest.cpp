/*
 * Drives one ability meter from the "AbilityMeter" document through its pip form and then its bar
 * form, and checks what is on show.
 */
#include "screens/hud/AbilityMeter.h"

#include <gtest/gtest.h>

#include "screens/ScreensTesting.h"
#include "toolkit/core/Panel.h"

namespace ui {
namespace {

TEST(AbilityMeters, ShowTheirValueWhileActive) {
    TestInterface test;
    const auto document = test.Interface.Documents().Instantiate("AbilityMeter");
    test.Interface.PanelOf({}).Root().Add(document);
    test.RunSeconds(0.1f);
    AbilityMeter& meter = *document->Q<AbilityMeter>();
    const auto lit = [&] {
        return std::ranges::count_if(document->All<AbilityMeterAmmoPip>(),
                                     &AbilityMeterAmmoPip::IsActive);
    };
    meter.SetType(AbilityMeterType::AMMO);
    meter.SetValue(100);
    EXPECT_EQ(lit(), 0) << "the meter isn't active";
    meter.SetActive(true);
    // Exact halves go to the even number: 50 of 5 pips is 2.5 and lights 2, while 50 of 3 is 1.5
    // and also lights 2.
    for (const auto& [pips, value, expected] :
         {std::tuple(5, 50.f, 2), {3, 50.f, 2}, {3, 200.f, 3}, {3, -5.f, 0}}) {
        meter.SetMaxPips(pips);
        meter.SetValue(value);
        EXPECT_EQ(lit(), expected) << value << " of " << pips;
    }

    meter.SetType(AbilityMeterType::FUEL);
    const toolkit::Element& bar = *document->Q("gauge-bar");
    // The width runs from 3 to 88, so 50 gives 3 + 42.5. At 150 the bar stops at 88, but GetValue
    // returns the value unclamped.
    for (const auto& [value, width] : {std::pair(0.f, 3.f), {50.f, 45.5f}, {150.f, 88.f}}) {
        meter.SetValue(value);
        test.RunSeconds(0.3f);
        EXPECT_FLOAT_EQ(bar.Layout().width, width);
        EXPECT_EQ(bar.ResolvedStyle().Opacity, value > 0);
        EXPECT_EQ(meter.GetValue(), value);
    }
}

}  // namespace
}  // namespace ui
