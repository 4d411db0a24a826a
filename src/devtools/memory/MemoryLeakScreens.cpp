/*
 * A developer's leak check made of two screens. The test screen opens a sample screen whose data
 * and screen object are registered with `MemoryTracking`, and once the developer has gone back,
 * the update button prints which of these are still alive. The screens and the tracker share no
 * state except the tracked objects, so the report shows only what the rest of the UI still holds.
 * The report is meaningful only after the sample screen has been closed and some frames have
 * passed.
 */
#include "devtools/memory/MemoryLeakScreens.h"

#include "base/MainThread.h"
#include "engine/device/Log.h"
#include "toolkit/controls/Documents.h"
#include "ui/core/utils/TrovHeaderData.h"
#include "ui/foundation/elements/MemoryTracking.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/widgets/buttons/StandardButton.h"

namespace devtools {

using ui::MustQFromInstance;
using ui::StandardButton, ui::StandardButtonStyle;

namespace {

std::shared_ptr<ui::TrovHeaderData> HeaderWithBack(std::string title) {
    return std::make_shared<ui::TrovHeaderData>(ui::TrovHeaderState::SHOW_BACK, std::move(title),
                                                nullptr);
}

}  // namespace

void OpenMemoryLeakTest() {
    auto* const screens = ui::ScreenManager::Instance();
    if (!screens || !screens->CurrentScreen()) return;
    const auto data = std::make_shared<MemoryLeakTestScreenData>();
    data->HeaderData = HeaderWithBack("MemoryLeakTestScreen");
    screens->ShowScreen<MemoryLeakTestScreen>(data);
}

void MemoryLeakTestScreen::OnInit() {
    MustQFromInstance<StandardButton>(*this, "memory-leak-test-screen__open-screen1")
        .SetUp(StandardButtonStyle::Primary, "MEMORY TEST 1", &OpenSampleScreen);
    MustQFromInstance<StandardButton>(*this, "memory-leak-test-screen__update-logs")
        .SetUp(StandardButtonStyle::Primary, "UPDATE LOGS",
               [this] { return UpdateAfterScreenCloseAsync(); });
}

void MemoryLeakTestScreen::OpenSampleScreen() {
    const auto data = std::make_shared<MemoryLeakSampleScreenData>();
    data->SetTitle("MemoryLeakSampleScreenData");
    data->HeaderData = HeaderWithBack("MemoryLeakSampleScreen");
    // Tracking must not own the data, or it could never be reported dead. The local pointer is
    // gone when this function returns, which leaves the screen and its users as owners.
    ui::MemoryTracking::Track(data, data->Title());
    ui::ScreenManager::Instance()->ShowScreen<MemoryLeakSampleScreen>(data);
}

base::Task<> MemoryLeakTestScreen::UpdateAfterScreenCloseAsync() {
    // Keeps this screen alive while the coroutine is suspended: `logs` refers to a child of it,
    // and the developer may close the screen before the last frame.
    const auto hold = shared_from_this();
    auto& logs = ui::MustQ<toolkit::Label>(*this, "memory-leak-test-screen__logs-label");
    // Wait several frames: released objects are destroyed at the end of a frame, and the objects
    // that only they held one frame later.
    for (const char* const stage :
         {"", "Updating - clear cache ...", "Updating - collect garbage pass 1 ...",
          "Updating - collect garbage pass 2 ..."}) {
        // The first, empty text clears the previous report. The four texts thus give four frames
        // of waiting.
        logs.SetText(stage);
        co_await base::NextFrame();
    }
    const std::string report = ui::MemoryTracking::LogTrackedObjects();
    engine::Log::Information("[MemoryTracking] " + report);
    logs.SetText(report);
}

void MemoryLeakSampleScreen::OnInit() {
    // This can't move to the constructor: `shared_from_this` works only once a shared pointer owns
    // the screen.
    ui::MemoryTracking::Track(shared_from_this(), "MemoryLeakSampleScreen");
}

void RegisterMemoryElements(toolkit::ElementRegistry& registry) {
    registry.Add<MemoryLeakSampleScreen, MemoryLeakTestScreen>();
}

}  // namespace devtools
