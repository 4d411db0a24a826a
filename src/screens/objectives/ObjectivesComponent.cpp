/*
 * Shows the store's checklist and edits it. The static methods change the store and touch no
 * element; a bound ObjectivesComponent hears of the new list through its subscription and rebuilds
 * its lines, so edits work without a component on screen.
 */
#include "screens/objectives/ObjectivesComponent.h"

#include <algorithm>

#include "toolkit/controls/Label.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {
namespace {

/// Lets `edit` change the store's list.
template <class F>
void EditList(F edit) {
    auto& store = GameUIManager::Instance().Store;
    // Edits a copy and dispatches it whole, so the store's list changes through the action alone.
    auto objectives = store.State()->ObjectivesList;
    edit(objectives);
    store.Dispatch(SetObjectivesList(std::move(objectives)));
}

}  // namespace

void ObjectivesCheckbox::SetData(bool isChecked, const std::string& text) {
    SetChecked(isChecked);
    MustQ<toolkit::Label>(*this).SetText(text);
}

void ObjectivesCheckbox::SetChecked(bool isChecked) {
    _isChecked = isChecked;
    SetVisible(Q("icon"), isChecked);
}

void ObjectivesComponent::Bind() {
    Subs.Add(GameUIManager::Instance()
                 .Store.Select(RootSelectors::SelectObjectivesList)
                 .Subscribe([this](const std::vector<Objective>& all) { Show(all); }));
}

void ObjectivesComponent::Show(const std::vector<Objective>& objectives) {
    auto& list = MustQ(*this, "checklist-container");
    // Rebuilds every line from the store, so a check mark set by ToggleCheckbox, which doesn't
    // reach the store, is lost at the next change.
    list.Clear();
    for (const Objective& objective : objectives) {
        AddInstance<ObjectivesCheckbox>(list).SetData(objective.IsCompleted, objective.Name);
    }
}

void ObjectivesComponent::AddObjective(Objective objective) {
    EditList([&](auto& objectives) { objectives.push_back(std::move(objective)); });
}

void ObjectivesComponent::RemoveObjective(const Objective& objective) {
    EditList([&](auto& objectives) {
        const auto found = std::ranges::find(objectives, objective);
        // Without a match, the list is dispatched unchanged.
        if (found != objectives.end()) objectives.erase(found);
    });
}

void ObjectivesComponent::RemoveObjective(size_t index) {
    EditList([index](auto& objectives) {
        objectives.erase(objectives.begin() + static_cast<ptrdiff_t>(index));
    });
}

}  // namespace ui
