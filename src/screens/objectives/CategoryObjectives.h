#pragma once

#include <string>
#include <vector>

#include "base/Observable.h"
#include "economy/objectives/ObjectiveWithState.h"

namespace ui {

using ObjectiveList = std::vector<economy::objectives::ObjectivePtr>;

/// Those of all the categories, now and whenever there are others. That one of them has come
/// further is for itself to tell.
base::Observable<ObjectiveList> ObjectivesOf(std::vector<std::string> categoryIDs);

/// Their states, in their order, whenever one changes.
base::Observable<std::vector<economy::objectives::ObjectiveState>> StatesOf(
    const ObjectiveList& objectives);

struct ObjectiveCounts {
    int Claimable = 0;
    int Done = 0;  ///< claimed or not
    int Total = 0;

    bool operator==(const ObjectiveCounts&) const = default;
};

/// Of all the categories together.
base::Observable<ObjectiveCounts> CountObjectives(std::vector<std::string> categoryIDs);

}  // namespace ui
