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

/// An operation that has been started, whatever its result. Copies mean the same operation; one
/// made by default means none. Any thread.
class AnyTask {
public:
    AnyTask() = default;

    explicit operator bool() const { return static_cast<bool>(_ref); }
    bool IsDone() const { return _ref->IsDone(); }
    /// The error with which it ended: none while it runs and after a success.
    std::exception_ptr Error() const { return IsDone() ? _ref->Error() : nullptr; }

    /// Blocks until it is done or `limit` has passed, without raising its error; tells whether it
    /// is done. On the main thread that thread's jobs go on meanwhile.
    bool Wait(Ticks limit = Ticks::max()) const;

    /// Calls `callback` on the thread that ends the task, at once when that has happened already.
    /// It must be short and mustn't fail.
    Subscription OnDone(std::function<void()> callback) const;

    /// `co_await task.Ended()` waits without raising its error.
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

/// An operation that was started by the call that returned this. Any number of coroutines may
/// `co_await` it; each gets the result or the error. They go on where they left: on the main thread
/// if they were on it, else on some worker, and never inside the code that ended the task.
///
/// A result that can't be copied goes to the first who awaits it.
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

    /// `co_await task.Anywhere()` doesn't come back to the main thread.
    Awaiter Anywhere() const { return Awaiter(_ref, Resume::Worker); }
    /// `co_await task.Inline()` goes on inside the code that ends the task: for plumbing, never for
    /// features.
    Awaiter Inline() const { return Awaiter(_ref, Resume::Inline); }

    /// Blocks as `Wait` does and gives the result or raises the error.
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

/// Ends a task by hand. Copies are the same source; when the last one goes without an answer, the
/// task fails with a `CancelledError`. Any thread.
template <class T>
class TaskCompletionSource {
public:
    TaskCompletionSource() : _writer(new TaskBox<T>) {}

    base::Task<T> Task() const { return base::Task<T>(_writer.Ref()); }

    /// False when the task has ended already; the `Set` forms fail then.
    template <class Value = T>
    bool TrySetResult(Value&& value) const
        requires(!std::is_void_v<T>)
    {
        if (!_writer.Claim()) {
            return false;
        }
        static_cast<TaskBox<T>*>(_writer.Ref().Get())->value.emplace(std::forward<Value>(value));
        _writer.Finish(nullptr);
        return true;
    }
    bool TrySetResult() const
        requires std::is_void_v<T>
    {
        return TrySetError(nullptr);
    }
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

/// Ends when all have ended, then with the first error in the order of the list. The results of
/// tasks given one by one are read from the tasks.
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

/// The index of the task that ended first, successfully or not. The others go on.
Task<size_t> WhenAny(std::vector<AnyTask> tasks);

template <class... T>
Task<size_t> WhenAny(Task<T>... tasks) {
    return WhenAny(std::vector<AnyTask>{std::move(tasks)...});
}

/// Lets a task run without anybody awaiting it. `onError` gets its error or the continuation's. The
/// error is also reported as unhandled with `rethrow`, and without `onError`, unless it is a
/// `CancelledError`. Both callbacks run where `co_await` would go on: on the main thread if the
/// caller is on it, else on some worker.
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
