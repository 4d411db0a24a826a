#pragma once

#include <string>
#include <vector>

#include "base/Observable.h"
#include "economy/objectives/ObjectiveWithState.h"

namespace ui {

using ObjectiveList = std::vector<economy::objectives::ObjectivePtr>;

/// Emits the objectives of all the categories, first at once and then whenever objectives are added
/// or removed. Changes within an objective aren't reported; observe the objective for those.
base::Observable<ObjectiveList> ObjectivesOf(std::vector<std::string> categoryIDs);

/// Emits the states of the objectives, in the same order, whenever one of them changes.
base::Observable<std::vector<economy::objectives::ObjectiveState>> StatesOf(
    const ObjectiveList& objectives);

struct ObjectiveCounts {
    int Claimable = 0;
    int Done = 0;  ///< completed, whether claimed or not
    int Total = 0;

    bool operator==(const ObjectiveCounts&) const = default;
};

/// Counts the objectives of all the categories together.
base::Observable<ObjectiveCounts> CountObjectives(std::vector<std::string> categoryIDs);

}  // namespace ui
