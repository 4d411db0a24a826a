#pragma once

#include "screens/objectives/ReworkedObjectivesItem.h"

namespace ui {

/// What a tab of objectives shows: those of one category.
class ReworkedObjectiveStateData : public VisualElementData {
public:
    explicit ReworkedObjectiveStateData(std::string categoryID)
        : CategoryID(std::move(categoryID)) {}

    const std::string CategoryID;
};

/// The element of such a tab. It is made anew whenever the tab is chosen.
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
    /// Fills the data with the category's objectives until that ends.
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

/// Objectives as panels, in the order that they have, with the time until there are new ones.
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

/// Objectives as lines: first what can be claimed, last what has been.
class ReworkedObjectivesStateList
    : public ReworkedObjectiveStateBase<ReworkedObjectivesStateListData> {
protected:
    base::Subscription Follow(ReworkedObjectivesStateListData& data) override;
};

class ReworkedObjectivesStateTasksData : public ReworkedObjectiveStateData {
public:
    using ReworkedObjectiveStateData::ReworkedObjectiveStateData;

    /// Chooses the one that far from the chosen one, as far as there are any.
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

/// Objectives one after the other, of which one is chosen: "objectives-state-tasks__selected" shows
/// it, and a list what it is made of. The buttons "objectives-state-tasks__previous-task" and
/// "…next-task" lead to its neighbours.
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
