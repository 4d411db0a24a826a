#pragma once

#include <functional>
#include <string_view>

namespace simulation {

enum class LogLevel { Debug, Info, Warn, Error, None };

/// The log of all simulations, for developers. Writes to standard error until `Init` sets another
/// target. Can be used on any thread.
namespace Log {

using Stream = std::function<void(LogLevel level, std::string_view message)>;

/// Sets the target of the log. Messages below `level` are discarded.
void Init(LogLevel level, Stream stream);
void Write(LogLevel level, std::string_view message);

inline void Info(std::string_view message) { Write(LogLevel::Info, message); }
inline void Warn(std::string_view message) { Write(LogLevel::Warn, message); }
inline void Error(std::string_view message) { Write(LogLevel::Error, message); }

}  // namespace Log

}  // namespace simulation
