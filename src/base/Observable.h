#pragma once

#include "base/ObservableCore.h"

namespace base {

/// The item of a stream that only says "now".
struct Unit {
    bool operator==(const Unit&) const = default;
};

/// Calls back when an item arrives, on the thread that publishes it, until the subscription ends;
/// after an error or the end nothing follows. Shared handle; a default-made one is empty: it ends
/// at once.
///
/// An exception thrown by a subscriber reaches the publisher. Operators stand in `Operators.h`.
template <class T>
class Observable {
public:
    using ItemType = T;

    Observable() = default;
    explicit Observable(detail::SourcePtr source) : _source(std::move(source)) {}

    /// `next` takes the item, or nothing. An error without a callback is logged.
    template <class Next>
    Subscription Subscribe(Next next, std::function<void(const std::exception_ptr&)> error = {},
                           std::function<void()> done = {}) const {
        return detail::Subscribe(
            _source,
            [next = std::move(next)](const void* item) mutable {
                if constexpr (std::is_invocable_v<Next&, const T&>) {
                    next(*static_cast<const T*>(item));
                } else {
                    next();
                }
            },
            std::move(error), std::move(done));
    }

    /// Each item turned into another.
    template <class F>
    auto Select(F map) const {
        using U = std::decay_t<std::invoke_result_t<F&, const T&>>;
        return Observable<U>(detail::Map(
            _source, [map = std::move(map)](const void* item, detail::Emitter& emit) mutable {
                const U result = map(*static_cast<const T*>(item));
                emit(&result);
            }));
    }

    /// The items that pass the test.
    template <class F>
    Observable Where(F test) const {
        return Observable(
            detail::Filter(_source, [test = std::move(test)](const void* item) mutable -> bool {
                return test(*static_cast<const T*>(item));
            }));
    }

    const detail::SourcePtr& Source() const { return _source; }

protected:
    detail::SourcePtr _source;
};

/// Publishes to those who are subscribed now. Keep it private and hand out the `Observable`. Shared
/// handle.
template <class T>
class Subject : public Observable<T> {
public:
    Subject() : Observable<T>(std::make_shared<detail::SubjectCore>()) {}

    void OnNext(const T& item) const { Core().Next(&item); }
    void OnError(const std::exception_ptr& error) const { Core().Error(error); }
    void OnCompleted() const { Core().Done(); }
    bool HasObservers() const { return Core().HasObservers(); }

protected:
    explicit Subject(detail::Item latest)
        : Observable<T>(std::make_shared<detail::SubjectCore>(detail::Copy<T>, std::move(latest))) {
    }

    detail::SubjectCore& Core() const { return static_cast<detail::SubjectCore&>(*this->_source); }
};

/// Keeps the latest item and gives it to each new subscriber; there is none before the first.
template <class T>
class ReplaySubject : public Subject<T> {
public:
    ReplaySubject() : ReplaySubject(nullptr) {}

    void OnNext(T item) const { this->Core().Publish(std::make_shared<const T>(std::move(item))); }

protected:
    explicit ReplaySubject(detail::Item latest) : Subject<T>(std::move(latest)) {}
};

/// Always has a value, which each new subscriber receives at once.
template <class T>
class BehaviorSubject : public ReplaySubject<T> {
public:
    explicit BehaviorSubject(T value = T())
        : ReplaySubject<T>(std::make_shared<const T>(std::move(value))) {}

    T Value() const { return *std::static_pointer_cast<const T>(this->Core().Latest()); }
};

}  // namespace base
