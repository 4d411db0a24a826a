/*
 * Wraps an observable so that a handler hears of each subscription, value, error, completion and
 * disposal on its way to the real observer. A call of `Spy` creates one context and one count of
 * subscriptions, which the callbacks of all subscriptions share. Most events first write the
 * current thread and count into the context and then hand it to the handler, so the context holds
 * just the latest numbers, whichever subscription they come from. The logging overload supplies a
 * handler that turns these events into text.
 */
#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <string>
#include <tuple>
#include <typeinfo>

#include "base/Operators.h"
#include "platform/core/Logger.h"

namespace platform {

/// The state of a spied observable, shared by all its subscriptions. Threads are numbered in the
/// order in which they first appear.
class SpyContext {
public:
    explicit SpyContext(std::string operationName);

    // Returns the context itself, so that the call can stand where a handler expects its argument.
    SpyContext& OnSubsription();
    SpyContext& RecordCurrentThread(int32_t subscriptionCount);

    const std::string OperationName;
    // Each field is atomic by itself, because subscriptions on different threads may write while a
    // handler reads.
    std::atomic<int32_t> SubscriptionCount = 0;
    std::atomic<int32_t> ObtentionThreadId;
    // Stays 0 until the first subscription, since thread numbers start at 1.
    std::atomic<int32_t> SubscriptionThreadId = 0;
    std::atomic<int32_t> CurrentThreadId;
};

/// Receives the events of a spied observable, on the thread where they happen.
template <class T>
class ISpyHandler {
public:
    virtual ~ISpyHandler() = default;

    virtual void OnObtain(const SpyContext& context) = 0;
    virtual void OnSubscribeBegin(const SpyContext& context) = 0;
    virtual void OnSubscribeEnd(const SpyContext& context) = 0;
    virtual void OnNext(const SpyContext& context, const T& value) = 0;
    virtual void OnError(const SpyContext& context, const std::exception_ptr& error) = 0;
    virtual void OnCompleted(const SpyContext& context) = 0;
    virtual void OnDispose(const SpyContext& context) = 0;
};

/// Logs a line for each event.
template <class T>
class SpyLoggerHandler : public ISpyHandler<T> {
public:
    explicit SpyLoggerHandler(std::shared_ptr<Logger> logger) : _logger(std::move(logger)) {}

    // Replace it before the handler is in use: `OnNext` reads it without a lock.
    std::function<std::string(const T&)> OnNextFormatter = &Text<T>;

    void OnObtain(const SpyContext& c) override {
        Write(LogLevel::Info, c, "Observable obtained on Thread: {0}", c.ObtentionThreadId.load());
    }
    void OnSubscribeBegin(const SpyContext& c) override {
        Write(LogLevel::Info, c, "Subscribed to on Thread: {0}", c.SubscriptionThreadId.load());
    }
    void OnSubscribeEnd(const SpyContext& c) override {
        Write(LogLevel::Info, c, "Subscription ended on Thread: {0} Count:{1}",
              c.SubscriptionThreadId.load(), c.SubscriptionCount.load());
    }
    void OnNext(const SpyContext& c, const T& value) override {
        Write(LogLevel::Info, c, "OnNext({0}) on Thread: {1}", OnNextFormatter(value),
              c.CurrentThreadId.load());
    }
    void OnError(const SpyContext& c, const std::exception_ptr& error) override {
        Write(LogLevel::Error, c, "OnError({0}) on Thread: {1}", error, c.CurrentThreadId.load());
    }
    void OnCompleted(const SpyContext& c) override {
        Write(LogLevel::Info, c, "OnCompleted() on Thread: {0}", c.CurrentThreadId.load());
    }
    void OnDispose(const SpyContext& c) override {
        Write(LogLevel::Info, c, "Dispose (Unsubscribe or Observable finished) on Thread: {0}",
              c.CurrentThreadId.load());
    }

private:
    template <class Value>
    static std::string Text(const Value& value) {
        // A value that can be dereferenced and negated, such as an optional, is unwrapped, level
        // by level if nested: an optional with 1 gives "1", an empty one "<null>".
        if constexpr (requires { *value, !value; }) {
            return value ? Text(*value) : "<null>";
        } else {
            return base::FormatOne(value);
        }
    }

