/*
 * Runs jobs on a fixed set of detached threads that share one queue. Post queues a job and wakes
 * at most one sleeping thread. A worker takes jobs until the queue is empty, then lists itself as
 * asleep and waits on its own condition variable. One mutex guards the queue, the sleepers and the
 * count of unfinished jobs, and is released while a job runs.
 */
#include "base/WorkerPool.h"

#include <algorithm>
#include <condition_variable>
#include <mutex>
#include <thread>
#include <vector>

#include "base/Unhandled.h"

namespace base {
namespace {

class Pool {
public:
    Pool() {
        const unsigned threads = std::max(4u, std::thread::hardware_concurrency());
        for (unsigned i = 0; i < threads; ++i) {
            std::thread([this] { Work(); }).detach();
        }
    }

    void Post(Job* job) {
        Sleeper* last = nullptr;
        {
            const std::lock_guard lock(_mutex);
            _jobs.Add(job);
            // Counts queued and running jobs alike, so WaitIdle can't return while a job that has
            // left the queue is still running.
            ++_unfinished;
            if (!_asleep.empty()) {
                last = _asleep.back();
                _asleep.pop_back();
                last->IsWoken = true;
            }
        }
        if (last) last->Wake.notify_one();
    }

    void WaitIdle() {
        std::unique_lock lock(_mutex);
        _idle.wait(lock, [&] { return _unfinished == 0; });
    }

private:
    struct Sleeper {
        std::condition_variable Wake;
        bool IsWoken = false;
    };

    void Work() {
        Sleeper self;
        std::unique_lock lock(_mutex);
        for (;;) {
            // Checked again after waking, because a busy worker may have taken the job before this
            // thread got the lock.
            while (_jobs.IsEmpty()) {
                self.IsWoken = false;
                _asleep.push_back(&self);
                self.Wake.wait(lock, [&] { return self.IsWoken; });
            }
            Job* const job = _jobs.Take();
            lock.unlock();
            try {
                job->Run();
            } catch (...) {
                ReportUnhandled(std::current_exception(), "a worker's job");
            }
            lock.lock();
            if (--_unfinished == 0) {
                _idle.notify_all();
            }
        }
    }

    std::mutex _mutex;
    std::condition_variable _idle;
    JobList _jobs;
    /// The thread that fell asleep last is woken first, because its caches are still warm.
    std::vector<Sleeper*> _asleep;
    size_t _unfinished = 0;
};

/// Never destroyed, because its threads may run until the process ends.
Pool& ThePool() {
    static Pool& pool = *new Pool;
    return pool;
}

}  // namespace

void WorkerPool::Post(Job* job) { ThePool().Post(job); }

void WorkerPool::WaitIdle() { ThePool().WaitIdle(); }

void SwitchToWorker::await_suspend(std::coroutine_handle<> frame) {
    // Must be stored before posting: a worker may resume the coroutine before Post returns, so
    // this object mustn't be touched afterwards.
    _frame = frame;
    WorkerPool::Post(this);
}

}  // namespace base
