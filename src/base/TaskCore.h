#pragma once

#include <atomic>
#include <coroutine>
#include <exception>
#include <mutex>
#include <optional>
#include <utility>

#include "base/Job.h"

/// The implementation of tasks, independent of their result. The templates in `Task.h` add its
/// type.
namespace base {

/// Where a coroutine continues after awaiting a task.
enum class Resume : uint8_t { Main, Worker, Inline };

/// Waits for a task to complete. `Run` is then called as specified by `_resume`.
class TaskWaiter : public ResumeJob {
protected:
    friend class TaskWriter;
    Resume _resume = Resume::Inline;
};

/// The state of an operation, shared by those who run it (writers) and those who wait for it
/// (readers).
class TaskCore {
public:
    virtual ~TaskCore() = default;

    bool IsDone() const { return _done.load(std::memory_order_acquire); }
    /// The task's error, or null after success. Only valid once the task is done.
    const std::exception_ptr& Error() const { return _error; }

    /// Returns false if the task is already done; the waiter isn't called in that case.
    bool Add(TaskWaiter* waiter);
    /// Returns false if the waiter has been called or is about to be.
    bool Remove(const TaskWaiter* waiter);

private:
    friend class TaskRef;
    friend class TaskWriter;

    std::atomic<int> _references = 0;
    std::atomic<int> _writers = 0;
    std::atomic<bool> _claimed = false;
    std::atomic<bool> _done = false;
    std::mutex _mutex;
    JobList _waiters;
    std::exception_ptr _error;
};

template <class T>
class TaskBox final : public TaskCore {
public:
    std::optional<T> value;
};

template <>
class TaskBox<void> final : public TaskCore {};

class TaskRef {
public:
    TaskRef() = default;
    explicit TaskRef(TaskCore* core) : _core(core) { Acquire(); }
    TaskRef(const TaskRef& other) : TaskRef(other._core) {}
    TaskRef(TaskRef&& other) noexcept : _core(std::exchange(other._core, nullptr)) {}
    TaskRef& operator=(TaskRef other) noexcept {
        std::swap(_core, other._core);
        return *this;
    }
    ~TaskRef() { Release(); }

    explicit operator bool() const { return _core != nullptr; }
    TaskCore* operator->() const { return _core; }
    TaskCore* Get() const { return _core; }
    /// Returns whether nobody else refers to the task any more.
    bool IsOnly() const { return _core->_references.load(std::memory_order_acquire) == 1; }

private:
    void Acquire() {
        if (_core) {
            _core->_references.fetch_add(1, std::memory_order_relaxed);
        }
    }
    void Release();

    TaskCore* _core = nullptr;
};

/// Permission to complete a task. If the last writer is destroyed without completing the task, the
/// task fails with a `CancelledError`, so that nobody waits forever.
class TaskWriter {
public:
    explicit TaskWriter(TaskCore* core) : TaskWriter(TaskRef(core)) {}
    TaskWriter(const TaskWriter& other) : TaskWriter(other._ref) {}
    TaskWriter(TaskWriter&& other) noexcept = default;
    TaskWriter& operator=(TaskWriter other) noexcept {
        std::swap(_ref, other._ref);
        return *this;
    }
    ~TaskWriter();

    const TaskRef& Ref() const { return _ref; }

    /// Returns true for exactly one caller, who may then set the result and call `Finish`.
    bool Claim() const { return !_ref->_claimed.exchange(true); }
    /// Returns false if the task has already completed.
    bool TryFinish(std::exception_ptr error) const;
    /// Completes the task and queues its waiters. `error` is null for success.
    void Finish(std::exception_ptr error) const { Finish(_ref, std::move(error)); }
    /// Completes the task, and releases this reference to it before any waiter runs.
    void FinishAndLeave(std::exception_ptr error);

private:
    explicit TaskWriter(TaskRef ref);
    static void Finish(TaskRef ref, std::exception_ptr error);

    TaskRef _ref;
};

/// A coroutine's reference to its task. The task only completes after the coroutine's frame,
/// including its parameters, has been destroyed.
class TaskPromiseCore {
public:
    explicit TaskPromiseCore(TaskCore* core) : _writer(core) {}

    std::suspend_never initial_suspend() const noexcept { return {}; }
    auto final_suspend() noexcept { return End{this}; }
    void unhandled_exception() noexcept { _error = std::current_exception(); }

protected:
    TaskWriter _writer;

private:
    struct End {
        TaskPromiseCore* promise;
        bool await_ready() const noexcept { return false; }
        void await_suspend(std::coroutine_handle<> frame) const noexcept;
        void await_resume() const noexcept {}
    };

    std::exception_ptr _error;
};

/// Stored in the frame of the awaiting coroutine.
class TaskAwaiter : public TaskWaiter {
public:
    explicit TaskAwaiter(TaskRef ref);
    TaskAwaiter(TaskRef ref, Resume resume);
    TaskAwaiter(const TaskAwaiter&) = delete;

    bool await_ready() const { return _ref->IsDone(); }
    bool await_suspend(std::coroutine_handle<> frame);
    /// Waits without throwing the task's error.
    void await_resume() const {}

protected:
    /// Throws the task's error, if there is one.
    void ThrowIfFailed() const;

    TaskRef _ref;
};

}  // namespace base
