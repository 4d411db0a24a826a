#pragma once

#include <memory>

#include "base/Task.h"

namespace engine {

/// The way in which the phone's store asks for a review within the app. Main thread.
class StoreReview {
public:
    virtual ~StoreReview() = default;

    /// The device's own, or what `SetCurrent` has put in its place until it is given null. A
    /// desktop has none: both operations fail.
    static StoreReview& Current();
    static void SetCurrent(std::shared_ptr<StoreReview> service);

    /// Fails where the store doesn't want to ask. The result belongs to the store.
    virtual base::Task<std::shared_ptr<void>> RequestReviewFlow() = 0;
    /// Ends once the player is back, who may have written a review or not.
    virtual base::Task<> LaunchReviewFlow(std::shared_ptr<void> reviewInfo) = 0;
};

}  // namespace engine
