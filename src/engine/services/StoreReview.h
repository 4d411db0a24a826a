#pragma once

#include <memory>

#include "base/Task.h"

namespace engine {

/// Lets the phone's store ask for a review within the app. Main thread only.
class StoreReview {
public:
    virtual ~StoreReview() = default;

    /// Returns the device's own implementation, or the one that was passed to `SetCurrent`. Passing
    /// null restores the device's own. On a desktop, both operations fail.
    static StoreReview& Current();
    static void SetCurrent(std::shared_ptr<StoreReview> service);

    /// Fails if the store doesn't want to ask. The result is an object of the store, to be passed
    /// to `LaunchReviewFlow`.
    virtual base::Task<std::shared_ptr<void>> RequestReviewFlow() = 0;
    /// Completes when the player is back, whether or not they have written a review.
    virtual base::Task<> LaunchReviewFlow(std::shared_ptr<void> reviewInfo) = 0;
};

}  // namespace engine
