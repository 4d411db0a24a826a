#pragma once

#include <chrono>
#include <concepts>
#include <functional>

#include "base/Cancellation.h"
#include "base/Job.h"
#include "base/Task.h"

namespace base {

/// The thread on which the program started, which owns the game's state, and the jobs that wait for
/// it.
namespace MainThread {

bool IsCurrent();

/// Queues a job, from the main thread too. Any thread.
void Post(Job* job);
template <std::invocable Function>
void Post(Function function) {
    Post(new FunctionJob<Function>(std::move(function)));
}

/// Runs the queued jobs, those included that are added meanwhile. An error is reported and ends
/// only its job.
void Pump();

/// Once a frame: resumes what has awaited `NextFrame`, then pumps.
void RunFrame();

/// Blocks, running jobs, until `condition` holds. It is looked at after each job: whoever makes it
/// true on another thread posts one, or is noticed a little later.
void PumpUntil(const std::function<bool()>& condition);

/// For tests: `watcher` is called again and again while `PumpUntil` waits, with how long it has by
/// now, and ends the wait by what it throws.
void WatchWaits(void (*watcher)(std::chrono::steady_clock::duration waited));

/// Drops what is queued, suspended coroutines included; whoever awaits those gets an error. For the
/// program's end and between tests. Tells whether there was anything.
bool Clear();

}  // namespace MainThread

/// `co_await SwitchToMainThread()` goes on at once when already there.
class SwitchToMainThread : public ResumeJob {
public:
    bool await_ready() const { return MainThread::IsCurrent(); }
    void await_suspend(std::coroutine_handle<> frame);
    void await_resume() const {}
};

/// `co_await NextFrame()` goes on on the main thread, in the next `MainThread::RunFrame`.
class NextFrame : public ResumeJob {
public:
    bool await_ready() const { return false; }
    void await_suspend(std::coroutine_handle<> frame);
    void await_resume() const {}
};

/// Ends once `condition` holds, which is asked on the main thread, now and then once a frame.
Task<> WaitUntil(std::function<bool()> condition, CancellationToken token = {});

}  // namespace base
