#pragma once

#include <coroutine>
#include <memory>
#include <utility>

namespace base {

/// A piece of work for a queue, which either runs it once or, at the queue's own end, drops it.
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

/// Resumes the suspended coroutine in whose frame it lives; dropping it destroys that frame.
class ResumeJob : public Job {
public:
    void Run() override { _frame.resume(); }
    void Drop() override { _frame.destroy(); }

protected:
    std::coroutine_handle<> _frame;
};

/// Calls a function. Made with `new`, it deletes itself.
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

/// Jobs in the order in which they came; drops those that are left at its end. Not locked.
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
    /// The first job, or none.
    Job* Take();
    /// Whether the job was there.
    bool Remove(const Job* job);

private:
    Job* _first = nullptr;
    Job* _last = nullptr;
};

}  // namespace base
