#pragma once

#include <exception>
#include <functional>
#include <string>
#include <string_view>

#include "base/Subscription.h"

namespace engine {

enum class LogType { Error, Assert, Warning, Information, Exception };

/// The program's log. Messages go to standard error and to all listeners. Can be used on any
/// thread.
namespace Log {

struct Message {
    LogType Type;
    std::string Text;
    std::string StackTrace;  ///< empty for types without one
};

void Write(LogType type, std::string_view text);
inline void Error(std::string_view text) { Write(LogType::Error, text); }
inline void Warning(std::string_view text) { Write(LogType::Warning, text); }
inline void Information(std::string_view text) { Write(LogType::Information, text); }
/// Logs the messages of an exception and of its inner exceptions. `where` tells what was being
/// done.
void Exception(const std::exception_ptr& error, std::string_view where = {});

using Listener = std::function<void(const Message&)>;
/// Registers a listener, which is called on the thread that logs, one message at a time. What a
/// listener logs itself isn't passed to listeners.
base::Subscription Listen(Listener listener);

}  // namespace Log
}  // namespace engine
