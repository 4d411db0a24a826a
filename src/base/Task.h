#pragma once

#include <exception>
#include <functional>
#include <type_traits>
#include <utility>
#include <vector>

#include "base/Exception.h"
#include "base/Subscription.h"
#include "base/TaskCore.h"
#include "base/UtcTime.h"

namespace base {

/// A running or completed operation, with any type of result. Copies refer to the same operation; a
/// default-constructed task refers to none. Thread-safe.
class AnyTask {
public:
    AnyTask() = default;

    explicit operator bool() const { return static_cast<bool>(_ref); }
    bool IsDone() const { return _ref->IsDone(); }
    /// Returns the error with which the task failed, or null while it is running and after success.
    std::exception_ptr Error() const { return IsDone() ? _ref->Error() : nullptr; }

    /// Blocks until the task is done or `limit` has passed, without throwing the task's error.
    /// Returns whether the task is done. On the main thread, queued jobs keep running meanwhile.
    bool Wait(Ticks limit = Ticks::max()) const;

    /// Calls `callback` on the thread that completes the task, or immediately if the task is
    /// already done. The callback must be short and must not throw.
    Subscription OnDone(std::function<void()> callback) const;

    /// `co_await task.Ended()` waits without throwing the task's error.
    TaskAwaiter Ended() const { return TaskAwaiter(_ref); }
    TaskAwaiter Ended(Resume resume) const { return TaskAwaiter(_ref, resume); }

protected:
    explicit AnyTask(TaskRef ref) : _ref(std::move(ref)) {}

    TaskRef _ref;
};

template <class T>
class TaskPromise;
template <class T = void>
class TaskCompletionSource;

/// An operation that has been started by the function returning this. Any number of coroutines may
/// `co_await` it; each gets the result or the error. Coroutines that wait on the main thread
/// continue there, others on any worker thread, and never inside the code that completes the task.
///
/// A result that can't be copied goes to the first coroutine that awaits it.
template <class T = void>
class [[nodiscard]] Task : public AnyTask {
public:
    using promise_type = TaskPromise<T>;

    Task() = default;

    template <class... Value>
    static Task FromResult(Value&&... value) {
        const TaskCompletionSource<T> source;
        source.SetResult(std::forward<Value>(value)...);
        return source.Task();
    }
    static Task FromError(std::exception_ptr error) {
        const TaskCompletionSource<T> source;
        source.SetError(std::move(error));
        return source.Task();
    }

    class Awaiter : public TaskAwaiter {
    public:
        using TaskAwaiter::TaskAwaiter;

        T await_resume() {
            ThrowIfFailed();
            if constexpr (!std::is_void_v<T>) {
                auto& value = *static_cast<TaskBox<T>*>(_ref.Get())->value;
                if constexpr (std::is_copy_constructible_v<T>) {
                    if (!_ref.IsOnly()) {
                        return value;
                    }
                }
                return std::move(value);
            }
        }
    };

    Awaiter operator co_await() const& { return Awaiter(_ref); }
    Awaiter operator co_await() && { return Awaiter(std::move(_ref)); }

    /// After waiting, `co_await task.Anywhere()` continues on a worker thread, even if called on
    /// the main thread.
    Awaiter Anywhere() const { return Awaiter(_ref, Resume::Worker); }
    /// `co_await task.Inline()` continues inside the code that completes the task. Only for
    /// infrastructure, never for features.
    Awaiter Inline() const { return Awaiter(_ref, Resume::Inline); }

    /// Blocks like `Wait`, then returns the result or throws the task's error.
    T Get() const {
        Wait();
        return Awaiter(_ref, Resume::Inline).await_resume();
    }

private:
    template <class>
    friend class TaskPromise;
    template <class>
    friend class TaskCompletionSource;
    explicit Task(TaskRef ref) : AnyTask(std::move(ref)) {}
};

template <class T>
class TaskPromise : public TaskPromiseCore {
public:
    TaskPromise() : TaskPromiseCore(new TaskBox<T>) {}

