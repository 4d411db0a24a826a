/*
 * Runs the manager in a real interface with a connected platform and checks when it sends its
 * event. The test shows the home screen, another screen and the home screen again, and compares
 * the number of telemetry events after each step. It also checks the screen views that arrive in
 * the analytics over the same steps.
 */
#include "game/diagnostics/UIPerformanceManager.h"

#include <gtest/gtest.h>

#include "engine/device/Device.h"
#include "engine/services/Analytics.h"
#include "game/client/ZEK.h"
#include "game/diagnostics/CrashBreadcrumbs.h"
#include "game/wiring/ConnectZEK.h"
#include "platform/core/Root.h"
#include "platform/services/ClientTelemetryManager.h"
#include "screens/ScreensTesting.h"
#include "screens/home/HomeMenuScreen.h"
#include "ui/foundation/UIDocument.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace game {

// A plain screen whose only role is not to be the home screen, so that its visit lengthens the
// trail without causing a report.
struct OtherScreen : ui::Screen<ui::ScreenData> {};

namespace {

TEST(UIPerformanceManager, ReportsEachVisitFromTheHomeScreen) {
    const auto analytics = std::make_shared<engine::DesktopAnalytics>();
    engine::Analytics::SetCurrent(analytics);
    ui::TestInterface test({{"OtherScreen.xml", "<ui:Document><OtherScreen/></ui:Document>"}});
    test.Interface.Documents().Registry().Add<OtherScreen>();
    engine::Device::Current().DataPath = engine::Device::Current().CachePath = test.Cache.Path();
    platform::Config config;
    config.URL = "https://localhost";
    auto& telemetry = ConnectZEK(config)->MustGetManagerOfType<platform::ClientTelemetryManager>();

    engine::Node& node = engine::Node::Create();
    // The node stays inactive until the layout is set and both components are attached.
    // `UIPerformanceManager` looks for the screen manager when it starts and doesn't subscribe
    // without one.
    node.SetActive(false);
    node.AddComponent<ui::UIDocument>().Layout = "Main";
    auto& screens = node.AddComponent<ui::ScreenManager>();
    node.AddComponent<UIPerformanceManager>();
    node.SetActive(true);
    CrashBreadcrumbs::TrackScreens();
    UIPerformanceManager::Enabled = true;
    test.RunSeconds(0.1f);

    // Lets a second pass after showing the screen, so that its state changes reach the manager
    // before the events are counted.
    const auto show = [&](const char* screen, const ui::ScreenDataPtr& data) {
        screens.ShowScreen(screen, data);
        test.RunSeconds(1);
        return telemetry.EventCount();
    };
    const size_t before = show("HomeMenuScreen", std::make_shared<ui::HomeMenuScreenData>());
    // Leaving the home screen records a visit but sends nothing, so the count stays the same.
    EXPECT_EQ(show("OtherScreen", std::make_shared<ui::ScreenData>()), before);
    // The return reports both visits, home and other, in a single event, hence one more and not
    // two.
    EXPECT_EQ(show("HomeMenuScreen", std::make_shared<ui::HomeMenuScreenData>()), before + 1);

    std::string trail;
    for (const auto& event : analytics->Events()) {
        if (event.Name == "screen_view") {
            trail += std::get<std::string>(event.Parameters.front().second) + " ";
        }
    }
    EXPECT_EQ(trail, "HomeMenuScreen OtherScreen HomeMenuScreen ");
    // The flag is static and would stay set for other tests in the same process.
    UIPerformanceManager::Enabled = false;
    ZEK::DestoryIfInitialized();
}

}  // namespace
}  // namespace game
