#pragma once

#include <gtest/gtest.h>

#include <map>
#include <string>

#include "ui/foundation/InterfaceTesting.h"
#include "ui/foundation/screens/ScreenBase.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace ui {

/// For tests: the game's screens, and a player who looks at them and touches them.
class TestScreens {
public:
    using Outputs = TestInterface::Outputs;

    explicit TestScreens(std::map<std::string, std::string> documents = {},
                         Outputs output = Outputs::None, float width = 1280);
    ~TestScreens();

    /// Once it has come in.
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

    /// The middle of the element, whatever may lie over it.
    void Tap(const toolkit::Element& element);
    /// The button in that instance, wherever it is: on a screen, an overlay or in the header.
    void Press(const std::string& button);

    TestInterface Test;
    ScreenManager* const Screens;
};

class ScreenTest : public testing::Test, protected TestScreens {
protected:
    using TestScreens::Test;  // not GoogleTest's class
    using TestScreens::TestScreens;
};

}  // namespace ui
