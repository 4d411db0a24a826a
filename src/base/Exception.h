#pragma once

#include <exception>
#include <string>
#include <vector>

namespace base {

/// The root of all errors that this program raises. Each class names its parent as `Base`,
/// so that handlers can be found by the nearest base class.
class Exception : public std::exception {
public:
    explicit Exception(std::string message, std::exception_ptr inner = nullptr)
        : _message(std::move(message)), _inner(std::move(inner)) {}

    const char* what() const noexcept override { return _message.c_str(); }
    const std::exception_ptr& Inner() const { return _inner; }

private:
    std::string _message;
    std::exception_ptr _inner;
};

/// A caller passed a value that the operation doesn't take.
class ArgumentError : public Exception {
public:
    using Base = Exception;
    using Exception::Exception;
};

/// The object isn't in a state in which the operation makes sense.
class InvalidOperationError : public Exception {
public:
    using Base = Exception;
    using Exception::Exception;
};

/// A text or a block of bytes doesn't have the form that its reader expects.
class FormatError : public Exception {
public:
    using Base = Exception;
    using Exception::Exception;
};

/// A file, a connection or another thing outside the program failed.
class IoError : public Exception {
public:
    using Base = Exception;
    using Exception::Exception;
};

/// There is no room for what was to be written.
class NoRoomError : public IoError {
public:
    using Base = IoError;
    using IoError::IoError;
};

/// What was asked for isn't there.
class NotFoundError : public Exception {
public:
    using Base = Exception;
    using Exception::Exception;
};

/// Several errors of one operation, which went on in spite of them.
class AggregateError : public Exception {
public:
    using Base = Exception;
    explicit AggregateError(std::vector<std::exception_ptr> errors);

    const std::vector<std::exception_ptr>& Errors() const { return _errors; }

private:
    std::vector<std::exception_ptr> _errors;
};

/// The operation was cancelled before it ended.
class CancelledError : public Exception {
public:
    using Base = Exception;
    explicit CancelledError(std::string message = "The operation was cancelled")
        : Exception(std::move(message)) {}
};

/// The operation took longer than it was given.
class TimeoutError : public Exception {
public:
    using Base = Exception;
    explicit TimeoutError(std::string message = "The operation timed out")
        : Exception(std::move(message)) {}
};

}  // namespace base
