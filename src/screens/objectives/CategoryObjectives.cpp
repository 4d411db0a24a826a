/*
 * Queries the store for the objectives of some categories and derives their states and counts.
 * CountObjectives chains the other two functions: a new list of objectives makes SelectSwitch drop
 * the former state streams and start with those of the new list, so the counts follow both
 * additions and changes of state.
 */
#include "screens/objectives/CategoryObjectives.h"

#include <algorithm>

#include "base/Operators.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"

namespace ui {

using economy::objectives::ObjectivePtr;
using economy::objectives::ObjectiveState;
using economy::objectives::ObjectiveWithState;

base::Observable<ObjectiveList> ObjectivesOf(std::vector<std::string> categoryIDs) {
    return GameUIManager::Instance().Store.Select(
        RootSelectors::ObjectivesConnector.SelectEntitiesWhere,
        [categoryIDs = std::move(categoryIDs)](const ObjectiveWithState& objective) {
            return std::ranges::find(categoryIDs, objective.Category()) != categoryIDs.end();
        });
}

base::Observable<std::vector<ObjectiveState>> StatesOf(const ObjectiveList& objectives) {
    // Nothing would feed CombineLatest here, so an empty category gets one empty list, which
    // CountObjectives turns into 0, 0 and 0.
    if (objectives.empty()) return base::Constant(std::vector<ObjectiveState>());
    std::vector<base::Observable<ObjectiveState>> states;
    for (const ObjectivePtr& objective : objectives) {
        states.push_back(objective->StateAsObservable());
    }
    return base::CombineLatest(states);
}

base::Observable<ObjectiveCounts> CountObjectives(std::vector<std::string> categoryIDs) {
    return ObjectivesOf(std::move(categoryIDs))
        .SelectSwitch(StatesOf)
        .Select([](const std::vector<ObjectiveState>& states) {
            const auto count = [&](ObjectiveState state) {
                return static_cast<int>(std::ranges::count(states, state));
            };
            // Done includes what can be claimed: one Claimable, one Complete and one Active give
            // 1, 2 and 3.
            const int claimable = count(ObjectiveState::Claimable);
            return ObjectiveCounts{claimable, claimable + count(ObjectiveState::Complete),
                                   static_cast<int>(states.size())};
        })
        .DistinctUntilChanged();
}

}  // namespace ui
