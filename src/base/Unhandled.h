#pragma once

#include <exception>
#include <functional>
#include <string>
#include <string_view>

namespace base {

/// Reports an error that nobody handles: from a stream without an error callback, a task that isn't
/// awaited, or a subscription that fails to end. Writes to standard error until a handler is set.
/// Thread-safe.
void ReportUnhandled(const std::exception_ptr& error, std::string_view where) noexcept;

using UnhandledHandler =
    std::function<void(const std::exception_ptr& error, std::string_view where)>;

/// Returns the previous handler. An empty handler means standard error.
UnhandledHandler SetUnhandledHandler(UnhandledHandler handler);

/// Returns the message of an exception of any type.
std::string MessageOf(const std::exception_ptr& error);

}  // namespace base
