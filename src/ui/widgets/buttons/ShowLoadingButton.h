#pragma once

#include "base/Task.h"
#include "toolkit/core/Element.h"
#include "toolkit/core/Scheduler.h"

namespace toolkit {
class Button;
class ProgressBar;
}  // namespace toolkit

namespace ui {

/// A button whose click waits for a task, and shows that it does. For trying things out.
class ShowLoadingButtonBase : public toolkit::Element {
public:
    ShowLoadingButtonBase() : ShowLoadingButtonBase("ShowLoadingButtonBase") {}

    void AssignTask(base::Task<> task) { MainTask = std::move(task); }

    std::function<void()> OnWaitingForTask, OnTaskComplete, OnTaskFailed;
    /// Another click while one waits, or a double one.
    std::function<void()> OnSpamClickDetected;

protected:
    explicit ShowLoadingButtonBase(const std::string& text);

    const std::shared_ptr<toolkit::Button> Trigger;
    base::Task<> MainTask;

private:
    base::Task<> ProcessClick();

    bool _processingClick = false;
};

/// Says in its text how it goes.
class ShowLoadingTextButton : public ShowLoadingButtonBase {
public:
    ShowLoadingTextButton();

    void UpdateText(const std::string& text);

private:
    toolkit::ItemPtr _reset;
};

/// Gives its place to a bar that goes up and down.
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
