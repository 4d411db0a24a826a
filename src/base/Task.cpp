#include "base/Task.h"

#include <atomic>
#include <condition_variable>
#include <memory>
#include <mutex>

#include "base/Clock.h"
#include "base/MainThread.h"
#include "base/OnceCallback.h"
#include "base/Unhandled.h"

namespace base {
namespace {

/// Keeps itself alive while the task refers to it.
class CallbackWaiter final : public TaskWaiter {
public:
    explicit CallbackWaiter(std::function<void()> callback) : callback(std::move(callback)) {}

    void Run() override {
        const auto keep = std::move(self);
        try {
            callback.Run();
        } catch (...) {
            ReportUnhandled(std::current_exception(), "the completion callback of a task");
        }
    }
    void Drop() override { self = nullptr; }

    OnceCallback callback;
    std::shared_ptr<CallbackWaiter> self;
};

/// Blocks a thread until `Open` is called.
class Gate {
public:
    void Open() {
        const std::lock_guard lock(_mutex);
        _open = true;
        _opened.notify_all();
    }
    void Wait() {
        std::unique_lock lock(_mutex);
        _opened.wait(lock, [&] { return _open; });
    }

private:
    std::mutex _mutex;
    std::condition_variable _opened;
    bool _open = false;
};

Task<> Forget(AnyTask task, std::function<void(std::exception_ptr)> onError,
              std::function<void()> continuation, bool rethrow) {
    try {
        try {
            co_await task.Ended();
            if (task.Error()) {
                std::rethrow_exception(task.Error());
            }
            if (continuation) {
                continuation();
            }
        } catch (...) {
            if (onError) {
                onError(std::current_exception());
            }
            if (rethrow || !onError) {
                throw;
            }
        }
    } catch (const CancelledError&) {
        // Expected at logout and at shutdown.
    } catch (...) {
        ReportUnhandled(std::current_exception(), "a task without awaiters");
    }
}

}  // namespace

bool AnyTask::Wait(Ticks limit) const {
    if (IsDone()) {
        return true;
    }
    std::function<void()> wake;
    std::function<void()> wait;
    const auto expired = std::make_shared<std::atomic<bool>>(false);
    if (MainThread::IsCurrent()) {
        wake = [] { MainThread::Post([] {}); };
        wait = [&] { MainThread::PumpUntil([&] { return IsDone() || *expired; }); };
    } else {
        const auto gate = std::make_shared<Gate>();
        wake = [gate] { gate->Open(); };
        wait = [gate] { gate->Wait(); };
    }
    const Subscription done = OnDone(wake);
    Subscription timer;
    if (limit != Ticks::max()) {
        timer = Clock::After(limit, [wake, expired] {
            *expired = true;
            wake();
        });
    }
    wait();
    return IsDone();
}

Subscription AnyTask::OnDone(std::function<void()> callback) const {
    const auto waiter = std::make_shared<CallbackWaiter>(std::move(callback));
    waiter->self = waiter;
    if (!_ref->Add(waiter.get())) {
        waiter->Run();
        return {};
    }
    return Subscription([ref = _ref, waiter] {
        if (ref->Remove(waiter.get())) {
            waiter->Drop();
        }
        waiter->callback.End();
    });
}

Task<> WhenAll(std::vector<AnyTask> tasks) {
    for (const AnyTask& task : tasks) {
        co_await task.Ended(Resume::Inline);
    }
    for (const AnyTask& task : tasks) {
        if (task.Error()) {
            std::rethrow_exception(task.Error());
        }
    }
}

Task<size_t> WhenAny(std::vector<AnyTask> tasks) {
    if (tasks.empty()) {
        throw ArgumentError("WhenAny needs at least one task");
    }
    std::vector<Subscription> waits;
    Task<size_t> first;
    {
        const TaskCompletionSource<size_t> source;
        first = source.Task();
        for (size_t i = 0; i < tasks.size() && !first.IsDone(); ++i) {
            waits.push_back(tasks[i].OnDone([source, i] { source.TrySetResult(i); }));
        }
    }
    co_return co_await first.Inline();
}

void FireAndForget(AnyTask task, std::function<void(std::exception_ptr)> onError,
                   std::function<void()> continuation, bool rethrow) {
    static_cast<void>(
        Forget(std::move(task), std::move(onError), std::move(continuation), rethrow));
}

}  // namespace base
