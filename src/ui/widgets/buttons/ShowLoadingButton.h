#pragma once

#include "base/Task.h"
#include "toolkit/core/Element.h"
#include "toolkit/core/Scheduler.h"

namespace toolkit {
class Button;
class ProgressBar;
}  // namespace toolkit

namespace ui {

/// A button that waits for a task after a click, and shows that it is waiting. For experiments.
class ShowLoadingButtonBase : public toolkit::Element {
public:
    ShowLoadingButtonBase() : ShowLoadingButtonBase("ShowLoadingButtonBase") {}

    void AssignTask(base::Task<> task) { MainTask = std::move(task); }

    std::function<void()> OnWaitingForTask, OnTaskComplete, OnTaskFailed;
    /// Called for a double click, or for a click while the task is running.
    std::function<void()> OnSpamClickDetected;

protected:
    explicit ShowLoadingButtonBase(const std::string& text);

    const std::shared_ptr<toolkit::Button> Trigger;
    base::Task<> MainTask;

private:
    base::Task<> ProcessClick();

    bool _processingClick = false;
};

/// Shows the state of the task in its text.
class ShowLoadingTextButton : public ShowLoadingButtonBase {
public:
    ShowLoadingTextButton();

    void UpdateText(const std::string& text);

private:
    toolkit::ItemPtr _reset;
};

/// Is replaced by a progress bar that goes up and down while the task is running.
class ShowLoadingProgressBar : public ShowLoadingButtonBase {
public:
    ShowLoadingProgressBar();

    void UpdateProgressBar();
    void HideProgressBar();

private:
    const std::shared_ptr<toolkit::ProgressBar> _bar;
    bool _goingUp = true;
    toolkit::ItemPtr _steps;
};

}  // namespace ui
