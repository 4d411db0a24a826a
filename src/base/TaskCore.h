#pragma once

#include <atomic>
#include <coroutine>
#include <exception>
#include <mutex>
#include <optional>
#include <utility>

#include "base/Job.h"

/// What tasks of all results share; the templates in Task.h only add the result's type.
namespace base {

/// Where an awaiting coroutine goes on.
enum class Resume : uint8_t { Main, Worker, Inline };

/// Waits for a task to end; `Run` is then called where `_resume` says.
class TaskWaiter : public ResumeJob {
protected:
    friend class TaskWriter;
    Resume _resume = Resume::Inline;
};

/// One operation's state, shared by those who run it (writers) and those who wait (readers).
class TaskCore {
public:
    virtual ~TaskCore() = default;

    bool IsDone() const { return _done.load(std::memory_order_acquire); }
    /// The task's error, null after a success. Only once it is done.
    const std::exception_ptr& Error() const { return _error; }

    /// False when the task is done already; the waiter isn't called then.
    bool Add(TaskWaiter* waiter);
    /// False when the waiter was called or is about to be.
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
    /// Whether nobody else can reach the task any more.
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

/// The right to end a task. When the last writer goes without having ended it, the task fails with
/// a `CancelledError`, so that nobody waits for ever.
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

    /// True for the one caller who may then set the result and call `Finish`.
    bool Claim() const { return !_ref->_claimed.exchange(true); }
    /// False when the task has ended already.
    bool TryFinish(std::exception_ptr error) const;
    /// Ends the task and queues those who wait for it. `error` is none for a success.
    void Finish(std::exception_ptr error) const { Finish(_ref, std::move(error)); }
    /// Ends the task, letting go of it before anybody is woken.
    void FinishAndLeave(std::exception_ptr error);

private:
    explicit TaskWriter(TaskRef ref);
    static void Finish(TaskRef ref, std::exception_ptr error);

    TaskRef _ref;
};

/// A coroutine's hold on its task. The task ends only when the coroutine's frame, parameters
/// included, is destroyed.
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

/// Lives in the frame of the coroutine that awaits.
class TaskAwaiter : public TaskWaiter {
public:
    explicit TaskAwaiter(TaskRef ref);
    TaskAwaiter(TaskRef ref, Resume resume);
    TaskAwaiter(const TaskAwaiter&) = delete;

    bool await_ready() const { return _ref->IsDone(); }
    bool await_suspend(std::coroutine_handle<> frame);
    /// Waits without raising the task's error.
    void await_resume() const {}

protected:
    /// Raises the task's error, if it has one.
    void ThrowIfFailed() const;

    TaskRef _ref;
};

}  // namespace base
