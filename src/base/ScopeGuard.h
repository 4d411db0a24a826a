#pragma once

#include <utility>

namespace base {

/// Calls `leave` at the end of the scope, even if an exception is thrown. `leave` must not throw.
template <class Leave>
class [[nodiscard]] ScopeGuard {
public:
    explicit ScopeGuard(Leave leave) : _leave(std::move(leave)) {}
    ~ScopeGuard() { _leave(); }
    ScopeGuard(const ScopeGuard&) = delete;

private:
    Leave _leave;
};

}  // namespace base
