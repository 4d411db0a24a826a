#pragma once

#include <utility>

#include "base/Cancellation.h"
#include "base/Observable.h"
#include "base/Task.h"

namespace base {

/// Publishes the items of an observable made by `Create`. Copies refer to the same subscriber.
template <class T>
class Observer {
public:
    explicit Observer(std::shared_ptr<detail::Sink> sink) : _sink(std::move(sink)) {}

    void OnNext(const T& item) const { _sink->Next(&item); }
    void OnError(const std::exception_ptr& error) const { _sink->Error(error); }
    void OnCompleted() const { _sink->Done(); }

private:
    std::shared_ptr<detail::Sink> _sink;
};

/// Creates an observable from a function that is called with an `Observer<T>` for each
/// subscription. The subscription that it returns is ended together with the subscriber's.
template <class T, class F>
Observable<T> Create(F subscribe) {
    return Observable<T>(
        detail::Guarded([subscribe = std::move(subscribe)](std::shared_ptr<detail::Sink> sink) {
            return subscribe(Observer<T>(std::move(sink)));
        }));
}

/// Yields one item, then completes.
template <class T>
Observable<T> Return(T item) {
    return Observable<T>().StartWith(std::move(item));
}

/// Yields one item and never completes.
template <class T>
Observable<T> Constant(T item) {
    return BehaviorSubject<T>(std::move(item));
}

/// Calls `make` for each subscription and subscribes to the observable that it returns.
template <class F>
auto Defer(F make) {
    return Return(Unit()).SelectMany([make = std::move(make)](Unit) mutable { return make(); });
}

/// Yields the items of all observables. Completes when all of them have completed.
template <class T>
Observable<T> Merge(const std::vector<Observable<T>>& observables) {
    std::vector<detail::SourcePtr> sources;
    for (const auto& observable : observables) {
        sources.push_back(observable.Source());
    }
    return Observable<T>(detail::Merge(std::move(sources)));
}

template <class T, class... Others>
Observable<T> Merge(const Observable<T>& first, const Others&... others) {
    return Observable<T>(detail::Merge({first.Source(), others.Source()...}));
}

/// Yields the latest items of all observables: first when each of them has yielded one, then
/// whenever one of them changes.
template <class T>
Observable<std::vector<T>> CombineLatest(const std::vector<Observable<T>>& observables) {
    std::vector<detail::SourcePtr> sources;
    for (const auto& observable : observables) {
        sources.push_back(observable.Source());
    }
    return Observable<std::vector<T>>(detail::CombineLatest(
        std::move(sources), std::vector<detail::Copier>(observables.size(), detail::Copy<T>),
        detail::EmitAll<T>));
}

/// Like the other overload, for observables of different types. `combine` converts their latest
/// items into one.
template <class F, class... T>
requires std::invocable<F&, const T&...>
auto CombineLatest(F combine, const Observable<T>&... observables) {
    using Result = std::decay_t<std::invoke_result_t<F&, const T&...>>;
    return Observable<Result>(detail::CombineLatest(
        {observables.Source()...}, {detail::Copy<T>...},
        [combine = std::move(combine)](const std::vector<detail::Item>& latest,
                                       detail::Emitter& emit) mutable {
            const Result result = [&]<size_t... I>(std::index_sequence<I...>) {
                return combine(*static_cast<const T*>(latest[I].get())...);
            }
            (std::index_sequence_for<T...>());
            emit(&result);
        }));
}

/// Yields 0 on the main thread after `span`, then ends.
inline Observable<int64_t> Timer(Ticks span) {
    return Observable<int64_t>(detail::Timer(span, Ticks::zero()));
}

/// Counts from 0 on the main thread, once per `span`.
inline Observable<int64_t> Interval(Ticks span) {
    return Observable<int64_t>(detail::Timer(span, span));
}

/// Yields the task's result and completes, or fails with the task's error. If called on the main
/// thread, it yields there.
template <class T>
Observable<T> ToObservable(Task<T> task) {
    const ReplaySubject<T> result;
    FireAndForget<T>(
        std::move(task), [result](const std::exception_ptr& error) { result.OnError(error); },
        [result](const T& value) {
            result.OnNext(value);
            result.OnCompleted();
        });
    return result;
}

namespace detail {

template <class T>
Subscription SubscribeFirst(const Observable<T>& source, const TaskCompletionSource<T>& result) {
    return source.First().Subscribe(
        [result](const T& item) { result.TrySetResult(item); },
        [result](const std::exception_ptr& error) { result.TrySetError(error); },
        [result] {
            result.TrySetError(
                std::make_exception_ptr(InvalidOperationError("The sequence is empty")));
        });
}

}  // namespace detail

/// Returns the first item, which may already exist. Fails if the observable completes without one.
template <class T>
Task<T> FirstAsync(const Observable<T>& source) {
    const TaskCompletionSource<T> result;
    detail::SubscribeFirst(source, result).Keep();
    return result.Task();
}

/// The same, until the token is cancelled. Use it in operations that keep the source alive
/// themselves, and would otherwise wait forever if no item came.
template <class T>
Task<T> FirstAsync(Observable<T> source, CancellationToken token) {
    Subscription subscription;
    Task<T> first;
    {
        const TaskCompletionSource<T> result;
        subscription = detail::SubscribeFirst(source, result);
        first = result.Task();
    }
    const Subscription cancellation = token.Register([&subscription] { subscription.End(); });
    co_return co_await first.Inline();
}

}  // namespace base
