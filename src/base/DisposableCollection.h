#pragma once

#include <vector>

#include "base/Subscription.h"

namespace base {

/// The subscriptions of one owner, ended together in the order in which they were made: by `Clear`,
/// after which it takes new ones, and by its destructor. As the owner's last member it ends them
/// before anything that their callbacks use is gone. One thread at a time.
class DisposableCollection {
public:
    DisposableCollection() = default;
    DisposableCollection(DisposableCollection&&) = default;
    DisposableCollection& operator=(DisposableCollection&& other) noexcept;
    ~DisposableCollection();

    void Add(Subscription subscription);

    /// An error in one subscription's end is reported and doesn't keep the others. What is added
    /// meanwhile stays.
    void Clear() noexcept;

    size_t Count() const { return _subscriptions.size(); }

private:
    std::vector<Subscription> _subscriptions;
};

}  // namespace base
