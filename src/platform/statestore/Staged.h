#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <utility>

#include "base/Observable.h"

namespace platform {

/// A record that changes in two steps: `Set`, once for all objects that change together, and then
/// `Publish`. So whoever hears of one change finds the others made.
template <class T>
class Staged {
public:
    const T& operator*() const { return *_present; }
    const T* operator->() const { return _present.get(); }

    /// A value that equals the present one changes nothing, where it can be compared.
    void Set(T value) {
        if constexpr (std::equality_comparable<T>) {
            if (*_present == value) return;
        }
        _present = std::make_shared<const T>(std::move(value));
        _isTold = false;
    }
    /// Publishes what has changed since the last time, if anything has.
    void Publish() const {
        if (!std::exchange(_isTold, true)) _published.OnNext(_present);
    }

    base::Observable<std::shared_ptr<const T>> AsObservable() const { return _published; }
    /// What `read` takes from the record, a member or a function: now and with each publication.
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
