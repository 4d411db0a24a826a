/*
 * Provides a log front end with a severity filter, and a check that throws. Both overloads of
 * `Log` ask `IsLogTypeAllowed` before they write.
 */
#pragma once

#include <string>
#include <string_view>

#include "base/Exception.h"
#include "engine/device/Log.h"

namespace game {

/// Writes messages to the program's log, if they are at least as severe as the filter. Exceptions
/// are always written.
class CustomLogger {
public:
    explicit CustomLogger(std::string id, engine::LogType filter = engine::LogType::Error)
        : _id(std::move(id)), _filter(filter) {}

    const std::string& Id() const { return _id; }
    engine::LogType FilterLogType() const { return _filter; }
    bool IsLogTypeAllowed(engine::LogType type) const {
        // Relies on the order of `LogType`, where a smaller value passes a filter with a larger
        // one. Exceptions are tested separately, so their place in that order doesn't matter.
        return type == engine::LogType::Exception || type <= _filter;
    }

    void Log(engine::LogType type, std::string_view message) const {
        if (IsLogTypeAllowed(type)) engine::Log::Write(type, message);
    }
    void Log(engine::LogType type, std::string_view tag, std::string_view message) const {
        if (IsLogTypeAllowed(type)) {
            // Joined only after the filter has let the type through, so suppressed messages cost
            // no allocation.
            engine::Log::Write(type, std::string(tag) + ": " + std::string(message));
        }
    }

private:
    const std::string _id;
    const engine::LogType _filter;
};

namespace GameAssert {

// A separate type lets handlers tell failed checks from other errors, while `catch` clauses for
// `base::Exception` still get them.
class AssertException : public base::Exception {
public:
    using Base = base::Exception;
    using Exception::Exception;
};

// The message is built even if the condition holds, so avoid costly texts in frequent checks.
inline void That(bool condition, const std::string& message = {}) {
    if (!condition) throw AssertException(message);
}

}  // namespace GameAssert
}  // namespace game
