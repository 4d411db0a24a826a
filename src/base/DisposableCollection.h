#pragma once

#include <concepts>
#include <memory>
#include <vector>

#include "base/Subscription.h"

namespace base {

/// The subscriptions of one owner. `Clear` and the destructor end them in the order in which they
/// were added; after `Clear` new ones can be added. Declare the collection as the owner's last
/// member: it is then destroyed first, while everything that the callbacks use still exists. Not
/// thread-safe.
class DisposableCollection {
public:
    DisposableCollection() = default;
    DisposableCollection(DisposableCollection&&) = default;
    DisposableCollection& operator=(DisposableCollection&& other) noexcept;
    ~DisposableCollection();

    void Add(Subscription subscription);

    /// Keeps a resource alive until the subscriptions end.
    template <class T>
    requires(!std::convertible_to<T, Subscription>) void Add(T resource) {
        Add(Subscription(
            [held = std::make_shared<T>(std::move(resource))]() mutable { held = nullptr; }));
    }

    /// Ends all subscriptions. If one of them fails to end, the error is reported and the others
    /// still end. Subscriptions that are added meanwhile are kept.
    void Clear() noexcept;

    size_t Count() const { return _subscriptions.size(); }

private:
    std::vector<Subscription> _subscriptions;
};

/// An object whose subscriptions can be ended from outside.
class IWithSubscriptions {
public:
    virtual ~IWithSubscriptions() = default;
    virtual void ClearSubscriptions() = 0;
};

/// A base class for owners of subscriptions. If callbacks of a derived class could run while its
/// members are being destroyed, call `ClearSubscriptions` in its destructor.
class WithSubscriptions : public IWithSubscriptions {
public:
    void ClearSubscriptions() override { Subs.Clear(); }

protected:
    DisposableCollection Subs;
};

}  // namespace base
