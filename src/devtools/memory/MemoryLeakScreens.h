#pragma once

#include "toolkit/controls/Label.h"
#include "ui/foundation/screens/Screen.h"

namespace toolkit {
class ElementRegistry;
}

namespace devtools {

class MemoryLeakTestScreenData : public ui::ScreenData {};

/// Opens a sample screen and reports, after it has been closed, whether it was destroyed. Needs the
/// buttons "memory-leak-test-screen__open-screen1" and "memory-leak-test-screen__update-logs", and
/// the label "memory-leak-test-screen__logs-label".
class MemoryLeakTestScreen : public ui::Screen<MemoryLeakTestScreenData> {
protected:
    void OnInit() override;

private:
    static void OpenSampleScreen();
    base::Task<> UpdateAfterScreenCloseAsync();
};

class MemoryLeakSampleScreenData : public ui::ScreenData {
public:
    UI_PROP(std::string, Title)
};

/// The sample screen.
class MemoryLeakSampleScreen : public ui::Screen<MemoryLeakSampleScreenData> {
protected:
    void OnInit() override;
};

/// Opens the test from the current screen. Does nothing if there is no screen, as in fights.
void OpenMemoryLeakTest();

void RegisterMemoryElements(toolkit::ElementRegistry& registry);

}  // namespace devtools
