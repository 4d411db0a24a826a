#pragma once

#include "screens/objectives/ReworkedObjectivesItem.h"

namespace ui {

/// Data of a tab that shows the objectives of one category.
class ReworkedObjectiveStateData : public VisualElementData {
public:
    explicit ReworkedObjectiveStateData(std::string categoryID)
        : CategoryID(std::move(categoryID)) {}

    const std::string CategoryID;
};

/// Base class of the content of these tabs. A new element is created each time a tab is selected.
template <std::derived_from<ReworkedObjectiveStateData> T>
class ReworkedObjectiveStateBase : public VisualElementWithSubscriptionsOf<T> {
protected:
    bool OnDataSourceChanged(T* data) override {
        if (data) _objectives = Follow(*data);
        return data;
    }
    void Dispose() override {
        _objectives.End();
        VisualElementWithSubscriptionsOf<T>::Dispose();
    }
    /// Keeps `data` up to date with the category's objectives until the subscription ends.
    virtual base::Subscription Follow(T& data) = 0;

private:
    base::Subscription _objectives;
};

class ReworkedObjectivesStateDailyData : public ReworkedObjectiveStateData {
public:
    using ReworkedObjectiveStateData::ReworkedObjectiveStateData;

    UI_PROP(toolkit::ItemsPtr, ReworkedObjectiveStateDailyListItems)
    UI_PROP(std::string, NextRefreshText)
    UI_PROP(bool, HasNextRefreshText, false)
};

/// Shows objectives as panels, in their original order, with the time until the next refresh.
class ReworkedObjectivesStateDaily
    : public ReworkedObjectiveStateBase<ReworkedObjectivesStateDailyData> {
protected:
    void Bind() override;
    base::Subscription Follow(ReworkedObjectivesStateDailyData& data) override;

private:
    void ShowNextRefresh();
};

class ReworkedObjectivesStateListData : public ReworkedObjectiveStateData {
public:
    using ReworkedObjectiveStateData::ReworkedObjectiveStateData;

    UI_PROP(toolkit::ItemsPtr, ReworkedObjectivesStateListListItems)
};

/// Shows objectives as rows: those that can be claimed first, claimed ones last.
class ReworkedObjectivesStateList
    : public ReworkedObjectiveStateBase<ReworkedObjectivesStateListData> {
protected:
    base::Subscription Follow(ReworkedObjectivesStateListData& data) override;
};

class ReworkedObjectivesStateTasksData : public ReworkedObjectiveStateData {
public:
    using ReworkedObjectiveStateData::ReworkedObjectiveStateData;

    /// Moves the selection by `offset`, at most to the first or last task.
    void AdjustSelectedTask(int offset);
    void SetTasks(ObjectiveItems tasks);

    UI_PROP(toolkit::ItemsPtr, ReworkedObjectiveStateTaskListItems)
    UI_PROP(bool, ShowListItems, false)
    UI_PROP(ObjectiveItemPtr, SelectedTask)
    UI_PROP(bool, HasPrevious, false)
    UI_PROP(bool, HasNext, false)
    UI_PROP(toolkit::ItemsPtr, ReworkedObjectiveStateSubTaskListItems)

private:
    void Select(size_t index);

    ObjectiveItems _tasks;
    size_t _selected = 0;
};

/// Shows a series of tasks. The selected one is in "objectives-state-tasks__selected", with a list
/// of its steps. The buttons "objectives-state-tasks__previous-task" and "…next-task" select its
/// neighbors.
class ReworkedObjectivesStateTasks
    : public ReworkedObjectiveStateBase<ReworkedObjectivesStateTasksData> {
protected:
    void Bind() override;
    void Dispose() override;
    base::Subscription Follow(ReworkedObjectivesStateTasksData& data) override;

private:
    base::Subscription _parts;
};

}  // namespace ui
