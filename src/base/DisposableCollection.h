#pragma once

#include <concepts>
#include <memory>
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

    /// Holds anything else that is to go with the subscriptions.
    template <class T>
        requires(!std::convertible_to<T, Subscription>)
    void Add(T resource) {
        Add(Subscription(
            [held = std::make_shared<T>(std::move(resource))]() mutable { held = nullptr; }));
    }

    /// An error in one subscription's end is reported and doesn't keep the others. What is added
    /// meanwhile stays.
    void Clear() noexcept;

    size_t Count() const { return _subscriptions.size(); }

private:
    std::vector<Subscription> _subscriptions;
};

/// Whoever holds subscriptions that can be ended from outside.
class IWithSubscriptions {
public:
    virtual ~IWithSubscriptions() = default;
    virtual void ClearSubscriptions() = 0;
};

/// A base for such owners. A derived class whose callbacks could run while its members are being
/// destroyed calls `ClearSubscriptions` in its destructor.
class WithSubscriptions : public IWithSubscriptions {
public:
    void ClearSubscriptions() override { Subs.Clear(); }

protected:
    DisposableCollection Subs;
};

}  // namespace base
