/*
 * Runs an assigned task from a click and reports its progress through replaceable callbacks. The
 * base class decides whether a click counts, calls one callback before the wait and one after it,
 * and passes an error on to the log. The two derived classes only fill in these callbacks, one
 * with texts and one with a moving progress bar. A task and `OnWaitingForTask` must be set before
 * the first click.
 */
#include "ui/widgets/buttons/ShowLoadingButton.h"

#include "engine/device/Log.h"
#include "toolkit/controls/Button.h"
#include "toolkit/controls/Slider.h"
#include "ui/core/strings/WidgetStrings.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

namespace {
constexpr const char* TextButtonName = "ShowLoadingTextButton";
constexpr double MillisecondsOfSuccess = 1500, MillisecondsOfStep = 20;
}  // namespace

ShowLoadingButtonBase::ShowLoadingButtonBase(const std::string& text)
    : Trigger(std::make_shared<toolkit::Button>(text)) {
    Trigger->SetName("Trigger");
    Trigger->AddClass("button");
    Add(Trigger);
    On<toolkit::ClickEvent>([this](auto& click) {
        // Repeated clicks are sorted out first, so the second click of a double click never starts
        // the task, even if the first has already finished.
        if (click.ClickCount > 1 || _processingClick) {
            if (const auto callback = OnSpamClickDetected) callback();
        } else if (!MainTask) {
            engine::Log::Error("No task was asigned to this button!");
        } else if (!OnWaitingForTask) {
            engine::Log::Error("There is no Action to take while waiting for main task!");
        } else {
            base::FireAndForget(ProcessClick(), [](const auto& error) {
                engine::Log::Exception(error, "ShowLoadingButtonBase");
            });
        }
    }).Keep();
}

base::Task<> ShowLoadingButtonBase::ProcessClick() {
    // Keeps the element alive during the wait, because its fields are used afterwards. The element
    // must therefore be owned by a shared pointer.
    const auto hold = shared_from_this();
    // A copy, so that `AssignTask` during the wait doesn't change whose end and error are handled
    // below.
    const base::Task<> task = MainTask;
    _processingClick = true;
    const auto waiting = OnWaitingForTask;
    waiting();
    co_await task.Ended();
    // Cleared before the callback, so that the button already accepts clicks when the callback
    // runs.
    _processingClick = false;
    if (const auto ended = task.Error() ? OnTaskFailed : OnTaskComplete) ended();
    // Comes last, so that the flag and the callback are done when the task's error goes on to the
    // handler that logs it.
    co_await task;
}

ShowLoadingTextButton::ShowLoadingTextButton() : ShowLoadingButtonBase(TextButtonName) {
    OnWaitingForTask = [this] {
        // Stops the reset left from an earlier success. If the next click comes 1000 ms after it,
        // the reset would otherwise replace the loading text 500 ms later.
        if (_reset) _reset->Pause();
        UpdateText(WidgetStrings::Loading);
    };
    OnTaskComplete = [this] {
        UpdateText(WidgetStrings::TaskComplete);
        _reset = Schedule([this](auto) { UpdateText(TextButtonName); });
        _reset->StartingIn(MillisecondsOfSuccess);
    };
    OnTaskFailed = [this] { UpdateText(TextButtonName); };
}

void ShowLoadingTextButton::UpdateText(const std::string& text) { Trigger->SetText(text); }

ShowLoadingProgressBar::ShowLoadingProgressBar()
    : ShowLoadingButtonBase("ShowLoadingProgressBar"),
      _bar(std::make_shared<toolkit::ProgressBar>()) {
    Hide(_bar.get());
    Add(_bar);
    OnWaitingForTask = [this] { UpdateProgressBar(); };
    OnTaskComplete = OnTaskFailed = [this] { HideProgressBar(); };
}

void ShowLoadingProgressBar::UpdateProgressBar() {
    Hide(Trigger.get());
    Show(_bar.get());
    // `HideProgressBar` leaves the bar at 0, so each run has to start upward.
    _goingUp = true;
    // Without this, a second call would leave two schedules moving the same bar.
    if (_steps) _steps->Pause();
    _steps = Schedule([this](auto) {
        const float value = _bar->Value() + (_goingUp ? 1.f : -1.f);
        _bar->SetValue(value);
        // Turns round at either end. With a range of 0 to 100, the step that reaches 100 flips the
        // direction and the next one sets 99, so one way takes 100 steps, or 2 seconds.
        if (value >= _bar->High() || value <= _bar->Low()) _goingUp = !_goingUp;
    });
    _steps->Every(MillisecondsOfStep);
}

void ShowLoadingProgressBar::HideProgressBar() {
    if (_steps) _steps->Pause();
    Show(Trigger.get());
    Hide(_bar.get());
    _bar->SetValue(0);
}

}  // namespace ui
