#pragma once

#include "toolkit/controls/Label.h"
#include "ui/foundation/screens/Screen.h"

namespace toolkit {
class ElementRegistry;
}

namespace devtools {

class MemoryLeakTestScreenData : public ui::ScreenData {};

/// Opens a screen and tells, once it was closed again, whether it is gone: the buttons
/// "memory-leak-test-screen__open-screen1" and "memory-leak-test-screen__update-logs", and the
/// label "memory-leak-test-screen__logs-label".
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

/// The screen that is opened and closed.
class MemoryLeakSampleScreen : public ui::Screen<MemoryLeakSampleScreenData> {
protected:
    void OnInit() override;
};

/// Leads from the current screen to the test; nowhere where there is none, as in fights.
void OpenMemoryLeakTest();

void RegisterMemoryElements(toolkit::ElementRegistry& registry);

}  // namespace devtools
