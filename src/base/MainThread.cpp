#include "base/MainThread.h"

#include <condition_variable>
#include <mutex>
#include <thread>

#include "base/Unhandled.h"

namespace base {
namespace {

const std::thread::id mainThread = std::this_thread::get_id();

struct State {
    std::mutex mutex;
    std::condition_variable posted;
    JobList jobs;
    JobList nextFrame;
};

/// Never destroyed, because other threads may post jobs until the process ends.
State& TheState() {
    static State& state = *new State;
    return state;
}

constexpr std::chrono::milliseconds kLongestNap(50);
void (*waitWatcher)(std::chrono::steady_clock::duration waited) = nullptr;

/// Measures how long one call of `PumpUntil` has waited. Long gaps, in which the system ran other
/// processes, only count in part.
class Wait {
public:
    void Watch() {
        const auto now = std::chrono::steady_clock::now();
        _waited += std::min<std::chrono::steady_clock::duration>(now - _last, 2 * kLongestNap);
        _last = now;
        waitWatcher(_waited);
    }

private:
    std::chrono::steady_clock::time_point _last = std::chrono::steady_clock::now();
    std::chrono::steady_clock::duration _waited{};
};

Job* Take(JobList& list) {
    const std::lock_guard lock(TheState().mutex);
    return list.Take();
}

void Run(Job* job) {
    try {
        job->Run();
    } catch (...) {
        ReportUnhandled(std::current_exception(), "a main-thread job");
    }
}

}  // namespace

bool MainThread::IsCurrent() { return std::this_thread::get_id() == mainThread; }

void MainThread::Post(Job* job) {
    State& state = TheState();
    {
        const std::lock_guard lock(state.mutex);
        state.jobs.Add(job);
    }
    state.posted.notify_one();
}

void MainThread::Pump() {
    while (Job* job = Take(TheState().jobs)) {
        Run(job);
    }
}

void MainThread::RunFrame() {
    State& state = TheState();
    JobList due = [&] {
        const std::lock_guard lock(state.mutex);
        return JobList(std::move(state.nextFrame));
    }();
    while (Job* job = due.Take()) {
        Run(job);
    }
    Pump();
}

void MainThread::PumpUntil(const std::function<bool()>& condition) {
    State& state = TheState();
    Wait wait;
    while (!condition()) {
        if (waitWatcher) wait.Watch();
        std::unique_lock lock(state.mutex);
        const bool any =
            state.posted.wait_for(lock, kLongestNap, [&] { return !state.jobs.IsEmpty(); });
        Job* const job = any ? state.jobs.Take() : nullptr;
        lock.unlock();
        if (job) Run(job);
    }
}

void MainThread::WatchWaits(void (*watcher)(std::chrono::steady_clock::duration waited)) {
    waitWatcher = watcher;
}

bool MainThread::Clear() {
    State& state = TheState();
    // One by one, because destroying a coroutine frame may queue further jobs.
    for (bool any = false;; any = true) {
        Job* job = Take(state.jobs);
        if (!job) {
            job = Take(state.nextFrame);
        }
        if (!job) {
            return any;
        }
        job->Drop();
    }
}

void SwitchToMainThread::await_suspend(std::coroutine_handle<> frame) {
    _frame = frame;
    MainThread::Post(this);
}

void NextFrame::await_suspend(std::coroutine_handle<> frame) {
    _frame = frame;
    State& state = TheState();
    const std::lock_guard lock(state.mutex);
    state.nextFrame.Add(this);
}

Task<> WaitUntil(std::function<bool()> condition, CancellationToken token) {
    co_await SwitchToMainThread();
    token.ThrowIfCancelled();
    while (!condition()) {
        co_await NextFrame();
        token.ThrowIfCancelled();
    }
}

}  // namespace base
