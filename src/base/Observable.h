#pragma once

#include <optional>

#include "base/Equal.h"
#include "base/ObservableCore.h"

namespace base {

template <class T>
class Subject;

/// The item of a stream that only says "now".
struct Unit {
    bool operator==(const Unit&) const = default;
};

/// Calls back when an item arrives, on the thread that publishes it, until the subscription ends;
/// after an error or the end nothing follows. Shared handle; a default-made one is empty: it ends
/// at once.
///
/// An exception thrown by a subscriber reaches the publisher. `Operators.h` has the ways to make
/// and to combine observables.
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
                    next(Cast(item));
                } else {
                    next();
                }
            },
            std::move(error), std::move(done));
    }

    /// Each item turned into another. An error thrown by any operator's function ends the stream
    /// with it.
    template <class F>
    auto Select(F map) const {
        using U = std::decay_t<std::invoke_result_t<F&, const T&>>;
        return Observable<U>(detail::Map(
            _source, [map = std::move(map)](const void* item, detail::Emitter& emit) mutable {
                const U result = map(Cast(item));
                emit(&result);
            }));
    }

    /// As `Select`, for a function that returns a pointer or an option: what has no value is left
    /// out.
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

    /// The items that pass the test.
    template <class F>
    Observable Where(F test) const {
        return Observable(
            detail::Filter(_source, [test = std::move(test)](const void* item) mutable -> bool {
                return test(Cast(item));
            }));
    }

    /// The items that aren't null.
    Observable WhereNotNull() const {
        return Where([](const T& item) { return item != nullptr; });
    }

    /// Leaves out an item that equals the one before it.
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

    /// Ends after one item.
    Observable First() const { return Observable(detail::First(_source)); }

    Observable StartWith(T item) const {
        return Observable(detail::StartWith(_source, std::make_shared<const T>(std::move(item))));
    }

    /// Each item with the one before it.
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

    /// What the observables yield that `select` makes of the items.
    template <class F>
    auto SelectMany(F select) const {
        return Observable<typename std::invoke_result_t<F&, const T&>::ItemType>(
            detail::SelectMany(_source, Selector(std::move(select)), false));
    }

    /// As `SelectMany`, but of the newest observable alone. An empty one silences the one before
    /// it.
    template <class F>
    auto SelectSwitch(F select) const {
        return Observable<typename std::invoke_result_t<F&, const T&>::ItemType>(
            detail::SelectMany(_source, Selector(std::move(select)), true));
    }

    /// Delivers on the main thread, always in a job of its own, even what is published there.
    Observable ObserveOnMainThread() const {
        return Observable(detail::ObserveOnMainThread(_source, detail::Copy<T>));
    }

    /// An item once `span` has passed without a newer one. On the main thread, as all that waits.
    Observable Debounce(Ticks span) const {
        return Observable(detail::InWindows(_source, {span, true, detail::Copy<T>, EmitLast}));
    }

    /// The latest item, in the frame after it came.
    Observable DebounceFrame() const { return Debounce(Ticks::zero()); }

    /// The items that come within `span` of the first of them, as a list.
    Observable<std::vector<T>> Buffer(Ticks span) const {
        return Observable<std::vector<T>>(
            detail::InWindows(_source, {span, false, detail::Copy<T>, detail::EmitAll<T>}));
    }

    /// Passes everything on to `target`, the end too.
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

    std::shared_ptr<detail::Sink> Sink() const {
        return std::static_pointer_cast<detail::SubjectCore>(this->_source);
    }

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

    T Value() const { return *Latest(); }
    /// The value without a copy of it, for large ones that are read often.
    std::shared_ptr<const T> Latest() const {
        return std::static_pointer_cast<const T>(this->Core().Latest());
    }

    /// Publishes a value that differs from the present one. `OnNext` publishes any.
    void SetValue(T value) const {
        if (!Equal(*Latest(), value)) {
            this->OnNext(std::move(value));
        }
    }
};

}  // namespace base