    Task<T> get_return_object() { return Task<T>(_writer.Ref()); }

    template <class Value = T>
    void return_value(Value&& value) {
        static_cast<TaskBox<T>*>(_writer.Ref().Get())->value.emplace(std::forward<Value>(value));
    }
};

template <>
class TaskPromise<void> : public TaskPromiseCore {
public:
    TaskPromise() : TaskPromiseCore(new TaskBox<void>) {}

    Task<> get_return_object() { return Task<>(_writer.Ref()); }
    void return_void() const {}
};

/// Completes a task manually. Copies refer to the same task. If the last copy is destroyed without
/// completing the task, the task fails with a `CancelledError`. Thread-safe.
template <class T>
class TaskCompletionSource {
public:
    TaskCompletionSource() : _writer(new TaskBox<T>) {}

    base::Task<T> Task() const { return base::Task<T>(_writer.Ref()); }

    /// The `Try` functions return false if the task has already completed; the `Set` functions
    /// throw.
    template <class Value = T>
    bool TrySetResult(Value&& value) const requires(!std::is_void_v<T>) {
        if (!_writer.Claim()) {
            return false;
        }
        static_cast<TaskBox<T>*>(_writer.Ref().Get())->value.emplace(std::forward<Value>(value));
        _writer.Finish(nullptr);
        return true;
    }
    bool TrySetResult() const requires std::is_void_v<T> { return TrySetError(nullptr); }
    bool TrySetError(std::exception_ptr error) const { return _writer.TryFinish(std::move(error)); }
    bool TrySetCancelled() const {
        return _writer.TryFinish(std::make_exception_ptr(CancelledError()));
    }

    template <class... Value>
    void SetResult(Value&&... value) const {
        ThrowUnless(TrySetResult(std::forward<Value>(value)...));
    }
    void SetError(std::exception_ptr error) const { ThrowUnless(TrySetError(std::move(error))); }

private:
    static void ThrowUnless(bool first) {
        if (!first) {
            throw InvalidOperationError("The task has ended already");
        }
    }

    TaskWriter _writer;
};

/// Waits for all tasks, then fails with the first error in the order of the list, if there is one.
/// The overload for individual tasks doesn't return results: read them from the tasks.
Task<> WhenAll(std::vector<AnyTask> tasks);

template <class... T>
Task<> WhenAll(Task<T>... tasks) {
    return WhenAll(std::vector<AnyTask>{std::move(tasks)...});
}

template <class T>
Task<std::vector<T>> WhenAll(std::vector<Task<T>> tasks) {
    co_await WhenAll(std::vector<AnyTask>(tasks.begin(), tasks.end()));
    std::vector<T> results;
    for (Task<T>& task : tasks) {
        results.push_back(co_await std::move(task));
    }
    co_return results;
}

inline Task<> WhenAll(std::vector<Task<>> tasks) {
    return WhenAll(std::vector<AnyTask>(tasks.begin(), tasks.end()));
}

/// Returns the index of the task that completes first, successfully or not. The others continue.
Task<size_t> WhenAny(std::vector<AnyTask> tasks);

template <class... T>
Task<size_t> WhenAny(Task<T>... tasks) {
    return WhenAny(std::vector<AnyTask>{std::move(tasks)...});
}

/// Runs a task that nobody awaits. `onError` gets errors of the task and of `continuation`. If
/// there is no `onError`, or if `rethrow` is set, errors other than `CancelledError` are also
/// reported as unhandled. Both callbacks run where `co_await` would continue: on the main thread if
/// called there, otherwise on any worker thread.
void FireAndForget(AnyTask task, std::function<void(std::exception_ptr)> onError = {},
                   std::function<void()> continuation = {}, bool rethrow = false);

template <class T>
void FireAndForget(Task<T> task, std::function<void(std::exception_ptr)> onError,
                   std::function<void(const T&)> continuation, bool rethrow = false) {
    FireAndForget(
        AnyTask(task), std::move(onError),
        [task, continuation = std::move(continuation)] { continuation(task.Get()); }, rethrow);
}

}  // namespace base
