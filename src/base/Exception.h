#pragma once

#include <exception>
#include <string>
#include <vector>

namespace base {

/// The base class of all exceptions that this program throws. Each class declares its parent as
/// `Base`, so that the handler for the nearest base class can be found.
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

/// A caller passed a value that the operation doesn't accept.
class ArgumentError : public Exception {
public:
    using Base = Exception;
    using Exception::Exception;
};

/// The operation isn't possible in the object's current state.
class InvalidOperationError : public Exception {
public:
    using Base = Exception;
    using Exception::Exception;
};

/// A text or binary data doesn't have the expected format.
class FormatError : public Exception {
public:
    using Base = Exception;
    using Exception::Exception;
};

/// An operation on a file, a connection or another external resource failed.
class IoError : public Exception {
public:
    using Base = Exception;
    using Exception::Exception;
};

/// The disk is full, or a size limit has been reached.
class NoRoomError : public IoError {
public:
    using Base = IoError;
    using IoError::IoError;
};

/// The requested object doesn't exist.
class NotFoundError : public Exception {
public:
    using Base = Exception;
    using Exception::Exception;
};

/// The errors of an operation that continued despite them.
class AggregateError : public Exception {
public:
    using Base = Exception;
    explicit AggregateError(std::vector<std::exception_ptr> errors);

    const std::vector<std::exception_ptr>& Errors() const { return _errors; }

private:
    std::vector<std::exception_ptr> _errors;
};

/// The operation was cancelled before it completed.
class CancelledError : public Exception {
public:
    using Base = Exception;
    explicit CancelledError(std::string message = "The operation was cancelled")
        : Exception(std::move(message)) {}
};

/// The operation exceeded its time limit.
class TimeoutError : public Exception {
public:
    using Base = Exception;
    explicit TimeoutError(std::string message = "The operation timed out")
        : Exception(std::move(message)) {}
};

}  // namespace base
