#pragma once

#include <optional>

#include "base/Equal.h"
#include "base/ObservableCore.h"

namespace base {

template <class T>
class Subject;

/// The item of a stream that only signals that something happened.
struct Unit {
    bool operator==(const Unit&) const = default;
};

/// A stream of items. Calls its subscribers on the thread that publishes an item, until the
/// subscription ends; nothing follows an error or the completion. Copies refer to the same stream.
/// A default-constructed observable is empty: it completes immediately.
///
/// An exception thrown by a subscriber propagates to the publisher. `Operators.h` has functions
/// that create and combine observables.
template <class T>
class Observable {
public:
    using ItemType = T;

    Observable() = default;
    explicit Observable(detail::SourcePtr source) : _source(std::move(source)) {}

    /// `next` takes the item or no argument. Without an `error` callback, errors are reported as
    /// unhandled.
    template <class Next>
    Subscription Subscribe(Next next, std::function<void(const std::exception_ptr&)> error = {},
                           std::function<void()> done = {}) const {
        return detail::Subscribe(
            _source,
            [next = std::move(next)](const void* item) mutable {
                if constexpr (std::is_invocable_v<Next&, const T&>) {
                    next(Cast(item));
                } else {
                    next();
                }
            },
            std::move(error), std::move(done));
    }

    /// Converts each item with `map`. As with all operators, an exception thrown by the function
    /// ends the stream with that error.
    template <class F>
    auto Select(F map) const {
        using U = std::decay_t<std::invoke_result_t<F&, const T&>>;
        return Observable<U>(detail::Map(
            _source, [map = std::move(map)](const void* item, detail::Emitter& emit) mutable {
                const U result = map(Cast(item));
                emit(&result);
            }));
    }

    /// Like `Select`, for a function that returns a pointer or an optional. Skips results without a
    /// value.
    template <class F>
    auto SelectNotNull(F map) const {
        using U = std::decay_t<decltype(*std::declval<std::invoke_result_t<F&, const T&>&>())>;
        return Observable<U>(detail::Map(
            _source, [map = std::move(map)](const void* item, detail::Emitter& emit) mutable {
                if (const auto result = map(Cast(item))) {
                    emit(&*result);
                }
            }));
    }

    /// Passes on the items for which `test` returns true.
    template <class F>
    Observable Where(F test) const {
        return Observable(
            detail::Filter(_source, [test = std::move(test)](const void* item) mutable -> bool {
                return test(Cast(item));
            }));
    }

    /// Skips null items.
    Observable WhereNotNull() const {
        return Where([](const T& item) { return item != nullptr; });
    }

    /// Skips items that equal the previous one.
    template <class F = bool (*)(const T&, const T&)>
    Observable DistinctUntilChanged(F equal = &Equal<T>) const {
        return Observable(detail::Filter(
            _source,
            [equal = std::move(equal), last = std::optional<T>()](const void* item) mutable {
                if (last && equal(*last, Cast(item))) {
                    return false;
                }
                last.emplace(Cast(item));
                return true;
            },
            true));
    }

    /// Calls `f` with each item before passing it on.
    template <class F>
    Observable Do(F f) const {
        return Observable(detail::Map(
            _source, [f = std::move(f)](const void* item, detail::Emitter& emit) mutable {
                f(Cast(item));
                emit(item);
            }));
    }

    Observable Skip(size_t count) const {
        return Observable(detail::Filter(
            _source, [count](const void*) mutable { return count == 0 || count-- == 0; }, true));
    }

    /// Completes after one item.
    Observable First() const { return Observable(detail::First(_source)); }

    Observable StartWith(T item) const {
        return Observable(detail::StartWith(_source, std::make_shared<const T>(std::move(item))));
    }

    /// Yields each item together with the previous one.
    Observable<std::pair<T, T>> Pairwise() const {
        return Observable<std::pair<T, T>>(detail::Pairwise(
            _source, detail::Copy<T>,
            [](const std::vector<detail::Item>& latest, detail::Emitter& emit) {
                const std::pair<T, T> pair(Cast(latest[0].get()), Cast(latest[1].get()));
                emit(&pair);
            }));
    }

    /// Subscribes again whenever the source fails.
    Observable Retry() const { return Observable(detail::Retry(_source)); }

