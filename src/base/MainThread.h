#pragma once

#include <chrono>
#include <concepts>
#include <functional>

#include "base/Cancellation.h"
#include "base/Job.h"
#include "base/Task.h"

namespace base {

/// The thread on which the program started and which owns the game's state, with its queue of jobs.
namespace MainThread {

bool IsCurrent();

/// Queues a job, even if called on the main thread itself. Thread-safe.
void Post(Job* job);
template <std::invocable Function>
void Post(Function function) {
    Post(new FunctionJob<Function>(std::move(function)));
}

/// Runs the queued jobs, including those that are added meanwhile. An exception is reported and
/// only ends the job that threw it.
void Pump();

/// Called once per frame. Resumes the coroutines that await `NextFrame`, then runs the queued jobs.
void RunFrame();

/// Blocks until `condition` is true, running queued jobs meanwhile. The condition is checked after
/// each job. Another thread that makes it true should post a job; otherwise the change is noticed
/// with a short delay.
void PumpUntil(const std::function<bool()>& condition);

/// For tests: sets a function that `PumpUntil` calls repeatedly while it waits, with the time
/// waited so far. The function can end the wait by throwing.
void WatchWaits(void (*watcher)(std::chrono::steady_clock::duration waited));

/// Drops all queued jobs, including suspended coroutines; tasks that wait for those fail. Used at
/// shutdown and between tests. Returns whether there were any jobs.
bool Clear();

}  // namespace MainThread

/// `co_await SwitchToMainThread()` continues immediately if already on the main thread.
class SwitchToMainThread : public ResumeJob {
public:
    bool await_ready() const { return MainThread::IsCurrent(); }
    void await_suspend(std::coroutine_handle<> frame);
    void await_resume() const {}
};

/// `co_await NextFrame()` continues on the main thread, in the next `MainThread::RunFrame`.
class NextFrame : public ResumeJob {
public:
    bool await_ready() const { return false; }
    void await_suspend(std::coroutine_handle<> frame);
    void await_resume() const {}
};

/// Completes when `condition` is true. It is checked on the main thread, immediately and then once
/// per frame.
Task<> WaitUntil(std::function<bool()> condition, CancellationToken token = {});

}  // namespace base
