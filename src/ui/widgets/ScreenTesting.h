#pragma once

#include <gtest/gtest.h>

#include <map>
#include <string>

#include "ui/foundation/InterfaceTesting.h"
#include "ui/foundation/screens/ScreenBase.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace ui {

/// For tests: shows the game's screens and simulates the player's input.
class TestScreens {
public:
    using Outputs = TestInterface::Outputs;

    explicit TestScreens(std::map<std::string, std::string> documents = {},
                         Outputs output = Outputs::None, float width = 1280);
    ~TestScreens();

    /// Shows the screen and returns it once its opening animation has ended.
    template <class T>
    T& Show(const ScreenDataPtr& data = T().MakeData()) {
        Screens->ShowScreen<T>(data);
        Test.RunSeconds(1.5f);
        return dynamic_cast<T&>(*Screens->CurrentScreen());
    }
    template <class T>
    T& ShowOverlay(const ScreenDataPtr& data = T().MakeData()) {
        Screens->ShowOverlay<T>(data);
        Test.RunSeconds(0.5f);
        return dynamic_cast<T&>(*Screens->OverlayScreens().back());
    }
    /// Lets time pass, and then waits for pictures that are still being loaded.
    void Run(float seconds);

    /// Taps the center of the element. An element that covers it receives the tap instead.
    void Tap(const toolkit::Element& element);
    /// Clicks the button in the instance of that name, whether it is on a screen, on an overlay or
    /// in the header.
    void Press(const std::string& button);

    TestInterface Test;
    ScreenManager* const Screens;
};

class ScreenTest : public testing::Test, protected TestScreens {
protected:
    using TestScreens::Test;  // hides GoogleTest's class of that name
    using TestScreens::TestScreens;
};

}  // namespace ui
