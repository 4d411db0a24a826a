#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <utility>

#include "base/Observable.h"

namespace platform {

/// A record that is changed in two steps: first `Set` is called for all objects that change
/// together, then `Publish`. This way, subscribers to one of them find the others up to date.
template <class T>
class Staged {
public:
    const T& operator*() const { return *_present; }
    const T* operator->() const { return _present.get(); }

    /// If T is comparable, an equal value changes nothing.
    void Set(T value) {
        if constexpr (std::equality_comparable<T>) {
            if (*_present == value) return;
        }
        _present = std::make_shared<const T>(std::move(value));
        _isTold = false;
    }
    /// Publishes the record if it has changed since the last call.
    void Publish() const {
        if (!std::exchange(_isTold, true)) _published.OnNext(_present);
    }

    base::Observable<std::shared_ptr<const T>> AsObservable() const { return _published; }
    /// Publishes what `read` (a member or a function) returns for the record, immediately and after
    /// each `Publish`.
    template <class F>
    auto Observe(F read) const {
        return _published.Select(
            [read](const std::shared_ptr<const T>& record) { return std::invoke(read, *record); });
    }

private:
    std::shared_ptr<const T> _present = std::make_shared<const T>();
    mutable bool _isTold = true;
    const base::BehaviorSubject<std::shared_ptr<const T>> _published{_present};
};

}  // namespace platform
