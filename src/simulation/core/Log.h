#pragma once

#include <functional>
#include <string_view>

namespace simulation {

enum class LogLevel { Debug, Info, Warn, Error, None };

/// Where all simulations write what a developer should know. Standard error until somebody takes it
/// over. Any thread.
namespace Log {

using Stream = std::function<void(LogLevel level, std::string_view message)>;

/// Leaves out what is below `level`.
void Init(LogLevel level, Stream stream);
void Write(LogLevel level, std::string_view message);

inline void Info(std::string_view message) { Write(LogLevel::Info, message); }
inline void Warn(std::string_view message) { Write(LogLevel::Warn, message); }
inline void Error(std::string_view message) { Write(LogLevel::Error, message); }

}  // namespace Log

}  // namespace simulation
