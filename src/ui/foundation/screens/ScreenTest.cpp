/*
 * Takes a screen built from inline XML through opening, a click on its close button and tear-down,
 * and checks the exact order of its lifecycle calls. The overridden methods each append a word to
 * one shared string, which the test compares after showing the screen and again after closing it.
 * Log messages that aren't mere information are collected too, to check that failures in
 * OnInitAsync and Bind are reported while the screens are still shown.
 */
#include "ui/foundation/screens/Screen.h"

#include <gtest/gtest.h>

#include "engine/device/Log.h"
#include "toolkit/controls/Button.h"
#include "ui/foundation/InterfaceTesting.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/HeaderAndBackground.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace ui {

std::string lifeOfAScreen;

class ShopData : public ScreenData {
    UI_PROP(std::string, Title, "Shop")
};

class ShopPart : public VisualElementWithSubscriptionsOf<ShopData> {
    void Bind() override { lifeOfAScreen += "part-bind "; }
    void Awake() override { lifeOfAScreen += "part-awake "; }
};

class ShopScreen : public Screen<ShopData> {
public:
    // The word is added before the base call, so whatever the base triggers directly is recorded
    // after it.
    void Show(Callback done, Direction direction, bool reused) override {
        lifeOfAScreen += "show ";
        Screen::Show(std::move(done), direction, reused);
    }
    void TearDown() override {
        lifeOfAScreen += "tear-down ";
        Screen::TearDown();
    }

protected:
    // Gives "init" only if the child part can be found and the data is set by now. Otherwise
    // "early" makes the comparison fail.
    void OnInit() override { lifeOfAScreen += Q<ShopPart>() && Data() ? "init " : "early "; }
    base::Task<> OnInitAsync() override {
        throw base::IoError("no server");
        // Never reached, but it makes the method a coroutine, so that the exception is thrown
        // inside the task and not by a plain call.
        co_return;
    }
    void Bind() override {
        lifeOfAScreen += "bind ";
        // The expected text has the first "Shop" after "awake", so the callback must not run
        // during Bind.
        RegisterPropertyChangeCallback("Title", [this](ShopData& data) {
            lifeOfAScreen += data.Title() + " ";
            MustQ<toolkit::Label>(*this, "title").SetText(data.Title());
        });
    }
    void Awake() override {
        Screen::Awake();
        lifeOfAScreen += "awake ";
    }
    void AnimateIn() override { lifeOfAScreen += "animate "; }
    void Dispose() override {
        lifeOfAScreen += "dispose ";
        Screen::Dispose();
    }
};

// Asks for a button that its document lacks, so that Bind fails.
class BrokenScreen : public Screen<ScreenData> {
    void Bind() override { MustQ<toolkit::Button>(*this, "buy"); }
};

namespace {

TEST(Screen, CallsItsLifecycleMethodsInOrder) {
    lifeOfAScreen.clear();
    TestInterface test(
        {{"ShopScreen.xml",
          "<ui:Document><ShopScreen><ui:Label name=\"title\"/><ShopPart/>"
          "<ui:Button name=\"close-button\"/></ShopScreen></ui:Document>"},
         {"BrokenScreen.xml",
          "<ui:Document><BrokenScreen><ui:Label text=\"stays\"/></BrokenScreen></ui:Document>"}});
    test.Interface.Documents().Registry().Add<ShopScreen, ShopPart, BrokenScreen>();
    ScreenManager& screens = test.AddScreens();

    std::string errors;
    const auto listening = engine::Log::Listen([&](const engine::Log::Message& message) {
        if (message.Type != engine::LogType::Information) errors += message.Text + "\n";
    });

    const auto data = std::make_shared<ShopData>();
    screens.ShowScreen<ShopScreen>(data);
    // No "awake" yet: it is expected only after frames have run.
    EXPECT_EQ(lifeOfAScreen, "init bind part-bind show ");
    test.Application.Run(1);
    EXPECT_EQ(screens.CurrentScreen()->TransformScale().x, 0)
        << "the animation starts at a scale of 0";
    test.RunSeconds(0.5f);
    data->SetTitle("Sale");
    // Setting the same value again must not count as a change: "Sale" is expected once.
    data->SetTitle("Sale");
    screens.CurrentScreen()->Q<toolkit::Button>()->Send(toolkit::ClickEvent());
    test.RunSeconds(0.5f);
    EXPECT_EQ(lifeOfAScreen,
              "init bind part-bind show awake Shop animate part-awake Sale dispose tear-down ");

    screens.ShowScreen<BrokenScreen>(std::make_shared<ScreenData>());
    test.RunSeconds(0.5f);
    EXPECT_EQ(errors,
              "ShopScreen::OnInitAsync: no server\nBrokenScreen '': Could not find element of type "
              "Button with name 'buy' and class ''\n");
    EXPECT_EQ(screens.ActiveScreen(), "BrokenScreen") << "the rest of the screen must be shown";
    // ShopScreen needs a ShopData, so plain ScreenData must be refused.
    EXPECT_THROW(screens.ShowOverlay<ShopScreen>(std::make_shared<ScreenData>()),
                 base::InvalidOperationError);
}

}  // namespace
}  // namespace ui
