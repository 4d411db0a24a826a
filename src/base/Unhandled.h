#pragma once

#include <exception>
#include <functional>
#include <string>
#include <string_view>

namespace base {

/// Reports an error that nobody is left to handle: of a stream without an error callback, of a task
/// that nobody awaits, of a subscription's end. Writes to standard error until a handler is set.
/// Any thread.
void ReportUnhandled(const std::exception_ptr& error, std::string_view where) noexcept;

using UnhandledHandler =
    std::function<void(const std::exception_ptr& error, std::string_view where)>;

/// Returns the handler that stood until now; an empty one stands for standard error.
UnhandledHandler SetUnhandledHandler(UnhandledHandler handler);

/// The message of an error of any kind.
std::string MessageOf(const std::exception_ptr& error);

}  // namespace base
