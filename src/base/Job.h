#pragma once

#include <coroutine>
#include <memory>
#include <utility>

namespace base {

/// A unit of work for a queue. The queue either runs it once or, when the queue is cleared, drops
/// it.
class Job {
public:
    virtual void Run() = 0;
    virtual void Drop() = 0;

protected:
    ~Job() = default;

private:
    friend class JobList;
    Job* _next = nullptr;
};

/// Resumes the suspended coroutine whose frame contains this job. Dropping the job destroys the
/// frame.
class ResumeJob : public Job {
public:
    void Run() override { _frame.resume(); }
    void Drop() override { _frame.destroy(); }

protected:
    std::coroutine_handle<> _frame;
};

/// Calls a function. Must be created with `new`; deletes itself.
template <class Function>
class FunctionJob final : public Job {
public:
    explicit FunctionJob(Function function) : _function(std::move(function)) {}

    void Run() override {
        const std::unique_ptr<FunctionJob> self(this);
        _function();
    }
    void Drop() override { delete this; }

private:
    Function _function;
};

/// A first-in, first-out queue of jobs. The destructor drops the remaining ones. Not thread-safe.
class JobList {
public:
    JobList() = default;
    JobList(JobList&& other) noexcept
        : _first(std::exchange(other._first, nullptr)),
          _last(std::exchange(other._last, nullptr)) {}
    JobList& operator=(JobList&&) = delete;
    ~JobList();

    bool IsEmpty() const { return _first == nullptr; }
    void Add(Job* job);
    /// Removes and returns the first job, or returns null if there is none.
    Job* Take();
    /// Returns whether the list contained the job.
    bool Remove(const Job* job);

private:
    Job* _first = nullptr;
    Job* _last = nullptr;
};

}  // namespace base
