/*
 * Ends subscriptions by overwriting each with an empty one, on a list first taken out of the
 * member.
 */
#include "base/DisposableCollection.h"

namespace base {

DisposableCollection& DisposableCollection::operator=(DisposableCollection&& other) noexcept {
    Clear();
    _subscriptions = std::move(other._subscriptions);
    return *this;
}

DisposableCollection::~DisposableCollection() {
    // A subscription added while others end survives that `Clear`, so it is repeated until none is
    // left.
    while (!_subscriptions.empty()) {
        Clear();
    }
}

void DisposableCollection::Add(Subscription subscription) {
    if (subscription) {
        _subscriptions.push_back(std::move(subscription));
    }
}

void DisposableCollection::Clear() noexcept {
    // Ending a subscription may add to this collection or clear it.
    auto subscriptions = std::exchange(_subscriptions, {});
    for (auto& subscription : subscriptions) {
        subscription = {};
    }
}

}  // namespace base
