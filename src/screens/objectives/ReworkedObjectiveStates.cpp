/*
 * Fills the tabs that show one category of objectives. The base class calls Follow when an element
 * gets its data; the subscription then writes items into that data, and callbacks from Bind react
 * to its properties. The subscriptions hold a plain reference to the data, so they have to end in
 * Dispose. The daily tab keeps the given order and adds a timer, the list sorts by state, and the
 * tasks add a selection with its parts.
 */
#include "screens/objectives/ReworkedObjectiveStates.h"

#include <algorithm>

#include "economy/objectives/ObjectivesManager.h"
#include "toolkit/controls/Button.h"
#include "toolkit/core/Scheduler.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/MissionStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/core/utils/AvailabilityWindow.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/services/AudioEvents.h"

namespace ui {

using economy::objectives::ObjectivePtr;
using economy::objectives::ObjectivesManager;
using economy::objectives::ObjectiveState;

// --- Daily objectives.

namespace {

/// Returns nothing if no refresh is scheduled.
std::optional<base::UtcTime> NextRefreshOf(const std::string& categoryID) {
    const auto* const manager = GameUIManager::ManagerOfType<ObjectivesManager>();
    if (!manager) return {};
    for (const auto& category : manager->Categories()) {
        if (category->ID() == categoryID) return category->NextRefreshAt;
    }
    return {};
}

}  // namespace

void ReworkedObjectivesStateDaily::Bind() {
    Schedule([this](auto) { ShowNextRefresh(); })->Every(1000);
}

base::Subscription ReworkedObjectivesStateDaily::Follow(ReworkedObjectivesStateDailyData& data) {
    // Shows the time at once, without waiting for the next scheduled call from Bind.
    ShowNextRefresh();
    return ObjectivesOf({data.CategoryID}).Subscribe([&data](const ObjectiveList& objectives) {
        data.SetReworkedObjectiveStateDailyListItems(
            toolkit::MakeItems(MakeObjectiveItems(objectives)));
    });
}

void ReworkedObjectivesStateDaily::ShowNextRefresh() {
    auto* const data = DataSourceOfType();
    if (!data) return;
    std::string text;
    if (const auto next = NextRefreshOf(data->CategoryID)) {
        using std::chrono::hours, std::chrono::minutes, std::chrono::floor;
        // Rounds down to whole minutes, and a time that has passed counts as 0. With 5 h 59 min 30
        // s left, this is 359 minutes, shown as 5 and 59.
        const auto left =
            std::max(floor<minutes>(*next - AvailabilityWindow::ServerNow()), minutes(0));
        const auto whole = floor<hours>(left);
        text = StringUtils::Format(ObjectivesStrings::DailyTimerFormat,
                                   static_cast<int32_t>(whole.count()),
                                   static_cast<int32_t>((left - whole).count()));
    }
    // Has to come first, because the next line moves the text away.
    data->SetHasNextRefreshText(!text.empty());
    data->SetNextRefreshText(std::move(text));
}

// --- The list.

base::Subscription ReworkedObjectivesStateList::Follow(ReworkedObjectivesStateListData& data) {
    // A new set of objectives creates new items; a change of state merely reorders the existing
    // ones.
    return ObjectivesOf({data.CategoryID})
        .SelectSwitch(SortedObjectiveItems)
        .Subscribe([&data](const ObjectiveItems& items) {
            data.SetReworkedObjectivesStateListListItems(toolkit::MakeItems(items));
        });
}

// --- Tasks.

void ReworkedObjectivesStateTasksData::SetTasks(ObjectiveItems tasks) {
    _tasks = std::move(tasks);
    SetReworkedObjectiveStateTaskListItems(toolkit::MakeItems(_tasks));
    SetShowListItems(!_tasks.empty());
    const auto stateOf = [](const ObjectiveItemPtr& task) { return task->Source->State(); };
    // Picks the first active task, or else the last one that is complete or claimable, or else the
    // first. The states Complete, Claimable, Active, Active select index 2; the first two alone
    // select index 1. A new list thus replaces the player's own choice.
    const auto active = std::ranges::find(_tasks, ObjectiveState::Active, stateOf);
    if (active != _tasks.end()) return Select(active - _tasks.begin());
    const auto last = std::find_if(_tasks.rbegin(), _tasks.rend(), [&](const auto& task) {
        return stateOf(task) == ObjectiveState::Complete ||
               stateOf(task) == ObjectiveState::Claimable;
    });
    Select(last == _tasks.rend() ? 0 : _tasks.rend() - last - 1);
}

void ReworkedObjectivesStateTasksData::AdjustSelectedTask(int offset) {
    if (_tasks.empty()) return;
    // At the first task, 0 - 1 wraps around in size_t but becomes -1 as ptrdiff_t, which is
    // clamped to 0. An empty list would give clamp an upper bound of -1, below the lower one,
    // hence the return above.
    Select(std::clamp<ptrdiff_t>(_selected + offset, 0, std::ssize(_tasks) - 1));
}

void ReworkedObjectivesStateTasksData::Select(size_t index) {
    // Goes through SelectedTask rather than _tasks[_selected], as SetTasks has already replaced
    // _tasks.
    if (SelectedTask()) SelectedTask()->SetIsItemSelected(false);
    _selected = index;
    SetHasPrevious(index > 0);
    // Written as index + 1 so that an empty list gives false; size() - 1 would wrap around.
    SetHasNext(index + 1 < _tasks.size());
    if (!_tasks.empty()) _tasks[index]->SetIsItemSelected(true);
    SetSelectedTask(_tasks.empty() ? nullptr : _tasks[index]);
}

void ReworkedObjectivesStateTasks::Bind() {
    const auto step = [this](const char* name, const char* property, int offset) {
        auto& button = MustQ<toolkit::Button>(*this, name);
        Subs.Add(button.OnClicked(
            WithClickSound([this, offset] { DataSourceOfType()->AdjustSelectedTask(offset); })));
        RegisterPropertyChangeCallback(
            property, [&button, offset](ReworkedObjectivesStateTasksData& data) {
                button.SetEnabled(offset < 0 ? data.HasPrevious() : data.HasNext());
            });
    };
    step("objectives-state-tasks__previous-task", "HasPrevious", -1);
    step("objectives-state-tasks__next-task", "HasNext", 1);
    RegisterPropertyChangeCallback("SelectedTask", [this](ReworkedObjectivesStateTasksData& data) {
        const ObjectiveItemPtr& task = data.SelectedTask();
        MustQ<ReworkedObjectivesItem>(*this, "objectives-state-tasks__selected")
            .SetDataSource(task);
        // Replaces the subscription to the former task's parts. Without a task, the empty list
        // still leads to an emission, which clears the parts shown.
        _parts = SortedObjectiveItems(task ? task->Source->SubObjectives() : ObjectiveList())
                     .Subscribe([&data](const ObjectiveItems& parts) {
                         data.SetReworkedObjectiveStateSubTaskListItems(toolkit::MakeItems(parts));
                     });
    });
}

void ReworkedObjectivesStateTasks::Dispose() {
    _parts.End();
    ReworkedObjectiveStateBase::Dispose();
}

base::Subscription ReworkedObjectivesStateTasks::Follow(ReworkedObjectivesStateTasksData& data) {
    return ObjectivesOf({data.CategoryID}).Subscribe([&data](ObjectiveList objectives) {
        // Parts of tasks can come with the category as well, but are shown below their task.
        std::erase_if(objectives,
                      [](const ObjectivePtr& objective) { return objective->IsSubObjective(); });
        data.SetTasks(MakeObjectiveItems(objectives));
    });
}

}  // namespace ui
