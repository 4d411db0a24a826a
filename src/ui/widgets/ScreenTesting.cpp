/*
 * Runs the screens for tests: input goes in through Tap or Press, each followed by half a second
 * for the effects to play out.
 */
#include "ui/widgets/ScreenTesting.h"

#include <algorithm>

#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/buttons/StandardButton.h"

namespace ui {

TestScreens::TestScreens(std::map<std::string, std::string> documents, Outputs output, float width)
    : Test(std::move(documents), output, {}, {width, 720}), Screens(&Test.AddScreens()) {}

// Destroys the manager while Test is still alive, as members go after this body.
TestScreens::~TestScreens() { GameUIManager::Destroy(); }

void TestScreens::Run(float seconds) {
    Test.RunSeconds(seconds);
    Test.LoadPictures(*Screens->Root());
}

void TestScreens::Tap(const toolkit::Element& element) {
    Test.Tap(element);
    Test.RunSeconds(0.5f);
}

void TestScreens::Press(const std::string& button) {
    // Sent straight to the button, so a covering element does not receive it instead, as it would
    // with Tap.
    MustQFromInstance<StandardButton>(*Screens->Root(), button).Send(toolkit::ClickEvent());
    Test.RunSeconds(0.5f);
}

}  // namespace ui
