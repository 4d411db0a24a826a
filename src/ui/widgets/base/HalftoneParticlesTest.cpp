/*
 * Checks that a request to show survives until the element has a size, unless it is hidden first,
 * that drifting dots return after the element was detached, and that a burst cleans up after
 * itself. Dots are counted by background color, which works because UseTint is off by default.
 */
#include "ui/widgets/base/HalftoneParticles.h"

#include <gtest/gtest.h>

#include "ui/foundation/InterfaceTesting.h"

namespace ui {
namespace {

TEST(HalftoneParticles, DriftUntilHiddenAndExplodeOnce) {
    TestInterface test;
    toolkit::Panel& panel = test.Interface.PanelOf({});
    const auto particles = std::make_shared<HalftoneParticles>();
    particles->InlineStyle().SetHeight(toolkit::Length(100));
    const auto dots = [&](const toolkit::Color& color) {
        int count = 0;
        for (const auto* dot : particles->All({}, "trov-particles")) {
            count += dot->ResolvedStyle().BackgroundColor == color;
        }
        return count;
    };
    const auto leaveAndComeBack = [&] {
        particles->RemoveFromHierarchy();
        panel.Root().Add(particles);
        test.RunSeconds(3);
    };
    particles->Show();  // before it has a size
    particles->Hide();
    leaveAndComeBack();
    EXPECT_EQ(dots(particles->MainColor), 0) << "hidden before the animation started";
    particles->Show();
    leaveAndComeBack();
    // The default quantity is 16, of which dots 0 and 15 are secondary.
    EXPECT_EQ(dots(particles->MainColor), 14);
    EXPECT_EQ(dots(particles->SecondaryColor), 2);
    particles->Hide();
    EXPECT_EQ(dots(particles->MainColor), 0);

    particles->Explode(Rarity::T2);
    test.Application.Run(1);
    EXPECT_EQ(dots({0x44 / 255.f, 0xE7 / 255.f, 0x85 / 255.f, 1}), 50);
    // The longest possible burst flight takes 2.5 seconds: 0.5 of delay and 2 of duration.
    test.RunSeconds(3);
    EXPECT_TRUE(particles->All({}, "trov-particles").empty());
}

}  // namespace
}  // namespace ui
