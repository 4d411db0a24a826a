#include "screens/objectives/ObjectivesComponent.h"

#include <algorithm>

#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

void ObjectivesComponent::Bind() {
    Subs.Add(GameUIManager::Instance()
                 .Store.Select(RootSelectors::SelectObjectivesList)
                 .Subscribe([this](const std::vector<Objective>& all) { Show(all); }));
}

void ObjectivesComponent::Show(const std::vector<Objective>& objectives) {
    auto& list = MustQ(*this, "checklist-container");
    list.Clear();
    for (const Objective& objective : objectives) {
        auto& box = AddInstance(list, "ObjectivesCheckbox");
        WriteText(box, "label", objective.Name);
        SetVisible(box.Q("icon"), objective.IsCompleted);
    }
}

void ObjectivesComponent::AddObjective(Objective objective) {
    auto& store = GameUIManager::Instance().Store;
    auto all = store.State()->ObjectivesList;
    all.push_back(std::move(objective));
    store.Dispatch(SetObjectivesList(std::move(all)));
}

void ObjectivesComponent::RemoveObjective(const Objective& objective) {
    auto& store = GameUIManager::Instance().Store;
    auto all = store.State()->ObjectivesList;
    const auto found = std::ranges::find(all, objective);
    if (found == all.end()) return;
    all.erase(found);
    store.Dispatch(SetObjectivesList(std::move(all)));
}

}  // namespace ui