    template <class... Args>
    void Write(LogLevel level, const SpyContext& context, std::string_view format,
               const Args&... args) {
        // The prefix is joined on after formatting, so braces in an operation name aren't read as
        // placeholders.
        _logger->Log(level, "[RxSpy]" + context.OperationName + ": " +
                                base::CompositeFormat(format, args...));
    }

    const std::shared_ptr<Logger> _logger;
};

/// Returns the same observable, with the events of every subscription reported to `handler`.
template <class T>
base::Observable<T> Spy(base::Observable<T> source, std::string operationName,
                        std::shared_ptr<ISpyHandler<T>> handler) {
    const auto context = std::make_shared<SpyContext>(
        operationName.empty() ? "IObservable" : std::move(operationName));
    // The count itself; the context receives a copy of it whenever `now` is called.
    const auto count = std::make_shared<std::atomic<int32_t>>(0);
    // Happens when `Spy` is called, thus once per observable, however many subscriptions follow.
    handler->OnObtain(*context);
    const auto now = [context, count]() -> const SpyContext& {
        return context->RecordCurrentThread(*count);
    };

    return base::Create<T>([=](base::Observer<T> observer) {
        // Acts when the scope is left, after the source has been subscribed to. Values that the
        // source delivers while subscribing are therefore reported before the end of the
        // subscription, and for a first subscription still with a count of 0.
        const base::Subscription begun([=] {
            ++*count;
            handler->OnSubscribeEnd(now());
        });
        handler->OnSubscribeBegin(context->OnSubsription());
        auto subscription = std::make_shared<base::Subscription>(source.Subscribe(
            [=](const T& item) {
                handler->OnNext(now(), item);
                // The handler has already seen the value. If the observer throws, that is reported
                // as an error too, and the exception then travels on to the source as it would
                // without the spy.
                try {
                    observer.OnNext(item);
                } catch (...) {
                    handler->OnError(now(), std::current_exception());
                    throw;
                }
            },
            [=](const std::exception_ptr& error) {
                handler->OnError(now(), error);
                observer.OnError(error);
            },
            [=] {
                handler->OnCompleted(now());
                observer.OnCompleted();
            }));
        // Disposal is reported both before and after the source's subscription is ended. With a
        // single subscription, the handler sees a count of 1 and then 0.
        return base::Subscription([=] {
            handler->OnDispose(now());
            subscription->End();
            --*count;
            handler->OnDispose(now());
        });
    });
}

template <class T>
base::Observable<T> Spy(base::Observable<T> source, std::shared_ptr<Logger> logger,
                        std::string operationName = {},
                        std::function<std::string(const T&)> formatter = nullptr) {
    const auto handler = std::make_shared<SpyLoggerHandler<T>>(std::move(logger));
    // An empty function must not replace the default formatter, because calling it would throw.
    if (formatter) handler->OnNextFormatter = std::move(formatter);
    // `T` has to be given here, as it can't be deduced from a pointer to the derived handler.
    return Spy<T>(std::move(source), std::move(operationName), handler);
}

namespace detail {
/// Returns the type's name without namespaces and template arguments.
std::string ShortName(const std::type_info& type);
}  // namespace detail

/// Like `base::CombineLatest`, but spies on each source and on the result.
template <class F, class... T>
requires std::invocable<F&, const T&...>
auto CombineLatestAndSpy(
    F combine, const std::shared_ptr<Logger>& logger, std::string operationName,
    std::function<std::string(const std::decay_t<std::invoke_result_t<F&, const T&...>>&)>
        formatter,
    const base::Observable<T>&... sources) {
    using Result = std::decay_t<std::invoke_result_t<F&, const T&...>>;
    if (operationName.empty()) operationName = "CombineLatest";
    int number = 0;
    // Braces guarantee evaluation from left to right, so the numbers follow the order of the
    // sources: an int and a string give "CombineLatest.1.int" and "CombineLatest.2.basic_string".
    const std::tuple spied{Spy<T>(
        sources, logger,
        operationName + "." + std::to_string(++number) + "." + detail::ShortName(typeid(T)))...};
    // `std::apply` runs the lambda at once and a single time, so it may refer to locals and move
    // `combine` away.
    const base::Observable<Result> combined = std::apply(
        [&](const auto&... each) { return base::CombineLatest(std::move(combine), each...); },
        spied);
    return Spy<Result>(combined, logger, std::move(operationName), std::move(formatter));
}

}  // namespace platform
