#pragma once

#include <exception>
#include <functional>
#include <string>
#include <string_view>

#include "base/Subscription.h"

namespace engine {

enum class LogType { Error, Assert, Warning, Information, Exception };

/// The program's log. Any thread. Lines go to standard error and to the listeners.
namespace Log {

struct Message {
    LogType Type;
    std::string Text;
    std::string StackTrace;  ///< empty for types that carry none
};

void Write(LogType type, std::string_view text);
inline void Error(std::string_view text) { Write(LogType::Error, text); }
inline void Warning(std::string_view text) { Write(LogType::Warning, text); }
inline void Information(std::string_view text) { Write(LogType::Information, text); }
/// Writes the error's message and those of its inner errors. `where` names what was going on.
void Exception(const std::exception_ptr& error, std::string_view where = {});

using Listener = std::function<void(const Message&)>;
/// The listener is called on the thread that writes, one message at a time; what it writes itself
/// reaches no listener.
base::Subscription Listen(Listener listener);

}  // namespace Log
}  // namespace engine
