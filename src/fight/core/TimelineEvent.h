#pragma once

#include <string>

#include "base/Fields.h"

namespace fight {

/// Maps an event name to the timeline that is played for it.
struct TimelineEvent {
    static constexpr int MaxNumInstances = 8;

    std::string EventName;
    std::string PlayerAsset;  ///< the address of a template with a `TimelineDirector`
    int NumInstances = 1;     ///< how many may run at once
    FIELDS(TimelineEvent, EventName, PlayerAsset, NumInstances)
};

}  // namespace fight