    /// Calls `select` for each item and yields the items of all observables that it returns.
    template <class F>
    auto SelectMany(F select) const {
        return Observable<typename std::invoke_result_t<F&, const T&>::ItemType>(
            detail::SelectMany(_source, Selector(std::move(select)), false));
    }

    /// Like `SelectMany`, but only follows the newest observable. If that one is empty, nothing is
    /// yielded until the next item.
    template <class F>
    auto SelectSwitch(F select) const {
        return Observable<typename std::invoke_result_t<F&, const T&>::ItemType>(
            detail::SelectMany(_source, Selector(std::move(select)), true));
    }

    /// Delivers each item on the main thread in a separate job, even if it was published there.
    Observable ObserveOnMainThread() const {
        return Observable(detail::ObserveOnMainThread(_source, detail::Copy<T>));
    }

    /// Yields the latest item once `span` has passed without a newer one. Delivers on the main
    /// thread, as do all operators that wait.
    Observable Debounce(Ticks span) const {
        return Observable(detail::InWindows(_source, {span, true, detail::Copy<T>, EmitLast}));
    }

    /// Yields the latest item in the frame after it was published.
    Observable DebounceFrame() const { return Debounce(Ticks::zero()); }

    /// Collects the items that arrive within `span` of the first one and yields them as a list.
    Observable<std::vector<T>> Buffer(Ticks span) const {
        return Observable<std::vector<T>>(
            detail::InWindows(_source, {span, false, detail::Copy<T>, detail::EmitAll<T>}));
    }

    /// Passes items, errors and the completion on to `target`.
    Subscription ForwardTo(const Subject<T>& target) const {
        return detail::Subscribe(_source, target.Sink());
    }

    const detail::SourcePtr& Source() const { return _source; }

protected:
    detail::SourcePtr _source;

private:
    static const T& Cast(const void* item) { return *static_cast<const T*>(item); }

    static void EmitLast(const std::vector<detail::Item>& items, detail::Emitter& emit) {
        emit(items.back().get());
    }

    template <class F>
    static detail::Selector Selector(F select) {
        return [select = std::move(select)](const void* item) mutable {
            return select(Cast(item)).Source();
        };
    }
};

/// Publishes items to its current subscribers. Keep the subject private and expose it as an
/// `Observable`. Copies refer to the same stream.
template <class T>
class Subject : public Observable<T> {
public:
    Subject() : Observable<T>(std::make_shared<detail::SubjectCore>()) {}

    void OnNext(const T& item) const { Core().Next(&item); }
    void OnError(const std::exception_ptr& error) const { Core().Error(error); }
    void OnCompleted() const { Core().Done(); }
    bool HasObservers() const { return Core().HasObservers(); }

    std::shared_ptr<detail::Sink> Sink() const {
        return std::static_pointer_cast<detail::SubjectCore>(this->_source);
    }

protected:
    explicit Subject(detail::Item latest)
        : Observable<T>(std::make_shared<detail::SubjectCore>(detail::Copy<T>, std::move(latest))) {
    }

    detail::SubjectCore& Core() const { return static_cast<detail::SubjectCore&>(*this->_source); }
};

/// Keeps the latest item, if there is one, and delivers it to each new subscriber.
template <class T>
class ReplaySubject : public Subject<T> {
public:
    ReplaySubject() : ReplaySubject(nullptr) {}

    void OnNext(T item) const { this->Core().Publish(std::make_shared<const T>(std::move(item))); }

protected:
    explicit ReplaySubject(detail::Item latest) : Subject<T>(std::move(latest)) {}
};

/// Always has a value, which each new subscriber receives immediately.
template <class T>
class BehaviorSubject : public ReplaySubject<T> {
public:
    explicit BehaviorSubject(T value = T())
        : ReplaySubject<T>(std::make_shared<const T>(std::move(value))) {}

    T Value() const { return *Latest(); }
    /// Returns the value without copying it. For large values that are read often.
    std::shared_ptr<const T> Latest() const {
        return std::static_pointer_cast<const T>(this->Core().Latest());
    }

    /// Publishes the value if it differs from the current one. `OnNext` always publishes.
    void SetValue(T value) const {
        if (!Equal(*Latest(), value)) {
            this->OnNext(std::move(value));
        }
    }
};

}  // namespace base
