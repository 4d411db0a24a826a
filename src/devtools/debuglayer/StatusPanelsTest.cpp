/*
 * Runs the interface with the debug layer and compares the texts that its panels show. The screens
 * panel is read while it is empty, with a screen and an overlay, and after the overlay has been
 * closed. The frame rate panel is read first without and then with a running fight, which adds the
 * lines about the network.
 */
#include "devtools/debuglayer/StatusPanels.h"

#include <gtest/gtest.h>

#include <regex>

#include "devtools/debuglayer/DebugLayer.h"
#include "devtools/testing/RunningFight.h"
#include "engine/device/Preferences.h"
#include "render/metrics/MxMetrics.h"
#include "toolkit/controls/Label.h"
#include "ui/foundation/InterfaceTesting.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace devtools {

// The names of both types matter: the XML documents below use them as elements, and the expected
// texts contain them.
struct Shop : ui::Screen<ui::ScreenData> {};
struct Offer : ui::Screen<ui::ScreenData> {};

namespace {

TEST(StatusPanels, ShowFrameRatesScreensAndFights) {
    engine::Preferences::DeleteAll();
    ui::TestInterface test({{"Shop.xml", "<ui:Document><Shop/></ui:Document>"},
                            {"Offer.xml", "<ui:Document><Offer/></ui:Document>"}});
    test.Interface.Documents().Registry().Add<Shop, Offer>();
    ui::ScreenManager& screens = test.AddScreens();
    DebugLayer& layer = DebugLayer::Create();
    AddStatusPanels(layer);
    layer.SetShow(true);
    // Runs a few frames so that the panel is refreshed, and then joins the texts of its visible
    // labels, each followed by "|". A hidden element isn't followed further, so the labels inside
    // it are left out too, and a hidden panel gives an empty string.
    const auto read = [&](const char* name) {
        test.Application.Run(3);
        std::string text;
        layer.GetPanelIfExist(name)->Walk([&](toolkit::Element& element) {
            const bool isShown = element.ResolvedStyle().Display != toolkit::Display::None;
            const auto* const label = dynamic_cast<const toolkit::Label*>(&element);
            if (isShown && label) text += label->Text() + "|";
            return isShown;  // panels hide only their last elements
        });
        return text;
    };

    EXPECT_EQ(read("Screens"), "");
    screens.ShowScreen<Shop>(std::make_shared<ui::ScreenData>());
    screens.ShowOverlay<Offer>(std::make_shared<ui::ScreenData>());
    test.RunSeconds(1);
    const std::string shop = "Current Screen: Shop\nCurrent State: ShowingScreen\nOverlays:";
    EXPECT_EQ(read("Screens"), shop + "\n    Offer|");
    screens.CloseOverlay<Offer>();
    test.RunSeconds(1);
    EXPECT_EQ(read("Screens"), shop + "|");

    // Without a measured frame time the panel would keep its initial text, "FPS: ", which doesn't
    // match the pattern.
    render::MxMetrics::Instance().Update();
    const std::string range = " Min:\\d+\\.\\d Max:\\d+\\.\\d Avg:\\d+\\.\\d";
    const std::string frames = "FPS" + range + "\nCpu Time Ms" + range + "\nRender Time Ms" +
                               range + "\nGpu Time Ms" + range + "\\|";
    EXPECT_TRUE(std::regex_match(read("FPS"), std::regex(frames)));
    const RunningFight fight;
    EXPECT_TRUE(
        std::regex_match(read("FPS"), std::regex(frames + "Ping: 0\\|Resim: 0\\|Stalling\\?\\|")));
}

}  // namespace
}  // namespace devtools
