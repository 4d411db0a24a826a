#include "base/TaskCore.h"

#include "base/Exception.h"
#include "base/MainThread.h"
#include "base/WorkerPool.h"

namespace base {

bool TaskCore::Add(TaskWaiter* waiter) {
    const std::lock_guard lock(_mutex);
    if (_done) {
        return false;
    }
    _waiters.Add(waiter);
    return true;
}

bool TaskCore::Remove(const TaskWaiter* waiter) {
    const std::lock_guard lock(_mutex);
    return _waiters.Remove(waiter);
}

void TaskRef::Release() {
    if (_core && _core->_references.fetch_sub(1, std::memory_order_acq_rel) == 1) {
        delete _core;
    }
}

TaskWriter::TaskWriter(TaskRef ref) : _ref(std::move(ref)) {
    if (_ref) {
        _ref->_writers.fetch_add(1, std::memory_order_relaxed);
    }
}

TaskWriter::~TaskWriter() {
    if (_ref && _ref->_writers.fetch_sub(1, std::memory_order_acq_rel) == 1 && Claim()) {
        Finish(std::move(_ref), std::make_exception_ptr(
                                    CancelledError("The operation was dropped before it ended")));
    }
}

bool TaskWriter::TryFinish(std::exception_ptr error) const {
    const bool claimed = Claim();
    if (claimed) {
        Finish(std::move(error));
    }
    return claimed;
}

void TaskWriter::FinishAndLeave(std::exception_ptr error) {
    _ref->_claimed = true;
    _ref->_writers.fetch_sub(1, std::memory_order_relaxed);
    Finish(std::move(_ref), std::move(error));
}

void TaskWriter::Finish(TaskRef ref, std::exception_ptr error) {
    JobList waiters = [&] {
        const std::lock_guard lock(ref->_mutex);
        ref->_error = std::move(error);
        ref->_done.store(true, std::memory_order_release);
        return JobList(std::move(ref->_waiters));
    }();
    ref = {};
    while (auto* waiter = static_cast<TaskWaiter*>(waiters.Take())) {
        switch (waiter->_resume) {
            case Resume::Main:
                MainThread::Post(waiter);
                break;
            case Resume::Worker:
                WorkerPool::Post(waiter);
                break;
            case Resume::Inline:
                waiter->Run();
                break;
        }
    }
}

void TaskPromiseCore::End::await_suspend(std::coroutine_handle<> frame) const noexcept {
    TaskWriter writer = std::move(promise->_writer);
    std::exception_ptr error = std::move(promise->_error);
    frame.destroy();
    writer.FinishAndLeave(std::move(error));
}

TaskAwaiter::TaskAwaiter(TaskRef ref)
    : TaskAwaiter(std::move(ref), MainThread::IsCurrent() ? Resume::Main : Resume::Worker) {}

TaskAwaiter::TaskAwaiter(TaskRef ref, Resume resume) : _ref(std::move(ref)) {
    if (!_ref) {
        throw InvalidOperationError("The task is empty and can't be awaited");
    }
    _resume = resume;
}

bool TaskAwaiter::await_suspend(std::coroutine_handle<> frame) {
    _frame = frame;
    // Another thread may resume and destroy the frame, and this awaiter, before `Add` returns.
    const TaskRef ref = _ref;
    return ref->Add(this);
}

void TaskAwaiter::ThrowIfFailed() const {
    if (_ref->Error()) {
        std::rethrow_exception(_ref->Error());
    }
}

}  // namespace base
