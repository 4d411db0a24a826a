/*
 * Follows one badge through attaching, detaching, hiding and showing again, and reads the resolved
 * opacity of its "outer" ring after each change.
 */
#include "ui/widgets/base/NotificationBadge.h"

#include <gtest/gtest.h>

#include "toolkit/controls/Label.h"
#include "ui/foundation/InterfaceTesting.h"

namespace ui {
namespace {

TEST(NotificationBadge, IsVisibleOnlyWhileShown) {
    TestInterface test;
    toolkit::Panel& panel = test.Interface.PanelOf({});
    const auto document = test.Interface.Documents().Layout("NotificationBadge")->Instantiate();
    auto& badge = *document->Q<NotificationBadge>();
    const auto opacity = [&] {
        // 0.6 s outlasts both animations: showing takes 0.25 s, and hiding ends after 0.4 s.
        test.RunSeconds(0.6f);
        return badge.Q("outer")->ResolvedStyle().Opacity;
    };
    // The returned sequence is null here, but the request is remembered, so adding the document is
    // enough to make the badge appear.
    EXPECT_FALSE(badge.Show()) << "the badge isn't attached yet";
    panel.Root().Add(document);
    EXPECT_EQ(opacity(), 1);
    document->RemoveFromHierarchy();
    panel.Root().Add(document);
    EXPECT_EQ(opacity(), 1) << "after reattaching";

    badge.SetCount(12);
    EXPECT_TRUE(badge.HasClass("notification--numeric"));
    EXPECT_EQ(badge.Q<toolkit::Label>()->Text(), "12");
    badge.SetVisible(false);
    EXPECT_EQ(opacity(), 0);
    badge.SetNew();
    EXPECT_TRUE(badge.HasClass("type-new"));
    EXPECT_EQ(opacity(), 1);
}

}  // namespace
}  // namespace ui
