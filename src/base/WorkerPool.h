#pragma once

#include <concepts>
#include <type_traits>

#include "base/Job.h"
#include "base/Task.h"

namespace base {

/// The threads for work that doesn't need the main thread. Jobs must not block while waiting for
/// each other, because there are only about as many threads as the device has cores.
namespace WorkerPool {

/// Queues a job. Thread-safe.
void Post(Job* job);
template <std::invocable Function>
void Post(Function function) {
    Post(new FunctionJob<Function>(std::move(function)));
}

/// Blocks until no job is running or queued. Must not be called on a worker thread.
void WaitIdle();

}  // namespace WorkerPool

/// `co_await SwitchToWorker()` always suspends, and continues on any worker thread.
class SwitchToWorker : public ResumeJob {
public:
    bool await_ready() const { return false; }
    void await_suspend(std::coroutine_handle<> frame);
    void await_resume() const {}
};

template <class T>
struct TaskOf {
    using Type = Task<T>;
};
template <class T>
struct TaskOf<Task<T>> {
    using Type = Task<T>;
};

/// Calls `function` on a worker thread. If it returns a task, that task is awaited, too.
template <class Function, class Result = std::invoke_result_t<Function&>>
typename TaskOf<Result>::Type RunOnWorker(Function function) {
    co_await SwitchToWorker();
    if constexpr (std::is_same_v<typename TaskOf<Result>::Type, Result>) {
        co_return co_await function();
    } else {
        co_return function();
    }
}

}  // namespace base
