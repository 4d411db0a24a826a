/*
 * Tests the home screen manager through a test client: config data is written as protobuf text,
 * loaded, and the result compared as a short string. `Put` stores an asset, `client.LoadAssets`
 * delivers what has been put so far, and `Shown` prints the current layout. An asset therefore has
 * no effect on the layout before the next load, whereas `SetDynamicPanel` acts at once.
 */
#include "engagement/home/HomeScreenManager.h"

#include <gtest/gtest.h>

#include "landing/assets/home/client/home.pb.h"
#include "platform/testing/Parse.h"
#include "platform/testing/TestClient.h"

namespace engagement {
namespace {

namespace assets = landing::assets::home::client;

class HomeScreenManagerTest : public testing::Test {
protected:
    template <class T>
    void Put(const std::string& id, const std::string& text) {
        // "home" is the name that the manager passes to its base class. The id is written into the
        // text too, because the manager reads it from the asset itself.
        client.Assets.Put("home", id, platform::Parse<T>("i_d: '" + id + "' " + text));
    }

    /// Lists the sections with their columns and the ids of the tiles.
    std::string Shown() const {
        // Prints for example "s: c(AB);" for section s with column c and tiles A and B.
        if (!home.Layout()) return "nothing";
        std::string text;
        for (const Section& section : home.Layout()->Sections) {
            text += section.ID + ":";
            for (const Column& column : section.Columns) {
                text += " " + column.ID + "(";
                for (const auto& panel : column.Panels) text += panel->PanelID();
                text += ")";
            }
            text += ";";
        }
        return text;
    }

    // Must be declared before `home`, which is a reference obtained from it.
    platform::TestClient client{{platform::CreateManager<HomeScreenManager>}};
    HomeScreenManager& home = client.Get<HomeScreenManager>();
};

// Section social (1) precedes play (2), and in play column a (1) precedes b (5). The tiles of c
// stay in slot order, y before x. Column a is shown without tiles, while section "empty" has no
// columns and column "lost" names an unknown section, so both are missing.
TEST_F(HomeScreenManagerTest, SortsSectionsColumnsAndPanelsAndOmitsUnplacedOnes) {
    Put<assets::Section>("play", "priority: 2");
    Put<assets::Section>("social", "priority: 1");
    Put<assets::Section>("empty", "");
    Put<assets::Column>("lost", "section: 'nowhere' panels {panel_i_d: 'x'}");
    Put<assets::Column>("b", "section: 'play' priority: 5 panels {panel_i_d: 'x'}");
    Put<assets::Column>("a", "section: 'play' priority: 1");
    Put<assets::Column>("c", "section: 'social' panels {panel_i_d: 'y'} panels {panel_i_d: 'x'}");
    client.LoadAssets();
    EXPECT_EQ(Shown(), "social: c(yx);play: a() b(x);");
}

TEST_F(HomeScreenManagerTest, TheGameSelectsThePanelsOfDynamicSlots) {
    Put<assets::Section>("s", "");
    Put<assets::Column>("c",
                        "section: 's' panels {panel_i_d: 'A'} "
                        "panels {panel_i_d: 'B' dynamic: 'continue'} panels {panel_i_d: 'C'}");
    Put<assets::Panel>("P", "");
    // No slot has this key, so the configured B still shows after loading.
    home.SetDynamicPanel("other", "P");
    client.LoadAssets();
    EXPECT_EQ(Shown(), "s: c(ABC);");
    home.SetDynamicPanel("continue", "P");
    EXPECT_EQ(Shown(), "s: c(APC);");
    // The id is unknown at first, which removes the slot rather than bringing B back. Once the
    // panel is loaded, the stored id resolves without a second call.
    home.SetDynamicPanel("continue", "late");
    EXPECT_EQ(Shown(), "s: c(AC);");
    Put<assets::Panel>("late", "");
    client.LoadAssets();
    EXPECT_EQ(Shown(), "s: c(AlateC);");
    // The explicit type selects the overload for pointers. A null assignment hides the slot too.
    home.SetDynamicPanel("continue", PanelPtr());
    EXPECT_EQ(Shown(), "s: c(AC);");
}

TEST_F(HomeScreenManagerTest, PanelsFollowTheirConfig) {
    Put<assets::Panel>("p", "title {translated: 'Old'}");
    client.LoadAssets();
    // This pointer is kept across the second load. The test passes only if the manager updates the
    // same object instead of replacing it.
    const PanelPtr panel = home.Panels().at(0);
    std::string seen;
    const auto sub = panel->Changed().Subscribe([&seen](const PanelPtr& changed) {
        seen += changed->Title() + (changed->IsLocked() ? " locked;" : ";");
    });
    Put<assets::Panel>("p", "title {translated: 'New'} locked: true");
    client.LoadAssets();
    // "Old;" shows that subscribing delivers the current state at once, before any change.
    EXPECT_EQ(seen, "Old;New locked;");
}

// The manager's order is a, b, low: priority 2 twice, ordered by ID, then 1. Grouping keeps that
// order within a location, and left comes first because a leads the list.
TEST_F(HomeScreenManagerTest, SideNavsAreGroupedByLocationAndSortedByPriority) {
    Put<assets::SideNav>("low", "priority: 1 location: 'left'");
    Put<assets::SideNav>("b", "priority: 2 location: 'bottom'");
    Put<assets::SideNav>("a", "priority: 2 location: 'left'");
    client.LoadAssets();
    std::string seen;
    for (const auto& group : GroupByLocation(home.SideNavs())) {
        seen += group[0]->Location() + ":";
        for (const auto& sideNav : group) seen += " " + sideNav->ID();
        seen += ";";
    }
    EXPECT_EQ(seen, "left: a low;bottom: b;");
}

}  // namespace
}  // namespace engagement
